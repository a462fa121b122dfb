#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Another player's character.
class UserInfoUI : public Screen, public Single<UserInfoUI> {
public:
    void open(const std::string& userId);

private:
    friend class Single<UserInfoUI>;
    UserInfoUI() : Screen("myinfoui") {}
    void build() override;
};

}  // namespace ui
