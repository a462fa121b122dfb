#pragma once
#include "core/SwfLib.h"
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"
#include "stage/loop/SystemTimer.h"

namespace ui {

using namespace stage;

class AchievementIcons;

// Tells of an achievement that was just reached: for a few seconds, above the main screen.
class ChengJiuPrompt : public Sprite, public Single<ChengJiuPrompt> {
public:
    // The server's notice, with the `id` of the achievement. An unknown one is not told.
    void notifyNewChengJiu(const Value& notice);
    // Off the screen.
    static void clearAll();

private:
    friend class Single<ChengJiuPrompt>;
    ChengJiuPrompt();
    ~ChengJiuPrompt() override;
    void onMade() override;
    void build();
    void display();
    void showPrizes();
    void leave();

    const Ref<core::SwfLib> library_ = make<core::SwfLib>("cheng_jiu");
    Value achievement_;
    Ref<Container> panel_;
    Ref<AchievementIcons> icons_;
    Ref<SystemTimer> timer_;
};

}  // namespace ui
