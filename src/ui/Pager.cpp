/*
 * Turns taps on the art's controls into a page number, writes it into the panel and then calls the
 * owner to fetch that page. The owner reports the number of entries back through setCount(), which
 * limits later taps.
 */
#include "ui/Pager.h"

#include <algorithm>

#include "ui/panels.h"

namespace ui {

Pager::Pager(Container& panel, int pageSize, Delegate<void()> ask, PagerControls controls)
    : pageSize(pageSize), panel_(panel), ask_(std::move(ask)), controls_(std::move(controls)) {}

void Pager::onMade() {
    onTap(panel_, controls_.back, {this, "back", [this](Event&) { turnTo(page_ - 1); }});
    onTap(panel_, controls_.on, {this, "on", [this](Event&) { turnTo(page_ + 1); }});
    if (!controls_.jump.empty())
        onTap(panel_, controls_.jump,
              {this, "jump", [this](Event&) { turnTo(Value(textIn(panel_, controls_.page)).integer()); }});
    setPage(page_);
    setCount(0);
}

void Pager::setPage(int page) {
    // Only the lower end is checked, as the number of pages may not be known yet.
    page_ = std::max(1, page);
    if (!controls_.page.empty()) fill(panel_, {{controls_.page, page_}});
}

void Pager::turnTo(int page) {
    setPage(std::clamp(page, 1, pages_));
    ask_();
}

void Pager::setCount(int entries, int mostPages) {
    // With 10 to a page, 21 entries give 2 full pages and 1 more, so 3; 0 entries are raised to 1
    // page.
    const int full = entries / pageSize, more = entries % pageSize > 0;
    pages_ = std::clamp(full + more, 1, mostPages);
    if (!controls_.pages.empty()) fill(panel_, {{controls_.pages, pages_}});
}

}  // namespace ui
