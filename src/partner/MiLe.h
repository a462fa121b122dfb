/*
 * Uses one extension for both login and payment. It pays by the area number of the order instead
 * of an order id, so orderFields() asks for that, and the amount passed in is not used.
 */
#pragma once
#include "partner/Partner.h"
#include "partner/StoreChannel.h"
#include "stage/device/Device.h"

namespace partner {

class MiLe : public StoreChannel {
public:
    MiLe() : StoreChannel("mile", {.uid = "user", .token = "session_id"}) {}
    void login() override { call(Partner::isLoggedIn() ? "reLogin" : "login"); }
    void payment(const Value& order, double) override { call("payment", {order["area_num"]}); }
    std::vector<std::string> orderFields() const override { return {"area_num"}; }

protected:
    void start() override { call("init", {"1004", Device::inst().appId(), "dev"}); }
};

}  // namespace partner
