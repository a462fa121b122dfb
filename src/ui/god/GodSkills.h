#pragma once
#include <functional>
#include <string>
#include <vector>

#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace coe {
class UILoader;
}

namespace ui {

using namespace stage;

// The skills of a god in the slots "s1" to "s12" of a panel, each with its tip.
class GodSkills : public Object {
public:
    using Tapped = std::function<void(const std::string& skill)>;
    explicit GodSkills(Container& panel, Tapped tapped = {}) : panel_(panel), tapped_(std::move(tapped)) {}

    // Records with `id` and `lvl`; those beyond the slots are not shown.
    void show(const Value& skills);

protected:
    void onMade() override;

private:
    struct Slot {
        Container* clip;
        Ref<coe::UILoader> icon;
        std::string skill = {};
    };
    Container& panel_;
    const Tapped tapped_;
    std::vector<Slot> slots_;
};

}  // namespace ui
