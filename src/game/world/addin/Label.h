#pragma once
#include <string>

#include "stage/display/Bitmap.h"
#include "stage/display/Container.h"
#include "stage/text/TextField.h"

namespace game {

using namespace stage;

class Thing;

// The name and title of a thing. They are drawn into an image when they change, and not before the thing
// is in view; those of a creature on one of its next frames.
class Label : public Container {
public:
    // To be changed before the first label is made, as by staticInit().
    static Filters cfg_textFilters;
    static TextFormat cfg_textFormat;
    static inline int cfg_labelWidth = 200, cfg_labelHeight = 50;

    Thing* iOwner = nullptr;

    virtual void create() {}
    virtual void dispose() {}

    void setText(const std::string& text) { setNameAndTitle(text); }
    void setNameAndTitle(const std::string& name, const std::string& title = {});
    // "#rrggbb"
    void setColor(const std::string& color);
    void setTitleColor(const std::string& color);

    const Ref<Image>& bitmapData() const { return image_; }
    // Of the text that is drawn, with a little air; 0 without text.
    int contentHeight() const { return contentHeight_; }
    void setVisible(bool visible) override;
    // Something has changed that is to be seen.
    bool outdated() const { return !updated_ && visible(); }
    // Draws what has changed meanwhile; says whether it did.
    bool update();

protected:
    void onMade() override { init(); }
    void init();
    // Runs once, before the first label is made.
    virtual void staticInit() {}
    // Writes name and title as markup, and has it drawn.
    virtual void internalUpdate();
    virtual void drawText(const std::string& markup);

    const std::string& labelName() const { return name_; }
    const std::string& title() const { return title_; }

private:
    void changed();
    void updateNow();

    static TextField& field();  // draws the text of all labels

    Ref<Image> image_;
    Ref<Bitmap> view_;
    std::string name_, title_, color_, titleColor_;
    int contentHeight_ = 0;
    bool updated_ = true;
};

}  // namespace game
