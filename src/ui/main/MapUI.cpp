/*
 * Shows the map window, with a page for the present scene and one for the world. The scene's page
 * lays three sheets over each other: the picture, a layer of markers that a timer redraws, and the
 * player's clip, which onMapMoved places. Three lists name places to go to; a tap on a row or on
 * the map sends the player there, unless it first has to stop an automatic run. What changes while
 * the window is closed is noted in sceneHandled_ and listsChanged_, and refresh catches up with
 * it.
 */
#include "ui/main/MapUI.h"

#include <algorithm>
#include <cmath>

#include "core/Defs.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "mv/thing/FloatingScene.h"
#include "ui/main/MapIndManager.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::Defs;
using core::GamePort;
using game::Timers;

namespace {

constexpr int indicatorWidth = 400, indicatorHeight = 300;
constexpr int betweenDrawings = 72, untilDeselected = 6;  // ticks
constexpr int columnWidth = 120;
constexpr std::string_view flyButton = "btn_";

struct Layout {
    const char *screen, *screen2;
    Rect killers, npcs, exits;
    double scale;
};
constexpr Layout layouts[] = {
    {coe::SCREEN_1280x720, coe::SCREEN_1080x720, {485, 40, 95, 330}, {585, 40, 95, 330}, {680, 40, 95, 330}, 1},
    {coe::SCREEN_1280x720, "", {675, 10, 113, 475}, {800, 10, 113, 475}, {930, 10, 113, 475}, 1},
    {coe::SCREEN_960x640, "", {485, 45, 95, 330}, {585, 45, 95, 330}, {680, 45, 95, 330}, 1},
    {coe::SCREEN_800x480, "", {475, 40, 80, 330}, {560, 40, 80, 330}, {640, 40, 80, 330}, 0.8},
    {coe::SCREEN_480x320, "", {252, 20, 48, 80}, {297, 20, 48, 170}, {342, 20, 48, 170}, 0.5},
    {coe::SCREEN_960x540, "", {450, 30, 113, 330}, {550, 30, 113, 330}, {640, 30, 113, 330}, 0.9},
};

// Both names have to match, so a row with an empty second name fits just when RES_SUFFIX2 is
// empty. A match is presumed: a new class of screen needs its row in layouts first.
const Layout& layout() {
    return *std::ranges::find_if(layouts, [](const Layout& one) {
        return CoeConfig::RES_SUFFIX == one.screen && CoeConfig::RES_SUFFIX2 == one.screen2;
    });
}

mv::World& world() { return mv::World::inst(); }

}  // namespace

void MapUI::onMade() {
    Screen::onMade();
    // Listened to from the start and not from build() on, so onSceneComplete can come before the
    // window is built and has to ask for that.
    world().listen(game::WorldEvent::LOAD_SCENE_COMPLETE, {this, &MapUI::onSceneComplete});
}

void MapUI::build() {
    {
        // The braces end its life right after the panel is made, so that it covers no other art.
        const coe::NarrowScreenArt narrow;
        panel_ = art().createObject<Container>("世界地图");
    }
    panel_->setPosition(3, 5);
    contentPane()->add(panel_);
    setSizeForContent(panel_->width() + 15, panel_->height());
    // Looked up before addMap and addTables, which put their parts into it.
    current_ = panel_->need<Container>("Current");

    addMap();
    addTables();
    addWorld();
    tabs_->add(panel_->need<Clip>("tabcurrent"), current_);
    tabs_->add(panel_->need<Clip>("tabworld"), panel_->need<Container>("World"));
    closeWith(panel_->need<DisplayObject>("btnClose"), true);
    // Puts the close button above the panel's other children, the two pages among them.
    panel_->setIndex(panel_->need<DisplayObject>("btnClose"), panel_->count() - 1);
    // Runs on without end; updateIndicators itself returns early while the window is not showing.
    Timers::inst().add(betweenDrawings, 0, {this, &MapUI::updateIndicators});
    setCenterPosition();
}

void MapUI::addMap() {
    map_ = make<Sprite>();
    picture_ = make<Bitmap>();
    indicators_ = make<Image>(indicatorWidth, indicatorHeight);
    playerIndicator_ = static_cast<Clip*>(MapIndManager::createIndicator(MapIndManager::IND_PLAYER).get());
    playerIndicator_->setTakesPointer(false);
    // The order of adding is the order of depth, with the player's clip on top. All three share
    // the scale of map_, so places inside it are in pixels of the unscaled picture.
    map_->add(picture_);
    map_->add(make<Bitmap>(indicators_));
    map_->add(playerIndicator_);
    map_->setScaleX(layout().scale);
    map_->setScaleY(layout().scale);
    map_->listen(PointerEvent::CLICK, {this, &MapUI::onMapTapped});
    current_->add(map_);
}

void MapUI::addTables() {
    // Rows are made a little lower than GRID_ITEM_HEIGHT where that lets a whole number fit: if it
    // were 40, a table of 330 would get 9 rows of 36.
    auto addTable = [this](Places& places, const Rect& place, Name key) {
        places.view = make<coe::GridView>(coe::GridView::GVS_NO_HEADER);
        places.view->setBackground(false);
        coe::GridColumnOptions narrow;
        if (CoeConfig::RES_SUFFIX == coe::SCREEN_480x320) narrow.size = 10;
        if (CoeConfig::RES_SUFFIX == coe::SCREEN_800x480) narrow.size = 17;
        if (CoeConfig::RES_SUFFIX2 == coe::SCREEN_1080x720) narrow.size = 20;
        places.view->addColumn("name", "", columnWidth, Align::left, false, narrow);
        places.view->setPosition(place.x, place.y);
        places.view->setWidth(place.width);
        // So that no row is cut off at the end.
        places.view->setItemHeight(int(place.height / std::ceil(place.height / CoeConfig::GRID_ITEM_HEIGHT)));
        places.view->setHeight(place.height);
        // The lambda keeps a reference to the places, which therefore have to be members of this
        // window. The key tells the three handlers apart.
        places.view->listen(coe::ItemEvent::CLICK, {this, key, [this, &places](Event& event) {
                                                        onPlaceTapped(places,
                                                                      static_cast<coe::ItemEvent&>(event).index);
                                                    }});
        current_->add(places.view);
    };
    addTable(killers_, layout().killers, "killers");
    addTable(npcs_, layout().npcs, "npcs");
    addTable(exits_, layout().exits, "exits");
}

void MapUI::addWorld() {
    const Record* maps = Defs::globals()->record("maps");
    auto* page = panel_->need<Container>("World");
    for (int i = 0; maps && i < page->count(); ++i) {
        const std::string& button = page->at(i)->name();
        // A button is named "btn_" and the id of its map. One whose map has no record gets no
        // handler, and without "maps" the loop does not run at all.
        if (!button.starts_with(flyButton) || !maps->has(button.substr(flyButton.size()))) continue;
        onTap(*page, button, {this, Name(button), [map = button.substr(flyButton.size())](Event&) {
                                  if (!botInTheWay()) mv::Player::inst().fly(map);
                              }});
    }
}

// --- The scene

void MapUI::refresh() {
    // showScene fills the lists as well, so they are not filled a second time after it.
    if (!sceneHandled_ && world().sceneReady)
        showScene();
    else if (listsChanged_)
        update_NPC_Exit_List();
    // onMapMoved does nothing while the window is closed, so the player's place may be out of date
    // by now.
    onMapMoved();
}

void MapUI::onSceneComplete() {
    // Noted even when the window is closed, so that the next refresh shows the new scene.
    sceneHandled_ = false;
    if (!built() || !isShowing()) return;
    tabs_->setSelectedIndex(0);
    showScene();
}

void MapUI::showScene() {
    picture_->setImage(world().iSmallMap);
    // The picture is centred by its scaled size. In a frame 400 wide at x 20, a picture of 300 at
    // scale 0.8 starts at 20 + (400 - 240) / 2 = 100.
    auto* frame = current_->need<DisplayObject>("mcMapFrame");
    // The layer of markers is larger than most pictures.
    map_->setPosition(frame->x() + (frame->width() - picture_->width() * layout().scale) / 2,
                      frame->y() + (frame->height() - picture_->height() * layout().scale) / 2);
    sceneHandled_ = true;
    onMapMoved();
    update_NPC_Exit_List();
    updateIndicators();
}

void MapUI::onMapMoved() {
    const mv::Critter* user = mv::Player::inst().user();
    if (!user || !built() || !isShowing()) return;
    // The frame's number is the direction itself.
    if (playerIndicator_->currentFrame() != user->direction()) playerIndicator_->gotoAndStop(user->direction());
    // Turns places in the scene into pixels of the small picture: at a scale of 0.25, x 800 lies
    // at 200. The scale of map_ comes on top of this.
    playerIndicator_->setPosition(user->globalX() * world().iSmallMapScale, user->globalY() * world().iSmallMapScale);
}

void MapUI::notifyNPCListUpdated() {
    listsChanged_ = true;
    if (built() && isShowing()) update_NPC_Exit_List();
}

void MapUI::update_NPC_Exit_List() {
    listsChanged_ = false;
    for (Places* places : {&npcs_, &killers_}) {
        places->list.clear();
        // Called with true for the killers' list and with false for the other one.
        for (const auto& npc : *world().getNPCList(places == &killers_)) {
            const std::string id(npc.key.view());
            places->list.push_back({id, Defs::getString("robot", id, "name")});
        }
    }
    exits_.list.clear();
    for (const Ref<game::Thing>& exit : world().thingsByType(mv::EXIT))
        exits_.list.push_back({exit->name(), exit->data()->str("name")});

    for (Places* places : {&npcs_, &killers_, &exits_}) {
        // Sorts by name from last to first. The rows are added in this very order, so a row's
        // index is also the index in the list, and onPlaceTapped relies on that.
        std::ranges::stable_sort(places->list, std::greater(), &Place::name);
        places->view->removeAllRows();
        for (const Place& place : places->list) places->view->addRow()->setText("name", place.name);
        places->view->setSelectedIndex(-1);
        places->view->refresh();
    }
}

void MapUI::updateIndicators() {
    if (!isShowing() || !world().sceneReady) return;
    const double scale = world().iSmallMapScale;
    // The layer is drawn anew each time, so that the markers of things that left or moved do not
    // stay behind.
    indicators_->fill(indicators_->rect(), 0);
    // Gone through twice, so that the small pictures of floating scenes lie below the markers.
    const std::vector<Ref<game::Thing>> things = world().things();
    for (const auto& thing : things) {
        auto* scene = dynamic_cast<mv::FloatingScene*>(thing.get());
        if (!scene || !scene->iSmallBmd) continue;
        const Point place = Point{scene->globalX() * scale, scene->globalY() * scale} + scene->iSmallBmdOffset;
        indicators_->copyFrom(*scene->iSmallBmd, scene->iSmallBmd->rect(), place);
    }
    for (const auto& thing : things) {
        // The player is left out because playerIndicator_ shows that one above this layer.
        if (thing->iType == mv::SCENE || thing == mv::Player::inst().user()) continue;
        const MapIndManager::Indicator kind = MapIndManager::getIndType(*thing);
        if (kind != MapIndManager::IND_NONE)
            MapIndManager::drawIndicator(kind, *indicators_, int(thing->globalX() * scale),
                                         int(thing->globalY() * scale));
    }
}

// --- Ways to go

bool MapUI::botInTheWay() {
    // True also means that the run has just been told to stop. Callers then drop the tap, so the
    // first tap ends the run and a later one sets off.
    const bool running = mv::Player::inst().isGuaJiRunning();
    if (running) mv::Player::inst().abortGuaJi();
    return running;
}

void MapUI::onMapTapped(PointerEvent& event) {
    const Point tapped = map_->fromStage(event.onStage);
    // The layer of markers may reach beyond the picture. A tap out there is no place in the scene
    // and is left to others, as the event is not stopped yet.
    if (!world().iSmallMap || !world().iSmallMap->rect().contains(tapped)) return;
    event.stop();
    if (botInTheWay()) return;
    const double scale = world().iSmallMapScale;
    // The way back from onMapMoved: at a scale of 0.25, a tap at x 200 means 800 in the scene. The
    // path info then turns the pixel into a position for walking.
    const Point pixel{std::trunc(tapped.x / scale), std::trunc(tapped.y / scale)};
    mv::Player::inst().clickPoint(world().mainEnv()->pathInfo()->getPathPosition(pixel));
}

void MapUI::onPlaceTapped(const Places& places, int index) {
    // Asked for before the checks, so that the row loses its mark after 6 ticks whatever comes of
    // the tap.
    Timers::inst().add(untilDeselected, 1, {this, &MapUI::clearSelections});
    if (index < 0 || index >= int(places.list.size())) return;
    const std::string id = places.list[index].id;
    if (botInTheWay()) return;
    // A thing that is present is clicked like one in the world. One that is just listed is reached
    // by its cell below.
    if (game::Thing* thing = world().findThing(id)) return mv::Player::inst().clickObject(thing);
    // Exits are not in the NPC lists, so there is no cell to look up for them.
    if (&places == &exits_) return;
    // The id may be in either list, and the first that has it decides. For an id "n1" at cell 12,
    // 7 the command is "move n1|12,7"; without a match nothing happens.
    for (bool killable : {false, true}) {
        const Value cell = world().getNPCList(killable)->get(id);
        if (cell.isNothing()) continue;
        const game::Cell at = game::cellOf(cell);
        return GamePort::inst().handleCommand("move " + id + "|" + std::to_string(at.x) + "," + std::to_string(at.y));
    }
}

void MapUI::clearSelections() {
    // Clears all three tables, since the one timer does not tell which was tapped.
    for (Places* places : {&npcs_, &killers_, &exits_}) places->view->setSelectedIndex(-1);
}

}  // namespace ui
