#pragma once
#include <string>

#include "game/Port.h"

namespace core {

// The host of the entry screens.
struct EntryPort : game::Port<EntryPort> {
    virtual void doLogin() {}
    virtual void doChooseArea() {}
    // Shows the role panel, which connects to the entry server one tick later.
    virtual void doSelectRole() {}
    // A box without a button over them, until it is closed.
    virtual void messageBox(const std::string& /*text*/) {}
    virtual void closeMessageBox() {}
    // Whether the entry screens are on the stage.
    virtual bool showing() { return false; }
    // Takes them off: the first scene has loaded.
    virtual void leave() {}
    // A file of that scene can't be had. True when it is damaged, or missing though every installation has it, and the
    // next start of the app brings it anew.
    virtual bool mend(const std::string& /*scene*/, const std::string& /*file*/, bool /*everybodyHasIt*/) {
        return false;
    }
};

}  // namespace core
