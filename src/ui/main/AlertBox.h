#pragma once
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// Announcements that scroll across the screen, one after another.
class AlertBox : public Sprite, public Single<AlertBox> {
public:
    void show(const std::string& ubb);

private:
    friend class Single<AlertBox>;
    AlertBox() = default;
};

}  // namespace ui
