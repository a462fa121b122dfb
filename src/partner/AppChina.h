/*
 * Adapts a channel with two native extensions: the first pays, and the second logs in with
 * arguments that Vovodez supplies. The final 1 in a call chooses the second, so start() prepares
 * each with its own command.
 */
#pragma once
#include "partner/StoreChannel.h"
#include "partner/Vovodez.h"
#include "stage/device/Device.h"

namespace partner {

// Pays through its own extension and logs in through that of Vovodez.
class AppChina : public StoreChannel {
public:
    AppChina() : StoreChannel("yyh", {.uid = "mid", .token = "token", .cancelled = 100, .extension = 1}) {}
    void login() override { call("login", Vovodez::loginArguments(), 1); }
    void payment(const Value& order, double amount) override {
        // The amount is sent a hundredfold: 5 becomes 500.
        call("payment", {setting("appId"), 1002731, amount * 100, order["oid"], 1, 1});
    }
    bool inputBeforePayment() const override { return true; }

protected:
    void start() override {
        call("Init", {setting("appId"), setting("appKey"), setting("thirdKey"), setting("fourthKey"), ""});
        call("vzInit", Vovodez::initArguments(), 1);
    }
    void onStatus(size_t extension, const Record& answer, const std::string& level) override {
        // Only the paying extension turns the screen back, and it does so before the common
        // handling. Answers to the login go straight on.
        if (extension == 0) Device::inst().turnToLandscape();
        StoreChannel::onStatus(extension, answer, level);
    }
};

}  // namespace partner
