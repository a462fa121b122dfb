#pragma once
#include "coe/RichTextArea.h"
#include "stage/base/Single.h"
#include "ui/Pager.h"
#include "ui/PanelScreen.h"

namespace ui::nation {

// What has happened in the nation, page by page.
class ChaXunUI : public PanelScreen, public Single<ChaXunUI> {
public:
    // Back to the first page.
    void reflush();

private:
    friend class Single<ChaXunUI>;
    ChaXunUI() : PanelScreen("nation", "查询对话框") { setDragAnywhere(true); }
    void build() override;
    void refresh() override { reflush(); }
    void askPage();
    bool isMyAnswer(int message, const Value& page) override;
    void onPage(const Value& page);

    Ref<coe::RichTextArea> text_;
    Ref<Pager> pager_;
};

}  // namespace ui::nation
