#pragma once
#include "stage/base/Single.h"

namespace ui {

using namespace stage;

// What the testers' item does. It shows no window.
class TestUI : public Object, public Single<TestUI> {
public:
    static constexpr const char* ITEM = "i1146";

    // Builds the bridge of the fishing scene, and puts a squirrel on it.
    void show();

private:
    friend class Single<TestUI>;
    TestUI() = default;
};

}  // namespace ui
