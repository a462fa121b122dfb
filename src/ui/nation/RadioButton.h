#pragma once
#include "core/SwfLib.h"
#include "stage/display/Clip.h"

namespace ui {

using namespace stage;

// A group of choices of which one is selected, at first the first. Its buttons come from the library
// "nation", which it has loaded; they are there once _ready is set.
class RadioButton : public Sprite {
public:
    struct Row {
        std::string label;
        double x, y;
    };
    explicit RadioButton(std::vector<Row> rows) : iRows(std::move(rows)) {}

    int getSelected() const { return iSelected; }

    bool _ready = false;

protected:
    void onMade() override;

private:
    void build();
    void onTap(Event& event);

    const std::vector<Row> iRows;
    std::vector<Ref<Clip>> iButtons;
    Ref<core::SwfLib> iLib;
    int iSelected = 0;
};

}  // namespace ui
