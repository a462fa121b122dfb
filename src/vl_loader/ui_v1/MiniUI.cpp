/*
 * Shows a picture background, one panel for both waits and downloads, a version text and the
 * dialogs. init() has to run first, because the other methods use the bar, the text and the
 * background it stores without checking them. Story texts are made only once a long download
 * starts, and their onNext turns the background to its next picture.
 */
#include "vl_loader/ui_v1/MiniUI.h"

#include <cmath>

#include "vl_loader/LoaderCore.h"
#include "vl_loader/VersionText.h"
#include "vl_loader/ui_v1/Dialogs.h"

namespace vl_loader::ui_v1 {

void MiniUI::init() {
    const LoaderCore& core = LoaderCore::inst();
    background_ = make<SlideBackground>();
    background_->setName("slideBackground");
    add(background_);
    background_->init();

    loadingPanel_ = core.createObject<Clip>("下载界面");
    loadingPanel_->setName("loadingPanel");
    // Cut to whole pixels: a panel 301 wide on a screen of 800 goes to x 249, not 249.5.
    loadingPanel_->setPosition(std::trunc((core.screenWidth() - loadingPanel_->width()) / 2),
                               std::trunc((core.screenHeight() - loadingPanel_->height()) / 2));
    bar_ = loadingPanel_->need<Clip>("pb");
    bar_->gotoAndStop(1);
    text_ = loadingPanel_->need<TextField>("txtProgress");
    add(loadingPanel_);

    add(makeVersionText(""));
    addBoxes(make<Dialogs>());
}

void MiniUI::showWait(const std::string& text) {
    bar_->play();
    text_->setText(text);
}

void MiniUI::startProgress(const std::string& text) {
    constexpr int64_t longDownload = 10 * 1024 * 1024;
    if (LoaderCore::inst().resourceUpdater().downloadTotalSize() > longDownload) {
        // Made once and kept, so a later long download uses the same object again.
        if (!popTexts_) {
            popTexts_ = make<PopTexts>();
            popTexts_->onNext = [this] { background_->next(); };
        }
        // When init() refuses the screen, the texts are neither added nor started and the bar runs
        // alone.
        if (popTexts_->init(*loadingPanel_)) {
            add(popTexts_);
            add(alertBox_);
            popTexts_->start();
        }
    }
    setProgress(1, text);
}

void MiniUI::setProgress(int percent, const std::string& text) {
    // The percentage is the frame number, and frames count from 1, so 0 percent stands on frame 1
    // as well.
    bar_->gotoAndStop(std::max(1, percent));
    text_->setText(text);
}

void MiniUI::endProgress() {
    bar_->stop();
    text_->setText("");
}

void MiniUI::dispose() {
    background_->dispose();
    if (popTexts_) popTexts_->dispose();
}

}  // namespace vl_loader::ui_v1
