/*
 * Loads accounts and roles from a JSON file when the keeper is made and then compares them with
 * the file's text at every beat of a timer. Only a difference is written. The text last read or
 * written is the measure, so nobody has to report a change to the keeper.
 */
#include "practice/server/Keeping.h"

#include <filesystem>

#include "game/json/JSONrev.h"
#include "stage/files/Files.h"

namespace practice {

namespace {

Value written(const Role& role) {
    return makeRecord({{"id", role.id},
                       {"name", role.name},
                       {"account", role.account},
                       {"area", role.area},
                       {"password", role.password},
                       {"faction", role.faction},
                       {"sex", role.sex},
                       {"level", role.level},
                       {"vip", role.vip},
                       {"nation", role.nation},
                       {"lastLogin", double(role.lastLogin)},
                       {"state", role.state}});
}

Role roleOf(const Value& written) {
    // Without an id or a state nothing can be made of a role, and the exception gives up the whole
    // file. Other fields that are absent fall back to defaults.
    if (written["id"].str().empty() || !written["state"].record()) throw Error("this is no role");
    return {.id = written["id"].str(),
            .name = written["name"].str(),
            .faction = written["faction"].integer(),
            .sex = written["sex"].integer(),
            .level = written["level"].integer(),
            .vip = written["vip"].integer(),
            .nation = written["nation"].str(),
            .account = written["account"].str(),
            .area = written["area"].str(homeArea),
            .password = written["password"].str(),
            .lastLogin = int64_t(written["lastLogin"].num()),
            .state = written["state"].record()};
}

}  // namespace

void Keeper::onMade() {
    constexpr double often = 3000;
    // Passwords lie there: nobody else looks into the folder.
    const std::filesystem::path folder = std::filesystem::path(file_).parent_path();
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    if (files::exists(file_)) try {
            // A file that fails is moved away before the timer starts, since the next save would
            // otherwise write over it.
            read();
        } catch (const std::exception&) {
            files::move(file_, file_ + ".damaged");
        }
    timer_ = make<SystemTimer>(often, Delegate<void()>{this, &Keeper::save});
    timer_->start();
}

void Keeper::read() {
    const Bytes bytes = files::read(file_);
    const std::string text(textOf(bytes));
    const Value all = game::JSONrev::decode(text);
    if (!all["accounts"].record() || !all["roles"].list()) throw Error("roles are missing");
    // Roles are built aside and the world is touched only after all of them have been understood,
    // so one bad role leaves accounts and roles as they were.
    std::deque<Role> roles;
    for (const Value& role : *all["roles"].list()) roles.push_back(roleOf(role));
    for (const Record::Entry& account : *all["accounts"].record())
        world_.accounts[std::string(account.key.view())] = account.value.str();
    // This replaces the roles, whereas accounts are added to those present. Pointers to earlier
    // roles don't survive it.
    world_.roles = std::move(roles);
    written_ = text;
}

// The file is replaced in one step, so that it is always whole.
void Keeper::save() {
    auto accounts = make<Record>();
    for (const auto& [name, password] : world_.accounts) accounts->set(name, password);
    auto roles = make<List>();
    for (const Role& role : world_.roles) roles->add(written(role));
    std::string now = game::JSONrev::encode(makeRecord({{"accounts", accounts}, {"roles", roles}}));
    if (now == written_) return;
    files::writeStore(file_, bytesOf(now));
    // Remembered only after the writing: if that throws, the next save still sees a difference and
    // tries again.
    written_ = std::move(now);
}

Ref<Keeper> keepRoles(World& world, const std::string& file) { return make<Keeper>(world, file); }

}  // namespace practice
