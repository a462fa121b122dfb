// Opening a window with 200 controls, up to its first picture. It has to fit into one frame.
#include <benchmark/benchmark.h>

#include "coe/AutoFitButton.h"
#include "coe/CheckBox.h"
#include "stage/loop/Frames.h"
#include "support/Toolkit.h"

namespace {

using namespace coe;

constexpr int controls = 200, inARow = 8;

Ref<DisplayObject> control(int i) {
    if (i % 4 < 2) {
        auto button = make<AutoFitButton>();
        button->setText("领取");
        return button;
    }
    if (i % 4 == 2) {
        auto box = make<CheckBox>();
        box->setText("自动");
        return box;
    }
    auto input = make<TextField>();
    input->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT, .size = CoeConfig::SMALL_FONT_SIZE});
    input->setEditable(true);
    input->setBackground(CoeConfig::FORM_INPUT_BG_COLOR);
    input->setWidth(100);
    input->setHeight(CoeConfig::FORM_TEXTFIELD_HEIGHT);
    input->setText("第" + std::to_string(i) + "项");
    return input;
}

void openingAWindow(benchmark::State& state) {
    test::Toolkit game;
    for (auto _ : state) {
        auto window = make<Window>();
        window->setDefaultSize(1);
        for (int i = 0; i < controls; ++i) {
            Ref<DisplayObject> each = control(i);
            each->setPosition(20 + i % inARow * 140, 30 + i / inARow * 21);
            window->contentPane()->add(each);
        }
        window->show();
        game.stage.draw();
        state.PauseTiming();
        window->hide();
        state.ResumeTiming();
    }
    // The part of a frame's time that it takes, to be below 1.
    state.counters["of_a_frame"] = benchmark::Counter(
        1.0 / Frames::rate, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(openingAWindow)->Unit(benchmark::kMillisecond);

}  // namespace
