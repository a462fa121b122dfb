// The nation's page, the armies of its officers, and its dialogs.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/Player.h"
#include "support/NationHost.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/nation/ChaXunUI.h"
#include "ui/nation/FaFangUI.h"
#include "ui/nation/NationDialogs.h"
#include "ui/nation/RenZhiUI.h"
#include "ui/nation/SoldierView.h"
#include "ui/nation/UserSearch.h"

using namespace stage;
using namespace ui::nation;
using core::CsKeys;

namespace {

using Frames = std::vector<std::string>;

// The name is the id with an n before it, so s1 is seen on the screen as ns1, which is what later
// tests search for. Soldiers are made by the same function but without soldiers of their own, so
// the recursion ends after one level.
Ref<Record> person(const std::string& id, std::initializer_list<const char*> soldiers = {}) {
    auto army = make<List>();
    for (const char* soldier : soldiers) army->add(person(soldier));
    return makeRecord({{"id", id}, {"na", "n" + id}, {"lv", 9}, {"fct", 1}, {"sex", 2}, {"sols", army}});
}

// The king is spread over fields of the nation itself, while the others are records in lists. m2
// stands both among the king's soldiers and among the ministers on purpose, to settle which post
// wins. Each call builds a new record, so a test may change its own freely.
Ref<Record> aNation() {
    return makeRecord({{"na", "仙界"},
                       {"mny", 0},
                       {"kid", "k"},
                       {"kna", "nk"},
                       {"klv", 60},
                       {"kfct", 1},
                       {"ksex", 1},
                       {"sols", makeList({person("s1"), person("m2")})},
                       {"prms", makeList({person("m1", {"s2"}), person("m2")})},
                       {"gens", makeList({person("g1"), person("g2"), person("g3", {"s3", "s4"})})}});
}

// Opens the nation's page for a player with the given id, with servers that answer from the record
// held here. A test that changes or replaces that record shows the change to the page with its
// next request, usually by calling refresh and then settle. The counter tells how often the page
// has asked.
struct Citizen : test::Play, test::Resources {
    explicit Citizen(const char* id = "u1", int width = 1280, int height = 720) : Play(width, height) {
        // The id has to be set before the page opens, because the page works out from it which
        // post the player holds.
        mv::Player::inst().data()->set("id", id);
        nation = aNation();
        // The handler reads the member when a request comes in rather than keeping a copy, so
        // replacing the nation later is enough to change the answer.
        servers->replace(CsKeys::QCMD_NATION_INFO, [this](practice::Session& session, practice::Role&, core::Packet&) {
            ++asked;
            session.sendJson(CsKeys::ACMD_NATION_INFO, nation);
        });
        open(host);
    }
    // The frames that the servers get of such a request from now on.
    Frames& framesOf(int command, int code = 0) {
        // The command and the code are copied into the handler, which runs long after this call
        // has returned. The reference handed out stays valid when other commands are added, since
        // a std::map doesn't move its entries. A second call for the same command changes the
        // answer but keeps the frames already collected.
        servers->replace(command, [=, this](practice::Session& session, practice::Role&, core::Packet&) {
            frames_[command].push_back(test::hex(session.frame));
            session.result(command, code, code ? "不行" : "");
        });
        return frames_[command];
    }
    // From now on each search gets this same list, whatever name was asked for, so picking the
    // right person is left to the client. The id is the name with id before it: Ann becomes idAnn.
    void find(std::initializer_list<const char*> names) {
        auto users = make<List>();
        for (const char* name : names) users->add(makeRecord({{"i", std::string("id") + name}, {"n", name}}));
        servers->replace(CsKeys::QCMD_FIND_USER, [users](practice::Session& session, practice::Role&, core::Packet&) {
            session.sendJson(CsKeys::ACMD_FIND_USERS, makeRecord({{"es", users}}));
        });
    }
    void write(coe::Window& window, const char* field, const std::string& text) {
        tap(test::controlIn(window, field));
        type(text);
    }
    // The name must belong to a text field in the host; the result of the cast is used without a
    // check.
    std::string text(const char* name) { return dynamic_cast<TextField*>(test::controlIn(host, name))->text(); }
    bool sees(const char* name) { return test::seenIn(stage, name); }

    test::NationHost& host = test::NationHost::inst();
    Ref<Record> nation;
    int asked = 0;

private:
    std::map<int, Frames> frames_;
};

}  // namespace

TEST(Nation, KnowsEverybodysPost) {
    const Value nation = aNation();
    // The first entry spells out std::pair because the type of the whole list is deduced from it;
    // the bare braces after it can't be deduced.
    for (const auto& [id, post] : {std::pair("k", Post::king),
                                   {"s1", Post::soldier},
                                   {"m2", Post::soldier},  // the king's soldiers come first
                                   {"m1", Post::minister},
                                   {"s2", Post::soldier},
                                   {"g3", Post::general},
                                   {"s4", Post::soldier},
                                   {"x", Post::commoner},
                                   {"", Post::commoner}})
        EXPECT_EQ(postOf(nation, id), post) << id;
    // An army that is a number instead of a list, in a nation that names no king, must count as
    // nobody rather than upset the search.
    EXPECT_EQ(postOf(makeRecord({{"sols", 3}}), "k"), Post::commoner);
}

TEST(Nation, OffersWhatThePlayersPostAllows) {
    Citizen test("k");
    test.save("nation");
    EXPECT_EQ(test.text("guKu_txt"), "0");
    EXPECT_EQ(test.text("guanZhi_txt"), "帝君");
    Record& player = *mv::Player::inst().data();
    struct Case {
        const char *id, *king, *minister, *general;  // what the menus of the seats offer beside the usual
        bool resigns, manages;
    };
    // One row for each viewer. The king may dismiss and appoint at both kinds of seat, a minister
    // may only dismiss generals, and the rest get nothing extra. A soldier can resign but not
    // manage, and a stranger can do neither.
    for (const Case& one : {Case{"k", "弹劾 军队", "罢免 任命 军队", "罢免 任命 军队", true, true},
                            {"m1", "弹劾 军队", "军队", "罢免 军队", true, true},
                            {"g1", "弹劾 军队", "军队", "军队", true, true},
                            {"s1", "弹劾 军队", "军队", "军队", true, false},
                            {"x", "弹劾 军队", "军队", "军队", false, false}}) {
        SCOPED_TRACE(one.id);
        player.set("id", one.id);
        // Changing the id alone doesn't redraw anything; the refresh makes the page judge the
        // player's post again.
        test.host.page.refresh();
        test.settle();
        // Looks among the neighbours of gridView and reads the visible flag, since a button that
        // isn't offered is still there, only hidden.
        const auto shown = [&](const char* button) {
            const DisplayObject* found =
                dynamic_cast<Container*>(test::controlIn(test.host, "gridView")->parent())->need<DisplayObject>(button);
            return found->visible();
        };
        EXPECT_EQ(shown("guiTian_btn"), one.resigns);
        EXPECT_EQ(shown("guanLi_btn"), one.manages);
        // Seat 0 of the ministers is m1 and seat 0 of the generals is g1, the first in their
        // lists. So the viewers m1 and g1 also open the menu on themselves.
        for (const auto& [seat, menu] :
             {std::pair("s1_king", one.king), {"s1_minister0", one.minister}, {"s1_general0", one.general}}) {
            test.press(seat);
            const std::string buttons = test::buttonsIn(&coe::WindowManager::inst());
            // Only the end of the menu is compared, so entries before the private chat may change
            // without breaking this.
            EXPECT_TRUE(buttons.ends_with("私聊 " + std::string(menu))) << seat << ": " << buttons;
            // A tap in the far corner, away from the menu, puts it away before the next seat is
            // pressed.
            test.tap(1270, 700);
        }
    }
}

TEST(Nation, WithoutAnybodyHasEmptySeats) {
    Citizen test;
    // Neither a king nor any list is in this record. The page has to hide the seats, and not fail
    // on what is missing.
    test.nation = makeRecord({{"na", "仙界"}, {"mny", 70}});
    test.host.page.refresh();
    test.settle();
    EXPECT_EQ(test.text("guKu_txt"), "70");
    EXPECT_EQ(test.text("guanZhi_txt"), "平民");
    EXPECT_FALSE(test.sees("s1_king"));
    EXPECT_FALSE(test.sees("s1_general7"));
}

TEST(Nation, KeepsWhomAnOpenMenuIsAbout) {
    Citizen test("k");
    test.press("s1_minister0");
    test.nation->set("prms", makeList({person("m9")}));
    // The server sends this without being asked, while the menu about m1 is still open and the
    // seat already belongs to m9. The dialog opened from the menu must nevertheless name m1, or
    // the king would dismiss the wrong man.
    test.session().sendJson(CsKeys::ACMD_NATION_INFO, test.nation);
    test.settle();
    test.press("nation_ba_mian");
    EXPECT_NE(test::textsIn(&BaMianUI::inst()).find("nm1[大臣]"), std::string::npos);
    // The second one whom the dialog is given is the one who goes.
    BaMianUI::inst().setData(Post::soldier, "ns1", "s1");
    test.settle();
    test.save("nation-dismiss");
    Frames& frames = test.framesOf(CsKeys::QCMD_NATION_RECALL);
    const int asked = test.asked;
    test.press("queDing_btn");
    // The first two bytes are the length of the whole frame, 7, and the next two the command. Then
    // comes the id as a string with its length in front: 02 73 31 is s1.
    EXPECT_EQ(frames, Frames{"00 07 00 55 02 73 31"});
    EXPECT_FALSE(BaMianUI::inst().isShowing());
    // A dismissal that succeeded makes the page fetch the nation again, once.
    EXPECT_EQ(test.asked, asked + 1);
}

TEST(Nation, ArmiesFollowItsRecord) {
    Citizen test("m1");
    SoldierView& army = SoldierView::inst();
    // The seats are numbered through: with the king at 0 and the two ministers after him, the
    // third general is 5.
    army.setData(test.nation, 5);  // of the third general
    test.settle();
    test.save("nation-army");
    EXPECT_NE(test::textsIn(&army).find("ns4"), std::string::npos);
    // Another general with other soldiers takes the same seat while the window is open. It follows
    // the seat, not the man: ns4 has to go and ns8 to appear.
    test.nation->set("gens", makeList({person("g1"), person("g2"), person("g9", {"s8"})}));
    test.host.page.refresh();
    test.settle();
    EXPECT_EQ(test::textsIn(&army).find("ns4"), std::string::npos);
    // A minister leads the generals' armies, not the king's.
    const auto menuOf = [&](const char* soldier) {
        // Reads the menu of a soldier and closes it with a tap in the corner, so that the next
        // call starts without one.
        test.press(soldier);
        std::string buttons = test::buttonsIn(&coe::WindowManager::inst());
        test.tap(1270, 700);
        return buttons;
    };
    EXPECT_TRUE(menuOf("ns8").ends_with("罢免 任命"));
    army.setData(test.nation, 0);
    test.settle();
    // Ending with the private chat means that nothing for dismissing or appointing follows it.
    EXPECT_TRUE(menuOf("ns1").ends_with("私聊"));
}

TEST(Nation, LogIsLeafedThrough) {
    Citizen test;
    int entries = 45;
    Frames asked;
    // The handler holds the locals by reference, so setting entries below changes the total in the
    // next answer. It echoes the first byte of the request as the place where the page begins.
    test.servers->replace(CsKeys::QCMD_NATION_LOGS, [&](practice::Session& session, practice::Role&,
                                                        core::Packet& request) {
        asked.push_back(test::hex(session.frame));
        const Value page =
            makeRecord({{"logs", makeList({"甲", "<b>乙"})}, {"total", entries}, {"from", request.readUnsignedByte()}});
        session.sendJson(CsKeys::ACMD_NATION_LOGS, page);
        session.sendJson(CsKeys::ACMD_NATION_LOGS, page);  // a repetition changes nothing
    });
    ChaXunUI& log = ChaXunUI::inst();
    test.open(log);
    // Entries are joined by a carriage return, and markup inside one is shown as plain text.
    EXPECT_NE(test::textsIn(&log).find("甲\r<b>乙"), std::string::npos);
    // Opening the window has already asked for the first page, and that request shouldn't be
    // counted.
    asked.clear();
    test.press("right_btn");
    // The second page begins at entry 20, which is 14 in hexadecimal; the last byte is the same
    // 20, the length of a page.
    EXPECT_EQ(asked, Frames{"00 06 00 5B 14 14"});
    const auto jump = [&](const std::string& page) {
        auto* field = dynamic_cast<TextField*>(test::controlIn(log, "current_txt"));
        field->setText(page);
        test.press("tiaoZhuan_btn");
        // Skips the length and the command, four bytes of three characters each, and leaves the
        // two bytes that tell the page.
        return asked.back().substr(12);
    };
    // 45 entries at 20 a page make 3 pages, so a jump to 7 ends on the third, which begins at 40,
    // or 28 in hexadecimal.
    EXPECT_EQ(jump("7"), "28 14");
    test.press("right_btn");
    EXPECT_EQ(asked.back().substr(12), "28 14");
    // Zero and what isn't a number both lead to the first page.
    EXPECT_EQ(jump("0"), "00 14");
    EXPECT_EQ(jump("x"), "00 14");
    // One byte tells where a page begins, so that there are 13.
    entries = 1000;
    // The dialog learns of the new total only with an answer, so one page has to be fetched before
    // the jump.
    test.press("right_btn");
    // 1000 entries would make 50 pages, but the fiftieth would begin at 980. The last start that
    // is a multiple of 20 and fits into a byte is 240, or F0, which is page 13.
    EXPECT_EQ(jump("50"), "F0 14");
    entries = 0;
    log.reflush();
    test.settle();
    EXPECT_EQ(dynamic_cast<TextField*>(test::controlIn(log, "total_txt"))->text(), "0");
    EXPECT_EQ(jump("3"), "00 14");
}

TEST(Nation, AppointsWhoIsCalledExactlySo) {
    Citizen test("k");
    Frames& frames = test.framesOf(CsKeys::QCMD_NATION_APPOINT);
    RenZhiUI& dialog = RenZhiUI::inst();
    const auto appoint = [&](const std::string& name) {
        dialog.open(Post::general);
        test.settle();
        test.write(dialog, "playerName", name);
        test.press("queDing_btn");
    };
    // Anna comes first and begins with the same letters, so taking the first hit or comparing only
    // the beginning would appoint the wrong one.
    test.find({"Anna", "Ann"});
    appoint("Ann");
    // What is sent is the id from the search, idAnn with its length 5, not the typed name.
    EXPECT_EQ(frames, Frames{"00 0B 00 54 02 05 69 64 41 6E 6E"});
    EXPECT_FALSE(dialog.isShowing());
    appoint("An");
    EXPECT_EQ(test.said.back(), "没有叫这个名字的玩家，请检查名字");
    EXPECT_TRUE(dialog.isShowing());
    test.save("nation-appoint");

    // A new record leaves the chosen post alone.
    test.host.page.refresh();
    test.settle();
    EXPECT_NE(test::textsIn(&dialog).find("将军"), std::string::npos);

    // Neither a refused search nor a closed dialog appoints anybody later.
    test.servers->lines[0]->faults[CsKeys::QCMD_FIND_USER] = practice::Fault::refuse;
    // After a refusal the dialog must stop waiting, or it would stay blocked for another try.
    appoint("Ann");
    EXPECT_FALSE(dialog.modalWaiting());
    // The answer is held back so that the dialog can be closed while it still waits.
    test.session().faults.delay = 1000;
    appoint("Ann");
    EXPECT_TRUE(dialog.modalWaiting());
    dialog.hide();
    test.session().faults.delay = 0;
    // The condition never holds, so this simply lets 2000 pass, twice the delay, before the next
    // answer is sent.
    test.until([] { return false; }, 2000);
    // An answer that nobody waits for any more. It names Ann exactly, so a search that outlived
    // the dialog would appoint her now.
    test.session().sendJson(CsKeys::ACMD_FIND_USERS,
                            makeRecord({{"es", makeList({makeRecord({{"i", "idAnn"}, {"n", "Ann"}})})}}));
    test.settle();
    EXPECT_EQ(frames.size(), 1u);
}

TEST(Nation, AllotsToGroupsAndToOne) {
    Citizen test("k");
    Frames& frames = test.framesOf(CsKeys::QCMD_NATION_ALLOT);
    FaFangUI& dialog = FaFangUI::inst();
    // An empty name stands for a whole group, where there is no field to fill in.
    const auto allot = [&](const char* target, const std::string& name) {
        test.open(dialog);
        test.press("type");
        test.press(target);
        if (!name.empty()) test.write(dialog, "playerName", name);
        // More than 32 bits can hold: it has to arrive as the eight bytes 00 00 00 01 2A 05 F2 00.
        test.write(dialog, "money", "5000000000");
        if (!name.empty()) test.save("nation-allot");
        // Nothing is settled between this tap and the check, so the dialog has to close by itself
        // without waiting for the search or the server.
        test.tap(test::controlIn(dialog, "queDing_btn"));
        EXPECT_FALSE(dialog.isShowing());
        test.settle();
    };
    allot("士兵", "");
    test.find({"Anna", "Ann"});
    allot("一位玩家", "Ann");
    EXPECT_EQ(frames, (Frames{"00 0F 00 57 02 73 62 00 00 00 01 2A 05 F2 00",
                              "00 12 00 57 05 69 64 41 6E 6E 00 00 00 01 2A 05 F2 00"}));
}

TEST(Nation, FindsEachOfSeveralPlayers) {
    Citizen test("k");
    // Answers with the very name that was asked for, so that each of the two searches can
    // recognise its own answer.
    test.servers->replace(CsKeys::QCMD_FIND_USER, [](practice::Session& session, practice::Role&, core::Packet& asked) {
        const Ref<Record> user = makeRecord({{"i", "u"}, {"n", asked.readString()}});
        session.sendJson(CsKeys::ACMD_FIND_USERS, makeRecord({{"es", makeList({user})}}));
    });
    std::string found;
    // The searches run side by side, and what make returns isn't kept, so they have to stay alive
    // by themselves until they are answered. The callback copies the name because the loop is over
    // by the time it runs.
    for (const char* name : {"Ann", "Bob"})
        make<UserSearch>(name, UserSearch::Found{&test.host, name, [&, name](const std::string&) { found += name; }});
    test.settle();
    EXPECT_EQ(found, "AnnBob");
    EXPECT_TRUE(test.said.empty());
}

TEST(Nation, DialogsAskForOneThingEach) {
    Citizen test("s1");
    struct Case {
        int command;
        std::function<coe::Window&()> open;
        const char *typed, *frame;
        bool closes = true;
    };
    // Each opener shows its dialog and then, after the comma, yields it as the window. The
    // re-election is the one that stays open after its request.
    const Case cases[] = {
        {CsKeys::QCMD_NATION_IMPEACH, []() -> coe::Window& { return TanHeUI::inst().setData(3), TanHeUI::inst(); }, "",
         "00 04 00 59"},
        {CsKeys::QCMD_NATION_RENAME, []() -> coe::Window& { return XiuGaiUI::inst().show(), XiuGaiUI::inst(); }, "AB",
         "00 07 00 53 02 41 42"},
        {CsKeys::QCMD_NATION_RESIGN,
         []() -> coe::Window& { return ChiGuanUI::inst().getData(Post::soldier), ChiGuanUI::inst(); }, "",
         "00 04 00 58"},
        {CsKeys::QCMD_NATION_DONATE, []() -> coe::Window& { return JuanZengUI::inst().show(), JuanZengUI::inst(); },
         "5000000000", "00 0C 00 56 00 00 00 01 2A 05 F2 00"},
        {CsKeys::QCMD_NATION_SELECT, []() -> coe::Window& { return ChongXuanUI::inst().show(), ChongXuanUI::inst(); },
         "", "00 06 00 51 01 31", false},
    };
    // Each dialog is tried with a success and with a refusal.
    for (const Case& one : cases)
        for (int code : {0, 1}) {
            SCOPED_TRACE(one.frame);
            Frames& frames = test.framesOf(one.command, code);
            // In the second round this is the same vector as in the first and still holds its
            // frame.
            frames.clear();
            coe::Window& window = one.open();
            test.settle();
            test.save("nation-" + std::to_string(one.command));
            if (*one.typed) {
                // The dialog is a single instance used for both rounds, so text left from the
                // first must not mix with what is typed now.
                dynamic_cast<TextField*>(test::controlIn(window, "txt"))->setText("");
                test.write(window, "txt", one.typed);
            }
            if (!one.closes) test.press("仙界");
            const int asked = test.asked;
            const size_t told = test.said.size();
            test.press("queDing_btn");
            EXPECT_EQ(frames, Frames{one.frame});
            EXPECT_EQ(window.isShowing(), !one.closes);
            // The nation is fetched again only after a success, and only by dialogs that close. A
            // refusal costs no request but tells the player once.
            EXPECT_EQ(test.asked - asked, code == 0 && one.closes ? 1 : 0);
            EXPECT_EQ(test.said.size() - told, code ? 1u : 0u);
            window.hide();
        }
    Frames& fetched = test.framesOf(CsKeys::QCMD_NATION_FETCH_PRIZE);
    // With nothing to collect, opening the window must not send a request.
    TishiUI::inst().setData(makeRecord({{"my_mny", 0}}));
    test.settle();
    EXPECT_TRUE(fetched.empty());
    TishiUI::inst().hide();
    // No button is pressed here: handing over the record is what asks for the prize, and the
    // second time follows before the first is answered.
    for (int again = 0; again < 2; ++again) TishiUI::inst().setData(makeRecord({{"my_mny", 500}}));
    test.settle();
    EXPECT_EQ(fetched, Frames{"00 04 00 5A"});  // fetched once, however often it is tapped
    EXPECT_NE(test::textsIn(&TishiUI::inst()).find("领取俸禄500银两"), std::string::npos);
}
