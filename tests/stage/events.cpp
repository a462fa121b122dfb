/*
 * Tests in which order a dispatcher calls its listeners, what happens when one changes the list,
 * stops the event or throws, and how an event is passed on. A listener is known by its owner and
 * key. The listeners here write into local variables, which are compared once dispatch has
 * returned.
 */
#include <gtest/gtest.h>

#include "stage/event/EventDispatcher.h"

using namespace stage;

TEST(Events, ReachListenersByPriorityAndSurviveChanges) {
    auto source = make<EventDispatcher>();
    std::string heard;
    auto on = [&](const char* key, int priority, std::function<void(Event&)> also = {}) {
        source->listen("x",
                       {source.get(), key,
                        [&heard, key, also](Event& event) {
                            heard += key;
                            if (also) also(event);
                        }},
                       false, priority);
    };
    on("a", 0, [&](Event&) {
        // Owner and key are enough to find b, so the function given here may be empty.
        source->unlisten("x", {source.get(), "b", [](Event&) {}});
        on("n", 9);
    });
    on("b", 0);
    on("c", 0, [](Event& event) { event.stopNow(); });
    on("d", 0);
    on("p", 5);
    on("p", 1);
    // Here a removes b before its turn and adds n, which has to wait for the next dispatch, and c
    // stops the event before d. The second p counts as the same listener, so it is heard once.
    source->dispatch("x");
    EXPECT_EQ(heard, "pac");
    heard.clear();
    source->dispatch("x");
    EXPECT_EQ(heard, "npac");
}

TEST(Events, ReachAllListenersWhenOneFails) {
    auto source = make<EventDispatcher>();
    int heard = 0;
    source->listen("x", {source.get(), "bad", [](Event&) { throw Error("broken"); }});
    source->listen("x", {source.get(), "good", [&](Event&) { ++heard; }});
    // The error leaves dispatch only after the other listener was called.
    EXPECT_THROW(source->dispatch("x"), Error);
    EXPECT_EQ(heard, 1);
}

TEST(Events, SentAgainAreCopiesWithTheSameData) {
    auto first = make<EventDispatcher>(), second = make<EventDispatcher>();
    std::vector<Event*> seen;
    auto see = [&](Event& event) {
        EXPECT_EQ(dynamic_cast<TextEvent&>(event).text, "event:open");
        EXPECT_EQ(event.target(), event.currentTarget());
        seen.push_back(&event);
    };
    second->listen(TextEvent::LINK, {second.get(), "see", see});
    first->listen(TextEvent::LINK, {first.get(), "see", see});
    first->listen(TextEvent::LINK, {first.get(), "pass", [&](Event& event) { second->dispatch(Ref<Event>(&event)); }});
    first->dispatch(make<TextEvent>(TextEvent::LINK, "event:open"));
    // The first event is still in use while the second is sent, so two addresses mean two events.
    // The pointers are compared, not followed.
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_NE(seen[0], seen[1]);
}
