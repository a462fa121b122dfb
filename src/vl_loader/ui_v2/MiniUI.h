#pragma once
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"
#include "vl_loader/ILoaderUI.h"
#include "vl_loader/ui_v2/ScrollText.h"
#include "vl_loader/ui_v2/SlideBackground.h"

namespace vl_loader::ui_v2 {

// The loader's screens: a picture, a bar at the bottom with its text above, and stories between.
class MiniUI : public ILoaderUI {
public:
    void init() override;
    void showWait(const std::string& text) override;
    void closeWait() override;
    void startProgress(const std::string& text) override;
    void setProgress(int percent, const std::string& text) override;
    void endProgress() override;
    void dispose() override;

private:
    void makePanels();

    Ref<SlideBackground> background_;
    Ref<Clip> loadingPanel_, waitPanel_;
    Clip *bar_ = nullptr, *spinner_ = nullptr;
    TextField* title_ = nullptr;
    Ref<ScrollText> scrollText_;
};

}  // namespace vl_loader::ui_v2
