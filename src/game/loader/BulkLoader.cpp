/*
 * Runs queued loads up to a connection limit: items wait in items_ until startItems() moves them
 * to loadings_ and loads them. Their end events come back through takeLoading() to finish(), which
 * tells the listeners and then either starts more items or ends the round. An end event from an
 * item that is no longer in loadings_ is ignored.
 */
#include "game/loader/BulkLoader.h"

#include <algorithm>

#include "stage/loop/Loop.h"

namespace game {

const Name BulkItemEvent::ITEM_COMPLETE = "itemComplete", BulkItemEvent::ITEM_ERROR = "itemError";
const Name BulkProgressEvent::PROGRESS = "bulkProgress";

namespace {
// The id is held by reference, so the predicate must not outlive the statement it is made for.
auto withId(const std::string& id) {
    return [&id](const Ref<LoadingItem>& item) { return item->id() == id; };
}
}  // namespace

void BulkLoader::add(const std::string& url, const std::string& id, const Ref<Record>& props) {
    if (find(id) || std::any_of(loadings_.begin(), loadings_.end(), withId(id))) return;
    if (completed_) {
        // An add after a finished round opens a new one: earlier weights and failures no longer
        // count.
        completed_ = hasError_ = false;
        percentLoaded_ = 0;
    }
    auto item = make<LoadingItem>(id, url, props ? props : make<Record>());
    item->listen(Event::COMPLETE, {this, &BulkLoader::onItemComplete});
    item->listen(Event::ERROR, {this, &BulkLoader::onItemError});
    item->listen(ProgressEvent::PROGRESS, {this, &BulkLoader::onItemProgress});
    // Of two prior items that both wait, the one added last starts first.
    if (item->props()->flag(PRIOR))
        items_.push_front(item);
    else
        items_.push_back(item);
    startItems();
}

LoadingItem* BulkLoader::find(const std::string& id) const {
    auto found = std::find_if(items_.begin(), items_.end(), withId(id));
    return found == items_.end() ? nullptr : found->get();
}

bool BulkLoader::holds(const std::string& id) const {
    return find(id) || std::any_of(loadings_.begin(), loadings_.end(), withId(id));
}

bool BulkLoader::remove(const std::string& id) { return std::erase_if(items_, withId(id)) > 0; }

void BulkLoader::start() {
    started_ = true;
    startItems();
}

void BulkLoader::clear() {
    // The lists are emptied before the items are closed, so whatever comes back meanwhile finds no
    // item to finish.
    auto running = std::move(loadings_);
    loadings_.clear();
    items_.clear();
    percentLoaded_ = 0;
    hasError_ = completed_ = false;
    for (const auto& item : running) item->close();
}

void BulkLoader::startItems() {
    // Looking at the last one is enough: nothing starts behind a mutex item, so it stays last
    // while it runs. What started before it goes on beside it.
    auto alone = [this] { return !loadings_.empty() && loadings_.back()->props()->flag(MUTEX); };
    while (started_ && !items_.empty() && static_cast<int>(loadings_.size()) < maxConnections_ && !alone()) {
        auto item = std::move(items_.front());
        items_.pop_front();
        loadings_.push_back(item);
        item->load(item->url(), item->props());
    }
}

Ref<LoadingItem> BulkLoader::takeLoading(Event& event) {
    auto found = std::find(loadings_.begin(), loadings_.end(), static_cast<LoadingItem*>(event.target()));
    if (found == loadings_.end()) return {};
    // Keeps the item alive once the list has let go of it.
    Ref<LoadingItem> item = *found;
    loadings_.erase(found);
    return item;
}

void BulkLoader::onItemComplete(Event& event) {
    Ref<LoadingItem> item = takeLoading(event);
    if (!item) return;
    percentLoaded_ += item->weight();
    finish(BulkItemEvent::ITEM_COMPLETE, item);
}

void BulkLoader::onItemError(Event& event) {
    Ref<LoadingItem> item = takeLoading(event);
    if (!item) return;
    hasError_ = true;
    finish(BulkItemEvent::ITEM_ERROR, item);
}

// Listeners may add items, so that the queue goes on after all, and it goes on when they fail.
void BulkLoader::finish(Name type, const Ref<LoadingItem>& item) {
    // Set before the listeners are called: an add() or clear() of theirs takes it back, and then
    // no COMPLETE follows this item.
    completed_ = itemCount() == 0;
    Loop::inst().guard([&] { dispatch(make<BulkItemEvent>(type, item)); });
    if (!completed_) return startItems();
    if (hasError_) return;
    percentLoaded_ = 1;
    dispatch(Event::COMPLETE);
}

void BulkLoader::onItemProgress(Event& event) {
    double running = 0;
    // With weights 1 and 3, the first item done and the second half loaded, the sum is 1 + 0.5 * 3
    // = 2.5: weights, not a fraction.
    for (const auto& item : loadings_) running += item->weightPercentLoaded();
    dispatch(make<BulkProgressEvent>(percentLoaded_ + running, static_cast<LoadingItem*>(event.target())));
}

}  // namespace game
