#pragma once
#include <functional>

#include "coe/ListView.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// Asks the player for one of several gods.
class SelectGuiWeiGod : public PanelScreen, public Single<SelectGuiWeiGod> {
public:
    void open(const std::string& prompt, const Value& gods, std::function<void()> chosen);
    // His rid; empty when there was none to choose.
    std::string getSelected() const;
    void onPressKey(const std::string& pressed) override;

protected:
    void onMade() override;

private:
    friend class Single<SelectGuiWeiGod>;
    SelectGuiWeiGod() : PanelScreen("my_god", "归位天神选择") {}
    void build() override;
    void refresh() override;
    void onHide() override;
    void onChosen();

    std::string prompt_;
    Value gods_;
    std::function<void()> chosen_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
