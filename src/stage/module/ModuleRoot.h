#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace stage {

// What a loadable module shows of itself: a sprite for the stage and named members. Programs and
// modules meet only here, each with classes of its own; an unknown member reads as nothing.
class ModuleRoot : public Sprite {
public:
    virtual Value get(const std::string&) { return {}; }
    virtual void set(const std::string&, const Value&) {}
    virtual Value call(const std::string&, const std::vector<Value>& = {}) { return {}; }
    // The end of the module's work: it stops its timers and lets go of everything. Its code stays.
    virtual void dispose() {}
};

}  // namespace stage
