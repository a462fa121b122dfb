#pragma once
#include "coe/Window.h"
#include "partner/IPartnerImpl.h"

namespace partner {

// The store channel through which the player has the game. Each app store has accounts and a payment of its own;
// the game calls this class only, which hands on to the adapter of the channel.
class Partner {
public:
    static constexpr const char *$VOVODEZ = "vovodez", *$91 = "91", *$UC = "uc", *$XIAOMI = "mi", *$APPCHINA = "yyh",
                                *$GFAN = "gfan", *$ANZHI = "anzhi", *$PIPA = "pipa", *$360 = "360", *$JIYOU = "ggg",
                                *$BAORUAN = "baoruan", *$MILE = "mile", *$DUOKU = "duoku", *$PP = "pp", *$3G = "3g",
                                *$ORAMO = "oramo";
    static inline std::string ID;

    // Once at start, with what the installed app says. Without a proxy, and for a channel that nobody knows, the
    // maker's own accounts serve. A proxy that the channel can't work with is an Error.
    static void init(const std::string& id, const Value& proxy);

    static void login();
    static void notifyLoggedIn();
    static void notifyLoginCancel();
    // The player went on with the login there was. A newer one that the channel never ended is over then: what the
    // channel says next, of a payment for instance, is no answer to it.
    static void forgetLogin() { loggingIn_ = false; }
    static bool isLoggingIn() { return loggingIn_; }
    // Once there was a login; also after leaving the game.
    static bool isLoggedIn() { return loggedIn_; }
    static Variables getLoginVariables(const std::string& areaId) { return adapter().getLoginVariables(areaId); }

    // Pays into the player's purse. The window that asks is covered while the order is made.
    static void payment(coe::Window* caller = nullptr);
    // Who left the game pays no more for what was being ordered.
    static void forgetOrder();
    // Has the server tell the player's money.
    static void notifyPaymentComplete();

    static void memberCenter() { adapter().callFunc("memberCenter"); }
    static void enterIncentiveWall() { adapter().callFunc("incentiveWall"); }
    static void enterBBS() { adapter().callFunc("bbs"); }
    static void add91Score(int ruleId, const std::string& operation) {
        adapter().callFunc("addScore", {ruleId, operation});
    }

private:
    static IPartnerImpl& adapter();
    static void closeLoginBox();
    static void onAmount(double amount, const Value& caller);
    static void order(double amount, coe::Window* caller);
    static void endOrder();
    static void onOrder(const WebAnswer& answer);
    // Why the order can't be paid; empty when it can.
    static std::string faultOf(const WebAnswer& answer);

    static inline bool requesting_ = false, loggingIn_ = false, loggedIn_ = false;
    static inline double amount_ = 0;
};

}  // namespace partner
