#pragma once
#include <string>

#include "stage/display/Container.h"

namespace ui {

using namespace stage;

// An empty name is a control that the art doesn't have.
struct PagerControls {
    std::string back = "left_btn", on = "right_btn", page = "txtNum", pages = {};
    std::string jump = {};  // to the page that was typed into `page`
};

// Leafs through a list that the server sends in pages. Its controls are those of the art, by their names there:
//
//     pager_ = make<Pager>(*panel_, 10, Delegate<void()>{this, &ClansUI::refresh});
//     ask(CsKeys::QCMD_LIST_CLAN, {}, pager_->first(), pager_->pageSize);
//     pager_->setCount(answer["t"].integer());
class Pager : public Object {
public:
    // `ask` is called at every tap, also at an end: what is there may have changed.
    Pager(Container& panel, int pageSize, Delegate<void()> ask, PagerControls controls = {});

    int page() const { return page_; }  // from 1
    int pages() const { return pages_; }
    int first() const { return (page_ - 1) * pageSize; }  // the first entry on the page, from 0

    // How many entries there are. Until it is known there is one page. An empty list has one, too.
    void setCount(int entries, int mostPages = 1 << 20);
    // Asks for nothing.
    void setPage(int page);

    const int pageSize;

protected:
    void onMade() override;

private:
    void turnTo(int page);

    Container& panel_;
    const Delegate<void()> ask_;
    const PagerControls controls_;
    int page_ = 1, pages_ = 1;
};

}  // namespace ui
