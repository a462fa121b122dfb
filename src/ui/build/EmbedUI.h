#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Sets gems into a piece of equipment.
class EmbedUI : public Screen, public Single<EmbedUI> {
public:
    void open(const Value& equipment, const std::string& owner);

private:
    friend class Single<EmbedUI>;
    EmbedUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
