#pragma once
#include <vector>

#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/chengjiu/achievements.h"

namespace coe {
class ComboBox;
}

namespace ui {

// What the player's achievements have brought him, and the title that he carries. It stands beside the achievements.
class ChengJiuDetailUI : public Screen, public Single<ChengJiuDetailUI> {
public:
    // The server's answer about achievements; `opens` the window, or leaves it as it is.
    void getData(const Value& achievements, bool opens);

private:
    friend class Single<ChengJiuDetailUI>;
    ChengJiuDetailUI();
    ~ChengJiuDetailUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void useTitle();

    Value achievements_;
    std::vector<OwnedTitle> titles_;
    Ref<Container> panel_;
    Ref<coe::ComboBox> choice_;
};

}  // namespace ui
