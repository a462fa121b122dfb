#pragma once
#include <vector>

#include "coe/GridView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "stage/display/Bitmap.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The map: the scene in small with who is where in it, lists of people, monsters and exits, and the whole world to
// fly through. A tap sends the player there.
class MapUI : public Screen, public Single<MapUI> {
public:
    void onMapMoved();
    void notifyNPCListUpdated();

private:
    struct Place {
        std::string id, name;
    };
    // A table and what its rows stand for.
    struct Places {
        Ref<coe::GridView> view;
        std::vector<Place> list;
    };

    friend class Single<MapUI>;
    MapUI() : Screen("mapui", false) {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void addMap();
    void addTables();
    void addWorld();
    void onSceneComplete();
    void showScene();
    void update_NPC_Exit_List();
    void updateIndicators();

    void onMapTapped(PointerEvent& event);
    void onPlaceTapped(const Places& places, int index);
    void clearSelections();
    // Asks whether auto-play is to stop, if it runs.
    static bool botInTheWay();

    Ref<Container> panel_;
    Container* current_ = nullptr;
    Ref<Sprite> map_;
    Ref<Bitmap> picture_;
    Ref<Image> indicators_;
    Ref<Clip> playerIndicator_;
    Places npcs_, killers_, exits_;
    const Ref<coe::TabController> tabs_ = make<coe::TabController>();
    bool sceneHandled_ = false, listsChanged_ = false;
};

}  // namespace ui
