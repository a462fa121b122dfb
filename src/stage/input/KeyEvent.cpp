/*
 * Defines the names under which key events are sent.
 */
#include "stage/input/KeyEvent.h"

namespace stage {

const Name KeyEvent::DOWN = "keyDown", KeyEvent::UP = "keyUp";

}  // namespace stage
