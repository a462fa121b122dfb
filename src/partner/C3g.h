/*
 * Pays with fixed values, whatever the order and the amount say. As orderFields() is empty,
 * Partner accepts any answer that is a record and has no error.
 */
#pragma once
#include "partner/StoreChannel.h"

namespace partner {

class C3g : public MemberChannel {
public:
    C3g() : MemberChannel("3g", {.uid = "uid", .token = "sid", .cancelled = -1}) {}
    void payment(const Value&, double) override { call("payment", {10, "this is a desc"}); }
    std::vector<std::string> orderFields() const override { return {}; }

protected:
    void start() override { call("Init", {2326, 2325}); }
};

}  // namespace partner
