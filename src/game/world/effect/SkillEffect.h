#pragma once
#include <string>

#include "game/Pool.h"
#include "game/utils/LineGenerator.h"
#include "game/world/effect/IEffectPartner.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace game {

class ActionData;
class Env;
class JtBitmap;
class PlaySettings;

// One short animation of a skill or state: a flash, a missile, a burst, an aura. Taken from the pool by
// its id, it plays in one of three ways, and gives itself back when it ends:
//     Pool::getInstance<SkillEffect>(id)->playIn(&critter, SkillEffect::DURATION_ONCE);
// Whoever waits for it to land is never left waiting, even if it cannot be shown.
class SkillEffect : public Container, public Pooled {
public:
    static constexpr int DURATION_LOOP = 0, DURATION_ONCE = -1;

    static inline std::string cfg_effectPath = "effect/";
    static inline bool cfg_blendModeDisabled = false, cfg_colorFiltersDisabled = false;
    static inline int cfg_defaultFlyStep = 20;

    explicit SkillEffect(std::string id);
    ~SkillEffect() override;

    const std::string iId;
    // To be set right after a play was started. The first is called once, when the effect lands, the
    // second on every frame, the last when the effect ends for any reason; each is forgotten then.
    Delegate<void(SkillEffect&)> iOnHit, iOnFrame, iOnEnd;

    // In place, next to an object of the layer.
    void play(Env* env, double x, double y, int bodyHeight, DisplayObject* reference = nullptr);
    // From a pixel of one layer to one of another: as a missile, or standing at the start (`direct`).
    void playArrow(Env* from, double x, double y, Point offset, Env* to, double targetX, double targetY,
                   bool direct = false);
    // On a figure, which it follows. The duration is in milliseconds or one of the constants.
    void playIn(IEffectPartner* owner, int duration = DURATION_LOOP);
    void updateDuration(int milliseconds);
    void dispose();

    void setDirection(int direction);
    void setAction(int action);
    // Whether a point of the layer lies in the current frame.
    bool hitTestEnv(double x, double y) const;
    bool hasFireFrame() const;
    Point firePoint() const;

protected:
    void onMade() override;

private:
    enum class Flight { none, moving, direct };

    void readLook();
    // Every play begins with it.
    void prepare();
    void learnStandAction();
    void insertInto(Env* env, DisplayObject* reference);
    void playCopies(Env* env);
    void turnAlong(int angle);

    void frameStep();
    void fly();
    bool lands() const;
    void hit();

    void liftTo(double middle, double top);
    void liftOnOwner();
    void placeOnOwner();
    void placeAtSide();
    EffectPlace sideOfOwner() const;
    void onOwnerTurned();
    void onOwnerDisposed();

    Ref<Record> record_;
    Ref<PlaySettings> settings_;
    Ref<JtBitmap> animation_;
    Ref<ActionData> standAction_;  // null until the animation has been read
    Flight flight_ = Flight::none;
    LineGenerator line_;
    int step_ = 0;
    Point end_;
    IEffectPartner* owner_ = nullptr;
    bool inFront_ = false, loops_ = false, isCopy_ = false, disposed_ = true;
    int playsEnded_ = 0;
};

}  // namespace game
