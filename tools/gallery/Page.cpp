/*
 * Keeps the register of gallery pages and supplies what they are built from: text fields, a sample
 * picture and asset libraries read from the build's lib folder. Pages enter the register as they
 * are constructed. The sample picture and the libraries are made on first use and then shared by
 * later callers, so a change to one shows everywhere it is used.
 */
#include "Page.h"
#include "support/Folders.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

namespace gallery {

static const std::filesystem::path folder = std::filesystem::path(test::built()) / "lib";

Page::Page(std::string name, std::string title, Ref<Sprite> (*build)())
    : name(std::move(name)), title(std::move(title)), build(build) {
    // The register holds plain pointers, so a page must outlive its use there; a static one does.
    all().push_back(this);
}

std::vector<Page*>& Page::all() {
    // Being local to the function, the list is made on the first call, so static pages in other
    // files can register in whatever order they are constructed.
    static std::vector<Page*> pages;
    return pages;
}

Ref<TextField> text(const std::string& text, double x, double y, double size, uint32_t color) {
    Ref<TextField> field = make<TextField>();
    TextFormat format;
    format.size = size;
    format.color = color;
    field->setDefaultFormat(format);
    field->setSelectable(false);
    field->setFitsText(true);
    field->setText(text);
    field->setPosition(x, y);
    return field;
}

void note(Sprite& page, const std::string& what, double x, double y) { page.add(text(what, x, y, 16, 0x9FC7BA)); }

Ref<Image> lantern() {
    static Ref<Image> image;
    if (!image) {
        Ref<Sprite> drawing = make<Sprite>();
        drawing->graphics()
            .line(3, 0xB58A45)
            .moveTo(50, 2)
            .lineTo(50, 14)
            .noLine()
            .fill(0xF3DDA0)
            .roundRect(32, 12, 36, 8, 3)
            .fill(0xC9432F)
            .ellipse(50, 48, 38, 30)
            .fill(0xF07A4F, 0.8)
            .ellipse(42, 42, 16, 18)
            .fill(0xF3DDA0)
            .roundRect(32, 76, 36, 8, 3)
            .fill(0xD9B36A)
            .rect(44, 84, 3, 20)
            .rect(50, 84, 3, 26)
            .rect(56, 84, 3, 20)
            .endFill();
        image = make<Image>(100, 112);
        image->draw(*drawing);
    }
    return image;
}

Ref<AssetLibrary> library(const std::string& name) {
    static std::map<std::string, Ref<AssetLibrary>> read;
    // This adds an empty entry for a new name. If the file can't be opened, the entry stays empty
    // and the next call tries again.
    Ref<AssetLibrary>& library = read[name];
    if (!library) {
        std::ifstream file(folder / (name + ".art"), std::ios::binary);
        if (!file) throw Error("There is no asset library " + name);
        library = AssetLibrary::read(Bytes(std::istreambuf_iterator<char>(file), {}));
    }
    return library;
}

std::vector<std::string> libraries() {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".art") names.push_back(entry.path().stem());
    // A directory is listed in no particular order.
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace gallery
