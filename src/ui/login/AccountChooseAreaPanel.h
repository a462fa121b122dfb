#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "partner/WebQuery.h"

namespace ui {

using namespace stage;

// The server areas in three tabs. The one that the player used last is chosen already.
class AccountChooseAreaPanel : public Object {
public:
    explicit AccountChooseAreaPanel(Ref<Container> art) : iArt(std::move(art)) {}
    // Asks for the areas anew.
    void refresh();

protected:
    void onMade() override;

private:
    void onAreas(const partner::WebAnswer& answer);
    void preselect();
    void update();
    void onEnter();
    void onReturn();
    void onEntered(const partner::WebAnswer& answer);
    // Of an area's field that also stands for all areas.
    std::string address(const char* field) const;

    const Ref<Container> iArt;
    Ref<coe::ListView> iList;
    Ref<coe::TabController> iTabs;
    const Ref<partner::WebQuery> iListQuery = make<partner::WebQuery>(partner::WebQuery::Form::packed),
                                 iEntryQuery = make<partner::WebQuery>();
    Value info_;
    int row_ = -1;  // to be selected
};

}  // namespace ui
