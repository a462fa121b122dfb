#pragma once
#include <deque>

#include "coe/RichTextField.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The dialogue with people of the scene: one speech at a time, across the bottom of the screen. A tap leads on.
class TalkUI : public Screen, public Single<TalkUI> {
public:
    // When the player last tapped it, in milliseconds since the start.
    static inline double iLastClickOnMe = -1e9;

    // A dialogue as the server sends it. Some kinds are a single notice for the message box.
    void setContent(const Value& content);

    void onPressKey(const std::string& key) override;

private:
    struct Speaker {
        std::string portrait, name;
    };

    friend class Single<TalkUI>;
    TalkUI() : Screen("ui_common", false) {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void onRightClick(PointerEvent&) override {}

    void placePortrait();
    Speaker speakerOf(const Value& speech) const;
    void onTalk(Event& event);
    void onTapped(PointerEvent& event);
    void onLink(TextEvent& event);
    void pass();
    void close(const std::string& command = {});

    Ref<DisplayObject> background_;
    Ref<coe::RichTextField> text_;
    Ref<coe::UILoader> portrait_;

    std::string owner_, quest_;
    std::deque<Value> speeches_;  // from the one shown on
    bool first_ = false;
};

}  // namespace ui
