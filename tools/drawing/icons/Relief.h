#pragma once
#include <string>
#include <vector>

#include "Vec.h"
#include "stage/draw/Image.h"

namespace drawing {

// What a shape is made of.
struct Material {
    Vec color;
    float round = 7;      // how far in from its edge it still rises, in pixels
    float gloss = .3f;    // 0 is cloth, 1 a mirror
    float clear = 0;      // how much light passes through, as in jade and glass
    float grain = 0;      // how rough it is
    bool ridged = false;  // rises to an edge, as blades do, rather than to a round back
};

Material cloth(Vec color);
Material paper(Vec color);
Material wood(Vec color);
Material lacquer(Vec color);
Material porcelain(Vec color);
Material jade(Vec color);
Material metal(Vec color);
Material steel(Vec color);
Material stone(Vec color);
Material skin(Vec color);  // of fruit and fish

inline const Vec gold = rgb(0xf0b845), cinnabar = rgb(0xd13a2c), cream = rgb(0xf8ecd2), black = rgb(0x2c2430);

// An icon made of flat shapes that stand out: each is given in SVG, as path data or as elements, swells from its edge,
// is lit from the upper left like all of the world, and has an ink line around it.
class Relief {
public:
    static constexpr int side = 96;

    Relief();

    // `paint` are coloured elements on its surface.
    void shape(const std::string& form, const Material& material, const std::string& paint = "");
    // Flat colours over what stands there, clipped to it unless `outside`.
    void mark(const std::string& elements, bool outside = false);
    // Light around a form, which does not hide it.
    void glow(const std::string& form, Vec color, float reach, float alpha = 1);
    // An SVG transform for all that follows.
    void place(const std::string& transform) { transform_ = transform; }
    // How strong the ink is, 1 at first.
    void lines(float strength) { lines_ = strength; }

    static constexpr int fine = 3;  // samples a pixel in each direction

    // With fewer samples a pixel it is larger, up to `fine` times.
    stage::Ref<stage::Image> image(int samples = fine) const;

private:
    static constexpr int wide = side * fine;
    using Field = std::vector<float>;

    Field maskOf(const std::string& form) const;
    stage::Ref<stage::Image> draw(const std::string& elements) const;
    void put(int at, Vec color, float alpha);

    std::vector<Vec> colors_;  // times their alphas
    Field alphas_;
    std::string transform_;
    float lines_ = 1;
};

// A flash where light breaks.
void glint(Relief& icon, float x, float y, float size, Vec color = {1, 1, 1});

}  // namespace drawing
