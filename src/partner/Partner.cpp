/*
 * Chooses the adapter for the store channel and leads login and payment through it. A login shows
 * a box, waits for the adapter to report success or cancellation, and goes on to the choice of an
 * area. A payment may first ask for an amount, then fetches an order from the server, checks it
 * and hands it to the adapter. init() must come first, since everything else uses the adapter it
 * stores, and `requesting_` lets only one order run at a time.
 */
#include "partner/Partner.h"

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "game/Logger.h"
#include "game/Timers.h"
#include "partner/AnZhi.h"
#include "partner/AppChina.h"
#include "partner/BaoRuan.h"
#include "partner/C3g.h"
#include "partner/DuoKu.h"
#include "partner/EnterMoneyUI.h"
#include "partner/Gfan.h"
#include "partner/JiYou.h"
#include "partner/MiLe.h"
#include "partner/Nd.h"
#include "partner/Oramo.h"
#include "partner/PP.h"
#include "partner/PiPa.h"
#include "partner/Qihoo.h"
#include "partner/Secrets.h"
#include "partner/UC.h"
#include "partner/Vovodez.h"
#include "partner/XiaoMi.h"
#include "stage/base/Numbers.h"

namespace partner {

using core::CsKeys;
using core::EntryPort;
using core::GamePort;
using core::Texts;
using game::Logger;
using game::Timers;

namespace {
constexpr int loginBoxTicks = 48;

// Gives all adapters the same function type, so that the table below can hold them as plain
// pointers.
template <class T>
Ref<IPartnerImpl> makeAdapter() {
    return make<T>();
}

constexpr struct {
    const char* id;
    Ref<IPartnerImpl> (*make)();
} channels[] = {{Partner::$VOVODEZ, makeAdapter<Vovodez>},
                {Partner::$91, makeAdapter<Nd>},
                {Partner::$UC, makeAdapter<UC>},
                {Partner::$XIAOMI, makeAdapter<XiaoMi>},
                {Partner::$APPCHINA, makeAdapter<AppChina>},
                {Partner::$GFAN, makeAdapter<Gfan>},
                {Partner::$ANZHI, makeAdapter<AnZhi>},
                {Partner::$PIPA, makeAdapter<PiPa>},
                {Partner::$360, makeAdapter<Qihoo>},
                {Partner::$JIYOU, makeAdapter<JiYou>},
                {Partner::$BAORUAN, makeAdapter<BaoRuan>},
                {Partner::$MILE, makeAdapter<MiLe>},
                {Partner::$DUOKU, makeAdapter<DuoKu>},
                {Partner::$PP, makeAdapter<PP>},
                {Partner::$3G, makeAdapter<C3g>}};

// Objects that only live once the program runs.
struct Parts {
    Ref<IPartnerImpl> adapter;
    Ref<WebQuery> orders = make<WebQuery>();
    // Weak, because the window may be gone before the server answers.
    Weak<coe::Window> caller;
};
Parts& parts() {
    // Made at the first use and never deleted, so nothing in it is destroyed while the program
    // shuts down.
    static auto* parts = new Parts;
    return *parts;
}
}  // namespace

IPartnerImpl& Partner::adapter() { return *parts().adapter; }

void Partner::init(const std::string& id, const Value& proxy) {
    const bool given = !proxy.isNothing();
    Logger::print("partnerId=" + id + ", proxy=" + (given ? "yes" : "none"));
    ID = id.empty() ? $VOVODEZ : id;
    Ref<IPartnerImpl> adapter;
    // Without an extension no channel matches, whatever the ID, and Oramo takes over. An unknown
    // ID ends there too, but ID itself keeps the given value.
    for (const auto& channel : channels)
        if (given && ID == channel.id) adapter = channel.make();
    if (!adapter) adapter = make<Oramo>();
    // Stored before init(), so that adapter() already works if the extension answers during it.
    parts().adapter = adapter;
    adapter->init(proxy);
}

// ---- the login

void Partner::login() {
    // Set before the adapter is called, as a channel's answer counts only while a login is
    // running.
    loggingIn_ = true;
    EntryPort::inst().messageBox(Texts::text("opening_login"));
    // Closes the box after 48 ticks at the latest, even if the channel has not answered. The login
    // itself goes on.
    Timers::inst().add(loginBoxTicks, 1, &Partner::closeLoginBox);
    adapter().login();
}

void Partner::closeLoginBox() {
    // An earlier end of the login also comes through here, so the timer must not fire later and
    // close some other box.
    Timers::inst().remove(&Partner::closeLoginBox);
    EntryPort::inst().closeMessageBox();
}

void Partner::notifyLoggedIn() {
    loggedIn_ = true;
    // Success and cancellation end alike, with the box closed and the areas shown. Only
    // `loggedIn_` tells them apart.
    notifyLoginCancel();
}

void Partner::notifyLoginCancel() {
    loggingIn_ = false;
    closeLoginBox();
    EntryPort::inst().doChooseArea();
}

// ---- the payment

void Partner::payment(coe::Window* caller) {
    // The window travels through the amount dialogue as its parameter and comes back in
    // onAmount().
    if (adapter().inputBeforePayment()) return EnterMoneyUI::inst().open(&Partner::onAmount, caller);
    order(0, caller);
}

void Partner::onAmount(double amount, const Value& caller) { order(amount, caller.as<coe::Window>()); }

void Partner::order(double amount, coe::Window* caller) {
    if (requesting_) return;  // its answer is paid with its own amount
    amount_ = amount;
    std::optional<Variables> variables = adapter().getPaymentVariables();
    // A channel that needs no order is paid at once with an empty one, and `requesting_` stays
    // unset.
    if (!variables) return adapter().payment({}, amount_);
    variables->emplace_back("amount", numberText(amount_));
    parts().caller = caller;
    if (caller) caller->showModalWait();
    // Set before the request goes out, so that even an immediate answer finds the state complete
    // and can clear it.
    requesting_ = true;
    parts().orders->ask(core::AccountInfo::chargeURL, *variables, &Partner::onOrder);
}

std::string Partner::faultOf(const WebAnswer& answer) {
    // The server's own error goes before the check of the fields.
    if (!answer.error.empty()) return answer.error;
    for (const std::string& field : adapter().orderFields())
        if (!answer.data[field].truthy()) return Texts::text("server_error");
    // With an empty list of fields the loop checks nothing, so an answer that is no record must be
    // caught here.
    return answer.data.record() ? "" : Texts::text("server_error");
}

void Partner::endOrder() {
    requesting_ = false;
    // Gives null if the window has been destroyed meanwhile, and then there is no wait to end.
    if (coe::Window* caller = parts().caller.get()) caller->closeModalWait();
    parts().caller = nullptr;
}

void Partner::forgetOrder() {
    // The request is dropped first, then the same clean-up runs as after an answer, so a new order
    // can start.
    parts().orders->drop();
    endOrder();
}

void Partner::onOrder(const WebAnswer& answer) {
    // Comes before the checks, so that a failed order also ends the wait and frees the way for the
    // next one.
    endOrder();
    if (answer.arrived) Logger::print("pay data=" + loggable(answer.data));
    const std::string fault = faultOf(answer);
    if (!fault.empty()) return GamePort::inst().alert(Texts::text("no_recharge_page") + "\n" + fault);
    // `amount_` still belongs to this order, because order() turned away all others while it was
    // running.
    adapter().payment(answer.data, amount_);
}

// Takes no amount from the channel but asks the server for the player's money anew.
void Partner::notifyPaymentComplete() {
    constexpr int money = 1;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_QUERY_ATTR, money);
}

}  // namespace partner
