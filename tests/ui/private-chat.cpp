/*
 * Feeds messages to the private chat window, both directly and by typing into it, and reads back
 * the lines it shows. The tests share a fixture that finds the text area inside the window and
 * splits its text into lines. A talk has to be opened before messages are passed in, since the
 * window shows only those of the talk that is open. What it sends is checked at the practice
 * server, byte for byte.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/main/PrivateChatUI.h"

using namespace stage;
using core::CsKeys;

namespace {

struct PrivateChat : testing::Test, test::Play {
    const Ref<ui::PrivateChatUI> window = make<ui::PrivateChatUI>();

    void from(const char* id, const std::string& words, const char* name = "") {
        // The record goes straight to the window without passing the server, so a test decides
        // alone who speaks and when.
        window->addMsg(makeRecord({{"type", 0}, {"from_id", id}, {"from_name", name}, {"msg", words}}));
        frames(2);
    }
    std::string seen() {
        frames(2);
        std::string all;
        for (const std::string& line : lines()) all += line + "|";
        return all;
    }
    std::vector<std::string> lines() {
        std::string text = static_cast<coe::RichTextArea*>(find())->textField()->text();
        std::vector<std::string> found;
        // Lines end with a carriage return. Empty ones are dropped, and so is text after the last
        // return: "a\r\rb\rc" gives a and b.
        for (size_t end; (end = text.find('\r')) != std::string::npos; text = text.substr(end + 1))
            if (end > 0) found.push_back(text.substr(0, end));
        return found;
    }
    // Searches depth first and returns the first rich text area. Without an argument it begins at
    // the content pane, and it gives null when a branch holds none.
    DisplayObject* find(Container* in = nullptr) {
        if (!in) in = window->contentPane();
        for (int i = 0; i < in->count(); ++i) {
            if (dynamic_cast<coe::RichTextArea*>(in->at(i))) return in->at(i);
            if (auto* inner = dynamic_cast<Container*>(in->at(i)))
                if (auto* found = find(inner)) return found;
        }
        return nullptr;
    }
    void say(const char* words) {
        press("txtInput");
        type(words);
        press("发送");
    }
};

}  // namespace

TEST_F(PrivateChat, KeepsTheLastLinesOfATalk) {
    window->open("u9", "云儿");
    for (int i = 1; i <= 41; ++i) from("u9", std::to_string(i));
    from("u8", "不是说给你的");
    window->hide();
    from("u9", "没有人听");
    window->open("u9", "云儿");
    const std::vector<std::string> kept = lines();
    // Of the 41 lines the last 31 stay, 11 to 41. The line from u8 and the one that came while the
    // window was hidden are not among them.
    ASSERT_EQ(kept.size(), 31u);
    EXPECT_EQ(kept.front(), "云儿: 11");
    EXPECT_EQ(kept.back(), "云儿: 41");
}

TEST_F(PrivateChat, ShowsWhatPlayersSayOnceTheServerHasIt) {
    window->open("u2", "云儿");
    std::string frame;
    // This handler takes the place of the server's own and answers nothing, so the sent words must
    // not appear until addMsg hands them back.
    servers->replace(CsKeys::QCMD_CHAT_MSG, [&](practice::Session& session, practice::Role&, practice::Packet&) {
        frame = test::hex(session.frame);
    });
    press("发送");
    EXPECT_EQ(frame, "") << "there is nothing to send";
    say("hi");
    // The first two bytes are 11, the length of the whole frame. At the end come u2 after a
    // two-byte length and hi after a one-byte length.
    EXPECT_EQ(frame, "00 0B 00 07 00 02 75 32 02 68 69");
    EXPECT_EQ(seen(), "");
    window->addMsg(makeRecord({{"to_id", "u2"}, {"msg", "hi <b>"}}));
    from("u2", "/zan", "云");
    save("private-chat");
    EXPECT_EQ(lines()[0], "你: hi <b>");
    EXPECT_EQ(dynamic_cast<TextField*>(test::seenIn(*window, "txtInput"))->text(), "");
}

TEST_F(PrivateChat, WithAnNpcHasNoNames) {
    window->open("r2@1", "村长");
    window->open("r2@1", "村长", true);
    say("你好");
    from("r2@1", "坐，茶刚沏好。");
    // The reply has the same empty from_name as in the first test, but here the name given to open
    // is not put before it.
    EXPECT_EQ(seen(), "你: 你好|坐，茶刚沏好。|");
}
