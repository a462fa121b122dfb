#pragma once
#include <vector>

#include "Glow.h"

namespace drawing {

// How hot each place is. What is hot together runs together, and is then painted in few clear tones, as the world is
// inked: white in the middle, a dark edge outside. Places are pixels from the origin of the sheet.
class Heat {
public:
    explicit Heat(const Glow& sheet);

    void spot(Vec at, float radius, float strength, float tall = 1, float angle = 0);
    // Thin at its start and `wide` at its end.
    void streak(Vec from, Vec to, float wide, float strength);
    // A cut from one angle to another, hottest at its outer edge and thickest towards its end.
    void cut(Vec at, float radius, float from, float to, float thick, float strength, float flat = 1, float turn = 0);
    void ring(Vec at, float radius, float thick, float strength, float flat = .5f);
    // Lightning.
    void bolt(Vec from, Vec to, float wide, float strength, uint32_t seed);
    // Eats holes, larger ones the more it takes. `drift` moves them upward.
    void erode(float much, float size, uint32_t seed, float drift = 0);

    // Nothing stays hotter: smoke and water don't glow.
    void cool(float most);

    void pour(Glow& sheet, const Dye& dye, float alpha = 1) const;

private:
    template <typename Measure>
    void each(Vec at, float reach, Measure measure);

    int width_, height_;
    Vec origin_;
    std::vector<float> values_;
};

}  // namespace drawing
