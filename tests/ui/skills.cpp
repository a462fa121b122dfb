/*
 * Drives the skill windows against practice servers and checks the texts shown, the words said and
 * what reaches the role at the servers. Most tests build a Learner, which opens the skill window
 * first; they then open a skill's details or another window, find controls by name and tap them.
 * The windows and the player are shared through inst(), so a test sets the ids, faction or skills
 * it depends on before it opens a window. After an action frames() and settle() come first where
 * the result needs drawing or an answer.
 */
#include <gtest/gtest.h>

#include "coe/ScrollPane.h"
#include "coe/UILoader.h"
#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Personality.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "tooltip/CellSprite.h"
#include "ui/SelectItemDialog.h"
#include "ui/main/MainUI.h"
#include "ui/skill/LearnSkillUI.h"
#include "ui/skill/PetSkillUI.h"
#include "ui/skill/SelectFamilyUI.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillDetailUI2.h"
#include "ui/skill/SkillTree.h"
#include "ui/skill/SkillTrees.h"
#include "ui/skill/SkillUI.h"
#include "ui/skill/TrickListItem.h"

using namespace stage;
using ui::SkillDetailUI;
using ui::SkillUI;

namespace {

// Walks the display tree depth first, so the order of the results follows the order of the
// children. A match that is itself a container is searched too, and results are appended: a vector
// used twice keeps the earlier finds in front.
void collect(Container& in, std::string_view name, std::vector<DisplayObject*>& found) {
    for (int i = 0; i < in.count(); ++i) {
        if (in.at(i)->name() == name) found.push_back(in.at(i));
        if (auto* inside = dynamic_cast<Container*>(in.at(i))) collect(*inside, name, found);
    }
}

struct Learner : test::Play, test::Resources {
    // The id and faction are written before show(1), so that the window already finds them when it
    // opens.
    explicit Learner(int width = 1280, int height = 720) : Play(width, height) {
        mv::Player::inst().data()->set("id", role().id);
        mv::Player::inst().data()->set("faction", 1);
        window.show(1);
        frames(12);
        settle();
        frames(12);
    }
    // The tabs are looked for in the second child of the content pane, so this depends on the
    // order in which the pane is filled.
    DisplayObject* tab(const char* name) {
        return dynamic_cast<Container*>(window.contentPane()->at(1))->need<DisplayObject>(name);
    }
    SkillUI& window = SkillUI::inst();
    SkillDetailUI& details = SkillDetailUI::inst();
};

}  // namespace

TEST(Skills, TreesStandAsTheSectsHaveThem) {
    EXPECT_EQ(ui::skillTree(21).size(), 4u);
    // An id without a tree gives an empty one and no error; both 0 and 99 are tried.
    EXPECT_TRUE(ui::skillTree(0).empty());
    EXPECT_TRUE(ui::skillTree(99).empty());
    const ui::SkillNodes& tree = ui::skillTree(1);
    ASSERT_EQ(tree.size(), 19u);
    EXPECT_EQ(tree[6].skill, "k238");
    EXPECT_EQ(tree[6].column, -1);
    for (int id : {1, 5, 6, 7, 11, 13}) {
        int marked = 0;
        // A marked node adds 1 and another adds 0, so the sum is the number of marked nodes in the
        // tree.
        for (const ui::SkillNode& node : ui::skillTree(id)) marked += node.marked;
        EXPECT_EQ(marked, 2) << id;
    }
}

TEST(Skills, AreImprovedAndLearntBesideTheTree) {
    Learner test;
    test.save("skills");
    EXPECT_EQ(test::firstIn<coe::ScrollPane>(*test::firstIn<ui::SkillTree>(test.window))->step(), 10);
    // The root has no tricks of its own.
    EXPECT_TRUE(ui::SkillDetailUI2::inst().isShowing());
    SkillDetailUI& details = test.details;
    // With nothing but its id the record describes a skill not learnt yet, which is why the button
    // below teaches a new one.
    details.open(makeRecord({{"id", "k179"}}), {}, false);
    test.frames(12);
    test.settle();
    test.save("skill-details");
    EXPECT_EQ(test::textsIn(&details).find("惊鸿") == std::string::npos, false);
    std::vector<DisplayObject*> buttons;
    collect(details, "btnLearn", buttons);
    // at(0) throws if no button was found, which fails the test instead of reading past the end.
    test.tap(buttons.at(0));
    test.settle();
    EXPECT_EQ(test.said.back(), "学会了新的技能");
    EXPECT_EQ(test.role().state->num("xq"), 520);
    test.tap(test.tab("tabAssistent"));
    test.settle();
    test.frames(12);
    test.save("skills-assist");
    EXPECT_NE(test::textsIn(&test.window).find("回春术"), std::string::npos);
}

TEST(Skills, DontHideTheChoiceOfTalismansOrTheHotkeys) {
    Learner test;
    test.details.open(makeRecord({{"id", "k179"}, {"lvl", 5}, {"mlvl", 100}}), {}, false);
    test.frames(12);
    test.settle();
    ui::SelectItemDialog& choice = ui::SelectItemDialog::inst();
    choice.open("", "etc.lingfu", {}, {});
    // Opening the details again while the dialog stands over them must not bring them to the
    // front: the dialog has to remain the top window.
    test.details.open(makeRecord({{"id", "k179"}, {"lvl", 5}, {"mlvl", 100}}), {}, false);  // with a new list
    EXPECT_TRUE(choice.isTop());
    choice.hide();

    // They lie beneath the window out of which a skill is dragged.
    ui::MainUI::inst().hotkeyBar().show();
    // Gives the centre in the stage's coordinates, which press() and moveTo() are fed with. An
    // object at x 100 with a width of 40 gives 120.
    const auto middle = [&](DisplayObject& object) {
        const Rect place = object.boundsIn(&test.stage);
        return Point{place.x + place.width / 2, place.y + place.height / 2};
    };
    const Point from = middle(*test::firstIn<ui::TrickListItem>(test.details)->at(0));
    const Point to = middle(*test::firstIn<Clip>(*ui::MainUI::inst().iPanel, "h2"));
    // A drag is played in its parts: press on the trick, hold for 8 frames, move to the slot, let
    // go. Dropped on h2, the trick is stored under hotkey.2, and the details stay visible behind
    // it.
    test.press(from.x, from.y);
    test.frames(8);
    test.moveTo(to.x, to.y);
    test.release();
    EXPECT_EQ(core::Personality::inst().get("hotkey.2"), "k179.1");
    EXPECT_TRUE(test.details.visible());
}

TEST(Skills, AreLearntWithTheFourTextsOfTheRequest) {
    Learner test;
    // The skill is taken out of the role's book at the servers, and update() then makes the window
    // show the book without it, so that k178 can be learnt again.
    std::erase_if(test.role().state->list("skillbook")->items,
                  [](const Value& skill) { return skill["id"].view() == "k178"; });
    test.window.update();
    test.settle();
    std::vector<DisplayObject*> nodes;
    collect(test.window, "iconBg", nodes);
    // This must stop the test, since nodes[2] is read next without a check of its own.
    ASSERT_EQ(nodes.size(), 4u);
    test.tap(nodes[2]);
    test.frames(12);
    std::string sent;
    // The handler notes the frame and sends no answer, so nothing is learnt here. The whole frame
    // is compared below, and a change in the number or order of the texts shows at once.
    test.servers->replace(core::CsKeys::QCMD_LEARN_SKILL, [&](practice::Session& session, practice::Role&,
                                                              core::Packet&) { sent = test::hex(session.frame); });
    std::vector<DisplayObject*> buttons;
    collect(test.details, "btnLearn", buttons);
    test.tap(buttons.at(0));
    test.settle();
    EXPECT_EQ(sent, "00 0E 00 C6 04 6B 31 37 38 01 30 01 30 00");
}

TEST(Skills, OfBothSectsOfTheFactionCanBeSeenAndOneIsChosen) {
    Learner test;
    test.role().state->set("fmy", 1);
    test.window.update();
    test.settle();
    test.save("skills-sect");
    // Joins the sect's name and the number of its nodes, so one comparison covers both. For sect 1
    // that number is 19, the size of skillTree(1). The vectors are made anew for each call because
    // collect() appends.
    const auto shown = [&] {
        std::vector<DisplayObject*> names, nodes;
        collect(test.window, "fmy", names);
        collect(test.window, "iconBg", nodes);
        return dynamic_cast<TextField*>(names.at(0))->text() + std::to_string(nodes.size());
    };
    EXPECT_EQ(shown(), "青云剑宗19");
    std::vector<DisplayObject*> buttons;
    // The order of the names decides the indices: the button to the right comes first, the one
    // that selects second.
    for (const char* name : {"right_btn", "select_btn"}) collect(test.window, name, buttons);
    test.tap(buttons.at(0));
    // No settle() stands before this check: turning to the other sect has to work without waiting,
    // while choosing it goes through the servers.
    EXPECT_EQ(shown(), "天岚剑宗18");
    test.tap(buttons.at(1));
    test.settle();
    EXPECT_EQ(test.said.back(), "已启用");
    EXPECT_EQ(test.role().state->integer("fmy"), 5);
    test.window.hide();
    test.open(test.window);
    EXPECT_EQ(shown(), "天岚剑宗18") << "the servers name it first now";
}

TEST(Skills, ShowHowFarTheyHaveCome) {
    Learner test;
    // The third number is the frame at which the bar must stand. Full is 26, so 50 of 100 gives 26
    // * 50 / 100 = 13. With nothing needed, whether 0 or null, the bar stays at frame 1 whatever
    // has been gained.
    for (auto [exp, needed, state] :
         {std::tuple<Value, Value, int>(50, 100, 13), {100, 100, 26}, {0, 0, 1}, {7e9, {}, 1}}) {
        test.details.open(makeRecord({{"id", "k178"}, {"lvl", 1}, {"exp", exp}, {"uexp", needed}}), {}, false);
        test.frames(12);
        // Made anew in each round, as at(0) would otherwise still be the bar found in the first.
        std::vector<DisplayObject*> bars;
        collect(test.details, "expBar", bars);
        EXPECT_EQ(dynamic_cast<Clip*>(bars.at(0))->currentFrame(), state);
    }
    // The last case is still on display. Its 7e9 doesn't fit into 32 bits and must be written in
    // full, with the missing need as 0.
    EXPECT_NE(test::textsIn(&test.details).find("7000000000/0"), std::string::npos);
}

TEST(Skills, HaveATipAlsoWithAnIconOfTheirOwn) {
    Learner test;
    // The icon goes into the skill's definition before the details are opened, so that the list is
    // built with it.
    core::Defs::getDef("skill", "k179")->list("tricks")->get(0).record()->set("icon", "i31");
    test.details.open(makeRecord({{"id", "k179"}, {"lvl", 1}}), {}, false);
    test.frames(12);
    auto* trick = test::firstIn<tooltip::CellSprite>(*test::firstIn<ui::TrickListItem>(test.details));
    test.tap(trick->getImageSprite(0));
    test.settle();
    // The tip isn't part of the details, so the text is looked for in all the windows of the
    // manager.
    EXPECT_NE(test::textsIn(&coe::WindowManager::inst()).find("设置为快捷键"), std::string::npos);
}

TEST(Skills, SayWhatTheyDoLineByLine) {
    Learner test;
    for (int bonus : {0, 5}) {
        test.details.open(makeRecord({{"id", "k179"}, {"lvl", 1}, {"hurt", 9}, {"lhurt", bonus}, {"lhurt_p", bonus}}),
                          {}, false);
        test.frames(12);
        test.save("skill-bonus-" + std::to_string(bonus));
        std::vector<DisplayObject*> texts;
        // The texts are gathered in the order in which they should stand from top to bottom; the
        // attributes, the panel's last child, follow.
        for (const char* name : {"txtDesc", "txtDesc2"}) collect(test.details, name, texts);
        Container& panel = *texts.at(0)->parent();
        texts.push_back(panel.at(panel.count() - 1));  // its attributes
        double end = 0;
        for (DisplayObject* each : texts) {
            auto& text = dynamic_cast<TextField&>(*each);
            if (text.text().empty()) continue;
            // A text may begin no higher than the one before it ends: after one at y 10 with a
            // height of 20 the next needs y 30 or more. Empty texts are passed over and leave the
            // end where it was.
            EXPECT_GE(text.y(), end) << text.text();
            end = text.y() + text.textHeight();
        }
    }
}

TEST(Skills, AreTaughtByMastersOneByOneOrAllAtOnce) {
    Learner test;
    test.window.hide();
    ui::LearnSkillUI& lessons = ui::LearnSkillUI::inst();
    lessons.open("r5@1", "青松道人");
    test.settle();
    test.save("master-skills");
    EXPECT_NE(test::textsIn(&lessons).find("惊鸿剑"), std::string::npos);
    test.tap(test::buttonIn(&lessons, "一键学习"));
    test.settle();
    EXPECT_EQ(test.said.back(), "学会了新的技能");
    EXPECT_FALSE(lessons.isShowing()) << "it was the only one left";
}

TEST(Skills, ASectIsChosenAmongTwoOfTheFaction) {
    Learner test;
    test.window.hide();
    ui::SelectFamilyUI& choice = ui::SelectFamilyUI::inst();
    // Replaces the faction set by Learner, and must do so before the window is shown.
    mv::Player::inst().data()->set("faction", 2);
    choice.show();
    test.frames(12);
    test.save("select-sect");
    test.tap(test::buttonIn(&choice, "加入狂沙刀门"));
    EXPECT_EQ(test.said.back(), "确定加入狂沙刀门吗？");
    test.yes();
    // The window goes at once upon the confirmation; the role's sect is looked at after settle(),
    // when the servers have dealt with the request.
    EXPECT_FALSE(choice.isShowing());
    test.settle();
    EXPECT_EQ(test.role().state->integer("fmy"), 6);
}

TEST(Skills, OfPetsStandByTheirTypes) {
    Learner test;
    test.window.hide();
    ui::PetSkillUI& pet = ui::PetSkillUI::inst();
    pet.open("p1@u1", "小白");
    test.frames(12);
    test.settle();
    test.save("pet-skills");
    EXPECT_NE(test::textsIn(&pet).find("扑咬"), std::string::npos);
    EXPECT_TRUE(ui::SkillDetailUI2::inst().isShowing());
    // The change is handed straight to the window, without the servers, so the new 77 must be seen
    // without any waiting.
    pet.notifySkillChange(makeRecord({{"kid", "k601"}, {"lvl", 9}, {"xq", 77}, {"ctype", 1}}));
    EXPECT_NE(test::textsIn(&pet).find("77"), std::string::npos);
    test.session().sendJson(core::CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 1}, {"xq", 88}}));
    test.settle();
    EXPECT_NE(test::textsIn(&pet).find("88"), std::string::npos) << "it doesn't say whose they are";
    pet.hide();
    test.frames(12);
    EXPECT_FALSE(ui::SkillDetailUI2::inst().isShowing());
}
