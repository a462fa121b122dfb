#pragma once
#include "coe/Form.h"
#include "stage/base/Single.h"
#include "ui/nation/NationDialog.h"

namespace ui::nation {

// Allots money of the treasury: to all ministers, generals or soldiers, or to one player. Closes at once.
class FaFangUI : public NationDialog, public Single<FaFangUI> {
    friend class Single<FaFangUI>;
    FaFangUI() : NationDialog("提示", "nation_title2") {}
    void build() override;
    void onTarget();
    void onOk() override;
    void allot(const std::string& target, int64_t amount);

    Ref<coe::Form> form_;
};

}  // namespace ui::nation
