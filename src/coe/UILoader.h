#pragma once
#include "coe/UISprite.h"
#include "game/loader/LoaderExt.h"
#include "stage/draw/Image.h"
#include "stage/text/TextFormat.h"

namespace coe {

// Shows one picture: from an address, of a game icon, or ready-made. Each new source replaces what was
// shown or was still loading. Sends Event::COMPLETE when a picture that had to be loaded is in place.
class UILoader : public UISprite {
public:
    enum class VerticalAlign { top, middle, bottom };

    // An empty address shows nothing.
    void setSrc(const std::string& address);
    void setSrc(const Ref<Image>& image);
    void setSrc(const Ref<DisplayObject>& object);
    void clear();
    // The picture of an item, skill, creature, pet, mount, god or role. Where there is no big one, the
    // small one is shown.
    void setIconSrc(const std::string& id);
    void setBigIconSrc(const std::string& id);

    // A turning circle while something loads, and a sign when it has failed.
    void setShowProgress(bool show);
    bool errorImage() const { return errorImage_; }
    void setErrorImage(bool show) { errorImage_ = show; }

    DisplayObject* content() const { return content_.get(); }
    bool loaded() const { return loaded_; }
    bool empty() const { return !content_; }

    // These four take effect with the next picture or size.
    void setHorizontalAlign(Align align) { horizontalAlign_ = align; }
    void setVerticalAlign(VerticalAlign align) { verticalAlign_ = align; }
    void setScaleContent(bool scale) { scaleContent_ = scale; }
    // A picture that is larger than the view is shown as much smaller as that takes.
    void setShrinkContent(bool shrink) { shrinkContent_ = shrink; }
    // Without a size of its own the view takes that of its picture.
    void setWidth(double width) override;
    void setHeight(double height) override;

    // The icons that were loaded, for all views: an Image, which everybody may show, or a display object,
    // which can be in one place only. The first picture stored under a key stays. Those that are not
    // permanent leave in the order in which they came. A copy is a still picture of the object.
    static constexpr size_t MAX_POOL_SIZE = 120;
    static void addIconCache(const std::string& key, const Ref<Object>& picture, bool permanent = false,
                             bool copyAsBitmap = false);
    static Ref<Object> getIconFromCache(const std::string& key);

private:
    void show(const Ref<DisplayObject>& content);
    void load(const std::string& address);
    void loadIcon(const std::string& id, bool big);
    void onLoaded();
    void onFailed();
    void layout();

    Ref<DisplayObject> content_, loadingSign_, failedSign_;
    Ref<game::LoaderExt> loader_;
    std::string icon_;  // the id that is being loaded
    bool bigIcon_ = false;
    bool loaded_ = false, errorImage_ = true, scaleContent_ = false, shrinkContent_ = false, widthSet_ = false,
         heightSet_ = false;
    Align horizontalAlign_ = Align::left;
    VerticalAlign verticalAlign_ = VerticalAlign::top;
};

}  // namespace coe
