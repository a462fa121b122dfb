#pragma once
#include "coe/Form.h"
#include "coe/ValueBar.h"
#include "coe/Window.h"
#include "game/update/ResourceUpdater.h"
#include "stage/base/Single.h"

namespace ui {

using namespace stage;

// Fetches the resources of high levels once the player wants to travel to a scene that needs them. Closing the window
// ends the download; the next one goes on from there.
class DelayDownloaderUI : public coe::Window, public Single<DelayDownloaderUI> {
public:
    // Whether the scene belongs to those resources.
    static bool isDeferred(const std::string& id);
    // Whether the scene can be entered with what is installed.
    static bool hasScene(const std::string& id);
    // Asks the player first, and once more where data may cost money.
    static void open();

private:
    friend class Single<DelayDownloaderUI>;
    DelayDownloaderUI() : Window(false) {}
    void onMade() override;
    void onShown() override;
    void onHide() override;

    void onVersionChecked();
    void onProgress(ProgressEvent& progress);
    void onComplete();
    void onError(ErrorEvent& error);
    void onLater();
    void end(const std::string& message);

    Ref<coe::Form> iForm;
    Ref<coe::ValueBar> iBar;
};

}  // namespace ui
