#include "practice/server/Start.h"

#include <cstring>

namespace practice {

std::vector<const Start*>& Start::all() {
    static std::vector<const Start*> starts;
    return starts;
}

Start::Start(const char* key, Make make, Make seasoned)
    : key_(key), make_(std::move(make)), seasoned_(std::move(seasoned)) {
    for (const Start* other : all())
        if (!std::strcmp(other->key_, key)) throw Error(std::string("two families keep something under ") + key);
    all().push_back(this);
}

Value Start::of(const Role& role) const {
    if (!role.state->has(key_)) role.state->set(key_, (role.seasoned && seasoned_ ? seasoned_ : make_)(role));
    return role.state->get(key_);
}

void Start::complete(const Role& role) {
    // What one family gives may ask for what another keeps, which can come up only then.
    for (size_t i = 0; i < all().size(); ++i) all()[i]->of(role);
}

}  // namespace practice
