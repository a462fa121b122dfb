#pragma once
#include <map>
#include <string>

#include "Relief.h"

namespace drawing {

// How one thing differs from others of its kind.
struct Look {
    Vec color;
    int level = 1;      // how splendid it is, from 1
    std::string style;  // what is particular about it
};

// Drawings by the names that practice/content/icons.yaml gives them.
using Things = std::map<std::string, void (*)(Relief&, const Look&)>;

const Things& weapons();
const Things& clothes();
const Things& jewels();
const Things& petGear();
const Things& medicines();
const Things& gems();
const Things& papers();
const Things& finds();

}  // namespace drawing
