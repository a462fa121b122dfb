/*
 * Spreads one channel over two extensions: the proxy list must hold its own at index 0 and the
 * login one at index 1, since call throws an Error for an index that is not there.
 */
#pragma once
#include "partner/ChannelSettings.h"
#include "partner/StoreChannel.h"
#include "partner/Vovodez.h"

namespace partner {

// Pays through its own extension and logs in through that of Vovodez.
class PiPa : public StoreChannel {
public:
    PiPa() : StoreChannel("pipa", {.uid = "mid", .token = "token", .cancelled = 100, .extension = 1}) {}
    void login() override { call("login", Vovodez::loginArguments(), 1); }
    void payment(const Value& order, double amount) override {
        // The amount goes out a hundredfold: 6 is sent as 600.
        call("payment", {1, 1, amount * 100, order["oid"], "", ""});
    }
    bool inputBeforePayment() const override { return true; }

protected:
    void start() override {
        call("Init",
             {setting("appId"), setting("channelKey"), partner::setting("hosts", "payNotify") + "/pipaPayNotify.do"});
        call("vzInit", Vovodez::initArguments(), 1);
    }
};

}  // namespace partner
