#pragma once
#include <cstdint>
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"

namespace ui {

// The windows of activities, each in a port of its own.
struct ZhiYinPort : game::Port<ZhiYinPort> {
    // Its handlers stand from its creation on.
    virtual void create() {}
    virtual void show() {}
    virtual void showHuoDong(int /*tab*/) {}
    virtual void showVip(int /*page*/) {}
};

struct ChengJiuPort : game::Port<ChengJiuPort> {
    virtual void toggle() {}
    // A new achievement, by its `id`, is told on the main screen.
    virtual void notify(const stage::Value& /*achievement*/) {}
    virtual void clearPrompts() {}
};

struct SortBoardPort : game::Port<SortBoardPort> {
    virtual void toggle() {}
};

struct MallPort : game::Port<MallPort> {
    virtual void toggle() {}
    virtual void buy(const std::string& /*definition*/, int64_t /*count*/, double /*price*/) {}
};

struct PaoHuanPort : game::Port<PaoHuanPort> {
    // Its handlers stand from its creation on.
    virtual void create() {}
};

struct LuckyBoardPort : game::Port<LuckyBoardPort> {
    virtual void setData(const stage::Value& /*board*/) {}
};

}  // namespace ui
