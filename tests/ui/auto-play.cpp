/*
 * Drives the window that sets up automatic fighting against a practice server in the same process.
 * A test plants monsters and a stored scheme first, since the window reads them when it opens,
 * then presses controls by name and finally presses "guaji", which saves and begins. What counts
 * afterwards is the "auto_play" record in the role's state on the server side, along with the
 * requests heard and the words on the stage.
 */
#include <gtest/gtest.h>

#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "mv/thing/Critter.h"
#include "practice/server/Bag.h"
#include "stage/base/Utf.h"
#include "support/Journey.h"
#include "support/Seen.h"
#include "ui/play/BotSetupUI.h"

using namespace stage;
using core::CsKeys;
using ui::BotSetupUI;

namespace {

// A scene where these monsters live, so many cells to the right of the player.
struct AutoPlay : testing::Test, test::Journey {
    BotSetupUI& window = BotSetupUI::inst();
    Ref<Record> saved;  // the scheme that the servers have got

    // Writes straight into the server's state, past the client, so the window learns of it when it
    // next asks.
    void setScheme(const Ref<Record>& scheme) { role().state->set("auto_play", scheme); }
    // Distances count from where the player stands at the time of the call. The four kinds are
    // removed first, so monsters of an earlier call don't linger in the world's list, which the
    // tests share with the window.
    void live(std::initializer_list<std::pair<const char*, int>> monsters) {
        const game::Cell here = me().pathPosition();
        const Ref<Record>& list = world().getNPCList(true);
        for (const std::string kind : {"r101", "r102", "r103", "r104"}) list->remove(kind);
        for (const auto& [kind, away] : monsters) list->set(kind, game::valueOf({here.x + away, here.y}));
    }
    // This toggles, so it opens the window only while that is hidden; reopen hides it first for
    // this reason.
    void open() {
        ui::BotSetupUI::inst().toggleStatus();
        settle();
    }
    void reopen() {
        window.hide();
        open();
    }
    // Must run before saved or fought is used, because saved is null until then.
    void start() {
        press("guaji");
        saved = role().state->record("auto_play");
    }
    // Joins the ids in their stored order with single blanks; a list without entries gives an
    // empty string.
    std::string fought() {
        std::string all;
        for (const Value& id : *saved->list("robots")) all += (all.empty() ? "" : " ") + id.str();
        return all;
    }
    DisplayObject* shown(const char* name) { return test::controlIn(window, name); }
    Point middleOf(const char* name) {
        const Rect place = shown(name)->boundsIn(&stage);
        return {place.x + place.width / 2, place.y + place.height / 2};
    }
    // Searches the whole stage, so a message or a menu above the window counts as well.
    bool sees(const char* words) { return test::textsIn(&stage).find(words) != std::string::npos; }
};

}  // namespace

TEST_F(AutoPlay, SavesTheSchemeAndBegins) {
    live({{"r101", 5}, {"r102", 9}});
    // relive starts at 2 so that the 1 expected below can only come from the client's save.
    setScheme(makeRecord({{"zz", 7}, {"relive", 2}, {"recover_hp", 50}}));
    open();
    press("btnClearAll");
    press("蘑菇精");
    start();
    EXPECT_EQ(saved->integer("zz"), 7) << "what the client does not know goes back as it came";
    EXPECT_EQ(saved->integer("relive"), 1);
    // The default of -1 tells a missing entry from a stored 0.
    EXPECT_EQ(saved->integer("repair_equip", -1), 0);
    EXPECT_EQ(saved->integer("recover_hp"), 50);
    EXPECT_EQ(fought(), "r102");
    EXPECT_TRUE(until([this] { return player().isGuaJiRunning(); }));
    EXPECT_FALSE(window.isShowing());

    // While it runs, those are ticked whom it fights; far away ones and the instance are not.
    live({{"r101", 5}, {"r102", 9}, {"r103", 70}});
    // On a map of type 1 a fresh window also ticks "*", as the next test shows. Here the fight is
    // already running, and the scheme keeps to r102.
    world().mapDef()->set("type", 1);
    open();
    EXPECT_FALSE(sees("自动通关副本"));
    start();
    EXPECT_EQ(fought(), "r102");
}

TEST_F(AutoPlay, OffersWhoLivesNearby) {
    struct Case {
        int mapType;
        std::initializer_list<std::pair<const char*, int>> monsters;
        const char* fought;
    };
    // Monsters fewer than 70 cells away are ticked: 69 is in, 70 is out. If none is that near, the
    // far ones are all ticked, as with 90 and 80. On a map of type 1 "*" is ticked too, and then a
    // single monster 80 cells away is left out.
    for (const auto& [type, monsters, expected] : std::initializer_list<Case>{
             {0, {{"r103", 69}, {"r101", 4}, {"r102", 70}}, "r101 r103"},
             {0, {{"r102", 90}, {"r101", 80}}, "r101 r102"},
             {1, {{"r101", 80}}, "*"},
             {1, {{"r102", 8}}, "* r102"},
         }) {
        world().mapDef()->set("type", type);
        live(monsters);
        reopen();
        // So that it doesn't begin: the list is all that counts here.
        servers->replace(CsKeys::QCMD_HANGING_START, [](practice::Session&, practice::Role&, practice::Packet&) {});
        start();
        EXPECT_EQ(fought(), expected);
    }
    // The last case left "*" and r102 ticked, which is all that was on offer, so the reversal
    // leaves nothing.
    press("btnSelectReverse");
    start();
    EXPECT_EQ(fought(), "");
}

TEST_F(AutoPlay, FightsNobodyWhenNobodyIsTicked) {
    live({{"r101", 5}});
    open();
    press("btnClearAll");
    start();
    EXPECT_EQ(fought(), "");
    EXPECT_TRUE(sees("勾选"));
    // The start request is held back on the client's side, and the window stays open for another
    // choice.
    EXPECT_EQ(heard(CsKeys::QCMD_HANGING_START), 0);
    EXPECT_TRUE(window.isShowing());
    // To fish one needs no monsters.
    press("mcType1");
    press("guaji");
    EXPECT_TRUE(until([this] { return player().isGuaJiRunning(); }));
}

TEST_F(AutoPlay, SlidersEndWhereTheFingerLetsGo) {
    setScheme(makeRecord({{"recover_hp", 100}, {"recover_mp", 30}}));
    open();
    press("baohu");
    // The hp slider begins at 100%, which puts its handle at 210.
    EXPECT_EQ(static_cast<Container*>(shown("roll0"))->need<DisplayObject>("item")->x(), 210);
    EXPECT_TRUE(sees("100%"));
    const Point track = middleOf("roll1");
    auto* handle = static_cast<Container*>(shown("roll1"))->need<DisplayObject>("item");
    const Rect grip = handle->boundsIn(&stage);
    // Qualified to reach the press by coordinates. It holds the finger down until release, so the
    // moves that follow are a drag.
    TestStage::press(grip.x + grip.width / 2, track.y);
    moveTo(grip.x + grip.width / 2 + 20, track.y);
    // 20 pixels make 10 points here, from 30% to 40%.
    EXPECT_TRUE(sees("40%"));
    moveTo(stage.stageWidth() - 1, 10);  // far from the track
    release();
    // A drag past the end of this track stops at 95%, while the 100 that came with the scheme for
    // hp is kept as it was.
    EXPECT_TRUE(sees("95%"));
    moveTo(track.x - 60, track.y);
    EXPECT_TRUE(sees("95%")) << "the finger is up";
    start();
    EXPECT_EQ(saved->integer("recover_mp"), 95);
    EXPECT_EQ(saved->integer("recover_hp"), 100);
}

// Builds its own Journey, since the fixture has no way to ask for a small screen. The suite has
// another name because GoogleTest refuses TEST and TEST_F under one.
TEST(AutoPlaySetup, ScrollsOnSmallScreens) {
    test::Journey test(480, 320);
    test.open(BotSetupUI::inst());
    test.press("qita");
    // Looks the control up anew at each call, so it gives the place before and after the
    // scrolling.
    const auto lowest = [&] { return test::controlIn(test.stage, "txt_pet_mp")->boundsIn(&test.stage); };
    const Rect before = lowest();
    const Rect box = test::controlIn(test.stage, "txt_hp")->boundsIn(&test.stage);
    // The drag starts on a text that holds links, where a finger must be able to scroll, too.
    test.drag({box.x + 5, box.y}, {box.x + 5, box.y - 80});
    test.advance(1000);
    test.save("auto-play-scrolled");
    EXPECT_LT(lowest().y, before.y - 50);
}

TEST_F(AutoPlay, LinksSayWhenToHealAndWithWhat) {
    // Three different starting points: healing switched off by the 2, a percentage, and an item
    // choice stored as a word that must not be shown raw.
    setScheme(makeRecord({{"hp", 2}, {"recover_mp", 30}, {"pet_hp_item", "auto"}}));
    open();
    press("qita");
    EXPECT_FALSE(sees("auto"));
    // Taps a link inside a text field as a finger would. A failed ASSERT leaves only this lambda,
    // and the test goes on after it.
    const auto follow = [this](const char* text, const char* link) {
        auto* field = dynamic_cast<TextField*>(shown(text));
        const size_t at = field->text().find(link);
        ASSERT_NE(at, std::string::npos) << field->text();
        // find counts bytes, but boxOf wants characters. Behind two Chinese characters the link
        // begins at byte 6 and at position 2.
        const int position = static_cast<int>(utf::length(std::string_view(field->text()).substr(0, at)));
        const Rect box = *field->boxOf(position);
        const Point there = field->toStage({box.x + box.width / 2, box.y + box.height / 2});
        tap(there.x, there.y);
        settle();
    };
    follow("txt_hp", "关闭");
    follow("txt_mp", "30%");
    press("60%");
    follow("txt_mp", "自动");
    press("清心露");
    follow("txt_hp", "自动");
    // The menu for health must not offer the potion that was just chosen for mana.
    EXPECT_FALSE(test::seenIn(*coe::WindowManager::inst().getTopWindow(), "清心露"));
    press("低级药");
    press("checkRepair");
    press("baohu");
    EXPECT_TRUE(sees("60%")) << "the slider stands there, too";
    press("shiqu");
    press("radiolvl5");
    press("radioPinZhi2");
    start();
    EXPECT_EQ(saved->integer("hp"), 1);
    EXPECT_EQ(saved->integer("recover_mp"), 60);
    EXPECT_EQ(saved->str("mp_item"), "i32");
    EXPECT_EQ(saved->str("hp_item"), "lower");
    EXPECT_EQ(saved->integer("repair_equip"), 1);
    // The fifth level button stores 30, not its own number, while the quality button below stores
    // its 2.
    EXPECT_EQ(saved->integer("pick_equip_lvl"), 30);
    EXPECT_EQ(saved->integer("pick_equip_pz"), 2);
}

TEST_F(AutoPlay, SavesNothingBeforeItKnowsTheScheme) {
    setScheme(makeRecord({{"zz", 7}}));
    const auto answer = [](practice::Session& session, practice::Role&, practice::Packet&) {
        session.result(CsKeys::QCMD_HANGING_QUERY, 1, "稍后再试");
    };
    servers->replace(CsKeys::QCMD_HANGING_QUERY, answer);
    open();
    // The refusal must end the wait, or nobody could press the start button.
    EXPECT_FALSE(window.modalWaiting());
    start();
    EXPECT_EQ(said, (std::vector<std::string>{"稍后再试", "稍后再试"})) << "it asked again";
    // Without the scheme in hand a save would overwrite entries such as zz, so no setup request
    // may go out.
    EXPECT_EQ(heard(CsKeys::QCMD_HANGING_SETUP), 0);
    EXPECT_EQ(saved->integer("zz"), 7);
}

TEST_F(AutoPlay, TheServersHealRepairAndGather) {
    visit("s2");
    // This name hides the fixture's me(), hence the this-> further down.
    practice::Visitor& me = *servers->land->visitor(role().id);
    const auto count = [this](const char* item) {
        const Record* found = practice::findItem(role(), item);
        return found ? found->integer("count") : 0;
    };
    const int forHealth = count("i31"), forMana = count("i32");
    practice::giveItems(role(), "i72", 2);
    open();
    press("qita");
    press("checkExpCard");
    start();
    ASSERT_TRUE(until([this] { return player().isGuaJiRunning(); }));
    // Player and pet are all brought low at once, so that each of the four values calls for a
    // potion.
    me.hp = 40;
    me.mp.now = me.petHp.now = me.petMp.now = 10;
    EXPECT_TRUE(until([&] { return me.hp > me.maxHp / 2; }));
    EXPECT_TRUE(until([&] { return me.mp.now > 60 && me.petHp.now > 100 && me.petMp.now > 60; }));
    // At least two of each kind are gone, enough for one to the player and one to the pet.
    EXPECT_LE(count("i31"), forHealth - 2);
    EXPECT_LE(count("i32"), forMana - 2);
    EXPECT_EQ(count("i72"), 1) << "one lasts for a while";
    EXPECT_TRUE(until([&] { return this->me().data()->integer("mp") == me.mp.now; })) << "the player sees it";
    EXPECT_EQ(practice::detailsOf(*practice::findOwned(role(), "i2@21")).integer("nj"), 100);
    // 狐尾草, which foxes leave
    ASSERT_FALSE(practice::findItem(role(), "i52"));
    // A monster's name begins with its kind, so the prefix finds those of r101; the blow of 1000
    // is there to kill them at once.
    for (const Value& one : *servers->land->places("s2")["ns"].list())
        if (const std::string name = one["rid"].str(); name.starts_with("r101"))
            servers->land->strike(me, *servers->land->monster(name), "k4.1", 1000);
    EXPECT_TRUE(until([this] { return practice::findItem(role(), "i52"); }));
}
