#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"

namespace game {

using namespace stage;

// Knows what is installed in the data folder.
class ResourceUpdater : public Object {
public:
    explicit ResourceUpdater(std::string dataFolder) : folder_(std::move(dataFolder)) {}

    // Makes the data folder, which may fail with an Error, and reads the versions and the list of packs.
    void init();

    // The versions by kind: "app_ver", "game_ver", "lib_ver", "def_ver", "plvl0", "plvl35"; 0 is not installed.
    Record& localVersion() const { return *localVersion_; }
    // The resource packs that are served in place, by their paths.
    const std::vector<std::string>& resList() const { return resList_; }

private:
    // A JSON file; nothing when it is missing or broken.
    static Value read(const std::string& path);
    void readVersions();
    void readPacks();

    const std::string folder_;
    const Ref<Record> localVersion_ = make<Record>();
    std::vector<std::string> resList_;
};

}  // namespace game
