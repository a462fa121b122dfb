#pragma once
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace coe {
class GridView;
}

namespace ui {

// The realms, and the two tribulations of each that lead on to the next.
class CrossApoUI : public Screen, public Single<CrossApoUI> {
public:
    // Shows the window for a character: its realm, how many high tribulations it passed, and its stage in the realm.
    void setData(int realm, int passed, int stage);

private:
    friend class Single<CrossApoUI>;
    CrossApoUI();
    ~CrossApoUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void onLink(coe::ItemEvent& event);

    int realm_ = 0, passed_ = 0, stage_ = 0;
    Ref<coe::GridView> table_;
};

}  // namespace ui
