/*
 * Finds the address from which a resource can be read: the storage folder comes first, then the
 * packages, then the folder in boundedPath_, and last whatever ResLocation answers. addPackage()
 * fills the index that locate() searches, and a later package replaces the entries of earlier ones
 * by name. Only uncompressed entries are indexed, because locate() gives out a place and a size
 * within the package file.
 */
#include "game/world/AirResLocation.h"

#include "game/Logger.h"
#include "game/loader/FileReader.h"
#include "stage/files/Files.h"
#include "stage/files/Percent.h"

namespace game {

int AirResLocation::addPackage(const std::string& file) {
    // The pack's number is its future index in packages_, so it is taken before push_back;
    // locate() uses it to find the pack of an entry.
    auto pack = make<ZipFile>(file, static_cast<int>(packages_.size()));
    packages_.push_back(pack);
    for (const ZipEntry& entry : pack->entries()) {
        if (entry.compress == 0) {
            // Points into the pack's own entries, so the pack has to stay in packages_ as long as
            // the index is used.
            entries_[entry.name] = &entry;
        } else {
            entries_.erase(entry.name);  // an older one would be worse than the server's
            Logger::print(file + ": " + entry.name + " is compressed", Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
        }
    }
    return static_cast<int>(pack->entries().size());
}

std::string AirResLocation::locate(const std::string& path) const {
    if (!storagePath_.empty() && files::exists(storagePath_ + path)) return files::addressOf(storagePath_ + path);
    auto packed = entries_.find(path);
    if (packed != entries_.end()) {
        const ZipEntry& entry = *packed->second;
        const ZipFile& pack = *packages_[static_cast<size_t>(entry.pkg)];
        try {
            return PackAddress{files::addressOf(pack.file()), pack.dataOffset(entry), entry.size}.write(path);
        } catch (const std::exception& error) {
            // After a failure the search goes on with the remaining places.
            Logger::print(path + ": " + error.what(), Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
        }
    }
    if (!boundedPath_.empty()) {
        std::string address = boundedPath_ + percentEncode(path, "/!$&'()*+,;=@");
        if (files::exists(files::localPath(address))) return address;
    }
    return ResLocation::locate(path);
}

}  // namespace game
