#pragma once
#include <string>

#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// What the main screen tells of the scene: its name, the time and the weather, how long an event still lasts, and what
// an instance or an arena needs.
class SceneSigns : public Object {
public:
    // Within the art of the main screen.
    explicit SceneSigns(Sprite& art);

    void reset();
    // Seconds of the local day, or since any midnight.
    void setTime(double localSeconds);
    // -1 forgets the last weather without announcing it.
    void setWeather(int type);
    // With `autoRemove` the countdown leaves at its end, and none at all takes down the one that runs.
    void showCountdown(int seconds, const std::string& title, bool autoRemove = true);
    void showFbTools();
    void addQuitButton() { show(quit_); }
    void showFbResult(int frame) { result_->gotoAndStop(frame); }
    void showPkModel(int mode);
    void showGuaJiSign() { show(guaJi_); }
    void hideGuaJiSign() { guaJi_->removeFromParent(); }
    double guaJiSignY() const { return guaJi_->y(); }

protected:
    void onMade() override;

private:
    void show(const Ref<Sprite>& sign);
    void showWeather();
    void hideCountdown();
    void onSecond(int left);
    void onQuitTapped();

    Sprite& art_;
    const Ref<Sprite> time_, countdown_, quit_, guaJi_;
    const Ref<Clip> result_, pkModel_;
    int lastWeather_ = 0;
    bool autoRemove_ = false;
};

}  // namespace ui
