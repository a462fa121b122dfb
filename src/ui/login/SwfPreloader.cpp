/*
 * Loads two batches through the shared download manager and tells one waiter for each when its
 * batch is ready or something has failed. Ready flags and waiters are kept per batch, but the
 * error text and the list of failed files are common, so a failure reaches whoever waits for
 * either batch.
 */
#include "ui/login/SwfPreloader.h"

#include "coe/UILoader.h"
#include "core/Defs.h"
#include "core/SwfLib.h"
#include "game/Logger.h"
#include "game/world/DownloadManager.h"

namespace ui {

using core::SwfLib;
using game::DownloadManager;

namespace {

struct Batch {
    bool ready = false;
    // finish() and fail() call these without a test, so they count on an empty Delegate doing
    // nothing.
    Delegate<void()> onReady = {};
    SwfPreloader::Failed onFailed = {};
};
Batch first, second;
std::string errors;
std::vector<std::string> failedFiles;

void finish(Batch& batch) {
    // Set before the call, so a waiter that asks again from inside its function is answered at
    // once. Dropping onFailed afterwards keeps later failures from a waiter already served.
    batch.ready = true;
    std::exchange(batch.onReady, {})();
    batch.onFailed = {};
}

void wait(Batch& batch, const Delegate<void()>& ready, const SwfPreloader::Failed& failed) {
    // Errors come before readiness: once anything has failed, even a finished batch answers with
    // `failed`.
    if (!errors.empty()) return failed(errors);
    if (batch.ready) return ready();
    batch.onReady = ready;
    batch.onFailed = failed;
}

// The faces of the three factions, men and women, which every list of players shows.
void keepHeadIcons(const std::string& library, const std::string& keyEnding, const std::string& symbolEnding) {
    for (char faction : {'1', '2', '3'})
        for (char sex : {'1', '2'}) {
            // Makes six keys, "u11" to "u32", plus the ending. The login library yields key "u11"
            // from symbol "u11.png"; the common one has "u11x" for both.
            const std::string key = std::string("u") + faction + sex + keyEnding;
            coe::UILoader::addIconCache(key, SwfLib::createImage(key + symbolEnding, library), true);
        }
}

void addTable(const std::string& name) {
    DownloadManager::inst().addBatch("data/" + name + ".o", makeRecord({{"category", "data"}, {"name", name}}));
}

void fail(const std::string& file, const std::string& line) {
    failedFiles.push_back(file);
    errors += line;
    game::Logger::print(line, game::Logger::TYPE_RESOURCE, game::Logger::SEVERITY_ERROR);
    // The braces copy both delegates first, so a waiter may register anew while it is being
    // called.
    for (const SwfPreloader::Failed& failed : {first.onFailed, second.onFailed}) failed(errors);
}

// What arrived may still be of no use: then nobody may wait for it any longer.
template <class Use>
bool use(const char* file, const Use& use) {
    // An exception becomes a recorded failure, and the false result stops the chain before the
    // batch is marked ready.
    try {
        use();
        return true;
    } catch (const std::exception& error) {
        fail(file, std::string(error.what()) + "\n");
        return false;
    }
}

// The waiter runs inside use() here, so an exception while the entrance is built counts as a
// failure of lib/account.art.
void onComplete1() {
    // The entrance is made of the art at once.
    if (use("lib/login.art", [] { keepHeadIcons("login", "", ".png"); })) use("lib/account.art", [] { finish(first); });
}

// finish() stands outside use(), unlike in the first batch: what the waiter throws is not caught
// here.
void onComplete2() {
    if (use("data/defs.o", &core::Defs::init) && use("lib/common.art", [] { keepHeadIcons("common", "x", ""); }))
        finish(second);
}

void onError(game::LoadingItem& item) { fail(item.id(), "load '" + item.id() + "' failed: " + item.error() + "\n"); }

}  // namespace

void SwfPreloader::start() {
    for (const char* library : {"coe", "ui_common", "account", "login_pics", "login", "qie_tu", "win_frame"})
        SwfLib::loadSwf(library, true);
    DownloadManager::inst().startBatch(&onComplete1, &onError);
}

void SwfPreloader::start2() {
    DownloadManager::inst().resetBatch();
    addTable("config");
    addTable("defs");
    for (const char* library :
         {"main", "common", "skillsui", "nation", "snsui", "taskui", "beibao", "myinfoui", "mountspets", "tanbaoui",
          "vip_icon", "smiley", "guide", "huodong", "vip", "cy_zhi_yin", "mall", "zhenyingditu"})
        SwfLib::loadSwf(library, true);
    DownloadManager::inst().startBatch(&onComplete2, &onError);
}

void SwfPreloader::checkReady1(const Delegate<void()>& ready, const Failed& failed) { wait(first, ready, failed); }
void SwfPreloader::checkReady2(const Delegate<void()>& ready, const Failed& failed) { wait(second, ready, failed); }

// The qualifier is needed, as the method's own name hides the list in the namespace.
const std::vector<std::string>& SwfPreloader::failedFiles() { return ui::failedFiles; }

}  // namespace ui
