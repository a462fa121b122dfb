/*
 * Plays several animations on top of each other from one shared PlaySettings. A timer runs tick
 * while the figure is on the stage and its lowest layer is defined; tick fits the figure if that
 * is still due, draws the layers and moves on a frame. Layers exist only after onMade, so wear
 * must come later.
 */
#include "tooltip/FigureImage.h"

#include "game/Timers.h"

namespace tooltip {

void FigureImage::onMade() {
    Sprite::onMade();
    container_ = make<Sprite>();
    for (Ref<game::JtBitmap>& layer : layers_) {
        layer = make<game::JtBitmap>(playing_);
        layer->setSmoothing(true);
        container_->add(layer);
    }
    add(container_);
    listen(Event::ADDED_TO_STAGE, {this, &FigureImage::updatePlaying});
    listen(Event::REMOVED_FROM_STAGE, {this, &FigureImage::updatePlaying});
}

void FigureImage::wear(int layer, const std::string& path) {
    game::JtBitmap& bitmap = *layers_[layer];
    if (path.empty()) {
        bitmap.unload();
    } else {
        bitmap.setSource(path);
        bitmap.load();
    }
    // Only the lowest layer is measured and decides whether the timer runs.
    if (layer != 0) return;
    fitted_ = false;
    updatePlaying();
}

void FigureImage::setSize(int width, int height) {
    width_ = width;
    height_ = height;
    fitted_ = false;
}

void FigureImage::setAction(int action) {
    playing_->action = action;
    playing_->rewind();
}

void FigureImage::setDirection(int direction) {
    playing_->direction = direction;
    playing_->rewind();
}

void FigureImage::updatePlaying() {
    if (stage() && layers_[0]->defined())
        game::Timers::inst().add(1, 0, {this, &FigureImage::tick});
    else
        game::Timers::inst().remove({this, &FigureImage::tick});
}

void FigureImage::tick() {
    if (!fitted_) fit();
    for (const Ref<game::JtBitmap>& layer : layers_)
        if (layer->defined()) layer->draw();
    // Advanced once, after drawing, so the layers show the same frame and the first one is not
    // skipped.
    layers_[0]->nextFrame();
}

void FigureImage::fit() {
    const game::ActionData* action = layers_[0]->getAction(playing_->action);
    const game::DirData* direction = action && action->ready ? action->getDir(playing_->direction) : nullptr;
    // The frames are not ready yet; fitted_ stays false and the next tick tries again.
    if (!direction) return;
    fitted_ = true;
    const Point scale = scaleFor(direction->boundsRect);
    container_->setScaleX(scale.x);
    container_->setScaleY(scale.y);
    place(direction->boundsRect);
}

// With limits of 100 by 100, frames of 200 by 80 give 0.5 across and 1 down.
Point FigureImage::scaleFor(const Rect& frames) const {
    return {width_ && frames.width > width_ ? width_ / frames.width : 1,
            height_ && frames.height > height_ ? height_ / frames.height : 1};
}

}  // namespace tooltip
