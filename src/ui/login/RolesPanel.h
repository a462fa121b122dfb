#pragma once
#include <vector>

#include "core/XDataEvent.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

class CreateRoleView;
class InputDialog;

// The player's roles in an area: starts, creates and deletes them. A role that was just created, or that is still in
// the game after a lost line, starts by itself.
class RolesPanel : public Sprite {
public:
    RolesPanel();
    // That of its background, whatever stands out of it.
    double width() const override;
    double height() const override;

protected:
    ~RolesPanel() override;
    void onMade() override;

private:
    void buildPasswordDialog();
    void onHidden();

    void showSelect();
    void showCreate();
    // Only one of the two views is there at a time.
    void showView(const Ref<Container>& view);

    void onRoles(core::XDataEvent& event);
    void onWelcome(core::XDataEvent& event);
    void onRemoved(core::XDataEvent& event);
    void onQueue(core::XDataEvent& event);
    void onCreated(const std::string& name);

    void showSlot(int slot);
    void onStart() { chooseSlot(0); }
    // Starts its role, or creates one where there is none.
    void chooseSlot(int slot);
    void onDelete(int slot);
    void start(const Value& role);
    void login(const Value& role);
    void onPassword();

    Ref<Container> iArt, iSelect;
    Ref<CreateRoleView> iCreate;
    Ref<InputDialog> iPwdDialog;
    std::vector<Value> iRoles;
    std::string iNewRole;  // its name in small letters, until it has started
};

}  // namespace ui
