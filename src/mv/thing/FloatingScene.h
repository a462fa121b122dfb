#pragma once
#include "game/world/thing/FloatingSceneBase.h"

namespace mv {

using namespace stage;

// A floating scene of this game, with its effects and its pictures for the maps.
class FloatingScene : public game::FloatingSceneBase {
public:
    void setAttrValue(int code, int value) override;
    void setEnv(game::Env* env) override;

    // How much smaller than the ground the two maps are. The world sets them for each scene of its own.
    static inline double smallMapScale = 0.05, navMapScale = 0.05;

    // Drawn at the scene's place on the small map and on the navigation map, moved by the offset.
    Ref<Image> iSmallBmd, iNavBmd;
    Point iSmallBmdOffset, iNavBmdOffset;

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;
    void setMapSource() override;
    void onPathReady() override;

private:
    void onImageReady();
    void landLeapers();
};

}  // namespace mv
