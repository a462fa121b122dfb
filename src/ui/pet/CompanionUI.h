#pragma once
#include <functional>
#include <string>

#include "coe/DragDropEvent.h"
#include "coe/TabController.h"
#include "ui/Screen.h"
#include "ui/pet/companions.h"

namespace coe {
class ScrollPane;
}

namespace ui {

class EvolutionPanel;
class PetImage;

// The base of the windows that show one of the player's pets or mounts, on the right of their list.
class CompanionUI : public Screen {
public:
    void open(const std::string& rid);
    const std::string& rid() const { return rid_; }

protected:
    explicit CompanionUI(const CompanionKind& kind);
    ~CompanionUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    bool isMyAnswer(int message, const Value& data) override;

    // The one that is shown. Until the server has described the one that was opened last there is none, and what the
    // player presses does nothing.
    Value companion() const;
    std::string defId() const;
    virtual void showCompanion(const Value& companion) = 0;

    // What a button does for the companion.
    void onPressed(const Container& page, const std::string& button, const std::function<void()>& act);
    // To call it, to feed it and to send it away.
    void addCare(const Container& page);
    virtual void call();
    // Asks the server to change the companion.
    template <class... A>
    void change(int request, const A&... arguments) {
        ask(request, {this, &CompanionUI::onChanged}, arguments...);
    }
    // Granted, it is asked for anew.
    void onChanged(const Value& result);
    // Its picture, of this size, about the middle of a place in the art.
    static Ref<PetImage> placeImage(Container& page, const char* holder, int width, int height);
    void addEvolution(const Ref<EvolutionPanel>& panel);

    // The pages stand under the tabs; what does not fit in scrolls.
    Ref<coe::ScrollPane> addPage(const Ref<DisplayObject>& page);
    void keepTabs(const Ref<coe::TabController>& tabs) { tabs_ = tabs; }

    const CompanionKind& kind_;

private:
    void onCompanion(const Value& companion);
    void onEvolved(const Value& result);
    void onDropped(coe::DragDropEvent& event);
    void feed();
    void evolve();
    // Whether the press was for the one that is shown: under a finger that holds on it may have become another one.
    bool isMeant() const { return companion().record() && pressedFor_ == rid_; }

    std::string rid_, pressedFor_;
    Value companion_;
    Ref<DisplayObject> place_;
    Ref<coe::TabController> tabs_;
    Ref<EvolutionPanel> evolution_;
};

}  // namespace ui
