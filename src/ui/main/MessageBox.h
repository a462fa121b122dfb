#pragma once
#include <functional>
#include "stage/base/Single.h"
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// Notices that wait for the player. A new one of a kind takes the place of the older one.
class MessageBox : public Sprite, public Single<MessageBox> {
public:
    void add(const std::string& ubb, const std::string& button = {}, std::function<void(const Value&)> callback = {},
             const Value& parameter = {}, const std::string& kind = {}, bool runReplaced = false);

private:
    friend class Single<MessageBox>;
    MessageBox() = default;
};

}  // namespace ui
