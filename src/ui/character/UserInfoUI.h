/*
 * Declares the window for viewing another player, one shared instance that open points at a
 * player.
 */
#pragma once
#include <string>

#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

class CharacterPages;

// Another player's character, to look at.
class UserInfoUI : public Screen, public Single<UserInfoUI> {
public:
    void open(const std::string& userId);

private:
    friend class Single<UserInfoUI>;
    UserInfoUI();
    ~UserInfoUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    bool isMyAnswer(int message, const Value& data) override;
    void onCharacter(const Value& character);

    // Sent with each request and compared with the id in the answer.
    std::string userId_;
    Ref<CharacterPages> pages_;
};

}  // namespace ui
