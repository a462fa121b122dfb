#pragma once
#include <memory>
#include <string>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/display/DisplayObject.h"
#include "stage/draw/Image.h"

namespace stage {

// Named symbols: pictures, frames, texts and named children, as data made from art/ by the build.
class AssetLibrary : public Object {
public:
    // An Error says what is wrong with the bytes; nothing half-read remains.
    static Ref<AssetLibrary> read(Bytes bytes);
    ~AssetLibrary() override;

    bool has(std::string_view symbol) const;
    std::vector<std::string> symbols() const;
    // A new instance: a Clip with its children, which are Clips and TextFields where they have names; a
    // Bitmap for a picture symbol. Both keep their corners when they are given another size. An unknown
    // symbol is an Error that names it.
    Ref<DisplayObject> create(std::string_view symbol) const;
    // The image of a picture symbol in the symbol's size, the same one for as long as it is in use; null
    // for symbols of other kinds.
    Ref<Image> image(std::string_view symbol) const;
    // Has a worker decode it meanwhile, for who will ask for a large one soon.
    void prepareImage(std::string_view symbol) const;

private:
    AssetLibrary();
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace stage
