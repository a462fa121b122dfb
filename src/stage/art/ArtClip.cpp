/*
 * Builds a clip from its node in the library and keeps picture, child visibility and text colours
 * in step with frame and pointer. The frame and the over_ and down_ flags are the state; showLook
 * derives the picture from them, and painting asks the source for it. Frame changes go through
 * showFrame, pointer changes through showLook alone. The node is held by reference and must
 * outlive the clip.
 */
#include "stage/art/ArtClip.h"

#include <cmath>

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
    // Comes after addParts, which fills the list that this goes through; frames count from 1.
    showParts(1);
    if (node_.is(Flag::pressable)) {
        setHandCursor(true);
        setInsideTakesPointer(false);
    }
    // Clips without looks of their own for the pointer need no listeners.
    if (!node_.over.empty() || !node_.down.empty()) watchPointer();
    if (node_.is(Flag::plays)) play();
}

// Its picture may have been let go meanwhile.
void ArtClip::setStage(Stage* stage) {
    Clip::setStage(stage);
    if (stage && shows()) source_->prepare(look_);
}

void ArtClip::addParts() {
    for (const ArtFile::Node& node : node_.children) {
        Ref<DisplayObject> child = source_->create(node);
        add(child);
        // Children that are the same in each frame are left out, so a frame change touches just
        // these. A firstFrame of 0 means visible throughout.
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
            // The reader fills colors for text nodes only, so the object is a text field.
            auto* field = static_cast<TextField*>(part.object.get());
            TextFormat format;
            // Frame 3 takes colors[2]. The reader has made sure that there is one colour or one
            // for each frame of this clip.
            format.color = part.node->colors[size_t(frame - 1)];
            field->setDefaultFormat(field->defaultFormat().with(format));
            field->setFormat(format);
        }
    }
}

void ArtClip::showLook() {
    // Pressed goes before over. A pressed clip without a down look shows its over look, and
    // without either the plain frame.
    const auto& looks = down_ && !node_.down.empty()              ? node_.down
                        : (over_ || down_) && !node_.over.empty() ? node_.over
                                                                  : node_.frames;
    uint32_t picture = looks[size_t(currentFrame() - 1)];
    // The same picture again needs no repainting, for instance when frames share one.
    if (picture == look_) return;
    look_ = picture;
    if (shows()) source_->prepare(look_);
    changed(true);
}

Rect ArtClip::ownBounds() const {
    Rect drawn = Clip::ownBounds();
    // A solid clip takes up its box even while it has no picture; ownHit follows the same rule.
    return shows() || node_.is(Flag::solid) ? box().united(drawn) : drawn;
}

bool ArtClip::ownHit(Point point) const {
    return ((shows() || node_.is(Flag::solid)) && box().contains(point)) || Clip::ownHit(point);
}

void ArtClip::paintOwn(Painter& painter) {
    if (shows()) {
        // The size on the parent, so that corners are not scaled with the clip.
        double width = node_.width * std::abs(scaleX()), height = node_.height * std::abs(scaleY());
        // A clip 100 wide at scale 1.5 asks for a picture 150 wide, which is then drawn into the
        // unscaled box. The absolute value serves mirrored clips, whose scale is negative.
        const Ref<Image> image = source_->image(look_, width, height);
        painter.image(*image, image->rect(), box(), true);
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
    // An earlier listener may have taken the clip off the stage.
    if (!stage()) return;
    down_ = true;
    // Wherever the pointer is let go.
    pressedOn_ = stage();
    // Two registrations with different flags; onRelease must take off both in the same way.
    stage()->listen(PointerEvent::RELEASE, {this, &ArtClip::onRelease}, true);
    stage()->listen(PointerEvent::RELEASE, {this, &ArtClip::onRelease});
    showLook();
}

void ArtClip::onRelease() {
    // The stage was remembered because the clip may have left it by now. The reference is weak and
    // empty without a press, so a second call does no harm.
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
    // Ends a press that is under way, so that the stage keeps no listener of a removed clip.
    onRelease();
}

}  // namespace stage
