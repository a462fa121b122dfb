#pragma once
#include <string>
#include <utility>
#include <vector>

#include "stage/base/Object.h"
#include "stage/base/TextHash.h"

namespace game {

using namespace stage;

// What the pool must know of an object that it lends: every class that is taken from the pool has this
// as a base beside its other one.
class Pooled {
private:
    friend class Pool;
    std::vector<Ref<Object>>* home_ = nullptr;  // null while the object lies in the pool
};

// Keeps objects that are made often and live shortly (creatures, effects, signs), to be used again: the
// one given back last is the first taken. It never shrinks, so what has once been in use is there for
// good. Nothing is reset here: an object prepares itself when it begins to be used.
class Pool {
public:
    template <class T>
    static Ref<T> getInstance() {
        static std::vector<Ref<Object>>& free = *new std::vector<Ref<Object>>;
        return take<T>(free, [] { return make<T>(); });
    }
    // Objects made for an id, which their constructor takes, are only used for that id again.
    template <class T>
    static Ref<T> getInstance(const std::string& id) {
        static auto& lists = *new TextMap<std::vector<Ref<Object>>>;
        return take<T>(lists[id], [&] { return make<T>(id); });
    }

    // Does nothing for an object that is there already or did not come from the pool.
    template <class T>
    static void returns(T* object) {
        Pooled& tag = *object;
        if (auto* home = std::exchange(tag.home_, nullptr)) home->push_back(Ref<Object>(object));
    }

private:
    template <class T, class Make>
    static Ref<T> take(std::vector<Ref<Object>>& free, Make&& makeNew) {
        Ref<T> object;
        if (free.empty()) {
            object = makeNew();
        } else {
            object = static_cast<T*>(free.back().get());
            free.pop_back();
        }
        static_cast<Pooled&>(*object).home_ = &free;
        return object;
    }
};

}  // namespace game
