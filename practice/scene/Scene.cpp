/*
 * Sets up the world and fills each scene from its JSON file, then handles what the player does
 * there. open prepares folders and tables before it makes the scene, and enter starts the loading;
 * onLoadSceneComplete then places exits, player, people and passers-by, in an order that matters.
 * Coming near an exit stores its name in next_, and a timer calls leave, which enters that scene.
 * Flying moves the player between the ground and the sky environment, with the view shifted to
 * match.
 */
#include "practice/scene/Scene.h"

#include "core/Amf3Reader.h"
#include "core/Defs.h"
#include "core/Extentions.h"
#include "core/GameConfig.h"
#include "game/Timers.h"
#include "game/json/JSONrev.h"
#include "game/world/AirResLocation.h"
#include "game/world/AnimationManager.h"
#include "game/world/DownloadManager.h"
#include "game/world/JtSprite.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/TerminalSign.h"
#include "game/world/map/TileMap.h"
#include "game/world/thing/SceneExitBase.h"
#include "game/zip/Zlib.h"
#include "practice/scene/Controls.h"
#include "practice/scene/Person.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/motion/Motion.h"

namespace practice {

using core::Defs;

namespace {

// Differs from Person::type, 1, and from the 2 of a monster's remains, so that thingsByType finds
// exits alone.
constexpr int exitType = 3;
constexpr double riseTime = 0.5;

class Exit : public SceneExitBase {
public:
    void show(const std::string& name) {
        iAnimation->create("effect/transfer");
        iLabel->setColor("#ffe9a8");
        iLabel->setText(name);
    }
};

// Where the player walks to.
class Goal : public TerminalSign {
protected:
    void init() override {
        graphics()
            .line(2, 0xFFF0B8, 0.9)
            .fill(0xE8B040, 0.35)
            .ellipse(0, 0, 16, 8)
            .noLine()
            .fill(0xFFF0B8)
            .ellipse(0, 0, 4, 2);
    }
};

Cell cellOf(const Value& place) { return {place["x"].integer(), place["y"].integer()}; }

}  // namespace

Ref<Scene> Scene::open(const std::string& buildFolder) {
    // Comes first: the scene relies on the folders, the settings and the tables.
    prepare(buildFolder);
    Stage& stage = Stage::inst();
    auto scene = make<Scene>();
    stage.add(scene);
    // Added after the scene, so the buttons lie above it. They are made in Scene::init, which has
    // to have run by now.
    stage.add(scene->controls_);
    stage.listen(Event::RESIZE, {scene.get(), &Scene::fillStage});
    scene->create();
    // The listener above hears of later changes only, so the first size is set by hand, before a
    // scene is entered.
    scene->fillStage();
    scene->enter("s1");
    return scene;
}

void Scene::fillStage() {
    Stage& stage = Stage::inst();
    resize(stage.stageWidth(), stage.stageHeight());
    controls_->layOut(stage.stageWidth(), stage.stageHeight());
}

void Scene::prepare(const std::string& buildFolder) {
    files::setFolders(buildFolder, buildFolder + "/practice/documents");
    auto location = make<AirResLocation>();
    location->setBoundedPath("app:/res");
    DownloadManager::inst().setResLocation(location);
    AnimationManager::inst().setContentHandler(&core::Extentions::AniContentHandler);
    CritterBase::cfg_hasClothingLayer = false;
    Label::cfg_textFormat.size = 15;
    Label::cfg_textFormat.bold = true;
    // Each of these filters must be a DropShadow, or std::get throws.
    for (Filter& edge : Label::cfg_textFilters) std::get<DropShadow>(edge).strength = 2;

    // Bounds the unpacked tables to 16777216 bytes.
    constexpr size_t largest = 1 << 24;
    Bytes tables = game::inflated(files::read(buildFolder + "/res/data/defs.o"), largest);
    Defs::addAll(*core::Amf3Reader::read(tables).record());
    Defs::init();
}

void Scene::init() {
    cfg_walkSpeedBase = core::GameConfig::NORMAL_SPEED_VALUE;
    cfg_MapMoveStartOffsetX = cfg_MapMoveStartOffsetY = 0;
    cfg_skyModeGroundScale = 1;
    cfg_skyPathHeight = 1;
    cfg_rolloutOnMouseUp = true;
    cfg_joystickStartDelay = 12;
    // The settings above are made before this call, so that the base starts with them.
    WorldBase::init();
    setTerminalSign(make<Goal>());
    night_ = make<Sprite>();
    // The sheet covers the whole view, so it has to let the pointer through to the world below.
    night_->setTakesPointer(false);
    night_->setBlend(Blend::multiply);
    night_->setVisible(false);
    add(night_);
    // Only made here. open puts it on the stage beside the scene, not inside it.
    controls_ = make<Controls>(this);
}

void Scene::onResize() {
    WorldBase::onResize();
    // Multiplying by this colour leaves about 35% of the red, 42% of the green and 66% of the
    // blue, which turns the scene dark and bluish.
    night_->graphics().clear().fill(0x5A6AA8).rect(0, 0, getWidth(), getHeight()).endFill();
}

void Scene::setNight(bool night) { night_->setVisible(night); }

std::string Scene::getResourcePath(const std::string& id) {
    // The first table that knows the id decides the folder. A mount "m1" with the src "deer"
    // becomes "mounts/deer"; an id in none of the tables, such as "user/u12", is a path already.
    for (auto [category, folder] : {std::pair{"robot", "npc/"}, {"pet", "pet/"}, {"mount", "mounts/"}})
        if (Defs::all->record(category)->has(id)) return folder + Defs::getString(category, id, "src", id);
    return id;
}

// The cast holds because addPlayer sets a Person. Null until then.
Person* Scene::me() const { return static_cast<Person*>(player()); }

// Scenes.

void Scene::enter(const std::string& id) {
    // Read before enterScene replaces it; arrivalFrom looks for the exit back to this scene.
    // Clearing next_ lets exits work again.
    from_ = sceneId();
    next_.clear();
    enterScene(id, "maps/" + id, {}, TileMap::FLAG_ZIP_PIECES);
}

void Scene::onLoadSceneComplete() {
    // The file must hold the lists "es" and "ns" and the pair "arrive".
    Value places = JSONrev::decode(textOf(files::read(files::appFolder() + "/practice/" + sceneId() + ".json")));
    // Exits come first, because arrivalFrom searches among them, and the player comes before the
    // passers-by, who are placed around him.
    addExits(*places["es"].list());
    addPlayer(arrivalFrom(from_, {places["arrive"][0].integer(), places["arrive"][1].integer()}));
    addPeople(*places["ns"].list());
    addPassersBy();
    if (const List* effects = Defs::all->record("scene_effect")->list(sceneId())) addSceneEffectList(*effects);
    WorldBase::onLoadSceneComplete();
}

void Scene::addExits(const List& exits) {
    // An exit is named after the scene it leads to. Both onPlayerPositionChanged and arrivalFrom
    // count on that name.
    for (const Value& exit : exits)
        addThing<Exit>(exit["ted"].str(), "exit", exitType, -1, cellOf(exit), {})->show(exit["na"].str());
}

// Some steps away from the exit that leads back.
Cell Scene::arrivalFrom(const std::string& scene, Cell usual) {
    constexpr size_t steps = 8;
    Thing* exit = findThing(scene);
    std::vector<Cell> way;
    // On a way of 20 cells the player starts at way[7]. Standing on the exit itself would count as
    // entering it. Without such an exit, or with fewer than 8 cells of way, the usual place
    // serves.
    if (!exit || !mainEnv()->pathInfo()->findPath(exit->pathPosition(), usual, way) || way.size() < steps) return usual;
    return way[steps - 1];
}

void Scene::addPlayer(Cell arrival) {
    auto* person = addThing<Person>("me", "user/u12", Person::type, -1, arrival, {});
    // Has to come before lookAtPlayer, which asks for player().
    setPlayer(person);
    lookAtPlayer();
    person->call("云小溪", "#ffffff", "初出茅庐");
    person->wear("12", 2, 2);
    person->setSkillRange(12);
    auto* pet = addThing<Person>("pet", "p1", Person::type, -1, freeCellNear(arrival, 3), {});
    pet->call(Defs::getString("pet", "p1", "name"), "#a8e0ff");
    pet->moveToObject(person, ActionType::FOLLOW);
}

void Scene::addPeople(const List& people) {
    constexpr int wild = 4;
    for (const Value& place : people) {
        // "r101@5" gives the id "r101", and a name without "@" is its own id.
        std::string name = place["rid"].str(), id = name.substr(0, name.find('@'));
        // A flag of 6 has this bit and makes a monster, a flag of 3 does not. Villagers get no
        // wanderAround and so stay where they are.
        if (place["flag"].integer() & wild) {
            Person::addMonster(*this, name, id, cellOf(place));
        } else {
            auto* person = addThing<Person>(name, id, Person::type, -1, cellOf(place), {});
            person->call(Defs::getString("robot", id, "name"), "#ffe27a");
        }
    }
}

void Scene::addPassersBy() {
    constexpr int count = 36, around = 34, roundWalk = 40;
    static const char* const figures[] = {"11", "12", "21", "22", "31", "32"};
    static const char* const family[] = {"林", "苏", "白", "江", "沈", "叶", "陆", "秦", "温"};
    static const char* const given[] = {"青禾", "不语", "听雨", "小满", "长风", "知秋", "若水", "望舒"};
    for (int i = 0; i < count; ++i) {
        // The family names repeat after 9 and the given names after 8, so a full name would return
        // only after 72, twice the count. Number 3 has figure "22", family[3] and given[1].
        std::string figure = figures[i % 6], name = std::string(family[i % 9]) + given[i * 3 % 8];
        Cell cell = freeCellNear(player()->pathPosition(), i % 3 ? around : roundWalk);
        auto* person =
            addThing<Person>("passer-by " + std::to_string(i), "user/u" + figure, Person::type, -1, cell, {});
        person->call(name, "#d8f0c0");
        // Four passers-by in a row show the four pairs of clothes and weapon: (1, 1), (2, 1), (1,
        // 2), (2, 2).
        person->wear(figure, 1 + i % 2, 1 + i / 2 % 2);
        // True for 3, 10, 17, 24 and 31.
        if (i % 7 == 3) person->ride("m1");
        person->wanderAround(cell);
    }
}

Cell Scene::freeCellNear(Cell centre, int reach) {
    const PathInfo& grid = *mainEnv()->pathInfo();
    for (int tries = 0; tries < 100; ++tries) {
        Cell cell{centre.x + Chance::between(-reach, reach), centre.y + Chance::between(-reach, reach)};
        // The same area means that one can walk there from the centre. After 100 misses the centre
        // itself is returned, untested.
        if (!grid.isBlock(cell) && grid.isSameArea(centre, cell)) return cell;
    }
    return centre;
}

// The player.

// Exits are entered on foot. The scene must not end in the middle of a step.
void Scene::onPlayerPositionChanged() {
    constexpr int near = 2;
    // While next_ is set a departure is under way and must not be started again. In the sky one
    // passes over exits.
    if (!next_.empty() || !player()->env()->isMain()) return;
    for (const auto& exit : thingsByType(exitType)) {
        Cell here = player()->pathPosition(), there = exit->pathPosition();
        // The larger of the two distances counts: 2 across and 2 down is near enough, 3 across is
        // not.
        if (std::max(std::abs(here.x - there.x), std::abs(here.y - there.y)) > near) continue;
        next_ = exit->name();
        Timers::inst().add(1, 1, {this, &Scene::leave});
    }
}

// The copy is needed because enter clears next_ before it uses the id.
void Scene::leave() { enter(std::string(next_)); }

void Scene::clickObject(Thing* thing, const PointerEvent* event) {
    if (!player() || thing == player()) return;
    // A click is a new order and ends the old fight. If it means an attack, the fight starts on
    // arrival, in Person::onReachTarget.
    me()->stopFighting();
    WorldBase::clickObject(thing, event);
}

void Scene::clickPoint(Cell cell, const PointerEvent* event) {
    if (player()) me()->stopFighting();
    WorldBase::clickPoint(cell, event);
}

void Scene::ride(const std::string& mount) {
    // Landing holds the player with DingShen, so no mount can be changed halfway down.
    if (!player() || player()->disposed() || player()->isDingShen()) return;
    const bool flies = !mount.empty() && Defs::getDef("mount", mount)->has("loc"), flew = player()->env()->isSky();
    // From the sky to the ground, land puts on the new mount after touching down. A change from
    // one flier to another needs just the new mount.
    if (flew && !flies) return land(mount);
    me()->stopFighting();
    me()->ride(mount);
    if (!flies || flew) return;
    player()->shiftTo(skyEnv());
    lookAtPlayer();
    // With a sky height of 200 the sky starts at -100, where it is level with the ground for the
    // eye, and rises to -200.
    skyEnv()->setY(-cfg_skyHeight / 2);
    Motion::start(skyEnv(), riseTime, {{Property::y, -double(cfg_skyHeight)}});
}

// At once: the engine does it on the next tick, and one frame would show the old view.
void Scene::lookAtPlayer() {
    int lift = player()->env()->isSky() ? cfg_skyHeight / 2 : 0;
    setViewPos(player()->visualGlobalX(), player()->visualGlobalY() - lift, false, true);
}

// The view looks at the middle between ground and sky, so that half the height is level with the ground
// for the eye: there one changes over.
void Scene::land(const std::string& mount) {
    // Refused over blocked ground: the player keeps his mount and stays in the sky.
    if (mainEnv()->pathInfo()->isBlock(player()->serverPosition())) return me()->say("这里落不下去。");
    player()->cancelWalking();
    // Walking is stopped and held, so that he comes down on the cell just tested.
    player()->setDingShen("landing");
    // Runs when the motion has ended, hence its own copy of mount. The sky goes back to full
    // height once the player has left it, and the flier is exchanged last.
    auto touchDown = [this, mount] {
        player()->unsetDingShen("landing");
        player()->shiftTo(mainEnv());
        skyEnv()->setY(-cfg_skyHeight);
        lookAtPlayer();
        me()->ride(mount);
    };
    Motion::start(skyEnv(), riseTime, {{Property::y, -cfg_skyHeight / 2.0}}, {.done = {this, "land", touchDown}});
}

}  // namespace practice
