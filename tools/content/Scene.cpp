/*
 * Cuts a scene's picture into square JPEG pieces, makes a thumbnail of the whole and writes both
 * beside the path grid. cutScene() only builds the bytes; writeScene() puts them into files.
 */
#include "content/Scene.h"

#include <algorithm>
#include <cmath>

#include "content/Pictures.h"
#include "content/ZipWriter.h"
#include "stage/files/Files.h"

namespace content {

using namespace stage;

namespace {
// As large as fits; by halves first, so that every pixel of the picture counts.
Ref<Image> thumbnailOf(Ref<Image> picture) {
    // The 1.0 keeps small pictures from being enlarged. A picture of 1000 by 600 gets 0.4, is
    // halved once to 500 by 300 and ends at 400 by 240.
    const double part = std::min({1.0, double(ScenePicture::thumbnailWidth) / picture->width(),
                                  double(ScenePicture::thumbnailHeight) / picture->height()});
    // A very long or flat picture would otherwise round to a side of 0.
    const int width = std::max(1, int(std::lround(picture->width() * part)));
    const int height = std::max(1, int(std::lround(picture->height() * part)));
    while (picture->width() >= 2 * width && picture->height() >= 2 * height)
        picture = picture->resized(picture->width() / 2, picture->height() / 2);
    return picture->resized(width, height);
}
}  // namespace

ScenePicture cutScene(const Image& picture, int quality) {
    constexpr int side = ScenePicture::pieceSide;
    ZipWriter pieces;
    // Numbers run row by row: 1000 by 600 gives 0.jpg and 1.jpg above, 2.jpg and 3.jpg below.
    int number = 0;
    for (int y = 0; y < picture.height(); y += side)
        for (int x = 0; x < picture.width(); x += side) {
            // Pieces at the edges are whole as well, black beyond the picture.
            auto piece = make<Image>(side, side, 0xFF000000);
            piece->copyFrom(picture, {double(x), double(y), side, side}, {0, 0});
            pieces.add(std::to_string(number++) + ".jpg", encodeJpeg(*piece.get(), quality));
        }
    return {encodeJpeg(*thumbnailOf(picture.copy()), quality), pieces.finish()};
}

void writeScene(const std::string& folder, const std::string& name, const Image& picture, const PathGrid& grid,
                int quality) {
    // Encoding comes first, so a picture that fails there leaves no files behind.
    ScenePicture cut = cutScene(picture, quality);
    files::write(folder + "/" + name + ".dat", grid.write());
    files::write(folder + "/" + name + ".zip", cut.pieces);
    files::write(folder + "/thumb/" + name + ".jpg", cut.thumbnail);
}

}  // namespace content
