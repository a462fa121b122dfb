// A chat of 500 lines with links, badges and smileys to which lines are added and from which the oldest
// go, beside the bare text field; and a form of 200 controls.
#include <benchmark/benchmark.h>

#include <chrono>

#include "coe/Form.h"
#include "coe/RichTextArea.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "support/Toolkit.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"

using namespace coe;

namespace {

constexpr int lineCount = 500;
// Ends with a line break, so that each append makes a line of its own that can later be cut off at
// the front.
const std::string plainLine = "[世界]　孙悟空：俺老孙来也，大家一起去打妖怪　38 级以上的来！\n";

// Both benchmarks use the one Stage, so it is emptied before it gets a new screen in memory.
// Loading the libraries happens here, outside the measured loops.
void openToolkit() {
    for (const char* library : {"coe", "win_frame", "qie_tu", "smiley", "vip_icon"}) test::Toolkit::load(library);
    Stage::inst().removeAll();
    Stage::inst().open(make<MemoryScreen>(1280, 720));
}

template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void growingRichText(benchmark::State& state) {
    openToolkit();
    auto chat = make<RichTextArea>();
    chat->addObjectFactory(make<ui::SmileyFactory>());
    chat->addObjectFactory(make<ui::VipIconFactory>());
    chat->setWidth(600);
    chat->setHeight(300);
    Stage::inst().add(chat);
    // Made once and appended again and again, so replacing the smiley codes is not part of
    // append_us.
    auto line = make<HtmlText>(ui::SmileyFactory::parseSmiley(
        "<font color='#FFE080'>[世界]</font><img src='vip:3' width='40' height='27'/><a href='event:menu 1'>孙悟空</a>"
        "：俺老孙来也，大家一起去打妖怪/hanx 38 级以上的来！\n"));
    for (int i = 0; i < lineCount; ++i) chat->appendParsedHtmlText(line);

    // Holds as many lines at the same width but is not put on the stage, so draw_us does not
    // contain it.
    auto bare = make<TextField>();
    bare->setWraps(true);
    bare->setWidth(600);
    bare->setFitsText(true);
    for (int i = 0; i < lineCount; ++i) bare->append(plainLine);

    double appending = 0, deleting = 0, drawing = 0, bareTime = 0;
    for (auto _ : state) {
        appending += seconds([&] { chat->appendParsedHtmlText(line); });
        // A line of the chat can fill several rows. Right after the append there are lineCount + 1
        // equal lines, so the division gives the rows of one: 1002 rows / 501 = 2. Taking off that
        // many keeps the chat at 500 lines; measured before the append, the divisor would be
        // wrong.
        const int shown = chat->textField()->numLines();
        deleting += seconds([&] {
            chat->textField()->deleteLines(0, shown / (lineCount + 1));
            chat->refresh();
        });
        drawing += seconds([&] { Stage::inst().draw(); });
        bareTime += seconds([&] {
            bare->append(plainLine);
            bare->replace(0, bare->lineStart(1), "");
            // The height is asked for within the timed work, so that the layout it needs is
            // counted, and the result is kept from being optimized away.
            benchmark::DoNotOptimize(bare->height());
        });
    }
    // Turns a sum of seconds into microseconds for each iteration: 0.06 s over 300 iterations is
    // 200.
    const double each = 1e6 / double(state.iterations());
    state.counters["append_us"] = appending * each;
    state.counters["delete_us"] = deleting * each;
    state.counters["draw_us"] = drawing * each;
    state.counters["bare_us"] = bareTime * each;
    Stage::inst().removeAll();
}
BENCHMARK(growingRichText)->Unit(benchmark::kMicrosecond)->Iterations(300);

void openingAForm(benchmark::State& state) {
    openToolkit();
    for (auto _ : state) {
        auto form = make<Form>();
        // 40 rows of five controls, caption included, make the 200. The row number goes into the
        // names, as in name7, keep7, job7 and go7, so that no two controls of the form share one.
        for (int i = 0; i < 40; ++i) {
            const std::string n = std::to_string(i);
            form->newLine();
            form->addCapAligned("名称" + n)->addInput("name" + n, 120, "白鹤子");
            form->addCheckBox("keep" + n, 100, "保留");
            form->addComboBox("job" + n, 100, {"长老", "护法", "帮众"});
            form->addButton("go" + n, "前往");
        }
        form->updateLayout();
        Stage::inst().add(form);
        Stage::inst().draw();
        // Taken off again in each iteration, or the next picture would also contain the forms
        // before it. This and the release of the form are part of the measured time.
        form->removeFromParent();
    }
}
BENCHMARK(openingAForm)->Unit(benchmark::kMillisecond);

}  // namespace
