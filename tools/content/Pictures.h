#pragma once
#include <string>
#include <string_view>

#include "stage/draw/Image.h"

namespace content {

// An SVG, PNG, JPEG or GIF file; an SVG in its own size, times the scale.
stage::Ref<stage::Image> readPicture(const std::string& path, double scale = 1);

// The text of an SVG.
stage::Ref<stage::Image> drawSvg(std::string_view text, double scale = 1);

// The quality is 1 to 100.
stage::Bytes encodeJpeg(const stage::Image& image, int quality);

// As PNG, or as JPEG where that is much smaller: a large painting without transparency.
stage::Bytes encodeStill(const stage::Image& image);

}  // namespace content
