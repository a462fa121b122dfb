/*
 * Lets the player put together a new role and asks the server to create it. Every choice of body
 * runs through showBody, which keeps faction and sex, dresses the figure and offers a name of the
 * right sex from iNames. Names come from the server, asked for by open or by the dice; iRolling
 * tells the two apart. From onCreate until onResult iAsked holds the requested name, and no
 * suggestion may change the field. Success goes out through onCreated.
 */
#include "ui/login/CreateRoleView.h"

#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Clip.h"
#include "stage/loop/Clock.h"
#include "tooltip/RoleImage.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GameLine;
using core::GamePort;
using core::Texts;
using core::XDataEvent;

namespace {
constexpr int bodyCount = 6, nationCount = 2;
constexpr int male = 1;

// These clips have two frames, so the unchosen ones get the other: 3 - 1 = 2 or 3 - 2 = 1. Bodies
// show the choice on frame 1, nations on frame 2. A choice of -1 matches no clip and lights none.
void light(const Container& art, const char* kind, int count, int chosen, int chosenFrame) {
    for (int i = 0; i < count; ++i)
        art.need<Clip>(kind + std::to_string(i))->gotoAndStop(i == chosen ? chosenFrame : 3 - chosenFrame);
}
void lightBody(const Container& art, int chosen) { light(art, "r", bodyCount, chosen, 1); }
void lightNation(const Container& art, int chosen) { light(art, "btnNation", nationCount, chosen, 2); }
}  // namespace

CreateRoleView::CreateRoleView(Ref<Container> art) : iArt(std::move(art)) {}
// Stands here because the header only declares RoleImage, while releasing the Ref to it needs the
// whole type.
CreateRoleView::~CreateRoleView() = default;

void CreateRoleView::onMade() {
    iFigure = make<tooltip::RoleImage>();
    iFigure->setTakesPointer(false);
    iFigure->setInsideTakesPointer(false);
    // It stands at the lower edge of its place.
    const auto* place = iArt->need<DisplayObject>("mcRoleImage");
    iFigure->setSize(int(place->width()), int(place->height()));
    iFigure->setPosition(place->width() / 2, place->height());
    onTap(*iArt, "btnCreate", {this, &CreateRoleView::onCreate});
    onTap(*iArt, "btnBack", {this, &CreateRoleView::onBackTapped});
    onTap(*iArt, "btnDice", {this, &CreateRoleView::onDice});
    for (int i = 0; i < bodyCount; ++i)
        onTap(*iArt, "rs" + std::to_string(i), {this, "body", [this, i](Event&) { chooseBody(i); }});
    for (int i = 0; i < nationCount; ++i)
        onTap(*iArt, "btnNation" + std::to_string(i), {this, "nation", [this, i](Event&) { chooseNation(i); }});
    lightBody(*iArt, -1);
    lightNation(*iArt, -1);
    // Hides the nation buttons until the real list is set.
    setNations({});

    core::SocketClient& client = GameLine::inst().client();
    client.addACmdListener(CsKeys::ACMD_GET_RANDOM_NAME, {this, &CreateRoleView::onNames});
    client.addARetListener(CsKeys::QCMD_GET_RANDOM_NAME, {this, &CreateRoleView::onNoNames});
    client.addARetListener(CsKeys::QCMD_CREATE_ROLE, {this, &CreateRoleView::onResult});
}

// Buttons beyond the end of the list are hidden. The list should be set before open, which draws a
// nation by chance only from more than one.
void CreateRoleView::setNations(const List& nations) {
    iNations = nations.items;
    for (int i = 0; i < nationCount; ++i) {
        auto* button = iArt->need<Container>("btnNation" + std::to_string(i));
        button->setVisible(i < int(iNations.size()));
        if (button->visible()) fill(*button, {{"txtName", iNations[i]["na"]}});
    }
}

void CreateRoleView::open() {
    iRolling = false;
    iAsked.clear();
    chooseNation(iNations.size() > 1 ? Chance::between(0, nationCount - 1) : 0);
    lightBody(*iArt, -1);  // the one of the last time is another
    showBody(Chance::between(1, 3), Chance::between(1, 2));
    // Names left from an earlier visit are used again; onResult clears them once a role is made.
    if (iNames.isNothing()) GameLine::inst().client().sendRequest(CsKeys::QCMD_GET_RANDOM_NAME, 0);
}

void CreateRoleView::hideFigure() { iFigure->removeFromParent(); }

void CreateRoleView::onBackTapped() { onBack(); }

// ---- the choices

void CreateRoleView::chooseBody(int choice) {
    // Two bodies for each faction, one of each sex: choice 0 gives faction 1, sex 1, and choice 5
    // gives faction 5 / 2 + 1 = 3, sex 5 % 2 + 1 = 2.
    lightBody(*iArt, choice);
    showBody(choice / 2 + 1, choice % 2 + 1);
}

void CreateRoleView::showBody(int faction, int sex) {
    iFaction = faction;
    iSex = sex;
    // hideFigure may have taken it out of the art.
    iArt->need<Container>("mcRoleImage")->add(iFigure);
    iFigure->setBody(faction, sex);
    iFigure->setClothing("i124");
    iFigure->setWeapon("i25");
    iArt->need<Clip>("mcIntro")->gotoAndStop(faction);
    showName();
}

void CreateRoleView::chooseNation(int nation) {
    iNation = nation;
    lightNation(*iArt, nation);
}

void CreateRoleView::showName() {
    const Value& name = iNames[iSex == male ? "boy" : "girl"];
    if (!name.isNothing()) fill(*iArt, {{"txtRoleName", name}});
}

void CreateRoleView::onDice() {
    iRolling = true;
    GamePort::inst().showModalWait();
    GameLine::inst().client().sendRequest(CsKeys::QCMD_GET_RANDOM_NAME, 0);
}

void CreateRoleView::onNames(XDataEvent& event) {
    // Names that nobody waits for may come late: they end no other wait, and replace none that the player has written.
    const bool rolled = std::exchange(iRolling, false);
    if (rolled) GamePort::inst().closeModalWait();
    iNames = event.data;
    if (iAsked.empty() && (rolled || textIn(*iArt, "txtRoleName").empty())) showName();
}

void CreateRoleView::onNoNames(XDataEvent& event) {
    // Code 0 leaves iRolling alone, since the names themselves come to onNames, which ends the
    // wait. A failure is reported only if the dice asked.
    if (event.data["code"].integer() == 0 || !std::exchange(iRolling, false)) return;
    GamePort::inst().closeModalWait();
    GamePort::inst().promptResult(event.data, true);
}

// ---- the new role

void CreateRoleView::onCreate() {
    if (iFaction == 0) return GamePort::inst().alert(Texts::text("choose_faction"));
    const std::string name = game::UtilsStr::trim(textIn(*iArt, "txtRoleName"));
    if (name.empty()) return GamePort::inst().alert(Texts::text("fill_in_name"));
    // Shows the player the trimmed name, the one that is sent.
    fill(*iArt, {{"txtRoleName", name}});
    iAsked = name;
    GamePort::inst().showModalWait(core::WaitKind::WAITING);
    // With no nations known, an empty id is sent.
    const std::string nation = iNation < int(iNations.size()) ? iNations[iNation]["id"].str() : "";
    GameLine::inst().client().sendRequest(CsKeys::QCMD_CREATE_ROLE, iFaction, iSex, nation, name);
}

void CreateRoleView::onResult(XDataEvent& event) {
    // Cleared on failure too, so that suggestions may fill the field again.
    const std::string name = std::exchange(iAsked, {});
    if (event.data["code"].integer() != 0) {
        GamePort::inst().closeModalWait();
        // The name stays in its field, to be changed and sent again.
        return GamePort::inst().alert(event.data["msg"].str());
    }
    iNames = {};
    onCreated(name);
}

}  // namespace ui
