#pragma once
#include <string>

#include "game/Port.h"

namespace ui {

// The camp's offices.
struct NationPort : game::Port<NationPort> {
    // Keeps the king's decree for reading.
    virtual void showDecree(const std::string& /*text*/) {}
};

}  // namespace ui
