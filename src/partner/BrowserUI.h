#pragma once
#include "coe/Window.h"
#include "stage/base/Single.h"
#include "stage/device/Extension.h"

namespace partner {

using namespace stage;

// Web pages in the game: the device's own browser view, over the whole screen. It closes when the page leads to the
// recharge page without a query. A device without such a view opens the page outside of the game.
class BrowserUI : public coe::Window, public Single<BrowserUI> {
public:
    static bool isOpened() { return exists() && inst().isShowing(); }
    // An address that is given while the browser is open is loaded the next time.
    void open(const std::string& address);

    static std::string rechargePage();

    // The view as a native extension. It is called with "setViewPort" (x, y, width, height), "show", "hide" and
    // "load" (address), and sends the level "LOCATION_CHANGING" with each address that it is about to open.
    static constexpr const char* VIEW = "com.oramo.velmor.WebView";

protected:
    void onMade() override;
    void onShown() override;
    void onHide() override;

private:
    friend class Single<BrowserUI>;
    BrowserUI() : Window(false) {}
    void onStatus(StatusEvent& event);

    Ref<Extension> iWebView;
    std::string iURL;
};

}  // namespace partner
