#include "vl_loader/ResourceUpdater.h"

#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "game/update/Signature.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/UtilsStr.h"
#include "stage/files/NewFile.h"
#include "stage/files/SecretStore.h"

namespace vl_loader {

using game::DEF_VER;
using game::LIB_VER;
using game::Logger;
using game::PackInstaller;
using game::PLVL0;
using game::PLVL35;

const Name ResourceUpdater::COPY_BOUNDED_COMPLETE = "_copyComplete";

void ResourceUpdater::onMade() {
    game::ResourceUpdater::onMade();
    copier_->listen(Event::COMPLETE, {this, &ResourceUpdater::onCopied});
    copier_->listen(ProgressEvent::PROGRESS, {this, "progress", [this](Event& event) { dispatch(event.copy()); }});
    copier_->listen(Event::ERROR, {this, "failed", [this](Event& event) { dispatch(event.copy()); }});
}

void ResourceUpdater::init() {
    files::makeFolder(folder_ + "/res");
    files::clearDrafts(files::documentsFolder());
    files::clearDrafts(folder_);
    copier_->clearUnpacked();
    if (interrupted()) return;
    readVersions();
    testFiles();
    localVersion_ = recorded_->copy();
    readAccount();
    countShipped();
    // While packs wait, the file keeps the old versions, so that a copy that is cut short is repeated.
    writeVersions();
    if (needCopyBoundedRes()) files::clearDrafts(folder_ + "/res", true);
}

void ResourceUpdater::readVersions() {
    recorded_ = PackInstaller::readVersions(folder_);
    recorded_->set(game::APP_VER, running_.app);
    recorded_->set(game::GAME_VER, running_.core);
}

// What the record names may have been deleted since, or is no code of ours.
void ResourceUpdater::testFiles() {
    const std::string code = folder_ + "/res/lib/Cloudmere";
    try {
        game::readCode(code);
    } catch (const std::exception& error) {
        Logger::print(error.what());
        // Only once: what has come since is a new one.
        if (files::exists(code) && recorded_->integer(LIB_VER) != 0) forgetPacks(LIB_VER);
        recorded_->set(LIB_VER, 0);
    }
    if (!hasLoginArt()) recorded_->set(LIB_VER, 0);
    if (!files::exists(folder_ + "/res/data/defs.o")) recorded_->set(DEF_VER, 0);
}

void ResourceUpdater::readAccount() {
    accountInfo_ = make<Record>();
    try {
        if (auto stored = SecretStore::get("accountInfo")) {
            const Value account = game::JSONrev::decode(textOf(*stored));
            if (account.record()) accountInfo_ = account.record();
        }
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
    const std::string known = accountInfo_->str("clientID");
    clientId = !deviceId_.empty() ? deviceId_ : !known.empty() ? known : game::UtilsStr::generateUID();
    if (clientId == known) return;
    accountInfo_->set("clientID", clientId);
    try {
        SecretStore::set("accountInfo", bytesOf(game::JSONrev::encode(accountInfo_)));
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
}

// Newer versions that came with the app count as installed. What is no pack lies unpacked in the app itself.
void ResourceUpdater::countShipped() {
    struct Shipped {
        const char *kind, *file;
        int above;
    };
    constexpr int firstLevels = 33;  // older apps came without levels of their own
    const Shipped all[] = {{LIB_VER, "vl_lib_v", 0},
                           {DEF_VER, "vl_def_v", 0},
                           {PLVL0, "vl_res_p0_v", firstLevels},
                           {PLVL35, "vl_res_p35_v", firstLevels}};
    boundedPacks_.clear();
    const Value versions = shippedVersions();
    for (const auto& [kind, file, above] : all) {
        const int version = versions[kind].integer();
        if (version <= above || localVersion_->integer(kind) >= version) continue;
        localVersion_->set(kind, version);
        const std::string pack = files::appFolder() + "/" + file + std::to_string(version) + ".zip";
        if (files::exists(pack))
            boundedPacks_.push_back(pack);
        else
            recorded_->set(kind, version);
    }
}

void ResourceUpdater::copyBoundedRes() {
    runningTask_ = RUNING_TASK_COPY_BOUNDED;
    unzipTotalSize_ = 0;
    for (const std::string& pack : boundedPacks_) unzipTotalSize_ += files::size(pack);
    copier_->copy(boundedPacks_, localVersion_->copy());
}

void ResourceUpdater::onCopied() {
    boundedPacks_.clear();
    recorded_ = localVersion_->copy();
    dispatch(COPY_BOUNDED_COMPLETE);
}

void ResourceUpdater::resetVersion(const std::string& kind) {
    readVersions();
    auto forget = [&](const char* of, const char* version) {
        if (kind == of || kind == "*") recorded_->set(version, 0);
    };
    forget("lib", LIB_VER);
    forget("def", DEF_VER);
    forget("res", PLVL0);
    forget("res", PLVL35);
    localVersion_ = recorded_->copy();
    writeVersions();
}

void ResourceUpdater::distrustLibrary() {
    forgetPacks(LIB_VER);
    resetVersion("lib");
}

}  // namespace vl_loader
