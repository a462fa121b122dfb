#pragma once
#include <string>
#include <vector>

#include "coe/Form.h"
#include "coe/PopupWindow.h"

namespace ui {

using namespace stage;

// What can be done with another player, as a small menu. Its owner says which player it is, shows it, and does what
// the chosen entry says:
//
//     menu_ = make<UserPopupMenu>();
//     for (const char* key : {"profile", "team", "pm"}) menu_->addFunction(key);
//     menu_->listen(coe::ItemEvent::CLICK, {this, &FriendsUI::onMenu});
//     ...
//     menu_->iUserId = id, menu_->iUserName = name;
//     menu_->showOnButton(row);
//
//     void FriendsUI::onMenu(coe::ItemEvent& event) {
//         core::GamePort::inst().handleUserMenu(*event.text, menu_->iUserId, menu_->iUserName);
//     }
class UserPopupMenu : public coe::PopupWindow {
public:
    std::string iUserId, iUserName;

    // An entry of the shared vocabulary, with its usual caption.
    void addFunction(const std::string& key);
    void addItem(const std::string& caption, const std::string& key);
    // Seen at the next showing; of entries with one key only the first.
    void setItemVisible(const std::string& key, bool visible);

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
