#include "game/Logger.h"
#include "game/Timers.h"
#include "game/loader/EasyLoader.h"
#include "game/update/Signature.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/Utils.h"
#include "stage/base/Numbers.h"
#include "stage/device/Device.h"
#include "stage/files/Files.h"
#include "vl_loader/LoaderCore.h"

// Bringing the data folder up to date.
namespace vl_loader {

using game::Timers;
using game::UtilsStr;

namespace {
constexpr const char *firstUnpacking = "正在为第一次运行解压资源，可能需要几分钟时间，请稍候...",
                     *networkFailed = "下载资源出错，请检查网络连接，错误信息：\n",
                     *storageFailed = "下载资源出错，请检查存储空间，错误信息：\n";
// Limits in bytes.
constexpr int64_t askedAbove = 600 * 1024, networkMattersAbove = 1024 * 1024, longUnpackingAbove = 5'000'000;

std::string withDecimals(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", value);
    return text;
}

std::string signatureOf(const std::string& address) {
    const size_t end = std::min(address.find_first_of("?#"), address.size());
    return address.substr(0, end) + ".sig" + address.substr(end);
}

std::string kilobytes(double bytes) { return std::to_string(whole64(bytes / 1024 + 0.5)); }

int shownSize(int64_t bytes) { return static_cast<int>(std::min<int64_t>(bytes, INT32_MAX)); }
}  // namespace

void LoaderCore::checkVersion() {
    // A core that was just fetched, with a new app around it.
    if (updated_ && updater_->needCopyBoundedRes()) return copyBounded();
    screens_->showWait("请稍候...");
    updater_->checkVersion();
}

void LoaderCore::onVersionChecked() {
    screens_->closeWait();
    newCore_ = false;
    newApp_.clear();
    const ResourceUpdater::Packs wanted = filterDownloads();
    if (!newCore_ && updater_->needCopyBoundedRes()) return copyBounded();
    if (wanted.empty()) return loadGame();
    updater_->updateDownloadList(wanted);
    if (!newCore_ && updater_->downloadTotalSize() > askedAbove)
        confirmSize();
    else
        download();
}

// A new core comes before a new app, and both come alone. The resources of high levels wait until the game needs them.
ResourceUpdater::Packs LoaderCore::filterDownloads() {
    const Record& installed = updater_->localVersion();
    // One that calls itself older than the server does would be fetched for ever.
    const int fetchedCore = shell() ? shell()->get("fetchedCore").integer() : 0;
    ResourceUpdater::Packs wanted;
    for (const auto& pack : updater_->downloadList()) {
        const std::string type = pack->str("type");
        if (type == "game") {
            if (updater_->serverVersion()["game"]["ver"].integer() <= fetchedCore) continue;
            newCore_ = true;
            return {pack};
        }
        if (type == "app") {
            if (Device::inst().desktop()) continue;
            newApp_ = pack->str("url");
            return {pack};
        }
        const bool deferred = type == "res" && pack->integer("lvl") == 35;
        if (deferred && installed.integer(game::PLVL0) != 0 && installed.integer(game::PLVL35) == 0) continue;
        wanted.push_back(pack);
    }
    return wanted;
}

// ---- asking the player

std::string LoaderCore::description() const {
    std::string text;
    for (const auto& pack : updater_->downloadList())
        if (pack->num("size") != 0 && !pack->str("dsc").empty()) text += pack->str("dsc") + "\n";
    if (const size_t lineEnd = text.find("\r\n"); lineEnd != text.npos) text.erase(lineEnd, 1);
    return text;
}

void LoaderCore::confirmSize() {
    const int64_t size = updater_->downloadTotalSize();
    const std::string text = "更新内容(" + UtilsStr::getSizeName(shownSize(size)) + ")\n" + description();
    screens_->confirmBox(text, [this, size](int answer) {
        if (answer != 0) return onCancelled();
        const bool free = Device::inst().desktop() || game::Utils::getCurrentNetworkState() == "wifi";
        if (size > networkMattersAbove && !free)
            confirmNetwork();
        else
            download();
    });
}

void LoaderCore::confirmNetwork() {
    screens_->confirmBox("你当前不在Wifi状态下，下载资源包可能会消耗你的3G流量，是否确定现在下载？",
                         [this](int answer) { answer == 0 ? download() : onCancelled(); });
}

// The game still runs with what is installed, if there is anything.
void LoaderCore::onCancelled() {
    if (updater_->localVersion().integer(game::PLVL0) == 0)
        showQuitBox("你取消了下载资源，暂时无法进入游戏");
    else
        loadGame();
}

// ---- packs that came with the app

void LoaderCore::copyBounded() {
    // Unpacking would make the splash stumble.
    if (flashScreen_) return Timers::inst().add(1, 1, {this, &LoaderCore::copyBounded});
    screens_->startProgress(firstUnpacking);
    Timers::inst().add(3, 1, {updater_.get(), &ResourceUpdater::copyBoundedRes});
}

void LoaderCore::onCopied() {
    screens_->endProgress();
    loadGame();
}

// ---- the download

void LoaderCore::download() {
    if (newCore_)
        screens_->showWait("请稍候......");
    else
        screens_->startProgress("正在连接资源服务器...");
    updater_->download();
}

void LoaderCore::onProgress(ProgressEvent& progress) {
    if (newCore_ || progress.total <= 0) return;
    const double percent = progress.loaded / progress.total * 100;
    const std::string shown = withDecimals(percent) + "%";
    std::string text;
    switch (updater_->runningTask()) {
        case ResourceUpdater::RUNING_TASK_DOWNLOAD:
            text = (updater_->downloadingType() == "app" ? "下载软件更新：" : "下载资源更新：") +
                   kilobytes(progress.loaded) + "KB/" + kilobytes(progress.total) + "KB, 进度:" + shown + "，速度：" +
                   UtilsStr::getSizeName(updater_->speed(), 0) + "/秒";
            break;
        case ResourceUpdater::RUNING_TASK_COPY_BOUNDED:
            text = firstUnpacking + shown;
            break;
        default:
            text = (updater_->unzipTotalSize() > longUnpackingAbove ? "正在解压资源，这可能需要几分钟时间，请稍候..."
                                                                    : "正在解压资源，请稍候...") +
                   shown;
    }
    screens_->setProgress(whole(percent), text);
}

void LoaderCore::onUpdateComplete() {
    screens_->endProgress();
    if (std::exchange(finishing_, false)) {
        // It may have been a new core whose installation was cut short.
        newCore_ = updater_->localVersion().integer(game::GAME_VER) > MY_VERSION;
        return newCore_ ? loadGame() : initUpdater();
    }
    if (newApp_.empty()) return loadGame();
    screens_->showWait("正在安装...安装完毕后请重新启动游戏");
    game::EasyLoader::load(signatureOf(newApp_), makeRecord({{game::LoaderExt::TYPE, "binary"}}),
                           {this, &LoaderCore::onSignature});
}

// A package that its maker has not signed goes, so that the next start fetches it anew.
void LoaderCore::onSignature(game::LoaderExt& signature) {
    const std::string package = updater_->resBasePath() + "/" + game::packNameOf(newApp_);
    std::string problem = signature.error();
    try {
        if (auto* signed_ = signature.contentAs<Blob>()) {
            if (game::isSigned(files::read(package), signed_->bytes)) {
                if (shell()) shell()->call("installAPK", {package});
                return;
            }
            files::remove(package);
            problem = "安装包签名无效";
        }
    } catch (const std::exception& error) {
        problem = error.what();
    }
    screens_->closeWait();
    showQuitBox(networkFailed + problem);
}

void LoaderCore::onUpdateError(ErrorEvent& error) {
    screens_->endProgress();
    if (updater_->runningTask() != ResourceUpdater::RUNING_TASK_CHECK_VERSION)
        return showQuitBox((error.code == game::STORAGE_ERROR ? storageFailed : networkFailed) + error.text);
    if (updater_->needCopyBoundedRes()) return copyBounded();
    const Record& installed = updater_->localVersion();
    if (installed.integer(game::PLVL0) == 0 || installed.integer(game::LIB_VER) == 0)
        showQuitBox("无法连接版本服务器，请检查网络连接，错误信息：\n" + error.text);
    else
        loadGame();
}

}  // namespace vl_loader
