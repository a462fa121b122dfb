#pragma once
#include "coe/Label.h"
#include "stage/display/Clip.h"

namespace coe {

// A horizontal bar that shows a part of a whole, in the colour of what it stands for.
class ValueBar : public Sprite {
public:
    enum Type { HP, MP, EXP };
    explicit ValueBar(Type type = HP) : type_(type) {}

    void setType(Type type);
    // What is no number counts as 0.
    void setValue(double value, double maximum);
    void setWidth(double width) override;
    void setHeight(double height) override;
    // Off: only the text is left, which then starts at the left edge.
    void setBackground(bool visible);

protected:
    void onMade() override;

private:
    const Type type_;  // at first
    Ref<Clip> bar_;
    Ref<Label> text_;
};

}  // namespace coe
