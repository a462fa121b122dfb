/*
 * Runs a screen with a background, a wait panel of spinner and title, and a separate loading panel
 * with the bar. The wait panel is added once and then only emptied, as its title also carries the
 * progress text. The loading panel is added by startProgress() and taken away by endProgress() or
 * showWait(). A long download also starts the scroll text, whose onNext turns the background.
 */
#include "vl_loader/ui_v2/MiniUI.h"

#include <cmath>

#include "vl_loader/LoaderCore.h"
#include "vl_loader/VersionText.h"
#include "vl_loader/ui_v2/Dialogs.h"

namespace vl_loader::ui_v2 {

namespace {

// Places are those of a screen of 1280 x 800.
Rect placed(const Rect& place) {
    // Each direction has its own scale: on 800 x 480, {290, 723, 700, 70} becomes x 181.25, y
    // 433.8, width 437.5 and height 42.
    const LoaderCore& core = LoaderCore::inst();
    const double x = core.screenWidth() / 1280.0, y = core.screenHeight() / 800.0;
    return {place.x * x, place.y * y, place.width * x, place.height * y};
}

// A panel larger than the area sticks out equally on both sides, since the offset turns negative.
void centre(DisplayObject& panel, const Rect& in) {
    panel.setPosition(std::trunc(in.x + (in.width - panel.width()) / 2),
                      std::trunc(in.y + (in.height - panel.height()) / 2));
}

}  // namespace

void MiniUI::init() {
    background_ = make<SlideBackground>();
    background_->setName("slideBackground");
    add(background_);
    background_->init();
    makePanels();

    scrollText_ = make<ScrollText>();
    scrollText_->place(placed({85, 355, 470, 250}));
    scrollText_->onNext = [this] { background_->next(); };
    add(scrollText_);

    add(makeVersionText(" "));
    addBoxes(make<Dialogs>());
}

void MiniUI::makePanels() {
    const LoaderCore& core = LoaderCore::inst();
    // Counts on the types from RS_800 upwards being the ones that take the small panels.
    const char* suffix = core.resType() >= LoaderCore::RS_800 ? "_800x480" : "_1280x800";
    loadingPanel_ = core.createObject<Clip>(std::string("下载进度") + suffix);
    loadingPanel_->setName("loadingPanel");
    bar_ = loadingPanel_->need<Clip>("pb");
    bar_->gotoAndStop(1);
    // Placed here but not yet added; startProgress() does that.
    centre(*loadingPanel_, placed({290, 723, 700, 70}));

    waitPanel_ = core.createObject<Clip>(std::string("等待") + suffix);
    waitPanel_->setName("waitPanel");
    spinner_ = waitPanel_->need<Clip>("pb");
    title_ = waitPanel_->need<TextField>("txtTitle");
    centre(*waitPanel_, placed({290, 650, 700, 70}));
    // Without wrapping and fitted to its text, the title has the width of its words, which
    // setProgress() needs to centre it.
    title_->setWraps(false);
    title_->setFitsText(true);
    add(waitPanel_);
    closeWait();
}

void MiniUI::showWait(const std::string& text) {
    remove(loadingPanel_.get());
    spinner_->setVisible(true);
    spinner_->play();
    title_->setText(text);
    // A new title can change the panel's width, so its x is worked out again.
    waitPanel_->setX(std::trunc((LoaderCore::inst().screenWidth() - waitPanel_->width()) / 2));
}

void MiniUI::closeWait() {
    spinner_->setVisible(false);
    spinner_->stop();
    title_->setText("");
}

void MiniUI::startProgress(const std::string& text) {
    // A second start without an endProgress() between them leaves the panel where it is.
    if (loadingPanel_->parent() != this) add(loadingPanel_);
    add(alertBox_);
    constexpr int64_t longDownload = 10 * 1024 * 1024;
    if (LoaderCore::inst().resourceUpdater().downloadTotalSize() > longDownload) scrollText_->start();
    setProgress(1, text);
}

void MiniUI::setProgress(int percent, const std::string& text) {
    spinner_->setVisible(false);
    title_->setText(text);
    // The text in the middle of the screen, with the spinner's place to its left.
    const double left = std::trunc((LoaderCore::inst().screenWidth() - title_->width()) / 2);
    // Moves the panel so that the title inside it begins at `left`: on 1280, a title 200 wide at x
    // 60 gives a left of 540 and a panel at 480.
    waitPanel_->setX(left - title_->x());
    bar_->gotoAndStop(std::max(1, percent));
}

void MiniUI::endProgress() {
    remove(loadingPanel_.get());
    bar_->stop();
    closeWait();
}

void MiniUI::dispose() {
    background_->dispose();
    scrollText_->dispose();
}

}  // namespace vl_loader::ui_v2
