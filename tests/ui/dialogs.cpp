/*
 * Plays the dialogs that interrupt the game: messages, questions, the choice of how to revive, and
 * the waiting veil. Buttons are found by their captions and tapped, and the callbacks write into a
 * log that shows which ran and in what order. Much depends on time, such as the short wait before
 * a new question takes taps and the minute after which the dead are sent to town, so the tests
 * advance the clock in measured steps.
 */
#include <gtest/gtest.h>

#include "coe/AutoFitButton.h"
#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "support/Play.h"
#include "ui/ConfirmDialog.h"
#include "ui/MessageDialog.h"
#include "ui/ModalWaitingUI.h"
#include "ui/ReliveDialog.h"

using namespace stage;
using core::CsKeys;

namespace {

// The button that says so, somewhere in the window.
DisplayObject* button(Container& in, const std::string& caption) {
    // Searches depth first in child order and gives the first match, or null. The recursive call
    // needs the :: because the local variable of the same name hides the function.
    for (int i = 0; i < in.count(); ++i) {
        auto* button = dynamic_cast<coe::AutoFitButton*>(in.at(i));
        if (button && button->text() == caption) return button;
        if (auto* inside = dynamic_cast<Container*>(in.at(i)))
            if (DisplayObject* found = ::button(*inside, caption)) return found;
    }
    return nullptr;
}

}  // namespace

TEST(Dialogs, AMessageClosesBeforeItsCallAndItsLinksAreCommands) {
    test::Play test;
    auto message = make<ui::MessageDialog>();
    std::string log;
    // The callback opens the next message on the same dialog. Had the first one closed after its
    // call instead of before, it would take the second away with it.
    message->open("你的背包已满，请先整理[url=open 背包]背包[/url]。\n<b>一</b>", "", [&] {
        log += message->isShowing() ? "shown" : "closed";
        message->open("第二条", "知道了");
    });
    test.save("message-dialog");
    test.tap(button(*message, "确定"));
    EXPECT_EQ(log, "closed");
    test.tap(button(*message, "知道了"));
    EXPECT_FALSE(message->isShowing());
}

TEST(Dialogs, ALaterMessageDoesNotLoseWhatAnEarlierOneOffers) {
    test::Play test;
    auto message = make<ui::MessageDialog>();
    int retried = 0;
    message->open("连接断开", "重试", [&] { ++retried; });
    message->open("连接失败", "重试", [&] { ++retried; });
    // Four messages take just two taps: one 确定 clears both plain ones, and one 重试 the two offers,
    // with a single callback run.
    message->open("背包已满");
    message->open("物品已经不在了");
    test.tap(button(*message, "确定"));
    test.tap(button(*message, "重试"));
    EXPECT_FALSE(message->isShowing());
    EXPECT_EQ(retried, 1);
}

TEST(Dialogs, AQuestionStaysWhenItsAnswerWantsOrAsksAnother) {
    test::Play test;
    auto question = make<ui::ConfirmDialog>();
    std::string log;
    // Returning true keeps the question open. NO is 1 and yes is 0, so refusing first and then
    // agreeing logs 10.
    question->open("丢弃这件物品？", [&](int choice) {
        log += std::to_string(choice);
        return choice == ui::ConfirmDialog::NO;
    });
    test.save("confirm-dialog");
    test.tap(button(*question, "否"));
    EXPECT_TRUE(question->isShowing());
    test.tap(button(*question, "是"));
    EXPECT_EQ(log, "10");
    EXPECT_FALSE(question->isShowing());

    // Here the answer returns false to close, yet the question that it has just opened must stay.
    question->open("一？", [&](int) {
        question->open("二？");
        return false;
    });
    test.advance(500);
    test.tap(button(*question, "是"));
    EXPECT_TRUE(question->isShowing());
    test.tap(button(*question, "否"));
    EXPECT_FALSE(question->isShowing());
}

TEST(Dialogs, AQuestionWaitsForTheOneBeforeIt) {
    test::Play test;
    std::string log;
    // The text is copied into the answer, which runs long after ask() has returned; the log is
    // shared by reference.
    const auto ask = [&](const std::string& what) {
        test.game->confirm(
            what, [&log, what] { log += what; }, [&log] { log += "-"; });
    };
    const auto yes = [&] { return button(coe::WindowManager::inst(), "是"); };
    ask("卖扇子？");
    ui::ReliveDialog::inst().open("");  // lies over it
    ask("买还魂丹？");
    // The same question asked twice is put once: after a single yes to it, no button is left.
    ask("买还魂丹？");
    test.game->showModalWait();          // its veil lies below all questions
    for (int tap = 0; tap < 2; ++tap) {  // 200 ms apart
        test.tap(yes());
        test.advance(200);
    }
    EXPECT_EQ(log, "卖扇子？") << "the second tap was none on the next question";
    // The tap 200 after the change of questions was ignored. With 500 more, the new question takes
    // it.
    test.advance(500);
    test.tap(yes());
    test.advance(100);
    EXPECT_EQ(log, "卖扇子？买还魂丹？");
    EXPECT_FALSE(yes());
    test.game->closeModalWait();

    // An answer that fails, the back key and a server that asks without end leave a way on.
    test.keepErrors = true;
    // The callback throws. The error must be collected, and the questions behind it must still
    // come up.
    test.game->confirm("一？", [] { throw Error("broken"); });
    for (int i = 0; i < 1000; ++i) ask(std::to_string(i));
    test.advance(500);
    test.tap(yes());
    EXPECT_EQ(test.errors.size(), 1u);
    int questions = 0;
    // The comma lets 100 pass before looking for the next question. Of the thousand asked, ten are
    // left to answer.
    for (; test.advance(100), yes(); ++questions) test.key(key::back);
    EXPECT_EQ(questions, 10);
}

TEST(Dialogs, WhoRevivesOnTheSpotIsNotSentToTown) {
    test::Play test;
    std::string asked;
    // This handler sends no answer, so the request stays open until the test sends a result
    // itself.
    test.servers->replace(CsKeys::QCMD_RELIVE, [&](practice::Session&, practice::Role&, practice::Packet& request) {
        asked += request.readByte() ? "here " : "town ";
    });
    ui::ReliveDialog& relive = ui::ReliveDialog::inst();
    relive.open("");
    // The request goes out at 58,500, and the minute ends during the next 5000. While the server
    // owes an answer, the dialog must not ask for town as well.
    test.advance(58500);
    test.tap(button(relive, "原地复活"));
    test.advance(5000);
    test.settle();
    EXPECT_EQ(asked, "here ");
    // After the refusal the minute is long over, so the request for town follows by itself.
    test.session().result(CsKeys::QCMD_RELIVE, 1, "身上没有还魂丹");
    test.settle();
    test.advance(3000);
    test.settle();
    EXPECT_EQ(asked, "here town ") << "he was refused";
}

TEST(Dialogs, TheDeadAreSentToTownAfterAMinute) {
    test::Play test;
    auto& heard = test.servers->lines[0]->heard;
    ui::ReliveDialog& relive = ui::ReliveDialog::inst();
    relive.open("青狼妖");
    test.save("relive-dialog");
    test.advance(10000);
    relive.open("");  // begins again
    // Opening again restarts the minute: 58,000 later, 68,000 after the first opening, nothing has
    // been sent, and 3000 more bring the one request.
    test.advance(58000);
    test.settle();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), CsKeys::QCMD_RELIVE), 0);
    test.advance(3000);
    test.settle();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), CsKeys::QCMD_RELIVE), 1);
    relive.open("");
    // Hiding the dialog stops its countdown, so the count stays at 1 after another 61,000.
    relive.hide();
    test.advance(61000);
    test.settle();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), CsKeys::QCMD_RELIVE), 1);
}

TEST(Dialogs, TheVeilShowsWhatTheGameWaitsFor) {
    test::Play test;
    auto veil = make<ui::ModalWaitingUI>(1280, 720);
    veil->show(core::WaitKind::ENTERING_SCENE);
    test.save("modal-wait");
    EXPECT_EQ(veil->count(), 1);
    auto* title = dynamic_cast<Container*>(veil->at(0))->need<Clip>("mcTitle");
    EXPECT_EQ(title->currentFrame(), 3);
    // Showing the veil twice must not add a second child, and it has to stay the topmost child of
    // the game.
    veil->show();
    EXPECT_EQ(veil->count(), 1);
    EXPECT_EQ(test.game->indexOf(veil.get()), test.game->count() - 1);
}
