/*
 * Checks that archives are listed, unpacked and validated rightly, both from memory with ZipBuffer
 * and from disk with ZipFile. Opening one does not throw: a broken archive has an empty list and a
 * text in problem, and only getEntryData throws, for a single file. Some archives are byte tables
 * or are put together by hand, where exact offsets matter; others come from the zip tool, which
 * has to be installed.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "game/zip/ZipBuffer.h"
#include "game/zip/ZipFile.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"

using namespace game;
using namespace stage;

namespace {

// Packs as people make them: with the ordinary tool, which adds extra fields, and a comment.
struct APack : testing::Test {
    void put(const std::string& name, std::string_view text) { files::write(folder / name, bytesOf(text)); }
    // The options must name pack.zip themselves. An archive that is already there is added to and
    // not replaced, and the second command reads the comment from its input.
    std::string zip(const std::string& options) {
        std::string command =
            "cd '" + folder.path + "' && zip -q " + options + " && echo 'a comment' | zip -qz pack.zip";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return folder / "pack.zip";
    }
    test::TemporaryFolder folder;
};

// A stored "a\b" with "hello", a folder, and an empty file; no extras, no comments.
const unsigned char plain[] =
    "PK\3\4\12\0\0\0\0\0\0\0\0\0\x86\xa6\x10\x36\5\0\0\0\5\0\0\0\3\0\0\0a\\bhello"
    "PK\3\4\12\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\2\0\0\0d\\"
    "PK\3\4\12\0\0\0\10\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\1\0\0\0e"
    "PK\1\2\12\0\12\0\0\0\0\0\0\0\0\0\x86\xa6\x10\x36\5\0\0\0\5\0\0\0\3\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0a\\b"
    "PK\1\2\12\0\12\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\2\0\0\0\0\0\0\0\0\0\0\0\0\0\x26\0\0\0d\\"
    "PK\1\2\12\0\12\0\0\0\10\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\1\0\0\0\0\0\0\0\0\0\0\0\0\0\x46\0\0\0e"
    "PK\5\6\0\0\0\0\3\0\3\0\x90\0\0\0\x65\0\0\0\0";

}  // namespace

TEST(AnArchiveInMemory, ListsItsFiles) {
    // The size includes the zero that ends the string literal, and the archive needs it: the test
    // of damage below shows that it is refused without its last byte.
    ZipBuffer pack(Bytes(plain, plain + sizeof plain), 7);
    ASSERT_EQ(pack.problem(), "");
    // The folder is not listed.
    ASSERT_EQ(pack.entries().size(), 2u);
    const ZipEntry& first = pack.entries()[0];
    EXPECT_EQ(first.name, "a/b");
    // A header of 30 bytes and the three of the name come before the data.
    EXPECT_EQ(pack.dataOffset(first), 33);
    EXPECT_EQ(first.pkg, 7);
    EXPECT_EQ(pack.compressSize(), 5);
    EXPECT_EQ(textOf(pack.getEntryData(first)), "hello");
    EXPECT_TRUE(pack.getEntryData(pack.entries()[1]).empty());
    EXPECT_TRUE(pack.validate(false));
    // Names are found only once the index has been made; until then even a listed file gives null.
    EXPECT_EQ(pack.getEntryByName("a/b"), nullptr);
    pack.createNameIndex();
    EXPECT_EQ(pack.getEntryByName("a/b"), &first);
    EXPECT_EQ(pack.getEntryByName("d"), nullptr);
    // The usual check value of CRC-32 for these nine digits.
    EXPECT_EQ(ZipReader::getCRCValue(bytesOf("123456789")), 0xCBF43926);
    EXPECT_EQ(ZipReader::getCRCValue({}), 0u);
}

// Whatever is cut off or overwritten: an empty list or files that fail to be read, never more.
TEST(AnArchiveInMemory, BearsDamage) {
    const Bytes whole(plain, plain + sizeof plain);
    for (size_t size = 0; size < whole.size(); ++size) {
        ZipBuffer pack(Bytes(whole.begin(), whole.begin() + static_cast<long>(size)));
        EXPECT_TRUE(pack.entries().empty()) << size;
        EXPECT_NE(pack.problem(), "");
        EXPECT_FALSE(pack.validate(true));
    }
    for (size_t at = 0; at < whole.size(); ++at) {
        // The smallest and largest values of a byte, signed and unsigned, so that sizes and
        // offsets become zero, huge or negative.
        for (uint8_t value : {0, 1, 0x7f, 0xff}) {
            Bytes damaged = whole;
            damaged[at] = value;
            ZipBuffer pack(damaged);
            for (const ZipEntry& entry : pack.entries()) {
                try {
                    // Only Error may come out of this; any other exception ends the test as a
                    // failure.
                    pack.getEntryData(entry);
                } catch (const Error&) {
                }
            }
            // The verdict is left open, since a changed byte may do no harm or be equal to the old
            // one.
            pack.validate(false);
        }
    }
}

TEST_F(APack, OfTheOrdinaryToolIsRead) {
    std::string text;
    for (int i = 0; i < 20000; ++i) text += std::to_string(i);
    put("中文/a.txt", text);
    put("b/empty", "");
    put("b/small", "x");
    ZipFile pack(zip("-r pack.zip 中文 b"));
    ASSERT_EQ(pack.problem(), "");
    ASSERT_EQ(pack.entries().size(), 3u);
    EXPECT_EQ(pack.entries()[0].name, "中文/a.txt");
    // 8 is deflate; the long run of digits is worth packing.
    EXPECT_EQ(pack.entries()[0].compress, 8);
    EXPECT_EQ(textOf(pack.getEntryData(pack.entries()[0])), text);
    // The long text, one byte of b/small and none of b/empty.
    EXPECT_EQ(pack.sourceSize(), static_cast<int64_t>(text.size()) + 1);
    EXPECT_TRUE(pack.validate(false));

    // Stored: the bytes lie in the file as they are.
    ZipFile stored(zip("-r -0 pack.zip b") /* adds to the pack */);
    auto small = std::find_if(stored.entries().begin(), stored.entries().end(),
                              [](const ZipEntry& entry) { return entry.name == "b/small"; });
    ASSERT_NE(small, stored.entries().end());
    // Reads past the archive's own code, so dataOffset has to be right about the extra fields that
    // the tool puts after the name.
    EXPECT_EQ(textOf(files::read(stored.file(), stored.dataOffset(*small), small->size)), "x");
}

TEST_F(APack, IsCheckedInThreePlaces) {
    std::string noise(400000, ' ');
    // Scrambled bytes hardly shrink. So half of the unpacked size, where the damage goes, is still
    // inside the data when the file is packed.
    for (size_t i = 0; i < noise.size(); ++i) noise[i] = static_cast<char>(i * i * 2654435761u >> 13);
    for (const char* name : {"1", "2", "3", "4"}) put(name, name + noise);
    // The file that is damaged, how it is packed, and the verdicts of a fast and of a full check.
    struct Case {
        int file;
        bool packed, fast, full;
    };
    // Of four files the first, third and last are looked at, so damage in file 1 passes both
    // checks. A packed file that is damaged passes the fast check and is found only by the full
    // one.
    for (auto [file, packed, fast, full] : {Case{0, false, false, false},
                                            {1, false, true, true},
                                            {2, false, false, false},
                                            {3, false, false, false},
                                            {0, true, true, false}}) {
        // Else the tool would update the archive of the round before, damage included.
        files::remove(folder / "pack.zip");
        std::string path = zip(packed ? "pack.zip 1 2 3 4" : "-0 pack.zip 1 2 3 4");
        ZipFile whole(path);
        const ZipEntry& damaged = whole.entries()[file];
        Bytes bytes = files::read(path);
        // An exclusive or with a value that is not zero is sure to change the byte.
        bytes[whole.dataOffset(damaged) + damaged.size / 2] ^= 0x55;
        files::write(path, bytes);
        EXPECT_EQ(ZipFile(path).validate(true), fast) << file;
        ZipFile pack(path);
        EXPECT_EQ(pack.validate(false), full) << file;
    }
}

TEST_F(APack, WithoutFilesIsNotValid) {
    files::makeFolder(folder / "empty");
    ZipFile pack(zip("-r pack.zip empty"));
    EXPECT_EQ(pack.problem(), "");
    // The archive is readable, but having no files is enough to fail.
    EXPECT_FALSE(pack.validate(true));
    EXPECT_NE(ZipFile(folder / "none.zip").problem(), "");
}

TEST_F(APack, IsListedFromItsDirectoryAlone) {
    put("a", "aaa");
    Bytes bytes = files::read(zip("-0 pack.zip a"));
    bytes[0] = 'X';  // of the header in front of the file
    ZipBuffer pack(bytes);
    ASSERT_EQ(pack.entries().size(), 1u);
    // The header in front of the data is first looked at when the file is read, so the listing
    // succeeds and this fails.
    EXPECT_THROW(pack.getEntryData(pack.entries()[0]), Error);
}

TEST_F(APack, WithTwoNamesForTheSameBytesIsRefused) {
    for (const char* name : {"a", "b"}) put(name, "some bytes");
    Bytes bytes = files::read(zip("-0 pack.zip a b"));
    std::string_view text = textOf(bytes);
    // The last directory entry, that of b. Its offset field becomes 0, where the header of a
    // begins, and the whole archive is refused for it.
    const size_t second = text.rfind("PK\1\2");
    std::fill_n(bytes.begin() + static_cast<long>(second) + 42, 4, uint8_t(0));  // where its bytes are
    ZipBuffer pack(bytes);
    EXPECT_TRUE(pack.entries().empty());
    EXPECT_NE(pack.problem(), "");
}

TEST(AnArchiveInMemory, RefusesMoreFilesThanItCanCount) {
    // The number of files goes up to 65535; an archive of more says just that.
    for (auto [count, listed] : {std::pair(65535u, 65535u), {65536u, 0u}}) {
        std::string files, directory, end(22, '\0');
        // Writes the lowest byte first, as the format wants it: 65535 in two bytes is ff ff.
        auto number = [](std::string& text, size_t at, size_t value, int width) {
            for (int i = 0; i < width; ++i) text[at + static_cast<size_t>(i)] = static_cast<char>(value >> (8 * i));
        };
        for (size_t i = 0; i < count; ++i) {
            std::string header(30, '\0'), entry(46, '\0');
            header.replace(0, 4, "PK\3\4");
            entry.replace(0, 4, "PK\1\2");
            // Each entry points to its own header, at 0, 30, 60 and so on, since shared offsets
            // would be refused for another reason.
            number(entry, 42, files.size(), 4);
            files += header;
            directory += entry;
        }
        end.replace(0, 4, "PK\5\6");
        // Both archives claim 65535 files. Only the directory of the second, one entry longer,
        // gives it away.
        number(end, 10, 65535, 2);
        number(end, 16, files.size(), 4);
        const std::string all = files + directory + end;
        ZipBuffer pack(Bytes(all.begin(), all.end()));
        EXPECT_EQ(pack.entries().size(), listed);
    }
}
