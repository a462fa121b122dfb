/*
 * Builds display objects from the nodes of a library file and serves their pictures. create()
 * picks a maker by kind, and a use goes back into create() for the root it names. Pictures sit in
 * two caches: pictures_ has one slot for each picture of the file, stretched_ holds the sizes cut
 * from those that have a grid. prepare() may hand the decoding to a worker; the private image()
 * then collects that result, or decodes on the spot if nothing was prepared.
 */
#include "stage/art/ArtSource.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <optional>
#include <set>
#include <utility>

#include "stage/art/ArtClip.h"
#include "stage/display/Bitmap.h"
#include "stage/draw/PictureFile.h"
#include "stage/text/TextField.h"
#include "stage/text/TextStyle.h"

namespace stage {

using Kind = ArtFile::Kind;
using Flag = ArtFile::Flag;

namespace {

constexpr double largest = 4096;  // beyond this the whole is stretched

std::optional<Rect> gridOf(const ArtFile::Picture& picture) {
    if (!picture.stretches()) return {};
    // The file stores edges, Rect wants a size: left 10 and right 30 give a width of 20.
    return Rect{double(picture.left), double(picture.top), double(picture.right - picture.left),
                double(picture.bottom - picture.top)};
}

// Their fonts are prepared from now on, before the texts are made.
void findFonts(const std::vector<ArtFile::Node>& nodes, std::set<std::pair<float, bool>>& found) {
    // Children come first, so the continue below can't skip them. A pair of size and weight
    // already in the set is not asked for again.
    for (const ArtFile::Node& node : nodes) {
        findFonts(node.children, found);
        if (node.kind != Kind::text || !found.emplace(node.fontSize, node.is(Flag::bold)).second) continue;
        TextFormat format;
        format.size = node.fontSize;
        format.bold = node.is(Flag::bold);
        TextFont::find(format);
    }
}

}  // namespace

// Done by who comes first, the worker or the frame that needs the picture; the other one waits for it.
struct ArtSource::Decoding {
    explicit Decoding(Bytes bytes) : file(std::move(bytes)) {}
    PictureFile& result() {
        // If decoding throws, call_once leaves the flag unset: the next caller runs it again and
        // gets the exception itself.
        std::call_once(once, [this] { picture.emplace(file); });
        return *picture;
    }

    const Bytes file;
    std::once_flag once;
    std::optional<PictureFile> picture;
};

ArtSource::~ArtSource() = default;

void ArtSource::onMade() {
    std::set<std::pair<float, bool>> found;
    findFonts(file_.roots, found);
}

void ArtSource::prepare(uint32_t index) {
    constexpr int large = 200 * 200;  // others take less than a millisecond
    const ArtFile::Picture& file = file_.pictures.at(index);
    Picture& picture = pictures_[index];
    // 200 by 200 goes to the worker, 199 by 200 does not. Nothing is started either while a
    // decoding waits in the slot or the image is still there.
    if (file.width * file.height < large || picture.decoding || picture.image.get()) return;
    picture.decoding = std::make_shared<Decoding>(file.file);
    // The worker's function shares ownership of the Decoding, which has its own copy of the bytes,
    // so image() may empty the slot while the worker is still busy.
    picture.ticket = Loop::inst().work(
        [decoding = picture.decoding] {
            try {
                decoding->result();
            } catch (const std::exception&) {
                // Who draws it tries again, and is told.
            }
        },
        [this, index] { image(index); });
}

Ref<Image> ArtSource::image(uint32_t index) {
    Picture& picture = pictures_.at(index);
    Ref<Image> image = picture.image.get();
    if (!image) {
        // The slot is emptied before result() can throw, so a failed decoding isn't kept and a
        // later call starts afresh from the file's bytes.
        const std::shared_ptr<Decoding> decoding = std::exchange(picture.decoding, nullptr);
        picture.ticket = nullptr;
        image = decoding ? decoding->result().image() : Image::decode(file_.pictures[index].file);
        picture.image.set(image);
    }
    return image;
}

Ref<Image> ArtSource::image(uint32_t picture, double width, double height) {
    const Ref<Image> whole = image(picture);
    std::optional<Rect> grid = gridOf(file_.pictures[picture]);
    // Sizes are whole pixels from 1 to 4096, so 119.6 and 120.4 both become 120 and share one
    // image, and a width of 0 becomes 1.
    Size size{picture, int(std::clamp(std::round(width), 1.0, largest)),
              int(std::clamp(std::round(height), 1.0, largest))};
    if (!grid || (whole->width() == size.width && whole->height() == size.height)) return whole;
    KeptImage& stretched = stretched_[size];
    if (Image* image = stretched.get()) return image;
    Ref<Image> image = whole->nineSlice(*grid, size.width, size.height, true);
    stretched.set(image);
    return image;
}

Ref<DisplayObject> ArtSource::create(const ArtFile::Node& node) {
    Ref<DisplayObject> object;
    switch (node.kind) {
        case Kind::clip:
            object = make<ArtClip>(Ref<ArtSource>(this), node);
            break;
        case Kind::picture:
            object = createBitmap(node);
            break;
        case Kind::text:
            object = createText(node);
            break;
        case Kind::use:
            object = createUse(node);
            break;
    }
    object->setName(node.name);
    // createUse() has already placed its object with the root's origin added; setting x and y
    // again would lose that.
    if (node.kind != Kind::use) object->setPosition(node.x, node.y);
    object->setAlpha(node.alpha);
    object->setVisible(!node.is(Flag::hidden));
    // Only ever switched off here. Passing true would undo what createText() chose, or what the
    // root of a use asked for.
    if (node.is(Flag::untouched)) object->setTakesPointer(false);
    return object;
}

Ref<DisplayObject> ArtSource::createBitmap(const ArtFile::Node& node) {
    Ref<Bitmap> bitmap = make<Bitmap>(image(node.frames[0]), true);
    bitmap->setGrid(gridOf(file_.pictures[node.frames[0]]));
    bitmap->setWidth(node.width);
    bitmap->setHeight(node.height);
    return bitmap;
}

Ref<DisplayObject> ArtSource::createText(const ArtFile::Node& node) {
    Ref<TextField> field = make<TextField>();
    TextFormat format;
    format.size = node.fontSize;
    // Only the first colour is applied here, and colors must not be empty.
    format.color = node.colors[0];
    format.bold = node.is(Flag::bold);
    // The number is cast as it stands, so the file and Align must count alike.
    format.align = Align(node.align);
    field->setDefaultFormat(format);
    field->setMultiline(node.is(Flag::multiline));
    field->setWraps(node.is(Flag::multiline));
    field->setEditable(node.is(Flag::editable));
    field->setSelectable(node.is(Flag::editable));
    field->setMasked(node.is(Flag::password));
    if (!node.allowed.empty()) field->setAllowed(node.allowed);
    field->setMaxLength(node.maxLength);
    field->setWidth(node.width);
    field->setHeight(node.height);
    field->setShrinks(true);
    field->setText(node.text);
    field->setTakesPointer(field->editable());  // what lies beneath is pressed, until the text gets a link
    return field;
}

Ref<DisplayObject> ArtSource::createUse(const ArtFile::Node& node) {
    const ArtFile::Node& root = file_.roots[node.root];
    // The root gets its own name, alpha and visibility first; the outer create() then replaces
    // them with those of the use. Uses must not form a circle, or this never ends.
    Ref<DisplayObject> object = create(root);
    if (node.width > 0) object->setWidth(node.width);
    if (node.height > 0) object->setHeight(node.height);
    // Read after the resizing, since the origin grows with the object: x 50, originX 10 and a
    // scale of 2 give 70.
    object->setPosition(node.x + root.originX * object->scaleX(), node.y + root.originY * object->scaleY());
    return object;
}

}  // namespace stage
