/*
 * Declares a window with a single instance that takes a name, asks the server for it and lists the
 * players found.
 */
#pragma once
#include "coe/GridView.h"
#include "stage/base/Single.h"
#include "stage/input/KeyEvent.h"
#include "ui/Screen.h"
#include "ui/main/UserPopupMenu.h"

namespace ui {

// Finds players by their names.
class SearchUsersUI : public Screen, public Single<SearchUsersUI> {
private:
    // Single has to reach the private constructor to make the instance.
    friend class Single<SearchUsersUI>;
    SearchUsersUI() : Screen("snsui", true, STYLE_RIGHT) {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void search();
    void onFound(const Value& answer);
    void onRow(coe::ItemEvent& event);
    void onFocusIn();
    void onFocusOut();
    void onKey(KeyEvent& event);
    // What the player has typed.
    std::string name() const;

    Ref<Container> panel_;
    Ref<TextField> input_;
    Ref<coe::GridView> table_;
    Ref<UserPopupMenu> menu_;
    // The records of the last answer, in the order of the rows.
    Value found_;
};

}  // namespace ui
