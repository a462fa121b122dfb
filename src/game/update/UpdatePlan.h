#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"

namespace game {

using namespace stage;

// The kinds of the version record, "resver.db".
constexpr const char* APP_VER = "app_ver";
constexpr const char* GAME_VER = "game_ver";
constexpr const char* LIB_VER = "lib_ver";
constexpr const char* DEF_VER = "def_ver";
constexpr const char* PLVL0 = "plvl0";
constexpr const char* PLVL35 = "plvl35";

// What has to be fetched for what the update server offers.
struct UpdatePlan {
    // The answer's own packs in their order, each with its `ver` and its `type`: "game", "app", "def",
    // "lib" or "res".
    std::vector<Ref<Record>> packs;
    // Levels of the resources that are up to date without a download, by the kind of the record.
    std::vector<std::pair<std::string, int>> raised;

    // Programs are the loader core and the app itself.
    static UpdatePlan of(const Value& answer, const Record& installed, bool programs);
};

// The kind of the version record that a listed pack raises; none for an app.
std::string versionKindOf(const Record& pack);

// The name under which a pack lies in the data folder. Empty when its address gives none that may stand there.
std::string packNameOf(const std::string& url);

}  // namespace game
