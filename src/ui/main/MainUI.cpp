/*
 * Builds the main screen from one piece of art and switches it between two layouts. onMade gives
 * parts of the art to helpers for hotkeys, status, signs, tasks, chat and stick, then wires the
 * buttons. fullScreen_ holds the layout and has to be set before placeBars, which reads it to move
 * the icon bars, the chat button and the small chat. Leaving full screen starts a timer that leads
 * back to it. On a resize SmartPositions places the anchored children, and placeBars the rest.
 */
#include "ui/main/MainUI.h"

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "core/EventConfig.h"
#include "core/GameConfig.h"
#include "core/GameFunction.h"
#include "core/Personality.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "mv/Player.h"
#include "partner/OperatorLogo.h"
#include "stage/display/Stage.h"
#include "stage/loop/Frames.h"
#include "stage/motion/Motion.h"
#include "stage/text/TextField.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/PKModeUI.h"
#include "ui/panels.h"
#include "ui/zhenying/ShenZhiNationUI.h"

namespace ui {

using coe::CoeConfig;
using coe::SmartPositions;
using core::EventConfig;
using core::GamePort;
using game::Timers;

namespace {

constexpr double slide = 0.5;         // seconds
constexpr int untilFullScreen = 240;  // ticks

struct Function {
    const char* button;
    core::GameFunction function;
};
// The dots lead from a child to its own child, starting at iPanel. Several controls may share a
// function, as the pets' icon and the pet panel do.
constexpr Function functions[] = {
    {"mcIcons.btnMyInfo", core::FN_CHARACTER},
    {"mcIcons.btnMyItems", core::FN_BACKPACK},
    {"mcIcons.btnMyPets", core::FN_COMPANIONS},
    {"mcIcons.btnSkill", core::FN_SKILLS},
    {"mcIcons.btnFriends", core::FN_SOCIAL},
    {"mcIcons.btnMall", core::FN_MALL},
    {"mcIcons.btnSettings", core::FN_SETTINGS},
    {"mcIcons.btnTianShen", core::FN_GODS},
    {"mcIconsTop.btnSortboard", core::FN_RANKINGS},
    {"mcIconsTop.btnBot", core::FN_AUTO_PLAY},
    {"mcIconsTop.btnBao", core::FN_TREASURES},
    {"mcIconsTop.btnZhiYin", core::FN_ACTIVITIES},
    {"map", core::FN_MAP},
    {"mcTasks.mcMaxz.btnTaskZhu", core::FN_QUESTS},
    {"userPanel.btnVip", core::FN_VIP},
    {"petPanel.iconHolder", core::FN_COMPANIONS},
};

// Which edges the controls keep their distance to. The bars, the chat button and the small chat are placed by the
// layouts; the panels of the player and the pet stay where they are.
struct Anchor {
    const char* child;
    SmartPositions::Horizontal horizontal;
    SmartPositions::Vertical vertical;
};
constexpr Anchor anchors[] = {
    {"mcKj", SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_BOTTOM},
    {"mcGuaJi", SmartPositions::HZ_STRETCH, SmartPositions::VT_FIX_TOP},
    {"mcTasks", SmartPositions::HZ_FIX_LEFT, SmartPositions::VT_FIX_TOP},
    {"mcCountDown", SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_TOP},
    {"critterPanel", SmartPositions::HZ_FIX_LEFT, SmartPositions::VT_FIX_TOP},
    {"mcTime", SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_TOP},
    {"mcChatMax", SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_BOTTOM},
    {"mcThumbStick", SmartPositions::HZ_FIX_LEFT, SmartPositions::VT_FIX_BOTTOM},
    {"map", SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_TOP},
    {"btnShow", SmartPositions::HZ_FIX_LEFT, SmartPositions::VT_FIX_BOTTOM},
};

}  // namespace

void MainUI::onMade() {
    iPanel = core::SwfLib::createObject<Clip>("mobile主界面", "main");
    // Neither this sprite nor the art takes the pointer itself, just the controls inside, so that
    // taps between them can reach the world below.
    setTakesPointer(false);
    iPanel->setTakesPointer(false);
    add(iPanel);
    icons_ = iPanel->need<Sprite>("mcIcons");
    iconsTop_ = iPanel->need<Sprite>("mcIconsTop");

    anchorChildren();
    // Made before the status panels, which are given the bar.
    hotkeys_ = make<HotkeyBar>(iPanel->need<Sprite>("mcKj"));
    status_ = make<StatusPanels>(*iPanel, hotkeys_);
    signs_ = make<SceneSigns>(*iPanel);
    iTaskBox = make<TaskBox>(iPanel->need<Sprite>("mcTasks"));
    iTaskBox->expan();
    iChatMicro = make<ChatMicro>(iPanel->need<Sprite>("mcChatMicro"));
    iChatMax = make<ChatMax>(iPanel->need<Sprite>("mcChatMax"));
    iStick = make<ThumbStick>(iPanel->need<Sprite>("mcThumbStick"));

    wireButtons();
    updateStickVisible();
    // Set directly and not through enterFullScreen, so that the bars start in their places instead
    // of sliding there for half a second.
    fullScreen_ = true;
    placeBars(0);
    hotkeys_->show();
    if (core::GameConfig::TEST_VERSION) addRates();
    partner::OperatorLogo::show(*iPanel, *iPanel->need<DisplayObject>("btnShow"),
                                *iPanel->need<DisplayObject>("btnChat"));
    Stage::inst().listen(Event::RESIZE, {this, &MainUI::onResized});
}

void MainUI::wireButtons() {
    // The path also names the handler, which tells the many lambdas of this one owner apart. The
    // function is copied into the lambda.
    for (const Function& each : functions)
        onTap(*iPanel, each.button,
              {this, each.button, [function = each.function](Event&) { GamePort::inst().doFunction(function); }});
    for (const char* button : {"userPanel.iconHolder", "mcIcons.btn", "btnShow"})
        onTap(*iPanel, button, {this, &MainUI::toggleFullScreen});
    onTap(*iPanel, "btnChat", {this, &MainUI::onChatTapped});
    onTap(*iPanel, "userPanel.mcPK", {this, "mcPK", [](Event&) { PKModeUI::inst().toggleStatus(); }});
    onTap(*iPanel, "mcIconsTop.btnDaZuo", {this, "btnDaZuo", [](Event&) { mv::Player::inst().useSkill("k1.dazuo"); }});
    // Tapping an icon bar counts as using it, so the wait for full screen is asked for again.
    for (const Ref<Sprite>& bar : {icons_, iconsTop_}) {
        bar->listen(EventConfig::CLICK, {this, &MainUI::waitForFullScreen});
        bar->setCached(true);
    }
}

void MainUI::onChatTapped() { iChatMax->isShowing() ? iChatMax->hide() : iChatMax->show(); }

DisplayObject* MainUI::button(const std::string& name) {
    // The lower bar is searched first and wins if both have a control of that name.
    if (DisplayObject* found = icons_->find(name)) return found;
    return iconsTop_->find(name);
}

// --- The two layouts

void MainUI::anchorChildren() {
    for (const Anchor& each : anchors) {
        auto* child = iPanel->need<DisplayObject>(each.child);
        SmartPositions::add(child, each.horizontal, each.vertical);
        // The children belong to iPanel, so these bare pointers hold as long as no child is taken
        // out of it for good.
        anchored_.push_back(child);
    }
}

void MainUI::onResized() {
    for (DisplayObject* child : anchored_) SmartPositions::apply(child);
    // The large chat is among the anchored children, so apply has moved it even while it is
    // closed. hide() puts it away again.
    if (!iChatMax->isShowing()) iChatMax->hide();
    placeBars(0);
}

// A class of screen that is not named here gets 82.
double MainUI::barHeight() {
    const std::string& screen = CoeConfig::RES_SUFFIX;
    if (screen == coe::SCREEN_1280x720) return 95;
    if (screen == coe::SCREEN_800x480) return 78;
    return screen == coe::SCREEN_480x320 ? 45 : 82;
}

void MainUI::placeBars(double seconds) {
    const double width = Stage::inst().stageWidth(), height = Stage::inst().stageHeight();
    // What the chat button and the small chat stand on: the lower edge of the stage in full
    // screen, else the top of the lower icon bar. On a stage 640 high with a bar of 82 that is
    // 558.
    const double floor = fullScreen_ ? height : height - barHeight();
    // On the widest screens of its class the upper bar leaves the corner to the thumb.
    const double right = width == 1136 ? 960 : width;
    auto move = [seconds](DisplayObject* object, Property property, double to) {
        Motion::start(object, seconds, {{property, to}});
    };
    // A bar that is away lies 10 beyond the edge of the stage, the lower one below it and the
    // upper one to its right.
    move(icons_.get(), Property::y, fullScreen_ ? height + 10 : floor);
    // With an upper bar 400 wide, a stage of 960 gives x = 960 - 400 - 5 = 555. A stage of 1136
    // gives the same, as right is 960 there too.
    move(iconsTop_.get(), Property::x, fullScreen_ ? width + 10 : right - iconsTop_->width() - 5);
    auto* chat = iPanel->need<DisplayObject>("btnChat");
    move(chat, Property::y, floor - chat->height());
    // The small chat gets the new floor even when it is not shown. In that case it waits 10 below
    // the stage in both layouts.
    iChatMicro->bottomY = floor;
    move(iPanel->need<DisplayObject>("mcChatMicro"), Property::y,
         iChatMicro->curShowStatus() ? floor - iChatMicro->iOrgHeight : height + 10);
    // In full screen the lower bar is away together with its own button for the change, so this
    // one takes over.
    iPanel->need<DisplayObject>("btnShow")->setVisible(fullScreen_);
}

// HotkeyBar calls this too, when its switch is tapped while the bar is hidden. From full screen it
// is harmless to repeat, as show() then returns at once.
void MainUI::enterFullScreen() {
    fullScreen_ = true;
    placeBars(slide);
    hotkeys_->show();
}

void MainUI::exitFullScreen() {
    fullScreen_ = false;
    placeBars(slide);
    hotkeys_->hide();
    waitForFullScreen();
}

void MainUI::toggleFullScreen() { fullScreen_ ? exitFullScreen() : enterFullScreen(); }

// The count of 1 makes the timer run once, after 240 ticks. The handler is the same one at each
// call, whoever asks for the wait.
void MainUI::waitForFullScreen() { Timers::inst().add(untilFullScreen, 1, {this, &MainUI::autoEnterFullScreen}); }

// While a guide is showing, the bars have to stay for it, so the wait starts over. Full screen
// then comes up to 240 ticks after the guide has ended.
void MainUI::autoEnterFullScreen() { GuideUI::inst().isShowingAny() ? waitForFullScreen() : enterFullScreen(); }

// How fast both clocks tick, in builds for tests.
void MainUI::addRates() {
    rates_ = make<TextField>();
    rates_->setDefaultFormat({.font = "Arial", .size = 10, .color = 0xFFFFFF});
    rates_->setBackground(0x000000);
    rates_->setWidth(30);
    rates_->setHeight(15);
    rates_->setTakesPointer(false);
    add(rates_);
    // A count of 0 repeats without end.
    Timers::inst().add(Frames::rate, 0, {this, &MainUI::showRates});
}

void MainUI::showRates() {
    rates_->setText(std::to_string(Timers::inst().fps()) + "/" + std::to_string(Timers::walkSupport().fps()));
}

// --- What others call

void MainUI::reset() {
    status_->hideFly();
    signs_->reset();
}

void MainUI::forgetRole() {
    iChatMax->forget();
    iChatMicro->sink();
    // Empty data takes away the quests of the earlier role, and the box is opened as onMade left
    // it.
    iTaskBox->setData({});
    iTaskBox->expan();
    // Draws the slots as they are; it is updateHotkeys that reads them from the settings.
    hotkeys_->showPage(0);
    if (!fullScreen_) enterFullScreen();
}

void MainUI::updateStickVisible() {
    // Without the setting the stick is shown, as the default is 1.
    iPanel->need<DisplayObject>("mcThumbStick")->setVisible(core::Personality::inst().getInt("show_stick", 1) != 0);
}

void MainUI::showShenZhiIcon(const std::string& text) { ShenZhiNationUI::inst().showBtn(text); }

}  // namespace ui
