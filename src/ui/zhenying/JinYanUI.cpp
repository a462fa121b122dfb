/*
 * Asks the king for a player's name and sends one of his orders about him. setData() says which
 * order, refresh() sets the words for it, and onConfirm() puts a question before act() sends
 * anything.
 */
#include "ui/zhenying/JinYanUI.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "ui/panels.h"
#include "ui/zhenying/orders.h"

namespace ui {

using core::CsKeys;
using core::Texts;

namespace {

constexpr int queen = 2;  // as the king appoints one by her name

struct Words {
    const char *heading, *prompt, *question;
};
// Any type but the first two gets the queen's words.
Words wordsFor(int type) {
    if (type == KingOrder::mute) return {"zhen_ying_txt1", "zhen_ying_txt4", "zhen_ying_txt23"};
    if (type == KingOrder::imprison) return {"zhen_ying_txt2", "zhen_ying_txt5", "zhen_ying_txt24"};
    return {"zhen_ying_txt9", "zhen_ying_txt10", "zhen_ying_txt14"};
}

}  // namespace

void JinYanUI::setData(int type, int used, int allowed) {
    type_ = type;
    used_ = used;
    allowed_ = allowed;
    // Last, because refresh() picks its words by type_.
    reopen();
}

void JinYanUI::build() {
    PanelScreen::build();
    // Beside the king's tools, where there is room.
    constexpr double x = 300, y = 200;
    core::GamePort& game = core::GamePort::inst();
    // Moved only if it fits whole: a panel 400 wide needs a screen of at least 700. Otherwise it
    // stays where it was.
    if (x + getWidth() <= game.screenWidth() && y + getHeight() <= game.screenHeight()) setXY(x, y);
    onTap(*panel_, "btn", {this, &JinYanUI::onConfirm});
}

void JinYanUI::refresh() {
    const Words words = wordsFor(type_);
    fill(*panel_, {{"txtName", Texts::text(words.heading)}, {"txtName2", Texts::text(words.prompt)}});
}

void JinYanUI::onConfirm() {
    const std::string name = textIn(*panel_, "txt");
    // The name and the type are copied for the time when the question is answered, as the field or
    // the order may have changed by then. The text takes the allowed number before the used one,
    // the other way round than setData().
    core::GamePort::inst().confirm(Texts::text(wordsFor(type_).question, name, allowed_, used_),
                                   [this, name, type = type_] { act(type, name); });
}

void JinYanUI::act(int type, const std::string& name) {
    // A queen is appointed by a request of its own, with her office in place of the order's type.
    if (type == KingOrder::appointQueen)
        ask(CsKeys::QCMD_NATION_APPOINT, afterOrder, queen, name);
    else
        ask(CsKeys::QCMD_KING_OPS, afterOrder, type, name);
}

}  // namespace ui
