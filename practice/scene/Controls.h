#pragma once
#include "practice/scene/Scene.h"
#include "stage/display/Sprite.h"

namespace practice {

// The buttons of the practice scene; each also has a number key.
class Controls : public Sprite {
public:
    explicit Controls(Scene* scene) : scene_(scene) {}
    void layOut(int width, int height);

protected:
    void onMade() override;

private:
    struct Button {
        const char* label;
        void (*act)(Scene&);
    };
    static const Button buttons[];

    void onAdded();
    void onKey(KeyEvent& event);

    Scene* const scene_;
};

}  // namespace practice
