#include "game/update/UpdatePlan.h"

#include "game/Logger.h"
#include "game/utils/UtilsStr.h"
#include "stage/base/Utf.h"

namespace game {

namespace {

void list(UpdatePlan& plan, const char* type, const Value& pack, int version) {
    Record* record = pack.record();
    if (!record) return;
    const std::string name = packNameOf(record->str("url"));
    // Of two with one name the second waits for the next start.
    for (const auto& other : plan.packs)
        if (packNameOf(other->str("url")) == name) return;
    if (name.empty())
        return Logger::print("not fetched, for its name: " + record->str("url"), Logger::TYPE_GENERAL,
                             Logger::SEVERITY_ERROR);
    record->set("type", type);
    record->set("ver", version);
    plan.packs.push_back(record);
}

const Value& packOf(const Value& packs, int level) {
    if (packs.list())
        for (const Value& pack : *packs.list())
            if (pack["lvl"].integer() == level) return pack;
    return Value::nothing;
}

void planLevel(UpdatePlan& plan, const Value& offer, int level, const char* kind, int installed) {
    const int version = offer["ver"].integer();
    if (version == 0 || installed >= version) return;
    const Value& addition = packOf(offer["add"], level);
    if (installed == 0 || !addition.record()) return list(plan, "res", packOf(offer["full"], level), version);
    if (addition["url"].truthy())
        list(plan, "res", addition, version);
    else
        plan.raised.emplace_back(kind, version);
}

}  // namespace

UpdatePlan UpdatePlan::of(const Value& answer, const Record& installed, bool programs) {
    UpdatePlan plan;
    auto newer = [&](const char* type, const char* kind) {
        const int version = answer[type]["ver"].integer();
        return version != 0 && version > installed.integer(kind);
    };
    auto listIfNewer = [&](const char* type, const char* kind) {
        if (newer(type, kind)) list(plan, type, answer[type], answer[type]["ver"].integer());
    };
    if (programs) listIfNewer("game", GAME_VER);
    if (programs) listIfNewer("app", APP_VER);
    listIfNewer("def", DEF_VER);
    if (newer("lib", LIB_VER)) {
        const Value& offer = answer["lib"];
        const bool addition = installed.integer(LIB_VER) != 0 && offer["add"]["url"].truthy();
        list(plan, "lib", offer[addition ? "add" : "full"], offer["ver"].integer());
    }
    planLevel(plan, answer["res"], 0, PLVL0, installed.integer(PLVL0));
    planLevel(plan, answer["res"], 35, PLVL35, installed.integer(PLVL35));
    return plan;
}

std::string versionKindOf(const Record& pack) {
    const std::string type = pack.str("type");
    if (type == "game") return GAME_VER;
    if (type == "def") return DEF_VER;
    if (type == "lib") return LIB_VER;
    if (type == "res") return pack.integer("lvl") == 35 ? PLVL35 : PLVL0;
    return {};
}

std::string packNameOf(const std::string& url) {
    const std::string name = UtilsStr::getFileFullName(url.substr(0, url.find_first_of("?#")));
    // With a dot begins what is only there for a moment, and is cleared away: drafts and what is being installed.
    if (name.empty() || name.starts_with('.') || name.find('\0') != name.npos) return {};
    // What else lies in the data folder: folders, records, logs and switches. Some systems have "RES" for "res".
    const std::string lower = utf::lower(name);
    for (const char* taken :
         {"res", "resver.db", "reslist.db", "packs.db", "unpacking.db", "openlog.txt", "config.txt"})
        if (lower == taken) return {};
    if (lower.ends_with(".tmp") || (lower.ends_with(".txt") && lower.find("log") != lower.npos)) return {};
    return name;
}

}  // namespace game
