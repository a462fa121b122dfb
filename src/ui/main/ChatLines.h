#pragma once
#include <deque>

#include "coe/RichTextArea.h"

namespace ui {

using namespace stage;

// The text of a chat panel: lines as ChatHandler formats them, with smileys and badges, the oldest of which go when
// there are too many. However many come in a tick, they are laid out once, at the next one.
class ChatLines : public coe::RichTextArea {
public:
    // With more than `most` lines, as they are shown, so many of the first go.
    struct Limit {
        int most, dropped;
    };
    // Who reads further up goes on there, unless the line is to be seen in any case.
    void add(const Ref<coe::HtmlText>& line, Limit limit, bool toEnd = false);
    void add(const std::string& markup, Limit limit);
    // In place of all that is there.
    void show(const std::deque<Ref<coe::HtmlText>>& lines);

    void refresh() override;
    // From one line to the next.
    static double lineHeight();

protected:
    void onMade() override;

private:
    void layOut();
    void readOn();

    Limit limit_{};
    bool toEnd_ = false;
    int read_ = -1;  // lines before those that came in this tick
    int came_ = 0;
    std::deque<Ref<coe::HtmlText>> last_;  // of more than there is room for
};

}  // namespace ui
