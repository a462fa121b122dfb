/*
 * Plays an animation by itself: create() picks the source, setPlaying() has it fetched and runs
 * update() on every tick, and update() waits until the action is decoded before begin() sets the
 * first frame and the layout. From then on each tick draws a frame and moves on to the next.
 */
#include "game/world/JtSprite.h"

#include "game/Timers.h"
#include "game/jta/DecodeSupport.h"
#include "stage/loop/Clock.h"

namespace game {

void JtSprite::onMade() {
    iBitmap = make<JtBitmap>(iPlaySettings);
    add(iBitmap);
}

void JtSprite::create(std::string_view path) {
    setPlaying(false);
    disposed_ = ready_ = false;
    // Set anew here like the callback, so setRandom() and setPlayEndingCallback() take effect only
    // when called after create().
    random_ = true;
    playEndingCallback_ = nullptr;
    iPlaySettings->direction = Chance::between(1, 8);
    iBitmap->setSource(path);
}

void JtSprite::dispose() {
    if (disposed_) return;
    setPlaying(false);
    disposed_ = true;
    playEndingCallback_ = nullptr;
    iBitmap->unload();
}

void JtSprite::setPlaying(bool playing) {
    // Only starting can be refused: after dispose() it does nothing until create() is called.
    if (playing == playing_ || (playing && (disposed_ || !iBitmap->defined()))) return;
    playing_ = playing;
    if (!playing) return Timers::inst().remove({this, &JtSprite::update});
    load();
    Timers::inst().add(1, 0, {this, &JtSprite::update});
}

void JtSprite::setDirection(int direction) {
    if (direction == iPlaySettings->direction) return;
    iPlaySettings->direction = direction;
    iPlaySettings->setRedrawFlag();
    adjustLayout();
}

void JtSprite::setAction(int action) {
    if (action == iPlaySettings->action) return;
    iPlaySettings->play(action);
    adjustLayout();
}

void JtSprite::update() {
    if (!ready_) {
        ActionData* action = iBitmap->getAction(iPlaySettings->action);
        // There is no such action while the file is still being fetched; the next tick tries
        // again.
        if (!action) return;
        // Before it is complete, its place is not known.
        if (!action->ready && !action->queued) DecodeSupport::putQueue(action);
        if (!action->ready) return;
        begin(*action);
    }
    iBitmap->draw();
    iBitmap->nextFrame();
    // Comes last, since the callback may dispose of the sprite or create it anew.
    if (iPlaySettings->reachEnding && ready_) playEndingCallback_(*this);
}

void JtSprite::begin(const ActionData& action) {
    ready_ = true;
    iPlaySettings->rewind();
    if (random_ && action.frameCount > 0) iPlaySettings->curFrame = Chance::between(0, action.frameCount - 1);
    adjustLayout();
}

void JtSprite::adjustLayout() {
    const ActionData* action = iBitmap->getAction(iPlaySettings->action);
    const DirData* direction = action ? action->getDir(iPlaySettings->direction) : nullptr;
    // Bounds that start at (-40, -90) give the offset (40, 90). Before the action is ready this
    // does nothing, and begin() calls it again.
    if (ready_ && topLeftOrigin_ && direction)
        iPlaySettings->drawOffset = {-direction->boundsRect.x, -direction->boundsRect.y};
}

}  // namespace game
