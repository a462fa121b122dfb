/*
 * Puts one picture into a view, loading it if need be, and fits it to the view's size. Every
 * source first passes through clear, which closes the loader and takes away the old picture and
 * signs. Ready pictures go straight to show, while addresses go through load and reach show in
 * onLoaded. Icons are looked for in the shared cache first, and are stored there once loaded.
 * layout places the picture and the signs and runs again whenever one of them or the size changes.
 */
#include "coe/UILoader.h"

#include <algorithm>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/ports/IconPort.h"
#include "stage/base/Numbers.h"
#include "stage/display/Bitmap.h"

namespace coe {

namespace {

// An image, or the one symbol of an asset file; null for anything else.
Ref<DisplayObject> pictureIn(const game::LoaderExt& loader) {
    if (auto* image = loader.contentAs<Image>()) return make<Bitmap>(image);
    auto* library = loader.contentAs<AssetLibrary>();
    if (!library || library->symbols().empty()) return {};
    return library->create(library->symbols().front());
}

}  // namespace

void UILoader::clear() {
    if (loadingSign_) loadingSign_->removeFromParent();
    if (failedSign_) failedSign_->removeFromParent();
    if (loader_) loader_->close();
    // The object may have been added elsewhere in the meantime; then it is left there.
    if (content_ && content_->parent() == this) remove(content_.get());
    content_ = nullptr;
    loaded_ = false;
    // An empty id tells onLoaded and onFailed that no icon is being loaded, whatever bigIcon_
    // says.
    icon_.clear();
}

void UILoader::setSrc(const std::string& address) {
    clear();
    if (!address.empty()) load(address);
}

void UILoader::setSrc(const Ref<Image>& image) {
    clear();
    if (image) show(make<Bitmap>(image));
}

void UILoader::setSrc(const Ref<DisplayObject>& object) {
    clear();
    if (object) show(object);
}

void UILoader::setIconSrc(const std::string& id) {
    Ref<Object> cached = getIconFromCache(id);
    if (auto* image = dynamic_cast<Image*>(cached.get())) return setSrc(Ref<Image>(image));
    loadIcon(id, false);
}

void UILoader::setBigIconSrc(const std::string& id) {
    Ref<Object> cached = getIconFromCache(id + "_b");
    // Comes before the check for a parent: if the cached object is the one shown here, this frees
    // it to be shown again.
    clear();
    if (auto* image = dynamic_cast<Image*>(cached.get())) return setSrc(Ref<Image>(image));
    auto* object = dynamic_cast<DisplayObject*>(cached.get());
    // A display object has one parent only, so one that is on view elsewhere is not taken; the
    // icon is loaded anew.
    if (object && !object->parent()) return setSrc(Ref<DisplayObject>(object));
    loadIcon(id, true);
}

void UILoader::loadIcon(const std::string& id, bool big) {
    const std::string address = id.empty() ? id : IconPort::inst().address(id, big);
    if (big && address.empty()) return setIconSrc(id);
    setSrc(address);
    // Set after setSrc, whose clear empties it.
    icon_ = id;
    bigIcon_ = big;
}

void UILoader::load(const std::string& address) {
    if (!loader_) {
        // Made once and used again for later addresses, so the listeners are added only once.
        loader_ = make<game::LoaderExt>();
        loader_->listen(Event::COMPLETE, {this, &UILoader::onLoaded});
        loader_->listen(Event::ERROR, {this, &UILoader::onFailed});
    }
    if (loadingSign_) {
        add(loadingSign_);
        layout();
    }
    loader_->load(address);
}

void UILoader::onLoaded() {
    Ref<DisplayObject> picture = pictureIn(*loader_);
    if (!picture) return onFailed();
    if (loadingSign_) loadingSign_->removeFromParent();
    // The icon is stored before show, whose layout may scale it. A big one is stored as the object
    // itself, a small one as a still image that many views can show at once.
    if (!icon_.empty() && bigIcon_) addIconCache(icon_ + "_b", picture);
    if (!icon_.empty() && !bigIcon_) addIconCache(icon_, picture, false, true);
    show(picture);
    dispatch(Event::COMPLETE);
}

void UILoader::onFailed() {
    // A big icon that fails gives way to the small one. The id is copied because clear empties
    // icon_ while setIconSrc still needs it.
    if (bigIcon_ && !icon_.empty()) return setIconSrc(std::string(icon_));
    if (loadingSign_) loadingSign_->removeFromParent();
    if (!errorImage_) return;
    if (!failedSign_) {
        failedSign_ = CoeAssets::createObject<DisplayObject>("下载失败");
        failedSign_->setTakesPointer(false);
    }
    add(failedSign_);
    layout();
}

void UILoader::show(const Ref<DisplayObject>& content) {
    content_ = content;
    // Must be set before layout, which leaves the content alone without it.
    loaded_ = true;
    add(content_);
    layout();
}

void UILoader::setShowProgress(bool show) {
    if (!show || loadingSign_) return;
    // Only made here; load puts it on view.
    loadingSign_ = core::SwfLib::createObject("进度圆圈", "qie_tu");
    loadingSign_->setTakesPointer(false);
}

void UILoader::setWidth(double width) {
    UISprite::setWidth(width);
    widthSet_ = true;
    layout();
}

void UILoader::setHeight(double height) {
    UISprite::setHeight(height);
    heightSet_ = true;
    layout();
}

void UILoader::layout() {
    // The circle turns around its middle, the failure sign starts at its corner.
    if (loadingSign_ && loadingSign_->parent())
        loadingSign_->setPosition(widthSet_ ? whole(width() / 2) : CoeConfig::LOADING_SIGN_WIDTH / 2,
                                  heightSet_ ? whole(height() / 2) : CoeConfig::LOADING_SIGN_HEIGHT / 2);
    if (failedSign_ && failedSign_->parent())
        failedSign_->setPosition(widthSet_ ? whole((width() - CoeConfig::LOADE_FAILED_SIGN_WIDTH) / 2) : 0,
                                 heightSet_ ? whole((height() - CoeConfig::LOADE_FAILED_SIGN_HEIGHT) / 2) : 0);
    if (!loaded_) return;

    Rect natural = content_->bounds();
    if (scaleContent_) {
        content_->setPosition(0, 0);
        // An empty picture would mean a division by zero.
        if (natural.empty()) return;
        content_->setScaleX(width() / natural.width);
        content_->setScaleY(height() / natural.height);
        return;
    }
    double scale = 1;
    // A picture of 200 by 80 in a view of 100 by 50 gets min(1, 0.5, 0.625) = 0.5 and is shown at
    // 100 by 40. The 1.0 keeps small pictures from growing.
    if (shrinkContent_ && !natural.empty()) scale = std::min({1.0, width() / natural.width, height() / natural.height});
    content_->setScaleX(scale);
    content_->setScaleY(scale);
    natural.width *= scale;
    natural.height *= scale;
    // Calls the base class so that widthSet_ stays false and the next picture can set the size
    // again.
    if (!widthSet_) UISprite::setWidth(natural.width);
    if (!heightSet_) UISprite::setHeight(natural.height);
    // What was given no size is aligned to a point.
    auto place = [](int align, double room, double size) {
        // 1 centres and 2 moves to the far edge, so both alignments must count in that order.
        // Without a set size the room is 0: a picture 40 wide stands at -20 when centred and at
        // -40 for the far edge.
        return align == 1 ? whole((room - size) / 2) : align == 2 ? whole(room - size) : 0;
    };
    content_->setPosition(place(int(horizontalAlign_), widthSet_ ? width() : 0, natural.width),
                          place(int(verticalAlign_), heightSet_ ? height() : 0, natural.height));
}

}  // namespace coe
