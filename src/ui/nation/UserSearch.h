#pragma once
#include <string>

#include "coe/Window.h"

namespace ui::nation {

using namespace stage;

// Looks for the player of exactly this name and gives his id; where there is none the player is told so. It lives for
// one search, on its own:
//     make<UserSearch>(name, {this, &Dialog::onFound});
class UserSearch : public Object, public core::Asking {
public:
    using Found = Delegate<void(const std::string& userId)>;
    // The window is covered meanwhile.
    UserSearch(std::string name, Found found, coe::Window* covers = nullptr)
        : name_(std::move(name)), found_(std::move(found)), covers_(covers) {}

    // Nobody is found any more.
    using Asking::endWaits;

protected:
    void onMade() override;

private:
    void onAnswer(const Value& answer);
    bool isMyAnswer(int message, const Value& data) override;
    void onCovered(bool covered) override;

    const std::string name_;
    const Found found_;
    const Weak<coe::Window> covers_;
};

}  // namespace ui::nation
