/*
 * Shows a web page in a native view laid over the game, or hands it to the device when there is no
 * such view. open() only keeps the address and shows the window; onShown() then loads it. The view
 * reports each address it is about to open, and onStatus() uses that to close the window.
 */
#include "partner/BrowserUI.h"

#include "core/ports/GamePort.h"
#include "partner/ChannelSettings.h"
#include "stage/device/Device.h"

namespace partner {

using core::GamePort;

std::string BrowserUI::rechargePage() { return setting("hosts", "recharge") + "/fill.do"; }

void BrowserUI::onMade() {
    Window::onMade();
    const int width = GamePort::inst().screenWidth(), height = GamePort::inst().screenHeight();
    setSize(width, height);
    iWebView = Extension::create(VIEW);
    // Stays null where the extension cannot be made. open() checks for that, so the window is not
    // shown and the callbacks below may use the view unchecked.
    if (!iWebView) return;
    iWebView->call("setViewPort", {0, 0, width, height});
    iWebView->listen(StatusEvent::STATUS, {this, &BrowserUI::onStatus});
}

void BrowserUI::open(const std::string& address) {
    if (!iWebView) return Device::inst().openAddress(address);
    iURL = address;
    show();
}

void BrowserUI::onShown() {
    iWebView->call("show");
    iWebView->call("load", {iURL});
}

void BrowserUI::onHide() { iWebView->call("hide"); }

void BrowserUI::onStatus(StatusEvent& event) {
    // The whole address is compared, so the page that Oramo::payment() opens, with its "?gameId=",
    // does not close the window.
    if (event.level == "LOCATION_CHANGING" && event.code == rechargePage()) hide();
}

}  // namespace partner
