/*
 * Sets the player's clan id from the answers to four requests: founding, accepting an invitation,
 * quitting and joining. Each has a small function that tells the id to hold afterwards. An
 * invitation goes into the message box, and accepting it there sends a request whose answer comes
 * back by the same path.
 */
#include "app/ClanHandler.h"

#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/main/MessageBox.h"

namespace app {

using core::CsKeys;
using core::Texts;

void ClanHandler::onMade() {
    const auto keep = [this](int request, std::string (*clanAfter)(const Answered&)) {
        follow(request, {this, CsKeys::QCMD_NAMES[request], [request, clanAfter](const Answered& answered) {
                             // Who is expelled hears that he has left; what else he didn't ask for is about others.
                             const bool mine = request == CsKeys::QCMD_QUIT_CLAN || !answered.arguments.empty();
                             // Arguments are known to be there before clanAfter runs, except for
                             // quitting, whose function doesn't read them.
                             if (answered.granted() && mine) mv::Player::inst().setClanId(clanAfter(answered));
                         }});
    };
    keep(CsKeys::QCMD_CREATE_CLAN, [](const Answered& founded) { return founded.result["cid"].str(); });
    keep(CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, [](const Answered& joined) { return joined.arguments[0].str(); });
    keep(CsKeys::QCMD_QUIT_CLAN, [](const Answered&) { return std::string(); });
    // Other words mean that the clan will think about it.
    keep(CsKeys::QCMD_JOIN_CLAN, [](const Answered& asked) {
        // Only this exact wording means he is in; after any other granted answer the present id is
        // written back.
        const bool in = asked.result["msg"].view() == Texts::text("bang_pai_text10");
        return in ? asked.arguments[0].str() : mv::Player::inst().clanId();
    });
    keepQuiet(CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN);
    hear(CsKeys::ACMD_NOTIFY_INVITE_CLAN, {this, &ClanHandler::onInvited});
}

void ClanHandler::onInvited(const Value& invitation) {
    const std::string clan = invitation["cid"].str();
    const auto accept = [this](const Value& clan) { askUncovered(CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, {}, clan); };
    ui::MessageBox::inst().addPlain(invitation["msg"].str(), Texts::text("bang_pai_accept"), accept, clan,
                                    "clan " + clan);
}

}  // namespace app
