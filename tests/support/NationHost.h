#pragma once
#include "coe/Window.h"
#include "ui/nation/NationPanel.h"

namespace test {

// The nation's page has no window in the game yet, so it gets one here, as high and wide as the social one.
struct NationHost : coe::Window, stage::Single<NationHost> {
    ui::nation::NationPanel& page = ui::nation::NationPanel::inst();

protected:
    void onMade() override {
        Window::onMade();
        setDefaultXY();
        const bool small = coe::CoeConfig::RES_SUFFIX == "_480x320";
        page.setPosition(small ? 6 : 24, small ? 60 : 112);
        contentPane()->add(&page);
    }
    void onShown() override { page.refresh(); }
};

}  // namespace test
