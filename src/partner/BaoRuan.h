/*
 * Joins two systems: the player logs in on the game's own entry screen, as with Oramo, while the
 * payment goes through the channel's extension. The login variables are therefore signed here from
 * AccountInfo, and the payment needs nothing but the address that the order brings.
 */
#pragma once
#include "core/AccountInfo.h"
#include "partner/Oramo.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"
#include "partner/StoreChannel.h"
#include "stage/device/Device.h"

namespace partner {

// Pays through the channel, but logs in with the maker's own accounts.
class BaoRuan : public StoreChannel {
public:
    BaoRuan() : StoreChannel("baoruan", {.uid = "", .token = ""}) {}
    void login() override { Oramo::openAccountLogin(); }
    Variables getLoginVariables(const std::string& areaId) override {
        using core::AccountInfo;
        // Turned into text once, so that the time sent and the time signed are the same. The
        // values in `ckey` stand in the order client, user, area, time.
        const std::string time = std::to_string(AccountInfo::time);
        return {{"q", Partner::$BAORUAN},
                {"i", AccountInfo::clientID},
                {"u", AccountInfo::uid},
                {"a", areaId},
                {"t", time},
                {"ckey", ckey({AccountInfo::clientID, AccountInfo::uid, areaId, time}, AccountInfo::dkey)}};
    }
    void payment(const Value& order, double) override { call("payment", {order["charge_url"]}); }
    std::vector<std::string> orderFields() const override { return {"charge_url"}; }

protected:
    void start() override { call("Init", {setting("appId"), setting("appKey")}); }
    // Does not pass the answer on to StoreChannel, so a status of the extension only turns the
    // screen and never counts as a login.
    void onStatus(size_t, const Record&, const std::string&) override { Device::inst().turnToLandscape(); }
};

}  // namespace partner
