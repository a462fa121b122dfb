#pragma once
#include "stage/draw/MemoryScreen.h"
#include "stage/draw/Placing.h"

namespace test {

// A screen at which a test seldom looks. The client paints every frame, but of those that nobody sees only a few get
// their pixels, which take most of the time.
class GlancedScreen : public stage::MemoryScreen {
public:
    GlancedScreen(int width, int height) : MemoryScreen(width, height) {}

    // The next frame will be looked at.
    void look() { unseen_ = 0; }
    // Whether the last frame went without pixels.
    bool missedLast() const { return blind_ != nullptr; }

    stage::Painter& begin(uint32_t color) override {
        constexpr int seldom = 8;
        blind_.reset();
        if (unseen_++ % seldom == 0) return MemoryScreen::begin(color);
        blind_ = std::make_unique<Blind>(stage::Rect{0, 0, double(width()), double(height())});
        return *blind_;
    }
    void end() override {
        if (!blind_) MemoryScreen::end();
    }

private:
    struct Blind : stage::Painter {
        explicit Blind(const stage::Rect& all) : masks{all} {}
        void image(const stage::Image&, const stage::Rect&, const stage::Rect&, bool) override {}
        void rectangle(const stage::Rect&, uint32_t, double) override {}
        void pushMask(const stage::Rect& rect) override {
            masks.push_back(stage::onPixels(state.matrix.apply(rect)).intersection(visible()));
        }
        void popMask() override { masks.pop_back(); }
        stage::Rect visible() const override { return masks.back(); }
        std::vector<stage::Rect> masks;
    };
    std::unique_ptr<Blind> blind_;
    int unseen_ = 0;
};

}  // namespace test
