#pragma once
#include "game/world/thing/Thing.h"

namespace game {

class JtBitmap;
class Label;
class PlaySettings;

// A dead creature: the last frame of its death, a still picture once that has been decoded.
class CorpseBase : public Thing {
public:
    static constexpr int DEFAULT_DEPTH = -15;

    CorpseBase();
    ~CorpseBase() override;

    void setDirection(int direction) override;
    int direction() const override;
    bool hoverTest() override;
    void rollOverHandler() override;
    void rollOutHandler() override;

    // One frame step at once, for a change that should be seen now.
    void drawNow();
    void showLoadingSign(bool show);

protected:
    void onMade() override;
    void onCreate() override;
    void onDispose() override;
    void onEnterView() override;

    virtual Ref<Label> createLabel();
    virtual void setAnimationSource(const std::string& id);
    // What is shown while the animation is on its way; none by default.
    virtual Ref<DisplayObject> getLoadingSign() { return {}; }
    virtual void returnLoadingSign(const Ref<DisplayObject>& /*sign*/) {}
    // The clothing layer, over the body.
    void enableAvatar();
    void disableAvatar();

    Ref<Container> iBody;  // takes the pointer; holds the animation and the loading sign
    Ref<PlaySettings> iPlaySettings;
    Ref<JtBitmap> iAnimation, iClothingAnimation;
    Ref<Label> iLabel;

private:
    void frameScript();
    bool clothingComes() const;
    void adjustOutline();

    Ref<DisplayObject> loadingSign_;
    bool ready_ = false, ticking_ = false;
};

}  // namespace game
