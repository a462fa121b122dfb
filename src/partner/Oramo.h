#pragma once
#include "partner/IPartnerImpl.h"

namespace partner {

// The maker's own accounts, and a web page to pay on.
class Oramo : public IPartnerImpl {
public:
    void init(const Value&) override {}
    void login() override { openAccountLogin(); }
    Variables getLoginVariables(const std::string& areaId) override;
    void payment(const Value& order, double amount) override;
    std::optional<Variables> getPaymentVariables() override { return {}; }

    // The login on the entry screen, in place of the box that says that one is coming.
    static void openAccountLogin();
};

}  // namespace partner
