#pragma once
#include <functional>
#include <string>

#include "stage/base/Single.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

// The boxes of the entry screens, on a shade of their own above them. The game's common dialogs come later than some
// of what these say.
class MiniDialogs : public Sprite, public Single<MiniDialogs> {
public:
    // A box without a button stays until closeMessageBox(), which calls nothing. An empty caption is the usual one.
    void messageBox(const std::string& text, std::function<void()> done = {}, bool showOK = true,
                    const std::string& caption = {});
    void closeMessageBox();
    // The answer is 0 for yes and 1 for no.
    void confirmBox(const std::string& text, std::function<void(int)> answer);
    // Its only button ends the game. It can be shown before there is any art.
    void quitBox(const std::string& text);
    // To be called when the screen has another size.
    void onResized();

private:
    friend class Single<MiniDialogs>;
    MiniDialogs() = default;

    void open(Ref<Container>& box, const std::string& text);
    void close(const Ref<Container>& box);
    void onMessageClosed();
    void onQuit();
    void answer(int answer);

    Ref<Container> iMessageBox, iConfirmBox, iQuitBox;
    std::function<void()> done_;
    std::function<void(int)> answer_;
};

}  // namespace ui
