#pragma once
#include <map>
#include <string>
#include <vector>

#include "stage/base/Bytes.h"

namespace stage {

// What a library file holds: the compiler writes it, AssetLibrary reads it.
struct ArtFile {
    // A PNG or JPEG file. With a grid its corners keep their size while it is stretched; the middle part starts at
    // left, top and ends at right, bottom. Without one all four are 0.
    struct Picture {
        uint16_t width = 0, height = 0;
        uint16_t left = 0, top = 0, right = 0, bottom = 0;
        Bytes file;
        bool stretches() const { return right > left; }
        friend bool operator==(const Picture&, const Picture&) = default;
    };

    enum class Kind : uint8_t { clip, picture, text, use };
    enum class Flag : uint16_t {
        hidden = 1,
        pressable = 2,  // a hand over it, and one target with all that is inside
        untouched = 4,  // takes no pointer
        solid = 8,      // has a box without showing anything
        plays = 16,
        editable = 32,
        multiline = 64,
        password = 128,
        bold = 256,
    };
    static constexpr uint32_t none = 0xFFFFFFFF;

    struct Node {
        Kind kind = Kind::clip;
        uint16_t flags = 0;
        std::string name;
        float x = 0, y = 0, width = 0, height = 0, alpha = 1;
        float originX = 0, originY = 0;          // a clip's, in its box; x and y are the place of this point
        uint16_t firstFrame = 0, lastFrame = 0;  // of the parent, on which it is seen; 0 for all

        // Clips: the picture of each frame, also while the pointer is over it and while it is pressed.
        // A picture has just one frame.
        std::vector<uint32_t> frames, over, down;

        // Texts. One colour, or one for each frame of the parent.
        std::string text, allowed;
        float fontSize = 0;
        uint8_t align = 0;  // left, centre, right
        uint16_t maxLength = 0;
        std::vector<uint32_t> colors;

        uint32_t root = none;  // of the symbol used
        std::vector<Node> children;

        bool is(Flag flag) const { return flags & static_cast<uint16_t>(flag); }
        void set(Flag flag, bool on = true) {
            if (on) flags |= static_cast<uint16_t>(flag);
        }
    };

    std::vector<Picture> pictures;
    std::vector<Node> roots;
    std::map<std::string, uint32_t, std::less<>> symbols;  // names of roots; a root may have several

    Bytes write() const;
    // Checks all that a reader relies on; anything wrong is one Error.
    static ArtFile read(ByteView bytes);
};

}  // namespace stage
