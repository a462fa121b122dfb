#pragma once
#include "tooltip/FigureImage.h"

namespace ui {

using namespace stage;

// A pet or a mount as it stands in the world, in the middle of a box, which it fills.
class PetImage : public tooltip::FigureImage {
public:
    PetImage(int width, int height);

    void setDefId(const std::string& id);
    void clear() { wear(0, ""); }

protected:
    void onMade() override;

private:
    Point scaleFor(const Rect& frames) const override;
    void place(const Rect& frames) override;
};

}  // namespace ui
