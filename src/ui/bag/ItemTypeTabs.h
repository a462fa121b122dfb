#pragma once
#include "coe/TabController.h"
#include "stage/display/Container.h"

namespace ui {

using namespace stage;

// The seven kinds of items by which bags and stalls are sorted.
class ItemTypeTabs : public Object {
public:
    const Ref<Container>& view() const { return view_; }
    // As the server names the chosen kind; both empty for all.
    std::string type() const { return selected().type; }
    std::string subType() const { return selected().subType; }
    void select(int index) { tabs_->setSelectedIndex(index); }
    // After a tap.
    void onChange(const Delegate<void(Event&)>& callback) { tabs_->listen(coe::ItemEvent::CLICK, callback); }

protected:
    void onMade() override;

private:
    struct Kind {
        const char *tab, *type, *subType;
    };
    static const Kind kinds_[];
    const Kind& selected() const;

    Ref<Container> view_;
    Ref<coe::TabController> tabs_;
};

}  // namespace ui
