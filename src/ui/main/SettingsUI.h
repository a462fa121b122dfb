#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The settings.
class SettingsUI : public Screen, public Single<SettingsUI> {
public:
private:
    friend class Single<SettingsUI>;
    SettingsUI() : Screen("main") {}
    void build() override;
};

}  // namespace ui
