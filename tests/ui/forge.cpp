/*
 * Works on equipment and gems in the forge windows and compares what the player is told with what
 * the practice server holds. Pieces are named by their rid, and the windows get records completed
 * for the player's role. Taps and dropped items start requests, and the tests let these settle
 * before reading messages, texts or server items. The last test slows the server down to catch a
 * window that goes on after its page has changed.
 */
#include <gtest/gtest.h>

#include "coe/DragDropEvent.h"
#include "core/Defs.h"
#include "mv/Player.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/build/BaoShiMakeUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/items.h"

using namespace stage;

namespace {

// Gives the player 70,000 money and a sword to work on. The sword is declared below the
// constructor but made before its body runs, so it can be filled in there. The id is copied to the
// client's player, so both sides mean the same role.
struct Smith : test::Play, test::Resources {
    Smith() {
        role().state->set("money", 70000);
        mv::Player::inst().data()->set("id", role().id);
        sword->set("pz", 2);
        ui::completeItem(sword, role().id);
    }
    // Opening takes some frames, so the parts of a window are looked for after these.
    void shown() {
        frames(12);
        settle();
    }
    // A control of the art, wherever it stands.
    DisplayObject* part(Container& in, const std::string& name) {
        // Hidden parts do not count, and neither does anything inside a hidden container. Null
        // means that nothing visible has the name, which the tests use to check that a control is
        // gone.
        if (auto* found = in.find(name); found && found->visible()) return found;
        for (int i = 0; i < in.count(); ++i)
            if (auto* inside = dynamic_cast<Container*>(in.at(i)); inside && inside->visible())
                if (DisplayObject* found = part(*inside, name)) return found;
        return nullptr;
    }
    void press(Container& in, const std::string& name) {
        tap(part(in, name));
        settle();
    }
    Ref<Record> sword = makeRecord({{"rid", "i12@2"}});
};

}  // namespace

TEST(Forge, RaisesStarsAndQualityAndLocksWhatItWashed) {
    Smith test;
    ui::EquipPromoteUI& forge = ui::EquipPromoteUI::inst();
    forge.open(test.sword);
    test.shown();
    test.save("forge-stars");
    test.tap(test::buttonIn(&forge, "冲星"));
    test.settle();
    EXPECT_EQ(test.said.back(), "冲星成功");
    // The line breaks on both sides make sure that the 2 stands alone and is not part of a longer
    // number.
    EXPECT_NE(test::textsIn(&forge).find("\n2\n"), std::string::npos);
    test.press(forge, "xilian");
    test.tap(test::buttonIn(&forge, "洗练"));
    test.settle();
    test.save("forge-washing");
    EXPECT_NE(test::textsIn(&forge).find("力量+"), std::string::npos);
    test.press(forge, "btnBuild");
    EXPECT_EQ(test.said.back(), "已锁定");
}

TEST(Forge, DrawsStarsOutOfOnePieceAndMeltsThemIntoAnother) {
    Smith test;
    ui::EquipPromoteUI& forge = ui::EquipPromoteUI::inst();
    const auto work = [&](const char* rid, const char* tab, const char* button) {
        // A new record is made from the rid on each call, so the second round on i2@5 does not
        // reuse the one changed by the first.
        Ref<Record> piece = makeRecord({{"rid", rid}});
        ui::completeItem(piece, test.role().id);
        forge.open(piece);
        test.shown();
        test.press(forge, tab);
        test.tap(test::buttonIn(&forge, button));
        test.settle();
        return test.said.back();
    };
    EXPECT_EQ(work("i2@5", "tilian", "提炼"), "提炼成功");
    EXPECT_EQ(practice::findItem(test.role(), "i2@5")->integer("xj"), 0);
    EXPECT_EQ(work("i2@5", "tilian", "提炼"), "这件装备没有可以提炼的属性");

    const auto melt = [&](const char* rid) {
        test.press(forge, "ronglian");
        // Stands for dragging: the drop event is built by hand and dispatched on a part inside the
        // window.
        coe::DragDropEvent::Drag drag{.source = &forge, .data = makeRecord({{"rid", rid}})};
        test.part(forge, "btnHelp")
            ->dispatch(make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, std::move(drag), true));
    };
    // Without material the smelting is refused, but the window stays open on i1@1, and melt() goes
    // on from there.
    EXPECT_EQ(work("i1@1", "ronglian", "熔炼"), "请先放入熔炼材料");
    melt("i55@101");
    test.settle();
    test.save("forge-smelting");
    test.tap(test::buttonIn(&forge, "熔炼"));
    test.settle();
    EXPECT_EQ(test.said.back(), "熔炼成功");
    EXPECT_EQ(practice::findItem(test.role(), "i1@1")->integer("xj"), 15);
    EXPECT_EQ(practice::findItem(test.role(), "i55@101"), nullptr);
}

TEST(Forge, PunchesLinksAndFillsHoles) {
    Smith test;
    practice::giveItems(test.role(), "i41", 1);
    // The server's own piece is prepared before the window opens on the sword with the same rid.
    practice::findItem(test.role(), "i12@2")
        ->set("details", makeRecord({{"embc", 1}, {"ems", makeList({"", "", "", ""})}, {"ltc", 0}}));
    ui::EmbedUI& holes = ui::EmbedUI::inst();
    holes.open(test.sword, test.role().id);
    test.shown();
    EXPECT_FALSE(test.part(holes, "mcLink0"));
    test.press(holes, "btnBuild1");
    // The link appears once btnBuild1 has been pressed. ASSERT is needed, as the next steps
    // dereference it.
    ASSERT_TRUE(test.part(holes, "mcLink0"));
    test.save("embedding");
    const Rect third = test.part(holes, "mcGrid2")->boundsIn(&test.stage);
    const uint32_t ground = test.picture()->pixel(static_cast<int>(third.x) + 10, static_cast<int>(third.y) + 10);
    // Compares the two outer colour bytes of a pixel 10 inside the corner; in a gray they are
    // nearly equal.
    EXPECT_NEAR(ground >> 16 & 0xFF, ground & 0xFF, 2) << "the holes are gray";
    test.press(*dynamic_cast<Container*>(test.part(holes, "mcLink0")), "btnBuild");
    EXPECT_FALSE(test.part(*dynamic_cast<Container*>(test.part(holes, "mcLink0")), "btnBuild"));

    // Into the first hole, and out again in the tip of the gem.
    coe::DragDropEvent::Drag drag{.source = &ui::MyItemsUI::inst(), .data = makeRecord({{"rid", "i41"}})};
    test.part(holes, "txtName")
        ->dispatch(make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, std::move(drag), true));
    test.settle();
    EXPECT_EQ(test.said.back(), "镶嵌成功");
    // Counted after the gem has gone in, so taking it out must give exactly one more.
    const int left = practice::findItem(test.role(), "i41")->integer("count");
    const Rect hole = test.part(holes, "btnBuild2")->boundsIn(&test.stage);
    const Rect first = test.part(holes, "btnBuild3")->boundsIn(&test.stage);
    // The place of the first hole is worked out from buttons 2 and 3, one step apart. With these
    // at 300 and 400 it would be 300 - 2 * 100 = 100, plus half a button's width, and 50 higher
    // up.
    test.tap(hole.x - 2 * (first.x - hole.x) + hole.width / 2, hole.y - 50);
    test.settle();
    test.save("embedded");
    // The button stands in the tip, outside the window of holes, so the search starts at the
    // window manager.
    test.tap(test::buttonIn(&coe::WindowManager::inst(), "取下"));
    test.settle();
    EXPECT_EQ(test.said.back(), "已取下");
    EXPECT_EQ(practice::findItem(test.role(), "i41")->integer("count"), left + 1);
}

TEST(Forge, MakesAllGemsThatItCan) {
    Smith test;
    ui::BaoShiMakeUI& gems = ui::BaoShiMakeUI::inst();
    gems.open(core::Defs::getInt("item", "i41", "btype") - 1);
    test.shown();
    test.save("gems");
    const size_t before = test.said.size();
    test.press(gems, "btnAll0");
    test.settle();
    EXPECT_EQ(practice::findItem(test.role(), "i41"), nullptr) << "nine were there";
    EXPECT_NE(test::textsIn(&gems).find("10,000"), std::string::npos);
    // Nine gems are used up with three messages, and 70,000 money falls to 10,000: three gems and
    // 20,000 a round.
    EXPECT_EQ(test.said.size() - before, 3u) << "the end is not told";
    // The balance changes on the server and is then told to the client, and the open window has to
    // follow without being opened again.
    practice::earn(test.role(), practice::Currency::money, 7);
    practice::tellBalance(test.session(), test.role(), practice::Currency::money);
    test.settle();
    EXPECT_NE(test::textsIn(&gems).find("10,007"), std::string::npos);

    // It doesn't go on with those of another kind.
    std::vector<std::string> used;
    // Agrees twice and refuses the third request, so a window that wrongly goes on would still
    // come to an end.
    test.servers->replace(core::CsKeys::QCMD_MAKE_EMB,
                          [&](practice::Session& session, practice::Role&, core::Packet& gem) {
                              used.push_back(gem.readString());
                              session.result(core::CsKeys::QCMD_MAKE_EMB, used.size() < 3 ? 0 : 1);
                          });
    test.session().faults.delay = 300;
    // Tapped without settling, unlike press(). The page must change while the first answer is
    // still held back by 300; then the one gem already sent is the last.
    test.tap(test.part(gems, "btnAll0"));
    gems.open(core::Defs::getInt("item", "i41", "btype"));
    test.advance(400);
    test.settle();
    EXPECT_EQ(used, std::vector<std::string>{"i41"});
}
