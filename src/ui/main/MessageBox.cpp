/*
 * Queues notices and shows the front one in a box that slides up from below the screen. add() and
 * addPlain() turn their text into markup and go through put(), which alone adds to the queue, then
 * has showFront() fill the box and rise() bring it in. The buttons work on the front notice: it
 * leaves the queue, and the next one is shown or sink() takes the box away. `sinking_` tells
 * rise() and sink() which way a running slide goes.
 */
#include "ui/main/MessageBox.h"

#include "coe/SmartPositions.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Loop.h"
#include "stage/motion/Motion.h"

namespace ui {

using coe::AutoFitButton;
using coe::CoeConfig;
using coe::SmartPositions;
using core::Texts;
using game::UtilsStr;

namespace {
// Beyond this the oldest notice is dropped, and its callback is not called.
constexpr size_t mostNotices = 20;
constexpr double slide = 0.5;  // seconds
constexpr double margin = 20;  // to the edges of the screen
}  // namespace

void MessageBox::onMade() {
    Window::onMade();
    struct Layout {
        double width, height, textX, textY;
    };
    const std::string& screen = CoeConfig::RES_SUFFIX;
    const bool small = screen == coe::SCREEN_800x480 || screen == coe::SCREEN_480x320;
    const Layout layout = screen == coe::SCREEN_1280x720 ? Layout{400, 250, 20, 15}
                          : small                        ? Layout{260, 180, 15, 10}
                                                         : Layout{330, 200, 20, 15};

    auto panel = core::SwfLib::createObject<Sprite>("消息通知框", "main");
    auto* background = panel->need<DisplayObject>("mcBg");
    background->setWidth(layout.width);
    background->setHeight(layout.height);
    auto* title = panel->need<DisplayObject>("mcTitle");
    if (small) {
        title->setScaleX(0.8);
        title->setScaleY(0.8);
        title->setY(title->y() + 10);
    }
    title->setX(std::trunc((layout.width - title->width()) / 2));
    contentPane()->add(panel);

    const double buttons = layout.height - AutoFitButton::getButtonHeight() - 10;
    text_ = make<coe::RichTextArea>();
    text_->setPosition(layout.textX, layout.textY);
    text_->setWidth(layout.width - 30);
    text_->setHeight(buttons);
    const TextFormat plain{
        .font = CoeConfig::DEFAULT_FONT, .size = CoeConfig::SMALL_FONT_SIZE, .color = 0xFFFFFF, .leading = 5};
    text_->textField()->setDefaultTextFormat(plain);
    text_->textField()->ALinkFormat = {{.color = 0xFFFF00, .underline = true}};
    text_->textField()->AHoverFormat = {{.color = 0xFF3300, .underline = true}};
    text_->listen(TextEvent::LINK, {this, &MessageBox::onLink});
    contentPane()->add(text_);

    // The text goes in before the place is taken, because the next button stands at this one's x
    // plus its width. The close button starts at 0 and is moved once its own width can be read.
    auto addButton = [&](Ref<AutoFitButton>& button, const char* text, double x) {
        button = make<AutoFitButton>();
        button->setText(Texts::text(text));
        button->setPosition(x, buttons);
        contentPane()->add(button);
    };
    constexpr double border = 10, gap = 8;
    addButton(operation_, "notice_operation", border);
    operation_->setKind(AutoFitButton::Kind::main);
    addButton(next_, "notice_next", operation_->x() + operation_->width() + gap);
    addButton(close_, "close", 0);
    close_->setX(layout.width - close_->width() - border);
    operation_->listen(core::EventConfig::CLICK, {this, &MessageBox::onOperation});
    next_->listen(core::EventConfig::CLICK, {this, &MessageBox::onNext});
    close_->listen(core::EventConfig::CLICK, {this, &MessageBox::onClose});

    setSize(layout.width, layout.height);
    const Stage& stage = Stage::inst();
    setPosition(stage.stageWidth() - layout.width - margin, stage.stageHeight() - layout.height - margin);
    SmartPositions::add(this, SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_BOTTOM, 0, 0, false);
}

void MessageBox::add(const std::string& ubb, const std::string& button, Callback callback, const Value& parameter,
                     const std::string& kind, bool runReplaced) {
    put({kind, UtilsStr::markupOf(ubb), button, std::move(callback), parameter}, runReplaced);
}

void MessageBox::addPlain(const std::string& text, const std::string& button, Callback callback, const Value& parameter,
                          const std::string& kind) {
    put({kind, UtilsStr::encodeHTML(text), button, std::move(callback), parameter}, false);
}

// An empty kind replaces nothing. Otherwise waiting notices of the same kind go: with A, B, A in
// the queue, a new A leaves the new A, then B. The replaced ones are moved to a list of their own
// first, so a callback that adds a notice doesn't disturb the loop over the queue.
void MessageBox::put(Notice notice, bool runReplaced) {
    std::vector<Notice> replaced;
    if (!notice.kind.empty())
        for (auto each = notices_.begin(); each != notices_.end();) {
            if (each->kind != notice.kind) {
                ++each;
                continue;
            }
            replaced.push_back(std::move(*each));
            // erase() gives the iterator to the element that follows, so this branch must not step
            // on as well.
            each = notices_.erase(each);
        }
    if (runReplaced)
        for (const Notice& each : replaced)
            if (each.callback) Loop::inst().guard([&] { each.callback(each.parameter); });

    notices_.push_front(std::move(notice));
    if (notices_.size() > mostNotices) notices_.pop_back();
    showFront();
    rise();
}

// Needs a queue that is not empty: put() has just pushed a notice, and onNext() checks.
void MessageBox::showFront() {
    const Notice& notice = notices_.front();
    text_->setHtmlText(notice.markup);
    text_->scrollTop();
    operation_->setVisible(!notice.button.empty());
    if (!notice.button.empty()) operation_->setText(notice.button);
    next_->setVisible(notices_.size() > 1);
}

// --- The box comes and goes

void MessageBox::rise() {
    const double below = Stage::inst().stageHeight();
    // Read before show(), after which the box would count as showing in any case.
    const bool sliding = isShowing() && Motion::running(this, Property::y);
    show();
    // A box on its way up keeps its slide. One on its way down turns round from where it is, and
    // one at rest or hidden starts anew from below. On a stage 720 high, a box 250 high goes from
    // y 720 to 450.
    if (sliding && !sinking_) return;
    if (!sliding) setY(below);
    sinking_ = false;
    Motion::start(this, slide, {{Property::y, below - getHeight() - margin}});
}

void MessageBox::sink() {
    if (sinking_) return;
    sinking_ = true;
    Motion::start(this, slide, {{Property::y, double(Stage::inst().stageHeight())}},
                  {.done = {this, "sunk", [this] { hide(); }}});
}

// Some ways out hide the box in the middle of a slide. If `sinking_` stayed true, the next sink()
// would return at once and the box would not go.
void MessageBox::onHide() {
    Motion::stop(this, Property::y);
    sinking_ = false;
}

// --- Taps

void MessageBox::onOperation() {
    if (notices_.empty()) return;
    // A copy, since onNext() takes the notice out of the queue. The link is read before that too,
    // while the text field still holds this notice's text.
    const Notice notice = notices_.front();
    const bool firstLink = notice.parameter.view() == "#";
    const Value parameter = firstLink ? Value(text_->textField()->getLinkHref(0).value_or("")) : notice.parameter;
    onNext();
    // The next notice lies under the finger now: a second tap is none on it.
    Stage::inst().pointerInput().settleTap();
    if (notice.callback) notice.callback(parameter);
}

void MessageBox::onNext() {
    if (!notices_.empty()) notices_.pop_front();
    notices_.empty() ? sink() : showFront();
}

// Of several notices all are kept for the next time.
void MessageBox::onClose() {
    // A single notice counts as read and goes without its callback.
    if (notices_.size() == 1) notices_.clear();
    sink();
}

void MessageBox::onLink(TextEvent& event) {
    // The notice counts as dealt with, and the box goes at once, without a slide, before the
    // command is carried out.
    if (!notices_.empty()) notices_.pop_front();
    hide();
    core::GamePort::inst().handleCommand(event.text);
}

}  // namespace ui
