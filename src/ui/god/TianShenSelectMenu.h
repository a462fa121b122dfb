#pragma once
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// Says more of the god under the pointer.
class TianShenSelectMenu : public Sprite, public Single<TianShenSelectMenu> {
public:
    void setData(const Value& god, Container& in);
    void hide() { removeFromParent(); }

private:
    friend class Single<TianShenSelectMenu>;
    TianShenSelectMenu() = default;
    void onMade() override;

    Ref<Container> panel_;
};

}  // namespace ui
