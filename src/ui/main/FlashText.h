#pragma once
#include "stage/display/DisplayObject.h"

namespace ui {

using namespace stage;

// Animated prompts that play once on the main screen, one of a group at a time.
class FlashText {
public:
    static void addItem(const std::string& group, const std::string& key, const Ref<DisplayObject>& clip, double x,
                        double y);
    // An unknown key only stops the others.
    static void play(const std::string& group, const std::string& key);
};

}  // namespace ui
