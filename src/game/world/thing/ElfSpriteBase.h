/*
 * Declares the elf as three things at once: a live object, a partner in skills and a carrier of
 * effects. onMade() builds the picture, onCreate() ties it to the owner and onDispose() unties it,
 * while the virtual handlers let a subclass change how it answers the owner's events. Its own
 * listeners are served by the private dispatcher_.
 */
#pragma once
#include <string>

#include "game/world/effect/IEffectPartner.h"
#include "game/world/effect/ISkillPartner.h"
#include "game/world/thing/LiveObject.h"

namespace game {

class JtBitmap;
class PlaySettings;

// A companion that floats beside a creature and can attack for it. It lives on the events of its owner: it
// draws when the owner draws. Made by CritterBase::addElfSprite.
class ElfSpriteBase : public LiveObject, public ISkillPartner, public IEffectPartner {
public:
    ElfSpriteBase();
    ~ElfSpriteBase() override;

    // Both set before create().
    std::string iDefId;
    // A plain pointer that does not keep the owner alive; it is null again after disposal.
    CritterBase* iOwner = nullptr;

    int direction() const override;
    void setDirection(int direction);
    int bodyHeight() const override { return bodyHeight_; }
    Point firePoint() const override;
    int envX() const override;
    int envY() const override;
    Thing* masterThing() override;

    bool attack(ISkillPartner* target, const Value& skill, const Value& attack, CritterRef& enemy) override;
    // An elf ignores hits: it loses nothing and remembers no enemy.
    void attacked(ISkillPartner*, CritterBase*, ISkillPartner*, const Value&, const Value&, const Value&) override {}
    void addEffect(const Ref<DisplayObject>& effect, EffectPlace place) override;
    void addStatusListener(StatusType code, const StatusListener& listener) override;
    void removeStatusListener(StatusType code, const DelegateId& listener) override;

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;

    virtual void setAnimationSource(const std::string& id);
    // Called from onDraw() once in a life, when the stand action is first ready and the height is
    // known. An override may dispose of the elf; onDraw() checks for that afterwards.
    virtual void onAnimationReady() {}
    virtual void adjustFloatingPos();

    virtual void onOwnerDirectionChanged();
    virtual void onOwnerOutlineChanged();
    virtual void onOwnerEnterView();
    virtual void onOwnerLeaveView();
    virtual void onOwnerDisposed();
    virtual void onDraw();

    Ref<PlaySettings> iPlaySettings;
    Ref<JtBitmap> iAnimation;

private:
    StatusDispatcher dispatcher_;
    int bodyHeight_ = 0;
    // notifyFireFrame_ is set by attack() and cleared just before ACTION_FIRE is sent.
    bool ready_ = false, notifyFireFrame_ = false;
};

}  // namespace game
