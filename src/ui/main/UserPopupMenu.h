#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "coe/Form.h"
#include "coe/PopupWindow.h"

namespace ui {

using namespace stage;

// What can be done with another player, as a small menu:
//
//     menu_ = make<UserPopupMenu>();
//     menu_->addFunctions({"profile", "team", "pm"});
//     ...
//     menu_->openFor(user["id"].str(), user["na"].str(), event.onStage);
//
// The root does what the chosen entry says. For entries that it doesn't know the owner listens to ItemEvent::CLICK,
// whose text is the entry's key.
class UserPopupMenu : public coe::PopupWindow {
public:
    std::string iUserId, iUserName;

    // An entry of the shared vocabulary, with its usual caption.
    void addFunction(const std::string& key);
    void addFunctions(std::initializer_list<const char*> keys);
    void addItem(const std::string& caption, const std::string& key);
    // Seen at the next showing; of entries with one key only the first.
    void setItemVisible(const std::string& key, bool visible);
    void setItemsVisible(std::initializer_list<const char*> keys, bool visible);
    // At a place on the stage, such as that of the tap on a row.
    void openFor(const std::string& id, const std::string& name, Point onStage);

protected:
    void onMade() override;
    void onShown() override;
    double getContentWidth() const override { return background_->width(); }
    double getContentHeight() const override { return background_->height(); }

private:
    struct Entry {
        std::string caption, name;
        bool visible = true;
    };
    void makeForm();
    void onChosen(PointerEvent& event);
    void onTap() { hide(); }

    std::vector<Entry> entries_;
    bool changed_ = false;
    Ref<Clip> background_;
    Ref<coe::Form> form_;
};

using PopupMenuPanel = UserPopupMenu;

}  // namespace ui
