#include "ui/main/TaskDetailsUI.h"

#include "coe/ports/TooltipPort.h"
#include "core/Defs.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "ui/main/TaskUI.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using game::UtilsStr;

void TaskDetailsUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY(1);
}

void TaskDetailsUI::build() {
    panel_ = art().createObject<Sprite>("mobile任务详情面板");
    panel_->setPosition(3, 5);
    contentPane()->add(panel_);
    panel_->need<DisplayObject>("btnCancel")->setVisible(false);
    if (auto* other = panel_->find("mcHolder2")) other->setVisible(false);
    onTap(*panel_, "btnGo", {this, &TaskDetailsUI::onGo});

    text_ = make<coe::RichTextArea>();
    auto* holder = panel_->need<DisplayObject>("mcHolder1");
    setObjectAreaWithHolder(text_.get(), holder, false);
    holder->setVisible(false);
    coe::RichTextField& field = *text_->textField();
    field.setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                .size = CoeConfig::SMALL_FONT_SIZE,
                                .color = 0xFFF1DD,
                                .bold = true,
                                .leading = 5});
    field.ALinkFormat = {{.size = CoeConfig::LINK_FONT_SIZE, .color = 0xFFFF00, .bold = true, .underline = true}};
    field.AHoverFormat = field.ALinkFormat;
    field.AHoverFormat.color = 0xFF0000;
    text_->listen(TextEvent::LINK,
                  {this, "link", [this](Event& event) { follow(static_cast<TextEvent&>(event).text); }});
    panel_->add(text_);
    addRewards();
}

void TaskDetailsUI::addRewards() {
    constexpr double border = 3;
    for (size_t i = 0; i < rewards_.size(); ++i) {
        auto* frame = panel_->need<DisplayObject>("r" + std::to_string(i));
        auto* count = panel_->need<DisplayObject>("rt" + std::to_string(i));
        auto icon = make<coe::UILoader>();
        icon->setScaleContent(true);
        icon->setPosition(frame->x(), frame->y());
        icon->setWidth(frame->width() - border);
        icon->setHeight(frame->height() - border);
        panel_->addAt(icon, panel_->indexOf(count));
        rewards_[i] = {frame, count, icon};
    }
}

void TaskDetailsUI::setCurrentTask(const Value& task) {
    task_ = task;
    update();
}

void TaskDetailsUI::refresh() {
    auto markup = [&](const char* field) { return UtilsStr::markupOf(task_[field].str()); };
    text_->setHtmlText(task_.record() ? markup("cmt") + "<br/><br/>" + markup("sta") : "");
    text_->scrollTop();
    for (size_t i = 0; i < rewards_.size(); ++i) showReward(i, task_["rwd"][i]);
}

void TaskDetailsUI::showReward(size_t slot, const Value& reward) {
    const auto& [frame, count, icon] = rewards_[slot];
    const bool given = reward.record();
    for (DisplayObject* part : {frame.get(), count.get(), static_cast<DisplayObject*>(icon.get())})
        part->setVisible(given);
    if (!given) return;
    const std::string item = reward["i"].str();
    icon->setIconSrc(item);
    fill(*panel_, {{count->name(), reward["c"]}});
    coe::TooltipPort::inst().mountText(icon.get(), core::Defs::getString("item", item, "name"));
}

void TaskDetailsUI::onGo() {
    constexpr std::string_view scheme = "event:";
    const std::string link = text_->textField()->getLinkHref(0).value_or("");
    follow(link.starts_with(scheme) ? link.substr(scheme.size()) : "");
}

// The way leads through the world, or to another window.
void TaskDetailsUI::follow(const std::string& command) {
    hide();
    if (TaskUI::exists()) TaskUI::inst().hide();
    if (!command.empty()) core::GamePort::inst().handleCommand(command);
}

}  // namespace ui
