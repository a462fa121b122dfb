#pragma once
#include "game/world/JtBitmap.h"
#include "stage/display/Container.h"

namespace game {

// An animation that plays by itself: scene items, exits, weather, glows.
class JtSprite : public Container {
public:
    explicit JtSprite(const Ref<PlaySettings>& settings = {})
        : iPlaySettings(settings ? settings : make<PlaySettings>()) {}

    // Begins anew, in a random direction; a disposed sprite can be used again. It does not play yet.
    void create(std::string_view path);
    void dispose();
    void load() { iBitmap->load(); }

    // Loads the animation and plays it on every tick.
    bool playing() const { return playing_; }
    void setPlaying(bool playing);
    int direction() const { return iPlaySettings->direction; }
    void setDirection(int direction);
    int action() const { return iPlaySettings->action; }
    void setAction(int action);
    // Start at a random frame.
    void setRandom(bool random) { random_ = random; }
    // The top left corner of the animation's bounds, in place of its ground point, lies at the origin.
    void setTopLeftOrigin(bool topLeft) { topLeftOrigin_ = topLeft; }
    // Called at the end of every pass.
    void setPlayEndingCallback(const Delegate<void(JtSprite&)>& callback) { playEndingCallback_ = callback; }

    // One tick, for owners that let the sprite tick themselves.
    void update();

    const Ref<PlaySettings> iPlaySettings;
    Ref<JtBitmap> iBitmap;

protected:
    void onMade() override;

private:
    void begin(const ActionData& action);
    void adjustLayout();

    bool ready_ = false;  // the action has been decoded since create()
    bool playing_ = false, disposed_ = false, random_ = false, topLeftOrigin_ = false;
    Delegate<void(JtSprite&)> playEndingCallback_;
};

}  // namespace game
