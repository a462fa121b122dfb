/*
 * Adapts a channel that offers pages and scores besides login and payment. callFunc() turns the
 * game's general names into the extension's own commands and ignores those it does not know.
 */
#pragma once
#include "core/AccountInfo.h"
#include "partner/StoreChannel.h"

namespace partner {

class Nd : public StoreChannel {
public:
    Nd() : StoreChannel("91", {.uid = "uin", .token = "sessionId", .cancelled = -12}) {}
    void login() override { loginAnew({1}); }
    void payment(const Value& order, double) override { call("payment", {order["oid"], 0, "velmor"}); }
    void callFunc(const std::string& name, const std::vector<Value>& arguments) override {
        if (name == "memberCenter") call("enterPlatform");
        if (name == "bbs") call("enterAppBBS");
        if (name == "incentiveWall") call("enterIncentiveWall");
        // Needs two arguments, the rule and the operation, with the player's id put between them.
        // With fewer, at() throws.
        if (name == "addScore") call("add91Score", {arguments.at(0), core::AccountInfo::uid, arguments.at(1)});
    }

protected:
    // The loader has prepared the extension already.
    void start() override {}
};

}  // namespace partner
