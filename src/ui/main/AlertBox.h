#pragma once
#include <deque>

#include "stage/base/Single.h"
#include "stage/display/Sprite.h"
#include "stage/text/TextField.h"

namespace ui {

using namespace stage;

// Announcements that scroll into a band at the top of the main screen, one after another. The more of them wait, the
// shorter each is seen.
class AlertBox : public Sprite, public Single<AlertBox> {
public:
    void show(const std::string& ubb);
    // Takes away the one that is seen, and all that wait.
    void forget();

private:
    friend class Single<AlertBox>;
    AlertBox() = default;
    void onMade() override;
    void showNow(const std::string& ubb);
    void onSeen();

    double width_ = 0;
    Ref<TextField> text_;
    std::deque<std::string> waiting_;
};

}  // namespace ui
