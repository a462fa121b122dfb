#pragma once
#include <string>
#include <vector>

#include "stage/art/AssetLibrary.h"
#include "stage/display/Sprite.h"
#include "stage/text/TextField.h"

namespace gallery {

using namespace stage;

// A page of the gallery, 1280 × 720. A new one is a file in pages/ with a function that builds it:
//
//     static Ref<Sprite> build() { ... }
//     static Page page("clips", "动画与影片剪辑", build);
struct Page {
    Page(std::string name, std::string title, Ref<Sprite> (*build)());
    static std::vector<Page*>& all();

    std::string name, title;
    Ref<Sprite> (*build)();
};

// What pages are made of.
Ref<TextField> text(const std::string& text, double x, double y, double size = 20, uint32_t color = 0xF3EBD8);
// A small note under an example.
void note(Sprite& page, const std::string& what, double x, double y);
// A picture with a sharp outline and a soft inside, to see what drawing does to it.
Ref<Image> lantern();
// The asset library of this name, as the build made it.
Ref<AssetLibrary> library(const std::string& name);
std::vector<std::string> libraries();

}  // namespace gallery
