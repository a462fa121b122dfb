#pragma once
#include "stage/device/Extension.h"

namespace vl_loader {

using namespace stage;

// Stands before a native extension's context: it passes calls on to it, and the context's status events to its own
// listeners.
class ToolBase : public Extension {
public:
    // An Error without a context.
    explicit ToolBase(Ref<Extension> context);

    // An Error once it is disposed.
    Extension& extension() const;
    Value call(const std::string& function, const std::vector<Value>& arguments = {}) override {
        return extension().call(function, arguments);
    }
    void dispose() override;

protected:
    void onMade() override;

private:
    void passOn(StatusEvent& status) { dispatch(status.copy()); }
    Ref<Extension> context_;
};

}  // namespace vl_loader
