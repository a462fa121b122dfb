/*
 * Plays one pooled animation in a layer or on a figure. Each way to start it resets the object
 * with prepare(). From then on frameStep() does the work, driven by a timer for play() and
 * playArrow() and by the owner's DRAW status for playIn(): it moves the effect or checks its
 * landing, calls the delegates, then draws and advances the animation. standAction_ may stay null
 * for a while as the animation loads, so the steps have to do without it. dispose() undoes the
 * hookups and returns the effect to the pool.
 */
#include "game/world/effect/SkillEffect.h"

#include <cstdlib>
#include <utility>

#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/utils/Utils3d.h"
#include "game/world/Env.h"
#include "game/world/JtBitmap.h"
#include "game/world/effect/EffectLook.h"
#include "game/world/effect/SkillEffectDef.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Frames.h"

namespace game {

namespace {

// Where an animation wants to be, as its file says. Most codes come in threes: at the ground point, at
// the middle of the body, at its top.
enum Position {
    // The numbers are those of the file and must not shift. After BEHIND (3) come two groups of
    // three: 4 to 6 lie behind an owner who faces up, 7 to 9 behind one who faces down, each at
    // ground, middle and top. BENEATH is 10.
    AT_GROUND,
    AT_MIDDLE,
    AT_TOP,
    BEHIND,
    BEHIND_FACING_UP,
    BEHIND_FACING_DOWN = 7,
    LAST_SIDED = 9,
    BENEATH
};

bool isAtMiddle(int position) { return position == AT_MIDDLE || position == 5 || position == 8; }
bool isAtTop(int position) { return position == AT_TOP || position == 6 || position == 9; }

// A scale of 0 counts as 1, since the effect would otherwise vanish.
double scaleOf(const Record& record, std::string_view key) {
    double scale = record.num(key);
    return scale == 0 ? 1 : scale;
}

}  // namespace

SkillEffect::SkillEffect(std::string id) : iId(std::move(id)) {}
SkillEffect::~SkillEffect() = default;

void SkillEffect::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    record_ = SkillEffectDef::effectClass(iId);
    // A plain effect has no record, so it gets one that names its id as the file. The rest of the
    // code then reads only record_.
    if (!record_) {
        record_ = make<Record>();
        record_->set("src", iId);
    }
    // Shared with the animation: direction, offset and frame that are set here are what it draws.
    settings_ = make<PlaySettings>();
    animation_ = make<JtBitmap>(settings_);
    animation_->setSmoothing(true);  // plain blows are enlarged, missiles turned
    add(animation_);
    readLook();
    animation_->setSource(cfg_effectPath + record_->str("src"));
    animation_->load();
}

// Called from onMade() and not from prepare(), so what it sets is not reset between plays.
void SkillEffect::readLook() {
    if (!cfg_blendModeDisabled) animation_->setBlend(blendOf(record_->get("blend_mode")));
    if (!cfg_colorFiltersDisabled) animation_->setFilters(colorFilters(record_->get("color")));
    animation_->setRotation(record_->num("rotation"));
    // The offset in space falls elsewhere on the screen for each direction, so it is worked out
    // for all eight in advance.
    if (const Value& place = record_->get("xyz"); place.list()) {
        for (int direction = 1; direction <= 8; ++direction)
            Utils3d::calculateScreenOffset({place[0].num(), place[1].num(), place[2].num()}, direction,
                                           animation_->getOffset(direction));
    }
    step_ = record_->integer("step");
    if (step_ == 0) step_ = cfg_defaultFlyStep;
}

// A pooled effect still has the state of its last play. Whatever a play changes, such as rotation,
// visibility or flight, has to be set back here.
void SkillEffect::prepare() {
    disposed_ = false;
    learnStandAction();
    if (!standAction_) animation_->load();  // it may have failed the last time
    setScaleX(scaleOf(*record_, "scale_x"));
    setScaleY(scaleOf(*record_, "scale_y"));
    setRotation(0);
    setAlpha(1);
    setVisible(true);
    flight_ = Flight::none;
    loops_ = false;
    settings_->reset();
    liftTo(0, 0);
    // Otherwise the last picture of the previous play would show until the first draw.
    animation_->setImage(nullptr);
}

void SkillEffect::learnStandAction() {
    if (!standAction_) standAction_ = animation_->getAction(AniDef::STAND);
}

void SkillEffect::play(Env* env, double x, double y, int bodyHeight, DisplayObject* reference) {
    prepare();
    setPosition(x, y);
    // Without the action the effect stays out of the layer, but the timer below runs all the same,
    // so that lands() can still report the hit.
    if (standAction_) {
        // In place the middle lies 5 higher than half the body: a height of 60 gives 35 for the
        // middle and 60 for the top.
        liftTo(bodyHeight / 2.0 + 5, bodyHeight);
        insertInto(env, reference);
    }
    Timers::inst().add(1, 0, {this, &SkillEffect::frameStep});
    // A copy has the same record with the same `duplicate` list, so without this check copies
    // would make copies without end.
    if (!isCopy_) playCopies(env);
}

// Needs standAction_. With the reference at index 4, BEHIND inserts at 4 and pushes it up to 5,
// while other positions insert at 5. BENEATH goes to the bottom of the layer, and without a
// reference in it the effect is simply added.
void SkillEffect::insertInto(Env* env, DisplayObject* reference) {
    int position = standAction_->effectPosition;
    if (position == BENEATH) return env->addAt(this, 0);
    int index = env->indexOf(reference);
    if (index < 0) return env->add(this);
    env->addAt(this, position == BEHIND ? index : index + 1);
}

void SkillEffect::playCopies(Env* env) {
    const List* offsets = record_->list("duplicate");
    if (!offsets) return;
    // The list holds pairs of x and y: 10, 0, -10, 0 gives one copy on either side. A single
    // number left over is ignored.
    for (size_t i = 0; i + 1 < offsets->size(); i += 2) {
        auto copy = Pool::getInstance<SkillEffect>(iId);
        copy->isCopy_ = true;
        copy->play(env, x() + offsets->get(i).num(), y() + offsets->get(i + 1).num(), 0);
    }
}

void SkillEffect::playArrow(Env* from, double x, double y, Point offset, Env* to, double targetX, double targetY,
                            bool direct) {
    prepare();
    const Point start = Point{x, y} + offset;
    end_ = {targetX, targetY};
    // The effect lives in the layer it starts from, so a target in another layer is converted by
    // way of the main one.
    if (to != from) end_ = from->mainToLocalRealPosition(to->localToMainRealPosition(end_, true), true);
    flight_ = direct ? Flight::direct : Flight::moving;
    if (standAction_) turnAlong(UtilsDir::getAngle(start, end_));
    setPosition(start.x, start.y);
    if (!direct) {
        line_.start(start, end_);
        loops_ = true;  // it ends on arrival, not with its animation
    }
    if (standAction_) insertInto(from, nullptr);
    Timers::inst().add(1, 0, {this, &SkillEffect::frameStep});
}

// Art that was drawn in several directions is only turned when none of them is near enough.
void SkillEffect::turnAlong(int angle) {
    constexpr int near = 10;
    if (standAction_->originDirCount <= 1) return setRotation(angle);
    settings_->direction = UtilsDir::getDirOfDeg(angle);
    int drawn = UtilsDir::getDegOfDir(settings_->direction);
    // Brings the drawn angle to the range around zero for the comparison. With an angle of -75 and
    // art drawn at 270, drawn becomes -90 and the art is turned by the remaining 15; at -80 the
    // difference is 10 and it stays as drawn.
    if (drawn > 180) drawn -= 360;
    if (std::abs(angle - drawn) > near) setRotation(angle - drawn);
}

void SkillEffect::playIn(IEffectPartner* owner, int duration) {
    prepare();
    owner_ = owner;
    settings_->direction = owner->direction();
    setPosition(0, 0);
    // Has to agree with the place given to addEffect(), because placeAtSide() only acts on a
    // change.
    inFront_ = true;
    owner->addEffect(this, EffectPlace::front);
    // Hidden until the animation has been read; frameStep() then shows and places it.
    setVisible(standAction_ != nullptr);
    if (standAction_) placeOnOwner();
    // Must come before the check of loops_ below, which it sets.
    updateDuration(duration);

    owner->addStatusListener(StatusType::DISPOSED, {this, &SkillEffect::onOwnerDisposed});
    owner->addStatusListener(StatusType::DRAW, {this, &SkillEffect::frameStep});
    // Leaving the view counts as landing, so whoever waits does not depend on further draws.
    owner->addStatusListener(StatusType::LEAVE_VIEW, {this, &SkillEffect::hit});
    // An effect that plays once keeps the direction and height it started with; only lasting ones
    // follow the owner.
    if (!loops_) return;
    owner->addStatusListener(StatusType::DIRECTION_CHANGED, {this, &SkillEffect::onOwnerTurned});
    owner->addStatusListener(StatusType::OUTLINE_CHANGED, {this, &SkillEffect::liftOnOwner});
}

// Below zero the effect ends with its animation, at zero it loops until disposed, above zero it
// loops until the timer ends it. Removing the old timer first lets a new duration replace the
// former. At a rate of 30 frames a second, 1500 milliseconds become 45 frames.
void SkillEffect::updateDuration(int milliseconds) {
    loops_ = milliseconds >= 0;
    Timers::inst().remove({this, &SkillEffect::dispose});
    if (milliseconds > 0)
        Timers::inst().add(whole(milliseconds / 1000.0 * Frames::rate), 1, {this, &SkillEffect::dispose});
}

void SkillEffect::dispose() {
    if (disposed_) return;
    disposed_ = true;
    ++playsEnded_;
    // Leaving the parent may drop the last other reference.
    Ref<SkillEffect> alive(this);
    // Dropped without being called: whoever wants the hit to count has to call hit() before
    // dispose().
    iOnHit = iOnFrame = nullptr;
    isCopy_ = false;
    removeFromParent();
    Timers::inst().remove({this, &SkillEffect::frameStep});
    Timers::inst().remove({this, &SkillEffect::dispose});
    // Mirrors playIn(). A listener added there must be removed here, or the owner would call an
    // effect that plays elsewhere by then.
    if (IEffectPartner* owner = std::exchange(owner_, nullptr)) {
        owner->removeStatusListener(StatusType::DISPOSED, {this, &SkillEffect::onOwnerDisposed});
        owner->removeStatusListener(StatusType::DRAW, {this, &SkillEffect::frameStep});
        owner->removeStatusListener(StatusType::LEAVE_VIEW, {this, &SkillEffect::hit});
        owner->removeStatusListener(StatusType::DIRECTION_CHANGED, {this, &SkillEffect::onOwnerTurned});
        owner->removeStatusListener(StatusType::OUTLINE_CHANGED, {this, &SkillEffect::liftOnOwner});
    }
    // Taken out before the call, so that the member is empty when the pool gets the object back.
    auto onEnd = std::exchange(iOnEnd, nullptr);
    onEnd(*this);
    Pool::returns(this);
}

void SkillEffect::frameStep() {
    // A callback may end the effect, which may then live again already.
    const int play = playsEnded_;
    // Loading may finish in the middle of a play, so this asks again on each step until the action
    // is there.
    if (!standAction_) {
        learnStandAction();
        if (standAction_ && owner_) {
            setVisible(true);
            placeOnOwner();
        }
    }
    // A missile lands at the end of its line; the others land by their frame. This comes before
    // the drawing, so the hit on the last frame precedes the end.
    if (flight_ == Flight::moving)
        fly();
    else if (iOnHit && lands())
        hit();
    if (play != playsEnded_) return;
    iOnFrame(*this);
    if (play != playsEnded_) return;
    animation_->draw();
    animation_->nextFrame();
    // Looping effects pass the end of the animation and are ended by arrival, by their timer or by
    // their owner.
    if (settings_->reachEnding && !loops_) dispose();
}

void SkillEffect::fly() {
    // Shows one point of the line per frame and skips step_ before the next, so a larger step
    // flies faster. Arrival is noticed on the step after the last point.
    if (line_.hasNext()) {
        Point next;
        line_.next(next);
        setPosition(next.x, next.y);
        return line_.skip(step_);
    }
    const int play = playsEnded_;
    hit();
    if (play == playsEnded_) dispose();
}

bool SkillEffect::lands() const {
    // What cannot be shown lands at once, so the hits do not wait for a download.
    if (!standAction_) return true;
    int frame = settings_->curFrame;
    // Frames count from 0 here and fireFrame from 1: with fireFrame 5 of 12 frames it lands from
    // frame 4 on. The last frame is the latest moment.
    if (frame >= standAction_->fireFrame - 1 || frame >= standAction_->frameCount - 1) return true;
    return flight_ == Flight::direct && hitTestEnv(end_.x, end_.y);
}

void SkillEffect::hit() {
    // Emptied before the call, so a landing is reported once even if the callback leads back here.
    auto onHit = std::exchange(iOnHit, nullptr);
    onHit(*this);
}

void SkillEffect::setDirection(int direction) {
    if (direction == settings_->direction) return;
    settings_->direction = direction;
    settings_->setRedrawFlag();
    if (!owner_ || !standAction_) return;
    int position = standAction_->effectPosition;
    // Only codes 4 to 9 change sides with the direction; the others keep their place.
    if (position >= BEHIND_FACING_UP && position <= LAST_SIDED) placeAtSide();
}

void SkillEffect::setAction(int action) { settings_->play(action); }

bool SkillEffect::hitTestEnv(double x, double y) const {
    if (!standAction_) return false;
    const FrameData* frame = standAction_->getFrame(settings_->direction, settings_->shownFrame(*standAction_));
    if (!frame) return false;
    // The point is taken relative to the effect. Mirrored art keeps its unmirrored rectangle, so
    // the point is mirrored instead: 30 to the right is tested as -30. Points on the border lie
    // outside.
    double right = x - this->x(), down = y - this->y();
    if (standAction_->getDir(settings_->direction)->flip) right = -right;
    const Rect& rect = frame->rect;
    return rect.x < right && right < rect.right() && rect.y < down && down < rect.bottom();
}

bool SkillEffect::hasFireFrame() const { return standAction_ && standAction_->fireFrame > 0; }

Point SkillEffect::firePoint() const {
    const DirData* direction = standAction_ ? standAction_->getDir(settings_->direction) : nullptr;
    return direction ? direction->firePoint : Point{};
}

// How far above the ground point the middle and the top of the body are.
void SkillEffect::liftTo(double middle, double top) {
    // Screen y grows downwards, so the height is subtracted: with a `y` of 0 in the record and a
    // middle of 30, an effect for the middle is drawn at -30. While the action is unknown it stays
    // at the ground.
    int position = standAction_ ? standAction_->effectPosition : AT_GROUND;
    double height = isAtMiddle(position) ? middle : isAtTop(position) ? top : 0;
    settings_->drawOffset = {double(record_->integer("x")), record_->integer("y") - height};
    settings_->setRedrawFlag();
}

void SkillEffect::liftOnOwner() {
    int height = owner_->bodyHeight();
    liftTo(height / 2, height);
}

void SkillEffect::placeOnOwner() {
    liftOnOwner();
    placeAtSide();
}

void SkillEffect::placeAtSide() {
    EffectPlace side = sideOfOwner();
    bool front = side == EffectPlace::front;
    // Back and bottom both count as not in front. The owner is only asked to move the effect when
    // it crosses between front and the rest.
    if (front == inFront_) return;
    inFront_ = front;
    owner_->addEffect(this, side);
}

EffectPlace SkillEffect::sideOfOwner() const {
    int position = standAction_->effectPosition;
    if (position < BEHIND) return EffectPlace::front;
    if (position == BEHIND) return EffectPlace::back;
    if (position == BENEATH) return EffectPlace::bottom;
    // Code 5 with an owner facing up goes to the back, and to the front once he faces down. Code 8
    // does the opposite.
    bool facesUp = UtilsDir::isUpwardDirection(owner_->direction());
    bool behindFacingUp = position < BEHIND_FACING_DOWN;
    return facesUp == behindFacingUp ? EffectPlace::back : EffectPlace::front;
}

void SkillEffect::onOwnerTurned() { setDirection(owner_->direction()); }

void SkillEffect::onOwnerDisposed() {
    const int play = playsEnded_;
    // Must precede dispose(), which drops iOnHit. The callback may have ended the effect already,
    // hence the counter.
    hit();
    if (play == playsEnded_) dispose();
}

}  // namespace game
