/*
 * Lists the realms 0 to 60 and says of the two tribulations of each but the last whether they are
 * done, open or closed. setData stores three numbers, from which refresh builds all rows anew by
 * way of stateOf and cell. An open tribulation is written as a link, and onLink sends the request
 * for it.
 */
#include "ui/character/CrossApoUI.h"

#include "coe/GridView.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using game::UtilsStr;

namespace {

constexpr int highestRealm = 60, lastStage = 3;
constexpr const char *firstLink = "chuJie", *highLink = "gaoJie";

enum State { DONE, OPEN, CLOSED };
// With 5 reached, realm 4 is done, realm 6 is closed, and realm 5 is open if ready and closed if
// not.
State stateOf(int reached, int realm, bool ready) {
    if (reached > realm) return DONE;
    return reached == realm && ready ? OPEN : CLOSED;
}

constexpr const char *grey = "#888888", *green = "#22ff33", *lightGreen = "#aaff33", *darkRed = "#771111";

// Only an open tribulation carries a link, so there is nothing to tap in the other two.
std::string cell(State state, const std::string& link) {
    if (state == DONE) return UtilsStr::colored(Texts::text("yi_jing") + Texts::text("du_jie_text4"), grey);
    if (state == CLOSED) return UtilsStr::colored(Texts::text("du_jie_text5"), darkRed);
    return UtilsStr::linked(UtilsStr::colored("<u>" + Texts::text("du_jie_text4") + "</u>", green), link);
}

}  // namespace

CrossApoUI::CrossApoUI() : Screen("ui_common", true, STYLE_RIGHT) {}
CrossApoUI::~CrossApoUI() = default;

void CrossApoUI::onMade() {
    Screen::onMade();
    // A tribulation is fought in a scene of its own.
    core::GameLine::inst().client().addACmdListener(CsKeys::ACMD_THINGS, {this, "scene", [this](Event&) {
                                                                              if (isShowing()) hide();
                                                                          }});
}

void CrossApoUI::setData(int realm, int passed, int stage) {
    realm_ = realm;
    passed_ = passed;
    stage_ = stage;
    // Has to be read before show, after which the window counts as showing in either case. One
    // that was open already needs the update to take over the new numbers.
    const bool shown = isShowing();
    show(RIGHT);
    if (shown) update();
}

void CrossApoUI::build() {
    const Ref<Container> panel = art().createObject<Container>("渡劫界面");
    contentPane()->add(panel);
    table_ = placeTable(*panel, "mcPlaceHolder",
                        {{"jingjie", Texts::text("du_jie_text1"), 1. / 3, Align::left},
                         {"chujie", Texts::text("du_jie_text2"), 1. / 3},
                         {"gaojie", Texts::text("du_jie_text3")}});
    table_->listen(coe::ItemEvent::CLICK, {this, &CrossApoUI::onLink});
}

void CrossApoUI::refresh() {
    table_->removeAllRows();
    int open = -1;
    for (int realm = 0; realm <= highestRealm; ++realm) {
        coe::GridItem* row = table_->addRow();
        row->setText("jingjie", core::Defs::globals()->get("jingjie")[realm]["name"].str());
        // The last realm leads nowhere: its row gets no tribulations, just the closing words
        // written after the loop.
        if (realm == highestRealm) break;
        const State first = stateOf(realm_, realm, stage_ == lastStage);
        // The high tribulation waits for the first to be open or done. For realm 6, stage 0 and 5
        // passed, row 5 has the first done and the high one open, while row 6 has both closed.
        const State high = stateOf(passed_, realm, first != CLOSED);
        row->setHtmlText("chujie", cell(first, firstLink));
        row->setHtmlText("gaojie", cell(high, highLink));
        // A later row overrides an earlier one, so the highest realm with something open ends up
        // selected.
        if (first == OPEN || high == OPEN) open = realm;
    }
    const bool ascended = realm_ == highestRealm;
    table_->getRow(highestRealm)
        ->setHtmlText("gaojie", UtilsStr::colored(Texts::text(ascended ? "du_jie_text6" : "du_jie_text7"),
                                                  ascended ? lightGreen : darkRed));
    if (open >= 0) table_->setSelectedIndex(open);
    table_->refresh();
}

void CrossApoUI::onLink(coe::ItemEvent& event) {
    // Clicks elsewhere in the table carry other text and are ignored. The last argument tells the
    // high tribulation from the first.
    if (event.text == firstLink || event.text == highLink) ask(CsKeys::QCMD_DUJIE, {}, event.text == highLink);
}

}  // namespace ui
