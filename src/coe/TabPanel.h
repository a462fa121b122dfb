#pragma once
#include "coe/ItemEvent.h"
#include "coe/TabButton.h"
#include "stage/base/Value.h"

namespace coe {

// A column of tabs on a background of its own, each with a content that is seen while it is selected.
// A tap selects a tab and is sent as ItemEvent::CLICK; changes by code send nothing.
class TabPanel : public Sprite {
public:
    // The first tab starts selected.
    void addTab(const std::string& text, const Ref<DisplayObject>& content = {});
    // With a picture as its title.
    void addTabMobile(const Ref<DisplayObject>& title, const Ref<DisplayObject>& content = {});
    // Several at once: texts, or records with a text or picture as `title` and a `content`.
    void create(const List& tabs);
    int count() const { return static_cast<int>(iTabs.size()); }

    int selectedIndex() const { return iSelectedIndex; }  // -1 for none
    void setSelectedIndex(int index);
    DisplayObject* activeContent() const { return getContent(iSelectedIndex); }
    DisplayObject* getContent(int index) const;
    void setContent(int index, const Ref<DisplayObject>& content);
    void setContentVisible(int index, bool visible);
    void setText(int index, const std::string& text);
    // The others close ranks. There is always a selected tab as long as one can be seen.
    void setTabVisible(int index, bool visible);

    // Those of the background.
    double width() const override { return iBackground->width(); }
    double height() const override { return iBackground->height(); }
    void setWidth(double width) override { iBackground->setWidth(width); }
    void setHeight(double height) override { iBackground->setHeight(height); }

protected:
    void onMade() override;

private:
    void add(const Ref<TabButton>& tab, const Ref<DisplayObject>& content);
    void select(int index, bool selected);
    void layout();
    void onTap(PointerEvent& event);

    Ref<DisplayObject> iBackground;
    std::vector<Ref<TabButton>> iTabs;
    int iSelectedIndex = -1;
};

}  // namespace coe
