#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// What a person of the scene says and offers.
class NPCInfoUI : public Screen, public Single<NPCInfoUI> {
public:
    // Asks the server; its answer shows the window.
    void open(const std::string& name);

private:
    friend class Single<NPCInfoUI>;
    NPCInfoUI() : Screen("main") {}
    void build() override;
};

}  // namespace ui
