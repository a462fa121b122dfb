#pragma once
#include <string>

#include "content/PathGrid.h"

namespace content {

// The picture of a scene as the client loads it: a small one of the whole, and an archive of pieces.
struct ScenePicture {
    static constexpr int pieceSide = 512;
    static constexpr int thumbnailWidth = 400, thumbnailHeight = 300;  // what the map window has room for

    stage::Bytes thumbnail, pieces;
};
constexpr int paintingQuality = 77;
ScenePicture cutScene(const stage::Image& picture, int quality = paintingQuality);

// All that "maps/NAME" stands for, into the folder "maps": NAME.dat, NAME.zip and thumb/NAME.jpg.
void writeScene(const std::string& folder, const std::string& name, const stage::Image& picture, const PathGrid& grid,
                int quality = paintingQuality);

}  // namespace content
