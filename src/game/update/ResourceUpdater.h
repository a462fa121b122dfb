#pragma once
#include <string>
#include <vector>

#include "game/loader/Downloader.h"
#include "game/update/PackInstaller.h"
#include "game/update/PackNotes.h"
#include "game/update/VersionCheck.h"
#include "stage/base/Value.h"
#include "stage/files/Files.h"
#include "stage/files/FolderLock.h"

namespace game {

using namespace stage;

// Keeps the data folder new: it knows what is installed there, asks the update server what is newer, fetches the packs
// and installs them. This is how the game uses it; the installed app has a kind of its own.
//
//     checkVersion()   then VERSION_CHECK_COMPLETE, and downloadList() says what is to be fetched
//     download()       then PROGRESS and UPDATE_COMPLETE
//
// Either may end in an ERROR instead; runningTask() tells which.
class ResourceUpdater : public EventDispatcher {
public:
    static const Name VERSION_CHECK_COMPLETE, UPDATE_COMPLETE;
    enum Task {
        RUNING_TASK_NONE = 0,
        RUNING_TASK_CHECK_VERSION = 1,
        RUNING_TASK_DOWNLOAD = 2,
        RUNING_TASK_UNZIP = 3,
        RUNING_TASK_COPY_BOUNDED = 4  // packs that came with the app
    };
    using Packs = std::vector<Ref<Record>>;

    explicit ResourceUpdater(std::string dataFolder) : folder_(std::move(dataFolder)) {}

    // Only one app at a time may change the data folder, so whoever wants to asks first: false while another one is at
    // it. Ends with unlock() or cancel().
    bool lock();
    void unlock() { lock_ = nullptr; }

    // Makes the data folder, which may fail with an Error, and reads the versions and the list of packs.
    virtual void init();

    // The versions by kind: "app_ver", "game_ver", "lib_ver", "def_ver", "plvl0", "plvl35"; 0 is not installed.
    Record& localVersion() const { return *localVersion_; }
    // The resource packs that are served in place, by their paths.
    const std::vector<std::string>& resList() const { return resList_; }

    void checkVersion();
    const Value& serverVersion() const { return serverVersion_; }
    const Packs& downloadList() const { return downloadList_; }
    // Keeps only these. A pack that lies whole in the data folder already gets the size 0.
    void updateDownloadList(const Packs& packs);
    int64_t downloadTotalSize() const { return downloadTotalSize_; }

    // A file below "res" is damaged or missing. It goes, and with it what is known of its kind, so that the next start
    // of the app fetches that whole. False when it was never installed, or when nothing can be written; and nothing
    // changes for a name that is no resource path, or that of a folder.
    bool forget(const std::string& resource, const std::string& kind);

    // False when there is nothing to do, or no check came before.
    bool download();
    // Ends the check, the download and the installation of what was fetched, silently.
    void cancel();

    // Whether a crash has cut an installation short. resume() ends it, in UPDATE_COMPLETE or an ERROR; whatever else
    // comes after it, with an init() of its own.
    bool interrupted() const { return installer_->interrupted(); }
    void resume();

    Task runningTask() const { return runningTask_; }
    // The type of the pack that is being fetched.
    std::string downloadingType() const { return downloadList_.empty() ? "" : downloadList_.front()->str("type"); }
    int speed() const { return downloader_->speed(); }
    int64_t unzipTotalSize() const { return unzipTotalSize_; }
    const std::string& resBasePath() const { return folder_; }

    // Who asks: an id of this device and the store channel.
    std::string clientId, channel;

protected:
    void onMade() override;
    // Loader core and app are listed, too.
    virtual bool fetchesPrograms() const { return false; }
    // A damaged pack is fetched again until the player has enough of it; otherwise it is an error.
    virtual bool fetchesAgain() const { return true; }
    // The game needs the line, too.
    virtual Downloader::Options downloading() const { return {.loaders = 1, .partSize = 512'000}; }

    std::string pathOf(const Record& pack) const;
    // What was fetched of that kind, since it would only bring the same again.
    void forgetPacks(const std::string& kind) const;
    // The library's first file: without it the game has no entrance.
    bool hasLoginArt() const;
    // A record that can't be written is an old one: at worst something is fetched again.
    void writeVersions();
    Value shippedVersions() const { return PackInstaller::readFile(files::appFolder() + "/resver.db"); }
    void passOn(ProgressEvent& progress) { dispatch(progress.copy()); }

    const std::string folder_;
    // What counts as installed, and what the file says, which differ while packs of the app wait to be copied.
    Ref<Record> localVersion_ = make<Record>(), recorded_ = make<Record>();
    Task runningTask_ = RUNING_TASK_NONE;
    int64_t unzipTotalSize_ = 0;

private:
    void readPacks();
    void raise(const std::string& kind, int version);
    Ref<Record> checkKeys() const;
    void onVersionCheck();
    void onCheckFailed(ErrorEvent& error);

    bool isFetched(const Record& pack) const { return pack.str("type") != "app" && packNotes_.has(pack); }
    void fetchNext();
    void onFetched();
    void onNoRoom();
    void onDownloadProgress(ProgressEvent& progress);
    void install();
    void onInstalled();
    void onInstallFailed(ErrorEvent& error);

    std::vector<std::string> resList_;
    Value serverVersion_;
    Packs downloadList_, fetched_;
    int64_t downloadTotalSize_ = 0, fetchedSize_ = 0;
    std::string failure_;
    const PackNotes packNotes_{folder_};
    std::unique_ptr<files::FolderLock> lock_;
    const Ref<VersionCheck> check_ = make<VersionCheck>();
    const Ref<Downloader> downloader_ = make<Downloader>();
    const Ref<PackInstaller> installer_ = make<PackInstaller>(folder_);
};

}  // namespace game
