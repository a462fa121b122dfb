#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "stage/base/Value.h"

namespace game {

// A flag that is on while at least one owner holds it. Owners are objects or texts; objects are only
// told apart, not kept alive.
class Flags {
public:
    void set(const stage::Object* owner) { hold(idOf(owner)); }
    void set(std::string_view owner) { hold(owner); }
    void unset(const stage::Object* owner) { std::erase(owners_, idOf(owner)); }
    void unset(std::string_view owner) { std::erase(owners_, stage::Value(owner)); }
    bool isTrue() const { return !owners_.empty(); }
    void clear() { owners_.clear(); }

private:
    static stage::Value idOf(const stage::Object* owner) { return owner->serial(); }
    void hold(const stage::Value& owner) {
        if (std::find(owners_.begin(), owners_.end(), owner) == owners_.end()) owners_.push_back(owner);
    }
    std::vector<stage::Value> owners_;
};

}  // namespace game
