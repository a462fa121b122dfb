#pragma once
#include "stage/base/Value.h"
#include "stage/draw/Image.h"

namespace drawing {

// The known world on paper: a landscape like those one walks in, seen from four times as far.
stage::Ref<stage::Image> paintMap(const stage::Value& source);

}  // namespace drawing
