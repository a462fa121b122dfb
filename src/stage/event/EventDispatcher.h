#pragma once
#include <unordered_map>
#include <vector>

#include "stage/base/Delegate.h"
#include "stage/event/Event.h"

namespace stage {

using Listener = Delegate<void(Event&)>;

// Tells listeners of events by their type. Listeners do not keep their object alive and are skipped
// once it is gone. The same listener counts once for a type and phase. Lists may change while they
// are told: removed listeners are not called any more, added ones wait for the next event.
class EventDispatcher : public Object {
public:
    // Capture listeners hear events on the way down to a descendant; all others hear them at the
    // target and on the way up. Higher priorities come first, then the order of registration.
    void listen(Name type, const Listener& listener, bool capture = false, int priority = 0);
    void unlisten(Name type, const Listener& listener, bool capture = false);
    bool hasListener(Name type) const;

    // False when a listener asked to prevent what would follow. Errors of listeners pass through.
    bool dispatch(const Ref<Event>& event);
    bool dispatch(Name type) { return dispatch(make<Event>(type)); }

protected:
    // The objects above this one, nearest first, through which events go down and bubble up.
    virtual void addAncestors(std::vector<Ref<EventDispatcher>>&) {}
    // Tells the listeners of this object alone, without any way down or up.
    void tellSelf(Name type);

private:
    struct Entry {
        Listener listener;
        int priority;
        bool capture;
        bool listed = true;
    };
    struct Entries {
        std::vector<Entry> items;
        int calls = 0;
        void tidy();
    };
    void tell(Event& event, Event::Phase phase);

    std::unordered_map<Name, Entries> listeners_;
};

}  // namespace stage
