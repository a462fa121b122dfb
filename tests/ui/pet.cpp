/*
 * Plays the windows of pets and mounts against a practice server and compares their text with the
 * server's records and with the companion in the scene. The list comes first: its answer opens the
 * window of one animal beside it, and that window then asks for its own data. Most actions go
 * through buttons, while states that are hard to reach by play are pushed from the session or
 * written into the records. Delays and handlers that do not answer hold a window between request
 * and answer. Stable, the fixture, offers these steps and keeps the recorded frames.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "stage/loop/Clock.h"
#include "support/Figures.h"
#include "support/Journey.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/pet/EvolutionPanel.h"
#include "ui/pet/MountDetailUI.h"
#include "ui/pet/MountPetUI.h"
#include "ui/pet/PetDetailUI.h"
#include "ui/skill/PetSkillUI.h"

using namespace stage;
using core::CsKeys;

namespace {

struct Stable : test::Journey {
    explicit Stable(int width = 1280, int height = 720) : Journey(width, height) {}

    ui::MountPetUI& list = ui::MountPetUI::inst();
    ui::PetDetailUI& pet = ui::PetDetailUI::inst();
    ui::MountDetailUI& mount = ui::MountDetailUI::inst();

    void pets() {
        show([this] { list.showPets(); });
    }
    void mounts() {
        show([this] { list.showMounts(); });
    }
    // The frames give the windows time to move into place. The second settle is for what the first
    // answer sets off: the list opens the window of an animal, which sends a request of its own.
    void show(const std::function<void()>& act) {
        act();
        frames(12);
        settle();
        settle();
    }
    // The role must own that rid. Evolving changes it, from p1@u1 to p2@u1 for example, so the
    // record has to be looked up by the new one afterwards.
    Record& owned(const char* rid) { return *practice::findOwned(role(), practice::pets, rid); }
    Record& ridden(const char* rid) { return *practice::findOwned(role(), practice::mounts, rid); }
    // Presses what a window shows under a name.
    void pressIn(coe::Window& window, const char* name) {
        DisplayObject* control = test::seenIn(window, name);
        // A failed ASSERT leaves only this helper; the test itself goes on after the call.
        ASSERT_TRUE(control) << name;
        tap(control);
        settle();
    }
    std::string text(coe::Window& window, const char* name) {
        auto* field = dynamic_cast<TextField*>(test::seenIn(window, name));
        // A field that is missing must differ from one that is empty, since several tests expect
        // an empty text.
        return field ? field->text() : "(none)";
    }
    int state(coe::Window& window, const char* name) {
        return dynamic_cast<Clip&>(*test::seenIn(window, name)).currentFrame();
    }
    // The first pet, before so many more tries to evolve it.
    void readyToEvolve(int tries) {
        pets();
        pressIn(pet, "tabJinHua");
        practice::giveItems(role(), "i37", 30);
        // Written into the server's record, where a luck of 10 is the goal. With tries at 2 the
        // luck is 8, and the second try brings the new form. The 30 pills are far more than that
        // takes.
        owned("p1@u1").set("luck", 10 - tries);
    }
    // Which requests reached the servers.
    std::vector<std::string> sent;
    void record(int command) {
        // Nothing is answered here, so whatever waits for this command goes on waiting.
        servers->replace(command, [this](practice::Session& session, practice::Role&, practice::Packet&) {
            sent.push_back(test::hex(session.frame));
        });
    }
};

// As the windows of pets and mounts get it.
Ref<Record> withBars(const char* rid) {
    // Both bars are half full, 50 of 100 and 5 of 10, which the windows show as state 12 where a
    // full bar is state 25.
    return makeRecord({{"rid", rid}, {"pz_exp", 50}, {"m_pz_exp", 100}, {"luck", 5}, {"max", 10}});
}

}  // namespace

TEST(Pets, AreListedWithTheOneThatIsOut) {
    Stable test;
    // Done before the list opens, so that the selection falls on the pet that is out and not on
    // the first row.
    test.servers->land->accompany(test.role(), practice::pets, "p16");
    test.settle();
    test.pets();
    test.save("pets-list");
    EXPECT_EQ(test.pet.rid(), "p16@u1") << "the fourth of the list";
    EXPECT_NE(test::textsIn(&test.pet).find("云团兽"), std::string::npos);
    // A call changes neither the selection nor the other window.
    test.owned("p11@u1").set("back", 0);
    test.tap(test::sayingIn(test.list, "参战")->parent()->need<DisplayObject>("btnCall"));
    test.settle();
    EXPECT_EQ(test.pet.rid(), "p16@u1");
    ASSERT_TRUE(test.player().pet());
    EXPECT_EQ(test.player().pet()->iDefId, "p11");
    // What evolved, was renamed or fed stays where it was.
    test.list.showPets();
    test.settle();
    EXPECT_EQ(test.pet.rid(), "p16@u1");
    // The window of the pet belongs to the list and leaves with it, though only after some frames.
    test.list.hide(coe::Window::LEFT);
    test.frames(24);
    EXPECT_FALSE(test.pet.isShowing());
}

TEST(Pets, OpenNothingWhenTheirListComesTooLate) {
    Stable test;
    test.session().faults.delay = 300;
    test.list.showPets();
    // Lets the request meet the delay before that is lifted again. The advance of 500 further down
    // is longer than the 300, so the late answer does arrive within the test.
    test.frames(3);
    test.list.showMounts();
    test.session().faults.delay = 0;
    test.advance(500);
    test.settle();
    EXPECT_FALSE(test.pet.isShowing());
    EXPECT_TRUE(test.mount.isShowing());

    // The same with the list itself closed while its answer is under way: neither window may open.
    test.list.hide();
    test.session().faults.delay = 300;
    test.list.showPets();
    test.frames(3);
    test.list.hide();
    test.session().faults.delay = 0;
    test.advance(500);
    test.settle();
    EXPECT_FALSE(test.pet.isShowing() || test.mount.isShowing());
}

TEST(Pets, KeepUpWithQuickFingers) {
    Stable test;
    test.pets();
    // The window of the mount pushes that of the pet out, and that takes a moment.
    test.list.showMounts();
    // Waits only until the mount shows and does not settle, so that the way back begins while the
    // windows are still moving.
    test.until([&] { return test.mount.isShowing(); });
    test.list.showPets();
    test.settle();
    test.frames(12);
    EXPECT_TRUE(test.pet.isShowing());
    EXPECT_FALSE(test.mount.isShowing());
}

TEST(Pets, AreCalledInBytes) {
    Stable test;
    test.record(CsKeys::QCMD_CALL_BACK);
    test.record(CsKeys::QCMD_CALL_OUT);
    test.list.callBack(1, "p7@3");
    test.settle();
    test.list.callOut(2, "m1@3");
    test.settle();
    ASSERT_EQ(test.sent.size(), 2u);
    // The length 00 0A counts all ten bytes, 00 43 is the command, 01 the first argument, and 04
    // the length of the text p7@3. Calling out has one byte more in front of the text.
    EXPECT_EQ(test.sent[0], test::hex(test::bytes("00 0A 00 43 01 04 70 37 40 33")));
    EXPECT_EQ(test.sent[1], test::hex(test::bytes("00 0B 00 42 02 02 04 6D 31 40 33")));
}

TEST(Pets, ShowWhatTheServerSaysOfThem) {
    Stable test;
    test.pets();
    test.pet.open("p7@u1");
    test.settle();
    const auto tell = [&](const Ref<Record>& pet) {
        test.session().sendJson(CsKeys::ACMD_VIEW_PET, pet);
        test.settle();
    };
    Ref<Record> pet = withBars("p7@u1");
    // Fractions are cut and not rounded: 105.6 with a bonus of 12 becomes 105(+12), and 7.9
    // without one becomes 7. The other half of the experience is not sent and reads as 0.
    for (auto [key, value] : {std::pair<const char*, Value>("ll", 105.6), {"ll2", 12}, {"ds", 7.9}, {"exp", 1000000}})
        pet->set(key, value);
    tell(pet);
    EXPECT_EQ(test.text(test.pet, "txt_ll"), "105(+12)");
    EXPECT_EQ(test.text(test.pet, "txt_ds"), "7");
    EXPECT_EQ(test.state(test.pet, "loadBar"), 12);
    test.pressIn(test.pet, "tabShuXing");
    EXPECT_EQ(test.text(test.pet, "txtExp"), "1,000,000/0");
    EXPECT_EQ(test.text(test.pet, "txtName"), "雪灵狐");
    test.pressIn(test.pet, "tabJinHua");
    // Another bar under the same name: on this tab it stands for luck, 5 of 10, and before for
    // pz_exp, 50 of 100.
    EXPECT_EQ(test.state(test.pet, "loadBar"), 12);
    EXPECT_EQ(test.text(test.pet, "txt_xinYun"), "进化进度：5/10");
    EXPECT_EQ(test.text(test.pet, "name2_txt"), "五彩麒麟");
    EXPECT_EQ(core::Defs::getString("pet", "p7", "next"), "p52");
    // The ends of the bar: no luck is state 1, a max of 0 must not be divided by and also gives 1,
    // and 30 of 10 stays at the full 25.
    for (auto [luck, max, state] : {std::tuple(0, 10, 1), {5, 0, 1}, {10, 10, 25}, {30, 10, 25}}) {
        pet->set("luck", luck);
        pet->set("max", max);
        tell(pet);
        EXPECT_EQ(test.state(test.pet, "loadBar"), state) << luck << "/" << max;
    }
    // Another's news is not this one's.
    tell(makeRecord({{"rid", "p1@u1"}, {"luck", 1}}));
    EXPECT_EQ(test.text(test.pet, "name1_txt"), "雪灵狐");
    // The next pet is sent with nothing but its rid, and the fields must not keep what the last
    // one left in them.
    test.pet.open("p52@u1");
    tell(makeRecord({{"rid", "p52@u1"}}));
    EXPECT_EQ(test.text(test.pet, "txt_xinYun"), "");
    EXPECT_EQ(test.text(test.pet, "name2_txt"), "");
}

TEST(Pets, WakeAgain) {
    Stable test;
    test.pets();
    test.pet.open("p11@u1");
    test.settle();
    // Only the first digit is compared, as the seconds run on while the window opens.
    EXPECT_TRUE(test.text(test.pet, "txtStatus").starts_with("等待复活(2")) << test.text(test.pet, "txtStatus");
    test.save("pet-fallen");
    // drt is the time left in milliseconds: 9500 less the short wait is shown as 9, cut and not
    // rounded up.
    test.session().sendJson(CsKeys::ACMD_VIEW_PET, makeRecord({{"rid", "p11@u1"}, {"drt", 9500}, {"sta", 1}}));
    // A condition that never holds turns until into a plain wait of the given length.
    test.until([] { return false; }, 100);
    EXPECT_EQ(test.text(test.pet, "txtStatus"), "等待复活(9)");
    // Less than a second is one, and then the servers are asked.
    test.owned("p11@u1").set("back", 0);
    test.session().sendJson(CsKeys::ACMD_VIEW_PET, makeRecord({{"rid", "p11@u1"}, {"drt", 400}}));
    test.until([] { return false; }, 100);
    EXPECT_EQ(test.text(test.pet, "txtStatus"), "等待复活(1)");
    test.advance(2100);
    test.settle();
    EXPECT_EQ(test.text(test.pet, "txtStatus"), "");

    // Falls for another minute by the server's record; update makes the window ask and learn of
    // it.
    test.owned("p11@u1").set("back", Clock::wall() + 60000);
    test.pet.update();
    test.settle();
    EXPECT_EQ(test.text(test.pet, "txtCall"), "复活");
    test.pressIn(test.pet, "btnCall");
    EXPECT_EQ(test.said.back(), "它睁开了眼睛");
    EXPECT_EQ(test.text(test.pet, "txtCall"), "参战");
    EXPECT_EQ(test.text(test.pet, "txtStatus"), "");
    EXPECT_EQ(test.role().state->integer("xianbi"), 195);
}

TEST(Pets, ChangeByWhatOneDoesForThem) {
    Stable test;
    test.role().state->set("money", 100000);
    test.role().state->set("xq", 1000);
    test.pets();
    // This is the server's own record, so the reference shows each later change without another
    // lookup.
    Record& pet = test.owned("p1@u1");
    ASSERT_EQ(test.pet.rid(), "p1@u1");
    test.save("pet");

    // Food makes it grow, also in the scene.
    practice::giveItems(test.role(), "i34", 10);
    test.pressIn(test.pet, "btnWeiYang");
    test.save("pet-food");
    const int level = pet.integer("lvl");
    for (int i = 0; i < 3; ++i) {
        // Sent directly, in place of dragging food from the dialog three times.
        core::GameLine::inst().client().sendRequest(CsKeys::QCMD_USE_ITEM, 1, "p1@u1", "i34");
        test.settle();
    }
    EXPECT_GT(pet.integer("lvl"), level);
    // The companion in the scene has data of its own, which must follow the server's record as the
    // list does.
    EXPECT_EQ(test.player().pet()->data()->integer("lvl"), pet.integer("lvl"));
    EXPECT_NE(test::textsIn(&test.list).find(pet.get("lvl").str()), std::string::npos);
    ui::SelectItemDialog::inst().hide();

    test.pressIn(test.pet, "btnTiShengPinZhi");
    EXPECT_EQ(test.said.back(), "要为竹宝提炼精魄，提升它的品质吗？");
    test.yes();
    test.settle();
    EXPECT_EQ(pet.integer("pz_exp"), 100);
    EXPECT_EQ(test.text(test.pet, "pzProgress"), "100/200");

    // What the fox wears suits the panda, too.
    Record& fox = test.owned("p7@u1");
    EXPECT_EQ(fox.list("eqs")->size(), 10u);
    // Goes over a copy, because each answer takes an item out of the list that would otherwise be
    // walked through.
    for (const Value& item : std::vector<Value>(fox.list("eqs")->items)) {
        core::GameLine::inst().client().sendRequest(CsKeys::QCMD_TAKE_OFF, 1, "p7@u1", item["rid"].str());
        test.settle();
    }
    EXPECT_EQ(fox.list("eqs")->size(), 0u);
    test.pressIn(test.pet, "btnChangeEquip");
    EXPECT_EQ(pet.list("eqs")->size(), 10u);
    test.save("pet-dressed");

    test.pressIn(test.pet, "tabbless");
    // Kept as numbers before the presses, since the record changes under its reference. A blessing
    // then adds 50 to the one, and strength adds 10 to the other.
    const int aim = pet.integer("mz_zz"), all = pet.integer("at_zz");
    test.pressIn(test.pet, "btn_mz");
    EXPECT_EQ(pet.integer("mz_zz"), aim + 50);
    EXPECT_EQ(test.text(test.pet, "txtmz_m"), std::to_string(aim + 50) + "/900");
    test.save("pet-blessing");
    test.pressIn(test.pet, "tabShuXing");
    test.pressIn(test.pet, "btnAdd_at_zz");
    test.pressIn(test.pet, "btnUpgradeMaxMp");
    EXPECT_EQ(pet.integer("at_zz"), all + 10);
    EXPECT_EQ(pet.integer("mana"), 10);
    test.save("pet-strength");
    test.pressIn(test.pet, "tabXinXi");
    test.save("pet-information");
}

TEST(Pets, EvolveIntoAnotherAndLeave) {
    Stable test;
    test.pets();
    test.pressIn(test.pet, "tabJinHua");
    // The bag holds no pill yet, so the first press is refused with a hint where to buy one.
    test.pressIn(test.pet, "evolutionBtn");
    EXPECT_EQ(test.said.back(), "没有化形丹，货郎小满那里有卖");
    practice::giveItems(test.role(), "i37", 3);
    for (int i = 0; i < 3; ++i) test.pressIn(test.pet, "evolutionBtn");
    test.save("pet-evolution");
    // The three pills were enough for the three tries before; the next one is made with checkpoint
    // pressed and no further pill given.
    test.pressIn(test.pet, "checkpoint");
    test.pressIn(test.pet, "evolutionBtn");
    test.settle();
    EXPECT_EQ(test.said.back(), "进化成功，它化为大竹宝");
    EXPECT_EQ(test.pet.rid(), "p2@u1") << "the window goes on with the new form";
    EXPECT_EQ(test.text(test.pet, "name1_txt"), "大竹宝");
    EXPECT_EQ(test.player().pet()->iDefId, "p2");

    test.pressIn(test.pet, "tabChongWu");
    test.pressIn(test.pet, "btnDismiss");
    EXPECT_EQ(test.said.back(), "确定要让大竹宝离开吗？离开后不会再回来。");
    test.yes();
    // Settles twice, as the list is asked for again after the pet has left and then has to select
    // another.
    test.settle();
    test.settle();
    EXPECT_FALSE(test.player().pet());
    EXPECT_EQ(practice::ownedBy(test.role(), practice::pets).size(), 3u);
    EXPECT_EQ(test.pet.rid(), "p7@u1") << "who stands there now";
}

TEST(Pets, EvolveOnceUnderAFingerThatHolds) {
    Stable test;
    test.readyToEvolve(2);
    const auto left = [&] { return practice::findItem(test.role(), "i37")->integer("count"); };
    DisplayObject* button = test::seenIn(test.pet, "evolutionBtn");
    // The button is held down here and not tapped. While held it tries again by itself, so from a
    // luck of 8 it takes two pills to reach p2.
    test.press(button);
    EXPECT_TRUE(test.until([&] { return test.pet.rid() == "p2@u1"; }));
    // Two more seconds of holding, in which the new form must not be tried on.
    test.until([] { return false; }, 2000);
    test.release();
    test.settle();
    EXPECT_EQ(left(), 28) << "two for the first form, none for the next";
    test.pressIn(test.pet, "evolutionBtn");
    EXPECT_EQ(left(), 27) << "a new press is for the new form";
}

TEST(Pets, EvolveUnseen) {
    Stable test;
    test.readyToEvolve(1);
    // Holds the answer back, so that the window can be closed between the request and the
    // evolution it brings.
    test.session().faults.delay = 300;
    test.tap(test::seenIn(test.pet, "evolutionBtn"));
    test.until([] { return false; }, 100);
    test.pet.hide();
    test.session().faults.delay = 0;
    test.until([&] { return test::sayingIn(test.list, "大竹宝"); });
    EXPECT_TRUE(test::sayingIn(test.list, "大竹宝")) << "the list knows";
    EXPECT_FALSE(test.pet.isShowing()) << "he has closed it";
    test.pet.open("p2@u1");
    test.settle();
    // While it is asked which one that is now, a finger that still holds the button does nothing.
    test.settle();
    // With the list left unanswered, the window cannot learn what its pet has become, and the
    // moment in between lasts as long as the test needs.
    test.record(CsKeys::QCMD_MY_PETS);
    // One short of 10, so the next press evolves p2 and the one after falls into that moment.
    test.owned("p2@u1").set("luck", 9);
    test.pressIn(test.pet, "evolutionBtn");
    const size_t said = test.said.size();
    test.pressIn(test.pet, "evolutionBtn");
    EXPECT_EQ(test.said.size(), said);
}

TEST(Pets, EvolveBesideTheListOfMounts) {
    Stable test;
    test.readyToEvolve(1);
    // Without a mount to select, the list of mounts opens no window that would push out the pet's,
    // and its button can still be pressed.
    practice::ownedBy(test.role(), practice::mounts).items.clear();
    test.mounts();
    test.pressIn(test.pet, "evolutionBtn");
    test.settle();
    EXPECT_EQ(test.pet.rid(), "p2@u1");
    EXPECT_EQ(test.text(test.pet, "name1_txt"), "大竹宝");
    EXPECT_FALSE(test.list.modalWaiting());
}

TEST(Pets, AreLeftAloneUntilTheyAreKnown) {
    Stable test;
    test.pets();
    // QCMD_VIEW_PET without an answer keeps the window waiting; the others are recorded to show
    // that none of them is sent meanwhile.
    for (int command : {CsKeys::QCMD_VIEW_PET, CsKeys::QCMD_USE_ITEM, CsKeys::QCMD_AUTO_EQUIP, CsKeys::QCMD_CALL_BACK,
                        CsKeys::QCMD_CALL_OUT, CsKeys::QCMD_MAKE_PET})
        test.record(command);
    test.pet.open("p7@u1");
    test.settle();
    // Opening has sent a request of its own, which must not count as one from the buttons.
    test.sent.clear();
    EXPECT_TRUE(test.pet.modalWaiting());
    // The cover aside.
    for (const char* name : {"btnCall", "btnWeiYang", "btnDismiss", "btnChangeEquip", "btnTiShengPinZhi"}) {
        // Sent straight to the button, since the cover would catch a tap and the handlers would
        // never be put to the test.
        test::seenIn(test.pet, name)->dispatch(core::EventConfig::CLICK);
    }
    const coe::DragDropEvent::Drag food{.source = &ui::MyItemsUI::inst(), .data = makeRecord({{"rid", "i34"}})};
    test.pet.dispatch(make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, food));
    test.settle();
    EXPECT_TRUE(test.sent.empty());
    EXPECT_TRUE(test.said.empty());
    // Once the line is cut no answer can come, so the cover has to go.
    test.cutLine();
    EXPECT_FALSE(test.pet.modalWaiting());
}

TEST(Pets, HaveSkillsAndPathsOfTheirOwn) {
    Stable test;
    test.role().state->set("xq", 1000);
    test.pets();
    test.pressIn(test.pet, "btnSkill");
    test.frames(12);
    test.settle();
    EXPECT_NE(test::textsIn(&ui::PetSkillUI::inst()).find("扑咬"), std::string::npos);
    test.save("pet-skills");
    test.press("btnUpgrade");
    EXPECT_EQ(test.said.back(), "升级成功");
    // Read from the server's record and not from the window, so it shows that the upgrade was
    // really booked.
    EXPECT_EQ((*test.owned("p1@u1").list("skills")).get(0)["lvl"].integer(), 4);
}

TEST(Mounts, AreRiddenFlownAndTransformed) {
    Stable test;
    test.role().state->set("money", 100000);
    test.mounts();
    test.save("mounts-list");
    ASSERT_EQ(test.mount.rid(), "m1@u1");
    // This mount is being ridden from the start, so its button offers to get off.
    EXPECT_EQ(test.text(test.mount, "txtCall"), "下马");
    EXPECT_FALSE(test::seenIn(test.mount, "btnBianShen"));
    const int dodge = test.ridden("m1@u1").integer("sb_zz");
    test.pressIn(test.mount, "btnAdd_sb_zz");
    EXPECT_EQ(test.ridden("m1@u1").integer("sb_zz"), dodge + 20);

    test.mount.open("m9@u1");
    test.settle();
    test.pressIn(test.mount, "btnCall");
    ASSERT_TRUE(test.player().mount());
    EXPECT_EQ(test.player().mount()->iDefId, "m9");
    test.save("mount");
    EXPECT_EQ(test.text(test.mount, "txt"), "变身");
    test.pressIn(test.mount, "btnBianShen");
    EXPECT_EQ(test.text(test.mount, "txt"), "恢复");
    EXPECT_EQ(test.player().mount()->data()->integer("bs"), 1);
    test.advance(500);
    test.save("mount-transformed");

    test.pressIn(test.mount, "tabZhuFu");
    EXPECT_EQ(test.text(test.mount, "txtat"), "40");
    test.save("mount-blessing");
    test.pressIn(test.mount, "tabJinHua");
    EXPECT_EQ(test.text(test.mount, "txt_at2_zz"), "") << "it has no next form";
    test.mount.open("m1@u1");
    test.settle();
    EXPECT_EQ(test.text(test.mount, "txt_at2_zz"), "800->1000");
    EXPECT_EQ(test.text(test.mount, "txt_xinYun"), "0/10");
    test.save("mount-evolution");
    // Goes back from a mount with a next form to one without, to see that 800->1000 does not stay
    // behind.
    test.mount.open("m9@u1");
    test.settle();
    EXPECT_EQ(test.text(test.mount, "txt_at2_zz"), "");
}

TEST(PetImages, FitTheirBoxEachWayByItself) {
    Stable test;
    // 120 wide and 190 high for a box of 200 by 170. The width fits and keeps scale 1; the height
    // is too large and gets 170 / 190 = .8947.
    const std::vector<jta::Frame> frames{test::block(-60, -180, 120, 190)};
    test::setFigure("pet/p900", {{.index = 0, .directions = {{4, frames}}}});
    auto image = make<ui::PetImage>(200, 170);
    test.put(image);
    image->setDefId("p900");
    auto& container = dynamic_cast<Container&>(*image->at(0));
    // The figure arrives some time after setDefId, and until then the scale is still 1.
    ASSERT_TRUE(test.until([&] { return container.scaleY() != 1; }));
    EXPECT_EQ(container.scaleX(), 1);
    EXPECT_NEAR(container.scaleY(), .8947, .0001);
    // Its middle is that of the box.
    const Rect seen = image->boundsIn(image.get());
    EXPECT_NEAR(seen.x + seen.width / 2, 100, 1);
    EXPECT_NEAR(seen.y + seen.height / 2, 85, 1);
    // A small one is as large as there is room for, in its own shape.
    test::setFigure("pet/p901", {{.index = 0, .directions = {{4, {test::block(-50, -90, 100, 100)}}}}});
    image->setDefId("p901");
    ASSERT_TRUE(test.until([&] { return container.scaleY() > 1; }));
    EXPECT_NEAR(container.scaleX(), 1.7, .0001);
    EXPECT_NEAR(container.scaleY(), 1.7, .0001);
}

TEST(Pets, FirstComeToBeginnersForAQuest) {
    Stable test;
    practice::Role beginner{.id = "u9", .name = "阿青"};
    EXPECT_EQ(practice::ownedBy(beginner, practice::pets).size(), 0u);
    EXPECT_EQ(practice::companionsOf(beginner).str("pet"), "");

    // The role of this fixture starts with pets, so both they and the note of which one is out are
    // taken away to make it a beginner.
    practice::ownedBy(test.role(), practice::pets).items.clear();
    practice::companionsOf(test.role()).set("pet", "");
    test.role().state->set("quests", makeRecord({{"t2", -1}}));
    practice::giveItems(test.role(), "i52", 2);
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_TOUCH_NPC, "r2@1", "quest", "arg", "t4");
    test.settle();
    ASSERT_EQ(practice::ownedBy(test.role(), practice::pets).size(), 1u);
    EXPECT_TRUE(test.owned("p1@u1").integer("lvl"));
}

// Each answer once with every field of another type or size than it has.
TEST(Pets, StandAnyNonsense) {
    Stable test;
    test.mounts();
    test.pets();
    // One value for each way to be wrong: empty, negative, too large for an int, text with markup,
    // a truth value, lists and a record.
    const Value wild[] = {
        {}, -1, 1e300, "宝<b>&", true, makeList({}), makeList({1, "p1", {}}), makeRecord({{"id", 1}})};
    for (const Value& value : wild) {
        // The rid stays right, because a window ignores news of any other animal and the wild
        // fields would never be read.
        Ref<Record> pet = makeRecord({{"rid", test.pet.rid()}}), mount = makeRecord({{"rid", "m1@u1"}});
        for (const char* key :
             {"name", "drt", "sta",  "jm_sh", "ll", "ll2",  "pz",    "lvl", "pz_exp", "m_pz_exp", "zz",
              "mhp",  "exp", "uexp", "dh",    "wh", "atsd", "at_zz", "eqs", "luck",   "max",      "bs"}) {
            pet->set(key, value);
            mount->set(key, value);
        }
        // Set after the loop, which had put the bare value there; a list with wild entries gets
        // further into the code that reads equipment.
        pet->set("eqs", makeList({value, makeRecord({{"rid", value}})}));
        test.session().sendJson(CsKeys::ACMD_VIEW_PET, pet);
        const Ref<Record> one = makeRecord({{"rid", value}, {"name", value}, {"lvl", value}, {"pz", value}});
        // Each list comes once as the wild value itself and once as a proper list with wild
        // entries.
        for (const Value& ns : {value, Value(makeList({value, one}))}) {
            test.session().sendJson(CsKeys::ACMD_MY_PETS, makeRecord({{"ns", ns}}));
            test.session().sendJson(CsKeys::ACMD_MY_MOUNTS, makeRecord({{"ns", ns}}));
        }
        test.settle();
        // Opened before its answer is pushed, since the window takes only news of the mount it
        // shows.
        test.mount.open("m1@u1");
        test.session().sendJson(CsKeys::ACMD_VIEW_MOUNT, mount);
        test.settle();
        // Ends each round with a proper list and a known pet, so that the next round takes a
        // usable rid from the window.
        test.pets();
        test.pet.open("p1@u1");
        test.settle();
    }
    // Errors gather over all the rounds, so a single check at the end covers every value.
    EXPECT_TRUE(test.errors.empty());
}
