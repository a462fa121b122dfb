#pragma once
#include "stage/draw/Image.h"

namespace game {

class Utils2d {
public:
    // A background in another size whose corners keep theirs; the grid is its middle part.
    static stage::Ref<stage::Image> scaleBitmapWith9Grid(const stage::Image& source, const stage::Rect& grid, int width,
                                                         int height, bool smoothing = false) {
        return source.nineSlice(grid, width, height, smoothing);
    }
};

}  // namespace game
