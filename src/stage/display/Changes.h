#pragma once
#include <cstdint>

namespace stage {

// The order of all changes to what is shown. Every display object carries the stamp of the latest
// change in it, so that what is drawn from it (the screen, a cached picture) knows whether it is out
// of date: changedAt_ > the stamp that captured() gave when it was drawn.
class Changes {
public:
    // The stamp of what changes now.
    static uint64_t now();

    // To be called just before drawing something that is kept. Gives the stamp of the latest changes
    // that the drawing shows; what changes from here on, even while it is drawn, gets a later one.
    static uint64_t captured();
};

}  // namespace stage
