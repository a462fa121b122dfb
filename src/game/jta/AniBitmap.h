#pragma once
#include <array>

#include "game/jta/PlaySettings.h"
#include "stage/display/Bitmap.h"

namespace game {

// Shows the current frame of an animation. It holds a reference to what it shows.
class AniBitmap : public Bitmap {
public:
    // Without settings it gets its own.
    explicit AniBitmap(const Ref<PlaySettings>& settings = {})
        : settings_(settings ? settings : make<PlaySettings>()) {}
    ~AniBitmap() override;

    const Ref<AniDef>& def() const { return def_; }
    void setDef(const Ref<AniDef>& def);
    bool defined() const { return def_ != nullptr; }
    const Ref<PlaySettings>& settings() const { return settings_; }
    void setSettings(const Ref<PlaySettings>& settings) { settings_ = settings; }
    // Off: while an action or frame is missing, the stand action takes its place.
    bool allowEmpty() const { return allowEmpty_; }
    void setAllowEmpty(bool allow) { allowEmpty_ = allow; }

    ActionData* getAction(int index) const { return def_ ? def_->getAction(index) : nullptr; }
    bool hasWalkAction() const { return getAction(AniDef::WALK) != getAction(AniDef::STAND); }

    // Moves the frames of a direction, 1 to 8.
    void setOffset(int direction, double x, double y) { getOffset(direction) = {x, y}; }
    Point& getOffset(int direction);
    void clearOffsets() { offsets_ = {}; }

    void nextFrame() { settings_->nextFrame(def_.get()); }
    // Costs nothing between two frames, but a picture that is still to come is shown as soon as it is there.
    // Another action than that of the settings may be drawn with them, such as the shadow of the one that plays.
    void draw(int action = -1);

private:
    // False when the picture that was asked for is not there.
    bool drawFrame(int action);
    void show(const FrameData& frame, const DirData& direction);

    Ref<AniDef> def_;
    Ref<PlaySettings> settings_;
    std::array<Point, 8> offsets_;
    bool mirrored_ = false, allowEmpty_ = true, awaiting_ = false;
};

}  // namespace game
