/*
 * Serves one window in two modes, told apart by writes_: the sheet on which a decree is written
 * and the rolled-up decree that opens at a tap. writeShenZhi and readShenZhi set the mode and its
 * data before they reopen the window, and refresh then arranges the parts to suit. Reading goes
 * from button_ through the animation in scroll_ to panel_; writing goes from onPublish through a
 * question to publish.
 */
#include "ui/zhenying/ShenZhiNationUI.h"

#include "core/EventConfig.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "stage/display/Stage.h"
#include "ui/panels.h"
#include "ui/zhenying/orders.h"

namespace ui {

namespace {
constexpr uint32_t white = 0xFFFFFF, grey = 0x999999, black = 0x000000;
}  // namespace

void ShenZhiNationUI::writeShenZhi(int price) {
    price_ = price;
    writes_ = true;
    reopen();
}

void ShenZhiNationUI::readShenZhi(const std::string& decree) {
    // refresh empties the field for reading, so a text still being written is saved first. This
    // must happen before writes_ changes, and built() guards text_, which is null until build has
    // run.
    if (writes_ && isShowing() && built()) draft_ = text_->text();
    decree_ = decree;
    writes_ = false;
    reopen();
}

void ShenZhiNationUI::build() {
    panel_ = art().createObject<Container>("发布圣旨");
    scroll_ = art().createObject<Clip>("圣旨动画");
    button_ = art().createObject("圣旨按钮");
    scroll_->gotoAndStop(1);
    for (const Ref<DisplayObject>& part : {Ref<DisplayObject>(panel_), Ref<DisplayObject>(scroll_), button_})
        contentPane()->add(part);
    for (DisplayObject* rolled : {static_cast<DisplayObject*>(scroll_.get()), button_.get()})
        rolled->setPosition(-100, -60);
    text_ = panel_->need<TextField>("txt");
    text_->setMultiline(true);
    text_->setWraps(true);
    text_->setMaxLength(longestText);
    for (Name change : {Event::FOCUS_IN, Event::FOCUS_OUT}) text_->listen(change, {this, &ShenZhiNationUI::onFocus});
    onTap(*panel_, "faBu_btn", {this, &ShenZhiNationUI::onPublish});
    closeWith(panel_->need<DisplayObject>("close_btn"));
    button_->listen(core::EventConfig::CLICK, {this, &ShenZhiNationUI::onUnroll});
    scroll_->onFrame(scroll_->frameCount(), [this] { onUnrolled(); });
    setSize(panel_->width(), panel_->height());
    setCenterPosition();
}

void ShenZhiNationUI::refresh() {
    panel_->setVisible(writes_);
    panel_->need<DisplayObject>("faBu_btn")->setVisible(writes_);
    scroll_->setVisible(false);
    scroll_->gotoAndStop(1);
    button_->setVisible(!writes_);
    text_->setEditable(writes_);
    text_->setText(writes_ ? draft_ : "");
    if (writes_) Stage::inst().setFocus(text_);
    // An empty selection at the end puts the caret behind the draft, so that writing goes on from
    // there.
    text_->select(text_->length(), text_->length());
}

void ShenZhiNationUI::onFocus(Event& event) {
    const bool focused = event.type() == Event::FOCUS_IN;
    text_->setBackground(focused ? std::optional(white) : std::nullopt);
    text_->setBorder(focused ? std::optional(grey) : std::nullopt);
    TextFormat format;
    format.color = focused ? grey : black;
    text_->setFormat(format);
    text_->setDefaultFormat(format);
}

void ShenZhiNationUI::onUnroll() {
    button_->setVisible(false);
    // panel_ is still hidden at this point, so the text is in place before onUnrolled uncovers it.
    text_->setText(decree_);
    scroll_->setVisible(true);
    // Frame 1 is the resting frame, to which refresh and onUnrolled return; the movement starts at
    // 2.
    scroll_->gotoAndPlay(2);
}

void ShenZhiNationUI::onUnrolled() {
    scroll_->gotoAndStop(1);
    scroll_->setVisible(false);
    panel_->setVisible(true);
}

void ShenZhiNationUI::onPublish() {
    // Copied at the tap, so what is confirmed is what gets published, even if the field changes
    // while the question stands.
    const std::string decree = text_->text();
    core::GamePort::inst().confirm(core::Texts::text("zhen_ying_txt16", price_), [this, decree] { publish(decree); });
}

void ShenZhiNationUI::publish(const std::string& decree) {
    const auto done = [this, decree](const Value& result) {
        // A refusal puts the text back as the draft. A grant clears the draft only if it is still
        // this text: if A was sent and B has been saved since, B stays for the next writing.
        if (result["code"].integer() != 0)
            draft_ = decree;
        else if (draft_ == decree)
            draft_.clear();
        afterOrder(result);
    };
    draft_ = decree;      // until it is granted
    if (writes_) hide();  // else another decree has come to be read
    ask(core::CsKeys::QCMD_KING_OPS, {this, "published", done}, KingOrder::decree, decree);
}

}  // namespace ui
