#include "stage/art/ArtClip.h"

#include <cmath>

#include "stage/display/Bitmap.h"
#include "stage/display/Stage.h"
#include "stage/draw/Painter.h"
#include "stage/input/PointerEvent.h"
#include "stage/text/TextField.h"

namespace stage {

using Flag = ArtFile::Flag;

ArtClip::ArtClip(Ref<ArtSource> source, const ArtFile::Node& node)
    : Clip(int(node.frames.size())), source_(std::move(source)), node_(node) {}

ArtClip::~ArtClip() = default;

void ArtClip::onMade() {
    Clip::onMade();
    showLook();
    addParts();
    showParts(1);
    if (node_.is(Flag::pressable)) {
        setHandCursor(true);
        setInsideTakesPointer(false);
    }
    if (!node_.over.empty() || !node_.down.empty()) watchPointer();
    if (node_.is(Flag::plays)) play();
}

void ArtClip::addParts() {
    for (const ArtFile::Node& node : node_.children) {
        Ref<DisplayObject> child = source_->create(node);
        add(child);
        if (node.firstFrame || node.colors.size() > 1) parts_.push_back({std::move(child), &node});
    }
}

void ArtClip::showFrame(int frame) {
    showLook();
    showParts(frame);
}

void ArtClip::showParts(int frame) {
    for (const Part& part : parts_) {
        if (part.node->firstFrame)
            part.object->setVisible(frame >= part.node->firstFrame && frame <= part.node->lastFrame);
        if (part.node->colors.size() > 1) {
            auto* field = static_cast<TextField*>(part.object.get());
            TextFormat format;
            format.color = part.node->colors[size_t(frame - 1)];
            field->setDefaultFormat(field->defaultFormat().with(format));
            field->setFormat(format);
        }
    }
}

void ArtClip::showLook() {
    const auto& looks = down_ && !node_.down.empty()              ? node_.down
                        : (over_ || down_) && !node_.over.empty() ? node_.over
                                                                  : node_.frames;
    uint32_t picture = looks[size_t(currentFrame() - 1)];
    if (picture == shown_) return;
    shown_ = picture;
    if (picture == ArtFile::none) {
        look_ = {};
    } else {
        if (!look_) look_ = make<Bitmap>(Ref<Image>(), true);
        look_->setImage(source_->image(picture));
        look_->setGrid(source_->grid(picture));
    }
    changed(true);
}

Rect ArtClip::ownBounds() const {
    Rect drawn = Clip::ownBounds();
    return look_ || node_.is(Flag::solid) ? box().united(drawn) : drawn;
}

bool ArtClip::ownHit(Point point) const {
    return ((look_ || node_.is(Flag::solid)) && box().contains(point)) || Clip::ownHit(point);
}

void ArtClip::paintOwn(Painter& painter) {
    if (look_) {
        // Corners keep their size: the picture grows by as much as the clip is scaled, and is then
        // drawn that much smaller.
        Rect box = this->box();
        double x = std::abs(scaleX()), y = std::abs(scaleY());
        bool grid = source_->grid(shown_).has_value() && x > 0 && y > 0;
        look_->setPosition(box.x, box.y);
        look_->setScaleX(grid ? 1 / x : 1);
        look_->setScaleY(grid ? 1 / y : 1);
        look_->setWidth(box.width);
        look_->setHeight(box.height);
        look_->paint(painter);
    }
    Clip::paintOwn(painter);
}

void ArtClip::watchPointer() {
    listen(PointerEvent::ROLL_OVER, {this, &ArtClip::onOver});
    listen(PointerEvent::ROLL_OUT, {this, &ArtClip::onOut});
    listen(PointerEvent::PRESS, {this, &ArtClip::onPress});
    listen(Event::REMOVED_FROM_STAGE, {this, &ArtClip::onGone});
}

void ArtClip::onOver() {
    over_ = true;
    showLook();
}

void ArtClip::onOut() {
    over_ = false;
    showLook();
}

void ArtClip::onPress() {
    if (!stage()) return;
    down_ = true;
    // Wherever the pointer is let go.
    pressedOn_ = stage();
    stage()->listen(PointerEvent::RELEASE, {this, &ArtClip::onRelease}, true);
    stage()->listen(PointerEvent::RELEASE, {this, &ArtClip::onRelease});
    showLook();
}

void ArtClip::onRelease() {
    if (EventDispatcher* stage = pressedOn_.get()) {
        stage->unlisten(PointerEvent::RELEASE, {this, &ArtClip::onRelease}, true);
        stage->unlisten(PointerEvent::RELEASE, {this, &ArtClip::onRelease});
    }
    pressedOn_ = {};
    down_ = false;
    showLook();
}

void ArtClip::onGone() {
    over_ = false;
    onRelease();
}

}  // namespace stage
