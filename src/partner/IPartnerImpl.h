#pragma once
#include <optional>
#include <string>
#include <vector>

#include "partner/WebQuery.h"

namespace partner {

// One store channel: its accounts, its payment, its pages.
//
// A successful login puts the channel's user id and token into AccountInfo and calls Partner::notifyLoggedIn(), a
// cancelled one Partner::notifyLoginCancel(); both only while Partner::isLoggingIn().
class IPartnerImpl : public Object {
public:
    // The native extension that the installed app gives: one, a list of two, or nothing.
    virtual void init(const Value& proxy) = 0;
    virtual void login() = 0;
    // Signed, for entering an area.
    virtual Variables getLoginVariables(const std::string& areaId) = 0;
    virtual void payment(const Value& order, double amount) = 0;
    // Signed, for ordering; none when the channel needs no order.
    virtual std::optional<Variables> getPaymentVariables() = 0;
    // What an order must have so that the channel can be paid with it.
    virtual std::vector<std::string> orderFields() const { return {"oid"}; }
    // The player chooses an amount before the order.
    virtual bool inputBeforePayment() const { return false; }
    // "memberCenter", "incentiveWall", "bbs", or "addScore" with a rule and an operation; a channel ignores what it
    // does not have.
    virtual void callFunc(const std::string& /*name*/, const std::vector<Value>& /*arguments*/ = {}) {}
};

}  // namespace partner
