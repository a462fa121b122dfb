/*
 * Leads the loader from its start to the version check. start() waits for a window size if need
 * be, then onSized() measures the screen, shows the splash and loads the library, whose arrival
 * builds the screens and then the updater. initUpdater() takes the lock on the data folder,
 * finishes an interrupted installation or goes on to the store channel and checkVersion(). Most
 * steps are answered by events or timers, so those that may arrive after dispose() look at
 * disposed_ first. Errors that leave no way on end in showQuitBox().
 */
#include "vl_loader/LoaderCore.h"

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/update/ServerAddressInfo.h"
#include "game/zip/UnzipHelper.h"
#include "stage/device/Device.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "stage/input/PointerEvent.h"
#include "stage/loop/Frames.h"
#include "vl_loader/Dialogs.h"
#include "vl_loader/RegisterApplet.h"
#include "vl_loader/ui_v1/MiniUI.h"
#include "vl_loader/ui_v2/MiniUI.h"

namespace vl_loader {

using game::Logger;

const Name LoaderCore::INIT = "init";

namespace {

// Set by each core as it is made, and cleared by dispose() only if no later core has replaced it.
LoaderCore* latest = nullptr;

// What follows "velmor" in the app's id, "com.oramo.velmor.CHANNEL".
std::string channelOf(const std::string& appId) {
    std::vector<std::string> parts;
    // Running up to and including the size gives at least one part, even for an empty id, so
    // parts[0] below exists.
    for (size_t at = 0; at <= appId.size();) {
        const size_t dot = std::min(appId.find('.', at), appId.size());
        parts.push_back(appId.substr(at, dot - at));
        at = dot + 1;
    }
    const auto velmor = std::find(parts.begin(), parts.end(), "velmor");
    // "com.oramo.velmor.duoku" gives "duoku", "com.oramo.velmor" an empty channel, and an id
    // without "velmor" its first part, such as "com". "nd" is known as "91" everywhere else.
    const std::string id = velmor == parts.end() ? parts[0] : velmor + 1 == parts.end() ? "" : velmor[1];
    return id == "nd" ? "91" : id;
}

}  // namespace

LoaderCore& LoaderCore::inst() {
    if (!latest) throw Error("no loader core is at work");
    return *latest;
}

void LoaderCore::onMade() {
    // Must be set before start(), where the splash asks inst() for the channel while it is being
    // made.
    latest = this;
    const std::string appId = Device::inst().appId();
    partnerId_ = channelOf(appId);
    useTestDataDir_ = appId.find(".test") != std::string::npos;
}

void LoaderCore::dispose() {
    // A second call does nothing. The flag also stops the library's and the timers' callbacks that
    // come later.
    if (std::exchange(disposed_, true)) return;
    if (stage()) stage()->unlisten(KeyEvent::DOWN, {this, &LoaderCore::onKey});
    if (flashScreen_) flashScreen_->removeFromParent();
    if (screens_) screens_->dispose();
    if (updater_) updater_->cancel();
    // The next one may be at work already.
    if (latest == this) latest = nullptr;
}

// ---- by name

Value LoaderCore::get(const std::string& name) {
    if (name == "version") return MY_VERSION;
    if (name == "partnerId") return partnerId_;
    if (name == "useTestDataDir") return useTestDataDir_;
    if (name == "shellVersion") return shellVersion();
    if (name == "quitting") return quitting_;
    return {};
}

void LoaderCore::set(const std::string& name, const Value& value) {
    if (name == "useTestDataDir") useTestDataDir_ = value.truthy();
}

Value LoaderCore::call(const std::string& operation, const std::vector<Value>& arguments) {
    auto argument = [&](size_t index) { return index < arguments.size() ? arguments[index] : Value(); };
    // A missing second argument counts as a first start; a missing first one as a window without a
    // size.
    if (operation == "start") start(argument(0).truthy(), arguments.size() < 2 || argument(1).truthy());
    if (operation == "quitBox") showQuitBox(argument(0).str());
    return {};
}

void LoaderCore::showQuitBox(const std::string& text) {
    // Stays set for good: the shell asks for it and then refuses to dispose of this core, so that
    // the box remains.
    quitting_ = true;
    // The player may leave the box open for long, and the lock would keep another running app
    // waiting.
    if (updater_) updater_->unlock();
    if (screens_) screens_->quitBox(text);
}

// 0 without a shell.
int LoaderCore::shellVersion() const { return shell() ? shell()->get("appVersion").integer() : 0; }

std::string LoaderCore::dataFolder() const {
    return files::documentsFolder() + (useTestDataDir_ ? "/velmor_test" : "/velmor");
}

Ref<Image> LoaderCore::createPicture(int number) const {
    const std::string symbol = "星岚加载页0" + std::to_string(number);
    if (Ref<Image> picture = library_->library().image(symbol)) return picture;
    throw Error(symbol + " is no picture of the loader's art");
}

// ---- the start

void LoaderCore::start(bool windowSized, bool firstStart) {
    // A core that follows another in the same run shows no splash and skips the store's own check
    // for a new app.
    updated_ = !firstStart;
    if (firstStart) flashScreen_ = make<FlashScreen>();
    game::ServerAddressInfo::setTest(useTestDataDir_);
    // onSized() runs either at once or at the first RESIZE, and not again, since it stops
    // listening.
    if (windowSized)
        onSized();
    else
        stage()->listen(Event::RESIZE, {this, &LoaderCore::onSized});
}

void LoaderCore::onSized() {
    stage()->unlisten(Event::RESIZE, {this, &LoaderCore::onSized});
    // The splash and the log both use the measured size, so this comes before them.
    measureScreen();
    if (flashScreen_) flashScreen_->show(*stage());
    openLog();
    // Listened to before load(), so that an answer given during the call isn't missed.
    library_->listen(Event::COMPLETE, {this, &LoaderCore::onLibraryLoaded});
    library_->listen(Event::ERROR, {this, &LoaderCore::onLibraryMissing});
    library_->load(dataFolder());
}

void LoaderCore::measureScreen() {
    Device& device = Device::inst();
    const bool desktop = device.desktop();
    const int width = desktop ? stage()->stageWidth() : device.screenWidth(),
              height = desktop ? stage()->stageHeight() : device.screenHeight();
    // The longer side counts as the width however the device is held: 720 by 1280 becomes 1280 by
    // 720.
    screenWidth_ = std::max(width, height);
    screenHeight_ = std::min(width, height);
    // 480 and less is RS_480, 854 is RS_800, exactly 960 is RS_960, and 1024 is RS_1280.
    resType_ = screenWidth_ <= 480 ? RS_480 : screenWidth_ < 960 ? RS_800 : screenWidth_ == 960 ? RS_960 : RS_1280;
}

void LoaderCore::openLog() {
    constexpr int toFile = 1;
    Logger::init(toFile, dataFolder() + "/loader_log.txt");
    // The mere presence of openlog.txt in the data folder turns the log on; its content isn't
    // read.
    Logger::setOpened(files::exists(dataFolder() + "/openlog.txt"));
    Logger::print("=============" + std::to_string(MY_VERSION) + "==============");
    Logger::print(std::to_string(screenWidth_) + "," + std::to_string(screenHeight_));
}

// The app itself is broken: there is no art for a box, but the player is told.
void LoaderCore::onLibraryMissing(ErrorEvent& error) {
    Logger::print(error.text, Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
    // The splash would cover the message.
    if (flashScreen_) flashScreen_->removeFromParent();
    auto text = make<TextField>();
    text->setDefaultFormat({.size = 24, .color = 0xFFFFFF, .align = Align::center});
    text->setMultiline(true);
    text->setWraps(true);
    text->setWidth(screenWidth_);
    text->setHeight(200);
    text->setY((screenHeight_ - text->height()) / 2);
    text->setText("无法载入游戏，程序文件已损坏，请重新安装\n点击屏幕退出");
    add(text);
    stage()->listen(PointerEvent::CLICK, {this, "quit", [](Event&) { Dialogs::quit(); }});
}

void LoaderCore::onLibraryLoaded() {
    if (disposed_) return;
    Device::inst().keepAwake(true);
    // onKey() uses screens_ without a check, so keys are listened to only from here, where the
    // screens are made.
    stage()->listen(KeyEvent::DOWN, {this, &LoaderCore::onKey});
    // The symbol tells which generation of art the library holds; each MiniUI is built from its
    // own symbols.
    if (library_->hasDefinition("下载进度_800x480"))
        screens_ = make<ui_v2::MiniUI>();
    else
        screens_ = make<ui_v1::MiniUI>();
    add(screens_);
    screens_->init();
    // Before the updater starts: on INIT the shell disposes of the old core, which cancels that
    // core's updater.
    dispatch(INIT);
    startUpdater();
}

void LoaderCore::startUpdater() {
    Value phone;
    // What the shell offers here is optional. If asking fails, the update goes on with an empty
    // phone record and without the native unzip proxy.
    try {
        if (shell()) phone = shell()->get("phoneInfo");
        if (auto* proxy = shell() ? shell()->get("unzipProxy").as<Extension>() : nullptr)
            game::UnzipHelper::nativeUnzipProxy = proxy;
    } catch (const std::exception& error) {
        Logger::print(error.what());
    }
    updater_ = make<ResourceUpdater>(dataFolder(), ResourceUpdater::Versions{shellVersion(), MY_VERSION},
                                     phone["telephony"]["deviceId"].str());
    updater_->channel = partnerId_;
    // All listeners are in place before initUpdater(), whose calls can lead to these events.
    updater_->listen(ProgressEvent::PROGRESS, {this, &LoaderCore::onProgress});
    updater_->listen(ResourceUpdater::VERSION_CHECK_COMPLETE, {this, &LoaderCore::onVersionChecked});
    updater_->listen(ResourceUpdater::UPDATE_COMPLETE, {this, &LoaderCore::onUpdateComplete});
    updater_->listen(ResourceUpdater::COPY_BOUNDED_COMPLETE, {this, &LoaderCore::onCopied});
    updater_->listen(Event::ERROR, {this, &LoaderCore::onUpdateError});
    initUpdater();
}

void LoaderCore::initUpdater() {
    // The timer below may call again after this core was disposed of.
    if (disposed_) return;
    try {
        // While another app holds the lock, the wait text stays and this method tries again after
        // Frames::rate ticks. init() runs only with the lock held.
        if (!updater_->lock()) {
            screens_->showWait("另一个星岚正在更新，请稍候...");
            return game::Timers::inst().add(Frames::rate, 1, {this, &LoaderCore::initUpdater});
        }
        updater_->init();
    } catch (const std::exception& error) {
        return showQuitBox("无法访问游戏数据目录，请检查sd卡并退出游戏重试。错误信息\n" + updater_->resBasePath() +
                           "\n" + error.what());
    }
    // Before anything else, and without a server: what lies there now is half old and half new.
    finishing_ = updater_->interrupted();
    if (finishing_) {
        screens_->startProgress("正在解压资源，请稍候...");
        // The version check isn't started here; what follows comes from the updater's events.
        return updater_->resume();
    }
    RegisterApplet::run();
    startStoreChannel();
}

// ---- the channel "91" looks for a new app by itself

void LoaderCore::startStoreChannel() {
    if (updated_ || partnerId_ != "91") return checkVersion();
    try {
        const Value proxy = shell() ? shell()->get("partnerProxy") : Value();
        Ref<Extension> store = proxy.as<Extension>();
        if (!store) throw Error("no proxy");
        // Kept so that onStoreStatus() can stop listening and let go of it.
        storeProxy_ = store;
        store->listen(StatusEvent::STATUS, {this, &LoaderCore::onStoreStatus});
        constexpr int appId = 101113;
        store->call("Init", {appId, STORE_91_KEY});
        store->call("setScreenOrientation", {1});
        store->call("appVersionUpdate");
    } catch (const std::exception& error) {
        // A missing proxy ends here as well, through the Error thrown above: on this channel the
        // store is required.
        showQuitBox(std::string("平台初始化失败，错误信息:\n") + error.what());
    }
}

void LoaderCore::onStoreStatus(StatusEvent& status) {
    Logger::print(status.code);
    // Only the first status counts, so checkVersion() can't be started twice by the store.
    storeProxy_->unlisten(StatusEvent::STATUS, {this, &LoaderCore::onStoreStatus});
    storeProxy_ = nullptr;
    // Looked for anywhere in the code. Every other status, whatever it reports, goes on with the
    // loader's own check.
    if (status.code.find("UPDATESTATUS_FORCES_LOADING") != std::string::npos)
        showQuitBox("正在更新，请退出游戏或返回桌面");
    else
        checkVersion();
}

// ---- the back key

void LoaderCore::onKey(KeyEvent& event) {
    if (event.code != key::back) return;
    // Keeps the system from acting on the back key itself, which would leave the app without the
    // question.
    event.prevent();
    event.stop();
    // The updater doesn't exist until startUpdater(), but the key can come before that.
    const bool downloading = updater_ && updater_->runningTask() == ResourceUpdater::RUNING_TASK_DOWNLOAD;
    screens_->askToQuit(downloading ? "确定退出游戏？\n当前正在下载，下次进入游戏会自动断点续传" : "确定退出游戏？");
}

}  // namespace vl_loader
