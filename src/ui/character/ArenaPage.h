#pragma once
#include "coe/TabController.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"
#include "ui/Pager.h"

namespace coe {
class GridView;
}

namespace ui {

using namespace stage;

// The player's standing in the arena between the servers: scores, and the board of a tier in pages.
class ArenaPage : public Object {
public:
    static constexpr int pageSize = 10;

    // `ask` is called when another part of the board is to be shown.
    ArenaPage(Container& panel, const Delegate<void()>& ask);
    ~ArenaPage() override;

    std::string board() const;
    int first() const { return pager_->first(); }

    void showScores(const Value& scores);
    void showBoard(const Value& board);

private:
    Container& panel_;
    Ref<coe::TabController> tiers_;
    Ref<coe::GridView> list_;
    Ref<Pager> pager_;
};

}  // namespace ui
