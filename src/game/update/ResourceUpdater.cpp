/*
 * Brings the game's resources up to date in stages: init() finds out what is installed,
 * checkVersion() asks the server, download() fetches the packs one by one, and install() hands
 * them to the installer. Events of these helpers carry it on, and runningTask_ says which stage is
 * on, so that download() starts only after a check. recorded_ holds the versions for the record
 * file, localVersion_ those reported to the server. init() must come first, as it makes both, and
 * cancel() stops what is under way and gives up the folder's lock.
 */
#include "game/update/ResourceUpdater.h"

#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/Paths.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Stage.h"
#include "stage/files/NewFile.h"

namespace game {

const Name ResourceUpdater::VERSION_CHECK_COMPLETE = "_versionCheckComplete",
           ResourceUpdater::UPDATE_COMPLETE = "_updateComplete";

void ResourceUpdater::onMade() {
    check_->listen(Event::COMPLETE, {this, &ResourceUpdater::onVersionCheck});
    check_->listen(Event::ERROR, {this, &ResourceUpdater::onCheckFailed});
    downloader_->listen(Event::COMPLETE, {this, &ResourceUpdater::onFetched});
    downloader_->listen(ProgressEvent::PROGRESS, {this, &ResourceUpdater::onDownloadProgress});
    downloader_->listen(Event::ERROR, {this, "failed", [this](Event& error) { dispatch(error.copy()); }});
    installer_->listen(Event::COMPLETE, {this, &ResourceUpdater::onInstalled});
    installer_->listen(ProgressEvent::PROGRESS, {this, &ResourceUpdater::passOn});
    installer_->listen(Event::ERROR, {this, &ResourceUpdater::onInstallFailed});
}

// A lock already held counts as success, so a caller that must tell its own lock from an earlier
// one looks at lock_ first, as forget() does.
bool ResourceUpdater::lock() {
    if (lock_) return true;
    files::makeFolder(folder_);
    lock_ = files::FolderLock::take(folder_);
    return lock_ != nullptr;
}

// ---- what is installed

void ResourceUpdater::init() {
    files::makeFolder(folder_ + "/res");
    // For the four kinds below the higher number of record and app counts: 3 recorded and 5
    // shipped give 5. The file is not written here.
    recorded_ = PackInstaller::readVersions(folder_);
    const Value shipped = shippedVersions();
    for (const char* kind : {LIB_VER, DEF_VER, PLVL0, PLVL35})
        recorded_->set(kind, std::max(recorded_->integer(kind), shipped[kind].integer()));

    // What the record names may have been deleted since.
    if (!files::exists(folder_ + "/res/lib/Cloudmere")) recorded_->set(GAME_VER, 0);
    // The next check reports this 0 to the server, so a deleted library counts as not installed.
    if (!hasLoginArt()) recorded_->set(LIB_VER, 0);
    if (!files::exists(folder_ + "/res/data/defs.o")) recorded_->set(DEF_VER, 0);
    // A copy, because the two records change separately from here on.
    localVersion_ = recorded_->copy();
    readPacks();
}

// An app that carries it unpacked may have fetched a library since that changed other files only.
bool ResourceUpdater::hasLoginArt() const {
    constexpr const char* file = "/res/lib/login.art";
    return files::exists(folder_ + file) || files::exists(files::appFolder() + file);
}

void ResourceUpdater::writeVersions() {
    try {
        // If this fails, the update still counts as done; the next init() then starts from the
        // older record.
        PackInstaller::writeVersions(folder_, *recorded_);
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
}

// Drops a resource together with the packs of its kind and sets that kind to 0 in recorded_ and on
// disk. localVersion_ keeps its number until the next init(). The result is true only once the
// record has been written.
bool ResourceUpdater::forget(const std::string& resource, const std::string& kind) {
    // A server may have chosen the name, and that may be why it did not load.
    const std::string file = folder_ + "/res/" + resource;
    if (!isResourcePath(resource) || files::isFolder(file) || localVersion_->integer(kind) == 0) return false;
    bool forgotten = false;
    try {
        // Who updates at this moment brings it anyway.
        if (lock_ || !lock()) return false;
        // What goes first makes room for the record on a full disk.
        forgetPacks(kind);
        files::remove(file);
        recorded_->set(kind, 0);
        // Read again instead of writing recorded_, so that only this kind changes in the file and
        // what another process has recorded since init() stays.
        const Ref<Record> versions = PackInstaller::readVersions(folder_);
        versions->set(kind, 0);
        PackInstaller::writeVersions(folder_, *versions);
        forgotten = true;
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
    unlock();
    return forgotten;
}

// Has its own try, so that packs that can't be deleted do not keep forget() from removing the
// resource and writing the record.
void ResourceUpdater::forgetPacks(const std::string& kind) const {
    try {
        packNotes_.forget(kind);
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
}

void ResourceUpdater::readPacks() {
    resList_.clear();
    const Value list = PackInstaller::readFile(folder_ + "/reslist.db");
    if (!list["res_files"].list()) return;
    for (const Value& file : *list["res_files"].list()) {
        // Only the file name of an entry is used, so the paths lie directly in the data folder.
        const std::string name = UtilsStr::getFileFullName(file.str());
        std::string path = folder_ + "/" + name;
        if (!isResourcePath(name) || std::count(resList_.begin(), resList_.end(), path)) continue;
        if (!files::isFolder(path) && files::size(path) > 0) resList_.push_back(std::move(path));
    }
}

// A level whose pack still waits to be copied is only recorded with it.
void ResourceUpdater::raise(const std::string& kind, int version) {
    // With both at 3, raising to 5 sets both to 5; with 3 recorded and 4 local, the record stays
    // at 3 and only the local one becomes 5.
    if (recorded_->get(kind) == localVersion_->get(kind)) recorded_->set(kind, version);
    localVersion_->set(kind, version);
}

std::string ResourceUpdater::pathOf(const Record& pack) const { return folder_ + "/" + packNameOf(pack.str("url")); }

// ---- what is new

Ref<Record> ResourceUpdater::checkKeys() const {
    auto keys = makeRecord({{"c", clientId}, {"q", channel}});
    const std::pair<const char*, const char*> versions[] = {{"a", APP_VER}, {"g", GAME_VER}, {"d", DEF_VER},
                                                            {"l", LIB_VER}, {"r0", PLVL0},   {"r35", PLVL35}};
    for (const auto& [key, kind] : versions) keys->set(key, localVersion_->integer(kind));
    keys->set("w", Stage::inst().stageWidth());
    keys->set("h", Stage::inst().stageHeight());
    const Value shipped = shippedVersions();
    // 2 when the app ships with a PLVL35 version, 1 when it ships without one; the key is left out
    // when there is no record of shipped versions.
    if (shipped.record()) keys->set("p", shipped[PLVL35].integer() != 0 ? 2 : 1);

    // A mark of the store's, between the first two "=".
    const std::string properties = files::appFolder() + "/vovodez.properties.txt";
    if (channel == "vovodez" && files::exists(properties)) try {
            // The bytes need a name of their own, since the text is only a view of them. "a=b=c"
            // gives "b"; without a second "=" the rest of the text is taken.
            const Bytes bytes = files::read(properties);
            const std::string_view text = textOf(bytes);
            const size_t start = text.find('=');
            if (start != text.npos)
                keys->set("i", UtilsStr::trim(text.substr(start + 1, text.find('=', start + 1) - start - 1)));
        } catch (const std::exception& error) {
            Logger::print(error.what());
        }
    return keys;
}

void ResourceUpdater::checkVersion() {
    downloadList_.clear();
    downloadTotalSize_ = unzipTotalSize_ = 0;
    // Set before the start, since answers are ignored under any other task.
    runningTask_ = RUNING_TASK_CHECK_VERSION;
    check_->start(*checkKeys());
}

void ResourceUpdater::onVersionCheck() {
    if (runningTask_ != RUNING_TASK_CHECK_VERSION) return;
    const Value& answer = check_->result();
    if (answer["code"].integer() != 0) {
        dispatch(make<ErrorEvent>(answer["msg"].str(), answer["code"].integer()));
        return;
    }
    serverVersion_ = answer;
    // Raised kinds count at once, without a pack. The task stays as it is, which is what
    // download() asks for afterwards.
    const UpdatePlan plan = UpdatePlan::of(answer, *localVersion_, fetchesPrograms());
    for (const auto& [kind, version] : plan.raised) raise(kind, version);
    updateDownloadList(plan.packs);
    dispatch(VERSION_CHECK_COMPLETE);
}

void ResourceUpdater::onCheckFailed(ErrorEvent& error) {
    if (runningTask_ == RUNING_TASK_CHECK_VERSION) dispatch(error.copy());
}

void ResourceUpdater::updateDownloadList(const Packs& packs) {
    downloadList_ = packs;
    downloadTotalSize_ = 0;
    for (const auto& pack : downloadList_) {
        // Changes the pack's own record, so that onFetched() adds 0 for it as well: of packs of 10
        // and 30 with the first one there, the total is 30 and progress still ends at 30.
        if (isFetched(*pack)) pack->set("size", 0);
        downloadTotalSize_ += pack->get("size").integer64();
    }
}

// ---- fetching it

bool ResourceUpdater::download() {
    if (runningTask_ != RUNING_TASK_CHECK_VERSION || downloadList_.empty()) return false;
    runningTask_ = RUNING_TASK_DOWNLOAD;
    fetched_.clear();
    fetchedSize_ = 0;
    fetchNext();
    return true;
}

void ResourceUpdater::fetchNext() {
    if (downloadList_.empty()) return install();
    const Record& pack = *downloadList_.front();
    Logger::print("download start " + pack.str("url"));
    // Goes through a timer, so that a row of fetched packs does not nest these calls and
    // download() returns before the installation begins.
    if (isFetched(pack)) return Timers::inst().add(1, 1, {this, &ResourceUpdater::onFetched});
    try {
        // Must come before the download, as it clears away another pack's file of the same name.
        packNotes_.expect(pack);
    } catch (const std::exception& error) {
        failure_ = error.what();
        return Timers::inst().add(1, 1, {this, &ResourceUpdater::onNoRoom});
    }
    downloader_->download(pack.str("url"), pathOf(pack), downloading());
}

void ResourceUpdater::onNoRoom() { dispatch(make<ErrorEvent>(failure_, STORAGE_ERROR)); }

void ResourceUpdater::onFetched() {
    // Holds its own reference, because erasing the entry below drops the one in the list.
    const Ref<Record> pack = downloadList_.front();
    Logger::print("download complete " + pathOf(*pack));
    fetchedSize_ += pack->get("size").integer64();
    fetched_.push_back(pack);
    downloadList_.erase(downloadList_.begin());
    fetchNext();
}

void ResourceUpdater::onDownloadProgress(ProgressEvent& progress) {
    // With 30 fetched before and 20 of the current pack loaded, this reports 50.
    dispatch(make<ProgressEvent>(static_cast<double>(fetchedSize_) + progress.loaded,
                                 static_cast<double>(downloadTotalSize_)));
}

// ---- installing it

void ResourceUpdater::install() {
    // Starts from recorded_ and not from localVersion_, so that a version whose pack is still
    // outstanding does not get into the record.
    Ref<Record> versions = recorded_->copy();
    // Another app may have installed more since this one started.
    const Ref<Record> now = PackInstaller::readVersions(folder_);
    for (const auto& [kind, version] : *now)
        if (version.integer() > versions->integer(kind.view())) versions->set(kind, version);
    std::vector<std::string> names;
    for (const auto& pack : fetched_) {
        const std::string kind = versionKindOf(*pack);
        if (kind.empty()) continue;  // an app is installed by the device
        versions->set(kind, pack->integer("ver"));
        names.push_back(packNameOf(pack->str("url")));
        unzipTotalSize_ += files::size(pathOf(*pack));
    }
    // Only app packs were fetched, so there is nothing to unpack and the raised versions are
    // written here.
    if (names.empty()) {
        writeVersions();
        dispatch(UPDATE_COMPLETE);
        return;
    }
    runningTask_ = RUNING_TASK_UNZIP;
    installer_->install(std::move(names), versions);
}

// Needs neither a check nor a download before it. If a pack turns out damaged now, the installer
// records 0 for the versions concerned and still ends in COMPLETE, so that they are fetched anew.
void ResourceUpdater::resume() {
    runningTask_ = RUNING_TASK_UNZIP;
    files::clearDrafts(folder_ + "/res", true);
    installer_->resume();
}

void ResourceUpdater::onInstalled() {
    // After resume() a version may be 0 here, and raise() then lowers localVersion_ to it.
    for (const auto& [kind, version] : installer_->versions())
        if (!(recorded_->get(kind.view()) == version)) raise(std::string(kind.view()), version.integer());
    dispatch(UPDATE_COMPLETE);
}

void ResourceUpdater::onInstallFailed(ErrorEvent& error) {
    // The installer names a pack only when it was damaged, and deletes it, so fetching helps; a
    // full disk would just fail again.
    if (installer_->badPack().empty() || !fetchesAgain()) {
        dispatch(error.copy());
        return;
    }
    // The whole ones are still there.
    runningTask_ = RUNING_TASK_DOWNLOAD;
    unzipTotalSize_ = 0;
    // fetched_ has to be emptied, since onFetched() adds each pack to it again on the second
    // round.
    downloadList_ = std::exchange(fetched_, {});
    fetchedSize_ = 0;
    fetchNext();
}

void ResourceUpdater::cancel() {
    runningTask_ = RUNING_TASK_NONE;
    check_->cancel();
    downloader_->cancel();
    installer_->cancel();
    // A timer left running would call onFetched() for a download that has ended and go on with the
    // next pack.
    Timers::inst().remove({this, &ResourceUpdater::onFetched});
    Timers::inst().remove({this, &ResourceUpdater::onNoRoom});
    unlock();
}

}  // namespace game
