#pragma once
#include "stage/base/Value.h"

namespace ui {

// Takes the new values of an improved skill (`kid`) into its record in a list; fields that it does not have are not
// added. False when the list has no such skill.
inline bool applySkillChange(const stage::Value& skills, const stage::Value& result) {
    if (result["exp"].isNothing()) result.record()->set("exp", 0);
    const stage::List* list = skills.list();
    for (size_t i = 0; list && i < list->size(); ++i) {
        stage::Record* skill = list->get(i).record();
        if (!skill || skill->get("id").view() != result["kid"].view()) continue;
        const stage::Ref<stage::Record> old = skill->copy();
        for (const stage::Record::Entry& field : *old)
            if (field.key.view() != "id" && result.record()->has(field.key.view()))
                skill->set(field.key, result[field.key.view()]);
        return true;
    }
    return false;
}

}  // namespace ui
