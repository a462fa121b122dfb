#pragma once
#include <string>
#include <vector>

#include "game/Pool.h"
#include "stage/display/Container.h"

namespace coe {
class IHtmlObjectFactory;
class RichTextField;
}  // namespace coe

namespace mv {

using namespace stage;

class Critter;

// The speech bubble over a creature: one for each, `speakwin_inst` in its record.
class SpeakWin : public Container, public game::Pooled {
public:
    SpeakWin();
    ~SpeakWin() override;

    // Players speak in markup, all others in plain text. Of several texts in one tick only the last is seen.
    static void speak(Critter& critter, const std::string& text, int seconds);
    // Makes the pictures in what players say. For the bubbles to come.
    static void addObjectFactory(const Ref<coe::IHtmlObjectFactory>& factory);

    void dispose();

protected:
    void onMade() override;

private:
    void play(Critter& critter, const std::string& text, int seconds);
    void layOut();
    void placeOverOwner();

    Critter* owner_ = nullptr;
    std::string words_;
    Ref<DisplayObject> background_;
    Ref<coe::RichTextField> text_;

    static std::vector<Ref<coe::IHtmlObjectFactory>>& factories();
};

}  // namespace mv
