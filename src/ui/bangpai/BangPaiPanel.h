#pragma once
#include <string>

#include "core/SwfLib.h"
#include "stage/base/Value.h"
#include "ui/Page.h"

namespace coe {
class ScrollPane;
}

namespace ui {

// The player's clan, in the social window. Whatever changes the clan, this page asks for its record anew and hands it
// on to the clan window. Who has no clan sees all others instead.
class BangPaiPanel : public Page {
public:
    BangPaiPanel();
    ~BangPaiPanel() override;
    void refresh() override;

protected:
    void onMade() override;

private:
    void onArt();
    void onNoArt();
    void build();
    void view(const std::string& clan);

    void onClan(const Value& clan);
    bool isMine() const;
    void showButtons();
    void onChanged(const Answered& answered);
    void onJoined(const Answered& answered);
    void onLeft(const Answered& answered);
    void onInHall(const Value& result);
    // A new tenet speaks for itself.
    void prompt(int request, const Value& result) override;

    void impeach();
    void joinOrLeave();
    void showOthers();
    void editTenet();
    void onTenetWritten();
    void lockTenet();

    const Ref<core::SwfLib> art_;
    Ref<Container> panel_;
    Ref<coe::ScrollPane> pane_;
    Value clan_;  // the one that is shown
    std::string refusedTenet_;
};

}  // namespace ui
