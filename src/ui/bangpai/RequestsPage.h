/*
 * Ties the table of applicants, the check box and the last answer together for one page.
 */
#pragma once
#include "coe/CheckBox.h"
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "ui/bangpai/ClanPage.h"

namespace ui {

// Who wants to join the clan.
class RequestsPage : public ClanPage {
public:
    RequestsPage() : ClanPage("shen_he_panel") {}
    void refresh() override;

protected:
    void onMade() override;

private:
    void onRequests(const Value& answer);
    void onRow(coe::ItemEvent& event);
    void onAutomatic();

    Ref<coe::GridView> table_;
    Ref<coe::CheckBox> automatic_;
    // Looked up by row index when a link is pressed.
    Value requests_;
};

}  // namespace ui
