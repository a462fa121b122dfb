/*
 * Asks the server about a corpse and lists what can be done with it as links. open merely sends
 * the request; the answer arrives in onCorpse, which stores the data and shows the window. A
 * tapped link is looked up in the same data and sent on through request_.
 */
#include "ui/main/CorpseUI.h"

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "ui/main/operations.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;

namespace {
core::SocketClient& client() { return core::GameLine::inst().client(); }
}  // namespace

void CorpseUI::onMade() {
    Screen::onMade();
    client().addACmdListener(CsKeys::ACMD_VIEW_CORPSE, {this, &CorpseUI::onCorpse});
    // Both requests can be refused, the look and the touch, and both refusals are handled alike.
    for (int request : {CsKeys::QCMD_VIEW_CORPSE, CsKeys::QCMD_TOUCH_CORPSE})
        client().addARetListener(request, {this, &CorpseUI::onRefusal});
}

void CorpseUI::open(const std::string& name) { client().sendRequest(CsKeys::QCMD_VIEW_CORPSE, name); }

void CorpseUI::build() {
    text_ = make<coe::RichTextField>();
    text_->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                 .size = game::Constants::SMALL_FONT_SIZE,
                                 .color = 0xFFFF99,
                                 .bold = false,
                                 .align = Align::left,
                                 .leading = 5});
    text_->ALinkFormat.size = game::Constants::LARGE_FONT_SIZE;
    text_->ALinkFormat.color = 0xFFFF00;
    text_->ALinkFormat.underline = true;
    text_->AHoverFormat.color = 0xFF0000;
    text_->setMultiline(true);
    text_->setWordWrap(true);
    text_->setSelectable(false);
    const bool small = CoeConfig::RES_SUFFIX == coe::SCREEN_480x320;
    const double width = small ? 240 : 400, height = small ? 100 : 220;
    text_->setPosition(small ? 20 : 45, small ? 24 : 50);
    text_->setWidth(width);
    text_->setHeight(height - 20);
    text_->listen(TextEvent::LINK, {this, &CorpseUI::onLink});
    contentPane()->add(text_);
    setSizeForContent(width, height);
    setCenterPosition();
}

// The links are built from the same corpse_["ops"] in which onLink looks up the tapped one, so
// both must see the same data.
void CorpseUI::refresh() { showLinks(*text_, operationLinks(corpse_["ops"]), text_->height()); }

void CorpseUI::onCorpse(Event& event) {
    // Stored before the update, since refresh reads it.
    corpse_ = static_cast<core::XDataEvent&>(event).data;
    update();
    show();
}

void CorpseUI::onRefusal(Event& event) {
    core::GamePort::inst().promptResult(static_cast<core::XDataEvent&>(event).data);
}

void CorpseUI::onLink(TextEvent& event) {
    event.stop();
    // Takes what follows the first blank. Without one, find gives npos, adding 1 wraps to 0, and
    // the whole text is looked up.
    const Ref<Record> operation = linkedRecord(corpse_["ops"], event.text.substr(event.text.find(' ') + 1));
    // A link that matches no operation sends nothing.
    if (!operation) return;
    // The same request object serves every tap, so the corpse's rid and the operation are set anew
    // before each sending.
    request_->setRid(corpse_["rid"].str());
    request_->setData(operation);
    request_->send();
}

}  // namespace ui
