#pragma once
#include "game/world/thing/CritterBase.h"
#include "mv/thing/MountSprite.h"

namespace practice {

using namespace game;

// Whoever stands in a practice scene: the player, passers-by, villagers, monsters and pets. There is no
// server here, so people wander by themselves, and a blow hurts as soon as it lands.
class Person : public CritterBase {
public:
    static constexpr int type = 1;

    void call(const std::string& name, const std::string& color, const std::string& title = {});
    void wear(const std::string& figure, int clothes, int weapon);
    // Walks about near this cell, with pauses.
    void wanderAround(Cell home);
    // Over the head, for a while.
    void say(const std::string& words);

    // One that comes back some time after it was beaten.
    static Person* addMonster(WorldBase& world, const std::string& name, const std::string& id, Cell cell);
    double health() const { return double(health_) / fullHealth_; }
    void fight(Person& enemy);
    void stopFighting();
    bool fighting() const { return enemy_.critter(); }

    // A mount of the tables, or none.
    void ride(const std::string& mount);
    bool riding() const { return mount_ != nullptr; }

    void die(bool delayed = false) override;
    void setAttrValue(int code, int value) override;

protected:
    void onCreate() override;
    void onDispose() override;
    Ref<HpBar> createHpBar() override;
    void frameScript() override;
    void onReachTarget() override;
    void speakSomething() override;

private:
    void wander();
    void strike();
    void onFire();
    void onHit();
    void endWords();

    Cell home_;
    bool wanders_ = false;
    int pause_ = 0;  // ticks until it walks or strikes again
    int health_ = 1, fullHealth_ = 1;
    CritterRef enemy_;
    Ref<mv::MountSprite> mount_;
};

}  // namespace practice
