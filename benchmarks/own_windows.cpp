// The player's bag, character and skills from the tap to their first picture, beside opening a large window of plain
// controls.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <functional>

#include "benchmarks/LargeWindow.h"
#include "benchmarks/OwnProcess.h"
#include "core/GameLine.h"
#include "practice/server/Bag.h"
#include "support/Play.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/skill/SkillUI.h"

namespace {

using namespace stage;
using core::CsKeys;
using core::Packet;

// Takes a copy, so sorting leaves the caller's order alone. With an even count it takes the upper
// of the two middle values: index 7 of 14. The list must not be empty, since index 0 would then be
// read.
double median(std::vector<double> all) {
    std::ranges::sort(all);
    return all[all.size() / 2];
}

double timed(const std::function<void()>& work) {
    const double start = own_process::processorTime();
    work();
    return own_process::processorTime() - start;
}

core::SocketClient& client() { return core::GameLine::inst().client(); }

// The servers' answer to a request, as they sent it.
Packet answerTo(test::Play& play, int message, const std::function<void()>& ask) {
    // The listener writes into this local through a reference, so it has to be removed again
    // before the function returns. It is added before ask() runs, or an answer that came at once
    // would be missed.
    Value heard;
    const Delegate<void(Event&)> listener = {&play.stage, "answer",
                                             [&](Event& event) { heard = static_cast<core::XDataEvent&>(event).data; }};
    client().addACmdListener(message, listener);
    ask();
    play.until([&] { return heard.record(); });
    client().removeACmdListener(message, listener);
    Packet answer;
    // For other messages the record goes back into the packet as JSON. The items are written field
    // by field instead, and there the order and width of the writes are the layout of the body: a
    // field moved or left out shifts what a reader gets for the ones after it.
    if (message != CsKeys::ACMD_MY_ITEMS) {
        answer.writeJSON(heard);
        return answer;
    }
    answer.writeLong(heard["money"].num());
    for (const char* key : {"max_bur", "bur"}) answer.writeShort(heard[key].integer());
    for (const char* key : {"type", "sub_type"}) answer.writeString(heard[key].str());
    answer.writeShort(heard["total"].integer());
    for (const Value& item : *heard["items"].list()) {
        answer.writeString(item["rid"].str());
        answer.writeInt(item["count"].integer());
        answer.writeString(item["icon"].str());
    }
    return answer;
}

// Runs in the process of its own and hands its six numbers to report(), which must not return.
// They come in pairs, first and later opening of a window, in the order of the names in
// openingOwnWindows.
[[noreturn]] void openAll() {
    constexpr int turns = 15;
    test::Play play;
    // A window is opened and closed before the measuring starts, so what this sets up once is in
    // none of the times.
    ui::GiveMoneyUI::inst().open("u2", "云儿");
    play.settle();
    ui::GiveMoneyUI::inst().hide();

    std::vector<double> plain, numbers;
    for (int i = 0; i < turns; ++i) {
        // Declared outside the timed work, so that the window outlives it and hiding it is not
        // counted. Here each turn builds a new window, while the three below are single instances
        // that are shown again.
        Ref<coe::Window> window;
        plain.push_back(timed([&] {
            window = bench::largeWindow();
            window->show();
            play.stage.draw();
        }));
        window->hide();
    }
    const struct {
        coe::Window& window;
        int request, answer;
        std::function<void()> ask;
    } windows[] = {
        {ui::MyItemsUI::inst(), CsKeys::QCMD_MY_ITEMS, CsKeys::ACMD_MY_ITEMS,
         [] { client().sendRequest(CsKeys::QCMD_MY_ITEMS, "", "", 0, 20); }},
        {ui::MyInfoUI::inst(), CsKeys::QCMD_VIEW_USER, CsKeys::ACMD_VIEW_USER,
         [&] { client().sendRequest(CsKeys::QCMD_VIEW_USER, play.role().id); }},
        {ui::SkillUI::inst(), CsKeys::QCMD_MY_SKILLS, CsKeys::ACMD_MY_SKILLS,
         [] { client().sendRequest(CsKeys::QCMD_MY_SKILLS, 0, ""); }},
    };
    for (const auto& one : windows) {
        // The answer is fetched once, before the window is first shown. The turns then replay its
        // bytes, so the time the servers need is not in the measurement.
        Packet answer = answerTo(play, one.answer, one.ask);
        std::vector<double> times;
        for (int i = 0; i < turns; ++i) {
            // Set before show(), since the window may send its own request there. With that one
            // stalled, the answer it takes is the one passed to notifyData inside the timed work.
            play.servers->lines[0]->faults[one.request] = practice::Fault::stall;
            Packet body;
            body.assign(answer.bytes());
            times.push_back(timed([&] {
                one.window.show();
                client().notifyData(one.answer, body);
                play.stage.draw();
            }));
            // A window that still waits has not been filled, and its time would look good for the
            // wrong reason.
            if (one.window.modalWaiting()) throw Error("the window did not take the answer");
            play.settle();
            one.window.hide();
            play.settle();
        }
        // The first opening is reported alone and then taken out, so that it does not count among
        // the 14 later ones. Both are divided by the median of the plain window: 30 ms beside 10
        // ms gives 3.
        const double first = times.front();
        times.erase(times.begin());
        numbers.push_back(first / median(plain));
        numbers.push_back(median(times) / median(plain));
    }
    own_process::report(numbers);
}

void openingOwnWindows(benchmark::State& state) {
    // The same function runs on both sides: where inside() holds, openAll() takes over and does
    // not come back, so the loop below belongs to the process that starts the others.
    if (own_process::inside()) openAll();
    const char* names[] = {"bag_first",       "bag_after",    "character_first",
                           "character_after", "skills_first", "skills_after"};
    constexpr double firstLimit = 10, laterLimit = 2.5;
    std::vector<double> all[std::size(names)];
    for (auto _ : state) {
        const own_process::Turn turn = own_process::run("openingOwnWindows");
        state.SetIterationTime(turn.time);
        // Checked before the numbers are read by index, as a turn that broke off may have reported
        // fewer than six.
        if (turn.numbers.size() != std::size(names)) return state.SkipWithError("the windows did not open");
        for (size_t i = 0; i < std::size(names); ++i) all[i].push_back(turn.numbers[i]);
    }
    for (size_t i = 0; i < std::size(names); ++i) {
        const double ratio = median(all[i]);
        state.counters[names[i]] = ratio;
        // Even places are first openings, odd ones later openings: a ratio of 3 passes for
        // character_first but fails for character_after. With five turns the median is the third
        // value, so two slow turns do not decide.
        if (ratio > (i % 2 ? laterLimit : firstLimit)) state.SkipWithError("a window opens too slowly");
    }
}
BENCHMARK(openingOwnWindows)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
