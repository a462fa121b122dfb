/*
 * Shows a dead creature as the last frame of its dying animation, with clothing and a label. Body
 * and clothing share one set of play settings, so action, frame and direction agree between them.
 * A timer starts with the first entry into view, waits for the pictures, and stops once the body
 * stands still and no clothing is awaited. After that nothing redraws by itself, so a change of
 * look has to call drawNow.
 */
#include "game/world/thing/CorpseBase.h"

#include <algorithm>

#include "game/Timers.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/addin/Label.h"

namespace game {

CorpseBase::CorpseBase() = default;
CorpseBase::~CorpseBase() = default;

void CorpseBase::onMade() {
    setTakesPointer(false);
    iDepth = DEFAULT_DEPTH;
    iPlaySettings = make<PlaySettings>();
    iAnimation = make<JtBitmap>(iPlaySettings);
    iClothingAnimation = make<JtBitmap>(iPlaySettings);
    iBody = make<Container>();
    iBody->add(iAnimation);
    add(iBody);
    listenForHover(*iBody);
    iLabel = createLabel();
    iLabel->iOwner = this;
    add(iLabel);
}

Ref<Label> CorpseBase::createLabel() { return make<Label>(); }

void CorpseBase::onCreate() {
    ready_ = ticking_ = false;
    iPlaySettings->reset();
    iPlaySettings->action = AniDef::DIE;
    iPlaySettings->direction = 1;
    iBody->setScaleX(1);
    iBody->setScaleY(1);
    setAnimationSource(iDefId);
}

void CorpseBase::setAnimationSource(const std::string& id) { iAnimation->setSource(world()->getResourcePath(id)); }

void CorpseBase::onDispose() {
    Timers::inst().remove({this, &CorpseBase::frameScript});
    leaveWorld();
    iLabel->dispose();
    disableAvatar();
    showLoadingSign(false);
    iAnimation->unload();
    iClothingAnimation->unload();
}

void CorpseBase::onEnterView() {
    // Registers the timer once in a life. The flag stays set after the timer has stopped, so
    // coming into view again doesn't restart it.
    if (!ticking_) {
        ticking_ = true;
        Timers::inst().add(1, 0, {this, &CorpseBase::frameScript});
    }
    iLabel->update();
    // An iconized corpse gets its label but doesn't load its animations here.
    if (iconized()) return;
    iAnimation->load();
    iClothingAnimation->load();
}

void CorpseBase::frameScript() {
    if (!ready_) {
        const ActionData* dying = iAnimation->getAction(AniDef::DIE);
        ready_ = dying && dying->ready;
        if (ready_) {
            // With 8 frames this is frame 7. As nothing advances it, the corpse stays in its final
            // pose.
            iPlaySettings->curFrame = std::max(0, dying->frameCount - 1);
            iPlaySettings->curFrameDelay = 0;
            adjustOutline();
            showLoadingSign(false);
        } else if (inView()) {
            showLoadingSign(true);
        }
    }
    iAnimation->draw();
    if (iClothingAnimation->defined()) iClothingAnimation->draw();
    if (ready_ && !clothingComes()) Timers::inst().remove({this, &CorpseBase::frameScript});
}

// The body must not stay naked because it was there first.
bool CorpseBase::clothingComes() const {
    if (!iClothingAnimation->defined()) return false;
    const ActionData* dying = iClothingAnimation->getAction(AniDef::DIE);
    // While the action is unknown, only a definition still loading is worth waiting for. One that
    // has loaded without a dying action would otherwise keep the timer running for good.
    return dying ? !dying->ready : iClothingAnimation->def()->loading;
}

void CorpseBase::drawNow() { frameScript(); }

void CorpseBase::adjustOutline() {
    const ActionData* dying = iAnimation->getAction(AniDef::DIE);
    const FrameData* last = dying ? dying->getFrame(direction(), dying->frameCount - 1) : nullptr;
    if (!last) return;
    Rect covered = last->rect;
    // Mirrored at x = 0: a frame from -20 to 30 then covers -30 to 20. The label is centred under
    // the result.
    if (dying->getDir(direction())->flip) covered.x = -covered.right();
    setOutline(covered);
    iLabel->setPosition(covered.x + (covered.width - iLabel->width()) / 2, covered.bottom());
}

int CorpseBase::direction() const { return iPlaySettings->direction; }

void CorpseBase::setDirection(int direction) {
    if (direction == iPlaySettings->direction) return;
    iPlaySettings->direction = direction;
    // The timer may have stopped long ago, so the turned body is marked and drawn here, and the
    // outline follows the new frame.
    iPlaySettings->setRedrawFlag();
    drawNow();
    adjustOutline();
}

bool CorpseBase::hoverTest() {
    if (!clickable()) return false;
    // Until there is an image to test by pixels, the bounds of the body count, including a loading
    // sign in it.
    if (iAnimation->image()) return hoversPixels(*iAnimation);
    return iBody->bounds().contains(iBody->pointer());
}

void CorpseBase::rollOverHandler() { iBody->setFilters(HOVER_FILTERS_NORMAL); }
void CorpseBase::rollOutHandler() { iBody->setFilters({}); }

// May be called every tick: a sign already in the body isn't added again, and if none was to be
// had, the next call asks once more.
void CorpseBase::showLoadingSign(bool show) {
    if (show) {
        if (!loadingSign_) loadingSign_ = getLoadingSign();
        // Moving the sign out of the member lets a repeated hide find nothing, so it is given back
        // once.
        if (loadingSign_ && loadingSign_->parent() != iBody) iBody->add(loadingSign_);
    } else if (auto sign = std::move(loadingSign_)) {
        iBody->remove(sign.get());
        returnLoadingSign(sign);
    }
}

void CorpseBase::enableAvatar() {
    // Directly above the body and below the label. As a sibling of the body it doesn't take on the
    // hover filters set there.
    if (iClothingAnimation->parent() != this) addAt(iClothingAnimation, indexOf(iBody.get()) + 1);
}

void CorpseBase::disableAvatar() { iClothingAnimation->removeFromParent(); }

}  // namespace game
