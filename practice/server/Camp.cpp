/*
 * Builds the two camps of a world out of the people nobody plays, and answers who holds which
 * office in them. A static table keeps the camps by the address of their world, so a world has to
 * be founded before Camp::of is asked. The offices are what counts: duties are worked out from
 * them, and showDuties carries the differences over to the roles.
 */
#include "practice/server/Camp.h"

#include <algorithm>

#include "core/CsKeys.h"

namespace practice {

namespace {
constexpr int kingsDuty = 1, queensDuty = 2, ministersDuty = 3, generalsDuty = 4, lowestDuty = 6;

// Of each world.
std::map<const World*, std::vector<Camp>>& camps() {
    static std::map<const World*, std::vector<Camp>> all;
    return all;
}
}  // namespace

void Camp::found(World& world) {
    // The order matters: of() takes index 0 for nation "1" and index 1 for everybody else, a role
    // without a nation included, just as has() divides them.
    camps().insert_or_assign(&world, std::vector{Camp(world, "1", "魔界"), Camp(world, "2", "仙界")});
}

Camp& Camp::of(const World& world, const Role& role) { return camps().at(&world)[role.nation == "1" ? 0 : 1]; }

Camp::Camp(World& world, std::string id, std::string name) : id(std::move(id)), name(std::move(name)), world_(world) {
    const std::vector<Role*> all = people();
    // The eight strongest as the last war for the crown has left them, and one minister of longer standing.
    king.id = all.at(0)->id;
    ministers = {{all.at(1)->id}, {all.at(8)->id}};
    for (size_t i = 2; i < 8; ++i) generals.push_back({all.at(i)->id});
    size_t next = 9;
    constexpr size_t armies[] = {4, 3, 2, 2, 2, 1, 1, 0, 0};
    // The sizes follow the order of officers(): the king gets four soldiers, the ministers three
    // and two, the generals 2, 2, 1, 1, 0 and 0. That uses up places 9 to 23 of the list, so next
    // ends at 24.
    for (size_t i = 0; i < std::size(armies); ++i)
        while (officers()[i]->soldiers.size() < armies[i]) officers()[i]->soldiers.push_back(all.at(next++)->id);
    // The strongest woman without a place so far; the list must hold one beyond the first 24.
    const auto lady = std::find_if(all.begin() + next, all.end(), [](const Role* one) { return one->sex == 2; });
    queen = (*lady)->id;
    for (size_t from : {2, 5, 6}) captives.push_back(all.at(all.size() - from)->id);
    for (int event = 0; event < 45; ++event) {
        const std::string& who = all.at(event * 7 % all.size())->name;
        if (event % 3 == 0) log(who + "捐赠了" + std::to_string(100 * (event + 1)) + "银两");
        if (event % 3 == 1) log(who + "从边关凯旋");
        if (event % 3 == 2) log("第" + std::to_string(event / 3 + 1) + "批粮草已运到边关");
    }
    // Comes last because log() puts a line in front, so this one stands at the top.
    log(world.find(king.id)->name + "登上帝位");
    showDuties();
}

std::vector<Role*> Camp::people() {
    std::vector<Role*> all;
    for (Role& one : world_.people)
        if (has(one) && !one.name.starts_with("[GM]")) all.push_back(&one);
    std::ranges::sort(all, std::greater(), &Role::level);
    return all;
}

std::vector<Officer*> Camp::officers() {
    std::vector<Officer*> all{&king};
    for (auto* some : {&ministers, &generals})
        for (Officer& one : *some) all.push_back(&one);
    return all;
}

Officer* Camp::officer(const std::string& role) {
    for (Officer* one : officers())
        if (one->id == role) return one;
    return nullptr;
}

void Camp::dismiss(const std::string& role) {
    if (queen == role) queen.clear();
    if (king.id == role) king.id.clear();
    for (Officer* one : officers()) std::erase(one->soldiers, role);
    // A minister or general goes together with his army, while the king's soldiers stay with the
    // king's office.
    for (auto* some : {&ministers, &generals}) std::erase_if(*some, [&](const Officer& one) { return one.id == role; });
}

int Camp::dutyOf(const std::string& role) const {
    if (role == king.id) return kingsDuty;
    if (role == queen) return queensDuty;
    if (std::ranges::count(ministers, role, &Officer::id)) return ministersDuty;
    const auto general = std::ranges::find(generals, role, &Officer::id);
    // The first general gets 4, the second 5, and from the third on it is 6.
    return general == generals.end() ? 0 : std::min<int>(generalsDuty + int(general - generals.begin()), lowestDuty);
}

void Camp::showDuties() {
    // A role of the other camp is compared with its own duty and so stays as it is.
    for (std::deque<Role>* all : {&world_.roles, &world_.people})
        for (Role& role : *all)
            if (const int duty = has(role) ? dutyOf(role.id) : role.duty; duty != role.duty) world_.setDuty(role, duty);
}

void Camp::tell(Alert kind, const std::string& text) {
    const Packet alert = alertMessage(kind, text);
    for (const Role& role : world_.roles)
        if (has(role)) world_.send(role.id, core::CsKeys::ACMD_ALERT, alert);
}

}  // namespace practice
