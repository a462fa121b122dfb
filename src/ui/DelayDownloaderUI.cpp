/*
 * Offers to download the maps that are left out at first, and shows how it goes. open() asks the
 * player, takes the updater's lock and shows the window; being shown starts the version check,
 * whose answer picks the pack and starts the download. Progress events fill the bar, and
 * completion, an error or the player's "later" all finish in end(), which tells the outcome and
 * closes the window. The updater belongs to the entry screen and is shared, so the window listens
 * to it only while it shows.
 */
#include "ui/DelayDownloaderUI.h"

#include <algorithm>
#include <cstdio>

#include "core/EventConfig.h"
#include "core/GameConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/update/UpdatePlan.h"
#include "game/utils/Utils.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "stage/base/Numbers.h"
#include "ui/login/EntryUI.h"

namespace ui {

using core::GamePort;
using core::Texts;
using game::ResourceUpdater;

namespace {
constexpr int lineWidth = 400, windowHeight = 200, barHeight = 25, deferredLevel = 35;

ResourceUpdater& updater() { return EntryUI::inst().resourceUpdater(); }
// Looked up anew at each call, so that it tells the new state after a download.
bool isInstalled() { return updater().localVersion().integer(game::PLVL35) != 0; }

// Divides by the total, which onProgress() has checked to be above 0. 1 of 3 gives "33.33%".
std::string percentText(const ProgressEvent& progress) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f%%", progress.loaded / progress.total * 100);
    return text;
}

std::string kilobytes(double bytes) { return std::to_string(whole64(bytes / 1024 + 0.5)); }
}  // namespace

bool DelayDownloaderUI::isDeferred(const std::string& id) {
    const auto& deferred = core::GameConfig::DELAY_DOWNLOAD_MAPS;
    return std::find(deferred.begin(), deferred.end(), id) != deferred.end();
}

bool DelayDownloaderUI::hasScene(const std::string& id) {
    if (!isDeferred(id)) return true;
    // A resource server has them one by one.
    auto* location = dynamic_cast<game::AirResLocation*>(game::DownloadManager::inst().resLocation().get());
    // With any other kind of location the cast gives null, and then only the installed pack
    // counts.
    return isInstalled() || (location && !location->baseURL().empty());
}

void DelayDownloaderUI::open() {
    // The lock is tried only after the last consent, so a player who declines leaves the updater
    // untouched. The lambda captures nothing and is copied into the callbacks, which may therefore
    // run after open() has returned.
    auto show = [] {
        if (updater().lock()) return inst().show();
        GamePort::inst().alert(Texts::text("download_elsewhere"));
    };
    GamePort::inst().confirm(Texts::text("download_question"), [show] {
        // Whatever is not reported as wifi, an unknown state included, needs a second consent.
        if (game::Utils::getCurrentNetworkState() == "wifi") return show();
        GamePort::inst().confirm(Texts::text("download_mobile"), show);
    });
}

void DelayDownloaderUI::onMade() {
    Window::onMade();
    setModal(true);
    setDragAnywhere(true);
    iForm = make<coe::Form>();
    iForm->setLineBackground({});
    iForm->addText("txtProgress1", lineWidth, Texts::text("download_title"), {}, Align::center);
    iForm->newLine();
    iBar = make<coe::ValueBar>();
    iBar->setWidth(lineWidth);
    iBar->setHeight(barHeight);
    iForm->addObject("bar", lineWidth, iBar, Align::center);
    iForm->newLine();
    iForm->addText("txtProgress2", lineWidth, "", {}, Align::center);
    iForm->addActionButton("later", Texts::text("download_later"))
        ->listen(core::EventConfig::CLICK, {this, &DelayDownloaderUI::onLater});
    iForm->updateLayout();

    Ref<DisplayObject> background = core::SwfLib::createObject("信息框背景", "ui_common");
    // The constant is only the least height; a taller form makes the window grow.
    const double height = std::max(windowHeight, iForm->formHeight());
    background->setWidth(iForm->formWidth());
    background->setHeight(height);
    contentPane()->add(background);
    contentPane()->add(iForm);
    const Rect drawn = iForm->bounds();
    // What is drawn need not begin at the form's own origin, so its offset is taken off. On a
    // background 400 wide, a drawing that starts at 10 and is 360 wide puts the form at 10, and
    // the drawing then starts at 20.
    iForm->setPosition((background->width() - drawn.width) / 2 - drawn.x, (height - drawn.height) / 2 - drawn.y);
    setSize(iForm->formWidth(), height);
    setCenterPosition();
}

void DelayDownloaderUI::onShown() {
    ResourceUpdater& updater = ui::updater();
    // The listeners have to be there before checkVersion() is called, or an early answer would be
    // missed.
    updater.listen(ProgressEvent::PROGRESS, {this, &DelayDownloaderUI::onProgress});
    updater.listen(ResourceUpdater::VERSION_CHECK_COMPLETE, {this, &DelayDownloaderUI::onVersionChecked});
    updater.listen(ResourceUpdater::UPDATE_COMPLETE, {this, &DelayDownloaderUI::onComplete});
    updater.listen(Event::ERROR, {this, &DelayDownloaderUI::onError});
    iForm->setText("txtProgress1", Texts::text("download_checking"));
    iForm->setText("txtProgress2", "");
    iBar->setValue(0, 100);
    updater.checkVersion();
}

void DelayDownloaderUI::onHide() {
    ResourceUpdater& updater = ui::updater();
    // Closing the window also ends whatever the updater is doing. Each listener added in onShown()
    // has to be removed here with the same method, or the updater would go on calling a hidden
    // window.
    updater.cancel();
    updater.unlisten(ProgressEvent::PROGRESS, {this, &DelayDownloaderUI::onProgress});
    updater.unlisten(ResourceUpdater::VERSION_CHECK_COMPLETE, {this, &DelayDownloaderUI::onVersionChecked});
    updater.unlisten(ResourceUpdater::UPDATE_COMPLETE, {this, &DelayDownloaderUI::onComplete});
    updater.unlisten(Event::ERROR, {this, &DelayDownloaderUI::onError});
}

// Only what was asked for, if the server has it.
void DelayDownloaderUI::onVersionChecked() {
    ResourceUpdater::Packs wanted = updater().downloadList();
    const auto deferred = std::find_if(wanted.begin(), wanted.end(), [](const Ref<Record>& pack) {
        return pack->str("type") == "res" && pack->integer("lvl") == deferredLevel;
    });
    // If no pack fits, the list stays whole; onComplete() then tells from the installed version
    // whether the maps have come.
    if (deferred != wanted.end()) wanted = {*deferred};
    updater().updateDownloadList(wanted);
    // When no download starts, the window is finished here rather than left open to wait for one.
    if (!updater().download()) onComplete();
}

void DelayDownloaderUI::onProgress(ProgressEvent& progress) {
    // Without a known total there is no share to show, and the division below would have no
    // meaning.
    if (progress.total <= 0) return;
    iBar->setValue(whole(progress.loaded / progress.total * 100), 100);
    std::string details = Texts::text("download_percent", percentText(progress));
    // Downloading and unpacking report through the same event. Bytes and speed are shown only for
    // the first; the bar and the percentage serve both.
    if (updater().runningTask() == ResourceUpdater::RUNING_TASK_DOWNLOAD) {
        iForm->setText("txtProgress1",
                       Texts::text("download_bytes", kilobytes(progress.loaded), kilobytes(progress.total)));
        details += Texts::text("download_speed", game::UtilsStr::getSizeName(updater().speed(), 0));
    } else {
        iForm->setText("txtProgress1", Texts::text("download_unpacking"));
    }
    iForm->setText("txtProgress2", details);
}

// The server may have had other packs only.
void DelayDownloaderUI::onComplete() { end(Texts::text(isInstalled() ? "download_done" : "download_needed")); }

void DelayDownloaderUI::onError(ErrorEvent& error) {
    // Read before end() is called, since hiding the window cancels the updater's task. A failed
    // check is reported as such even when the code is that of full storage.
    const bool checking = updater().runningTask() == ResourceUpdater::RUNING_TASK_CHECK_VERSION;
    const bool full = error.code == game::STORAGE_ERROR;
    end(Texts::text(checking ? "download_no_server"
                    : full   ? "download_no_space"
                             : "download_failed") +
        "\n" + error.text);
}

void DelayDownloaderUI::onLater() { end(Texts::text("download_needed")); }

// The message is a finished string by now, so nothing in it depends on the updater, which is
// cancelled as the window hides.
void DelayDownloaderUI::end(const std::string& message) {
    GamePort::inst().alert(message);
    hide();
}

}  // namespace ui
