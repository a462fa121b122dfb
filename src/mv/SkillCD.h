#pragma once
#include <map>
#include <string>

#include "stage/base/Single.h"

namespace mv {

using namespace stage;

// The cooldowns of skills and items, counted in ticks. The hotkey bar is told how far each has come.
class SkillCD : public Object, public Single<SkillCD> {
public:
    // All potions share one cooldown.
    static constexpr const char* i_Yao = "i_yao";

    // Without seconds, as long as the definition says. An item that a skill uses up cools with it.
    void coolDown(const std::string& id, double seconds = 0);
    void coolDownYao();
    bool canUse(const std::string& id) const { return !cooling_.contains(id); }
    bool canUseYao() const { return canUse(i_Yao); }
    // In percent; 0 when nothing cools.
    int getCdProgress(const std::string& id) const;
    int getYaoCdProgress() const { return getCdProgress(i_Yao); }
    void forget() { cooling_.clear(); }
    int getPrepareProgress(const std::string& /*id*/) const { return 0; }

protected:
    void onMade() override;

private:
    friend class Single<SkillCD>;
    SkillCD() = default;

    struct Cooldown {
        int counter, time;
        int reported = -1;  // percent
        int percent() const { return int(int64_t(counter) * 100 / time); }
    };
    void book(const std::string& id, double seconds);
    void tick();

    std::map<std::string, Cooldown> cooling_;
};

}  // namespace mv
