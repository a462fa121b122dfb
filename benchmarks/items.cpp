// A full bag as the player opens it and scrolls through it, the goods of the mall, and the tip of an item.
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <functional>
#include <map>

#include "coe/UILoader.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "stage/draw/Painter.h"
#include "support/Resources.h"
#include "support/Toolkit.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"
#include "ui/mall/MallListItem.h"

namespace {

using namespace stage;
using tooltip::CellSprite;

constexpr int rows = 20, columns = 10, shownRows = 8;
constexpr const char* items[] = {"i1@1", "i31", "i12@2", "i41", "i32", "i4@3", "i54", "i71", "i33", "i6@4"};

struct Game : test::Toolkit, test::Resources {
    Game() : Toolkit(1280, 720, {"ui_common", "mall"}) {
        core::Texts::init();
        // The icons, as they are after the first look into the bag.
        auto loader = make<coe::UILoader>();
        for (const char* item : items) {
            // What stands before the '@' names the icon: "i12@2" gives "i12". Without an '@',
            // find() returns npos and substr() takes the whole string.
            loader->setIconSrc(std::string(item).substr(0, std::string(item).find('@')));
            // The same loader is used for the next icon, so this one has to be there first.
            until([&] { return loader->loaded(); });
        }
    }
    // Until icons and glows are there.
    void settle() {
        // The condition counts its own calls and turns true at the 101st. It looks at no icon, so
        // this is a wait of fixed length.
        int rest = 100;
        until([&] { return --rest < 0; });
    }
};

// Fills all 200 cells by going round the ten items. An id with an '@' is a single thing without a
// number; the others show i + 2, so cell 1 shows "3".
Ref<CellSprite> fullBag(int options) {
    auto bag = make<CellSprite>(options | CellSprite::CSS_HAND_CURSOR);
    bag->create(rows, columns);
    if (options & CellSprite::CSS_SCROLLABLE) bag->setDisplayRows(shownRows);
    for (int i = 0; i < rows * columns; ++i) {
        const std::string id = items[i % std::size(items)];
        const bool single = id.find('@') != std::string::npos;
        // The items repeat every ten cells, as does i % 10, so an item has the same `pz` wherever
        // it lies. `xj` differs: cells 2, 12 and 22 hold the same item with 2, 12 and 6.
        bag->setCell(i, id, single ? "" : std::to_string(i + 2),
                     makeRecord({{"rid", id}, {"pz", single ? i % 10 : 0}, {"xj", single ? i % 16 : 0}}), 1);
    }
    bag->refreshScrollPane();
    return bag;
}

// This is the processor time of the whole process, all threads together. Time spent asleep or
// waiting does not count.
double processorTime() { return double(std::clock()) / CLOCKS_PER_SEC; }

void openingABag(benchmark::State& state) {
    Game game;
    // Asked for before the loop, so that anything the manager sets up at its first use is not
    // measured.
    tooltip::TooltipManager::inst();
    double made = 0, drawn = 0;
    for (auto _ : state) {
        double start = processorTime();
        Ref<CellSprite> bag = fullBag(CellSprite::CSS_SCROLLABLE);
        made += processorTime() - start;
        game.game->add(bag);
        game.stage.draw();
        // Counted from the same start as `made`, so `shown_ms` includes `made_ms`.
        drawn += processorTime() - start;
        // Each round draws one bag only, so the last one has to go.
        game.game->remove(bag.get());
    }
    state.counters["made_ms"] = made / double(state.iterations()) * 1e3;
    state.counters["shown_ms"] = drawn / double(state.iterations()) * 1e3;
}
BENCHMARK(openingABag)->Unit(benchmark::kMillisecond);

// What a frame copies, to copy the same with nothing but SDL.
class BareFrame : public Painter {
public:
    // Paints the shown object once with itself as the painter, and image() notes each copy.
    // Surface and renderer have to exist by then, because image() makes its textures with them.
    BareFrame(const DisplayObject& shown, int width, int height) : seen_{0, 0, double(width), double(height)} {
        surface_ = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGB888);
        renderer_ = SDL_CreateSoftwareRenderer(surface_);
        const_cast<DisplayObject&>(shown).paint(*this);
    }
    // The textures go with the renderer, so `textures_` needs no loop of its own. The surface goes
    // after the renderer that draws into it.
    ~BareFrame() override {
        SDL_DestroyRenderer(renderer_);
        SDL_FreeSurface(surface_);
    }
    size_t copies() const { return copies_.size(); }
    // Repeats the noted copies, moved down by `lower`, or up if it is negative. The clip does not
    // move with them, as with rows that scroll behind a fixed frame.
    void draw(int lower) {
        SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
        SDL_RenderClear(renderer_);
        SDL_Rect clip{int(seen_.x), int(seen_.y), int(seen_.width), int(seen_.height)};
        SDL_RenderSetClipRect(renderer_, &clip);
        for (const Copy& copy : copies_) {
            SDL_Rect to = copy.to;
            to.y += lower;
            SDL_RenderCopy(renderer_, copy.texture, &copy.from, &to);
        }
        SDL_RenderPresent(renderer_);
    }

    void image(const Image& image, const Rect& part, const Rect& to, bool) override {
        // A new entry in the map is null, and the reference lets the texture be stored in it. An
        // image painted many times is thus uploaded once.
        SDL_Texture*& texture = textures_[&image];
        if (!texture) {
            texture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, image.width(),
                                        image.height());
            SDL_UpdateTexture(texture, nullptr, image.pixels(), image.stride() * 4);
        }
        SDL_SetTextureBlendMode(texture, state.blend == Blend::add ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
        // Places are noted in pixels of the screen, with the matrix already applied, so draw()
        // only has to add its shift.
        const Rect place = state.matrix.apply(to);
        copies_.push_back({texture, whole(part), whole(place)});
    }
    // Plain areas are left out: the bare frame stands for copied pictures only.
    void rectangle(const Rect&, uint32_t, double) override {}
    void pushMask(const Rect& rect) override {
        masks_.push_back(seen_);
        seen_ = seen_.intersection(state.matrix.apply(rect));
    }
    void popMask() override {}
    Rect visible() const override { return seen_; }

private:
    struct Copy {
        SDL_Texture* texture;
        SDL_Rect from, to;
    };
    // SDL copies between whole pixels. Position and size are each rounded to the nearest, so 10.4
    // becomes 10 and 10.5 becomes 11.
    static SDL_Rect whole(const Rect& rect) {
        return {int(std::lround(rect.x)), int(std::lround(rect.y)), int(std::lround(rect.width)),
                int(std::lround(rect.height))};
    }

    Rect seen_;
    SDL_Surface* surface_;
    SDL_Renderer* renderer_;
    std::map<const Image*, SDL_Texture*> textures_;
    std::vector<Copy> copies_;
    std::vector<Rect> masks_;
};

// Seconds of work in each frame while a finger moves what it holds, up and back again.
double dragging(Game& game, const std::function<void(int way)>& afterFrame = {}) {
    // `way` runs 0, 8 and so on up to 152 in frame 19, stays there for frame 20 and returns to 0
    // in frame 39. What is dragged ends where it began, so the next call finds it the same.
    constexpr int frames = 40, step = 8;
    double work = 0;
    game.stage.pointerInput().touchPress(1, {500, 400});
    for (int i = 0; i < frames; ++i) {
        const int way = step * std::min(i, frames - 1 - i);
        const double start = processorTime();
        game.stage.pointerInput().touchMove(1, {500, 400.0 - way});
        game.stage.draw();
        work += processorTime() - start;
        // Called after the time is taken, so what the caller does here is not counted as work of
        // the stage.
        if (afterFrame) afterFrame(way);
    }
    game.stage.pointerInput().touchRelease(1, {500, 400});
    return work / frames;
}

void scrollingABag(benchmark::State& state) {
    Game game;
    Ref<CellSprite> bag = fullBag(CellSprite::CSS_SCROLLABLE);
    game.game->add(bag);
    game.settle();
    // Made only after settle(), because it notes just the pictures that are painted at this
    // moment.
    BareFrame bare(game.stage, 1280, 720);

    double ours = 0, bareTime = 0;
    int frames = 0;
    for (auto _ : state)
        ours += dragging(game, [&](int way) {
            const double start = processorTime();
            // The finger has moved the rows up by `way`, hence the minus. The remainder keeps the
            // sign and limits the shift to less than 80: for 152 it is -72, so the noted copies do
            // not wander far from their places.
            bare.draw(-way % 80);
            bareTime += processorTime() - start;
            ++frames;
        });
    // dragging() already returns the mean of its frames, so its sum is divided by the rounds.
    // `bareTime` is a sum over single frames and is divided by their number.
    ours /= double(state.iterations());
    bareTime /= frames;
    state.counters["copies"] = double(bare.copies());
    state.counters["frame_ms"] = ours * 1e3;
    state.counters["bare_ms"] = bareTime * 1e3;
    state.counters["ratio"] = ours / bareTime;
}
BENCHMARK(scrollingABag)->Unit(benchmark::kMillisecond);

// A tab of 100 goods, beside a full bag.
void scrollingTheMall(benchmark::State& state) {
    Game game;
    tooltip::TooltipManager::inst();
    Ref<CellSprite> bag = fullBag(CellSprite::CSS_SCROLLABLE);
    const auto mall = core::SwfLib::createObject<Container>("商城面板", "mall");
    const auto goods = ui::placeList<ui::MallListItem>(
        *mall, "mcScrollPanelPlaceHolder", coe::ListView::LVS_MULTI_COLUMN | coe::ListView::LVS_NO_SELECTION);
    goods->setColumnMargin(0);
    auto records = make<List>();
    for (int i = 0; i < 100; ++i) {
        const std::string id = game::Utils::getIdFromRid(items[i % std::size(items)]);
        records->add(makeRecord({{"rid", id}, {"in_mall", true}, {"def", core::Defs::getDef("item", id)}}));
    }
    ui::fillRows(*goods, records);

    // Shows one list alone, lets it settle and drags it. Taking it off again leaves the stage free
    // for the other, so both are measured under the same conditions.
    const auto scrolled = [&](const Ref<DisplayObject>& what) {
        game.game->add(what);
        game.settle();
        const double time = dragging(game);
        game.game->remove(what.get());
        return time;
    };
    double mallTime = 0, bagTime = 0;
    for (auto _ : state) {
        mallTime += scrolled(goods);
        bagTime += scrolled(bag);
    }
    state.counters["frame_ms"] = mallTime / double(state.iterations()) * 1e3;
    state.counters["bag_ms"] = bagTime / double(state.iterations()) * 1e3;
    state.counters["ratio"] = mallTime / bagTime;
    constexpr double alike = 1.25;
    // Both sums cover the same number of rounds and can be compared directly: if a frame of the
    // bag takes 2 ms, one of the mall may take 2.5 ms.
    if (mallTime > alike * bagTime) state.SkipWithError("the mall scrolls less lightly than the bag");
}
BENCHMARK(scrollingTheMall)->Unit(benchmark::kMillisecond);

// From the tap to the picture in the frame after it, beside the same frame without a tip.
void lookingAtAnItem(benchmark::State& state) {
    Game game;
    Ref<CellSprite> bag = fullBag(CellSprite::CSS_SCROLLABLE);
    game.game->add(bag);
    tooltip::TooltipManager& tips = tooltip::TooltipManager::inst();
    // The first picture of the bag is drawn here, so that it does not count towards the first tip.
    game.stage.draw();
    double work = 0, without = 0;
    int cell = 0;
    for (auto _ : state) {
        const double start = processorTime();
        // Each round takes another cell, starting with 1 and going from 199 back to 0, so no tip
        // is shown twice in a row.
        tips.show(bag->getImageSprite(cell = (cell + 1) % (rows * columns)));
        game.stage.draw();
        const double shown = processorTime();
        tips.hide();
        game.stage.draw();
        work += shown - start;
        // Hiding the tip is part of this time, along with the frame drawn without it.
        without += processorTime() - shown;
    }
    state.counters["work_ms"] = work / double(state.iterations()) * 1e3;
    state.counters["frame_without_ms"] = without / double(state.iterations()) * 1e3;
}
BENCHMARK(lookingAtAnItem)->Unit(benchmark::kMillisecond);

}  // namespace
