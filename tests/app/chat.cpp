/*
 * Checks how messages turn into chat lines, whose texts are read for tags, which picture addresses
 * are accepted and how old lines are dropped. Messages go in through ChatHandler, and the tests
 * read the parsed lines back from its list for each channel. written() flattens a line into one
 * string, so that wording, links and pictures are compared together.
 */
#include <gtest/gtest.h>

#include "coe/ports/IconPort.h"
#include "game/world/DownloadManager.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"
#include "ui/main/ChatHandler.h"

using namespace stage;
using ui::ChatHandler;

namespace {

// The text, then each link with its address and each picture.
std::string written(const coe::HtmlText& line) {
    std::string all = line.iParsedText;
    for (const auto& element : line.iElements) {
        // get_if gives null for other kinds of element, which are passed over.
        if (auto* link = std::get_if<coe::HtmlText::Link>(&element.info)) all += "<" + link->url + ">";
        if (auto* image = std::get_if<coe::HtmlText::Image>(&element.info)) all += "<" + image->src + ">";
    }
    return all;
}

}  // namespace

TEST(ChatLines, SayWhoSpeaksAndKeepTextsHarmless) {
    test::Play play;
    ChatHandler& chat = ChatHandler::inst();
    // `line` is what written() must return. A name like "v5#云儿" loses its prefix and gains the
    // picture vip:5, and line breaks inside names and texts become spaces. Tags stay as plain
    // letters in a player's text, but are read in system messages without a sender and in those of
    // a [GM] name.
    const struct {
        int channel;
        const char *fromId, *from, *to, *text, *line;
    } cases[] = {
        {ChatHandler::WORLD, "u2", "Tom", "", "a\nb [b]c[/b]", "〖世界〗Tom说：a b [b]c[/b]\n<event:menu u2 Tom>"},
        {ChatHandler::WORLD, "u2", "[GM]大", "", "[b]c[/b]", "〖世界〗[GM]大说：c\n<event:menu u2 [GM]大>"},
        {ChatHandler::CLAN, "u2", "v5#云'\"<儿", "", "<i>&",
         "〖帮派〗　云'\"<儿说：<i>&\n<vip:5><event:menu u2 云'\"<儿>"},
        {ChatHandler::PRIVATE, "u2", "v5#云儿", "小龙", "在吗",
         "〖私聊〗　云儿对你说：在吗 [回复]\n<vip:5><event:menu u2 云儿><event:reply 云儿>"},
        {ChatHandler::PRIVATE, "u1", "小龙", "Tom", "好/xin",
         "〖私聊〗你对Tom说：好　\n<event:menu u2 Tom><smiley:/xin>"},
        {ChatHandler::SPEECH, "u9", "路人", "", "早", "路人说：早\n<event:menu u9 路人>"},
        {ChatHandler::SYSTEM, "", "", "", "[url=event:go s2]走[/url]", "〖系统〗走\n<event:go s2>"},
        {ChatHandler::SYSTEM, "u2", "Tom", "", "[b]c[/b]", "〖系统〗Tom说：[b]c[/b]\n<event:menu u2 Tom>"},
        {ChatHandler::TEAM, "u2", "v5#T\nom", "", "走", "〖队伍〗　T om说：走\n<vip:5><event:menu u2 T om>"},
    };
    for (const auto& each : cases) {
        // The receiver is u2 in each case. When the player himself, u1, writes to Tom, the menu
        // link must therefore name u2 and not the sender.
        auto message = makeRecord({{"type", each.channel},
                                   {"from_id", each.fromId},
                                   {"from_name", each.from},
                                   {"to_id", "u2"},
                                   {"to_name", each.to},
                                   {"msg", each.text}});
        chat.addChatMsg(message);
        EXPECT_EQ(written(*chat.iChatMsgs[size_t(each.channel)].back()), each.line);
    }
    // The last private message was the player's own to Tom, so the receiver has taken the place of
    // 云儿, who wrote before.
    EXPECT_EQ(chat.iLastPmUser, "Tom");
    const size_t lines = chat.iAllChatMsgs.size();
    // A type that is not accepted has to throw before a line is stored, so the count stays the
    // same.
    EXPECT_THROW(chat.addChatMsg(makeRecord({{"type", 8}, {"msg", "x"}})), Error);
    EXPECT_EQ(chat.iAllChatMsgs.size(), lines);
}

// Everybody near who speaks would fetch his pictures, and could tap his links.
TEST(ChatLines, AreReadForTagsOnlyWhenTheGameSpeaks) {
    test::Journey journey;
    journey.enter("s2");
    const game::Cell here = journey.me().pathPosition();
    // Serves users and NPCs alike, which differ in the key of their id; both stand two cells from
    // the player.
    const auto near = [&](const char* key, const char* name, int index) {
        return makeRecord(
            {{key, name}, {"ind", index}, {"faction", 1}, {"sex", 1}, {"pos_x", here.x + 2}, {"pos_y", here.y}});
    };
    journey.world().addUser(near("id", "u77", 77));
    journey.world().addNPC(near("rid", "r101@901", 901));
    // A user in sight, an id that nobody here has, an NPC in sight and no speaker at all. The
    // unknown id is treated like a player, so its tags stay plain text.
    const std::pair<const char*, bool> speakers[] = {{"u77", false}, {"gone", false}, {"r101@901", true}, {"", true}};
    for (auto [speaker, tags] : speakers) {
        ChatHandler::inst().addChatMsg(makeRecord(
            {{"type", ChatHandler::SPEECH + 0}, {"from_id", speaker}, {"msg", "[img]http://x/y.png[/img]"}}));
        EXPECT_EQ(written(*ChatHandler::inst().iChatMsgs[ChatHandler::SPEECH].back()),
                  tags ? "　\n<http://x/y.png>" : "[img]http://x/y.png[/img]\n")
            << speaker;
    }
}

// An address must lie under the base URL and stay there. "res.evil" begins with the same letters
// but is another folder, while ".." and its escaped form lead out again. A query such as "?v=2"
// does no harm to a match.
TEST(PicturesInTexts, ComeFromTheResourceServerOnly) {
    test::Play play;
    game::DownloadManager::inst().resLocation()->setBaseURL("http://ours.cn/res");
    for (const char* address : {"http://ours.cn/res/help/map.png", "http://ours.cn/res/a.png?v=2"})
        EXPECT_TRUE(coe::IconPort::inst().isOurs(address)) << address;
    for (const char* address :
         {"", "file:/etc/passwd", "FILE:/x.png", "//ours.cn/res/a.png", "a.png", "http://ours.cn/a.png",
          "http://ours.cn/res.evil/a.png", "http://ours.cn/res@evil/a.png", "http://ours.cn/res/../a.png",
          "http://ours.cn/res/%2e%2e/a.png", "http://ours.cn/res//evil/a.png", "http://ours.cn/res/\\evil\\a.png"})
        EXPECT_FALSE(coe::IconPort::inst().isOurs(address)) << address;
    // The address belonged to the base URL that was just replaced, so it no longer counts.
    game::DownloadManager::inst().resLocation()->setBaseURL("");
    EXPECT_FALSE(coe::IconPort::inst().isOurs("http://ours.cn/res/a.png"));
}

// The history is cut only when it passes 60: the 61st line drops the twenty oldest, which leaves
// 41 with 21 at the front. Lines from addSysMsg() do not enter the list of all messages.
TEST(ChatLines, OldOnesGoTwentyAtOnce) {
    test::Play play;
    ChatHandler& chat = ChatHandler::inst();
    for (int i = 1; i <= 61; ++i) chat.addSysMsg(std::to_string(i));
    const auto& history = chat.iChatMsgs[ChatHandler::SYSTEM];
    ASSERT_EQ(history.size(), 41u);
    EXPECT_EQ(history.front()->iParsedText, "〖系统〗21\n");
    EXPECT_TRUE(chat.iAllChatMsgs.empty());
}
