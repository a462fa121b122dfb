/*
 * Pays with the order's id and area number together with the name of the player's role. The amount
 * passed in is not used, as a fixed one is sent.
 */
#pragma once
#include "core/Texts.h"
#include "mv/Player.h"
#include "partner/StoreChannel.h"

namespace partner {

class PP : public MemberChannel {
public:
    PP() : MemberChannel("pp", {.uid = "", .token = "token", .cancelled = 100}) {}
    void payment(const Value& order, double) override {
        const Value& role = mv::Player::roleData;
        // The value under "na" is the fallback for a role without "name".
        call("payment", {order["oid"], core::Texts::text("money_name"), "10", role["name"].str(role["na"].str()),
                         order["area_num"]});
    }
    std::vector<std::string> orderFields() const override { return {"oid", "area_num"}; }

protected:
    void start() override { call("Init", {454, setting("appKey"), 10}); }
};

}  // namespace partner
