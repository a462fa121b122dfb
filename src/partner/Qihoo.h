/*
 * Takes the login's code as the account token and pays with an access token that comes with the
 * order. The login answer names no uid, so payment relies on AccountInfo::uid having been filled
 * in since.
 */
#pragma once
#include "core/AccountInfo.h"
#include "mv/Player.h"
#include "partner/ChannelSettings.h"
#include "partner/Partner.h"
#include "partner/StoreChannel.h"

namespace partner {

class Qihoo : public StoreChannel {
public:
    Qihoo() : StoreChannel("360", {.uid = "", .token = "AuthorizationCode", .cancelled = 100}) {}
    void payment(const Value& order, double) override {
        const mv::Player& player = mv::Player::inst();
        call("payment",
             {order["access_token"], core::AccountInfo::uid, player.id(), player.name(), "", "", order["oid"], ""});
    }
    // These are the two fields that payment reads from the order.
    std::vector<std::string> orderFields() const override { return {"oid", "access_token"}; }

protected:
    void start() override { call("init", {partner::setting("hosts", "payNotify") + "/p360PayNotify.do", "412039579"}); }
    // Other parts of the extension end a login, too, but know nothing of the account.
    void onLoggedIn(const Record& answer, const std::string& level) override {
        // An answer of another level has no token, and the base method would take it for a
        // cancelled login.
        if (level == "com.oramo.velmor.ane.qihoo.func.Login") return StoreChannel::onLoggedIn(answer, level);
        Partner::notifyLoggedIn();
    }
};

}  // namespace partner
