#pragma once
#include <memory>
#include <string>

#include "stage/draw/Image.h"
#include "stage/draw/Painter.h"

namespace stage {

enum class Cursor { arrow, hand, text, hidden };

// What the stage is shown on: a window of the system (WindowScreen) or memory (MemoryScreen).
class Screen : public Object {
public:
    virtual int width() const = 0;
    virtual int height() const = 0;
    // Whether anybody can see it. The stage does not draw on a window that is hidden or minimised.
    virtual bool seen() const { return true; }

    // A frame: begin() clears to the colour and gives the painter, end() shows what was drawn.
    virtual Painter& begin(uint32_t color) = 0;
    virtual void end() = 0;
    // A person can make a window no smaller.
    virtual void setMinimumSize(int, int) {}
    // What was shown last.
    virtual Ref<Image> picture() = 0;

    const std::string& title() const { return title_; }
    virtual void setTitle(const std::string& title) { title_ = title; }
    virtual void setCursor(Cursor) {}
    // The system's keyboard and input method, for a text at this place of the stage.
    virtual void startTyping(const Rect&) {}
    virtual void stopTyping() {}
    virtual std::string clipboard() { return {}; }
    virtual void setClipboard(const std::string&) {}

private:
    std::string title_;
};

}  // namespace stage
