#include "stage/event/EventDispatcher.h"

#include <algorithm>

namespace stage {

const Name Event::ADDED = "added", Event::REMOVED = "removed", Event::ADDED_TO_STAGE = "addedToStage",
           Event::REMOVED_FROM_STAGE = "removedFromStage";
const Name Event::COMPLETE = "complete", Event::ERROR = "error";
const Name Event::CHANGE = "change", Event::SCROLL = "scroll", Event::RESIZE = "resize", Event::FOCUS_IN = "focusIn",
           Event::FOCUS_OUT = "focusOut";
const Name ProgressEvent::PROGRESS = "progress";
const Name TextEvent::LINK = "link";

void EventDispatcher::Entries::tidy() {
    if (calls == 0) std::erase_if(items, [](const Entry& entry) { return !entry.listed; });
}

void EventDispatcher::listen(Name type, const Listener& listener, bool capture, int priority) {
    std::vector<Entry>& items = listeners_[type].items;
    for (const Entry& entry : items)
        if (entry.listed && entry.capture == capture && entry.listener == listener) return;
    items.push_back({listener, priority, capture});
}

void EventDispatcher::unlisten(Name type, const Listener& listener, bool capture) {
    auto found = listeners_.find(type);
    if (found == listeners_.end()) return;
    for (Entry& entry : found->second.items)
        if (entry.capture == capture && entry.listener == listener) entry.listed = false;
    found->second.tidy();
}

bool EventDispatcher::hasListener(Name type) const {
    auto found = listeners_.find(type);
    return found != listeners_.end() &&
           std::any_of(found->second.items.begin(), found->second.items.end(),
                       [](const Entry& entry) { return entry.listed && entry.listener; });
}

bool EventDispatcher::dispatch(const Ref<Event>& given) {
    Ref<Event> event = given->used_ ? given->copy() : given;
    event->used_ = true;
    event->target_ = this;

    std::vector<Ref<EventDispatcher>> ancestors;
    addAncestors(ancestors);
    for (size_t i = ancestors.size(); i-- > 0 && !event->stopped_;) ancestors[i]->tell(*event, Event::Phase::capture);
    if (!event->stopped_) tell(*event, Event::Phase::target);
    if (event->bubbles_)
        for (size_t i = 0; i < ancestors.size() && !event->stopped_; ++i) ancestors[i]->tell(*event, Event::Phase::bubble);
    event->current_ = nullptr;
    return !event->prevented_;
}

void EventDispatcher::tell(Event& event, Event::Phase phase) {
    auto found = listeners_.find(event.type_);
    if (found == listeners_.end()) return;
    // Nodes of the map stay where they are when other types are added.
    Entries& entries = found->second;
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
    // The order is settled here, since adding must not move the entries under a running call.
    std::vector<std::pair<int, size_t>> order;
    for (size_t i = 0; i < entries.items.size(); ++i) {
        const Entry& entry = entries.items[i];
        if (entry.listed && entry.capture == (phase == Event::Phase::capture)) order.emplace_back(-entry.priority, i);
    }
    std::sort(order.begin(), order.end());
    for (auto [priority, i] : order) {
        if (event.stoppedNow_) break;
        if (!entries.items[i].listed) continue;
        Listener listener = entries.items[i].listener;
        if (listener) listener(event);
        else entries.items[i].listed = false;
    }
}

}  // namespace stage
