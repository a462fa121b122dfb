/*
 * Puts a picture, as PNG in base64, into an SVG of the same size and writes that.
 */
#include "Skin.h"

#include <openssl/evp.h>

#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

void saveSkin(const Image& picture, const std::string& path) {
    const Bytes png = picture.encodePng();
    // One byte more for the null that EVP_EncodeBlock adds; resize() drops it again. 4 bytes of
    // PNG become 8 characters.
    std::string text(4 * ((png.size() + 2) / 3) + 1, 0);
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), png.data(), int(png.size()))));
    const std::string size =
        "width=\"" + std::to_string(picture.width()) + "\" height=\"" + std::to_string(picture.height()) + "\"";
    files::write(path + ".svg", bytesOf("<svg xmlns=\"http://www.w3.org/2000/svg\" " + size + "><image " + size +
                                        " href=\"data:image/png;base64," + text + "\"/></svg>\n"));
}

}  // namespace drawing
