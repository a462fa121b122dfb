#pragma once
#include "vl_loader/ane/ToolBase.h"

namespace vl_loader {

// The store channel's login, payment and member centre. The game calls it by the names of the operations, with what all
// channels are given; the extension takes only some of that.
class VovodezProxy : public ToolBase {
public:
    using ToolBase::ToolBase;
    Value call(const std::string& operation, const std::vector<Value>& arguments = {}) override;
};

class VovodezANE {
public:
    static constexpr const char* EXT_ID = "com.oramo.velmor.ane.VovodezANE";
    // The same one for the whole run; an Error on devices without the extension.
    static const Ref<VovodezProxy>& vovodezProxy() {
        static const auto& proxy = *new Ref<VovodezProxy>(make<VovodezProxy>(Extension::create(EXT_ID)));
        return proxy;
    }
};

}  // namespace vl_loader
