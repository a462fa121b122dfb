#pragma once
#include "core/XDataEvent.h"
#include "stage/base/Single.h"
#include "ui/PromptWindow.h"

namespace ui {

// Offers revival to the dead, on the spot or in town, and chooses the town after a minute.
class ReliveDialog : public PromptWindow, public Single<ReliveDialog> {
public:
    // The killer's name may be empty.
    void open(const std::string& killer);

protected:
    void onMade() override;
    void onHide() override;

private:
    friend class Single<ReliveDialog>;
    ReliveDialog() = default;

    void onSecond(int left);
    void revive(bool onTheSpot);
    void onResult(core::XDataEvent& event);

    int left_ = 0;  // seconds
};

}  // namespace ui
