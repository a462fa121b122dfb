/*
 * Serves players without a store channel: it logs in on the entry screen, signs the variables for
 * entering an area and pays on a web page. All its values come from AccountInfo, so the account
 * must be filled in before variables or payment are asked for.
 */
#include "partner/Oramo.h"

#include "core/AccountInfo.h"
#include "core/ports/EntryPort.h"
#include "partner/BrowserUI.h"
#include "partner/Partner.h"
#include "partner/Secrets.h"

namespace partner {

using core::AccountInfo;
using core::EntryPort;

void Oramo::openAccountLogin() {
    // Partner::login() has just put up a box, which would otherwise stay over the login.
    EntryPort::inst().closeMessageBox();
    EntryPort::inst().doLogin();
}

Variables Oramo::getLoginVariables(const std::string& areaId) {
    const std::string &client = AccountInfo::clientID, &user = AccountInfo::uid, &ext = AccountInfo::ext,
                      time = std::to_string(AccountInfo::time);
    // The signature covers client, user, area, time and ext in this order. `time` is made into
    // text once, so that the signed and the sent value agree.
    return {{"q", Partner::$ORAMO},
            {"i", client},
            {"u", user},
            {"a", areaId},
            {"t", time},
            {"e", ext},
            {"ckey", ckey({client, user, areaId, time, ext}, AccountInfo::dkey)}};
}

void Oramo::payment(const Value&, double) {
    // The page gets only the area and the user, both encoded for a query. The amount is not passed
    // on.
    BrowserUI::inst().open(BrowserUI::rechargePage() + "?gameId=qmv&areaId=" + encodeQuery(AccountInfo::areaID) +
                           "&userId=" + encodeQuery(AccountInfo::uid));
}

}  // namespace partner
