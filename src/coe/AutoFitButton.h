#pragma once
#include "coe/Label.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Sprite.h"

namespace coe {

// A button with a caption, in one of four widths, for up to 2, 4, 6 or 8 characters, unless it is given a size. It has
// no picture before its first caption. Taps are EventConfig::CLICK.
class AutoFitButton : public Sprite {
public:
    // What one most often wants to press, an ordinary button, and the way back.
    enum class Kind { main, plain, quiet };

    // Of the flags of Form, LARGE_FONT counts.
    explicit AutoFitButton(int flags = 0) : flags_(flags) {}

    const std::string& text() const { return iCaption->text(); }
    void setText(const std::string& text);
    bool enabled() const { return takesPointer(); }
    void setEnabled(bool enabled);
    void setKind(Kind kind);
    // Of its picture. Fingers may also come down a little above or below it.
    double width() const override { return iPicture->width(); }
    double height() const override { return iPicture->height(); }
    // As large as the place that the art keeps for it, whatever the words need.
    void setWidth(double width) override;
    void setHeight(double height) override;

    // The same for all, and how wide a button for so many characters is.
    static int getButtonHeight();
    static int widthFor(int characters);

protected:
    void onMade() override;

private:
    // All buttons of one kind and size share their pictures.
    struct Pictures {
        Ref<Image> released, pressed;
    };
    const Pictures& pictures() const;
    void showPicture(bool pressed);
    void layOut();
    void onPress();
    void onRelease();

    const int flags_;
    Kind kind_ = Kind::plain;
    int iStep = 0;
    int width_ = 0, height_ = 0;  // 0 as the words need it
    Ref<Bitmap> iPicture;
    Ref<Label> iCaption;
};

}  // namespace coe
