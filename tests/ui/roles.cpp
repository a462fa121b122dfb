// One player after the other: what a role leaves in the screens is there for itself, and for nobody else.
#include <gtest/gtest.h>

#include <typeinfo>

#include "coe/ScrollPane.h"
#include "coe/WindowManager.h"
#include "game/json/JSONrev.h"
#include "stage/display/Clip.h"
#include "support/Screens.h"
#include "ui/character/UserInfoUI.h"
#include "ui/login/EntryUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/SettingsUI.h"
#include "ui/shop/NPCShopUI.h"

using namespace stage;
using coe::Window;
using mv::World;

namespace {

// What a player sees there: texts, the states of boxes, tabs and bars, and how far lists are scrolled.
void look(const DisplayObject& object, const std::string& path, std::string& seen) {
    // A hidden object hides its children too, so the whole branch is passed over.
    if (!object.visible()) return;
    // Objects without a name add nothing to the path, so what they contain is told under the
    // nearest named parent.
    const std::string place = object.name().empty() ? path : path + "." + object.name();
    const auto tell = [&](const std::string& state) { seen += place + ": " + state + "\n"; };
    if (const auto* text = dynamic_cast<const TextField*>(&object); text && !text->text().empty()) tell(text->text());
    const auto* clip = dynamic_cast<const Clip*>(&object);
    // Only clips that stand still are told. The frame of a playing one depends on the moment, and
    // two looks would differ without cause.
    if (clip && !clip->name().empty() && clip->frameCount() > 1 && !clip->playing())
        tell("frame " + std::to_string(clip->currentFrame()));
    if (const auto* pane = dynamic_cast<const coe::ScrollPane*>(&object);
        pane && !pane->isBottom() && pane->yPerc() > 0)
        tell("scrolled " + std::to_string(pane->yPerc()));
    if (const auto* container = dynamic_cast<const Container*>(&object))
        for (int i = 0; i < container->count(); ++i) look(*container->at(i), place, seen);
}

// Of the windows, or of the main screen when there is none.
std::string inSight() {
    std::string seen;
    look(coe::WindowManager::inst(), "", seen);
    if (!seen.empty()) return seen;
    const Container& main = *ui::MainUI::inst().iPanel;
    const Stage& stage = Stage::inst();
    for (int i = 0; i < main.count(); ++i) {
        const DisplayObject& part = *main.at(i);
        // The clock goes on, and the small chat comes and goes.
        const bool moves = part.name() == "mcTime" || part.name() == "mcChatMicro";
        // Parts that begin beyond the right or lower edge are parked out of sight and do not count
        // as seen.
        if (!moves && part.x() < stage.stageWidth() && part.y() < stage.stageHeight()) look(part, "main", seen);
    }
    return seen;
}

// Types, ticks, turns pages and scrolls wherever one can.
void disturb(const Ref<DisplayObject>& object) {
    if (auto* text = dynamic_cast<TextField*>(object.get()); text && text->editable()) text->setText("7");
    if (auto* pane = dynamic_cast<coe::ScrollPane*>(object.get())) pane->setYPerc(80);
    // The click is dispatched to the clip itself, without a pointer on the stage, so it also
    // reaches controls in windows that are not open.
    for (const char* control : {"tab", "check", "cb", "box", "point"})
        if (object->name().starts_with(control) && dynamic_cast<Clip*>(object.get()))
            object->dispatch(make<PointerEvent>(PointerEvent::CLICK, Point(), Modifiers()));
    const auto* container = dynamic_cast<const Container*>(object.get());
    // The count is read again at each step, because a click may add or remove children.
    for (int i = 0; container && i < container->count(); ++i) disturb(container->at(i));
}

// Uses renew merely to walk over the single objects. The returned references keep the windows
// alive for as long as the caller holds the list.
std::vector<Ref<Window>> allWindows() {
    std::vector<Ref<Window>> all;
    Singles::renew([&](Object& one) {
        if (auto* window = dynamic_cast<Window*>(&one)) all.push_back(window);
        return false;  // none is renewed
    });
    return all;
}

// Leaves by the settings, and enters with the role on that card.
void change(test::Screens& player, const char* card) {
    ui::SettingsUI::inst().show();
    player.settle();
    player.press("btnSwitchRole");
    const auto chosen = [&] { return test::seenIn(player.stage, card); };
    ASSERT_TRUE(player.until(chosen));
    player.frames(60);
    player.tap(static_cast<Container*>(chosen())->find("hoverButton"));
    ASSERT_TRUE(player.until([] { return !ui::EntryUI::inst().parent() && World::inst().sceneReady; }));
    player.settle();
}

}  // namespace

TEST(Roles, FindAllScreensAsAfterAStart) {
    test::Screens player(480, 320);
    practice::Role& role = player.servers->roles[0];
    // The role is copied, and its state is also written out as JSON, so that nothing done to the
    // live state in between can reach what is restored later.
    const practice::Role before = role;
    const std::string state = game::JSONrev::encode(role.state);
    std::map<std::string, std::string> first;
    const auto seen = [&player] {
        const Window* top = coe::WindowManager::inst().getTopWindow();
        // A window still waiting would be compared half drawn, so both visits look only when the
        // waiting is over.
        if (top && top->modalWaiting()) {  // for its art
            player.until([top] { return !top->modalWaiting(); });
            player.settle();
        }
        return inSight();
    };
    player.visit([&](const std::string& screen) { first[screen] = seen(); });

    // An empty object that tells when its window is gone. The window holds the only lasting
    // reference and the test a weak one, so a mark that is still there means that something keeps
    // the window.
    struct Mark : Object {};
    std::vector<std::pair<std::string, Weak<Mark>>> marks;
    for (const Ref<Window>& window : allWindows()) {
        const auto mark = make<Mark>();
        window->keep(mark);
        marks.emplace_back(typeid(*window).name(), mark);
        disturb(window);
    }
    // Guards the checks below, which would pass without a single window to look at.
    EXPECT_GT(marks.size(), 40u);
    player.settle();
    player.closeAll();

    change(player, "r1");
    player.frames(80);  // the longest timers
    // The list from allWindows ended with its loop, so no reference of the test itself holds a
    // window by now.
    for (const auto& [window, mark] : marks) EXPECT_FALSE(mark) << window << " is kept";
    // Has to come before the first role enters again. The visits and the disturbing may have
    // changed it at the server, and the screens would then differ for a good reason.
    role = before;
    role.state = game::JSONrev::decode(state).record();
    change(player, "r0");
    player.visit([&](const std::string& screen) {
        // This screen is visited like the others but not compared, since what it shows depends on
        // the time of day.
        const bool goesByTheHour = screen == "guide-today";
        if (!goesByTheHour) {
            EXPECT_EQ(seen(), first[screen]) << screen;
        }
    });
}

TEST(Roles, LeaveNothingToEachOther) {
    test::Screens player(1280, 720);
    ASSERT_TRUE(player.enter());
    player.settle();
    player.press("btnChat");
    player.frames(12);
    // The reference is used again after the change of role, so the test counts on this field
    // staying the same object and only losing its text.
    const auto& words = *ui::MainUI::inst().iPanel->need<TextField>("mcChatMax.mcControls.input");
    player.press("input");
    player.type("把剑给");
    ui::NPCShopUI::inst().open("r6@1", makeList({"i31"}));
    player.settle();
    // Holding the shop keeps its address from being used again. Otherwise a new shop could lie in
    // the same place, and the last comparison would take it for the old one.
    Ref<Window> shop = &ui::NPCShopUI::inst();

    // The line is lost, and he comes back. What was asked is over, also what waited.
    for (const char* question : {"卖扇子？", "买还魂丹？"}) core::GamePort::inst().confirm(question, {});
    // Only the connection ends, the role stays the same. So the typed words and the shop have to
    // be the same ones after the retry.
    player.servers->sessionOf("u1")->close();
    ASSERT_TRUE(player.until([&] { return test::sayingIn(player.stage, "重试"); }));
    player.press("重试");
    ASSERT_TRUE(player.until([] { return !ui::EntryUI::inst().parent() && World::inst().sceneReady; }));
    player.settle();
    EXPECT_FALSE(test::sayingIn(player.stage, "买还魂丹？"));
    EXPECT_EQ(words.text(), "把剑给");
    EXPECT_EQ(shop.get(), &ui::NPCShopUI::inst());
    player.save("roles-same");

    // An answer is still on its way when he leaves for another.
    ui::NPCShopUI::inst().open("r6@1", makeList({"i31"}));
    player.settle();
    // Set before the request for u2, so that its answer is still under way when the role changes.
    player.servers->sessionOf("u1")->faults.delay = 3000;
    ui::UserInfoUI::inst().open("u2");
    change(player, "r1");
    // 4000 is more than the delay of 3000. If the late answer could still open a window for the
    // next role, it would have done so by now.
    player.advance(4000);
    player.save("roles-other");
    EXPECT_EQ(words.text(), "");
    EXPECT_FALSE(ui::MainUI::inst().iChatMax->isShowing());
    EXPECT_FALSE(coe::WindowManager::inst().getTopWindow());
    EXPECT_NE(shop.get(), &ui::NPCShopUI::inst());
}
