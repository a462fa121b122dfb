/*
 * A popup whose entries are kept as data and turned into buttons by makeForm. Adding or hiding an
 * entry only sets changed_, and the next showing builds the form anew, so many changes cost one
 * rebuild. openFor stores the user before it shows the menu, and onChosen passes that user on
 * together with the key, which travels as the name of the button.
 */
#include "ui/main/UserPopupMenu.h"

#include <algorithm>

#include "coe/ItemEvent.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "stage/base/Utf.h"
#include "stage/display/Stage.h"

namespace ui {

using core::EventConfig;

void UserPopupMenu::onMade() {
    PopupWindow::onMade();
    // The background has to be there before makeForm, which gives it the size of the form. The
    // width and height of the popup's content are read from it.
    background_ = core::SwfLib::ui_common().createObject<Clip>("浮动框背景");
    contentPane()->add(background_);
    makeForm();
    listen(EventConfig::CLICK, {this, &UserPopupMenu::onTap});
}

void UserPopupMenu::addFunction(const std::string& key) {
    std::string caption = core::Texts::g["user_menu"][key].str();
    // A key without a caption in the texts still gets an entry, with question marks in place of
    // words.
    addItem(caption.empty() ? "??????" : caption, key);
}

void UserPopupMenu::addFunctions(std::initializer_list<const char*> keys) {
    for (const char* key : keys) addFunction(key);
}

void UserPopupMenu::addItem(const std::string& caption, const std::string& key) {
    entries_.push_back({caption, key});
    changed_ = true;
}

void UserPopupMenu::setItemVisible(const std::string& key, bool visible) {
    auto entry = std::ranges::find(entries_, key, &Entry::name);
    // An unknown key is passed over, and a state that is already right doesn't cause a rebuild.
    if (entry == entries_.end() || entry->visible == visible) return;
    entry->visible = visible;
    changed_ = true;
}

void UserPopupMenu::setItemsVisible(std::initializer_list<const char*> keys, bool visible) {
    for (const char* key : keys) setItemVisible(key, visible);
}

void UserPopupMenu::openFor(const std::string& id, const std::string& name, Point onStage) {
    iUserId = id;
    iUserName = name;
    showAt(onStage.x, onStage.y);
}

void UserPopupMenu::onShown() {
    // The flag is cleared as it is read, so a menu opened again without changes keeps its form.
    if (std::exchange(changed_, false)) makeForm();
}

void UserPopupMenu::makeForm() {
    // The old form leaves the pane first, or its buttons would stay beside the new ones.
    if (form_) form_->removeFromParent();
    form_ = make<coe::Form>();
    form_->setLineBackground({});
    form_->setLinePaddingV(0);
    form_->setLinePaddingH(0);
    form_->setLineMargin(coe::CoeConfig::SMALL_FONT_SIZE / 2);
    // Each on a line of its own, or several on one where the screen is too low for that.
    const auto shown = std::ranges::count(entries_, true, &Entry::visible);
    const int lineHeight = coe::AutoFitButton::getButtonHeight() + form_->lineMargin();
    // At least one line, however low the stage is; a zero here would be divided by below.
    const auto lines = std::max(1, (Stage::inst().stageHeight() - 2 * form_->paddingV()) / lineHeight);
    // Rounded up: with room for 8 lines, 10 entries give (10 + 7) / 8 = 2 on a line, while 8
    // entries give 1. With none visible it is 0, but then no entry gets as far as the remainder.
    const auto onALine = (shown + lines - 1) / lines;
    // All are as wide as the widest.
    int characters = 0;
    for (const Entry& entry : entries_)
        if (entry.visible) characters = std::max(characters, static_cast<int>(utf::length(entry.caption)));
    int added = 0;
    for (const Entry& entry : entries_) {
        if (!entry.visible) continue;
        // The break comes before an entry rather than after one, so no empty line is left at the
        // end. Hidden entries aren't counted in added and leave no gap.
        if (added > 0 && added % onALine == 0) form_->newLine();
        ++added;
        coe::AutoFitButton* button = form_->addButton(entry.name, entry.caption);
        button->setWidth(coe::AutoFitButton::widthFor(characters));
        button->listen(EventConfig::CLICK, {this, &UserPopupMenu::onChosen});
    }
    form_->updateLayout();
    contentPane()->add(form_);
    // Only after updateLayout, since the size of the form follows from its buttons.
    background_->setWidth(form_->formWidth());
    background_->setHeight(form_->formHeight());
}

// The tap then reaches the menu, which hides.
void UserPopupMenu::onChosen(PointerEvent& event) {
    // The name was given by addButton and is the key of the entry.
    const auto& button = static_cast<DisplayObject&>(*event.currentTarget());
    coe::ItemEvent::Item chosen{0, button.name(), event.keys, event.onStage};
    // The owner's listeners hear of the choice before the port handles it.
    dispatch(make<coe::ItemEvent>(coe::ItemEvent::CLICK, chosen));
    core::GamePort::inst().handleUserMenu(button.name(), iUserId, iUserName);
}

}  // namespace ui
