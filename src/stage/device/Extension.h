#pragma once
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "stage/base/Value.h"
#include "stage/event/EventDispatcher.h"

namespace stage {

class StatusEvent : public Event {
public:
    static const Name STATUS;

    StatusEvent(std::string code, std::string level) : Event(STATUS), code(std::move(code)), level(std::move(level)) {}
    Ref<Event> copy() const override { return make<StatusEvent>(code, level); }

    const std::string code, level;
};

// A native extension of the device: named functions, and StatusEvents that answer later. Platforms
// register theirs by id; ScriptedExtension stands in for them elsewhere.
class Extension : public EventDispatcher {
public:
    using Factory = std::function<Ref<Extension>()>;
    static void provide(const std::string& id, Factory factory);
    // Null when the device has no such extension.
    static Ref<Extension> create(const std::string& id);

    // An unknown function gives nothing.
    virtual Value call(const std::string& function, const std::vector<Value>& arguments = {}) = 0;
    virtual void dispose() {}
};

class ScriptedExtension : public Extension {
public:
    using Function = std::function<Value(const std::vector<Value>&)>;
    void on(const std::string& function, Function does) { functions_[function] = std::move(does); }
    Value call(const std::string& function, const std::vector<Value>& arguments) override;
    // Sends the status after the events in hand, as a device would, but none after dispose().
    void answer(std::string code, std::string level);
    void dispose() override { disposed_ = true; }

private:
    bool disposed_ = false;
    std::unordered_map<std::string, Function> functions_;
};

}  // namespace stage
