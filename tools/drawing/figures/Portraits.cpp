#include "Portraits.h"

#include <openssl/evp.h>

#include <algorithm>

#include "IconFile.h"
#include "Ink.h"
#include "Person.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

// Skins are SVG drawings, which may hold a picture.
void saveSkin(const Image& picture, const std::string& path) {
    const Bytes png = picture.encodePng();
    std::string text(4 * ((png.size() + 2) / 3) + 1, 0);
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), png.data(), int(png.size()))));
    const std::string size =
        "width=\"" + std::to_string(picture.width()) + "\" height=\"" + std::to_string(picture.height()) + "\"";
    files::write(path + ".svg", bytesOf("<svg xmlns=\"http://www.w3.org/2000/svg\" " + size + "><image " + size +
                                        " href=\"data:image/png;base64," + text + "\"/></svg>\n"));
}

// What is drawn of the model, in a picture with room for all that moves there.
Ref<Image> placed(const Image& drawn, int width, int height, double top) {
    const Rect seen = drawn.visibleBounds();
    Ref<Image> picture = make<Image>(width, height);
    picture->copyFrom(drawn, seen, {std::floor((width - seen.width) / 2), std::floor(top)});
    return picture;
}

}  // namespace

void drawSkins(const Record& person, const std::string& path) {
    Ref<Record> look = person.copy();
    for (const Value& worn : {person.get("clothes")["2"], person.get("weapons")["1"]})
        if (worn.record())
            for (const Record::Entry& entry : *worn.record()) look->set(entry.key, entry.value);
    constexpr int width = 400, height = 520, face = 160;
    Model model;
    model.detail = 6;
    Person(humanLook(*look), true, "").pose(model, action::stand, 0);
    View view{.turn = 155, .height = 10};
    const Rect small = ink(model, view).image->visibleBounds();
    view.scale = float(std::min((height - 4) / small.height, (width - 4) / small.width));
    Ref<Image> drawn = ink(model, view).image;
    saveSkin(*placed(*drawn, width, height, height - 2 - drawn->visibleBounds().height), path);

    look->set("weapon", "");
    look->set("hat", "");
    look->set("cape", false);
    model.clear();
    Person(humanLook(*look), true, "").pose(model, action::stand, 0);
    view.scale = float(face / (small.height * .52));
    saveSkin(*placed(*ink(model, view).image, face, face, 4), path + "_head");
}

void drawPortraits(const Figure& figure, const std::string& path) {
    for (auto [size, ending] : {std::pair(96, ""), std::pair(260, "_b")}) {
        Model model;
        model.detail = float(size) / 90;
        figure.pose(model, action::stand, 0);
        View view{.turn = 155, .height = 10};
        Rect seen = ink(model, view).image->visibleBounds();
        // People down to the chest, beasts whole.
        double shown = std::min(seen.height, std::max(seen.width, seen.height * .62));
        view.scale = float((size - 4) / std::max(shown, seen.width * .8));
        Drawing drawing = ink(model, view);
        seen = drawing.image->visibleBounds();
        Ref<Image> icon = make<Image>(size, size);
        double top = std::max(2.0, (size - seen.height) / 2);
        icon->copyFrom(*drawing.image, seen, {std::floor((size - seen.width) / 2), std::floor(top)});
        saveIcon(*icon, path + ending);
    }
}

}  // namespace drawing
