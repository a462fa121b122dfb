#pragma once
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "stage/draw/Image.h"

namespace content {

// The fewest colours, up to 256, in which some pictures look as they did.
class Palette {
public:
    explicit Palette(const std::vector<const stage::Image*>& pictures);

    // As pixels, those that are not opaque first.
    const std::vector<uint32_t>& colors() const { return colors_; }
    // The colours of all pixels of one of those pictures.
    stage::Bytes indexesOf(const stage::Image& picture) const;
    // Whether nobody sees a difference.
    bool good() const { return good_; }

private:
    void mix(const stage::Image& picture, stage::Bytes& indexes) const;

    std::vector<uint32_t> colors_;
    std::unordered_map<uint32_t, uint8_t> indexes_;
    bool good_ = true, mixes_ = false;
};

}  // namespace content
