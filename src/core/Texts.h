#pragma once
#include "stage/base/Value.h"

namespace core {

// The text table: every message, caption and name list that the screens show, by key. Its source is
// texts.json, which is built into the program.
class Texts {
public:
    static stage::Value g;

    // A table that is no JSON is an error, which stops the start-up.
    static void init();
};

}  // namespace core
