#pragma once
#include <array>

#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// Whom the player may attack, and who may attack him.
class PKModeUI : public Screen, public Single<PKModeUI> {
private:
    friend class Single<PKModeUI>;
    PKModeUI() : Screen("pkmode") {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void mark(int mode);
    void choose(int mode);
    void onSent();
    void onUser(const Value& user);

    static constexpr int modes = 5;
    Ref<Sprite> panel_;
    std::array<Clip*, modes> buttons_{};
    int chosen_ = 0;
};

}  // namespace ui
