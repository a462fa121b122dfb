#include "Skins.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <pugixml.hpp>
#include <sstream>

using stage::ArtFile;
using stage::Bytes;
using stage::Error;

namespace {

std::string numberText(double value) {
    std::ostringstream text;
    text << std::round(value * 1000) / 1000;
    return text.str();
}

void replaceAll(std::string& text, const std::string& what, const std::string& with) {
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
}

cairo_status_t appendBytes(void* to, const unsigned char* data, unsigned size) {
    static_cast<Bytes*>(to)->insert(static_cast<Bytes*>(to)->end(), data, data + size);
    return CAIRO_STATUS_SUCCESS;
}

// Draws the whole SVG into a picture of this size.
Bytes draw(const std::string& svg, int width, int height, const std::string& name) {
    GError* failure = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &failure);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* cairo = cairo_create(surface);
    RsvgRectangle all{0, 0, double(width), double(height)};
    Bytes png;
    bool good = handle && rsvg_handle_render_document(handle, cairo, &all, &failure) &&
                cairo_surface_write_to_png_stream(surface, appendBytes, &png) == CAIRO_STATUS_SUCCESS;
    std::string reason = failure ? failure->message : "it cannot be drawn";
    g_clear_error(&failure);
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
    if (handle) g_object_unref(handle);
    if (!good) throw Error("The skin " + name + " is no good: " + reason);
    return png;
}

}  // namespace

const Skins::Drawing& Skins::drawing(const std::string& name) {
    auto [found, added] = drawings_.try_emplace(name);
    Drawing& drawing = found->second;
    if (!added) return drawing;

    size_t hash = name.find('#');
    const std::string file = "/" + name.substr(0, hash) + ".svg";
    std::string path = folder_ + file;
    if (!std::ifstream(path) && std::ifstream(drawnFolder_ + file)) path = drawnFolder_ + file;
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_file(path.c_str(), pugi::parse_default | pugi::parse_ws_pcdata);
    pugi::xml_node svg = document.child("svg");
    if (!result || !svg) {
        drawings_.erase(found);
        throw Error("there is no skin " + name + " (" + path + ": " + result.description() + ")");
    }
    files_.insert(path);

    drawing.size = {svg.attribute("width").as_double(), svg.attribute("height").as_double()};
    if (!svg.attribute("viewBox"))
        svg.append_attribute("viewBox") =
            ("0 0 " + numberText(drawing.size.width) + " " + numberText(drawing.size.height)).c_str();
    svg.attribute("width") = "{width}";
    svg.attribute("height") = "{height}";
    std::istringstream margins(svg.attribute("data-grid").as_string());
    for (double margin; margins >> margin;) drawing.margins.push_back(margin);
    if (!drawing.margins.empty() && drawing.margins.size() != 4)
        throw Error(path + ": data-grid needs the four margins left, top, right, bottom");
    if (!drawing.margins.empty()) svg.append_attribute("preserveAspectRatio") = "none";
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
        wish.width = skin.size.width * wish.scale;
        wish.height = skin.size.height * wish.scale;
    }
    wish.width = std::max(1.0, std::round(wish.width));
    wish.height = std::max(1.0, std::round(wish.height));
    auto [found, added] = drawn_.try_emplace(wish);
    if (!added) return found->second;

    std::string svg = skin.svg;
    replaceAll(svg, "{width}", numberText(wish.width));
    replaceAll(svg, "{height}", numberText(wish.height));
    replaceAll(svg, "{tint}", wish.tint.empty() ? "#2e8b7a" : wish.tint);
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
        cut(skin.margins[0] * wish.scale, skin.margins[2] * wish.scale, picture.width, picture.left, picture.right);
        cut(skin.margins[1] * wish.scale, skin.margins[3] * wish.scale, picture.height, picture.top, picture.bottom);
    }
    picture.png = draw(svg, picture.width, picture.height, wish.name);
    auto same = std::find(file_.pictures.begin(), file_.pictures.end(), picture);
    found->second = uint32_t(same - file_.pictures.begin());
    if (same == file_.pictures.end()) file_.pictures.push_back(std::move(picture));
    return found->second;
}
