#include "ui/main/ChatLines.h"

#include "coe/Label.h"
#include "game/Timers.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"

namespace ui {

void ChatLines::onMade() {
    RichTextArea::onMade();
    const ChatHandler& chat = ChatHandler::inst();
    textField()->setDefaultTextFormat(chat.TF_CHATMSG);
    textField()->ALinkFormat = chat.TF_LINK;
    textField()->AHoverFormat = chat.TF_HOVER;
    addObjectFactory(make<SmileyFactory>());
    addObjectFactory(make<VipIconFactory>());
}

void ChatLines::add(const Ref<coe::HtmlText>& line, Limit limit, bool toEnd) {
    if (read_ < 0) read_ = textField()->numLines();
    // Each is a line at least, so that of very many only the last are sure to stay.
    const int enough = limit.most + limit.dropped;
    if (++came_ <= enough)
        textField()->appendParsedHtmlText(line);
    else
        last_.push_back(line);
    if (std::ssize(last_) > enough) last_.pop_front();
    limit_ = limit;
    toEnd_ |= toEnd || isBottom();
    game::Timers::inst().add(1, 1, {this, &ChatLines::layOut});
}

void ChatLines::add(const std::string& markup, Limit limit) { add(make<coe::HtmlText>(markup + "<br/>"), limit, true); }

void ChatLines::show(const std::deque<Ref<coe::HtmlText>>& lines) {
    last_.clear();
    textField()->setText("");
    for (const Ref<coe::HtmlText>& line : lines) textField()->appendParsedHtmlText(line);
    refresh();
    scrollBottom();
}

void ChatLines::layOut() {
    for (const Ref<coe::HtmlText>& line : std::exchange(last_, {})) textField()->appendParsedHtmlText(line);
    came_ = 0;
    const int lines = textField()->numLines() - 1;  // all end with a break
    const int unread = lines + 1 - std::exchange(read_, -1);
    // A long message can bring more lines than usually go.
    if (lines > limit_.most) textField()->deleteLines(0, std::max(limit_.dropped, lines - limit_.most));
    const double place = yPos();
    refresh();
    if (!std::exchange(toEnd_, false)) return setYPos(place);
    // What is longer than the pane is read from its beginning.
    constexpr int glance = 60;  // ticks
    const double hidden = unread * lineHeight() - displayHeight();
    if (hidden < lineHeight() / 2) return scrollBottom();
    setYPerc(100 * (1 - hidden / (maskContent()->height() - displayHeight())));
    game::Timers::inst().add(glance, 1, {this, &ChatLines::readOn});
}

void ChatLines::readOn() { scrollBottom(); }

double ChatLines::lineHeight() {
    const coe::RichTextFormat& format = ChatHandler::inst().TF_CHATMSG;
    return coe::Label::lineHeight(*format.size) - 2 * TextField::margin + *format.leading;
}

// Without the empty line behind the last break.
void ChatLines::refresh() {
    textField()->setHeight(std::max(textField()->textHeight() - lineHeight(), 0.0) + 2 * TextField::margin);
    ScrollPane::refresh();
}

}  // namespace ui
