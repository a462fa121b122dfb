/*
 * Finds symbols by name and leaves the work to one ArtSource. A name leads to an index into the
 * file's roots; create() accepts a root of any kind, while image() and prepareImage() go through
 * Inside::picture() and pass over all but pictures.
 */
#include "stage/art/AssetLibrary.h"

#include "stage/art/ArtSource.h"
#include "stage/display/Container.h"

namespace stage {

// The source is set by read(), the only place that makes a library; every other method relies on
// it.
struct AssetLibrary::Inside {
    Ref<ArtSource> source;

    // A pointer rather than a number, because index 0 is a valid root and null has to mean
    // unknown.
    const uint32_t* root(std::string_view symbol) const {
        const auto& symbols = source->file().symbols;
        auto found = symbols.find(symbol);
        return found == symbols.end() ? nullptr : &found->second;
    }
    // Null for symbols of other kinds, too.
    const ArtFile::Node* picture(std::string_view symbol) const {
        const uint32_t* index = root(symbol);
        const ArtFile::Node* node = index ? &source->file().roots[*index] : nullptr;
        return node && node->kind == ArtFile::Kind::picture ? node : nullptr;
    }
};

AssetLibrary::AssetLibrary() : inside_(std::make_unique<Inside>()) {}
AssetLibrary::~AssetLibrary() = default;

Ref<AssetLibrary> AssetLibrary::read(Bytes bytes) {
    Ref<AssetLibrary> library(new AssetLibrary);
    library->inside_->source = make<ArtSource>(ArtFile::read(bytes));
    return library;
}

bool AssetLibrary::has(std::string_view symbol) const { return inside_->root(symbol); }

std::vector<std::string> AssetLibrary::symbols() const {
    std::vector<std::string> names;
    for (const auto& [name, root] : inside_->source->file().symbols) names.push_back(name);
    return names;
}

Ref<DisplayObject> AssetLibrary::create(std::string_view symbol) const {
    const uint32_t* root = inside_->root(symbol);
    if (!root) throw Error("The asset library has no symbol " + std::string(symbol));
    Ref<DisplayObject> object = inside_->source->create(inside_->source->file().roots[*root]);
    // A root may have several names, so the container is told the one it was asked for by.
    if (auto* container = dynamic_cast<Container*>(object.get())) container->setSymbol(std::string(symbol));
    return object;
}

Ref<Image> AssetLibrary::image(std::string_view symbol) const {
    const ArtFile::Node* node = inside_->picture(symbol);
    return node ? inside_->source->image(node->frames[0], node->width, node->height) : nullptr;
}

void AssetLibrary::prepareImage(std::string_view symbol) const {
    if (const ArtFile::Node* node = inside_->picture(symbol)) inside_->source->prepare(node->frames[0]);
}

}  // namespace stage
