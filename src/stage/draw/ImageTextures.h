#pragma once
#include <list>
#include <vector>

#include "stage/draw/Image.h"

struct SDL_Texture;

namespace stage {

class ScreenPainter;

// The copies of an image that a screen keeps to draw from. They go with the image or the screen, and
// when they have not been drawn for a while and the screen needs their room.
class ImageTextures {
public:
    // What was done to the pixels on their way into the texture.
    struct Look {
        enum class Colors : uint8_t {
            plain,
            multiplied,  // by their alpha
            inverted     // and multiplied by their alpha
        } colors = Colors::plain;
        // Transparent pixels take the colour of their neighbours, which smoothing mixes them with.
        bool soft = false;
        ColorTransform transform = {};
        friend bool operator==(const Look&, const Look&) = default;
    };
    // Images larger than a texture can be have several.
    struct Tile {
        SDL_Texture* texture;
        int x, y, width, height;
    };

    ImageTextures(ScreenPainter& painter, const Image& image);
    ~ImageTextures();

    // Makes or renews the textures where needed.
    const std::vector<Tile>& get(const Image& image, const Look& look);

    // A part of the image as it looks turned or slanted. Its place is seen from the matrix's origin,
    // moved to a whole pixel; of what is very large there is only what can be seen.
    struct Turned {
        Matrix matrix;  // without its origin
        Rect part, place;
        uint64_t version;
        Ref<Image> image;
    };
    const Turned& turned(const Image& image, const Rect& part, Matrix matrix, const Rect& visible);

    // When it was last drawn.
    uint64_t frame() const { return frame_; }
    double time() const { return time_; }
    const ScreenPainter& painter() const { return painter_; }

private:
    struct Kept {
        Look look;
        uint64_t version = 0;
        std::vector<Tile> tiles;
    };
    void use();
    void make(Kept& kept, const Image& image);
    void drop(Kept& kept);

    ScreenPainter& painter_;
    std::list<const Image*>::iterator place_;
    uint64_t frame_ = 0;
    double time_ = 0;
    std::vector<Kept> kept_;
    std::vector<Turned> turned_;
};

}  // namespace stage
