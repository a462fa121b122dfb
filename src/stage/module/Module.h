#pragma once
#include <string>

#include "stage/base/Bytes.h"
#include "stage/module/ModuleRoot.h"

namespace stage {

class ModuleType;

// Program code loaded at run time, with statics of its own on every load. The bytes are copied to a
// file in memory, which nobody else can reach or replace.
// Who loads downloaded code has checked its signature on these very bytes.
class Module : public Object {
public:
    // An Error when the bytes are no module or were built for another stage.
    static Ref<Module> load(ByteView bytes);
    static Ref<Module> load(const std::string& path);

    // Whether the bytes are a whole module for this stage; nothing of them is run.
    static bool suits(ByteView bytes);

    // An instance of a type that the module names with STAGE_MODULE_TYPE; an Error for an unknown one.
    Ref<ModuleRoot> create(const std::string& type);

    // Tells builds of the stage apart: the stage's headers and the compiler.
    static std::string fingerprint();

private:
    const ModuleType* types_ = nullptr;
};

}  // namespace stage
