#pragma once
#include "ui/Page.h"

namespace ui {

// The player's clan, in the social window.
class BangPaiPanel : public Page {
public:
    void refresh() override {}
};

}  // namespace ui
