/*
 * Puts the device back to landscape on each status and reports a login a little late. By then uid
 * and session are already stored in AccountInfo; only the news to Partner waits.
 */
#pragma once
#include "game/Timers.h"
#include "mv/Player.h"
#include "partner/Partner.h"
#include "partner/StoreChannel.h"
#include "stage/device/Device.h"

namespace partner {

class XiaoMi : public StoreChannel {
public:
    XiaoMi() : StoreChannel("mi", {.uid = "uid", .token = "session", .cancelled = -102}) {}
    void payment(const Value& order, double amount) override {
        // The amount is passed on unscaled.
        call("payment", {order["oid"], mv::Player::inst().name(), amount});
    }
    bool inputBeforePayment() const override { return true; }

protected:
    void start() override { call("Init", {6898, setting("appKey"), 1, 0, 0}); }
    void onStatus(size_t extension, const Record& answer, const std::string& level) override {
        // Done before the base method filters, so it also happens for answers that have nothing to
        // do with a login.
        Device::inst().turnToLandscape();
        StoreChannel::onStatus(extension, answer, level);
    }
    // The channel's page needs a moment to leave.
    void finishLogin() override {
        constexpr int ticks = 18;
        // Runs once, 18 ticks after the answer.
        game::Timers::inst().add(ticks, 1, &Partner::notifyLoggedIn);
    }
};

}  // namespace partner
