/*
 * Keeps the shown pointers in a map by name and borrows them from a pool. A name stands for one
 * pointer: showOnSprite hides the old one first, showOnMap uses it again. Cells and things are
 * reduced to a rectangle or a point and go on to showOnSprite. Every way of hiding ends in hide,
 * which erases the entry, clears the pointer and returns it to the pool, in that order.
 */
#include "ui/guide/GuideUI.h"

#include "core/Personality.h"
#include "game/utils/Utils.h"
#include "game/world/thing/CritterBase.h"
#include "mv/World.h"
#include "stage/display/Stage.h"
#include "ui/main/MainUI.h"

namespace ui {

namespace {

constexpr double aboveThing = 30;  // pixels
constexpr double cellSide = 32;

// The same place gives the same name, so a second pointer there takes over from the first.
std::string nameOfPlace(double x, double y, const char* where) {
    return "[" + Value(x).str() + "," + Value(y).str() + "]@" + where;
}

std::string nameOf(const GuideTarget& target) {
    std::string name;
    if (auto* object = std::get_if<Ref<DisplayObject>>(&target))
        name = (*object)->name();
    else if (auto* rect = std::get_if<Rect>(&target))
        name = nameOfPlace(rect->x, rect->y, "sprite");
    else
        name = nameOfPlace(std::get<Point>(target).x, std::get<Point>(target).y, "sprite");
    // Nameless targets would otherwise share the empty name and push each other out.
    return name.empty() ? game::Utils::generateUID() : name;
}

}  // namespace

void GuideUI::onMade() { Stage::inst().listen(Event::RESIZE, {this, &GuideUI::onWinResize}); }

GuideSprite* GuideUI::showOnSprite(Container* container, const GuideTarget& target, std::string name,
                                   const std::string& text, Direction direction, bool framed, bool modal) {
    if (name.empty()) name = nameOf(target);
    hide(name);
    if (!container) {
        auto* object = std::get_if<Ref<DisplayObject>>(&target);
        container = object && (*object)->parent() ? (*object)->parent() : &MainUI::inst();
    }
    // The others stay but lose their dimming, which would darken the new target.
    if (modal) clearModals();
    auto pointer = game::Pool::getInstance<GuideSprite>();
    pointer->setName(name);
    // Name and entry are set before the showing, because the pointer finds its way back here by
    // its name.
    shown_[name] = pointer;
    pointer->showOnSprite(container, target, text, direction, framed, modal);
    return pointer.get();
}

void GuideUI::showOnCell(Container* container, const DisplayObject& cell, const std::string& name,
                         const std::string& text, Direction direction, bool modal) {
    // The way over the stage works however deep the cell lies in the container. The rectangle is
    // fixed and does not follow a cell that moves within it.
    const Point place = container->fromStage(cell.toStage({0, 0}));
    showOnSprite(container, Rect{place.x, place.y, cellSide, cellSide}, name, text, direction, true, modal);
}

void GuideUI::showOnThing(game::Thing* thing, const std::string& name, const std::string& text, double height) {
    thing->data()->set("has_guide", true);
    // Zero means not given: a critter with a body height of 70 gets 100, a thing that is no
    // critter 30.
    if (height == 0) height = aboveThing + (thing->critter() ? thing->critter()->bodyHeight() : 0);
    showOnSprite(thing, Point{0, -height}, name.empty() ? thing->name() : name, text);
}

void GuideUI::showOnThingById(const std::string& definition, const std::string& name, const std::string& text,
                              double height) {
    if (game::Thing* thing = mv::World::inst().findThingByDefId(definition)) showOnThing(thing, name, text, height);
}

GuideSprite* GuideUI::showOnMap(int cellX, int cellY, std::string name, const std::string& text, Direction direction) {
    if (name.empty()) name = nameOfPlace(cellX, cellY, "map");
    Ref<GuideSprite>& pointer = shown_[name];
    // An existing pointer needs no hide here, since its showOnMap begins with one.
    if (!pointer) pointer = game::Pool::getInstance<GuideSprite>();
    pointer->setName(name);
    pointer->showOnMap(cellX, cellY, text, direction);
    return pointer.get();
}

void GuideUI::hide(const std::string& name) {
    auto found = shown_.find(name);
    if (found == shown_.end()) return;
    // Forgotten first: what it leaves may ask for it to be hidden once more.
    const Ref<GuideSprite> pointer = found->second;
    // The Ref taken above keeps the pointer alive without its entry.
    shown_.erase(found);
    pointer->hide();
    game::Pool::returns(pointer.get());
}

void GuideUI::hideWhere(const std::function<bool(const GuideSprite&)>& wanted) {
    // Names are collected first, because hide erases from the map that is being walked. One that
    // is gone by its turn is passed over.
    std::vector<std::string> names;
    for (const auto& [name, pointer] : shown_)
        if (wanted(*pointer)) names.push_back(name);
    for (const std::string& name : names) hide(name);
}

void GuideUI::hideOn(DisplayObject* container) {
    hideWhere([container](const GuideSprite& one) { return one.container() == container; });
}

void GuideUI::hideAll() {
    hideWhere([](const GuideSprite&) { return true; });
}

void GuideUI::clearModals() {
    for (const auto& [name, pointer] : shown_) pointer->clearModal();
}

bool GuideUI::isShowingAnyOnThing() const {
    // Pointers on the map have no container, and the cast of null gives null, so they don't count.
    return std::any_of(shown_.begin(), shown_.end(),
                       [](const auto& one) { return dynamic_cast<game::Thing*>(one.second->container()); });
}

void GuideUI::onWinResize() {
    for (const auto& [name, pointer] : shown_) pointer->onWinResize();
}

bool GuideUI::runOnceFlag(const std::string& name) {
    core::Personality& settings = core::Personality::inst();
    // Asking uses the flag up, so ask when the hint is really about to be shown.
    if (settings.getInt("gi." + name) == 1) return false;
    settings.set("gi." + name, "1");
    return true;
}

}  // namespace ui
