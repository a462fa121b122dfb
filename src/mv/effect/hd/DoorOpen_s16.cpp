/*
 * Slides a still picture of a closed door out of a masked frame while the view rests on the
 * threshold. show() takes the picture and its place from the standing animation of the map. A
 * timer then moves the picture inside the frame, which stays put, and onEnd() detaches the frame
 * and lets go of the picture.
 */
#include "mv/effect/hd/DoorOpen_s16.h"

#include "game/Timers.h"
#include "game/world/Env.h"
#include "game/world/JtBitmap.h"
#include "game/world/map/AniMap.h"
#include "mv/World.h"

namespace mv {

using game::Timers;

void DoorOpen_s16::show(game::AniMap& map) {
    constexpr game::Cell threshold{98, 93};
    const game::ActionData* closed = map.iAnimation->getAction(game::AniDef::STAND);
    const game::FrameData* picture = closed ? closed->getFrame(1, 0) : nullptr;
    // Checked before begin(), so that without a picture or a parent no scene starts and nothing is
    // taken.
    if (!picture || !picture->img || !map.parent()) return;
    DoorOpen_s16& scene = inst();
    World& world = World::inst();
    scene.begin({.wideScreen = true, .view = true});
    scene.shift_ = 0;
    scene.door_->setImage(picture->img);
    scene.door_->setPosition(0, 0);
    scene.frame_->setMask(Rect{0, 0, picture->rect.width, picture->rect.height});
    const DisplayObject& holder = *map.iAnimation->parent();
    scene.frame_->setPosition(map.x() + holder.x() + picture->rect.x, map.y() + holder.y() + picture->rect.y);
    map.parent()->addAt(scene.frame_, map.parent()->indexOf(&map));
    const Point place = world.mainEnv()->pathInfo()->getRealPosition(threshold);
    world.setViewPos(place.x, place.y, false, true);
    Timers::inst().add(1, 0, {&scene, &DoorOpen_s16::slide});
}

void DoorOpen_s16::onMade() {
    frame_ = make<Container>();
    frame_->setTakesPointer(false);
    frame_->setInsideTakesPointer(false);
    door_ = make<Bitmap>();
    frame_->add(door_);
}

void DoorOpen_s16::slide() {
    constexpr int step = 2, beyond = 12;
    // The door goes left and half as far up; the mask cuts off what leaves the frame.
    door_->setPosition(-shift_, -shift_ / 2.0);
    shift_ += step;
    // With a mask 100 wide, the 57th tick brings the shift to 114, past 112, and ends the scene.
    if (shift_ > frame_->mask()->width + beyond) end();
}

void DoorOpen_s16::onEnd() {
    Timers::inst().remove({this, &DoorOpen_s16::slide});
    frame_->removeFromParent();
    door_->setImage(nullptr);
}

}  // namespace mv
