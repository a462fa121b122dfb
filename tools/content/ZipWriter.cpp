/*
 * Builds an uncompressed zip archive in memory. Each added file goes into one buffer behind its
 * own header, while a matching directory entry collects in a second buffer; finishing puts the
 * directory behind the files and closes with the end record. Folder packing adds the files in
 * sorted path order. finish() must come last, since it moves the buffer out.
 */
#include "content/ZipWriter.h"

#include <filesystem>

#include "game/utils/Paths.h"
#include "game/zip/ZipReader.h"
#include "stage/files/Files.h"

namespace content {

using namespace stage;

namespace {
// One below the all-ones values, which zip reserves to announce its 64-bit fields.
constexpr uint64_t largest = 0xFFFFFFFE, mostFiles = 0xFFFE;
constexpr int utf8Names = 1 << 11;
constexpr int firstDay = 1 << 5 | 1;  // 1 January 1980: the same files make the same pack
}  // namespace

void ZipWriter::add(const std::string& name, ByteView file) {
    if (!game::isPackedName(name) || name.size() > 0xFFFF) throw Error("a pack cannot hold a file named " + name);
    if (!names_.insert(name).second) throw Error("the pack holds " + name + " already");
    // Taken before anything is appended: the directory entry must point at the start of this
    // file's header.
    uint64_t start = files_.bytes.size();
    if (start + file.size() + directory_.bytes.size() > largest || names_.size() > mostFiles)
        throw Error("the pack is too large");

    // What both the file's own header and the directory say.
    Output facts;
    facts.lowFirst(10, 2);  // the version of the format
    facts.lowFirst(utf8Names, 2);
    facts.lowFirst(0, 2);  // stored
    facts.lowFirst(0, 2);  // midnight
    facts.lowFirst(firstDay, 2);
    facts.lowFirst(game::ZipReader::getCRCValue(file), 4);
    facts.lowFirst(file.size(), 4);
    facts.lowFirst(file.size(), 4);
    facts.lowFirst(name.size(), 2);
    facts.lowFirst(0, 2);  // nothing more

    files_.append("PK\3\4");
    files_.append(facts.bytes);
    files_.append(name);
    files_.append(file);

    directory_.append("PK\1\2");
    // The version that made the entry, a field which the file's own header lacks.
    directory_.lowFirst(10, 2);
    directory_.append(facts.bytes);
    directory_.lowFirst(0, 2);      // no comment
    directory_.lowFirst(0, 2);      // the only disk
    directory_.lowFirst(0, 2 + 4);  // no attributes
    directory_.lowFirst(start, 4);
    directory_.append(name);
}

Bytes ZipWriter::finish() {
    uint64_t start = files_.bytes.size();
    files_.append(directory_.bytes);
    files_.append("PK\5\6");
    // This disk and the one where the directory begins, two bytes each.
    files_.lowFirst(0, 4);
    // The files on this disk, then those on all disks.
    files_.lowFirst(names_.size(), 2);
    files_.lowFirst(names_.size(), 2);
    files_.lowFirst(directory_.bytes.size(), 4);
    files_.lowFirst(start, 4);
    files_.lowFirst(0, 2);
    return std::move(files_.bytes);
}

Bytes packFolder(const std::string& folder) {
    std::set<std::filesystem::path> paths;  // in their order, whatever that of the file system
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) paths.insert(entry.path());
    ZipWriter pack;
    // Names are relative and written with "/": for the folder a, the file a/b/c.png becomes
    // b/c.png.
    for (const auto& path : paths)
        pack.add(std::filesystem::relative(path, folder).generic_string(), files::read(path.string()));
    return pack.finish();
}

}  // namespace content
