#pragma once
#include "stage/base/Single.h"
#include "tooltip/TipWindow.h"

namespace coe {
class Form;
}

namespace ui {

using namespace stage;

// The tip of a mark for sets of equipment: which of them a character has together, as the server counted them.
class TaoZhuangWin : public tooltip::TipWindow {
public:
    void show(const Value& character, Point at, int menu) final;

protected:
    TaoZhuangWin();
    ~TaoZhuangWin() override;
    void onMade() override;
    virtual void fill(const Value& character) = 0;
    void addBlock(const std::string& name);

    static constexpr double lineWidth = 300;
    static constexpr int complete = 8;  // pieces
    Ref<coe::Form> form_;

private:
    Ref<DisplayObject> background_;
};

// Equipment of a quality.
class PinZhiTaoZhuangWin : public TaoZhuangWin, public Single<PinZhiTaoZhuangWin> {
public:
    static void mount(DisplayObject* target, const Value& character);

private:
    void onMade() override;
    void fill(const Value& character) override;
};

// Equipment with so many stars.
class StarTaoZhuangWin : public TaoZhuangWin, public Single<StarTaoZhuangWin> {
public:
    static void mount(DisplayObject* target, const Value& character);
    static bool anyComplete(const Value& character);

private:
    void onMade() override;
    void fill(const Value& character) override;
};

}  // namespace ui
