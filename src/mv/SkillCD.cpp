/*
 * Keeps the cooldowns of skills and items and tells the main screen how far they are. coolDown and
 * coolDownYao book an entry in ticks, tick advances all entries and erases the finished ones, and
 * an id without an entry has progress 0.
 */
#include "mv/SkillCD.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "core/Defs.h"
#include "game/Timers.h"
#include "mv/ports/MainPort.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Frames.h"

namespace mv {

using core::Defs;

void SkillCD::onMade() { game::Timers::inst().add(1, 0, {this, &SkillCD::tick}); }

void SkillCD::coolDown(const std::string& id, double seconds) {
    const bool skill = id.starts_with('k');
    Ref<Record> definition = Defs::getDef(skill ? "trick" : "item", id);
    // Zero stands for the time in the definition. An item that the skill depends on cools down
    // equally long.
    if (seconds == 0) seconds = definition->num("cool_time");
    if (skill && definition->flag("dep_item")) book(definition->str("dep_item"), seconds);
    book(id, seconds);
}

void SkillCD::coolDownYao() {
    constexpr double potionSeconds = 2;
    book(i_Yao, potionSeconds);
}

void SkillCD::book(const std::string& id, double seconds) {
    constexpr double longest = 1e6;
    // Written this way round, the test also turns away NaN. The limit of 1e6 seconds keeps the
    // tick count bounded.
    if (!(seconds > 0)) return;
    cooling_[id] = {0, whole(std::min(seconds, longest) * Frames::rate) + 1};
    MainPort::inst().notifyCooling(id, 0);
}

int SkillCD::getCdProgress(const std::string& id) const {
    auto found = cooling_.find(id);
    return found == cooling_.end() ? 0 : found->second.percent();
}

void SkillCD::tick() {
    std::vector<std::pair<std::string, int>> changed;  // told at the end: who hears it may book anew
    for (auto each = cooling_.begin(); each != cooling_.end();) {
        Cooldown& cooldown = each->second;
        ++cooldown.counter;
        // Reported only when the whole percentage has changed, not on every tick.
        if (int percent = cooldown.percent(); percent != std::exchange(cooldown.reported, percent))
            changed.emplace_back(each->first, percent);
        each = cooldown.counter >= cooldown.time ? cooling_.erase(each) : std::next(each);
    }
    for (const auto& [id, percent] : changed) MainPort::inst().notifyCooling(id, percent);
}

}  // namespace mv
