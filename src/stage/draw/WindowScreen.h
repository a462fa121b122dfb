#pragma once
#include <map>

#include "stage/draw/Screen.h"
#include "stage/input/PointerEvent.h"
#include "stage/loop/SystemTimer.h"

struct SDL_Cursor;
struct SDL_Renderer;
struct SDL_Window;
union SDL_Event;

namespace stage {

class ScreenPainter;

// A window of the system. It brings what the system reports (pointer, keys, typed text, a new size)
// to the stage, and lives as long as the program. The stage is measured in the window's points; on
// dense displays everything is drawn with more pixels to a point.
class WindowScreen : public Screen {
public:
    WindowScreen(const std::string& title, int width, int height);

    // Whether there is a display to open a window on.
    static bool hasDisplay();

    int width() const override { return width_; }
    int height() const override { return height_; }
    bool seen() const override;
    Painter& begin(uint32_t color) override;
    void end() override;
    Ref<Image> picture() override;

    void setTitle(const std::string& title) override;
    void setMinimumSize(int width, int height) override;
    void setCursor(Cursor cursor) override;
    void startTyping(const Rect& at) override;
    void stopTyping() override;
    std::string clipboard() override;
    void setClipboard(const std::string& text) override;

protected:
    ~WindowScreen() override;
    void onMade() override;

private:
    void poll();
    void handle(const SDL_Event& event);
    void handlePointer(const SDL_Event& event);
    void handleKey(const SDL_Event& event);
    void handleWindow(const SDL_Event& event);
    void measure();

    int width_, height_;
    double density_ = 1;  // pixels to a point
    SDL_Window* window_ = nullptr;
    SDL_Renderer* renderer_ = nullptr;
    std::unique_ptr<ScreenPainter> painter_;
    Ref<SystemTimer> polling_;
    double lastEvent_ = 0;
    std::map<Cursor, SDL_Cursor*> cursors_;
};

}  // namespace stage
