/*
 * Picks a loader core, runs it as a child and swaps it for another on restart. Being added to the
 * stage leads once to start(), which prefers a core stored in the data folder to the built-in one
 * and hands it to run(). There core_ becomes oldCore_ and stays until the new core sends INIT, so
 * that the screen isn't empty in between. The other entries, get(), set() and call(), answer by
 * name and give an empty value for a name they don't know.
 */
#include "vl_loader/GameLoader.h"

#include <cstdio>

#include "game/Logger.h"
#include "game/update/Signature.h"
#include "stage/device/Device.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "stage/module/Module.h"
#include "vl_loader/LoaderCore.h"

namespace vl_loader {

namespace {
// The first that says itself when the old one may go.
constexpr int firstWithInit = 342;

// "1.7.2" is 172. A missing part counts 0.
int versionNumber(const std::string& text) {
    int parts[] = {0, 0, 0};
    // sscanf stops at the first piece that doesn't fit and leaves the rest at 0, so "1.7" gives
    // 170 and an empty text 0.
    std::sscanf(text.c_str(), "%d.%d.%d", &parts[0], &parts[1], &parts[2]);
    return parts[0] * 100 + parts[1] * 10 + parts[2];
}
}  // namespace

void GameLoader::onMade() {
    Device& device = Device::inst();
    useTestDataDir_ = device.appId().find(".test") != std::string::npos;
    appVersion_ = versionNumber(device.appVersion());
    listen(Event::ADDED_TO_STAGE, {this, &GameLoader::onAdded});
}

void GameLoader::onAdded() {
    unlisten(Event::ADDED_TO_STAGE, {this, &GameLoader::onAdded});
    stage()->setColor(0);
    // Without a width yet, the core is told so and waits for the first RESIZE before it measures.
    windowSized_ = stage()->stageWidth() > 0;
    stage()->listen(Event::RESIZE, {this, &GameLoader::onResize});
    start();
}

void GameLoader::onResize() {
    // Kept for a later restart: a core started then needn't wait for a RESIZE that may not come.
    windowSized_ = true;
    if (stage()) stage()->unlisten(Event::RESIZE, {this, &GameLoader::onResize});
}

// ---- the core

std::string GameLoader::corePath() const {
    return files::documentsFolder() + (useTestDataDir_ ? "/velmor_test" : "/velmor") + "/res/lib/VelmorLoader";
}

void GameLoader::start() {
    Ref<ModuleRoot> core = make<LoaderCore>();
    if (files::exists(corePath()))
        if (Ref<ModuleRoot> stored = storedCore()) core = stored;
    run(core);
}

// Null, and deleted, when it is older than the app's own or does not run.
Ref<ModuleRoot> GameLoader::storedCore() const {
    try {
        // A stored core of the same version as the built-in one is taken; one that is lower falls
        // through to the removal below, as does one that throws here.
        Ref<ModuleRoot> core = Module::load(game::readCode(corePath()))->create("vl_loader.LoaderCore");
        if (core->get("version").integer() >= LoaderCore::MY_VERSION) return core;
    } catch (const std::exception& error) {
        game::Logger::print(error.what());
    }
    // A file that can't be deleted is only logged, since the built-in core runs in either case.
    try {
        files::remove(corePath());
    } catch (const std::exception& error) {
        game::Logger::print(error.what());
    }
    return {};
}

void GameLoader::run(const Ref<ModuleRoot>& core) {
    // A core still waiting for the INIT of its successor goes first, or its reference would be
    // lost in the exchange below.
    removeOldCore();
    oldCore_ = std::exchange(core_, core);
    const bool first = !oldCore_;
    // Comes before "start", because the core reaches the stage and this shell through its parent.
    // The data folder must be set before it too, as the core opens its log and library there.
    add(core);
    core->set("useTestDataDir", useTestDataDir_);
    if (oldCore_ && core->get("version").integer() < firstWithInit)
        removeOldCore();
    else if (oldCore_)
        core->listen(LoaderCore::INIT, {this, &GameLoader::removeOldCore});
    core->call("start", {windowSized_, first});
}

void GameLoader::removeOldCore() {
    // oldCore_ is emptied before dispose(), so a second call finds nothing to do. The core is
    // removed only after its dispose(), which needs the stage to stop listening to keys.
    if (Ref<ModuleRoot> old = std::exchange(oldCore_, nullptr)) {
        old->dispose();
        remove(old.get());
    }
}

void GameLoader::dispose() {
    if (core_ && core_->get("quitting").truthy()) return;
    removeFromParent();
    removeOldCore();
    if (Ref<ModuleRoot> core = std::exchange(core_, nullptr)) core->dispose();
}

// ---- what others ask

Value GameLoader::get(const std::string& name) {
    if (name == "core") return core_;
    if (name == "partnerId") return core_ ? core_->get(name) : Value();
    if (name == "partnerProxy") return partnerProxy();
    if (name == "appVersion") return appVersion_;
    if (name == "fetchedCore") return fetchedCore_;
    if (name == "phoneInfo") {
        // Read at the first request and kept for later ones.
        if (!phoneInfo_) phoneInfo_ = readPhoneInfo();
        return phoneInfo_;
    }
    return {};
}

void GameLoader::set(const std::string& name, const Value& value) {
    // Takes effect at the next start(), which uses it for the path of the stored core and passes
    // it on to the core.
    if (name == "useTestDataDir") useTestDataDir_ = value.truthy();
    if (name == "fetchedCore") fetchedCore_ = value.integer();
}

Value GameLoader::call(const std::string& operation, const std::vector<Value>& arguments) {
    const std::string text = arguments.empty() ? "" : arguments[0].str();
    // Both names do the same; whether the core sees a first start depends only on a core having
    // run before.
    if (operation == "start" || operation == "restart") start();
    if (operation == "installAPK") installAPK(text);
    if (operation == "createEmbedMain") return createEmbedMain();
    if (operation == "dispose") dispose();
    // The box belongs to the core's screens, so without a core the request is dropped.
    if (operation == "quitBox" && core_) {
        if (stage()) stage()->add(this);
        core_->call("quitBox", {text});
    }
    return {};
}

}  // namespace vl_loader
