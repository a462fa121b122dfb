/*
 * Writes asset libraries to bytes and reads them back, checking them strictly on the way in. read
 * compares magic and checksum, then Reader parses pictures, roots and names in the order in which
 * write put them down, and each count, index and size is checked before it is used. Last, Sizes
 * estimates how costly an instance of each symbol is, since small files can describe huge ones.
 * Any failed check throws an Error, so a caller gets a whole library or none. A change of the
 * format must be made in writer and reader alike.
 */
#include "stage/art/ArtFile.h"

#include <zlib.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "stage/base/Error.h"
#include "stage/draw/PictureFile.h"

// "ART1", the CRC-32 of all that follows, pictures, roots, names. Numbers are little-endian; texts
// and lists start with their length.
namespace stage {
namespace {

constexpr std::string_view magic = "ART1";
// Four bytes of magic and four of checksum.
constexpr size_t headerSize = 8;
// Limits both the nesting of nodes in the file and the nesting that arises when symbols use
// others.
constexpr int deepest = 24;
constexpr int largestPicture = 4096;
constexpr uint32_t mostFrames = 5000;
constexpr uint64_t mostObjects = 20000;              // in one instance of a symbol
constexpr int objectPixels = 2500, objectText = 10;  // what takes as long as one
constexpr int64_t mostPixels = 48'000'000;           // of all pictures; the largest library has 21 million
// What any node takes at least: kind 1, flags 2, length of the name 4, seven floats 28, two frame
// numbers 4, together 39. A new field in every node changes this.
constexpr size_t smallestNode = 39;
constexpr float farthest = 100000;

class Writer {
public:
    template <class T>
    void number(T value) {
        static_assert(std::is_trivially_copyable_v<T>);
        uint8_t raw[sizeof value];
        // Copies the bytes as the machine holds them, which gives the little-endian form on a
        // little-endian machine.
        std::memcpy(raw, &value, sizeof value);
        bytes.insert(bytes.end(), raw, raw + sizeof value);
    }
    void text(std::string_view text) {
        number(uint32_t(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
    }
    void list(const std::vector<uint32_t>& values) {
        // Lists have a 16-bit length, texts a 32-bit one; the reader relies on this difference.
        number(uint16_t(values.size()));
        for (uint32_t value : values) number(value);
    }
    Bytes bytes;
};

// Fields common to all kinds come first, then those of the kind. readNode reads them in exactly
// this order.
void write(Writer& out, const ArtFile::Node& node) {
    out.number(node.kind);
    out.number(node.flags);
    out.text(node.name);
    for (float value : {node.x, node.y, node.width, node.height, node.originX, node.originY, node.alpha})
        out.number(value);
    out.number(node.firstFrame);
    out.number(node.lastFrame);
    switch (node.kind) {
        case ArtFile::Kind::clip:
            // Empty lists are written too, as a length of 0, so the reader always finds three.
            for (auto* looks : {&node.frames, &node.over, &node.down}) out.list(*looks);
            out.number(uint16_t(node.children.size()));
            for (const ArtFile::Node& child : node.children) write(out, child);
            break;
        case ArtFile::Kind::picture:
            // Throws if a picture node has no frame, rather than writing a broken file.
            out.number(node.frames.at(0));
            break;
        case ArtFile::Kind::text:
            out.text(node.text);
            out.text(node.allowed);
            out.number(node.fontSize);
            out.number(node.align);
            out.number(node.maxLength);
            out.list(node.colors);
            break;
        case ArtFile::Kind::use:
            out.number(node.root);
            break;
    }
}

void check(bool good, const char* what) {
    if (!good) throw Error(std::string("The asset library is damaged: it has ") + what);
}

// Symbols that use each other could be endless, or double with each step. Large and wordy objects count as several.
class Sizes {
public:
    explicit Sizes(const ArtFile& file) : file_(file), sizes_(file.roots.size()) {}
    // Starts at level 0 for each symbol, as any of them may be instantiated by itself.
    void check() {
        for (uint32_t root = 0; root < sizes_.size(); ++root) measure(root, 0);
    }

private:
    struct Size {
        // The cost in units of a simple object. A measured node costs at least 1, so 0 marks a
        // symbol not measured yet.
        uint64_t objects = 0;
        int depth = 0;
        uint64_t looks = 0;            // that stretch
        double width = 0, height = 0;  // of a use that names none
        uint64_t nodes = 1;            // with those inside
    };
    Size measure(uint32_t root, int level) {
        // Symbols within themselves end here, too.
        stage::check(level < deepest, "symbols nested too deeply");
        // Each symbol is measured once and its result reused, which keeps the work small where
        // symbols double with each step. While it is being measured its entry is still 0, so a
        // symbol within itself descends until the level check stops it.
        if (!sizes_[root].objects) {
            sizes_[root] = measure(file_.roots[root], level);
            stage::check(sizes_[root].objects <= mostObjects, "a symbol of too many objects");
        }
        // A reused result skips the descent, so its depth is added here: a symbol of depth 10
        // passes at level 13, but not at 14.
        stage::check(level + sizes_[root].depth < deepest, "symbols nested too deeply");
        return sizes_[root];
    }
    // Pictures with a grid, each of which is made anew for the size in which it shows.
    uint64_t stretchingLooks(const ArtFile::Node& node) const {
        // The test for none must come first, as it is no index into the pictures.
        auto stretches = [&](uint32_t look) { return look != ArtFile::none && file_.pictures[look].stretches(); };
        uint64_t count = 0;
        for (const auto* looks : {&node.frames, &node.over, &node.down})
            count += uint64_t(std::count_if(looks->begin(), looks->end(), stretches));
        return count;
    }
    Size measure(const ArtFile::Node& node, int level) {
        const size_t text = node.name.size() + node.text.size() + node.allowed.size();
        // Every ten bytes of name, text and allowed characters count as one more object: 25 bytes
        // give 1 + 2 = 3.
        Size size{1 + text / objectText, 0, stretchingLooks(node), node.width, node.height};
        // Kept apart from the node's own size until its pixels are counted.
        double width = 0, height = 0;  // of the largest inside
        auto add = [&](Size inner) {
            width = std::max(width, inner.width);
            height = std::max(height, inner.height);
            size.objects += inner.objects;
            size.nodes += inner.nodes;
            // The depth is that of the deepest branch, while objects and nodes add up over all of
            // them.
            size.depth = std::max(size.depth, inner.depth + 1);
        };
        if (node.kind == ArtFile::Kind::use) {
            const Size used = measure(node.root, level + 1);
            add(used);
            size.looks = used.looks;
            // A use with a size of 0 takes that of its symbol, and one with a size is never
            // counted as smaller than the symbol.
            size.width = std::max(size.width, used.width);
            size.height = std::max(size.height, used.height);
        }
        for (const ArtFile::Node& child : node.children) add(measure(child, level + 1));
        // A use in the size of its symbol shares the symbol's pictures.
        const bool shares = node.kind == ArtFile::Kind::use && node.width == 0 && node.height == 0;
        // All that is inside a use grows with it.
        const uint64_t grown = node.kind == ArtFile::Kind::use ? size.nodes - 1 : 1;
        // A use 100 by 50 large around a smaller symbol of 6 nodes without stretching looks counts
        // 5000 * 6 = 30000 pixels, that is 12 objects. A text of 40 bytes at font size 20 adds 40
        // * 400 = 16000 pixels, or 6 objects.
        const double pixels = (shares ? 0 : size.width * size.height * double(std::max(size.looks, grown))) +
                              double(node.text.size()) * node.fontSize * node.fontSize;
        size.objects += uint64_t(pixels / objectPixels);
        // Passes the larger of own and inner size up to whatever contains or uses this node.
        size.width = std::max(size.width, width);
        size.height = std::max(size.height, height);
        // Until it shows one, the clip is only as large as its children, and a use may scale a tiny one to any size.
        if (size.looks > 0 && node.kind == ArtFile::Kind::clip && node.frames[0] == ArtFile::none &&
            !node.is(ArtFile::Flag::solid))
            size.width = size.height = largestPicture;
        return size;
    }

    const ArtFile& file_;
    std::vector<Size> sizes_;
};

class Reader {
public:
    explicit Reader(ByteView bytes) : bytes_(bytes) {}

    ArtFile read() {
        ArtFile file;
        // The smallest picture has six 16-bit numbers and a 32-bit length: 12 + 4 = 16 bytes.
        file.pictures.resize(count(16));
        int64_t pixels = 0;
        for (ArtFile::Picture& picture : file.pictures) {
            pixels += readPicture(picture);
            // Checked after each picture, so the sum can't run far past the limit.
            check(pixels <= mostPixels, "too many pixels");
        }
        // Set before any node is read, since look and looks compare with it. The same goes for
        // roots_, which already counts all symbols, so a node may use one that comes later.
        pictures_ = file.pictures.size();
        file.roots.resize(count(smallestNode));
        roots_ = file.roots.size();
        // A root has no parent clip and is treated as if it lay in one with a single frame.
        for (ArtFile::Node& root : file.roots) readNode(root, 0, 1);
        // A name takes at least 8 bytes: its length and the number of its root.
        for (size_t i = count(8); i > 0; --i) {
            std::string name = text();
            uint32_t root = number<uint32_t>();
            check(root < roots_, "a name without a symbol");
            // emplace leaves an existing entry alone and gives false for it.
            check(file.symbols.emplace(std::move(name), root).second, "a name given twice");
        }
        check(at_ == bytes_.size(), "something behind its end");
        // Needs all roots, and relies on the indices of pictures and symbols having been checked.
        Sizes(file).check();
        return file;
    }

private:
    ByteView take(size_t size) {
        // Compares with what is left instead of adding to at_, so a huge size can't overflow; at_
        // never goes beyond the end.
        check(size <= bytes_.size() - at_, "an early end");
        at_ += size;
        return bytes_.subspan(at_ - size, size);
    }
    template <class T>
    T number() {
        T value;
        // Copied because numbers in the file may lie at any address, aligned or not.
        std::memcpy(&value, take(sizeof value).data(), sizeof value);
        return value;
    }
    // The number of things that take at least `least` bytes each, so that it can be trusted.
    size_t count(size_t least) {
        size_t count = number<uint32_t>();
        // Checked before the caller allocates: with 100 bytes left and 39 for each node, at most 2
        // are accepted.
        check(count <= (bytes_.size() - at_) / least, "a wrong count");
        return count;
    }
    std::string text() { return std::string(textOf(take(count(1)))); }
    std::vector<uint32_t> list() {
        size_t size = number<uint16_t>();
        // Besides the frame limit, the remaining bytes must hold 4 for each value.
        check(size <= mostFrames && size <= (bytes_.size() - at_) / 4, "a wrong count");
        std::vector<uint32_t> values(size);
        for (uint32_t& value : values) value = number<uint32_t>();
        return values;
    }
    float place() {
        float value = number<float>();
        check(std::abs(value) <= farthest, "an object far outside");  // false for what is no number
        return value;
    }
    float size() {
        float value = place();
        check(value >= 0, "a negative size");
        return value;
    }
    uint32_t look() {
        uint32_t look = number<uint32_t>();
        // A picture node must have a picture, whereas the looks of a clip may be none.
        check(look < pictures_, "a missing picture");
        return look;
    }
    std::vector<uint32_t> looks() {
        std::vector<uint32_t> looks = list();
        for (uint32_t look : looks) check(look < pictures_ || look == ArtFile::none, "a missing picture");
        return looks;
    }

    // Gives how many pixels its decoder goes over.
    int64_t readPicture(ArtFile::Picture& picture) {
        for (uint16_t* value :
             {&picture.width, &picture.height, &picture.left, &picture.top, &picture.right, &picture.bottom})
            *value = number<uint16_t>();
        ByteView file = take(count(1));
        picture.file.assign(file.begin(), file.end());
        check(picture.width > 0 && picture.height > 0 && picture.width <= largestPicture &&
                  picture.height <= largestPicture,
              "a picture of an odd size");
        // Four zeros mean no grid. Otherwise the inner field must have an area and lie within the
        // picture: 10, 5, 20, 15 fits one of 30 by 20.
        if (picture.left || picture.top || picture.right || picture.bottom)
            check(picture.left < picture.right && picture.top < picture.bottom && picture.right <= picture.width &&
                      picture.bottom <= picture.height,
                  "a wrong grid");
        const PictureFile::Size size = PictureFile::sizeOf(file);
        // The stated size must be that of the picture file itself, as limits and grid were checked
        // against it.
        check(size.width == picture.width && size.height == picture.height, "a picture that is none");
        // A picture decoded in several scans costs as many times its area: 1000 by 500 in 4 scans
        // counts 2,000,000.
        return size.width * size.height * size.scans;
    }

    void readNode(ArtFile::Node& node, int depth, size_t parentFrames) {
        check(depth < deepest, "symbols nested too deeply");
        node.kind = number<ArtFile::Kind>();
        node.flags = number<uint16_t>();
        node.name = text();
        node.x = place();
        node.y = place();
        node.width = size();
        node.height = size();
        node.originX = place();
        node.originY = place();
        node.alpha = number<float>();
        // Both comparisons are false for what is no number, so that is refused too.
        check(node.alpha >= 0 && node.alpha <= 1, "a wrong alpha");
        node.firstFrame = number<uint16_t>();
        node.lastFrame = number<uint16_t>();
        // In a clip of 3 frames, 2 to 3 passes and 2 to 4 does not. 0 to 0 passes as well and
        // stands for no range.
        check(node.firstFrame <= node.lastFrame && node.lastFrame <= parentFrames, "a missing frame");
        switch (node.kind) {
            case ArtFile::Kind::clip:
                readClip(node, depth);
                break;
            case ArtFile::Kind::picture:
                node.frames = {look()};
                break;
            case ArtFile::Kind::text:
                node.text = text();
                node.allowed = text();
                node.fontSize = number<float>();
                check(node.fontSize >= 1 && node.fontSize <= 500, "a wrong font size");
                node.align = number<uint8_t>();
                check(node.align <= 2, "a wrong alignment");
                node.maxLength = number<uint16_t>();
                node.colors = list();
                // Either one colour for all frames or one for each frame of the clip around it;
                // ArtClip picks the colour by frame number without a further check.
                check(node.colors.size() == 1 || node.colors.size() == parentFrames, "a wrong number of colours");
                break;
            case ArtFile::Kind::use:
                node.root = number<uint32_t>();
                check(node.root < roots_, "a missing symbol");
                break;
            default:
                check(false, "an unknown kind of object");
        }
    }

    void readClip(ArtFile::Node& node, int depth) {
        node.frames = looks();
        node.over = looks();
        node.down = looks();
        // A clip starts in frame 1, and both ArtClip and Sizes take the first entry unasked.
        check(!node.frames.empty(), "a clip without frames");
        // ArtClip uses the frame's index for over and down as well, so they must be absent or as
        // long as frames.
        for (auto* looks : {&node.over, &node.down})
            check(looks->empty() || looks->size() == node.frames.size(), "a wrong number of looks");
        size_t children = number<uint16_t>();
        check(children <= (bytes_.size() - at_) / smallestNode, "a wrong count");
        node.children.resize(children);
        // The children's frame ranges and colours are checked against the frames of this clip.
        for (ArtFile::Node& child : node.children) readNode(child, depth + 1, node.frames.size());
    }

    ByteView bytes_;
    size_t at_ = 0, pictures_ = 0, roots_ = 0;
};

}  // namespace

Bytes ArtFile::write() const {
    // The body is written first by itself, because its checksum stands before it in the file.
    Writer body;
    body.number(uint32_t(pictures.size()));
    for (const Picture& picture : pictures) {
        for (uint16_t value : {picture.width, picture.height, picture.left, picture.top, picture.right, picture.bottom})
            body.number(value);
        body.text(textOf(picture.file));
    }
    body.number(uint32_t(roots.size()));
    for (const Node& root : roots) stage::write(body, root);
    body.number(uint32_t(symbols.size()));
    for (const auto& [name, root] : symbols) {
        body.text(name);
        body.number(root);
    }
    Writer file;
    file.bytes.assign(magic.begin(), magic.end());
    file.number(uint32_t(crc32(0, body.bytes.data(), uInt(body.bytes.size()))));
    file.bytes.insert(file.bytes.end(), body.bytes.begin(), body.bytes.end());
    return std::move(file.bytes);
}

ArtFile ArtFile::read(ByteView bytes) {
    // The length is tested first, so that taking the first four bytes and the checksum stays
    // within the data.
    if (bytes.size() < headerSize || textOf(bytes.first(4)) != magic) throw Error("This is no asset library");
    uint32_t sum;
    std::memcpy(&sum, bytes.data() + 4, sizeof sum);
    ByteView body = bytes.subspan(headerSize);
    // Finds accidental damage before parsing; the reader's own checks still apply to a body whose
    // sum is right.
    if (crc32(0, body.data(), uInt(body.size())) != sum) throw Error("The asset library is damaged or cut off");
    return Reader(body).read();
}

}  // namespace stage
