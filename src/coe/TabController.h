#pragma once
#include "coe/ItemEvent.h"
#include "stage/display/Clip.h"

namespace coe {

// Makes tabs of clips in a layout (frame 1 is normal, frame 3 selected), each with a content that is
// seen while its tab is selected. Several tabs may share a content. A tap selects a tab and is sent as
// ItemEvent::CLICK, also on the selected one; changes by code send nothing.
class TabController : public EventDispatcher {
public:
    // The first tab starts selected.
    void add(Clip* tab, DisplayObject* content = nullptr);
    int count() const { return static_cast<int>(tabs_.size()); }
    // Forgets all tabs and leaves them as they are.
    void reset();

    int selectedIndex() const { return selectedIndex_; }  // -1 for none
    void setSelectedIndex(int index);
    DisplayObject* activeContent() const { return getContent(selectedIndex_); }
    DisplayObject* getContent(int index) const;
    void setContent(int index, DisplayObject* content);

    // The visible tabs close the gap, toward the first one or the last one. When the selected one is
    // hidden, the first other one that is visible is selected.
    void setTabVisible(int index, bool visible);
    bool alignRight() const { return alignRight_; }
    void setAlignRight(bool right);

private:
    struct Tab {
        Ref<Clip> clip;
        Ref<DisplayObject> content;
        Point home;
    };
    void show(int index, bool selected);
    void closeRanks();
    void onTap(PointerEvent& event);

    std::vector<Tab> tabs_;
    int selectedIndex_ = -1;
    bool alignRight_ = false;
};

}  // namespace coe
