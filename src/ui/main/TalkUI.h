#pragma once
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The dialogue with people of the scene.
class TalkUI : public Screen, public Single<TalkUI> {
public:
    // When the player last tapped it, in milliseconds since the start.
    static inline double iLastClickOnMe = -1e9;

    void setContent(const Value& content);

private:
    friend class Single<TalkUI>;
    TalkUI() : Screen("main") {}
    void build() override;
};

}  // namespace ui
