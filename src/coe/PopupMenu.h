#pragma once
#include "coe/ItemEvent.h"
#include "coe/ListView.h"
#include "coe/PopupWindow.h"

namespace coe {

// A menu at a button or a point. A tap on an entry hides it and then calls the entry's function or,
// without one, sends ItemEvent::CLICK with the entry's index among all and its name as the text.
//
// Operations that take a name change the first entry with it, if there is one. What is changed while
// the menu is open shows when it is opened next.
class PopupMenu : public PopupWindow {
public:
    explicit PopupMenu(bool hasCheckbox = false) : iHasCheckbox(hasCheckbox) {}

    using Callback = Delegate<void(ItemEvent&)>;
    void addItem(const std::string& caption, const std::optional<std::string>& name = {}, const Callback& callback = {},
                 std::optional<uint32_t> textColor = {}, const std::string& tips = {});
    void setItemVisible(const std::string& name, bool visible);
    void setItemText(const std::string& name, const std::string& caption);
    void setItemTextColor(const std::string& name, std::optional<uint32_t> color);
    void setItemTips(const std::string& name, const std::string& tips);
    // None shows no mark at all.
    void setItemChecked(const std::string& name, std::optional<bool> checked);
    void removeItem(const std::string& name);
    void clearItems();

    // More entries than this are reached by dragging; 0 shows all.
    int visibleItemCount() const { return iVisibleItemCount; }
    void setVisibleItemCount(int count);
    void setMinItemWidth(double width) { iMinItemWidth = width; }

    bool isPopupMenu() const override { return true; }

protected:
    void onMade() override;
    void onShown() override;
    double getContentWidth() const override { return iBackground->width(); }
    double getContentHeight() const override { return iBackground->height(); }

private:
    struct Entry {
        std::string caption;
        std::optional<std::string> name;
        Callback callback;
        std::optional<uint32_t> textColor;
        std::string tips;
        double width;
        bool visible = true;
        std::optional<bool> checked = {};
    };
    Entry* find(const std::string& name);
    double measure(const std::string& caption);
    void addRows();
    void resize();
    void onItem(ItemEvent& event);

    const bool iHasCheckbox;
    bool iLayoutChanged = false;
    Ref<Clip> iBackground;
    Ref<ListView> iListView;
    Ref<Label> iTestTextField;
    std::vector<Entry> iListData;
    int iVisibleItemCount = 0;
    double iMinItemWidth = 0;
};

}  // namespace coe
