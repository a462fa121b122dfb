/*
 * Adapts a channel whose payment needs two things from the order, its id and a notification
 * address. Partner refuses an answer that lacks either, so payment() can read both unchecked. The
 * amount the player entered goes along unscaled.
 */
#pragma once
#include "partner/StoreChannel.h"

namespace partner {

class JiYou : public StoreChannel {
public:
    JiYou() : StoreChannel("ggg", {.uid = "uid", .token = "sid", .cancelled = 1}) {}
    void login() override { loginAnew(); }
    void payment(const Value& order, double amount) override {
        call("payment", {order["oid"], order["notify_url"], 1, amount});
    }
    std::vector<std::string> orderFields() const override { return {"oid", "notify_url"}; }
    bool inputBeforePayment() const override { return true; }

protected:
    void start() override { call("init", {"217", setting("appKey")}); }
};

}  // namespace partner
