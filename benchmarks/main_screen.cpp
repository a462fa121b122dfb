// The main screen over a scene that never rests, beside its own pictures as bare bitmaps.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "core/Texts.h"
#include "mv/Player.h"
#include "mv/ports/MainPort.h"
#include "stage/display/Bitmap.h"
#include "support/Toolkit.h"
#include "ui/main/MainUI.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"

namespace {

using namespace stage;
using mv::MainUpdates;

// Takes down the pictures that something is drawn with, each as a bitmap in its place.
struct Pictures : Painter {
    Ref<Sprite> bitmaps = make<Sprite>();

    void image(const Image& image, const Rect&, const Rect& to, bool smoothing) override {
        auto bitmap = make<Bitmap>(const_cast<Image*>(&image), smoothing);
        const Rect place = state.matrix.apply(to);
        bitmap->setPosition(place.x, place.y);
        bitmap->setWidth(place.width);
        bitmap->setHeight(place.height);
        bitmap->setAlpha(state.alpha);
        bitmaps->add(bitmap);
    }
    void rectangle(const Rect&, uint32_t, double) override {}
    void pushMask(const Rect&) override {}
    void popMask() override {}
    Rect visible() const override { return {0, 0, 1280, 720}; }
};

struct Game : test::Toolkit {
    Game() : Toolkit(1280, 720, {"main", "ui_common", "smiley", "vip_icon"}) {
        core::Texts::init();
        for (const char* key : {"hp", "max_hp", "mp", "max_mp"}) mv::Player::inst().data()->set(key, 500);
        game->add(&screen);
        for (const char* each : {"petPanel", "critterPanel", "userPanel.btnFly"})
            screen.iPanel->need<DisplayObject>(each)->setVisible(true);
        screen.signs().showFbTools();
        screen.signs().showGuaJiSign();
        screen.updatePlayerInfo();
        frames(15);
        // Something always moves behind it.
        scene->graphics().fill(0x4A7B4E).rect(0, 0, 1280, 720);
        game->addAt(scene, 0);
    }
    // The best of many frames, in seconds.
    double frame() {
        double best = 1e9;
        for (int i = 0; i < 40; ++i) {
            scene->setX(scene->x() == 0 ? 1 : 0);
            const auto start = std::chrono::steady_clock::now();
            stage.draw();
            best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        return best;
    }
    ui::MainUI& screen = ui::MainUI::inst();
    Ref<Sprite> scene = make<Sprite>();
};

Game& theGame() {
    static Game game;
    return game;
}

// `of_its_pictures` is how much longer a frame takes than one with nothing but those pictures.
void mainScreen(benchmark::State& state) {
    Game& game = theGame();
    Pictures pictures;
    game.screen.paint(pictures);
    for (auto _ : state) game.frame();
    const double all = game.frame();
    game.game->replace(&game.screen, pictures.bitmaps);
    const double alone = game.frame();
    game.game->replace(pictures.bitmaps.get(), &game.screen);
    state.counters["pictures"] = pictures.bitmaps->count();
    state.counters["of_its_pictures"] = all / alone;
    if (all > 1.25 * alone) state.SkipWithError("the main screen costs more than its pictures");
}

// A tick in which the player's health has changed so often: it is drawn once, however many there were.
void healthChanges(benchmark::State& state) {
    Game& game = theGame();
    int health = 0;
    for (auto _ : state) {
        for (int i = 0; i < state.range(0); ++i) {
            mv::Player::inst().data()->set("hp", health = (health + 7) % 500);
            MainUpdates::updatePlayerFlag |= MainUpdates::UPDATE_HP;
        }
        game.frames();
        game.stage.draw();
    }
}

// A tick in which four people say something, with both chat panels open, beside one line for a long rich text: added,
// and the oldest taken away. Neither is drawn.
void chatLines(benchmark::State& state) {
    using Time = std::chrono::steady_clock;
    auto timed = [](auto work) {
        const auto start = Time::now();
        work();
        return std::chrono::duration<double>(Time::now() - start).count();
    };
    Game& game = theGame();
    auto line = make<coe::HtmlText>(ui::SmileyFactory::parseSmiley(
        "<font color='#FFE080'>[世界]</font><img src='vip:3' width='40' height='27'/><a href='event:menu 1'>孙悟空</a>"
        "：俺老孙来也，大家一起去打妖怪/hanx 38 级以上的来！<br/>"));
    auto message = makeRecord({{"type", int(ui::ChatHandler::WORLD)}});
    auto tick = [&] {
        for (int i = 0; i < 4; ++i) {
            game.screen.iChatMax->addMsg(message, line);
            game.screen.iChatMicro->addMsg(message, line);
        }
        game.frames();
    };
    game.screen.iChatMax->show();
    for (int i = 0; i < 20; ++i) tick();

    auto text = make<coe::RichTextArea>();
    text->addObjectFactory(make<ui::SmileyFactory>());
    text->addObjectFactory(make<ui::VipIconFactory>());
    text->setWidth(600);
    text->setHeight(300);
    for (int i = 0; i < 500; ++i) text->appendParsedHtmlText(line);
    const int shown = text->textField()->numLines() / 500;

    // By turns, and the best of each: a busy machine holds up what takes longer more often. Nothing is seen of them, so
    // that no frame draws them.
    game.game->add(text);
    text->setVisible(false);
    game.screen.setVisible(false);
    double four = 1, one = 1;
    for (auto _ : state) {
        four = std::min(four, timed(tick));
        one = std::min(one, timed([&] {
                           text->appendParsedHtmlText(line);
                           text->textField()->deleteLines(0, shown);
                           text->refresh();
                       }));
    }
    text->removeFromParent();
    game.screen.setVisible(true);
    state.counters["of_one_line"] = four / one;
    if (four > 5 * one) state.SkipWithError("four chat lines cost more than five of a rich text");
}

BENCHMARK(chatLines)->Unit(benchmark::kMicrosecond)->Iterations(2000);
BENCHMARK(mainScreen)->Unit(benchmark::kMicrosecond);
BENCHMARK(healthChanges)->Arg(1)->Arg(50)->Unit(benchmark::kMicrosecond);

}  // namespace
