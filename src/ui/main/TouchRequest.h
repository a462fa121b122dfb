#pragma once
#include "coe/Window.h"
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// Runs an operation that the server described: asks its question or has its form filled in, then sends it. Who lists
// operations holds one of these. What is open for an operation belongs to that one, whatever is set later.
class TouchRequest : public Object {
public:
    const Ref<Record>& data() const { return data_; }
    // The form of the same operation keeps what was typed into it.
    void setData(const Ref<Record>& operation);
    // The NPC or corpse to which it is done; empty for what the scene itself offers.
    void setRid(const std::string& rid);
    void send();

private:
    Ref<Record> data_;
    std::string rid_;
    Ref<coe::Window> form_;
};

}  // namespace ui
