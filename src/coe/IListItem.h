#pragma once
#include <string>

#include "stage/display/Sprite.h"

namespace coe {

using namespace stage;

class ListView;

// A row of a list. Rows are used again and again: a row comes back as it was left, so who adds one sets
// all that it shows.
class IListItem : public Sprite {
public:
    // Called once, before anything else. The list's options can be read here.
    virtual void create(ListView& owner) = 0;
    // Only rows of lists with one column are given a width.
    void setWidth(double width) override = 0;
    virtual void setText(const std::string& caption) = 0;
    virtual void setSelected(bool selected) = 0;
    // The room that the row takes up.
    virtual double getHeight() const = 0;
    virtual double getWidth() const = 0;
    // A highlight under the pointer. Lists never ask for it: nothing hovers on a touch screen.
    virtual void onRollOver() {}
    virtual void onRollOut() {}
};

}  // namespace coe
