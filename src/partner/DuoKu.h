/*
 * Pays against the order's id with fixed text for the rest, so the amount passed in is not used.
 * start() sets the orientation only after "Init".
 */
#pragma once
#include "core/Texts.h"
#include "partner/StoreChannel.h"

namespace partner {

class DuoKu : public MemberChannel {
public:
    DuoKu() : MemberChannel("duoku", {.uid = "uid", .token = "sessionId", .cancelled = 100}) {}
    void payment(const Value& order, double) override {
        call("payment", {"10", core::Texts::text("money_name"), order["oid"], ""});
    }

protected:
    void start() override {
        call("Init", {"154", setting("appKey"), setting("appSecret")});
        call("setOrientation", {1});
    }
};

}  // namespace partner
