#pragma once
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// Animated prompts that play once on the main screen, one of a group at a time. The group "weatherReport" tells of
// the changes of the weather.
class FlashText {
public:
    // A clip that is there already is replaced. The place is one on the reference screen.
    static void addItem(const std::string& group, const std::string& key, const Ref<DisplayObject>& clip, double x,
                        double y);
    // A key that the group lacks only ends the one that plays.
    static void play(const std::string& group, const std::string& key);
};

}  // namespace ui
