/*
 * Drives a channel through its native extensions: init registers them and starts the channel, call
 * sends them requests, and their answers come back as status events. onEvent finds out which
 * extension spoke and passes the parsed answer to onStatus, where a channel can step in. A
 * successful login goes on through onLoggedIn, which stores the account, to finishLogin, which
 * tells Partner.
 */
#include "partner/StoreChannel.h"

#include <algorithm>

#include "core/AccountInfo.h"
#include "game/Logger.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "partner/ChannelSettings.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"

namespace partner {

using core::AccountInfo;

void StoreChannel::init(const Value& proxy) {
    // A single proxy is treated as a list of one. The order of the list gives the index that call
    // and onStatus use.
    const Ref<List> proxies = proxy.list() ? proxy.list() : new List{proxy};
    for (const Value& one : *proxies) {
        auto* extension = one.as<Extension>();
        if (!extension) throw Error("the channel " + id_ + " was given something else than extensions");
        // Listening starts before start() makes its calls, so that their answers are heard.
        extension->listen(StatusEvent::STATUS, {this, &StoreChannel::onEvent});
        extensions_.push_back(extension);
    }
    start();
}

Value StoreChannel::call(const std::string& function, const std::vector<Value>& arguments, size_t extension) {
    if (extension >= extensions_.size()) throw Error("the channel " + id_ + " lacks an extension");
    return extensions_[extension]->call(function, arguments);
}

std::string StoreChannel::setting(const std::string& key) const { return partner::setting(id_, key); }

void StoreChannel::loginAnew(const std::vector<Value>& logoutArguments) {
    if (!Partner::isLoggedIn()) return loginAfterLogout();
    constexpr int logoutTicks = 24;
    call("logout", logoutArguments);
    // The logout's answer is not awaited; the login simply follows 24 ticks later.
    game::Timers::inst().add(logoutTicks, 1, {this, &StoreChannel::loginAfterLogout});
}

Variables StoreChannel::getLoginVariables(const std::string& areaId) {
    const std::string &client = AccountInfo::clientID, &user = AccountInfo::uid, &token = AccountInfo::token;
    return {{"q", id_},    {"i", client}, {"u", user},
            {"a", areaId}, {"k", token},  {"ckey", ckey({client, user, areaId, token}, AccountInfo::ENTRY_KEY)}};
}

std::optional<Variables> StoreChannel::getPaymentVariables() {
    const std::string &client = AccountInfo::clientID, &area = AccountInfo::areaID, &user = AccountInfo::uid;
    return Variables{{"qd", id_},
                     {"cid", client},
                     {"sid", area},
                     {"uif", user},
                     {"ckey", ckey({client, area, user}, AccountInfo::ENTRY_KEY)}};
}

void StoreChannel::onEvent(StatusEvent& event) {
    const Ref<Record> answer = game::Utils::parseResultString(event.code);
    game::Logger::print(id_ + " " + loggable(answer) + " " + event.level);
    // The index is the distance from the front; a sender that is not in the list would give the
    // list's size.
    const auto from =
        std::find(extensions_.begin(), extensions_.end(), dynamic_cast<Extension*>(event.currentTarget()));
    onStatus(static_cast<size_t>(from - extensions_.begin()), *answer, event.level);
}

void StoreChannel::onStatus(size_t extension, const Record& answer, const std::string& level) {
    // Drops what comes from another extension, and late answers once no login is under way.
    if (extension != login_.extension || !Partner::isLoggingIn()) return;
    const int code = answer.integer("code");
    if (code == 0)
        onLoggedIn(answer, level);
    else if (code == login_.cancelled)
        Partner::notifyLoginCancel();
}

void StoreChannel::onLoggedIn(const Record& answer, const std::string&) {
    // A text that can't be read has the code of a success, but names nobody.
    const std::string uid = answer.str(login_.uid), token = answer.str(login_.token);
    // One of the two is enough, as some channels tell no uid.
    if (uid.empty() && token.empty()) return Partner::notifyLoginCancel();
    AccountInfo::uid = uid;
    AccountInfo::token = token;
    finishLogin();
}

void StoreChannel::finishLogin() { Partner::notifyLoggedIn(); }

}  // namespace partner
