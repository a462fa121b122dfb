/*
 * Walks through the entry, from the account login over the choice of area and role into the world,
 * on practice servers that can be told to fail. Entrance is the stage and the game's port in one:
 * what the game says, asks or waits for ends up in said, yes and waiting, where the tests read it.
 * open(), openAreas() and openRoles() build on each other, each going one screen further. Screens
 * are found by their symbol once they are in view, and answered() lets an open request finish
 * before a test goes on.
 */
#include <gtest/gtest.h>

#include "app/Ports.h"
#include "core/AccountInfo.h"
#include "core/Extentions.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "mv/Player.h"
#include "partner/Partner.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "stage/text/TextField.h"
#include "support/PathGrids.h"
#include "support/TemporaryFolder.h"
#include "support/Toolkit.h"
#include "ui/InputDialog.h"
#include "ui/login/EntryUI.h"
#include "ui/login/MiniDialogs.h"

using namespace stage;
using core::AccountInfo;
using core::CsKeys;
using core::GameLine;
using partner::Partner;
using practice::Fault;

namespace {

// The entry screens before the practice servers, as the root opens them.
struct Entrance : test::Toolkit {
    explicit Entrance(int width = 1280, int height = 720) : Toolkit(width, height), servers(make<practice::World>()) {
        core::Texts::init();
        CsKeys::build();
        app::servePorts();
        // From here on alerts, questions and waits of the entry go to the overrides below instead
        // of to the real game.
        GamePort::set(this);
        // The built resources are read from the first folder, while what a test saves goes to a
        // temporary one of its own.
        files::setFolders(test::built(), documents.path);
        auto location = make<game::AirResLocation>();
        location->setBoundedPath("app:/res");
        game::DownloadManager::inst().setResLocation(location);
        game::DownloadManager::inst().setContentHandler(&core::Extentions::downloadContentHandler);
        servers->receiveClient();
        // The second role has faction and sex of her own, and the tests tell the two apart by name
        // and id, not by place.
        servers->roles = {{.id = "u1", .name = "小龙", .level = 12},
                          {.id = "u2", .name = "云儿", .faction = 3, .sex = 2}};
        AccountInfo::ENTRY_KEY = "ABCDEFGH12345678";
        Partner::init("oramo", {});
    }

    // Until the account login is there.
    void open() {
        game->addAt(&entry(), 0);
        find("mobile登录");
    }
    ui::EntryUI& entry() { return ui::EntryUI::inst(); }

    // The panel or box made from that symbol, once it stands on the screen.
    Container* find(const std::string& symbol) {
        Container* found = nullptr;
        // The condition also stores what it finds, so found is null if the time ran out.
        until([&] { return (found = in(*game, symbol)); });
        // What the game said last may be the reason why the screen did not come, so it is put into
        // the error.
        if (!found) throw Error(symbol + " did not come" + (said.empty() ? "" : ", but: " + said.back()));
        frames(15);  // it slides in
        return found;
    }
    static Container* in(const Container& parent, const std::string& symbol) {
        for (int i = 0; i < parent.count(); ++i) {
            auto* child = dynamic_cast<Container*>(parent.at(i));
            // What is hidden, or stands left of its parent's origin, counts as away together with
            // all that it holds. So a panel that has slid out is not found in place of the one
            // that has come.
            if (!child || !child->visible() || child->x() < 0) continue;
            // The beginning of the symbol is enough. A match is returned before its own children
            // are searched, so the outermost one wins.
            if (child->symbol().starts_with(symbol)) return child;
            if (Container* found = in(*child, symbol)) return found;
        }
        return nullptr;
    }

    void alert(const std::string& text, const std::string&, std::function<void()> answer) override {
        said.push_back(text);
        // The answer is kept and not run, so that a test can let something happen between the
        // question and the moment the player agrees.
        yes = std::move(answer);
    }
    void confirm(const std::string& text, std::function<void()> answer, std::function<void()>) override {
        // No test says no, so the second function is dropped and yes holds the consent for both
        // kinds of question.
        alert(text, "", std::move(answer));
    }
    void promptResult(const Value& result, bool) override { said.push_back(result["msg"].str()); }
    // A flag and not a count: one close ends the wait, however often it was shown.
    void showModalWait(core::WaitKind) override { waiting = true; }
    void closeModalWait() override { waiting = false; }
    void exit() override { ended = true; }
    std::vector<std::string> said;
    std::function<void()> yes;
    bool waiting = false, ended = false;

    // Counted, because the resources must be reported as ready once, even if the entry is opened a
    // second time.
    void onResourceLoaded2() override { ++prepared; }
    int prepared = 0;

    test::TemporaryFolder documents;
    Ref<practice::World> servers;

    // With an account that the device remembers.
    Container* openAreas() {
        AccountInfo::account = "player";
        AccountInfo::password = "123456";
        open();
        // The account fields are filled from AccountInfo, so the button can be tapped without
        // typing. They must be set before the entry opens.
        tap(find("mobile登录")->need<DisplayObject>("btnLogin"));
        return answered(find("mobile选择分区"));
    }
    Container* openRoles() {
        tap(openAreas()->need<DisplayObject>("btnEnterGame"));
        return answered(find("登录界面"));
    }
    Container* answered(Container* panel) {
        // Meant to be called when the request is already out; before that waiting is false and
        // this would return at once. The two frames let the panel show what has arrived.
        until([&] { return !waiting; });
        frames(2);
        return panel;
    }
    // Taps and waits for what the game says to it.
    std::string told(Container& panel, const char* button) {
        // Emptied first, so that an older message is not taken for the reply. If nothing is said
        // in time, the result is an empty text.
        said.clear();
        tap(panel.need<DisplayObject>(button));
        until([&] { return !said.empty(); });
        return said.empty() ? "" : said.back();
    }
    void write(Container& panel, const char* field, const std::string& text) {
        panel.need<TextField>(field)->setText(text);
    }
};

TEST(Entrance, BringsAReturningPlayerIntoTheWorldWithThreeTaps) {
    Entrance test;
    // Set before the list is asked for, as if remembered from the last visit. The list has to
    // choose this area again, so the player need not tap it.
    AccountInfo::areaID = "2";
    Container* areas = test.openAreas();
    test.save("login-areas");
    test.tap(areas->need<DisplayObject>("btnEnterGame"));
    Container* roles = test.answered(test.find("登录界面"));
    test.save("login-roles");
    test.tap(roles->need<DisplayObject>("mcSelect.btnStart"));
    // The server's view decides: the role has to be online there, not just chosen on the screen.
    EXPECT_TRUE(test.until([&] { return test.servers->roles[0].online; }));
    EXPECT_EQ(AccountInfo::areaID, "2");
}

TEST(Entrance, TellsWhyAnAccountWasRefused) {
    Entrance test;
    test.open();
    Container& login = *test.find("mobile登录");
    test.save("login-account");
    const std::string prefix = "登录失败，错误信息：\n";
    EXPECT_EQ(test.told(login, "btnLogin"), prefix + "账号或密码错误");
    // An answer that cannot be read and a refused connection must each be told in words of their
    // own, and neither may leave the wait standing.
    test.servers->web->faults["/mobile/mLogin.do"] = Fault::babble;
    EXPECT_EQ(test.told(login, "btnLogin"), prefix + "服务器错误");
    test.servers->web->faults["/mobile/mLogin.do"] = Fault::refuse;
    EXPECT_TRUE(test.told(login, "btnLogin").starts_with(prefix + "http"));
    EXPECT_FALSE(test.waiting);

    test.tap(login.need<DisplayObject>("btnRegister"));
    Container& registration = *test.find("mobile注册");
    test.write(registration, "tfAccount", "新人 ");  // as keyboards of phones complete a name
    test.write(registration, "tfPassword", "abc");
    // The second password is still empty. The screen notices this by itself and says so.
    EXPECT_EQ(test.told(registration, "btnCreateAccount"), "两次输入的密码不相同，请检查后重新输入");
    test.write(registration, "tfPassword2", "abc");
    // A fault holds for one request: this one fails, and the same button works at the next tap.
    test.servers->web->faults["/mobile/mReg.do"] = Fault::babble;
    EXPECT_EQ(test.told(registration, "btnCreateAccount"), "网络错误2 - Register，请检查网络连接。");
    test.tap(registration.need<DisplayObject>("btnCreateAccount"));
    Container& again = *test.find("mobile登录");
    test.write(again, "tfAccount", "新人 ");
    test.tap(again.need<DisplayObject>("btnLogin"));
    test.find("mobile选择分区");
    // The name was typed with a blank behind it both times, and the account is kept without it.
    EXPECT_EQ(AccountInfo::account, "新人");
}

// Servers may keep a blank with which somebody has registered; others type one too many.
TEST(Entrance, LetsInWithABlankBehindTheNameAndWithout) {
    Entrance test;
    test.servers->accounts["新人 "] = "abc";
    AccountInfo::account = "新人 ";
    AccountInfo::password = "123";
    test.open();
    Container& login = *test.find("mobile登录");
    test.told(login, "btnLogin");
    // Time for a second message, if there were one. Although the name has a blank that might be
    // meant or not, a wrong password must be told once.
    test.frames(10);
    EXPECT_EQ(test.said, std::vector<std::string>{"登录失败，错误信息：\n账号或密码错误"});
    EXPECT_FALSE(test.waiting);
    // The first account exists with its blank, the second without. AccountInfo has to hold the
    // name that the server accepted, not the one that was typed.
    for (auto [typed, password, accepted] : {std::tuple("新人 ", "abc", "新人 "), {"player ", "123456", "player"}}) {
        test.write(login, "tfAccount", typed);
        test.write(login, "tfPassword", password);
        test.tap(login.need<DisplayObject>("btnLogin"));
        test.answered(test.find("mobile选择分区"));
        EXPECT_EQ(AccountInfo::account, accepted);
        // Goes back to the login screen for the next pair.
        test.entry().doLogin();
        test.find("mobile登录");
    }
}

TEST(Entrance, ChoosesTheAreaThatThePlayerWants) {
    Entrance test;
    Container& areas = *test.openAreas();
    // Serves the given list and has the entry ask for it anew. The result is the number of the
    // chosen tab followed by the name of the chosen row, as in 2c. The list holds three arrays,
    // one for each tab, and last is the id of the area that was visited last.
    auto chosen = [&](const std::string& list, const std::string& last) {
        AccountInfo::areaID = last;
        const std::string json = "{\"areas\":[" + list + "]}";
        const ByteView text = bytesOf(json);
        const Bytes packed = test::packed({text.begin(), text.end()});
        test.servers->web->on("/mAreas.do",
                              [&](const auto&) { return practice::WebServer::Reply{std::string(textOf(packed))}; });
        // The reply has to be in place before this, since the request goes out from here.
        test.entry().doChooseArea();
        test.answered(&areas);
        std::string names;
        for (int tab = 1; tab <= 3; ++tab)
            if (areas.need<Clip>("mcArea" + std::to_string(tab))->currentFrame() == 3) names = std::to_string(tab);
        Container* row = nullptr;
        // The rows lie at a depth that the test does not fix, so the whole tree is searched. A
        // std::function is needed for the lambda to call itself.
        std::function<void(const Container&)> search = [&](const Container& parent) {
            for (int i = 0; i < parent.count(); ++i)
                if (auto* child = dynamic_cast<Container*>(parent.at(i))) {
                    auto* clip = dynamic_cast<Clip*>(child);
                    if (clip && clip->symbol().starts_with("mobile分区条目") && clip->currentFrame() == 2) row = clip;
                    search(*child);
                }
        };
        search(areas);
        return names + (row ? row->need<TextField>("txtName")->text() : "");
    };
    const std::string a = R"({"id":1,"name":"a"})", b = R"({"id":2,"name":"b"})",
                      role = R"({"id":3,"name":"c","rna":"x"})", best = R"({"id":4,"name":"d","pri":1})";
    EXPECT_EQ(chosen("[" + a + "," + b + "],[],[]", ""), "1b");  // nothing speaks for any: the last
    // Each list from here on sets a stronger reason against a weaker one: "pri" wins over an area
    // with a role of the player, a role wins over a plain area, and the area visited last, here id
    // 2, wins over both.
    EXPECT_EQ(chosen("[" + a + "," + best + "],[" + role + "],[]", ""), "1d");
    EXPECT_EQ(chosen("[" + a + "],[" + role + "," + b + "],[]", ""), "2c");
    EXPECT_EQ(chosen("[" + best + "],[" + role + "],[" + a + "," + b + "]", "2"), "3b");
    // The chosen area was the second row of the third tab. The first tab has one row, so nothing
    // is chosen there any more and the button must not start a request.
    test.tap(areas.need<DisplayObject>("mcArea1"));  // it has no second row
    test.tap(areas.need<DisplayObject>("btnEnterGame"));
    EXPECT_FALSE(test.waiting);

    test.servers->web->faults["/mAreas.do"] = Fault::babble;
    // Without a list no row can be chosen; the first tab is shown and the reason is told.
    EXPECT_EQ(chosen("", ""), "1");
    EXPECT_EQ(test.said.back(), "网络错误2 - 无法获取游戏服务器列表，请检查网络连接。");
}

TEST(Entrance, LetsNobodyIntoAnAreaWithoutALogin) {
    Entrance test;
    test.open();
    // Who leaves the login still gets to see the areas, but the button there sends him back to it
    // after he has agreed.
    Partner::notifyLoginCancel();
    Container& areas = *test.answered(test.find("mobile选择分区"));
    EXPECT_EQ(test.told(areas, "btnEnterGame"), "请先登录");
    test.yes();
    test.find("mobile登录");
}

TEST(Entrance, StartsANewRoleByItself) {
    Entrance test;
    Container& roles = *test.openRoles();
    test.tap(roles.need<DisplayObject>("mcSelect.c2"));
    auto* name = roles.need<TextField>("mcCreate.txtRoleName");
    name->setText("Tim");
    // The condition is never met, so this lets the whole time pass, in which the name suggested by
    // the server arrives. It must not replace what the player has typed.
    test.until([] { return false; }, 500);
    EXPECT_EQ(name->text(), "Tim") << "the server's idea came later";
    test.tap(roles.need<DisplayObject>("mcCreate.btnDice"));
    // Asked for with the dice, a name may replace the typed one.
    EXPECT_TRUE(test.until([&] { return name->text() != "Tim"; }));
    test.servers->entry->faults[CsKeys::QCMD_GET_RANDOM_NAME] = Fault::refuse;
    EXPECT_EQ(test.told(roles, "mcCreate.btnDice"), "服务器拒绝了请求");
    EXPECT_FALSE(test.waiting);
    auto* chosen = roles.need<Clip>("mcCreate.r3");
    test.tap(roles.need<DisplayObject>("mcCreate.rs3"));
    // On frame 1 this body is the chosen one. Leaving the form and coming back moves the choice to
    // another, which puts it on frame 2, so it is picked again below.
    EXPECT_EQ(chosen->currentFrame(), 1);
    test.tap(roles.need<DisplayObject>("mcCreate.btnBack"));
    test.tap(roles.need<DisplayObject>("mcSelect.c2"));
    EXPECT_EQ(chosen->currentFrame(), 2) << "another body is shown by now";
    test.tap(roles.need<DisplayObject>("mcCreate.rs3"));
    test.tap(roles.need<DisplayObject>("mcCreate.btnNation1"));
    test.frames(20);
    test.save("login-create");
    // The first role already has this name, so the server refuses it and the form stays open for
    // another try.
    name->setText("小龙");
    EXPECT_EQ(test.told(roles, "mcCreate.btnCreate"), "这个名字已被使用，请换一个");
    // The blanks around the name are cut off before it is sent: the new role is called Tom.
    name->setText("  Tom ");
    test.tap(roles.need<DisplayObject>("mcCreate.btnCreate"));
    EXPECT_TRUE(test.until([&] { return test.servers->roles.size() == 3 && test.servers->roles[2].online; }));
    const practice::Role& role = test.servers->roles[2];
    // The button Nation1 stands for nation 2, as the buttons count from 0.
    EXPECT_EQ(role.name + "," + role.nation, "Tom,2");
    // Puts both numbers into one, so a single check covers them: faction 2 and sex 2 give 22.
    EXPECT_EQ(role.faction * 10 + role.sex, 22);
}

TEST(Entrance, AsksForTheRolesPasswordAndDeletesTheOneThatWasMeant) {
    Entrance test;
    test.servers->roles[0].password = "geheim";
    Container& roles = *test.openRoles();
    auto enter = [&](const std::string& password) {
        test.said.clear();
        test.tap(roles.need<DisplayObject>("mcSelect.btnStart"));
        test.frames(2);
        // The password window has to be the topmost one for this cast to hold; the frames before
        // give it time to open.
        auto* dialog = static_cast<ui::InputDialog*>(coe::WindowManager::inst().getTopWindow());
        dialog->form()->setText("pwd", password);
        test.save("login-password");
        test.tap(dialog->form()->need<DisplayObject>("btnOk"));
        // Ends with whichever comes first, a message that refuses the password or the role in the
        // world.
        test.until([&] { return !test.said.empty() || test.servers->roles[0].online; }, 3000);
        return test.servers->roles[0].online;
    };
    EXPECT_FALSE(enter(""));
    EXPECT_EQ(test.said.back(), "角色密码错误");
    EXPECT_EQ(test.told(roles, "mcSelect.r1.btnManage"), "确实要删除这个角色吗？");
    std::swap(test.servers->roles[0], test.servers->roles[1]);  // a new list comes before the answer
    GameLine::inst().sendWelcome();
    test.frames(10);
    // The question was about the second row, then 云儿. Since the swap 小龙 stands there, so a
    // deletion that went by the place instead of the role would remove him.
    test.yes();
    EXPECT_TRUE(test.waiting) << "else a second tap would enter another role";
    // The wait has to end as well, since the next step taps the list that comes after the
    // deletion.
    EXPECT_TRUE(test.until([&] { return test.servers->roles.size() == 1 && !test.waiting; }));
    EXPECT_EQ(test.servers->roles[0].name, "小龙");
    test.frames(10);
    EXPECT_TRUE(enter("geheim"));
}

TEST(Entrance, StaysInTheMiddleOfItsWindow) {
    Entrance test;
    test.open();
    ui::MiniDialogs& dialogs = ui::MiniDialogs::inst();
    dialogs.messageBox("正在排队");
    test.stage.resize(1600, 1000);
    // The stage does not tell the entry of its new size here, so the test does.
    test.entry().onResized();
    test.save("login-resized");
    for (const char* symbol : {"mobile登录", "mobileMsgBox"}) {
        const Container& panel = *test.find(symbol);
        // Other parts of a panel may reach beyond its frame and shift the middle of its bounds, so
        // the background is measured where there is one.
        const DisplayObject* measure = panel.find("mcFakeBg");
        const Rect place = (measure ? *measure : panel).boundsIn(&test.stage);
        // Half of 1600 and, below, half of 1000; a difference of up to 2 is left for rounding.
        EXPECT_NEAR(place.x + place.width / 2, 800, 2) << symbol;
        EXPECT_NEAR(place.y + place.height / 2, 500, 2) << symbol;
    }
    EXPECT_EQ(dialogs.width(), 1600) << "its shade";
}

TEST(Entrance, WaitsInTheQueueAndLeavesIt) {
    Entrance test;
    test.servers->queue = 130;
    test.tap(test.openAreas()->need<DisplayObject>("btnEnterGame"));
    Container& box = *test.find("mobileMsgBox");
    // A queue of 130 is announced as a wait of two minutes.
    EXPECT_TRUE(box.need<TextField>("tfMessage")->text().find("预计等待时间：2分钟") != std::string::npos);
    test.save("login-queue");
    // The button of the box gives up the place: the connection is closed and the areas come back,
    // from where the next try must work with the queue gone.
    test.tap(box.need<DisplayObject>("btnOK"));
    Container* areas = test.answered(test.find("mobile选择分区"));
    EXPECT_FALSE(GameLine::inst().client().connection().connected());
    test.servers->queue = 0;
    test.tap(areas->need<DisplayObject>("btnEnterGame"));
    Container* roles = test.find("登录界面");
    EXPECT_TRUE(test.until([&] { return roles->need<DisplayObject>("mcSelect.r0")->visible(); }));

    // What the server takes back ends the game.
    test.servers->entry->faults[CsKeys::QCMD_WELCOME] = Fault::refuse;
    test.said.clear();
    GameLine::inst().sendWelcome();
    test.until([&] { return !test.said.empty(); });
    // The message has to be confirmed before the game ends.
    test.yes();
    EXPECT_TRUE(test.ended);
}

TEST(Entrance, SaysWhatCouldNotBeLoadedEvenWithoutArt) {
    Entrance test;
    test.keepErrors = true;
    // Both folders are the empty temporary one, so not even the art of the message box can be
    // found.
    files::setFolders(test.documents.path, test.documents.path);
    game::DownloadManager::inst().setResLocation(make<game::ResLocation>());
    test.game->addAt(&test.entry(), 0);
    auto* box = &ui::MiniDialogs::inst();
    ASSERT_TRUE(test.until([&] { return box->stage(); }));
    test.frames(10);
    test.save("login-failure");
    // Without its art the box builds a plain container as its first child, with the same names for
    // the text and the button as usual.
    auto* plain = static_cast<Container*>(box->at(0));
    EXPECT_NE(plain->need<TextField>("tfMessage")->text().find("load 'lib/"), std::string::npos);
    test.tap(plain->need<DisplayObject>("btnOK"));
    EXPECT_TRUE(test.ended);
}

// A file that the phone has damaged since it was installed: it is cut short, or holds what belongs to another.
struct Damage {
    // The first names the file that is damaged, the second the one whose bytes are put there. If
    // both are the same, the bytes are cut short instead.
    std::string file, contents;
};
struct Damaged : testing::TestWithParam<Damage> {};

TEST_P(Damaged, InstallationsAreFetchedAnewAtTheNextStart) {
    const auto& [file, contents] = GetParam();
    Entrance test;
    test.keepErrors = true;
    const std::string folder = test.documents.path + "/velmor/", damaged = folder + "res/" + file;
    auto* location = static_cast<game::AirResLocation*>(game::DownloadManager::inst().resLocation().get());
    // The location looks into this folder too, so the damaged copy written below is met there.
    location->setStoragePath(folder + "res");
    Bytes bytes = files::read(test::built() + "/res/" + contents);
    if (contents == file) bytes.resize(2000);
    files::write(damaged, bytes);
    // The records say that both packs are installed, with versions above 0, and plvl0 is there to
    // show that other entries survive.
    files::write(folder + "resver.db", bytesOf(R"({"app_ver":172,"lib_ver":12,"def_ver":5,"plvl0":40})"));
    files::write(folder + "packs.db", bytesOf(R"({"lib.zip":"lib_ver 12 /lib.zip","def.zip":"def_ver 5 /def.zip"})"));
    // What the archives hold does not matter; the test asks later which of them is still there.
    for (const char* pack : {"lib.zip", "def.zip"}) files::write(folder + pack, bytesOf("kept"));

    // The art of the account screen is loaded as soon as the entry opens. The other files are
    // needed later, so the test has to go on into an area to meet the damage. A file under data/
    // belongs to the pack of the tables, the others to that of the art.
    const bool first = file == "lib/account.art", tables = file.starts_with("data/");
    if (first)
        test.game->addAt(&test.entry(), 0);
    else
        test.tap(test.openAreas()->need<DisplayObject>("btnEnterGame"));
    auto* box = &ui::MiniDialogs::inst();
    ASSERT_TRUE(test.until([&] { return box->stage(); }));
    test.frames(10);
    test.save("login-damaged");
    EXPECT_EQ(static_cast<Container*>(box->at(0))->need<TextField>("tfMessage")->text(),
              core::Texts::text("files_damaged"));
    // The damaged file is deleted and the version of its pack set to 0, so that the next start
    // fetches it. The other pack keeps its version and its archive: for data/defs.o lib_ver stays
    // 12 and def_ver becomes 0.
    EXPECT_FALSE(files::exists(damaged));
    const Value versions = game::PackInstaller::readFile(folder + "resver.db");
    EXPECT_EQ(versions["lib_ver"].integer(), tables ? 12 : 0);
    EXPECT_EQ(versions["def_ver"].integer(), tables ? 0 : 5);
    EXPECT_EQ(versions["plvl0"].integer(), 40);
    EXPECT_EQ(files::exists(folder + "lib.zip"), tables);
    EXPECT_EQ(files::exists(folder + "def.zip"), !tables);
}

// The second case has bytes that are complete but belong to coe.art, so a check of the length
// alone would not be enough.
INSTANTIATE_TEST_SUITE_P(All, Damaged,
                         testing::Values(Damage{"lib/account.art", "lib/account.art"},
                                         Damage{"lib/account.art", "lib/coe.art"},
                                         Damage{"lib/common.art", "lib/common.art"},
                                         Damage{"data/defs.o", "data/defs.o"}));

TEST(Entrance, ComesBackWithItsRoles) {
    Entrance test;
    test.openRoles();
    test.entry().removeFromParent();  // the first scene is there
    test.frames(20);
    // Opens the entry again after it was taken off the stage, as happens when the player wants
    // another role.
    test.entry().doSelectRole();
    Container* roles = test.answered(test.find("登录界面"));
    EXPECT_TRUE(roles->need<DisplayObject>("mcSelect.r0")->visible());
    // The windows have to stay the last child, or the entry that came back would cover them.
    EXPECT_EQ(test.game->at(test.game->count() - 1), &coe::WindowManager::inst());
    EXPECT_EQ(test.prepared, 1);

    // After a lost line the role that is still in the game goes on by itself.
    test.servers->roles[1].online = GameLine::inst().iCanAutoLogin = true;
    GameLine::inst().sendWelcome();
    // Nobody has tapped anything: that the game line hears something shows that the client went on
    // by itself.
    EXPECT_TRUE(test.until([&] { return !test.servers->lines[0]->heard.empty(); }));
    EXPECT_EQ(mv::Player::roleData["na"].str(), "云儿");
}

}  // namespace
