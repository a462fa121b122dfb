/*
 * Shows a row of round buttons that change the scene, each by a click or by its number key. One
 * table holds labels and actions, and building, placing and key handling all go by its order and
 * length. The keys are heard on the stage, so that listener is added once the row is on it.
 */
#include "practice/scene/Controls.h"

#include <iterator>

#include "stage/display/Stage.h"
#include "stage/text/TextField.h"

namespace practice {

namespace {

constexpr int side = 72, gap = 14;

Ref<TextField> text(const std::string& words, double size, uint32_t color) {
    auto field = make<TextField>();
    field->setDefaultFormat({.size = size, .color = color});
    field->setSelectable(false);
    field->setTakesPointer(false);
    field->setFitsText(true);
    field->setText(words);
    return field;
}

}  // namespace

const Controls::Button Controls::buttons[] = {
    {"步行", [](Scene& scene) { scene.ride({}); }},
    {"骑鹿", [](Scene& scene) { scene.ride("m1"); }},
    {"驾鹤", [](Scene& scene) { scene.ride("m2"); }},
    {"昼夜", [](Scene& scene) { scene.setNight(!scene.night()); }},
};

void Controls::onMade() {
    Sprite::onMade();
    setTakesPointer(false);
    int number = 0;
    for (const Button& each : buttons) {
        auto button = make<Sprite>();
        button->setName(each.label);
        button->setHandCursor(true);
        button->graphics().line(2, 0xD9B36A).fill(0x1F4A44, 0.85).circle(side / 2.0, side / 2.0, side / 2.0).endFill();
        Ref<TextField> label = text(each.label, 20, 0xF3DDA0), key = text(std::to_string(++number), 13, 0x9FC7BA);
        label->setPosition((side - label->width()) / 2, 18);
        key->setPosition((side - key->width()) / 2, 44);
        button->add(label);
        button->add(key);
        // The number has already been raised above: 1 gives x 0, 2 gives 86.
        button->setX((number - 1) * (side + gap));
        button->listen(PointerEvent::CLICK, {this, each.label, [this, act = each.act](Event&) { act(*scene_); }});
        add(button);
    }
    listen(Event::ADDED_TO_STAGE, {this, &Controls::onAdded});
}

// Four buttons take 344, so in 1280 by 720 the row starts at 922, 634 and ends 14 above the
// bottom.
void Controls::layOut(int width, int height) {
    setPosition(width - int(std::size(buttons)) * (side + gap) - gap, height - side - gap);
}

void Controls::onAdded() { stage()->listen(KeyEvent::DOWN, {this, &Controls::onKey}); }

void Controls::onKey(KeyEvent& event) {
    // Key '3' gives index 2. Keys below '1' give a negative index, and those past the table are
    // ignored too.
    int index = event.code - '1';
    if (index >= 0 && index < int(std::size(buttons))) buttons[index].act(*scene_);
}

}  // namespace practice
