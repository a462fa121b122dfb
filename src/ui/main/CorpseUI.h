#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// What lies in a corpse.
class CorpseUI : public Screen, public Single<CorpseUI> {
public:
    void open(const std::string& name);

private:
    friend class Single<CorpseUI>;
    CorpseUI() : Screen("main") {}
    void build() override;
};

}  // namespace ui
