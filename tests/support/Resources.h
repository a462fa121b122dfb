#pragma once
#include "coe/ports/IconPort.h"

namespace test {

// The definition tables of the practice world, for those whom no client reads them.
void readDefinitions();

// What the installed game has on its disk, for as long as this lives: the practice world's definitions, icons and
// animations.
struct Resources : coe::IconPort {
    Resources();
    ~Resources();

    std::string address(const std::string& id, bool big) override;
};

}  // namespace test
