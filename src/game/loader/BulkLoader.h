#pragma once
#include <deque>
#include <vector>

#include "game/loader/LoaderExt.h"

namespace game {

// A load with an id, in the queue of a BulkLoader.
class LoadingItem : public LoaderExt {
public:
    LoadingItem(std::string id, const std::string& url, const Ref<Record>& props) : id_(std::move(id)) {
        url_ = url;
        props_ = props;
    }
    const std::string& id() const { return id_; }

private:
    std::string id_;
};

class BulkItemEvent : public Event {
public:
    static const Name ITEM_COMPLETE, ITEM_ERROR;

    BulkItemEvent(Name type, Ref<LoadingItem> item) : Event(type), item(std::move(item)) {}
    Ref<Event> copy() const override { return make<BulkItemEvent>(type(), item); }

    const Ref<LoadingItem> item;
};

class BulkProgressEvent : public Event {
public:
    static const Name PROGRESS;

    BulkProgressEvent(double percentLoaded, Ref<LoadingItem> item)
        : Event(PROGRESS), percentLoaded(percentLoaded), item(std::move(item)) {}
    Ref<Event> copy() const override { return make<BulkProgressEvent>(percentLoaded, item); }

    const double percentLoaded;  // of all items, in their weights
    const Ref<LoadingItem> item;
};

// A queue of loads, a few of which run at a time. Sends an event for each item that has ended, and
// COMPLETE when the queue has drained without a failure.
class BulkLoader : public EventDispatcher {
public:
    // Further properties of its items: to the head of the queue; nothing more starts beside it.
    static constexpr const char* PRIOR = "prior";
    static constexpr const char* MUTEX = "mutex";

    explicit BulkLoader(int maxConnections, bool started = true) : maxConnections_(maxConnections), started_(started) {}
    ~BulkLoader() override { clear(); }

    // Nothing happens while an item of that id waits or runs.
    void add(const std::string& url, const std::string& id, const Ref<Record>& props = {});
    // Only waiting items are found and removed.
    bool remove(const std::string& id);
    LoadingItem* find(const std::string& id) const;
    // Whether it waits or is being loaded.
    bool holds(const std::string& id) const;

    void start();
    // What runs goes on.
    void stop() { started_ = false; }
    // Lets the queue complete in spite of failures so far.
    void clearError() { hasError_ = false; }
    // Drops everything silently.
    void clear();
    int itemCount() const { return static_cast<int>(items_.size() + loadings_.size()); }

private:
    void startItems();
    void onItemComplete(Event& event);
    void onItemError(Event& event);
    void onItemProgress(Event& event);
    Ref<LoadingItem> takeLoading(Event& event);
    void finish(Name type, const Ref<LoadingItem>& item);

    int maxConnections_;
    bool started_;
    double percentLoaded_ = 0;
    bool hasError_ = false, completed_ = false;
    std::deque<Ref<LoadingItem>> items_;
    std::vector<Ref<LoadingItem>> loadings_;
};

}  // namespace game
