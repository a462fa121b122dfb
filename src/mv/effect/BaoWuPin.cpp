/*
 * Lets loot fly out of one point to where it lies. play moves the hidden items to that point and
 * shows them; frameScript then carries them along an arc, tick by tick, and returns the object to
 * the pool.
 */
#include "mv/effect/BaoWuPin.h"

#include "game/Timers.h"
#include "game/utils/UtilsEase.h"
#include "game/world/thing/Thing.h"
#include "mv/World.h"

namespace mv {

using game::Thing;
using game::Timers;

void BaoWuPin::play(int x, int y, const Ref<List>& items) {
    if (!items) return;
    Ref<BaoWuPin> scatter = game::Pool::getInstance<BaoWuPin>();
    scatter->items_.clear();
    scatter->x_ = x;
    scatter->y_ = y;
    scatter->ticks_ = 0;
    for (const Value& record : *items) {
        Thing* item = World::inst().findThing(record["rid"].str());
        if (!item) continue;
        // The resting place has to be saved before setXY overwrites it.
        item->data()->set("target_x", item->x());
        item->data()->set("target_y", item->y());
        item->setXY(x, y);
        item->setDisplay(true);
        scatter->items_.emplace_back(item);
    }
    Timers::inst().add(1, 0, {scatter.get(), &BaoWuPin::frameScript});
}

void BaoWuPin::frameScript() {
    constexpr int duration = 10, middle = duration / 2;
    // The arc lifts by 0 at tick 0, by 75 at tick 5 and by 0 again at tick 10, so it does not
    // shift the landing.
    const double part = game::UtilsEase::expoOut(ticks_, duration),
                 arc = 3 * (middle * middle - (ticks_ - middle) * (ticks_ - middle));
    for (const game::ThingRef& one : items_) {
        Thing* item = one.thing();
        // An item may have left the scene during the flight.
        if (!item) continue;
        const double x = item->data()->num("target_x"), y = item->data()->num("target_y");
        item->setXY(x_ + (x - x_) * part, y_ + (y - y_) * part - arc);
    }
    if (ticks_++ < duration) return;
    Ref<BaoWuPin> alive(this);
    items_.clear();
    Timers::inst().remove({this, &BaoWuPin::frameScript});
    game::Pool::returns(this);
}

}  // namespace mv
