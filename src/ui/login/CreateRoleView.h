#pragma once
#include <string>

#include "core/XDataEvent.h"
#include "stage/display/Container.h"

namespace tooltip {
class RoleImage;
}

namespace ui {

using namespace stage;

// A new role: faction and sex, nation, and a name, which the server suggests.
class CreateRoleView : public Object {
public:
    explicit CreateRoleView(Ref<Container> art);
    const Ref<Container>& art() const { return iArt; }

    void setNations(const List& nations);
    // Begins with a choice by chance.
    void open();
    // Ends its movement.
    void hideFigure();

    Delegate<void()> onBack;
    Delegate<void(const std::string& name)> onCreated;

protected:
    ~CreateRoleView() override;
    void onMade() override;

private:
    void chooseBody(int choice);
    void showBody(int faction, int sex);
    void chooseNation(int nation);
    void onBackTapped();
    void onDice();
    void onCreate();
    void onNames(core::XDataEvent& event);
    void onNoNames(core::XDataEvent& event);
    void onResult(core::XDataEvent& event);
    void showName();

    const Ref<Container> iArt;
    Ref<tooltip::RoleImage> iFigure;
    std::vector<Value> iNations;
    int iFaction = 0, iSex = 0, iNation = 0;
    Value iNames;           // a `boy` and a `girl`
    bool iRolling = false;  // the player waits for names
    std::string iAsked;     // the name of the role that the server is creating
};

}  // namespace ui
