/*
 * Offers two forms of payment, chosen by the version of the installed app, and marks the requests
 * to the servers to match. The static argument lists also serve a channel that logs in through
 * this one's extension.
 */
#pragma once
#include "core/GameConfig.h"
#include "core/Texts.h"
#include "partner/ChannelSettings.h"
#include "partner/StoreChannel.h"

namespace partner {

class Vovodez : public MemberChannel {
public:
    Vovodez() : MemberChannel("vovodez", {.uid = "mid", .token = "token", .cancelled = 100}) {}
    static std::vector<Value> initArguments() { return {"361", partner::setting("vovodez", "appKey")}; }
    static std::vector<Value> loginArguments() { return {1, "a state"}; }

    void login() override { call("login", loginArguments()); }
    Variables getLoginVariables(const std::string& areaId) override {
        return marked(StoreChannel::getLoginVariables(areaId));
    }
    // The base method fills the optional in every case, so it can be dereferenced.
    std::optional<Variables> getPaymentVariables() override { return marked(*StoreChannel::getPaymentVariables()); }
    void payment(const Value& order, double amount) override {
        // A new app gets the parts of the order, an older one the ready-made params. orderFields
        // makes the same choice and must change together with this.
        if (isNewApp())
            call("payment", {amount, core::Texts::text("money_name"), order["oid"]});
        else
            call("payment", {order["params"]});
    }
    std::vector<std::string> orderFields() const override { return {isNewApp() ? "oid" : "params"}; }

protected:
    void start() override { call("vzInit", initArguments()); }

private:
    // Newer installed apps have another payment, which the servers must know.
    static bool isNewApp() { return core::GameConfig::SHELL_VERSION >= 172; }
    static Variables marked(Variables variables) {
        // Added after the base class has computed ckey, which therefore does not include v.
        if (isNewApp()) variables.emplace_back("v", "2");
        return variables;
    }
};

}  // namespace partner
