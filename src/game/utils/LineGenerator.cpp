#include "game/utils/LineGenerator.h"

#include <cstdlib>
#include <utility>

#include "stage/base/Numbers.h"

namespace game {

using stage::whole;

void LineGenerator::start(stage::Point from, stage::Point to) {
    along_ = whole(from.x);
    across_ = whole(from.y);
    int64_t x = whole(to.x) - along_, y = whole(to.y) - across_;
    length_ = std::abs(x);
    width_ = std::abs(y);
    stepAlong_ = x > 0 ? 1 : -1;
    stepAcross_ = y > 0 ? 1 : -1;
    alongX_ = length_ >= width_;
    if (!alongX_) {
        std::swap(along_, across_);
        std::swap(length_, width_);
        std::swap(stepAlong_, stepAcross_);
    }
    error_ = 2 * width_ - length_;
    taken_ = 0;
}

void LineGenerator::step() {
    for (; error_ >= 0; error_ -= 2 * length_) across_ += stepAcross_;
    along_ += stepAlong_;
    error_ += 2 * width_;
    ++taken_;
}

void LineGenerator::next(stage::Point& cell) {
    cell = {static_cast<double>(alongX_ ? along_ : across_), static_cast<double>(alongX_ ? across_ : along_)};
    if (taken_ < length_)
        step();
    else
        ++taken_;
}

void LineGenerator::skip(int64_t cells) {
    for (; cells > 0 && taken_ < length_; --cells) step();
}

}  // namespace game
