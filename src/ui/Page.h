#pragma once
#include "coe/Window.h"

namespace ui {

using namespace stage;

// A page of a window, which asks and hears for itself. While it waits the whole window is covered.
class Page : public Sprite, public core::Asking {
public:
    // Asks the server for what the page shows. The window calls this at each showing and at each tap on a tab.
    virtual void refresh() = 0;
    using Asking::endWaits;

protected:
    void onMade() override;
    // The window that the page is in.
    coe::Window* window() const;

private:
    void onCovered(bool covered) override;
    void askAgain() override { refresh(); }

    Weak<coe::Window> covering_;
};

}  // namespace ui
