/*
 * Leads Partner through starting, logging in and paying for many channels, with extensions that
 * only write down what they are asked. Their calls and those to the entry port go into one list,
 * so the order across both can be checked. Answers of a channel are sent back as status events,
 * while orders travel to the web server of a practice world, so tests have to wait before they
 * look at a payment. AccountInfo, Player and Partner keep static state, which each Channel sets
 * anew where it matters here.
 */
#include <gtest/gtest.h>

#include "core/AccountInfo.h"
#include "core/CsKeys.h"
#include "core/GameConfig.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "game/json/JSONrev.h"
#include "mv/Player.h"
#include "partner/BrowserUI.h"
#include "partner/ChannelSettings.h"
#include "partner/EnterMoneyUI.h"
#include "partner/OperatorLogo.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"
#include "practice/server/World.h"
#include "stage/device/Device.h"
#include "stage/device/Extension.h"
#include "support/TemporaryFolder.h"
#include "support/Toolkit.h"

using namespace stage;
using core::AccountInfo;
using partner::Partner;

namespace {

// Notes every call: "login(1,a state)".
struct Sdk : Extension {
    Sdk(std::string prefix, std::vector<std::string>& calls) : prefix(std::move(prefix)), calls(calls) {}
    Value call(const std::string& function, const std::vector<Value>& arguments) override {
        std::string text;
        for (const Value& argument : arguments) text += "," + argument.str();
        // Each argument brings a comma in front, so ",1,a state" loses its first character.
        // Without arguments the text is empty, and min() keeps substr from starting past its end,
        // which would throw.
        calls.push_back(prefix + function + "(" + text.substr(std::min<size_t>(1, text.size())) + ")");
        return {};
    }
    void answer(const std::string& code, const std::string& level = "") { dispatch(make<StatusEvent>(code, level)); }
    const std::string prefix;
    // Belongs to the Channel, which both extensions and the entry port write to; the reference is
    // good only while that Channel lives.
    std::vector<std::string>& calls;
};

struct Channel : test::Toolkit, core::EntryPort {
    explicit Channel(const std::string& id, bool two = false) : Toolkit(1280, 720, {"ui_common"}) {
        core::Texts::init();
        core::CsKeys::build();
        EntryPort::set(this);
        // Each key is its own name.
        for (const auto& [channel, settings] : partner::channelSettings())
            if (channel.view() != "hosts")
                for (const auto& [key, value] : *settings.record()) settings.record()->set(key, key);
        AccountInfo::ENTRY_KEY = "ABCDEFGH12345678";
        AccountInfo::clientID = "0123456789";
        AccountInfo::areaID = "7";
        // Orders go to the practice server, where tests can count them in heard or have them fail
        // through faults.
        AccountInfo::chargeURL = servers->web->address("/order.do");
        mv::Player::inst().data()->set("id", "u1");
        mv::Player::inst().data()->set("name", "小龙");
        // With two extensions the first takes the payments and the second the accounts, as the
        // "2:" in front of the logins in the cases shows.
        Value proxy = two ? Value(makeList({sdk, second})) : Value(sdk);
        // Comes last, because the start calls made here already carry the settings and account
        // values filled in above.
        Partner::init(id, proxy);
    }
    ~Channel() { EntryPort::set(nullptr); }

    void messageBox(const std::string& text) override { box = text; }
    void closeMessageBox() override { box.clear(); }
    void doChooseArea() override { calls.push_back("areas"); }
    void doLogin() override { calls.push_back("account login"); }
    void alert(const std::string& text, const std::string&, std::function<void()>) override { said = text; }

    // Empties the list as well, so each expectation sees just what was called since the last one.
    std::vector<std::string> take() { return std::exchange(calls, {}); }

    // Stands before the two extensions, which get a reference to it when they are made and are
    // destroyed before it.
    std::vector<std::string> calls;
    std::string box, said;
    Ref<practice::World> servers = make<practice::World>();
    Ref<Sdk> sdk = make<Sdk>("", calls), second = make<Sdk>("2:", calls);
};

using Calls = std::vector<std::string>;

// The whole road with each channel: its start, a login, a second login, and a payment of 5 where one is asked for.
struct Case {
    const char* id;
    bool two;
    Calls start, login, again;
    // What the extension answers to a login, and what AccountInfo must hold afterwards. The uid
    // stays empty where the answer names no user, as with pp, uc and 360.
    const char *answer, *uid, *token;
    // The single call expected for the payment. Units differ by channel: the chosen 5 becomes 500
    // for yyh and pipa and 50 for gfan, but stays 5 for mi.
    const char* payment;
    // The player picks an amount before the order is made, so the order reads o-5; in the other
    // cases that pass an order on, it reads o-0.
    bool amountFirst = false;
};
const Case cases[] = {
    {"vovodez",
     false,
     {"vzInit(361,appKey)"},
     {"login(1,a state)"},
     {"login(1,a state)"},
     "{code:0,mid:m1,token:t1}",
     "m1",
     "t1",
     "payment(0,仙币,o-0)"},
    {"duoku",
     false,
     {"Init(154,appKey,appSecret)", "setOrientation(1)"},
     {"login()"},
     {"login()"},
     "{code:0,uid:m1,sessionId:t1}",
     "m1",
     "t1",
     "payment(10,仙币,o-0,)"},
    {"ggg",
     false,
     {"init(217,appKey)"},
     {"login()"},
     {"logout()", "login()"},
     "{code:0,uid:m1,sid:t1}",
     "m1",
     "t1",
     "payment(o-5,notify,1,5)",
     true},
    {"yyh",
     true,
     {"Init(appId,appKey,thirdKey,fourthKey,)", "2:vzInit(361,appKey)"},
     {"2:login(1,a state)"},
     {"2:login(1,a state)"},
     "{code:0,mid:m1,token:t1}",
     "m1",
     "t1",
     "payment(appId,1002731,500,o-5,1,1)",
     true},
    {"3g",
     false,
     {"Init(2326,2325)"},
     {"login()"},
     {"login()"},
     "{code:0,uid:m1,sid:t1}",
     "m1",
     "t1",
     "payment(10,this is a desc)"},
    {"gfan",
     false,
     {"init()"},
     {"login()"},
     {"logout()", "login()"},
     "{code:0,uid:m1,token:t1}",
     "m1",
     "t1",
     "payment(仙币,请充值,50,o-5)",
     true},
    {"mile",
     false,
     {"init(1004,APP,dev)"},
     {"login()"},
     {"reLogin()"},
     "{code:0,user:m1,session_id:t1}",
     "m1",
     "t1",
     "payment(1)"},
    {"mi",
     false,
     {"Init(6898,appKey,1,0,0)"},
     {"login()"},
     {"login()"},
     "{code:0,uid:m1,session:t1}",
     "m1",
     "t1",
     "payment(o-5,小龙,5)",
     true},
    {"pipa",
     true,
     {"Init(appId,channelKey,https://pay.velmor.example/pipaPayNotify.do)", "2:vzInit(361,appKey)"},
     {"2:login(1,a state)"},
     {"2:login(1,a state)"},
     "{code:0,mid:m1,token:t1}",
     "m1",
     "t1",
     "payment(1,1,500,o-5,,)",
     true},
    {"pp",
     false,
     {"Init(454,appKey,10)"},
     {"login()"},
     {"login()"},
     "{code:0,token:t1}",
     "",
     "t1",
     "payment(o-0,仙币,10,云儿,1)"},
    {"uc",
     false,
     {"Init(24065,503483,1689,0)"},
     {"login()"},
     {"login()"},
     "{code:0,sid:t1}",
     "",
     "t1",
     "payment(u1,小龙,o-0,1689,0)"},
    {"360",
     false,
     {"init(https://pay.velmor.example/p360PayNotify.do,412039579)"},
     {"login()"},
     {"login()"},
     "{code:0,AuthorizationCode:t1}",
     "",
     "t1",
     "payment(token,p1,u1,小龙,,,o-0,)"},
    {"anzhi",
     true,
     {"Init(appKey,appSecret,/pay/ws/payservice?wsdl)", "2:init(1004,APP,dev)"},
     {"2:login()"},
     {"2:reLogin()"},
     "{code:0,user:m1,session_id:t1}",
     "m1",
     "t1",
     "payment(1,5,仙币,o-5)",
     true},
    {"91",
     false,
     {},
     {"login()"},
     {"logout(1)", "login()"},
     "{code:0,uin:m1,sessionId:t1}",
     "m1",
     "t1",
     "payment(o-0,0,velmor)"},
};

class Channels : public testing::TestWithParam<Case> {};

// One test holds the whole road, since each step needs the state left by the one before: the
// second login needs the first to have succeeded, and the payment needs an account.
TEST_P(Channels, StartLogInAndPay) {
    const Case& c = GetParam();
    core::GameConfig::SHELL_VERSION = 172;
    Channel test(c.id, c.two);
    Sdk& account = c.two ? *test.second : *test.sdk;
    auto expected = [](Calls calls) {
        // APP in a case stands for the id of the running app, known only at run time. The search
        // minds capitals, so appKey and appId stay as they are, and one replacement a call is
        // enough for these cases.
        for (std::string& call : calls)
            if (size_t at = call.find("APP"); at != std::string::npos) call.replace(at, 3, Device::inst().appId());
        return calls;
    };
    EXPECT_EQ(test.take(), expected(c.start));
    if (std::string(c.id) == "uc") account.answer("{code:0}");  // it is ready

    account.answer(c.answer);  // nobody has asked
    EXPECT_EQ(test.take(), Calls{});
    Partner::login();
    EXPECT_EQ(test.box, "正在进入登录页面，请稍候...");
    EXPECT_EQ(test.take(), c.login);
    // Only 360 gets a level with its answer; the others are answered with an empty one.
    const std::string level = std::string(c.id) == "360" ? "com.oramo.velmor.ane.qihoo.func.Login" : "";
    account.answer(c.answer, level);
    test.frames(20);
    EXPECT_EQ(test.take(), Calls{"areas"});
    EXPECT_EQ(test.box, "");
    EXPECT_EQ(AccountInfo::uid, c.uid);
    EXPECT_EQ(AccountInfo::token, c.token);

    Partner::login();
    // Leaves time for both calls of channels that log out first, such as ggg, before the list is
    // compared.
    test.frames(26);
    EXPECT_EQ(test.take(), c.again);

    // Paying goes by what the area entry said.
    AccountInfo::uid = "p1";
    // The role's name turns up in the payment of pp, while uc, mi and 360 send the name that
    // Channel gave the Player.
    mv::Player::roleData = makeRecord({{"na", "云儿"}});
    auto window = make<coe::Window>();
    window->show();
    Partner::payment(window.get());
    // The picker is a window of its own, on top after two frames. Its form is the second child of
    // the pane, and the item named 5 chooses that amount.
    if (c.amountFirst) {
        test.frames(2);
        auto& picker = *coe::WindowManager::inst().getTopWindow();
        test.tap(static_cast<coe::Form*>(picker.contentPane()->at(1))->getItemDisplayObject("5"));
    }
    EXPECT_TRUE(window->modalWaiting());
    // The window waits modally while the order is under way; the extension is called only once the
    // servers have answered, so looking at the calls earlier would find none.
    test.until([&] { return !window->modalWaiting(); });
    EXPECT_EQ(test.take(), Calls{c.payment}) << test.said;
    // The order must name the channel it was made for, also when a second extension has done the
    // login.
    EXPECT_EQ(test.servers->web->heard.back()["qd"], c.id);
}
INSTANTIATE_TEST_SUITE_P(All, Channels, testing::ValuesIn(cases),
                         [](const auto& info) { return "Of_" + std::string(info.param.id); });

TEST(Partner, SignsAndHidesWhatIsSecret) {
    // A fixed digest pins the order of the parts and the key: joined in any other way, they would
    // give other digits.
    EXPECT_EQ(partner::ckey({"oramo", "0123456789", "tom", "pw1"}, "ABCDEFGH12345678"),
              "704d19f3cd1aa76483516217eee31a2d");
    const Value said = game::JSONrev::decode(
        R"({"oid":"o1","params":{"a":1},"more":[{"access_token":"x"}],"charge_url":"http://p?sign=1"})");
    // Secrets are found by their key at any depth, here also inside a list. An object such as
    // params is replaced as a whole, while the order's id stays readable.
    EXPECT_EQ(partner::loggable(said),
              R"({"oid":"o1","params":"***","more":[{"access_token":"***"}],"charge_url":"***"})");
}

TEST(Partner, LetsTheLoginBoxGoByItself) {
    Channel test("duoku");
    Partner::login();
    // No answer comes in this test so far: the box is still there after 46 frames and has gone by
    // the 50th.
    test.frames(46);
    EXPECT_FALSE(test.box.empty());
    test.frames(4);
    EXPECT_TRUE(test.box.empty());
    // Drops the start and login calls, so that only what the late answer causes is left to
    // compare.
    test.take();
    test.sdk->answer("{code:100}");  // later, the player gives up
    EXPECT_EQ(test.take(), Calls{"areas"});
    EXPECT_FALSE(Partner::isLoggedIn());
}

TEST(Partner, TakesNoTextThatCantBeReadForALogin) {
    Channel test("duoku");
    test.take();
    Partner::login();
    test.take();
    // Plain words instead of the {code:...} form count as a failed login: the player is taken to
    // the areas and nobody is logged in.
    test.sdk->answer("the service is closed");
    EXPECT_EQ(test.take(), Calls{"areas"});
    EXPECT_FALSE(Partner::isLoggedIn());
}

TEST(Partner, PaysNoOrderOfWhoLeft) {
    Channel test("duoku");
    test.take();
    Partner::payment();
    Partner::forgetOrder();
    // The order has already left, so it reaches the server all the same. The ten frames after that
    // give its reply time to come back and be ignored.
    test.until([&] { return !test.servers->web->heard.empty(); });
    test.frames(10);
    EXPECT_EQ(test.take(), Calls{});
    Partner::payment();  // the next is free to come
    test.until([&] { return !test.calls.empty(); });
    // Exactly one: the forgotten order must not be paid together with the new one.
    EXPECT_EQ(test.take().size(), 1u);
}

TEST(Partner, TellsWhyAnOrderFailed) {
    using practice::Fault;
    Channel test("duoku");
    test.take();
    auto pay = [&] {
        test.said.clear();
        Partner::payment();
        Partner::payment();  // one at a time
        // The text was cleared before paying, so this waits for a new message and can't take the
        // one from the previous order.
        test.until([&] { return !test.said.empty(); });
        return test.said;
    };
    const std::string prefix = "无法打开充值页面，错误信息：\n";
    test.servers->web->faults["/order.do"] = Fault::refuse;
    EXPECT_TRUE(pay().starts_with(prefix + "http"));
    test.servers->web->faults["/order.do"] = Fault::babble;
    // The wording of the parser's error is left open; there only has to be something after the
    // prefix.
    EXPECT_TRUE(pay().size() > prefix.size());
    test.servers->web->on("/order.do", [](const auto&) { return practice::WebServer::Reply{R"({"code":1})"}; });
    EXPECT_EQ(pay(), prefix + "服务器错误");
    EXPECT_EQ(test.take(), Calls{});
    // Three rounds of two payments each made three requests: the second of each round was dropped,
    // and the refused one was heard, too.
    EXPECT_EQ(test.servers->web->heard.size(), 3u);
}

// The maker's own accounts: also for a channel without an extension.
TEST(Partner, PaysOnAWebPageWithTheMakersAccounts) {
    // Static, because the factory below captures nothing and can be asked for the view again after
    // this test.
    static Ref<ScriptedExtension> view = make<ScriptedExtension>();
    Extension::provide(partner::BrowserUI::VIEW, [] { return view; });
    std::string shown;
    view->on("load", [&](const std::vector<Value>& arguments) { return shown = arguments[0].str(), Value(); });
    Channel test("");
    // Starts Partner a second time, now without the extension that Channel handed over.
    Partner::init("", {});
    EXPECT_EQ(Partner::ID, "vovodez");
    test.take();
    Partner::login();
    EXPECT_EQ(test.take(), Calls{"account login"});

    // The & would end the parameter in the address, so it has to arrive as %26, which makes p%261
    // of this uid.
    AccountInfo::uid = "p&1";
    // Channel leaves the hosts out when it fills the settings, so the address is given here.
    partner::channelSettings().record("hosts")->set("recharge", "https://pay");
    Partner::payment();
    EXPECT_EQ(shown, "https://pay/fill.do?gameId=qmv&areaId=7&userId=p%261");
    EXPECT_TRUE(partner::BrowserUI::isOpened());
    view->answer(shown, "LOCATION_CHANGING");
    test.frames(2);
    EXPECT_TRUE(partner::BrowserUI::isOpened());
    // The same page without its parameters is taken as the end and closes the browser; the full
    // address it was opened with, a moment ago, was not.
    view->answer("https://pay/fill.do", "LOCATION_CHANGING");
    test.frames(2);
    EXPECT_FALSE(partner::BrowserUI::isOpened());
}

TEST(Partner, PaysThroughAChannelThatLeavesTheLoginToTheMaker) {
    Channel test("baoruan");
    EXPECT_EQ(test.take(), Calls{"Init(appId,appKey)"});
    Partner::login();
    EXPECT_EQ(test.take(), Calls{"account login"});
    AccountInfo::uid = "m1";
    AccountInfo::time = 17;
    AccountInfo::dkey = "secret";
    const partner::Variables signedOnes = Partner::getLoginVariables("7");
    // The last variable signs the others: client 0123456789, uid m1, area 7, time 17 and the dkey
    // are joined without separators, which gives m1717 in the middle.
    EXPECT_EQ(signedOnes.back().second, partner::md5("0123456789m1717secret"));
    Partner::payment();
    test.until([&] { return !test.calls.empty(); });
    EXPECT_EQ(test.take(), Calls{"payment(charge)"});
}

TEST(Partner, TakesTypedAmounts) {
    Channel test("mi");
    auto& picker = partner::EnterMoneyUI::inst();
    double amount = 0;
    picker.open({test.game.get(), "chosen", [&](double chosen, const Value&) { amount = chosen; }});
    test.frames(2);
    test.save("recharge");
    auto* form = static_cast<coe::Form*>(picker.contentPane()->at(1));
    // Each of these must leave the picker open and the callback uncalled. The C library's number
    // parsing would accept -5 and inf, so being a number is not enough.
    for (const char* text : {"", "0", "-5", "abc", "inf"}) {
        form->setText("txtMoney", text);
        // Item 0 stands for the typed amount, unlike item 5, which is an amount itself.
        test.tap(form->getItemDisplayObject("0"));
        EXPECT_EQ(amount, 0) << text;
        EXPECT_TRUE(picker.isShowing());
    }
    // A space in front and a unit behind are forgiven.
    form->setText("txtMoney", " 12.5元");
    test.tap(form->getItemDisplayObject("0"));
    EXPECT_EQ(amount, 12.5);
    EXPECT_FALSE(picker.isShowing());
}

}  // namespace

namespace {
struct Logo {
    const char *channel, *screenClass;
    // Width and height of the logo on the stage, which go by the screen class.
    int side;
    const char* opens;
};
struct Logos : testing::TestWithParam<Logo> {};
}  // namespace

TEST_P(Logos, ShowWhereTheAppHasOneAndOpenTheChannelsPages) {
    const auto& [channel, screenClass, side, opens] = GetParam();
    Channel test(channel);
    // A fresh folder as the app's own: there is no icon at first, so the first show() must add
    // nothing.
    test::TemporaryFolder app;
    files::setFolders(app.path, app.path);
    coe::CoeConfig::RES_SUFFIX = screenClass;
    auto screen = make<Sprite>(), left = make<Sprite>(), right = make<Sprite>();
    test.game->add(screen);
    right->setX(200);
    partner::OperatorLogo::show(*screen, *left, *right);
    EXPECT_EQ(screen->count(), 0);

    files::write(app / "icons/" + channel + "_main.png", make<Image>(16, 16, 0xFF40A0C0)->encodePng());
    partner::OperatorLogo::show(*screen, *left, *right);
    ASSERT_EQ(screen->count(), 1);
    // The icon has a single colour, so one pixel near the lower left corner tells when it has been
    // loaded and drawn.
    ASSERT_TRUE(test.until([&] { return test.picture()->pixel(100, 700) == 0xFF40A0C0; }));
    // Centred on x 100, halfway to the right sprite at 200, with its lower edge at 715. For a side
    // of 80 that is x 60 and y 635.
    EXPECT_EQ(screen->bounds(), (Rect{100 - side / 2.0, 715.0 - side, double(side), double(side)}));
    test.take();
    test.tap(screen->at(0));
    EXPECT_EQ(test.take(), Calls{opens});
}

// vovodez comes twice to show that the screen class changes the size, 70 or 30, but not the page
// that opens.
INSTANTIATE_TEST_SUITE_P(All, Logos,
                         testing::Values(Logo{"91", "_1280x720", 80, "enterAppBBS()"},
                                         Logo{"vovodez", "_800x480", 70, "memberCenter()"},
                                         Logo{"vovodez", "_480x320", 30, "memberCenter()"}));
