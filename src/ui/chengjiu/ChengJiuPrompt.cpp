/*
 * Puts up a small notice when an achievement is reached and takes it away after five seconds or at
 * a click. The panel exists only once the art library has loaded, so a notice may come before it:
 * notifyNewChengJiu keeps the achievement, and build ends by displaying what was kept. Both ways
 * lead through display, which fills the panel and restarts the timer.
 */
#include "ui/chengjiu/ChengJiuPrompt.h"

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "core/EventConfig.h"
#include "ui/chengjiu/achievements.h"
#include "ui/main/MainUI.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using coe::SmartPositions;

ChengJiuPrompt::ChengJiuPrompt() = default;
ChengJiuPrompt::~ChengJiuPrompt() = default;

void ChengJiuPrompt::onMade() {
    constexpr double width = 240, height = 130, toTheRight = 50, below = 55;
    constexpr double time = 5000;
    Sprite::onMade();
    setPosition(CoeConfig::INIT_SCREEN_WIDTH - width - toTheRight, CoeConfig::INIT_SCREEN_HEIGHT - height - below);
    SmartPositions::add(this, SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_BOTTOM, width, height);
    // Made before the load is started, because build ends in display, which uses the timer.
    timer_ = make<SystemTimer>(time, Delegate<void()>{this, &ChengJiuPrompt::leave});
    library_->load({this, &ChengJiuPrompt::build});
}

void ChengJiuPrompt::build() {
    panel_ = library_->createObject<Container>("new领取成就");
    panel_->listen(core::EventConfig::CLICK, {this, &ChengJiuPrompt::leave});
    add(panel_);
    // The smallest screens have their hotkeys there. The panel stands above them.
    if (CoeConfig::RES_SUFFIX == coe::SCREEN_480x320) {
        setScaleX(0.85);
        setScaleY(0.85);
        panel_->setY(-60);
    }
    const Ref<DisplayObject> stamp = library_->createObject("达成");
    stamp->setPosition(200, 40);
    add(stamp);
    icons_ = make<AchievementIcons>();
    icons_->setPosition(20, 20);
    panel_->add(icons_);
    display();
}

void ChengJiuPrompt::notifyNewChengJiu(const Value& notice) {
    const Value achievement = findAchievement(notice["id"].str());
    // Returns before anything is changed, so a notice already on screen keeps its text and its
    // time.
    if (!achievement.record()) return;
    achievement_ = achievement;
    if (panel_) display();
    SmartPositions::apply(this);
    MainUI::inst().add(this);
}

void ChengJiuPrompt::display() {
    fill(*panel_, {{"txtDesc", achievement_["desc"]}, {"title_txt", achievement_["title"]}});
    icons_->show(achievement_["id"].str());
    showPrizes();
    // Restarted, so that a second notice gets the full time and not the rest of the first one's.
    timer_->stop();
    timer_->start();
}

void ChengJiuPrompt::showPrizes() {
    constexpr double first = 8, step = 50, textBehind = 26;
    constexpr std::pair<const char*, const char*> slots[] = {
        {"lj", "lj"}, {"cj_hp", "hp"}, {"cj_mp", "mp"}, {"cj_at", "at"}, {"cj_re", "re"}};
    const std::vector<Prize> prizes = prizesOf(achievement_);
    for (const auto& [kind, slot] : slots) {
        auto* icon = panel_->need<DisplayObject>(slot);
        auto* text = panel_->need<TextField>(std::string("cj_") + slot);
        icon->setVisible(false);
        text->setVisible(false);
        for (size_t i = 0; i < prizes.size(); ++i) {
            if (prizes[i].kind != kind) continue;
            icon->setVisible(true);
            text->setVisible(true);
            // The place follows the position in the prize list, not the slot: the third prize has
            // its icon at 8 + 50 * 2 = 108 and its text at 134.
            icon->setX(first + step * static_cast<double>(i));
            text->setX(icon->x() + textBehind);
            text->setText("+" + prizes[i].amount);
        }
    }
}

void ChengJiuPrompt::leave() {
    timer_->stop();
    removeFromParent();
}

void ChengJiuPrompt::clearAll() {
    // Asks exists first, so that inst is not called when there is no prompt.
    if (exists()) inst().leave();
}

}  // namespace ui
