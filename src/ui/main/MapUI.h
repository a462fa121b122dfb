#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The map.
class MapUI : public Screen, public Single<MapUI> {
public:
    void onMapMoved();
    void notifyNPCListUpdated();

private:
    friend class Single<MapUI>;
    MapUI() : Screen("zhenyingditu") {}
    void build() override;
};

}  // namespace ui
