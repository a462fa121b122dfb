/*
 * Remembers where an object was placed and finds the matching place when the stage has another
 * size. update measures the object's position and size against the stage or the reference screen
 * and keeps the result in a record; apply turns that record into a position on the current stage.
 * The records sit in one map keyed by the object, and without one the calls do nothing. As update
 * reads the current position, it must run while the object stands where it belongs on the screen
 * it is measured against.
 */
#include "coe/SmartPositions.h"

#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/WeakMap.h"
#include "coe/Window.h"
#include "stage/display/Stage.h"

namespace coe {

namespace {

// Along one axis.
struct Place {
    double position = 0, size = 0;
    double middle = 0;   // as a share of the screen
    // Counted from the object's left or top side: at 900 on a screen of 1000 it is 100, which
    // gives 1100 on a screen of 1200.
    double fromEnd = 0;  // of the screen

    void take(double position, double size, double screen) {
        *this = {position, size, (position + size / 2) / screen, screen - position};
    }
    double stretched(double screen) const {
        // What was a whole pixel must not become the one before it by rounding.
        double at = std::trunc(screen * middle - size / 2 + 1e-6);
        // An object that would stick out at the end is centred, or starts at 0 if it is larger
        // than the screen. With middle 0.85 and size 100, a screen of 300 gives 205, which would
        // end at 305, so it becomes 100.
        if (at + size > screen) at = size < screen ? std::trunc((screen - size) / 2) : 0;
        return at;
    }
};

struct Record {
    SmartPositions::Horizontal horizontal;
    SmartPositions::Vertical vertical;
    Place x = {}, y = {};
    enum { ON_STAGE, ON_REFERENCE, ON_ANY } given = ON_STAGE;
};

WeakMap<Record>& records() {
    // Never deleted, so it can still be used while other static objects are destroyed.
    static auto& all = *new WeakMap<Record>();
    return all;
}

}  // namespace

void SmartPositions::add(DisplayObject* object, Horizontal horizontal, Vertical vertical, double width, double height,
                         bool reference) {
    records().set(object, {horizontal, vertical});
    update(object, width, height, reference);
}

void SmartPositions::remove(const DisplayObject* object) { records().erase(object); }

void SmartPositions::update(DisplayObject* object, double width, double height, bool reference) {
    Record* record = records().find(object);
    if (!record) return;
    auto* window = dynamic_cast<Window*>(object);
    if (width == 0) width = window ? window->getWidth() * window->scaleX() : object->width();
    if (height == 0) height = window ? window->getHeight() * window->scaleY() : object->height();
    const Stage& stage = Stage::inst();
    record->x.take(object->x(), width, reference ? CoeConfig::INIT_SCREEN_WIDTH : stage.stageWidth());
    record->y.take(object->y(), height, reference ? CoeConfig::INIT_SCREEN_HEIGHT : stage.stageHeight());
    record->given = reference ? Record::ON_REFERENCE : Record::ON_STAGE;
    if (reference) apply(object);
}

void SmartPositions::fix(DisplayObject* object) {
    update(object);
    // Must follow update, which sets this to ON_STAGE.
    if (Record* record = records().find(object)) record->given = Record::ON_ANY;
}

void SmartPositions::resize(DisplayObject* object) {
    const Record* record = records().find(object);
    if (!record || record->given == Record::ON_ANY) return;
    const bool reference = record->given == Record::ON_REFERENCE;
    // apply has moved the object since, and update reads its position, so it first goes back to
    // its place on the reference screen.
    if (reference) object->setPosition(record->x.position, record->y.position);
    update(object, 0, 0, reference);
}

void SmartPositions::apply(DisplayObject* object) {
    const Record* record = records().find(object);
    if (!record) return;
    if (record->given == Record::ON_ANY) return object->setPosition(record->x.position, record->y.position);
    double x = object->x(), y = object->y(), width = Stage::inst().stageWidth(), height = Stage::inst().stageHeight();
    if (record->horizontal == HZ_FIX_RIGHT) x = width - record->x.fromEnd;
    if (record->horizontal == HZ_STRETCH) x = record->x.stretched(width);
    if (record->vertical == VT_FIX_BOTTOM) y = height - record->y.fromEnd;
    if (record->vertical == VT_STRETCH) y = record->y.stretched(height);
    object->setPosition(std::max(x, 0.0), std::max(y, 0.0));
}

}  // namespace coe
