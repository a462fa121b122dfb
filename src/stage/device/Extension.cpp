/*
 * Keeps a table of factories by id, from which create() makes extensions, and implements the one
 * whose functions are plain callbacks.
 */
#include "stage/device/Extension.h"

#include "stage/loop/Loop.h"

namespace stage {

const Name StatusEvent::STATUS = "status";

namespace {
std::unordered_map<std::string, Extension::Factory>& factories() {
    static auto& all = *new std::unordered_map<std::string, Extension::Factory>();
    return all;
}
}  // namespace

void Extension::provide(const std::string& id, Factory factory) { factories()[id] = std::move(factory); }

Ref<Extension> Extension::create(const std::string& id) {
    auto found = factories().find(id);
    // An empty factory counts as none, since calling it would throw.
    return found != factories().end() && found->second ? found->second() : nullptr;
}

Value ScriptedExtension::call(const std::string& function, const std::vector<Value>& arguments) {
    auto found = functions_.find(function);
    if (found == functions_.end()) return {};
    Function does = found->second;  // which may be replaced while it runs
    return does(arguments);
}

void ScriptedExtension::answer(std::string code, std::string level) {
    Ref<StatusEvent> status = make<StatusEvent>(std::move(code), std::move(level));
    // The reference keeps the extension alive until the call runs. disposed_ is read only then, so
    // a dispose() in between still silences the answer.
    Loop::inst().later([alive = Ref<ScriptedExtension>(this), status] {
        if (!alive->disposed_) alive->dispatch(status);
    });
}

}  // namespace stage
