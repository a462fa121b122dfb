#pragma once
#include <string>

#include "game/world/WorldBase.h"
#include "mv/ThingType.h"
#include "stage/base/Single.h"

namespace mv {

using namespace stage;

// The game's world: it builds scenes and their things from the server's messages, plays fights and the climate,
// and hands taps to Player. The root has it made and shows it; screens read the scene from it.
class World : public game::WorldBase, public Single<World> {
public:
    // From the end of a scene's entry until the next change is asked for or begins. World updates wait for it.
    bool sceneReady = false;
    // The things of a new scene are being made.
    bool updatingThings = false;

    void create() override;
    void reset() override;

    // Scenes. The message that began the scene, and its definitions; never null.
    const Ref<Record>& sceneData() const { return sceneData_; }
    const Ref<Record>& sceneDef() const { return sceneDef_; }
    const Ref<Record>& mapDef() const { return mapDef_; }
    const std::string& sceneName() const { return sceneName_; }
    const std::string& nationId() const { return nationId_; }
    const std::string& nationName() const { return nationName_; }
    bool isKuaFu() const;
    void enterScene2(const Ref<Record>& things);

    // Things. Each takes a record of the server, which becomes the thing's data.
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

    // What the server moved, by its kind of move.
    void moveCritter(game::CritterBase* critter, int kind, const std::vector<game::Cell>& cells);
    void moveScene(game::Thing* scene, int kind, const std::vector<game::Cell>& cells);
    void playAttack(const Ref<Record>& attack);

    // Where the kinds of NPCs stand: definition id to cell, those to fight or the others.
    const Ref<Record>& getNPCList(bool killable) const { return killable ? killableNPCs_ : otherNPCs_; }
    game::CritterBase* findNearestCritterById(const std::string& definition);
    game::Thing* findExitTo(const std::string& sceneId);
    game::Thing* findExitOn(double x, double y);
    game::Thing* findOpOn(game::Cell cell);
    game::Thing* findNearsetDiaoYuChang();
    void pickAllItem();
    void pickNearestItem();

    // Climate. The server's clock in seconds; the weather is 0 where there is none.
    void setTime(double seconds);
    void setWeather(int type);
    int weather() const { return weather_; }
    bool isNight() const { return night_; }
    void playEnvSound(bool on);

    // How others are shown.
    bool hideOtherPlayers() const { return hideOtherPlayers_; }
    void setHideOtherPlayers(bool hide);
    bool hideOtherPlayersName() const { return hideOtherPlayersName_; }
    void setHideOtherPlayersName(bool hide);

    // The scene's map in small, and for the navigation box; with how much smaller they are.
    Ref<Image> iSmallMap, iNavMap;
    double iSmallMapScale = 0.05, iNavMapScale = 0.05;

    std::string getResourcePath(const std::string& id) override;
    static std::string getIconResourcePath(const std::string& id);
    bool canAttack(const game::CritterBase* critter) override;
    // Logged, and told to the server once a minute.
    void onError(const std::string& kind, const std::string& text) override;
    void clickObject(game::Thing* thing, const PointerEvent* event = nullptr) override;
    void clickPoint(game::Cell cell, const PointerEvent* event = nullptr) override;

private:
    friend class Single<World>;
    World() = default;

    Ref<Record> sceneData_ = make<Record>(), sceneDef_ = make<Record>(), mapDef_ = make<Record>();
    Ref<Record> killableNPCs_ = make<Record>(), otherNPCs_ = make<Record>();
    std::string sceneName_, nationId_, nationName_;
    int weather_ = 0;
    bool night_ = false, hideOtherPlayers_ = false, hideOtherPlayersName_ = false;
};

}  // namespace mv
