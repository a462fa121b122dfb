#pragma once
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// Runs an operation that the server described, with its question or form.
class TouchRequest : public Object {
public:
    Ref<Record> data;

    // The name of whom it is done to, empty for the operation itself.
    void send(const std::string& target = {});
};

}  // namespace ui
