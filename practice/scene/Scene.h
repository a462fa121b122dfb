#pragma once
#include "game/world/WorldBase.h"
#include "stage/display/Sprite.h"

namespace practice {

using namespace game;

class Controls;
class Person;

// The practice world without its servers: one scene at a time, with a player who walks, fights, rides and
// flies, and many others. Exits lead on to the other scene.
class Scene : public WorldBase {
public:
    // Puts the first scene and its buttons on the stage, with all that the build has made for them.
    static Ref<Scene> open(const std::string& buildFolder);

    void enter(const std::string& id);
    Person* me() const;

    // On the deer, on the crane, or back on one's own feet. Who flies first has to come down to free ground.
    void ride(const std::string& mount);
    void setNight(bool night);
    bool night() const { return night_->visible(); }

    std::string getResourcePath(const std::string& id) override;
    void clickObject(Thing* thing, const PointerEvent* event = nullptr) override;
    void clickPoint(Cell cell, const PointerEvent* event = nullptr) override;
    void onPlayerPositionChanged() override;

protected:
    void init() override;
    void onLoadSceneComplete() override;
    void onResize() override;

private:
    static void prepare(const std::string& buildFolder);
    void fillStage();
    void addExits(const List& exits);
    void addPeople(const List& people);
    void addPassersBy();
    void addPlayer(Cell arrival);
    Cell arrivalFrom(const std::string& scene, Cell usual);
    Cell freeCellNear(Cell centre, int reach);
    void leave();
    void lookAtPlayer();
    void land(const std::string& mount);

    std::string from_, next_;
    Ref<Sprite> night_;
    Ref<Controls> controls_;
};

}  // namespace practice
