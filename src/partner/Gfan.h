/*
 * Adapts a channel with a single extension for both login and payment. The player enters the
 * amount first, and the order's id goes along with the payment.
 */
#pragma once
#include "core/Texts.h"
#include "partner/StoreChannel.h"

namespace partner {

class Gfan : public StoreChannel {
public:
    Gfan() : StoreChannel("gfan", {.uid = "uid", .token = "token", .cancelled = 1}) {}
    void login() override { loginAnew(); }
    void payment(const Value& order, double amount) override {
        using core::Texts;
        // The amount is sent tenfold: 5 becomes 50.
        call("payment", {Texts::text("money_name"), Texts::text("please_recharge"), amount * 10, order["oid"]});
    }
    bool inputBeforePayment() const override { return true; }

protected:
    void start() override { call("init"); }
};

}  // namespace partner
