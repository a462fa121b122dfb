// Whose is an answer? Askers on one line, and what the server says handed in message by message.
#include "core/Asking.h"

#include <gtest/gtest.h>

#include <deque>

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "practice/server/GameServer.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

using namespace core;

namespace {

// The tests use two requests: data follows a granted view, while give gets a result and nothing
// more.
constexpr int view = CsKeys::QCMD_VIEW_USER, give = CsKeys::QCMD_GIVE_MONEY;

// Plays the game around the line. It is set as the GamePort, so promptResult writes into the same
// log that the askers and the error listener write into, and one string shows the order in which
// all of them were reached.
struct Line : Object, GamePort {
    Ref<practice::GameServer> server = make<practice::GameServer>();
    std::string log;

    static Ref<Line> open() {
        Clock::makeVirtual();
        CsKeys::build();
        auto line = make<Line>();
        GamePort::set(line.get());
        // An exception that a listener throws comes out here as text, so a test can see it between
        // the entries of the askers.
        Loop::inst().onError.add(
            {line.get(), "error", [&log = line->log](const std::string& text) { log += "error:" + text + " "; }});
        client().connection().setServer("127.0.0.1", std::make_shared<std::vector<int>>(1, line->server->port()));
        client().connect();
        // The connection is made only while the loop runs. The count of polls is limited, so a
        // server that does not answer fails the test instead of hanging it.
        for (int i = 0; i < 2000 && !client().connection().connected(); ++i) Loop::inst().poll(1);
        EXPECT_TRUE(client().connection().connected());
        return line;
    }
    static SocketClient& client() { return GameLine::inst().client(); }

    void promptResult(const Value& result, bool) override { log += "told:" + result["msg"].str() + " "; }

    // What has happened since the last message, and by this one.
    std::string say(int message, const Packet& body) {
        // The message is handed straight to the client and does not cross the socket. Taking the
        // log also empties it, so what askers wrote while asking, such as "a+ ", stands in front
        // of what this message caused, and no entry is seen twice.
        Packet received;
        received.assign(body.bytes());
        client().notifyData(message, received);
        return std::exchange(log, {});
    }
    // The body is two bytes for the request, one for the code, then the words. Code 0 grants here
    // and 1 refuses.
    std::string result(int request, int code, const std::string& words) {
        Packet body;
        body.writeShort(request);
        body.writeByte(code);
        body.writeString(words);
        return say(CsKeys::ACMD_RET, body);
    }
    // The data names the user it is about but not the question it answers, which is why an Asker
    // has to decide in isMyAnswer.
    std::string data(const std::string& user) {
        Packet body;
        body.writeJSON(makeRecord({{"id", user}}));
        return say(CsKeys::ACMD_VIEW_USER, body);
    }
};

// Writes what happens to it under its name: "a+ " for covered, "a- " for uncovered, "a=0 " for a
// result with its code, "a:u1 " for data about u1. The log is a reference into the Line, so the
// tests make the Line first and it outlives the askers they hold.
struct Asker : Object, Asking {
    Asker(Line& line, std::string called) : log(line.log), name(std::move(called)) {}
    void onMade() override {
        hearAnswer(CsKeys::ACMD_VIEW_USER, view, {this, "user", [this](const Value& user) {
                                                      log += name + ":" + user["id"].str() + " ";
                                                      // Runs after the entry is written, so an onData that
                                                      // throws still leaves a trace of the data that came.
                                                      if (onData) onData();
                                                  }});
    }
    bool isMyAnswer(int, const Value& user) override {
        // Two filters that must both pass. With inTurn set, data counts only when this asker is
        // next for view; with wanted set, only when the id matches. With neither, he takes data
        // about anybody.
        return (!inTurn || isNext(view)) && (wanted.empty() || user["id"].view() == wanted);
    }
    void onCovered(bool covered) override { log += name + (covered ? "+ " : "- "); }

    void ask(int request, const std::string& argument = {}) { Asking::ask(request, done(), argument); }
    void askUncovered(int request, const std::string& argument = {}) {
        Asking::askUncovered(request, done(), argument);
    }
    Heard done() {
        return {this, "done", [this](const Value& result) { log += name + "=" + result["code"].str() + " "; }};
    }
    using Asking::Answered;
    using Asking::endWaits;
    using Asking::follow;
    using Asking::keepQuiet;
    using Asking::waits;

    std::string& log;
    const std::string name;
    bool inTurn = false;
    std::string wanted;  // takes data about him only
    std::function<void()> onData;
};

}  // namespace

TEST(Answers, ThatNobodyWaitsForAreToldOnceAndFollowed) {
    auto line = Line::open();
    auto keeper = make<Asker>(*line, "keeper"), asker = make<Asker>(*line, "a");
    // The number written is how many arguments the answered question had: 0 when nobody asked, 1
    // after ask(give, "u2").
    Asker::follow(give, {keeper.get(), "given", [&](const Asker::Answered& answered) {
                             line->log += "follows:" + std::to_string(answered.arguments.size()) + " ";
                         }});
    EXPECT_EQ(line->result(give, 1, "no"), "follows:0 told:no ");
    asker->ask(give, "u2");
    // The order matters: the cover goes first, then the follower runs, then the player is told,
    // and the asker hears his result last.
    EXPECT_EQ(line->result(give, 0, "yes"), "a+ a- follows:1 told:yes a=0 ");
    // The question was used up by the answer before, so this one counts as unasked again and
    // brings no arguments.
    EXPECT_EQ(line->result(give, 0, "again"), "follows:0 told:again ");

    // Silences grants only: the refusal below is still told, and the follower runs for both.
    Asker::keepQuiet(give);
    EXPECT_EQ(line->result(give, 0, "joined"), "follows:0 ");
    EXPECT_EQ(line->result(give, 1, "full"), "follows:0 told:full ");

    // Who listens to the client tells them himself, whoever asked.
    Line::client().addARetListener(view, {keeper.get(), "heard", [&](Event&) { line->log += "heard "; }});
    EXPECT_EQ(line->result(view, 1, "no"), "heard ");
    asker->ask(view);
    EXPECT_EQ(line->result(view, 1, "no"), "a+ a- a=1 heard ");
}

TEST(Answers, ThatWereLostLeaveNobodyCovered) {
    auto line = Line::open();
    // Once the lost answer is missing altogether, once its result arrives and only the data is
    // lost.
    for (bool granted : {false, true}) {
        SCOPED_TRACE(granted);
        auto asker = make<Asker>(*line, "a");
        for (int i = 0; i < 2; ++i) asker->askUncovered(view);
        EXPECT_EQ(line->data("u1"), "a:u1 ");
        asker->ask(view);
        // Taking the result emptied the log, so its text is put back for the next line to compare
        // both messages in one string.
        if (granted) line->log = line->result(view, 0, "");
        EXPECT_EQ(line->data("u2"), granted ? "a+ a- told: a=0 a:u2 " : "a+ a- a:u2 ");
        // The other one was late only.
        EXPECT_EQ(line->data("u3"), "a:u3 ");
        // Three questions were asked and u1, u2 and u3 answered them, so nobody is left to take a
        // fourth.
        EXPECT_EQ(line->data("u4"), "");
    }
}

// The window is used again and again, and each answer is taken for that of the question before.
TEST(Answers, ThatWereLostAgeHoweverOftenTheSameIsAsked) {
    auto line = Line::open();
    auto asker = make<Asker>(*line, "a");
    asker->ask(view, "u1");
    asker->endWaits();
    for (int i = 0; i < 3; ++i) {
        // The question given up above never gets an answer of its own. Three rounds put 24000 on
        // the clock since then, while each round adds a fresh question with the same argument.
        Clock::advance(8000);
        asker->ask(view, "u1");
        line->data("u1");
    }
    asker->ask(view, "u1");
    // The refusal has to reach the question just asked. If it were still charged to the abandoned
    // one, "a=1" would be missing.
    EXPECT_EQ(line->result(view, 1, "no"), "a+ a- told:no a=1 ");
}

TEST(Answers, MayComeWhenNothingElseKeepsWhoAsked) {
    auto line = Line::open();
    auto asker = make<Asker>(*line, "a");
    asker->ask(view);
    asker->endWaits();
    asker = nullptr;
    // Only the entries from asking and giving up are left in the log; the data itself reaches
    // nobody.
    EXPECT_EQ(line->data("u1"), "a+ a- ");

    // He gives up while his data is still to follow.
    asker = make<Asker>(*line, "b");
    asker->ask(view);
    line->result(view, 0, "");
    // The last Ref here is dropped on the next line and the plain pointer is used after it. That
    // works only because the wait for the data still keeps the asker alive until endWaits.
    Asker* gone = asker.get();
    asker = nullptr;
    gone->endWaits();
    EXPECT_EQ(line->data("u1"), "");
}

TEST(Answers, GoInTurnWhereTheyDoNotSayWhoseTheyAre) {
    auto line = Line::open();
    Ref<Asker> all[] = {make<Asker>(*line, "a"), make<Asker>(*line, "b"), make<Asker>(*line, "c")};
    for (const auto& asker : all) {
        asker->inTurn = true;
        asker->askUncovered(view);
    }
    // Giving up does not free the place in the order: the server still answers that question, so
    // u2 is swallowed on behalf of b, and c gets u3 and not u2.
    all[1]->endWaits();
    EXPECT_EQ(line->data("u1"), "a:u1 ");
    EXPECT_EQ(line->data("u2"), "");
    EXPECT_EQ(line->data("u3"), "c:u3 ");
    // One that never comes holds up the next ones for a while only.
    all[0]->askUncovered(view);
    Clock::advance(25000);
    all[1]->askUncovered(view);
    // After 25000 the unanswered question of a no longer counts as next, so b is served.
    EXPECT_EQ(line->data("u4"), "b:u4 ");
}

TEST(Answers, InTurnPassOverDataThatNeverFollowedItsResult) {
    auto line = Line::open();
    const auto search = [&](const char* name) {
        // The Ref ends with this function, so from then on only the open question holds the asker.
        auto asker = make<Asker>(*line, name);
        asker->inTurn = true;
        asker->ask(view);
    };
    search("a");
    line->result(view, 0, "");
    // The result of a was granted but its data never came. After a short pause as well as a long
    // one, the next data belongs to b, who asked later, and a must not take it.
    for (double pause : {5000, 25000}) {
        Clock::advance(pause);
        search("b");
        EXPECT_EQ(line->data("u1"), "b+ b- b:u1 ");
    }

    // A result that was long in coming has its data still before it.
    search("c");
    Clock::advance(25000);
    search("d");
    line->result(view, 0, "");
    // The result went to c as the oldest, 25000 after asking, so the first data is his. The cover
    // of d stays until his own data comes, which is why "d- " stands only in the last line.
    EXPECT_EQ(line->data("u2"), "c:u2 ");
    EXPECT_EQ(line->data("u3"), "d- d:u3 ");
}

// Some give up, and the server refuses, sends what it found, or grants the search before that.
TEST(Answers, InTurnAreNeverThoseOfAnother) {
    auto line = Line::open();
    // What the server still owes for one question. Both flags mean a grant and then data, result
    // alone a refusal, data alone an answer without any result. An asker who gives up stays in
    // this queue, because the server answers him all the same.
    struct Search {
        Ref<Asker> asker;
        bool result, data;  // still to come
    };
    for (int round = 0; round < 2000 && !testing::Test::HasFailure(); ++round) {
        // The round number is the seed, so a failing round can be played again alone. The loop
        // ends at the first failure, which keeps the printed trail that of the broken round.
        Chance::seed(round);
        std::deque<Search> open;
        std::vector<Ref<Asker>> waiting;
        std::string trail;
        // Lets the server take one step for its oldest question. In the trail "a=" is a grant,
        // "a!" a refusal, "a:" data, "a?" a question and "a-" giving up.
        const auto answer = [&] {
            Search& next = open.front();
            const std::string name = next.asker->name;
            trail += " " + name + (next.result ? next.data ? "=" : "!" : ":");
            if (std::exchange(next.result, false)) {
                line->result(view, !next.data, "");
                // After a grant the question stays at the front, so its data comes before anything
                // for the next one.
                if (next.data) return;
            } else {
                const std::string heard = line->data(name);
                // Among those still waiting, exactly the owner may hear the data. If he gave up,
                // nobody may.
                for (const Ref<Asker>& one : waiting)
                    EXPECT_EQ(heard.find(one->name + ":") != heard.npos, one->name == name)
                        << one->name << " in round " << round << trail;
            }
            // next refers into the queue, so its asker has to be looked up before the front is
            // popped.
            std::erase(waiting, next.asker);
            open.pop_front();
        };
        for (char name = 'a'; name < 'k';) {
            const int what = Chance::between(0, 3);
            if (what == 0 && !open.empty()) {
                answer();
            } else if (what == 1 && !waiting.empty()) {
                trail += " " + waiting.back()->name + "-";
                waiting.back()->endWaits();
                waiting.pop_back();
            } else {
                auto asker = make<Asker>(*line, std::string(1, name++));
                trail += " " + asker->name + "?";
                asker->inTurn = true;
                asker->ask(view, asker->name);
                const int kind = Chance::between(0, 2);
                open.push_back({asker, kind != 0, kind != 1});
                waiting.push_back(asker);
            }
        }
        while (!open.empty()) answer();
    }
}

TEST(Answers, ReachTheOthersWhenOneFails) {
    auto line = Line::open();
    auto first = make<Asker>(*line, "a"), second = make<Asker>(*line, "b");
    first->onData = [] { throw Error("broken"); };
    first->ask(view);
    second->ask(view);
    // One message serves both askers, since neither is in turn nor wants a certain user. The entry
    // of a is written before he throws, and b is still reached after the error.
    EXPECT_EQ(line->data("u1"), "a+ b+ a- b- a:u1 error:broken b:u1 ");
}

// Windows turn to others, or look again, while the server answers one request after the other and refuses some.
TEST(Answers, LeaveNobodyWaitingWhateverIsAskedMeanwhile) {
    auto line = Line::open();
    Ref<Asker> all[] = {make<Asker>(*line, "a"), make<Asker>(*line, "b"), make<Asker>(*line, "c")};
    std::deque<std::string> asked;  // about whom
    std::string trail;
    const auto answer = [&] {
        const std::string user = asked.front();
        asked.pop_front();
        const bool refused = Chance::between(0, 2) == 0;
        trail += " " + user + (refused ? "!" : "");
        if (!refused) return void(line->data(user));
        const std::string heard = line->result(view, 1, "no");
        // Told exactly once: the first and the last place are the same. The check before it is
        // needed because two missing places would also be equal.
        EXPECT_NE(heard.find("told:"), std::string::npos);
        EXPECT_EQ(heard.find("told:"), heard.rfind("told:"));
    };
    for (int round = 0; round < 2000 && !testing::Test::HasFailure(); ++round) {
        Chance::seed(round);
        trail.clear();
        for (int step = 0; step < 12; ++step) {
            if (!asked.empty() && Chance::between(0, 1)) {
                answer();
                continue;
            }
            Asker& asker = *all[Chance::between(0, 2)];
            // An asker without a user always chooses one. Later he sometimes keeps him and asks
            // again while the earlier question may still be open, and sometimes gives up first and
            // turns to another.
            if (asker.wanted.empty() || Chance::between(0, 2)) {
                asker.endWaits();
                asker.wanted = "u" + std::to_string(Chance::between(1, 3));
            }
            asker.ask(view, asker.wanted);
            asked.push_back(asker.wanted);
            trail += " " + asker.name + "?" + asker.wanted;
        }
        while (!asked.empty()) answer();
        // Every question has had its answer by now, so a wait that is left over was lost track of.
        // The askers live through all rounds, so it would also spill into the next one.
        for (const auto& asker : all) EXPECT_FALSE(asker->waits()) << asker->name << " in round " << round << trail;
    }
}
