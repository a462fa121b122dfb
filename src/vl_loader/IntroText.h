#pragma once
#include <functional>

#include "stage/display/Sprite.h"
#include "stage/text/TextField.h"

namespace vl_loader {

using namespace stage;

// Stories about the game's world that scroll by, one after another, while a long download runs.
class IntroText : public Sprite {
public:
    // Called whenever the next one begins.
    std::function<void()> onNext;

    // Begins with the first one.
    void start();
    void dispose();

protected:
    void onMade() override;
    // The part that is seen, and where the text lies in it.
    void setWindow(double width, double height, double textX, double textWidth);
    void setFont(int size, int lineHeight);

private:
    void show();
    void scroll();

    const Ref<TextField> text_ = make<TextField>();
    double windowHeight_ = 0;
    int lineHeight_ = 0, index_ = 0;
};

}  // namespace vl_loader
