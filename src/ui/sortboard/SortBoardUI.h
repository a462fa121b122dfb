#pragma once
#include "coe/GridView.h"
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

class SortBoardRightUI;
class UserPopupMenu;

// The server's rankings: the boards, ten places of one, and who stands there. Whether players of low level may see them
// is the server's to say, so for them the window stays out of sight until it sends some.
class SortBoardUI : public PanelScreen, public Single<SortBoardUI> {
private:
    friend class Single<SortBoardUI>;
    SortBoardUI();
    ~SortBoardUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onLineLost() override;

    void buildTable();
    void askFor(const std::string& board, int first, int count);
    void onBoards(const Value& answer);
    void onBoardChosen();
    void askPage();
    void onPage(const Value& answer);
    void showPages(int entries);
    void onRowChosen(bool covered);
    void onPlayer(const Value& player);
    void openMenu();

    // What is selected; nothing when there is none.
    Value board() const;
    Value row() const;
    int page() const;

    Value boards_, rows_;
    Ref<coe::ListView> boardList_;
    Ref<coe::GridView> table_;
    Ref<coe::TabController> pages_;
    Ref<SortBoardRightUI> pane_;
    Ref<UserPopupMenu> menu_;
};

}  // namespace ui
