#include "ui/PressOnHandler.h"

#include <vector>

#include "coe/Anywhere.h"
#include "core/EventConfig.h"
#include "game/Timers.h"

namespace ui {

namespace {

using game::Timers;

constexpr int firstCall = 24, nextCalls = 12;  // ticks

// What is known of one control. It goes with the control.
class Hold : public Object {
public:
    explicit Hold(DisplayObject* control) : control_(control) {}

    static Hold& of(DisplayObject* control) {
        std::erase_if(all(), [](const Weak<Hold>& hold) { return !hold; });
        for (const Weak<Hold>& hold : all())
            if (hold->control_.get() == control) return *hold.get();
        Ref<Hold> made = make<Hold>(control);
        control->keep(made);
        all().push_back(made);
        return *made;
    }

    PressOnHandler::Handler handler;
    Weak<coe::Window> window;

protected:
    void onMade() override {
        control_->listen(PointerEvent::PRESS, {this, &Hold::onPress});
        control_->listen(core::EventConfig::CLICK, {this, &Hold::onTap});
    }

private:
    static std::vector<Weak<Hold>>& all() {
        static auto& holds = *new std::vector<Weak<Hold>>();
        return holds;
    }

    void onPress(Event& event) {
        press_ = &event;
        repeated_ = false;
        for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN}) coe::listenAnywhere(end, &Hold::onEnd);
        Timers::inst().add(firstCall, 1, {this, &Hold::start});
    }

    void start() {
        repeat();
        if (press_) Timers::inst().add(nextCalls, 0, {this, &Hold::repeat});
    }

    void repeat() {
        if (!press_ || (window && window->modalWaiting())) return;
        Ref<Event> press = press_;
        repeated_ = true;
        handler(*press);
    }

    // Wherever the pointer is let go, or begins to drag, nothing is held any more.
    static void onEnd(Event&) {
        for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN}) coe::unlistenAnywhere(end, &Hold::onEnd);
        for (const Weak<Hold>& hold : all())
            if (hold) hold->stop();
    }

    void stop() {
        Timers::inst().remove({this, &Hold::start});
        Timers::inst().remove({this, &Hold::repeat});
        press_ = nullptr;
    }

    // Who has held it until the window waited for the last call has let go, and asks for no further one.
    void onTap(PointerEvent& event) {
        stop();
        const DisplayObject* on = Stage::inst().objectAt(event.onStage);
        if (!repeated_ || (on && on->isInside(control_.get()))) handler(event);
    }

    const Weak<DisplayObject> control_;
    Ref<Event> press_;
    bool repeated_ = false;
};

}  // namespace

void PressOnHandler::add(DisplayObject* control, const Handler& handler, coe::Window* window) {
    Hold& hold = Hold::of(control);
    hold.handler = handler;
    hold.window = window;
}

}  // namespace ui
