#pragma once
#include <functional>

#include "coe/PopupMenu.h"

namespace coe {

// A box with the chosen one of several values, which opens a menu of all. A choice in it is sent as
// ItemEvent::CLICK, also when the same value is chosen again; selectedIndex() has it already.
class ComboBox : public UISprite {
public:
    const std::vector<Value>& items() const { return iListData; }
    // Selects the first value.
    void setItems(std::vector<Value> items);
    // -1 for none. An index without a value shows nothing.
    int selectedIndex() const { return iSelectedIndex; }
    void setSelectedIndex(int index);
    // How values are shown, from the next setItems() or setSelectedIndex() on; as they are without one.
    void setTextProvider(std::function<std::string(const Value&)> provider) { iTextProvider = std::move(provider); }
    // What the box shows; writing it selects nothing.
    const std::string& text() const { return iTextField->text(); }
    void setText(const std::string& text) { iTextField->show(text); }
    void setMaximumRowCount(int rows) { iListMenu->setVisibleItemCount(rows); }

    bool enabled() const { return insideTakesPointer(); }
    void setEnabled(bool enabled);
    void setWidth(double width) override;
    void setHeight(double height) override;

protected:
    void onMade() override;

private:
    std::string textOf(const Value& value) const { return iTextProvider ? iTextProvider(value) : value.str(); }
    void onPress() { iMyBackground->gotoAndStop(3); }
    void onRelease() { iMyBackground->gotoAndStop(1); }
    void onTap() { iListMenu->showOnButton(iMyBackground.get()); }
    void onChoice(ItemEvent& event);

    Ref<Clip> iMyBackground;
    Ref<DisplayObject> iArrow;
    Ref<Label> iTextField;
    Ref<PopupMenu> iListMenu;
    int iSelectedIndex = 0;
    std::vector<Value> iListData;
    std::function<std::string(const Value&)> iTextProvider;
};

}  // namespace coe
