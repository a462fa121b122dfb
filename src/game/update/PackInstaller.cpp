#include "game/update/PackInstaller.h"

#include <algorithm>
#include <filesystem>

#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "game/loader/Downloader.h"
#include "game/update/Signature.h"
#include "game/update/UpdatePlan.h"
#include "stage/base/Numbers.h"
#include "stage/files/Files.h"

namespace game {

namespace {
constexpr int64_t keptSize = 5 * 1024 * 1024;
constexpr const char* unpackedMark = ".unpacked-";
constexpr const char* programs[] = {"lib/Cloudmere", "lib/VelmorLoader"};  // each with its signature beside it

// Each file replaces the one in its place in one step; a folder that is new comes as a whole.
void moveAll(const std::string& from, const std::string& to) {
    namespace fs = std::filesystem;
    if (!files::exists(from)) return;  // packs may be empty
    if (!files::exists(to)) return files::move(from, to);
    for (const auto& entry : fs::directory_iterator(from)) {
        const std::string source = entry.path().string(), target = to + "/" + entry.path().filename().string();
        // A file may have become a folder, or the other way round.
        if (files::exists(target) && files::isFolder(target) != entry.is_directory()) files::remove(target);
        if (entry.is_directory())
            moveAll(source, target);
        else
            files::move(source, target);
    }
    fs::remove_all(from);
}

void removeQuietly(const std::string& path) {
    try {
        files::remove(path);
    } catch (const Error& error) {
        Logger::print(error.what());
    }
}

std::vector<std::string> namesIn(const Value& note) {
    std::vector<std::string> names;
    if (const List* packs = note["packs"].list())
        for (const Value& pack : *packs)
            if (std::string name = packNameOf(pack.str()); !name.empty()) names.push_back(name);
    return names;
}
}  // namespace

Value PackInstaller::readFile(const std::string& path) {
    try {
        return JSONrev::decode(textOf(files::read(path)));
    } catch (const std::exception&) {
        return {};
    }
}

Ref<Record> PackInstaller::readVersions(const std::string& dataFolder) {
    const Value stored = readFile(dataFolder + "/resver.db");
    auto versions = make<Record>();
    for (const char* kind : {APP_VER, GAME_VER, LIB_VER, DEF_VER, PLVL0, PLVL35})
        versions->set(kind, stored[kind].integer());
    return versions;
}

void PackInstaller::writeVersions(const std::string& dataFolder, const Record& versions) {
    const std::string text = JSONrev::encode(versions.copy());
    files::write(dataFolder + "/resver.db", bytesOf(text));
}

void PackInstaller::install(std::vector<std::string> names, const Ref<Record>& versions) {
    names_ = std::move(names);
    resuming_ = false;
    if (interrupted()) takeOver(*versions);
    start(pathsOf(names_), versions);
}

// What a failed installation has left half done comes first.
void PackInstaller::takeOver(Record& versions) {
    const Value note = readFile(notePath());
    const Ref<Record> recorded = readVersions(folder_);
    bool lost = false;
    std::vector<std::string> all;
    for (const std::string& name : namesIn(note)) {
        if (std::count(names_.begin(), names_.end(), name)) continue;
        if (files::exists(folder_ + "/" + name))
            all.push_back(name);
        else
            lost = true;
    }
    all.insert(all.end(), names_.begin(), names_.end());
    names_ = std::move(all);
    for (const char* kind : {LIB_VER, DEF_VER, PLVL0, PLVL35}) {
        const int before = recorded->integer(kind), noted = note["versions"][kind].integer();
        if (noted != before && versions.integer(kind) == before) versions.set(kind, lost ? 0 : noted);
    }
}

std::vector<std::string> PackInstaller::pathsOf(const std::vector<std::string>& names) const {
    std::vector<std::string> paths;
    for (const std::string& name : names) paths.push_back(folder_ + "/" + name);
    return paths;
}

void PackInstaller::copy(const std::vector<std::string>& paths, const Ref<Record>& versions) {
    names_.clear();
    resuming_ = false;
    start(paths, versions);
}

bool PackInstaller::interrupted() const { return files::exists(notePath()); }

void PackInstaller::resume() {
    const Value note = readFile(notePath());
    names_ = namesIn(note);
    versions_ = note["versions"].record() ? Ref<Record>(note["versions"].record()) : readVersions(folder_);
    resuming_ = true;
    const Ref<Record> recorded = readVersions(folder_);
    bool done = true;
    for (const auto& [kind, version] : *versions_) done = done && recorded->get(kind.view()) == version;
    // Only the tidying was left.
    if (done) return Loop::inst().later([self = Ref<PackInstaller>(this)] { self->finish(); });
    start(pathsOf(names_), versions_);
}

void PackInstaller::start(const std::vector<std::string>& paths, const Ref<Record>& versions) {
    cancel();
    versions_ = versions;
    badPack_.clear();
    complete_ = false;
    packs_.clear();
    for (const std::string& path : paths) packs_.push_back(make<ZipFile>(path));
    unpack();
}

void PackInstaller::unpack() {
    clearUnpacked();
    // A worker may still be at the files of a run that was ended.
    static int runs = 0;
    unpacked_ = folder_ + "/" + unpackedMark + std::to_string(++runs);
    unzip_->start(packs_, unpacked_ + "/", {this, &PackInstaller::onUnpacked}, {this, &PackInstaller::onProgress},
                  {this, &PackInstaller::onUnpackFailed});
}

void PackInstaller::cancel() {
    test_->cancel();
    unzip_->cancel();
    working_ = nullptr;
}

void PackInstaller::clearUnpacked() {
    for (const std::string& name : files::list(folder_))
        if (name.starts_with(unpackedMark)) removeQuietly(folder_ + "/" + name);
}

void PackInstaller::onProgress(int64_t done, int64_t total) {
    dispatch(make<ProgressEvent>(static_cast<double>(done), static_cast<double>(total)));
}

// ---- what can't be unpacked

// Nothing was replaced. If it was for a damaged pack, that one has to go.
void PackInstaller::onUnpackFailed(const UnzipEngine::Failure& failure) {
    if (unzip_->byDevice()) {
        // It does not say why, but we can.
        Logger::print("the device can't unpack: " + failure.text);
        unzip_ = make<UnzipHelper>(false);
        return unpack();
    }
    failure_ = failure;
    test();
}

void PackInstaller::test() {
    test_->listen(Event::COMPLETE, {this, &PackInstaller::onPacksGood});
    test_->listen(Event::ERROR, {this, &PackInstaller::onDamage});
    test_->start(packs_);
}

void PackInstaller::onPacksGood() {
    if (complete_) return checkPrograms();
    clearUnpacked();
    if (files::isStorageFault(failure_.code)) {
        if (!names_.empty()) removeSwollenPacks();
        return fail(failure_.text, STORAGE_ERROR);
    }
    // It was made wrongly. Its maker may mend it where it is, so it must not stay in the way.
    if (!names_.empty()) removeQuietly(failure_.pack);
    giveUp(failure_.text);
}

// An honest pack waits for room. One of a few bytes that fills any disk would wait for ever, and nobody could play.
void PackInstaller::removeSwollenPacks() {
    constexpr int64_t large = 50'000'000, growth = 20;
    for (const auto& pack : packs_)
        if (const int64_t room = test_->room(*pack); room > large && room > growth * files::size(pack->file()))
            removeQuietly(pack->file());
}

void PackInstaller::onDamage(ErrorEvent& error) {
    clearUnpacked();
    badPack_ = test_->badPack();
    if (!names_.empty()) removeQuietly(badPack_);
    giveUp(error.text);
}

void PackInstaller::giveUp(const std::string& text) {
    if (!resuming_) return fail(text);

    // The files in place can't be made whole any more from what is here.
    Logger::print("an installation can't be finished: " + text, Logger::TYPE_GENERAL, Logger::SEVERITY_ERROR);
    Ref<Record> recorded = readVersions(folder_);
    for (const char* kind : {LIB_VER, DEF_VER, PLVL0, PLVL35})
        if (!(versions_->get(kind) == recorded->get(kind))) recorded->set(kind, 0);
    versions_ = recorded;
    names_.clear();
    record();
}

void PackInstaller::fail(const std::string& text, int code) { dispatch(make<ErrorEvent>(text, code)); }

// ---- into place

// The device's own unzip extension may not look at checksums.
void PackInstaller::onUnpacked() {
    complete_ = true;
    if (unzip_->byDevice())
        test();
    else
        checkPrograms();
}

// A game that would not run must not replace one that does.
void PackInstaller::checkPrograms() {
    struct Refusal {
        std::string program, reason;
    };
    auto refusal = std::make_shared<Refusal>();
    working_ = Loop::inst().work(
        [from = unpacked_, refusal] {
            for (const std::string program : programs) {
                const std::string code = from + "/" + program;
                if (!files::exists(code) && !files::exists(code + ".sig")) continue;
                try {
                    readCode(code);
                } catch (const std::exception& error) {
                    *refusal = {program, error.what()};
                }
            }
        },
        [this, refusal] {
            if (refusal->reason.empty()) return place();
            clearUnpacked();
            if (!names_.empty()) removePacksWith(refusal->program);
            giveUp(refusal->reason);
        });
}

void PackInstaller::removePacksWith(const std::string& program) {
    for (const auto& pack : packs_)
        for (const ZipEntry& entry : pack->entries())
            if (entry.name.find(program) != entry.name.npos) removeQuietly(pack->file());
}

void PackInstaller::place() {
    try {
        if (!names_.empty()) writeNote();
    } catch (const std::exception& error) {
        return fail(error.what(), STORAGE_ERROR);
    }
    auto failure = std::make_shared<std::string>();
    working_ = Loop::inst().work(
        [from = unpacked_, folder = folder_, failure] {
            try {
                moveAll(from, folder + "/res");
                // Else a phone that loses its power could keep the record and not the files.
                files::sync(folder);
            } catch (const std::exception& error) {
                *failure = error.what();
            }
        },
        [this, failure] {
            if (failure->empty())
                record();
            else
                fail(*failure, STORAGE_ERROR);
        });
}

void PackInstaller::writeNote() {
    auto packs = make<List>();
    for (const std::string& name : names_) packs->add(name);
    const std::string note = JSONrev::encode(makeRecord({{"packs", packs}, {"versions", versions_}}));
    files::write(notePath(), bytesOf(note));
}

void PackInstaller::record() {
    try {
        writeVersions(folder_, *versions_);
    } catch (const std::exception& error) {
        return fail(error.what(), STORAGE_ERROR);
    }
    finish();
}

// The packs go before the note, so that none is forgotten here; whoever finds the note sees by the record that all is
// unpacked.
void PackInstaller::finish() {
    for (const std::string& name : names_)
        if (files::size(folder_ + "/" + name) < keptSize) removeQuietly(folder_ + "/" + name);
    if (!names_.empty() || resuming_) removeQuietly(notePath());
    packs_.clear();
    clearUnpacked();
    dispatch(Event::COMPLETE);
}

}  // namespace game
