#pragma once
#include <string>
#include <vector>

#include "game/world/effect/IEffectPartner.h"
#include "game/world/thing/LiveObject.h"

namespace game {

class ActionData;
class CritterBase;
class JtBitmap;
class PlaySettings;

// The animal under a rider. It draws when the rider draws, and changes him while it lasts: his actions,
// the places of his layers, his height above the ground and his shadow. Made by CritterBase::addMountSprite.
class MountSpriteBase : public LiveObject, public IEffectPartner {
public:
    MountSpriteBase();
    ~MountSpriteBase() override;

    // All set before create().
    std::string iDefId;
    CritterBase* iOwner = nullptr;
    // What the rider plays: RIDE_STAND when he has frames for riding, else he sits or stands on it.
    int ridingAction() const { return ridingAction_; }
    void setRidingAction(int action) { ridingAction_ = action; }
    // Wings lift the rider up and down on the ground, too.
    bool hasWing() const { return hasWing_; }
    void setHasWing(bool wing) { hasWing_ = wing; }

    bool inSky() const { return inSky_; }
    // What it plays while the rider does not walk; -1 for standing.
    void playActionLoop(int action);

    int direction() const override;
    virtual void setDirection(int direction);
    int bodyHeight() const override { return bodyHeight_; }
    Thing* masterThing() override;
    void addEffect(const Ref<DisplayObject>& effect, EffectPlace place) override;
    void addStatusListener(StatusType code, const StatusListener& listener) override;
    void removeStatusListener(StatusType code, const DelegateId& listener) override;

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;

    virtual void setAnimationSource(const std::string& id);
    virtual void onAnimationReady() {}
    // Seats the rider, when the animation is ready and after a change between ground and sky.
    virtual void adjustRidingPosition();

    virtual void onOwnerDirectionChanged();
    virtual void onOwnerEnterView();
    virtual void onOwnerLeaveView();
    virtual void onOwnerEnvChanged();
    virtual void onOwnerDisposed();
    virtual void onDraw();

    Ref<PlaySettings> iPlaySettings;
    Ref<JtBitmap> iAnimation;
    // How far up each frame lifts the rider, as negative numbers.
    std::vector<int> iShakingSequence;

private:
    void restoreRider();
    void setAction(int action);
    void becomeReadyWhenLoaded();
    void carryRider();
    void seatOnRidingPoints(const ActionData& stand);
    void seatOn(const ActionData& stand);

    StatusDispatcher dispatcher_;
    int bodyHeight_ = 0, ridingAction_ = 0, standActionCode_ = 0, flyHeight_ = 0;
    bool ready_ = false, hasWing_ = false, inSky_ = false, shaking_ = false;
};

}  // namespace game
