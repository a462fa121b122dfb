#pragma once
#include "game/update/ResourceUpdater.h"

namespace vl_loader {

using namespace stage;

// The updater of the installed app. Besides what the game's does, it installs the packs that came with the app, offers
// new versions of the app and of the loader core, and trusts no program code that its maker has not signed.
class ResourceUpdater : public game::ResourceUpdater {
public:
    struct Versions {
        int app, core;
    };

    static const Name COPY_BOUNDED_COMPLETE;

    // The device's own id, where it has one, is the client's.
    ResourceUpdater(std::string dataFolder, Versions running, std::string deviceId)
        : game::ResourceUpdater(std::move(dataFolder)), running_(running), deviceId_(std::move(deviceId)) {}

    // Reads nothing yet when an installation was interrupted.
    void init() override;

    // The account that logged in last, with the client's id.
    Record& accountInfo() const { return *accountInfo_; }

    // Whether packs of the app wait to be unpacked; copyBoundedRes() does so, up to COPY_BOUNDED_COMPLETE or an ERROR.
    bool needCopyBoundedRes() const { return !boundedPacks_.empty(); }
    void copyBoundedRes();

    // "lib", "res", "def" or "*" counts as not installed from now on.
    void resetVersion(const std::string& kind);
    // The game's code does not run: its pack is fetched anew, even if it lies there.
    void distrustLibrary();

private:
    void onMade() override;
    bool fetchesPrograms() const override { return true; }
    bool fetchesAgain() const override { return false; }
    game::Downloader::Options downloading() const override { return {}; }

    void readVersions();
    void testFiles();
    void readAccount();
    void countShipped();
    void onCopied();

    const Versions running_;
    const std::string deviceId_;
    const Ref<game::PackInstaller> copier_ = make<game::PackInstaller>(folder_);
    Ref<Record> accountInfo_ = make<Record>();
    std::vector<std::string> boundedPacks_;  // by their paths
};

}  // namespace vl_loader
