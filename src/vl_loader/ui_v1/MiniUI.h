#pragma once
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"
#include "vl_loader/ILoaderUI.h"
#include "vl_loader/ui_v1/PopTexts.h"
#include "vl_loader/ui_v1/SlideBackground.h"

namespace vl_loader::ui_v1 {

// The older screens, for libraries that hold only those: one panel is the bar and the busy sign.
class MiniUI : public ILoaderUI {
public:
    void init() override;
    void showWait(const std::string& text) override;
    void closeWait() override { bar_->stop(); }
    void startProgress(const std::string& text) override;
    void setProgress(int percent, const std::string& text) override;
    void endProgress() override;
    void dispose() override;

private:
    Ref<SlideBackground> background_;
    Ref<Clip> loadingPanel_;
    Clip* bar_ = nullptr;
    TextField* text_ = nullptr;
    Ref<PopTexts> popTexts_;
};

}  // namespace vl_loader::ui_v1
