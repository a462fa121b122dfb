/*
 * Declares the single clan list window, whose pager and filters shape the request and whose table
 * shows the answer.
 */
#pragma once
#include "coe/CheckBox.h"
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/Pager.h"
#include "ui/Screen.h"

namespace ui {

// The directory of all clans, from which one joins or founds one.
class BangPaiListUI : public Screen, public Single<BangPaiListUI> {
protected:
    void onMade() override;

private:
    friend class Single<BangPaiListUI>;
    BangPaiListUI() : Screen("bang_pai", true, STYLE_RIGHT) {}
    void build() override;
    void refresh() override;
    void onHide() override;

    void addFilter(int index, const char* caption, const char* shortCaption);
    void askPage();
    void showOwnClan();
    void onClans(const Value& answer);
    void onOwnClan(const Value& clan);
    void onRow(coe::ItemEvent& event);

    Ref<Container> panel_;
    Ref<coe::GridView> table_;
    // Both states go into every list request, in this order.
    Ref<coe::CheckBox> filters_[2];
    Ref<Pager> pager_;
    // The clans of the page last answered, in the order of the table's rows.
    Value clans_;
};

}  // namespace ui
