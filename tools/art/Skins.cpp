/*
 * Turns SVG skins into pictures of an asset file and keeps equal ones once. drawing() reads a skin
 * and makes a template of it, picture() fills in size, tint and step and has it drawn, and add()
 * finds or gives the index. `images_` and the pictures of the file grow together, so an index
 * means the same in both. encode() has to come after the last picture(), as it makes the PNG files
 * from the images collected until then.
 */
#include "Skins.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>

#include "content/Pictures.h"
#include "content/PngWriter.h"

using stage::ArtFile;
using stage::Bytes;
using stage::Error;
using stage::Image;
using stage::Ref;

namespace {

// Rounds to at most three decimals, so a third becomes "0.333" and 12.0 becomes "12".
std::string numberText(double value) {
    std::ostringstream text;
    text << std::round(value * 1000) / 1000;
    return text.str();
}

void replaceAll(std::string& text, const std::string& what, const std::string& with) {
    // The search goes on behind the inserted text, so what was put in is not replaced again.
    // `what` must not be empty.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
}

}  // namespace

const Skins::Drawing& Skins::drawing(const std::string& name) {
    // The map keeps its entries in place when others are added, so the returned reference stays
    // good. Each state of a skin has an entry of its own.
    auto [found, added] = drawings_.try_emplace(name);
    Drawing& drawing = found->second;
    if (!added) return drawing;

    // "button#over" reads button.svg and later gives its root the class "over". Without a '#' the
    // whole name is the file's.
    size_t hash = name.find('#');
    const std::string file = "/" + name.substr(0, hash) + ".svg";
    std::string path = folder_ + file;
    // The drawn folder counts just when the first one lacks the file. If both do, the message
    // names the path in the first.
    if (!std::ifstream(path) && std::ifstream(drawnFolder_ + file)) path = drawnFolder_ + file;
    pugi::xml_document document;
    // Spaces between elements are kept, since they can matter within SVG text.
    pugi::xml_parse_result result = document.load_file(path.c_str(), pugi::parse_default | pugi::parse_ws_pcdata);
    pugi::xml_node svg = document.child("svg");
    if (!result || !svg) {
        // Otherwise the next call would find the empty entry and take it for a finished drawing.
        drawings_.erase(found);
        throw Error("there is no skin " + name + " (" + path + ": " + result.description() + ")");
    }
    files_.insert(path);

    drawing.size = {svg.attribute("width").as_double(), svg.attribute("height").as_double()};
    // The view box takes the original size before placeholders replace it below. Without one,
    // another width would change the canvas but not the scale of the drawing.
    if (!svg.attribute("viewBox"))
        svg.append_attribute("viewBox") =
            ("0 0 " + numberText(drawing.size.width) + " " + numberText(drawing.size.height)).c_str();
    svg.attribute("width") = "{width}";
    svg.attribute("height") = "{height}";
    std::istringstream margins(svg.attribute("data-grid").as_string());
    for (double margin; margins >> margin;) drawing.margins.push_back(margin);
    if (!drawing.margins.empty() && drawing.margins.size() != 4)
        throw Error(path + ": data-grid needs the four margins left, top, right, bottom");
    if (!svg.attribute("preserveAspectRatio")) svg.append_attribute("preserveAspectRatio") = "{fit}";
    if (hash != std::string::npos) {
        svg.remove_attribute("class");
        svg.append_attribute("class") = name.substr(hash + 1).c_str();
    }
    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    drawing.svg = text.str();
    return drawing;
}

Skins::Size Skins::size(const std::string& name) { return drawing(name).size; }

uint32_t Skins::picture(Wish wish) {
    const Drawing& skin = drawing(wish.name);
    bool grid = !skin.margins.empty();
    if (grid) {
        // What can only become wider is drawn as high as asked for.
        if (skin.margins[1] + skin.margins[3] >= skin.size.height) wish.scale = wish.height / skin.size.height;
        wish.width = skin.size.width * wish.scale;
        wish.height = skin.size.height * wish.scale;
    }
    // Rounded before the look-up, so heights of 39.6 and 40.2 share one picture of 40.
    wish.width = std::max(1.0, std::round(wish.width));
    wish.height = std::max(1.0, std::round(wish.height));
    auto [found, added] = drawn_.try_emplace(wish);
    if (!added) return found->second;

    std::string svg = skin.svg;
    // Sizes are whole pixels, so a picture may be stretched by less than one: else its edge would be half transparent.
    const double scale = std::min(wish.width / skin.size.width, wish.height / skin.size.height);
    // A skin of 30 by 20 wanted at 100 by 67 has the scale 3.33 and lacks a third of a pixel in
    // height, so it is stretched. At 100 by 80 it lacks 13 and keeps its proportions, in the
    // middle.
    const bool stretched =
        grid || (wish.width - skin.size.width * scale < 1 && wish.height - skin.size.height * scale < 1);
    replaceAll(svg, "{fit}", stretched ? "none" : "xMidYMid");
    replaceAll(svg, "{width}", numberText(wish.width));
    replaceAll(svg, "{height}", numberText(wish.height));
    replaceAll(svg, "{tint}", wish.tint.empty() ? "#2e8b7a" : wish.tint);
    // The second of four steps gives {step} 2, {part} 0.333 and {turn} 90. {part} reaches 1 in the
    // last step, while {turn} stops short of 360, which would repeat the first.
    replaceAll(svg, "{step}", std::to_string(wish.step + 1));
    replaceAll(svg, "{part}", numberText(double(wish.step) / std::max(1, wish.steps - 1)));
    replaceAll(svg, "{turn}", numberText(360.0 * wish.step / wish.steps));

    ArtFile::Picture picture;
    picture.width = uint16_t(wish.width);
    picture.height = uint16_t(wish.height);
    if (grid) {
        // At least one pixel must remain between the margins.
        auto cut = [](double from, double to, uint16_t size, uint16_t& first, uint16_t& second) {
            first = uint16_t(std::clamp<double>(std::round(from), 0, size - 1));
            second = uint16_t(std::clamp<double>(size - std::round(to), first + 1, size));
        };
        // Both cuts count from the left or top edge. Margins of 12 and 12 in 20 pixels would cross
        // at 12 and 8; they become 12 and 13.
        cut(skin.margins[0] * wish.scale, skin.margins[2] * wish.scale, picture.width, picture.left, picture.right);
        cut(skin.margins[1] * wish.scale, skin.margins[3] * wish.scale, picture.height, picture.top, picture.bottom);
    }
    try {
        found->second = add(picture, content::drawSvg(svg));
    } catch (const Error& error) {
        throw Error("the skin " + wish.name + " is no good: " + error.what());
    }
    // With the step set to 0, all steps of a series have the same key and come together in one
    // set.
    wish.step = 0;
    series_[wish].insert(found->second);
    return found->second;
}

uint32_t Skins::add(const ArtFile::Picture& picture, Ref<Image> image) {
    auto same = [&](const Ref<Image>& other) {
        // The position of the image in `images_` is that of its picture, so the predicate must get
        // the element itself and not a copy.
        const ArtFile::Picture& there = file_.pictures[size_t(&other - images_.data())];
        return there == picture &&
               std::equal(image->pixels(), image->pixels() + image->stride() * image->height(), other->pixels());
    };
    const auto found = std::ranges::find_if(images_, same);
    // Taken before push_back(), which may make `found` invalid. For a new image it is the old
    // size, which becomes its index.
    const auto index = uint32_t(found - images_.begin());
    if (found == images_.end()) {
        images_.push_back(std::move(image));
        file_.pictures.push_back(picture);
    }
    return index;
}

void Skins::encode() {
    for (const auto& [wish, indexes] : series_) {
        // A series whose steps all look the same has one index too and is encoded as a still.
        if (indexes.size() == 1) {
            const uint32_t index = *indexes.begin();
            file_.pictures[index].file = content::encodeStill(*images_[index]);
            continue;
        }
        std::vector<const Image*> images;
        for (uint32_t index : indexes) images.push_back(images_[index].get());
        std::vector<Bytes> files = content::encodePngs(images);
        auto file = files.begin();
        // The set gives its indexes in the same order in both loops, so each file goes to the
        // picture it was made from.
        for (uint32_t index : indexes) file_.pictures[index].file = std::move(*file++);
    }
}
