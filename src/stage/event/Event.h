#pragma once
#include <string>

#include "stage/base/Name.h"
#include "stage/base/Object.h"

namespace stage {

class EventDispatcher;

// What listeners are given. An event belongs to one dispatch; dispatching it again sends a copy that
// carries the same data, so a subclass with data of its own overrides copy().
class Event : public Object {
public:
    enum class Phase { capture, target, bubble };

    explicit Event(Name type, bool bubbles = false, bool cancelable = false)
        : type_(type), bubbles_(bubbles), cancelable_(cancelable) {}

    Name type() const { return type_; }
    bool bubbles() const { return bubbles_; }
    Phase phase() const { return phase_; }
    // The object on which the event was dispatched, and the one whose listener runs now.
    EventDispatcher* target() const { return target_.get(); }
    EventDispatcher* currentTarget() const { return current_; }
    template <class T>
    T* targetAs() const {
        return dynamic_cast<T*>(target_.get());
    }

    // Objects further on the way are not told; with stopNow() neither are this object's other listeners.
    void stop() { stopped_ = true; }
    void stopNow() { stopped_ = stoppedNow_ = true; }
    // Asks that what the system does by itself after the event be left out.
    void prevent() { prevented_ = prevented_ || cancelable_; }
    bool prevented() const { return prevented_; }

    virtual Ref<Event> copy() const { return make<Event>(type_, bubbles_, cancelable_); }

    // The life of display objects. ADDED_TO_STAGE and REMOVED_FROM_STAGE reach every descendant of
    // what is added or removed, parents first; reordering raises none of the four. Only the object's own
    // listeners hear them; what was removed has no parent and no stage any more.
    static const Name ADDED, REMOVED, ADDED_TO_STAGE, REMOVED_FROM_STAGE;
    // COMPLETE ends what was started well, ERROR (an ErrorEvent) ends it badly.
    static const Name COMPLETE, ERROR;
    // What a person changed in a control; SCROLL comes from text fields, RESIZE from the stage.
    static const Name CHANGE, SCROLL, RESIZE, FOCUS_IN, FOCUS_OUT;

private:
    friend class EventDispatcher;
    Name type_;
    Phase phase_ = Phase::target;
    bool bubbles_, cancelable_;
    bool stopped_ = false, stoppedNow_ = false, prevented_ = false, used_ = false;
    Ref<EventDispatcher> target_;
    EventDispatcher* current_ = nullptr;
};

// The end of something that failed, with a text for the log and, where there is one, a number.
class ErrorEvent : public Event {
public:
    explicit ErrorEvent(std::string text, int code = 0, Name type = ERROR)
        : Event(type), text(std::move(text)), code(code) {}
    Ref<Event> copy() const override { return make<ErrorEvent>(text, code, type()); }

    const std::string text;
    const int code;
};

class ProgressEvent : public Event {
public:
    static const Name PROGRESS;

    // `total` is 0 while it is not known.
    ProgressEvent(double loaded, double total) : Event(PROGRESS), loaded(loaded), total(total) {}
    Ref<Event> copy() const override { return make<ProgressEvent>(loaded, total); }

    const double loaded, total;
};

// A text as an event: the command of a tapped link (LINK, bubbling, see text/Link.h) or text being typed.
class TextEvent : public Event {
public:
    static const Name LINK;

    TextEvent(Name type, std::string text, bool bubbles = true, bool cancelable = false)
        : Event(type, bubbles, cancelable), text(std::move(text)), cancelable_(cancelable) {}
    Ref<Event> copy() const override { return make<TextEvent>(type(), text, bubbles(), cancelable_); }

    const std::string text;

private:
    bool cancelable_;
};

}  // namespace stage
