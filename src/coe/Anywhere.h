#pragma once
#include "stage/display/Stage.h"

namespace coe {

// Hears of an event wherever on the stage it happens, before anything there could stop it: of the next
// press that closes something, or of the release that ends a press.
inline void listenAnywhere(stage::Name type, const stage::Listener& listener) {
    stage::Stage::inst().listen(type, listener, true);
    stage::Stage::inst().listen(type, listener);  // on the stage itself there is no way down
}

inline void unlistenAnywhere(stage::Name type, const stage::Listener& listener) {
    stage::Stage::inst().unlisten(type, listener, true);
    stage::Stage::inst().unlisten(type, listener);
}

}  // namespace coe
