#pragma once
#include "stage/base/Single.h"
#include "stage/display/Clip.h"
#include "tooltip/CellSprite.h"
#include "ui/PanelScreen.h"

namespace ui {

// A piece of equipment with its four holes: they are punched, linked, and take gems.
class EmbedUI : public PanelScreen, public Single<EmbedUI> {
public:
    void open(const Value& equipment, const std::string& owner);

protected:
    void onMade() override;

private:
    friend class Single<EmbedUI>;
    EmbedUI() : PanelScreen("build_equip", "镶嵌面板") {}
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    void onHide() override { item_ = {}; }
    bool isMyAnswer(int, const Value& details) override;

    static constexpr int holes = 4, links = 3;
    void onDetails(const Value& details);
    void showHint(const Value& sets);
    void onHoleTapped(Event& event);
    void change(int request, const std::string& gem = {});

    Value item_;
    std::string owner_;
    Ref<tooltip::CellSprite> equipment_, gems_;
};

}  // namespace ui
