#pragma once
#include <functional>
#include <string>

#include "game/world/WorldBase.h"
#include "game/world/thing/CritterRef.h"
#include "game/world/thing/ThingRef.h"
#include "mv/ClimateSystem.h"
#include "mv/ThingType.h"
#include "stage/base/Single.h"

namespace mv {

using namespace stage;

class Critter;

// The game's world: it builds scenes and their things from the server's messages, plays fights and the climate,
// and hands taps to Player. The root has it made and shows it; screens read the scene from it.
//
// World.cpp has its settings, what it answers and the climate, the others are named below.
class World : public game::WorldBase, public Single<World> {
public:
    // From the end of a scene's entry until the next change is asked for or begins. World updates wait for it.
    bool sceneReady = false;
    // The things of a new scene are being made.
    bool updatingThings = false;
    // A scene has failed, and there is nothing to stand in; the way on is to enter the game anew.
    bool sceneLost() const { return sceneLost_; }
    void offerReturn(const std::string& reason);

    void create() override;
    void reset() override;

    std::string getResourcePath(const std::string& id) override;
    static std::string getIconResourcePath(const std::string& id);
    // Logged, and told to the server once a minute.
    void onError(const std::string& kind, const std::string& text) override;

    // Climate. The server's clock in seconds; the weather is 0 where there is none.
    void setTime(double seconds);
    void setWeather(int type);
    int weather() const { return climate_.weather(); }
    bool isNight() const { return climate_.isNight(); }
    void playEnvSound(bool on);

    // WorldEntry.cpp: scenes. The message that began the scene, and its definitions; never null.
    const Ref<Record>& sceneData() const { return sceneData_; }
    const Ref<Record>& sceneDef() const { return sceneDef_; }
    const Ref<Record>& mapDef() const { return mapDef_; }
    const std::string& sceneName() const { return sceneName_; }
    const std::string& nationId() const { return nationId_; }
    const std::string& nationName() const { return nationName_; }
    bool isKuaFu() const;
    void enterScene2(const Ref<Record>& things);
    // The scene's map in small, and for the navigation box; with how much smaller they are.
    Ref<Image> iSmallMap, iNavMap;
    double iSmallMapScale = 0.05, iNavMapScale = 0.05;
    // Where the kinds of NPCs stand: definition id to cell, those to fight or the others.
    const Ref<Record>& getNPCList(bool killable) const { return killable ? killableNPCs_ : otherNPCs_; }

    // WorldThings.cpp: each takes a record of the server, which becomes the thing's data. Null for what does not
    // stand in the scene.
    void addThings(const Ref<Record>& things);
    game::Thing* addUser(const Ref<Record>& record);
    game::Thing* addPet(const Ref<Record>& record);
    game::Thing* addMount(const Ref<Record>& record);
    game::Thing* addNPC(const Ref<Record>& record);
    game::Thing* addSceneItem(const Ref<Record>& record);
    game::Thing* addCorpse(const Ref<Record>& record);
    game::Thing* addExit(const Ref<Record>& record);
    game::Thing* addOp(const Ref<Record>& record);
    game::Thing* addFloatScene(const Ref<Record>& record);
    void addTanBao(const Ref<Record>& record);
    game::Thing* addGod(const Ref<Record>& record);
    // The layer of a floating scene's index, else the sky when in the air, else the ground.
    game::Env* getEnv(int index, bool air = false);

    // WorldMoves.cpp: what the server moves, by its kind of move, and its fights.
    void moveCritter(game::CritterBase* critter, int kind, const std::vector<game::Cell>& cells);
    void moveScene(game::Thing* scene, int kind, const std::vector<game::Cell>& cells);
    void playAttack(const Ref<Record>& attack);

    // WorldFinders.cpp: null for none.
    game::CritterBase* findNearestCritterById(const std::string& definition);
    game::Thing* findExitTo(const std::string& sceneId);
    game::Thing* findExitOn(double x, double y);
    game::Thing* findOpOn(game::Cell cell);
    // The fishing place nearest to somebody.
    game::Thing* findNearsetDiaoYuChang(const game::Thing& from);
    void pickAllItem();
    void pickNearestItem();
    void forEachCritter(const std::function<void(Critter&)>& call) const;

    // WorldTaps.cpp: taps, and how others are shown.
    bool canAttack(const game::CritterBase* critter) override;
    void clickObject(game::Thing* thing, const PointerEvent* event = nullptr) override;
    void clickPoint(game::Cell cell, const PointerEvent* event = nullptr) override;
    // The player has tapped it, or its pet, last.
    bool inFocus(const Critter* critter) const;
    bool hideOtherPlayers() const { return hideOtherPlayers_; }
    void setHideOtherPlayers(bool hide);
    bool hideOtherPlayersName() const { return hideOtherPlayersName_; }
    void setHideOtherPlayersName(bool hide);

protected:
    void init() override;
    void disposeThings() override;
    void onLoadSceneComplete() override;
    bool acceptMouseEvent(const PointerEvent& event) override;
    void onMapMoved() override;

private:
    friend class Single<World>;
    World();
    ~World() override;

    void onLoadSceneError(game::WorldEvent& event);
    void onSkyModeChanged();

    // Where the grid of the scene lies below "res", without its ending.
    std::string gridPath() const;
    void readSettings();
    void enterScene3();
    void showTools();
    void createMapThumbnails();
    std::string ambientSound() const;
    void readNPCLists();

    template <class T>
    T* add(ThingType type, const Ref<Record>& record, const char* idKey, const std::string& definition = {},
           bool display = true, bool iconized = false);
    void addEach(const Record& things, const char* key, std::initializer_list<const char*> flags,
                 const std::function<void(const Ref<Record>&)>& add);
    bool ownedByOthers(const Record& record) const;
    void focus(Critter* critter);

    ClimateSystem climate_;
    Ref<Record> sceneData_ = make<Record>(), sceneDef_ = make<Record>(), mapDef_ = make<Record>();
    Ref<Record> killableNPCs_ = make<Record>(), otherNPCs_ = make<Record>();
    std::string sceneName_, nationId_, nationName_, ambientSound_;
    bool sceneLost_ = false;
    bool hideOtherPlayers_ = false, hideOtherPlayersName_ = false;
    game::CritterRef focusedCritter_;
    game::ThingRef focusedMarker_;
    std::optional<double> lastReport_;
};

}  // namespace mv
