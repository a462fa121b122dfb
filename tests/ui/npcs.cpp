/*
 * Plays the player's dealings with people, corpses and the server's operations, and checks which
 * request or command each one causes. Village runs the client against practice servers, writes
 * down each touch request and refuses it, so a test operates something and then asks what was
 * sent. Talks and lists of operations are mostly pushed by the server and followed through the
 * links in their text. The last tests repeat the main windows on several screen sizes.
 */
#include <gtest/gtest.h>

#include "coe/ports/IconPort.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "game/world/DownloadManager.h"
#include "stage/text/Link.h"
#include "support/Journey.h"
#include "ui/InputDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/CorpseUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/main/TalkUI.h"
#include "ui/main/TouchRequest.h"

using namespace stage;
using core::CsKeys;
using ui::CorpseUI;
using ui::NPCInfoUI;
using ui::TalkUI;

namespace {

// The big picture differs from the small one only by _b before the ending.
struct Icons : coe::IconPort {
    std::string address(const std::string& id, bool big) override {
        return game::DownloadManager::inst().getURL(mv::World::getIconResourcePath(id) + (big ? "_b.art" : ".art"));
    }
};

// Among the people of the village. What the client asks of them is written down.
struct Village : test::Journey {
    explicit Village(int width = 1280, int height = 720) : Journey(width, height) {
        // The port keeps the address of a member, which is why the destructor has to take it back
        // before that member is gone.
        coe::IconPort::set(&icons);
        TalkUI::inst();
        NPCInfoUI::inst();
        CorpseUI::inst();
        for (int command : {CsKeys::QCMD_TOUCH_NPC, CsKeys::QCMD_TOUCH, CsKeys::QCMD_TOUCH_CORPSE})
            servers->replace(command,
                             [this, command](practice::Session& session, practice::Role&, core::Packet& request) {
                                 // Writes a request as the command's name from TOUCH on, followed
                                 // by each string in the packet. All three commands replaced here
                                 // must contain that word, as the cut below relies on it.
                                 std::string words = CsKeys::QCMD_NAMES[command].text().data();
                                 while (request.bytesAvailable() > 0) words += " " + request.readString();
                                 touched.push_back(words.substr(words.find("TOUCH")));
                                 // Each touch is refused, so a test can also count the refusals
                                 // the player is told of.
                                 session.result(command, 1, "不行");
                             });
    }
    ~Village() { coe::IconPort::set(nullptr); }

    // What the last operation sent.
    std::string sent() {
        // Lets a request arrive first, then empties the list, so that the next call doesn't see it
        // again. Without a request the answer is empty.
        settle();
        return touched.empty() ? "" : std::exchange(touched, {}).back();
    }
    void follow(coe::Window& window, const std::string& command) {
        followLink(*textIn(*window.contentPane()), "event:" + command);
    }
    // Searches depth first and returns the first rich text, or null if there is none. The callers
    // above and below use the result unchecked, so their windows must have one.
    static coe::RichTextField* textIn(Container& pane) {
        for (int i = 0; i < pane.count(); ++i) {
            if (auto* text = dynamic_cast<coe::RichTextField*>(pane.at(i))) return text;
            if (auto* inner = dynamic_cast<Container*>(pane.at(i)))
                if (auto* text = textIn(*inner)) return text;
        }
        return nullptr;
    }
    std::string text(coe::Window& window) { return textIn(*window.contentPane())->text(); }

    Icons icons;
    std::vector<std::string> touched;
};

}  // namespace

TEST(Touch, SendsWhatTheServerDescribed) {
    Village test;
    auto request = make<ui::TouchRequest>();
    struct {
        const char *target, *argument, *question, *sent;
    } cases[] = {
        {"", "", "", "TOUCH dig"},
        {"", "7", "", "TOUCH dig arg 7"},
        {"r1@1", "", "", "TOUCH_NPC r1@1 dig"},
        {"r1@1", "7", "挖吗？", "TOUCH_NPC r1@1 dig arg 7"},
        {"i5@2", "7", "", "TOUCH_CORPSE i5@2 dig arg 7"},
        {"i5@2", "", "挖吗？", "TOUCH_NPC i5@2 dig"},
    };
    // Without a target the request is a plain TOUCH, and an argument is announced by the word arg.
    // Of the two cases for i5@2, the one with an argument goes out as TOUCH_CORPSE and the one
    // without as TOUCH_NPC.
    for (const auto& [target, argument, question, sent] : cases) {
        request->setRid(target);
        request->setData(makeRecord({{"id", "dig"}, {"arg", argument}, {"cf", question}}));
        request->send();
        if (*question) {
            // Nothing may leave before the player has agreed.
            EXPECT_EQ(test.sent(), "");
            // The question is about this operation, whatever comes up meanwhile.
            request->setRid("r9@9");
            request->setData(makeRecord({{"id", "other"}}));
            test.yes();
        }
        EXPECT_EQ(test.sent(), sent);
    }
}

TEST(Touch, HasFormsFilledIn) {
    Village test;
    Value field = makeRecord({{"id", "word"}, {"name", "字样"}});
    // The middle entry has no colon and is no choice. The first proper one, gold, is what gets
    // sent if the player leaves the field alone.
    Value choice = makeRecord({{"id", "ink"}, {"name", "颜色"}, {"opt", "gold:金色,nonsense,red:朱红"}});
    Value count = makeRecord({{"id", "n"}, {"name", "遍数"}, {"dft", 3}, {"vtp", 2}});
    Ref<Record> operation =
        makeRecord({{"id", "engrave"},
                    {"arg", "x"},
                    {"fms", makeRecord({{"tl", "刻字"}, {"fds", makeList({field, choice, count})}})}});
    auto request = make<ui::TouchRequest>();
    request->setRid("r3@1");
    request->setData(operation);
    request->send();
    const Ref<ui::InputDialog> dialog = dynamic_cast<ui::InputDialog*>(coe::WindowManager::inst().getTopWindow());
    ASSERT_TRUE(dialog);
    test.frames(2);
    test.save("npc-form");
    auto press = [&] { test.tap(dialog->form()->need<DisplayObject>("btnOk")); };

    // 100 characters of three bytes each are 300 bytes. The field stops at 255, which is just 85
    // whole characters, so none is cut in half.
    std::string words;
    for (int i = 0; i < 100; ++i) words += "清";
    test.type(words);
    EXPECT_EQ(dialog->form()->getText("word"), words.substr(0, 255)) << "what is seen is sent";
    dialog->form()->setText("word", "");
    press();  // without a word
    EXPECT_EQ(test.sent(), "");
    dialog->form()->setText("word", "清溪");
    // Closing the form and asking again brings back the same dialog.
    dialog->hide();
    request->send();
    EXPECT_EQ(coe::WindowManager::inst().getTopWindow(), dialog.get());
    // The request now points to somebody else, but the form was opened for r3@1 and must still go
    // there.
    request->setRid("r5@1");
    press();
    // The fields follow in the order of the form with id and value each, the untouched ones with
    // their defaults, and the argument comes last.
    EXPECT_EQ(test.sent(), "TOUCH_NPC r3@1 engrave word 清溪 ink gold n 3 arg x");
    EXPECT_FALSE(dialog->isShowing());
}

TEST(Npcs, OfferWhatTheServerSays) {
    Village test;
    NPCInfoUI& window = NPCInfoUI::inst();
    window.open("r3@1");
    test.settle();
    ASSERT_TRUE(window.isShowing());
    // Cuts off whatever he says before the list, so that only the numbered operations are
    // compared.
    EXPECT_EQ(test.text(window).substr(test.text(window).find("1.")), "1. 修理\r2. 炼器\r3. 给兵器刻字");
    test.save("npc-smith");
    for (const char* craft : {"repair", "build"}) {
        test.follow(window, craft);
        EXPECT_TRUE(ui::MyItemsUI::inst().isShowing()) << craft;
        ui::MyItemsUI::inst().hide();
    }
    test.tap(920, 600);

    // Nobody of that name can be asked here, and the player is told so instead of seeing a window.
    window.open("u1");
    test.settle();
    EXPECT_EQ(test.said, std::vector<std::string>{"他已经走远了"});

    // The list comes unasked, and its second entry is a number instead of a record. It keeps its
    // place as an empty line, so the numbers of the others stay right.
    test.session().sendJson(CsKeys::ACMD_SHOW_OPS,
                            makeRecord({{"own", "r1@1"},
                                        {"dsc", "<b>村长</b>"},
                                        {"ops", makeList({makeRecord({{"id", "a"}, {"name", "一"}}), 5})}}));
    test.settle();
    EXPECT_EQ(test.text(window), "<b>村长</b>\r\r1. 一\r2. ");
    // Links count from 0, so op 1 is the broken entry and op 9 lies beyond the end. None of these
    // may send anything.
    for (const char* nonsense : {"op 9", "op 1", "op -1", "op x", "op", "task 9", "task"})
        test.follow(window, nonsense);
    EXPECT_EQ(test.sent(), "");
    test.follow(window, "op 0");
    EXPECT_EQ(test.sent(), "TOUCH_NPC r1@1 a");
    EXPECT_EQ(test.said.back(), "不行");
    // One message from before and one refusal: the useless links told the player nothing.
    EXPECT_EQ(test.said.size(), 2u);
    // What isn't an operation of this window goes on as a command of the game, and the window
    // closes.
    test.follow(window, "move s2");
    EXPECT_EQ(test.commands, std::vector<std::string>{"move s2"});
    EXPECT_FALSE(window.isShowing());
}

TEST(Npcs, TakeTapsOfAFingerThatMovesAndOfOneThatComesBackAtOnce) {
    Village test(800, 480);
    ui::GuideUI::inst().runOnceFlag("r3");  // the hint for newcomers dims all else once his portrait is there
    NPCInfoUI& window = NPCInfoUI::inst();
    // Waits until the window really shows, so that hiding it and opening it again at once follow
    // directly on each other.
    auto open = [&] {
        window.open("r3@1");
        return test.until([&] { return window.isShowing(); }, 3000);
    };
    ASSERT_TRUE(open());
    window.hide();
    ASSERT_TRUE(open());
    test.settle();
    const Rect repair = *Village::textIn(*window.contentPane())->getLinkRectByOrder(1, &test.stage);
    // The finger slides 10 pixels down while it is on the link; this still has to count as a tap
    // and not as scrolling.
    test.drag({repair.x + 20, repair.y + 5}, {repair.x + 20, repair.y + 15});
    EXPECT_TRUE(ui::MyItemsUI::inst().isShowing());
}

TEST(Npcs, CorpsesHaveOperationsOfTheirOwn) {
    Village test;
    CorpseUI& window = CorpseUI::inst();
    // Of the tiger, as it lies there.
    test.visit("s2");
    practice::Land& land = *test.servers->land;
    // Looks for the tiger among all that stands in the scene. What isn't a monster gives null and
    // is passed over. A blow worth all its strength leaves the corpse.
    for (const Value& one : *land.places("s2")["ns"].list())
        if (practice::Monster* tiger = land.monster(one["rid"].str()); tiger && tiger->name.starts_with("r18@"))
            land.strike(*land.visitor("u1"), *tiger, "k4.1", tiger->hp);
    // A corpse lies on the land as an item that names the dead, which tells it from ordinary ones.
    const auto body = std::ranges::find_if(land.items(), [](const practice::Item& one) { return !one.dead.empty(); });
    ASSERT_NE(body, land.items().end());
    // The client learns of the corpse a little later than the server.
    ASSERT_TRUE(test.until([&] { return test.world().findThing(body->name); }));
    window.open(body->name);
    test.settle();
    ASSERT_TRUE(window.isShowing());
    test.save("npc-corpse");
    EXPECT_EQ(test.text(window), "1. 翻找一番\r2. 就地掩埋");
    test.follow(window, "op 7");
    test.follow(window, "op 1");
    EXPECT_EQ(test.sent(), "TOUCH_CORPSE " + body->name + " bury");
    // One refusal means that one request was sent, so op 7, beyond the end of the list, did
    // nothing.
    EXPECT_EQ(test.said, std::vector<std::string>{"不行"});
}

TEST(Talk, LeadsThroughTheSpeeches) {
    Village test;
    TalkUI& talk = TalkUI::inst();
    auto hear = [&](std::initializer_list<Value> speeches, const char* quest = "") {
        test.session().sendJson(CsKeys::ACMD_TALK,
                                makeRecord({{"tp", 1}, {"own", "r1@1"}, {"tid", quest}, {"ws", makeList(speeches)}}));
        test.settle();
    };
    auto says = [](const char* speaker, const char* text) { return makeRecord({{"rol", speaker}, {"cmt", text}}); };
    // The link inside the speech is shown but must not be what runs. The separate closing line
    // carries the command that the last tap carries out.
    Ref<Record> farewell = says("r2@1", "路上小心。[url=event:wrong]别点[/url]");
    farewell->set("zy", "[url=event:move r2@1]出发[/url]");
    const std::string pedlar = test.world().findThingByDefId("r5")->name();
    // Whoever is named here leaves the scene when the talk ends; a name that isn't there is passed
    // over.
    farewell->set("rns", pedlar + ",nobody");

    // An empty speaker means the owner of the talk, self the player, and a dash nobody, so that
    // the line stands without a name.
    hear({says("", "你来啦！"), says("self", "<我>来了。"), says("-", "风吹过。"), farewell});
    const char* shown[] = {"村长\r\r你来啦！", "小龙\r\r<我>来了。", "风吹过。", "药娘\r\r路上小心。别点\r\r出发"};
    for (const char* speech : shown) {
        EXPECT_EQ(test.text(talk), speech);
        EXPECT_EQ(talk.getHeight(), 200);
        test.settle();
        test.save("talk");
        test.tap(600, 690);
    }
    EXPECT_FALSE(talk.isShowing());
    EXPECT_FALSE(test.world().findThing(pedlar));
    EXPECT_EQ(test.commands, std::vector<std::string>{"move r2@1"});

    // A link ends it at once, and a tap on it is no tap on the ground.
    hear({says("", "[url=event:go s2]走[/url]"), says("", "还有话说。")});
    test.follow(talk, "go s2");
    EXPECT_FALSE(talk.isShowing());
    EXPECT_EQ(test.commands.back(), "go s2");
    EXPECT_NEAR(TalkUI::iLastClickOnMe, Clock::running(), 1);

    // What it can't show it leaves alone; single notices go elsewhere.
    hear({});
    talk.setContent(makeRecord({{"ws", makeList({says("", "宝图")})}}));
    // No speech at all, a record that isn't a talk and an empty value: none may open the window.
    talk.setContent({});
    EXPECT_FALSE(talk.isShowing());

    // Those two quests add a speech, and their end is a show of its own. What was chosen in his window is over.
    std::vector<int>& heard = test.servers->lines[0]->heard;
    heard.clear();
    NPCInfoUI::inst().open("r2@1");
    NPCInfoUI::inst().open("r2@1");
    test.settle();
    const auto views = [&heard] { return std::ranges::count(heard, int(core::CsKeys::QCMD_VIEW_NPC)); };
    // The second tap on the same person came while the first was still unanswered and must not ask
    // again.
    EXPECT_EQ(views(), 1) << "for two taps that led to him";
    EXPECT_TRUE(NPCInfoUI::inst().isShowing());
    NPCInfoUI::inst().open("u1");
    // A talk that comes in while somebody is being asked for ends that and closes the window.
    hear({says("", "[url=event:go s1]去[/url]")}, "t11");
    EXPECT_FALSE(NPCInfoUI::inst().isShowing());
    NPCInfoUI::inst().open("u1");
    test.settle();
    EXPECT_EQ(views(), 2) << "for two that led from him to somebody else";
    test.tap(600, 690);
    // One speech was sent, but the first tap still finds another, the one added for this quest.
    EXPECT_TRUE(talk.isShowing());
    test.tap(600, 690);
    EXPECT_FALSE(talk.isShowing());
    // Still the two commands from before, so the end of this talk has run none.
    EXPECT_EQ(test.commands.size(), 2u);

    // The first of all dialogues shows how it goes on, once. The show before it comes to its end.
    ASSERT_TRUE(test.until([] { return coe::WindowManager::inst().visible(); }, 30000));
    hear({says("", "一"), says("", "二")}, "t1");
    EXPECT_TRUE(ui::GuideUI::inst().isShowingAny());
    test.save("talk-first");
    test.tap(600, 690);
    EXPECT_EQ(test.text(talk), "村长\r\r二");
    EXPECT_FALSE(ui::GuideUI::inst().isShowingAny());
}

namespace {
struct Size {
    int width, height;
};
struct NpcScreens : testing::TestWithParam<Size> {};
}  // namespace

INSTANTIATE_TEST_SUITE_P(
    All, NpcScreens, testing::Values(Size{1280, 720}, Size{960, 640}, Size{960, 540}, Size{800, 480}, Size{480, 320}),
    [](const auto& info) { return std::to_string(info.param.width) + "x" + std::to_string(info.param.height); });

TEST_P(NpcScreens, HaveRoomForPeople) {
    const auto [width, height] = GetParam();
    Village test(width, height);
    const std::string name = "npc-" + std::to_string(width) + "x" + std::to_string(height);
    // Calls the server's operation directly, which spares the test the way to the village head.
    test.servers->operations["talk_village"](test.session(), test.role(), {});
    test.settle();
    test.save(name + "-talk");
    TalkUI::inst().hide();
    for (const char* person : {"r1@1", "r2@1", "r3@1"}) {
        NPCInfoUI::inst().open(person);
        test.settle();
        // The second character of the id, so the pictures end in 1, 2 and 3.
        test.save(name + "-" + person[1]);
        const Rect place = NPCInfoUI::inst().boundsIn(&test.stage);
        constexpr double rounding = 0.01;
        EXPECT_TRUE(place.x >= 0 && place.y >= 0 && place.right() <= width + rounding &&
                    place.bottom() <= height + rounding)
            << person;
    }
    // The window of the last person in the loop is still open, and this is the first link in it.
    const auto choice = Village::textIn(*NPCInfoUI::inst().contentPane())->getLinkRectByOrder(0, &test.stage);
    ASSERT_TRUE(choice);
    EXPECT_GE(choice->height, coe::AutoFitButton::getButtonHeight()) << "for a finger";

    // However much one of them says, his words can be read and closed, and the next one stands where he always does.
    NPCInfoUI& window = NPCInfoUI::inst();
    // Noted with r3 in the window, the same person who is opened again at the end, so that the two
    // places can be compared.
    const Point usual{window.x(), window.y()};
    std::string words;
    for (int i = 0; i < 300; ++i) words += "话说当年，";
    test.session().sendJson(CsKeys::ACMD_SHOW_OPS, makeRecord({{"own", "r1@1"}, {"dsc", words}}));
    test.settle();
    test.save(name + "-talkative");
    auto* text = Village::textIn(*window.contentPane());
    const double top = text->toStage({0, 0}).y;
    test.drag({width / 2., height / 2.}, {width / 2., height / 2. - 60});
    // Dragging 60 upwards has to move the text by more than 20, which shows that it can be
    // scrolled.
    EXPECT_LT(text->toStage({0, 0}).y, top - 20);
    test.press("btnClose");
    EXPECT_FALSE(window.isShowing());
    window.open("r3@1");
    test.settle();
    // The long speech must leave no trace in the size or the place of the window.
    EXPECT_EQ((Point{window.x(), window.y()}), usual);
}
