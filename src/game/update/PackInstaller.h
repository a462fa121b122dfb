#pragma once
#include <string>
#include <vector>

#include "game/zip/PackTest.h"
#include "game/zip/UnzipHelper.h"
#include "stage/base/Value.h"

namespace game {

// Unpacks packs into the data folder's "res" and writes the version record after it. All files are unpacked beside it
// first, which tests them and the signatures of programs; then it notes what it is about to do and moves them into
// place, so that a start after a crash can finish it: half of a pack would be half of a game.
//
// Ends in one COMPLETE or one ERROR, and in none after cancel().
class PackInstaller : public EventDispatcher {
public:
    explicit PackInstaller(std::string dataFolder) : folder_(std::move(dataFolder)) {}

    // Packs of the data folder, by their names, and the record as it will be. Small packs are deleted in the end.
    void install(std::vector<std::string> names, const Ref<Record>& versions);
    // Packs that came with the app, by their paths. Without a note, since the record has them copied again.
    void copy(const std::vector<std::string>& paths, const Ref<Record>& versions);

    // Whether a note is left from an installation that was cut short, which resume() ends. A pack that has been lost
    // since then makes the versions concerned 0, so that they are fetched anew.
    bool interrupted() const;
    void resume();

    void cancel();
    // Deletes what a run has left that was cut short before it replaced anything.
    void clearUnpacked();

    // The record as it was written in the end.
    const Record& versions() const { return *versions_; }
    // After an ERROR: the pack in which something was damaged, which is deleted now. Nothing was replaced then. Packs
    // that are whole but made wrongly, or hold programs that are not the maker's, are deleted, too, but none is named:
    // they would come again. What the storage is to blame for has the code STORAGE_ERROR, and its packs wait for room.
    const std::string& badPack() const { return badPack_; }

    // The version record. What is missing or broken reads as an empty one.
    static Ref<Record> readVersions(const std::string& dataFolder);
    static void writeVersions(const std::string& dataFolder, const Record& versions);
    // Any JSON file; nothing when it is missing or broken.
    static Value readFile(const std::string& path);

private:
    std::string notePath() const { return folder_ + "/unpacking.db"; }
    std::vector<std::string> pathsOf(const std::vector<std::string>& names) const;
    void takeOver(Record& versions);
    void start(const std::vector<std::string>& paths, const Ref<Record>& versions);
    void onUnpacked();
    void checkPrograms();
    void removePacksWith(const std::string& program);
    void removeSwollenPacks();
    void place();
    void test();
    void onProgress(int64_t done, int64_t total);
    void unpack();
    void onUnpackFailed(const UnzipEngine::Failure& failure);
    void onPacksGood();
    void onDamage(ErrorEvent& error);
    void writeNote();
    void record();
    void giveUp(const std::string& text);
    void fail(const std::string& text, int code = 0);
    void finish();

    const std::string folder_;
    std::vector<std::string> names_;  // none while packs of the app are copied
    std::vector<Ref<ZipFile>> packs_;
    Ref<Record> versions_;
    bool resuming_ = false;
    bool complete_ = false;  // all is unpacked, though perhaps not tested
    std::string badPack_;
    UnzipEngine::Failure failure_;
    std::string unpacked_;  // the folder of this run, beside "res"
    Loop::Ticket working_;
    const Ref<PackTest> test_ = make<PackTest>();
    Ref<UnzipHelper> unzip_ = make<UnzipHelper>();
};

}  // namespace game
