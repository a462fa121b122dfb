/*
 * Adapts a channel that works with two native extensions. Calls with a final 1 go to the second
 * one, which handles the login, and the others go to the first, which takes the payment. start()
 * prepares both, and the player enters the amount before the order is made.
 */
#pragma once
#include "core/GameConfig.h"
#include "core/Texts.h"
#include "partner/BrowserUI.h"
#include "partner/ChannelSettings.h"
#include "partner/Partner.h"
#include "partner/StoreChannel.h"
#include "stage/device/Device.h"

namespace partner {

// Pays through its own extension and logs in through that of MiLe.
class AnZhi : public StoreChannel {
public:
    AnZhi() : StoreChannel("anzhi", {.uid = "user", .token = "session_id", .extension = 1}) {}
    // A player who is already logged in needs the other command to log in again.
    void login() override { call(Partner::isLoggedIn() ? "reLogin" : "login", {}, 1); }
    void payment(const Value& order, double amount) override {
        call("payment", {1, amount, core::Texts::text("money_name"), order["oid"]});
    }
    bool inputBeforePayment() const override { return true; }
    void callFunc(const std::string& name, const std::vector<Value>&) override {
        // Any other name is ignored.
        if (name == "memberCenter")
            BrowserUI::inst().open(partner::setting("hosts", "anzhiForum") + "/forum-1062-1.html");
    }

protected:
    void start() override {
        constexpr int firstWithOwnExtension = 172;
        // Shells below 172 skip this call, while the login extension below is prepared for every
        // shell.
        if (core::GameConfig::SHELL_VERSION >= firstWithOwnExtension)
            call("Init", {setting("appKey"), setting("appSecret"),
                          partner::setting("hosts", "anzhiPay") + "/pay/ws/payservice?wsdl"});
        call("init", {"1004", Device::inst().appId(), "dev"}, 1);
    }
};

}  // namespace partner
