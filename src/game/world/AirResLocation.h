#pragma once
#include <vector>

#include "game/world/ResLocation.h"
#include "game/zip/ZipFile.h"
#include "stage/base/TextHash.h"

namespace game {

// Looks for a resource in the data folder, then in the registered packs, then in the app's own folder,
// and leaves the rest to the resource server.
class AirResLocation : public ResLocation {
public:
    // The writable folder, by its path.
    const std::string& storagePath() const { return storagePath_; }
    void setStoragePath(const std::string& path) { storagePath_ = withSeparator(path); }
    // The folder that came with the app, by its address ("app:/res").
    const std::string& boundedPath() const { return boundedPath_; }
    void setBoundedPath(const std::string& address) { boundedPath_ = withSeparator(address); }

    // Serves the files of a zip archive in place, before those of earlier ones; gives their number.
    // Only files that are stored unpacked can be served.
    int addPackage(const std::string& file);

protected:
    std::string locate(const std::string& path) const override;

private:
    std::string storagePath_, boundedPath_;
    std::vector<stage::Ref<ZipFile>> packages_;
    stage::TextMap<const ZipEntry*, std::string_view> entries_;  // of the packs, by their names
};

}  // namespace game
