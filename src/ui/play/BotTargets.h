#pragma once
#include <string>
#include <vector>

#include "coe/ListView.h"
#include "coe/RichTextField.h"
#include "coe/TabController.h"

namespace ui {

using namespace stage;

// The page of the auto-play setup that says what to do, and whom to fight.
class BotTargets : public Object {
public:
    explicit BotTargets(Ref<Container> panel) : panel_(std::move(panel)) {}

    // Lists who lives in this scene. While auto-play runs those whom it fights are ticked.
    void refresh(const Value& fought);
    int mode() const { return modes_->selectedIndex(); }  // mv::Bot::Type
    std::vector<std::string> chosen() const;

protected:
    void onMade() override;

private:
    struct Target {
        std::string name, id;
        int distance;  // in cells
        bool selected;
    };
    static std::vector<Target> findTargets(const Value& fought);
    void tick(bool (*changed)(bool ticked));
    void tellWhereToFish();

    const Ref<Container> panel_;
    Ref<coe::TabController> modes_;
    Ref<coe::ListView> list_;
    Ref<coe::RichTextField> fishing_;
};

}  // namespace ui
