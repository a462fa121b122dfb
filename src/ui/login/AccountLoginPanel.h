#pragma once
#include <string>

#include "partner/WebQuery.h"
#include "stage/display/Container.h"

namespace ui {

using namespace stage;

// The login with an account of the maker's own.
class AccountLoginPanel : public Object {
public:
    explicit AccountLoginPanel(Ref<Container> art) : iArt(std::move(art)) {}
    // Writes the account that AccountInfo remembers into the fields.
    void showAccount();

protected:
    void onMade() override;

private:
    void onLogin();
    void ask(const std::string& account);
    void onRegister();
    void onAnswer(const partner::WebAnswer& answer);

    const Ref<Container> iArt;
    const Ref<partner::WebQuery> iQuery = make<partner::WebQuery>();
    std::string iAsked;  // the account, as it was sent last
};

}  // namespace ui
