#include "ui/pet/PetImage.h"

#include <algorithm>

#include "game/Timers.h"
#include "mv/World.h"

namespace ui {

using game::Timers;

void PetImage::onMade() {
    constexpr int towardTheViewer = 4;
    Sprite::onMade();
    setTakesPointer(false);
    setInsideTakesPointer(false);
    playing_->direction = towardTheViewer;
    container_ = make<Sprite>();
    bitmap_ = make<game::JtBitmap>(playing_);
    container_->add(bitmap_);
    add(container_);
    listen(Event::ADDED_TO_STAGE, {this, "here", [this](Event&) {
                                       Timers::inst().add(1, 0, {this, &PetImage::tick});
                                   }});
    listen(Event::REMOVED_FROM_STAGE, {this, "gone", [this](Event&) {
                                           Timers::inst().remove({this, &PetImage::tick});
                                       }});
}

void PetImage::setDefId(const std::string& id) {
    bitmap_->setSource(mv::World::inst().getResourcePath(id));
    bitmap_->load();
    unfit();
}

void PetImage::clear() {
    bitmap_->unload();
    unfit();
}

void PetImage::setSize(int width, int height) {
    width_ = width;
    height_ = height;
    unfit();
}

void PetImage::setAction(int action) {
    playing_->action = action;
    playing_->rewind();
}

void PetImage::setDirection(int direction) {
    playing_->direction = direction;
    playing_->rewind();
}

void PetImage::unfit() {
    fitted_ = false;
    container_->setPosition(0, 0);
    container_->setScaleX(1);
    container_->setScaleY(1);
}

void PetImage::fit() {
    const game::ActionData* action = bitmap_->getAction(playing_->action);
    const game::DirData* direction = action && action->ready ? action->getDir(playing_->direction) : nullptr;
    if (!direction) return;
    fitted_ = true;
    const Rect& frames = direction->boundsRect;
    const double across = frames.width > width_ ? width_ / frames.width : 1;
    const double down = frames.height > height_ ? height_ / frames.height : 1;
    container_->setScaleX(across);
    container_->setScaleY(down);
    container_->setPosition(std::max(0., frames.width - width_) / 2 * across,
                            std::max(0., frames.height - height_) / 2 * down);
    playing_->drawOffset = {width_ / 2. - (frames.x + frames.width / 2), height_ / 2. - (frames.y + frames.height / 2)};
}

void PetImage::tick() {
    if (!bitmap_->defined()) return;
    if (!fitted_) fit();
    bitmap_->draw();
    bitmap_->nextFrame();
}

}  // namespace ui
