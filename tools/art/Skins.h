#pragma once
#include <map>
#include <set>
#include <string>

#include "stage/art/ArtFile.h"
#include "stage/draw/Image.h"

// Draws the SVG files of art/skins, and those that the build has drawn, and collects the pictures, each once.
class Skins {
public:
    Skins(std::string folder, std::string drawnFolder, stage::ArtFile& file)
        : folder_(std::move(folder)), drawnFolder_(std::move(drawnFolder)), file_(file) {}

    // How a skin is to be drawn. `name` is the file's without ".svg", with "#state" for a state.
    struct Wish {
        std::string name;
        std::string tint;         // takes the place of {tint}
        int step = 0, steps = 1;  // for {step}, {part} and {turn} of series
        // Skins with a grid are drawn in their own size times the scale, or as high as asked for when their margins
        // leave nothing between them; others as large as asked for.
        double scale = 1, width = 0, height = 0;
        auto operator<=>(const Wish&) const = default;
    };
    struct Size {
        double width = 0, height = 0;
    };

    Size size(const std::string& name);
    // The index of the picture in the file, where encode() puts all of them in the end.
    uint32_t picture(Wish wish);
    void encode();
    // All files that were read, for the build.
    const std::set<std::string>& files() const { return files_; }

private:
    struct Drawing {
        std::string svg;
        Size size;
        std::vector<double> margins;  // left, top, right, bottom; empty without a grid
    };
    const Drawing& drawing(const std::string& name);
    uint32_t add(const stage::ArtFile::Picture& picture, stage::Ref<stage::Image> image);

    std::string folder_, drawnFolder_;
    stage::ArtFile& file_;
    std::map<std::string, Drawing> drawings_;
    std::map<Wish, uint32_t> drawn_;
    std::vector<stage::Ref<stage::Image>> images_;  // beside the pictures of the file
    std::map<Wish, std::set<uint32_t>> series_;
    std::set<std::string> files_;
};
