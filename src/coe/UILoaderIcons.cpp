// The icons that all views share.
#include <cmath>
#include <deque>

#include "coe/UILoader.h"
#include "stage/base/TextHash.h"
#include "stage/display/Bitmap.h"

namespace coe {

namespace {

struct Cache {
    TextMap<Ref<Object>> icons;
    // Holds the keys of the icons that are not permanent; permanent ones are missing here and so
    // are never dropped.
    std::deque<std::string> evictable;  // the oldest first
};

Cache& cache() {
    static auto& shared = *new Cache();
    return shared;
}

Ref<Object> stillPicture(DisplayObject& object) {
    // A bitmap already has an image, which is handed on without drawing.
    if (auto* bitmap = dynamic_cast<Bitmap*>(&object)) return bitmap->image();
    // Rounded up so that a part of a pixel at the edge still has room: a width of 20.3 gives 21.
    auto image = make<Image>(int(std::ceil(object.width())), int(std::ceil(object.height())));
    image->draw(object);
    return image;
}

}  // namespace

void UILoader::addIconCache(const std::string& key, const Ref<Object>& picture, bool permanent, bool copyAsBitmap) {
    auto& [icons, evictable] = cache();
    // This also keeps a key from entering the queue twice.
    if (icons.contains(key)) return;
    auto* object = dynamic_cast<DisplayObject*>(picture.get());
    icons[key] = copyAsBitmap && object ? stillPicture(*object) : picture;
    if (permanent) return;
    constexpr int dropped = 20;
    // Checked before the new key is added, so the queue can reach 121. The next icon then drops
    // the 20 oldest, leaving 101, and makes it 102.
    if (evictable.size() > MAX_POOL_SIZE)
        for (int i = 0; i < dropped; ++i) {
            icons.erase(evictable.front());
            evictable.pop_front();
        }
    evictable.push_back(key);
}

Ref<Object> UILoader::getIconFromCache(const std::string& key) {
    auto found = cache().icons.find(key);
    return found == cache().icons.end() ? Ref<Object>() : found->second;
}

}  // namespace coe
