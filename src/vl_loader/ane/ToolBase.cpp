#include "vl_loader/ane/ToolBase.h"

namespace vl_loader {

ToolBase::ToolBase(Ref<Extension> context) : context_(std::move(context)) {
    if (!context_) throw Error("an extension context must be supplied");
}

void ToolBase::onMade() { context_->listen(StatusEvent::STATUS, {this, &ToolBase::passOn}); }

Extension& ToolBase::extension() const {
    if (!context_) throw Error("the extension context is empty");
    return *context_;
}

void ToolBase::dispose() {
    if (!context_) return;
    context_->unlisten(StatusEvent::STATUS, {this, &ToolBase::passOn});
    std::exchange(context_, nullptr)->dispose();
}

}  // namespace vl_loader
