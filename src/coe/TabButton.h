#pragma once
#include "coe/Label.h"
#include "stage/display/Clip.h"

namespace coe {

// A tab of a TabPanel, with a text or a picture as its title.
class TabButton : public Sprite {
public:
    // The tab is as wide as the text needs.
    void setText(const std::string& text);
    // In the middle of the tab, which keeps its size.
    void setTitleObject(const Ref<DisplayObject>& title);

    // Seen while the tab is selected.
    DisplayObject* relatedContent() const { return iContent.get(); }
    void setRelatedContent(const Ref<DisplayObject>& content);
    void setSelected(bool selected);

protected:
    void onMade() override;

private:
    Ref<Clip> iBackground;
    Ref<Label> iLabel;
    Ref<DisplayObject> iContent;
    bool iSelected = false;
};

}  // namespace coe
