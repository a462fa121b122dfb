#pragma once
#include "coe/Form.h"
#include "coe/RichTextField.h"
#include "coe/ScrollPane.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/main/TouchRequest.h"

namespace ui {

using namespace stage;

// What a person of the scene says and offers.
class NPCInfoUI : public Screen, public Single<NPCInfoUI> {
public:
    // Asks the server; its answer shows the window.
    void open(const std::string& rid);

private:
    friend class Single<NPCInfoUI>;
    NPCInfoUI() : Screen("ui_common", false) {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void onHide() override;

    void addForm();
    void placeButtons();
    double mostHeight() const;
    void layOut();
    void keepOnScreen();
    void showHints();

    void onNpc(Event& event);
    void onOperations(Event& event);
    void showNpc(const Ref<Record>& npc);
    void onResult(Event& event);
    void onLink(TextEvent& event);
    void runOperation(const std::string& index);
    void onTalkTapped();

    std::string rid() const { return npc_->str("rid"); }
    std::string name() const { return npc_->str("name"); }
    // The definition of the NPC.
    std::string definition() const;

    Ref<Record> npc_ = make<Record>();
    std::string asked_;  // who was asked last, and when
    double askedAt_ = 0;
    const Ref<TouchRequest> request_ = make<TouchRequest>();
    Ref<Sprite> panel_;
    DisplayObject *sheet_ = nullptr, *iconFrame_ = nullptr;
    Ref<coe::RichTextField> text_;
    Ref<coe::ScrollPane> words_;  // as much of the text as the screen has room for
    Ref<coe::UILoader> portrait_;
    Ref<coe::Form> form_;
};

}  // namespace ui
