/*
 * Starts a group of loads and calls back when the last of them has ended, whether well or not. A
 * Group holds itself, its loaders and the waiting object from load() until the callback has
 * returned, so the caller need not keep anything.
 */
#include "game/loader/EasyLoader.h"

namespace game {

namespace {

// Loads that are waited for together.
class Group : public Object {
public:
    Group(std::function<void(const EasyLoader::Loaders&)> callback, Ref<Object> waiting)
        : callback_(std::move(callback)), waiting_(std::move(waiting)) {}

    void load(const std::vector<std::string>& urls, const Ref<Record>& props) {
        // For an empty list the callback does not come, and the group is not kept.
        if (urls.empty()) return;
        alive_ = this;
        // The full number is set before the first load starts, so no early end can bring the count
        // to 0.
        running_ = urls.size();
        for (const std::string& url : urls) {
            auto loader = make<LoaderExt>();
            loaders_.push_back(loader);
            loader->listen(Event::COMPLETE, {this, &Group::onEnd});
            loader->listen(Event::ERROR, {this, &Group::onEnd});
            loader->load(url, props);
        }
    }

private:
    void onEnd() {
        if (--running_ > 0) return;
        // Moved to a local, so that the group and its loaders last through the callback and can go
        // after it.
        Ref<Object> alive = std::move(alive_);
        callback_(loaders_);
    }

    std::function<void(const EasyLoader::Loaders&)> callback_;
    Ref<Object> waiting_, alive_;
    EasyLoader::Loaders loaders_;
    size_t running_ = 0;
};

}  // namespace

void EasyLoader::load(const std::string& url, const Ref<Record>& props, const Delegate<void(LoaderExt&)>& callback) {
    auto first = [callback](const Loaders& loaders) { callback(*loaders[0]); };
    make<Group>(first, callback.keeper())->load({url}, props);
}

void EasyLoader::loadMultiple(const std::vector<std::string>& urls, const Ref<Record>& props,
                              const Delegate<void(const Loaders&)>& callback) {
    make<Group>(callback, callback.keeper())->load(urls, props);
}

}  // namespace game
