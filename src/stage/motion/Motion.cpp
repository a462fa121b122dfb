/*
 * Keeps one list of running moves and shows each of them at the current time on every frame.
 * start() and startThrow() turn their targets into courses, and begin() takes those properties
 * from older moves before the new one joins, so a property of an object belongs to one move at
 * most. advance() is called by the frames only while the list is not empty. Callbacks may start
 * and stop moves, so advance() and finish() go over a copy of the list and ask whether a move is
 * still listed.
 */
#include "stage/motion/Motion.h"

#include <algorithm>
#include <cmath>

#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "stage/motion/Course.h"

namespace stage {

namespace {

// Gives the value that a course starts from. A new Property needs a case here and in write(), or
// it would start from 0 and not be set.
double read(const DisplayObject& object, Property property) {
    switch (property) {
        case Property::x:
            return object.x();
        case Property::y:
            return object.y();
        case Property::alpha:
            return object.alpha();
        case Property::scaleX:
            return object.scaleX();
        case Property::scaleY:
            return object.scaleY();
        case Property::rotation:
            return object.rotation();
        case Property::width:
            return object.width();
        case Property::height:
            return object.height();
    }
    return 0;
}

void write(DisplayObject& object, Property property, double value) {
    switch (property) {
        case Property::x:
            return object.setX(value);
        case Property::y:
            return object.setY(value);
        case Property::alpha:
            return object.setAlpha(value);
        case Property::scaleX:
            return object.setScaleX(value);
        case Property::scaleY:
            return object.setScaleY(value);
        case Property::rotation:
            return object.setRotation(value);
        case Property::width:
            return object.setWidth(value);
        case Property::height:
            return object.setHeight(value);
    }
}

struct Track {
    Property property;
    Course course;
};

class Move : public Object {
public:
    Move(DisplayObject* object, std::vector<Track> tracks, double seconds, const Delegate<void()>& step,
         const Delegate<void()>& done)
        : object(object),
          tracks(std::move(tracks)),
          seconds(seconds),
          step(step),
          done(done),
          keepers{step.keeper(), done.keeper()} {}

    // Sets the values of that moment; the end is taken exactly.
    void show(double elapsed) {
        // Goes by index, so that it stays in range if a setter leads to Motion::stop() and the
        // list gets shorter.
        for (size_t i = 0; i < tracks.size(); ++i) {
            const Course& course = tracks[i].course;
            write(*object, tracks[i].property, elapsed < course.seconds ? course.at(elapsed) : course.end);
        }
    }

    const Ref<DisplayObject> object;
    std::vector<Track> tracks;
    const double seconds;
    // In milliseconds, while `seconds` and the courses count in seconds.
    const double started = Clock::running();
    const Delegate<void()> step, done;

private:
    // Keep the objects behind the two callbacks alive as long as the move is.
    Ref<Object> keepers[2];
};

std::vector<Ref<Move>>& moves() {
    static auto& all = *new std::vector<Ref<Move>>();
    return all;
}

bool listed(const Ref<Move>& move) { return std::find(moves().begin(), moves().end(), move) != moves().end(); }

void drop(const Ref<Move>& move) {
    std::erase(moves(), move);
    if (moves().empty()) Frames::each().remove(&Motion::advance);
}

// A move leaves the list before its last step() and done(), so that done() can start the next one
// for the same property and running() no longer counts this one. If setting the values got the
// move stopped, neither is called.
void show(const Ref<Move>& move, double elapsed) {
    // Frames that add up to the whole time do so only nearly.
    if (elapsed > move->seconds - 1e-6) elapsed = move->seconds;
    move->show(elapsed);
    if (!listed(move)) return;
    if (elapsed < move->seconds) return move->step();
    drop(move);
    move->step();
    move->done();
}

void begin(const Ref<Move>& move) {
    // Comes first, since it may empty the list and take advance() off the frames; the check below
    // then puts it back.
    for (const Track& track : move->tracks) Motion::stop(move->object.get(), track.property);
    if (moves().empty()) Frames::each().add(&Motion::advance);
    moves().push_back(move);
}

}  // namespace

void Motion::advance() {
    double now = Clock::running();
    // Moves that a callback begins are not in the copy and get their first values in the next
    // round.
    for (const Ref<Move>& move : std::vector(moves()))
        if (listed(move)) Loop::inst().guard([&] { show(move, (now - move->started) / 1000); });
}

void Motion::start(DisplayObject* object, double seconds, const std::vector<To>& to, const Options& options) {
    std::vector<Track> tracks;
    for (const To& end : to)
        tracks.push_back({end.property, easedCourse(read(*object, end.property), end.value, seconds, options.easing)});
    begin(make<Move>(object, std::move(tracks), seconds, options.step, options.done));
}

void Motion::startThrow(DisplayObject* object, const std::vector<Throw>& throws, const ThrowOptions& options) {
    // All properties share the time of the fastest, so that a throw across x and y runs straight.
    double fastest = 0;
    for (const Throw& thrown : throws)
        if (std::isfinite(thrown.velocity)) fastest = std::max(fastest, std::abs(thrown.velocity));
    // With a resistance of 300, a speed of 150 runs for 0.5 seconds, 900 would take 3 and is cut
    // to a `longest` of 1, and a standstill still gets `shortest`.
    double free = std::min(std::max(fastest / options.resistance, options.shortest), options.longest);

    std::vector<Track> tracks;
    double seconds = options.shortest;
    for (const Throw& thrown : throws) {
        Course course = thrownCourse(read(*object, thrown.property), thrown, free, options);
        // The move lasts as long as its longest course; shorter ones rest at their end values
        // meanwhile.
        seconds = std::max(seconds, course.seconds);
        tracks.push_back({thrown.property, std::move(course)});
    }
    begin(make<Move>(object, std::move(tracks), seconds, options.step, options.done));
}

bool Motion::running(const DisplayObject* object, std::optional<Property> property) {
    for (const Ref<Move>& move : moves()) {
        if (move->object != object) continue;
        if (!property) return true;
        for (const Track& track : move->tracks)
            if (track.property == *property) return true;
    }
    return false;
}

void Motion::stop(const DisplayObject* object, std::optional<Property> property) {
    for (const Ref<Move>& move : std::vector(moves())) {
        if (move->object != object) continue;
        size_t lost =
            property ? std::erase_if(move->tracks, [&](const Track& t) { return t.property == *property; }) : 1;
        // With a property given, a move that was started without any loses nothing here and runs
        // on to its done().
        if (!property || (lost > 0 && move->tracks.empty())) drop(move);
    }
}

void Motion::finish(const DisplayObject* object) {
    for (const Ref<Move>& move : std::vector(moves()))
        if (move->object == object && listed(move)) show(move, move->seconds);
}

}  // namespace stage
