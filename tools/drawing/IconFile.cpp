/*
 * Wraps one picture as an art file: its PNG, a single root node of the same size, and the symbol
 * "icon" for it.
 */
#include "IconFile.h"

#include "content/PngWriter.h"
#include "stage/art/ArtFile.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

void saveIcon(const Image& picture, const std::string& path) {
    ArtFile file;
    // The sides are stored in 16 bits, so neither may exceed 65535.
    file.pictures.push_back({.width = uint16_t(picture.width()),
                             .height = uint16_t(picture.height()),
                             .file = content::encodePng(picture)});
    ArtFile::Node node;
    node.kind = ArtFile::Kind::picture;
    node.width = float(picture.width());
    node.height = float(picture.height());
    node.frames = {0};
    file.roots.push_back(node);
    file.symbols["icon"] = 0;
    files::write(path + ".art", file.write());
}

}  // namespace drawing
