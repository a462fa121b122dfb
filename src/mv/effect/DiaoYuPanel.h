#pragma once
#include "stage/base/Single.h"
#include "stage/display/Container.h"

namespace core {
class SwfLib;
class XDataEvent;
}  // namespace core

namespace mv {

using namespace stage;

// What the player sees of his own fishing besides himself: the prompts, and the moment to pull. Their art is loaded
// when somebody first fishes.
class DiaoYuPanel : public Object, public Single<DiaoYuPanel> {
public:
    void load();
    // Stops all others; some numbers have none.
    void showPrompt(int number);
    // With auto-play it is pulled at once.
    void askToPull();
    void hidePull();

private:
    friend class Single<DiaoYuPanel>;
    DiaoYuPanel();

    void build();
    void pull();
    void onPulled(core::XDataEvent& event);

    Ref<core::SwfLib> library_;
    Ref<Container> dialog_;  // null until its art is there
};

}  // namespace mv
