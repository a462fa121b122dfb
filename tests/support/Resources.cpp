/*
 * Stands in for the resources of an installed game: it points the download manager at the built
 * folder, loads the definition tables and answers for icon addresses while the object lives.
 */
#include "support/Resources.h"

#include "core/Amf3Reader.h"
#include "core/Defs.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "game/zip/Zlib.h"
#include "mv/World.h"
#include "stage/files/Files.h"
#include "support/Folders.h"

namespace test {

using namespace stage;

void readDefinitions() {
    // The limit handed to the inflating, 16777216 bytes for each table.
    constexpr size_t largest = 1 << 24;
    for (const char* file : {"defs", "config"}) {
        Bytes tables = game::inflated(files::read(built() + "/res/data/" + file + ".o"), largest);
        core::Defs::addAll(*core::Amf3Reader::read(tables).record());
    }
    // Comes after the loop because it needs the entries of both files.
    core::Defs::init();
}

Resources::Resources() {
    auto location = make<game::AirResLocation>();
    location->setBoundedPath(files::addressOf(built() + "/res"));
    game::DownloadManager::inst().setResLocation(location);
    readDefinitions();
    IconPort::set(this);
}

Resources::~Resources() { IconPort::set(nullptr); }

// The big icon differs only by "_b" before the ending.
std::string Resources::address(const std::string& id, bool big) {
    return game::DownloadManager::inst().getURL(mv::World::getIconResourcePath(id) + (big ? "_b" : "") + ".art");
}

}  // namespace test
