#pragma once
#include "coe/ScrollPane.h"
#include "ui/bangpai/ClanPage.h"

namespace ui {

// What has happened in the clan.
class LogsPage : public ClanPage {
public:
    LogsPage() : ClanPage("日志") {}
    void refresh() override;

protected:
    void onMade() override;

private:
    void onLogs(const Value& answer);

    Ref<TextField> text_;
    Ref<coe::ScrollPane> pane_;
};

}  // namespace ui
