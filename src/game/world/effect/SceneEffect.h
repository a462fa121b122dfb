#pragma once
#include "game/world/thing/Thing.h"

namespace game {

class MapEffect;

// An effect that belongs to the place, made from a record by WorldBase::addSceneEffect: smoke, birds,
// glowing lamps. Without a depth of its own it lies beneath everything in its layer.
class SceneEffect : public Thing {
public:
    static constexpr int DEFAULT_DEPTH = -20;
    static inline std::string effectPath = "effect/scene/";

    SceneEffect();
    ~SceneEffect() override;
    void addToEnv() override;

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;
    void onEnterView() override;
    void onLeaveView() override;

private:
    Ref<MapEffect> effect_;
};

}  // namespace game
