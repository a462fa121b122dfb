#pragma once
#include "coe/RichTextField.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/main/TouchRequest.h"

namespace ui {

using namespace stage;

// What can be done with a corpse.
class CorpseUI : public Screen, public Single<CorpseUI> {
public:
    // Asks the server; its answer shows the window.
    void open(const std::string& name);

private:
    friend class Single<CorpseUI>;
    CorpseUI() : Screen("ui_common", true, STYLE_RIGHT) {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void onCorpse(Event& event);
    void onRefusal(Event& event);
    void onLink(TextEvent& event);

    Value corpse_;
    const Ref<TouchRequest> request_ = make<TouchRequest>();
    Ref<coe::RichTextField> text_;
};

}  // namespace ui
