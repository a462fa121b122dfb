/*
 * The action, direction and frame to show come from the play settings, and the frame is then
 * looked up in the definition. An action that is not decoded is put into the decoding queue by the
 * draw that first needs it. Until its picture is there, awaiting_ lets draws through in the middle
 * of a frame as well.
 */
#include "game/jta/AniBitmap.h"

#include "game/jta/DecodeSupport.h"

namespace game {

AniBitmap::~AniBitmap() {
    if (def_) def_->releaseRef();
}

void AniBitmap::setDef(const Ref<AniDef>& def) {
    if (def == def_) return;
    setImage(nullptr);
    mirrored_ = false;
    awaiting_ = true;
    if (def_) def_->releaseRef();
    def_ = def;
    if (def_) def_->addRef();
}

Point& AniBitmap::getOffset(int direction) {
    if (direction < 1 || direction > int(offsets_.size()))
        throw Error("there is no direction " + std::to_string(direction));
    return offsets_[direction - 1];
}

void AniBitmap::draw(int action) {
    if (settings_->curFrameDelay == 0 || settings_->redrawFlag > 0 || awaiting_) awaiting_ = !drawFrame(action);
}

bool AniBitmap::drawFrame(int action) {
    int current = settings_->action;
    ActionData* drawn = getAction(action < 0 ? current : action);
    if (!drawn) {
        if (allowEmpty_) setImage(nullptr);
        if (allowEmpty_ || action >= 0 || current == AniDef::STAND) return false;
        drawn = getAction(AniDef::STAND);
        if (!drawn) return false;
    }
    if (!drawn->ready && !drawn->queued) DecodeSupport::putQueue(drawn);

    FrameData* frame = drawn->getFrame(settings_->direction, settings_->shownFrame(*drawn));
    if (frame && frame->img) {
        show(*frame, *drawn->getDir(settings_->direction));
        return true;
    }
    if (allowEmpty_)
        setImage(nullptr);
    else if (action < 0 && current != AniDef::STAND)
        drawFrame(AniDef::STAND);
    // Also false after the stand action stood in, so that awaiting_ stays set and the wanted
    // picture replaces it later. The inner call names its action and therefore cannot recurse
    // again.
    return false;
}

void AniBitmap::show(const FrameData& frame, const DirData& direction) {
    if (frame.img == image() && direction.flip == mirrored_ && settings_->redrawFlag <= 0) return;
    mirrored_ = direction.flip;
    setImage(frame.img);
    setScaleX(mirrored_ ? -1 : 1);
    Point at = settings_->drawOffset + getOffset(direction.index);
    // The mirrored picture extends to the left of its position: with x 10 and width 30 it covers
    // -10 to -40 instead of 10 to 40.
    setPosition(at.x + (mirrored_ ? -frame.rect.x : frame.rect.x), at.y + frame.rect.y);
}

}  // namespace game
