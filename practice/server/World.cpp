#include "practice/server/World.h"

namespace practice {

void World::onMade() {
    entry = make<GameServer>();
    for (int i = 0; i < 2; ++i) lines.push_back(make<GameServer>());
    answerLogin();
}

Role* World::find(const std::string& id) {
    for (Role& role : roles)
        if (role.id == id) return &role;
    return nullptr;
}

Value World::firstThings(const Role& role) const {
    auto user = make<Record>(std::initializer_list<std::pair<std::string_view, Value>>{
        {"id", role.id}, {"ind", 1}, {"x", 40}, {"y", 40}, {"na", role.name}, {"fc", role.faction}, {"se", role.sex},
        {"lv", role.level}, {"sf", 1}});
    return make<Record>(std::initializer_list<std::pair<std::string_view, Value>>{
        {"eid", "s1"}, {"first", 1}, {"us", make<List>(std::initializer_list<Value>{user})}});
}

}  // namespace practice
