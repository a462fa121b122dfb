#pragma once
#include "partner/WebQuery.h"
#include "stage/display/Container.h"

namespace ui {

using namespace stage;

class AccountLoginPanel;

// Makes a new account, with which the player then logs in.
class AccountRegisterPanel : public Object {
public:
    AccountRegisterPanel(Ref<Container> art, Ref<AccountLoginPanel> login)
        : iArt(std::move(art)), iLogin(std::move(login)) {}

protected:
    void onMade() override;

private:
    void onCreate();
    void onBack();
    void onAnswer(const partner::WebAnswer& answer);

    const Ref<Container> iArt;
    const Ref<AccountLoginPanel> iLogin;
    const Ref<partner::WebQuery> iQuery = make<partner::WebQuery>();
};

}  // namespace ui
