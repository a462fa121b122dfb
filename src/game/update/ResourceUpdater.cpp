#include "game/update/ResourceUpdater.h"

#include <algorithm>

#include "game/json/JSONrev.h"
#include "game/utils/UtilsStr.h"
#include "stage/files/Files.h"

namespace game {

void ResourceUpdater::init() {
    files::makeFolder(folder_ + "/res");
    readVersions();
    readPacks();
}

Value ResourceUpdater::read(const std::string& path) {
    try {
        return JSONrev::decode(textOf(files::read(path)));
    } catch (const std::exception&) {
        return {};
    }
}

void ResourceUpdater::readVersions() {
    Value installed = read(folder_ + "/resver.db"), shipped = read(files::appFolder() + "/resver.db");
    for (const char* kind : {"app_ver", "game_ver", "lib_ver", "def_ver", "plvl0", "plvl35"})
        localVersion_->set(kind, installed[kind].integer());
    for (const char* kind : {"lib_ver", "def_ver", "plvl0", "plvl35"})
        localVersion_->set(kind, std::max(localVersion_->integer(kind), shipped[kind].integer()));

    // What the record names may have been deleted since.
    const std::pair<const char*, const char*> files[] = {
        {"game_ver", "lib/Cloudmere"}, {"lib_ver", "lib/login.art"}, {"def_ver", "data/defs.o"}};
    for (const auto& [kind, file] : files)
        if (!files::exists(folder_ + "/res/" + file)) localVersion_->set(kind, 0);
}

void ResourceUpdater::readPacks() {
    resList_.clear();
    const Value list = read(folder_ + "/reslist.db");
    if (!list["res_files"].list()) return;
    for (const Value& name : *list["res_files"].list()) {
        std::string path = folder_ + "/" + UtilsStr::getFileFullName(name.str());
        if (std::count(resList_.begin(), resList_.end(), path) || files::isFolder(path) || files::size(path) == 0)
            continue;
        resList_.push_back(std::move(path));
    }
}

}  // namespace game
