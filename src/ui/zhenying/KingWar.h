#pragma once
#include <array>
#include <string>

#include "coe/ScrollPane.h"
#include "coe/TabController.h"
#include "stage/base/Delegate.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace ui {

using namespace stage;

// The war for a camp's crown: sixteen entrants, who become eight, four, two and the king, on two sheets that share the
// last four.
class KingWar : public Object {
public:
    // Whose match the player wants to enter, and his opponent; one of them may not be known yet.
    using Enter = Delegate<void(const std::string& entrant, const std::string& opponent)>;

    KingWar(Container& page, Enter enter) : page_(page), enter_(std::move(enter)) {}

    void show(const Value& record);

protected:
    void onMade() override;

private:
    static constexpr int stages = 5;
    static constexpr int placesOf(int stage) { return 16 >> stage; }

    void addSheet(const char* symbol, int firstStage, int lastStage);
    void write(int stage, int place, const std::string& id, const Value& name);
    void writeAll(const Value& nodes, int stage, int first);
    void onPlace(Event& event);

    struct Sheet {
        Ref<Container> art;
        Ref<coe::ScrollPane> pane;
        int firstStage, lastStage;
    };
    Container& page_;
    const Enter enter_;
    std::vector<Sheet> sheets_;
    Ref<coe::TabController> tabs_;
    std::array<std::array<std::string, 16>, stages> entrants_;  // their ids, by stage and place
};

}  // namespace ui
