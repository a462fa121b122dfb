/*
 * Calls listeners by index rather than by iterator, so that lists may change during a dispatch.
 * Each running dispatch registers a cursor, which removal and clearing correct.
 */
#include "game/world/thing/StatusDispatcher.h"

#include <algorithm>

#include "stage/loop/Loop.h"

namespace game {

void StatusDispatcher::addListener(StatusType code, const StatusListener& listener) {
    auto& list = listeners_[code];
    if (std::find(list.begin(), list.end(), listener) == list.end()) list.push_back(listener);
}

void StatusDispatcher::removeListener(StatusType code, const DelegateId& listener) {
    auto found = listeners_.find(code);
    if (found == listeners_.end()) return;
    auto& list = found->second;
    auto entry = std::find_if(list.begin(), list.end(), [&](const auto& other) { return other.id() == listener; });
    if (entry == list.end()) return;
    size_t index = entry - list.begin();
    list.erase(entry);
    // With A, B, C and B running, next is 2; removing A moves C to index 1, so next must become 1.
    for (Cursor* cursor : cursors_)
        if (cursor->code == code && index < cursor->next) --cursor->next;
}

void StatusDispatcher::dispatch(LiveObject& source, StatusType code) {
    auto found = listeners_.find(code);
    if (found == listeners_.end()) return;
    auto& list = found->second;
    Cursor cursor{code, 0};
    cursors_.push_back(&cursor);
    struct End {
        std::vector<Cursor*>& cursors;
        ~End() { cursors.pop_back(); }
    } end{cursors_};
    while (cursor.next < list.size()) {
        // A copy, because the listener may remove itself or make the list grow while it runs.
        StatusListener listener = list[cursor.next++];
        Loop::inst().guard([&] { listener(source); });
    }
}

void StatusDispatcher::clear() {
    // The lists themselves stay: running dispatches look at them. Those end here, so that they do not
    // call who listens to the next life of the object.
    for (auto& [code, list] : listeners_) list.clear();
    // Past any length, so listeners added right after clearing are not reached either.
    for (Cursor* cursor : cursors_) cursor->next = SIZE_MAX;
}

}  // namespace game
