#pragma once
#include "stage/module/ModuleRoot.h"

namespace stage {

// A type that a loadable module offers under a name. Each module has a list of its own.
class ModuleType {
public:
    using Create = Ref<ModuleRoot> (*)();
    ModuleType(const char* name, Create create) : name(name), create(create), next(first) { first = this; }

    const char* const name;
    const Create create;
    const ModuleType* const next;

    static inline const ModuleType* first = nullptr;
};

// The one thing that a module file shows to the outside; add_module() puts it in.
struct ModuleEntry {
    const char* stage;  // the mark and the fingerprint of the stage it was built for
    const ModuleType* const* types;
};

}  // namespace stage

#define STAGE_MODULE_MARK "module for the stage "

// Belongs into one of the sources that are given to add_module(), in the type's namespace.
#define STAGE_MODULE_TYPE(type, name)                        \
    static const ::stage::ModuleType stageModuleType_##type( \
        name, []() -> ::stage::Ref<::stage::ModuleRoot> { return ::stage::make<type>(); })
