#pragma once
#include <string>

#include "stage/base/Single.h"
#include "stage/text/TextField.h"
#include "ui/Screen.h"

namespace ui {

// The king's decree: he writes it here, and everybody reads it here. To read one it first unrolls at a tap.
class ShenZhiNationUI : public Screen, public Single<ShenZhiNationUI> {
public:
    // With what publishing one costs.
    void writeShenZhi(int price);
    void readShenZhi(const std::string& decree);
    void showBtn(const std::string& decree) { readShenZhi(decree); }

private:
    friend class Single<ShenZhiNationUI>;
    ShenZhiNationUI() : Screen("shengzhi", false) {}
    void build() override;
    void refresh() override;
    void onFocus(Event& event);
    void onUnroll();
    void onUnrolled();
    void onPublish();
    void publish(const std::string& decree);

    bool writes_ = false;
    int price_ = 0;
    std::string decree_;
    std::string draft_;  // of the king, for the next writing: what was refused or interrupted
    Ref<Container> panel_;
    Ref<Clip> scroll_;
    Ref<DisplayObject> button_;
    TextField* text_ = nullptr;
};

}  // namespace ui
