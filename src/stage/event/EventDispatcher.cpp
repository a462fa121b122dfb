/*
 * Keeps listeners by event type and sends events past them: from the farthest ancestor down to the
 * target, then up again if the event bubbles. dispatch() lays out that way and tell() calls the
 * listeners of one object. Since listeners may change the lists while these are read, removal only
 * marks an entry, and tidy() erases and sorts once no call is running on that list.
 */
#include "stage/event/EventDispatcher.h"

#include <algorithm>

#include "stage/event/Telling.h"

namespace stage {

const Name Event::ADDED = "added", Event::REMOVED = "removed", Event::ADDED_TO_STAGE = "addedToStage",
           Event::REMOVED_FROM_STAGE = "removedFromStage";
const Name Event::COMPLETE = "complete", Event::ERROR = "error";
const Name Event::CHANGE = "change", Event::SCROLL = "scroll", Event::RESIZE = "resize", Event::FOCUS_IN = "focusIn",
           Event::FOCUS_OUT = "focusOut";
const Name ProgressEvent::PROGRESS = "progress";
const Name TextEvent::LINK = "link";

// Entries move only while none of them is being called.
void EventDispatcher::Entries::tidy() {
    // A listener may dispatch the same type on the same object again. The inner round then ends
    // with `calls` at 1 and leaves the list alone; the outer one tidies it.
    if (calls > 0) return;
    std::erase_if(items, [](const Entry& entry) { return !entry.listed || !entry.listener; });
    // This runs after every event, and sorting takes memory even when there is nothing to sort.
    const auto precedes = [](const Entry& a, const Entry& b) { return a.priority > b.priority; };
    // Stable, so equal priorities keep their order of registration: 0, 5, 0 becomes 5, first 0,
    // second 0.
    if (!std::is_sorted(items.begin(), items.end(), precedes)) std::stable_sort(items.begin(), items.end(), precedes);
}

// Listening again with the same listener and phase changes nothing, not even the priority. An
// entry already marked as removed does not count, so a listener can be removed and added again
// during a call.
void EventDispatcher::listen(Name type, const Listener& listener, bool capture, int priority) {
    Entries& entries = listeners_[type];
    for (const Entry& entry : entries.items)
        if (entry.listed && entry.capture == capture && entry.listener == listener) return;
    entries.items.push_back({listener, priority, capture});
    entries.tidy();
}

void EventDispatcher::unlisten(Name type, const Listener& listener, bool capture) {
    auto found = listeners_.find(type);
    if (found == listeners_.end()) return;
    for (Entry& entry : found->second.items)
        if (entry.capture == capture && entry.listener == listener) entry.listed = false;
    found->second.tidy();
}

// Capture listeners count as well.
bool EventDispatcher::hasListener(Name type) const {
    auto found = listeners_.find(type);
    return found != listeners_.end() && std::any_of(found->second.items.begin(), found->second.items.end(),
                                                    [](const Entry& entry) { return entry.listed && entry.listener; });
}

bool EventDispatcher::dispatch(const Ref<Event>& given) {
    // A copy starts with its own marks, so an earlier stop() or prevent() does not carry over.
    Ref<Event> event = given->used_ ? given->copy() : given;
    event->used_ = true;
    event->target_ = this;

    // Collected before the first call and held by reference, so listeners that rearrange or drop
    // objects do not change the way.
    std::vector<Ref<EventDispatcher>> ancestors;
    addAncestors(ancestors);
    for (size_t i = ancestors.size(); i-- > 0 && !event->stopped_;) ancestors[i]->tell(*event, Event::Phase::capture);
    if (!event->stopped_) tell(*event, Event::Phase::target);
    if (event->bubbles_)
        for (size_t i = 0; i < ancestors.size() && !event->stopped_; ++i)
            ancestors[i]->tell(*event, Event::Phase::bubble);
    event->current_ = nullptr;
    return !event->prevented_;
}

void EventDispatcher::tellSelf(Name type) {
    if (!hasListener(type)) return;
    auto event = make<Event>(type);
    // Makes a listener that dispatches this event again send a copy.
    event->used_ = true;
    event->target_ = this;
    tell(*event, Event::Phase::target);
    event->current_ = nullptr;
}

void EventDispatcher::tell(Event& event, Event::Phase phase) {
    auto found = listeners_.find(event.type_);
    if (found == listeners_.end()) return;
    // Nodes of the map stay where they are when other types are added.
    Entries& entries = found->second;
    // A listener may let go of the last reference to this object. Declared before `call`, this one
    // is released after it, so the entries still exist when they are tidied.
    Ref<EventDispatcher> alive(this);
    struct Call {
        Entries& entries;
        explicit Call(Entries& told) : entries(told) { ++entries.calls; }
        ~Call() {
            --entries.calls;
            entries.tidy();
        }
    } call(entries);

    event.phase_ = phase;
    event.current_ = this;
    Telling telling;
    // The count is taken once, so entries added by listeners wait for the next event.
    for (size_t i = 0, count = entries.items.size(); i < count && !event.stoppedNow_; ++i) {
        Entry& entry = entries.items[i];
        if (!entry.listed || entry.capture != (phase == Event::Phase::capture)) continue;
        // Copied, because a listener that adds another can make the vector move and leave `entry`
        // dangling.
        Listener listener = entry.listener;
        if (listener)
            telling([&] { listener(event); });
        else
            entry.listed = false;
    }
    telling.finish();
}

}  // namespace stage
