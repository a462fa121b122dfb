/*
 * Holds logins back until the extension has answered Init with code 0. Partner remembers a login
 * asked for before that, and onStatus then makes up for it.
 */
#pragma once
#include "game/Timers.h"
#include "mv/Player.h"
#include "partner/Partner.h"
#include "partner/StoreChannel.h"
#include "stage/device/Device.h"

namespace partner {

class UC : public MemberChannel {
public:
    UC() : MemberChannel("uc", {.uid = "", .token = "sid", .cancelled = -600}) {}
    void login() override {
        if (!initializing_) call("login");
    }
    void payment(const Value& order, double) override {
        const mv::Player& player = mv::Player::inst();
        call("payment", {player.id(), player.name(), order["oid"], 1689, 0});
    }

protected:
    void start() override {
        // Set before the call, so that even an answer given during it counts as that of Init.
        initializing_ = true;
        call("Init", {24065, 503483, 1689, 0});
    }
    void onStatus(size_t extension, const Record& answer, const std::string& level) override {
        Device::inst().turnToLandscape();
        if (!initializing_) return StoreChannel::onStatus(extension, answer, level);
        // Other codes leave initializing_ set, so login goes on waiting.
        if (answer.integer("code") != 0) return;
        // Must be cleared before the timer runs login, which would otherwise do nothing.
        initializing_ = false;
        // The login that was asked for meanwhile.
        if (Partner::isLoggingIn()) game::Timers::inst().add(1, 1, {this, &UC::login});
    }

private:
    bool initializing_ = false;
};

}  // namespace partner
