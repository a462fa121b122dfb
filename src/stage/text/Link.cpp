/*
 * Tells links for the game from addresses to open by their prefix alone, which is matched in exact
 * case: "Event:x" goes to the device.
 */
#include "stage/text/Link.h"

#include "stage/device/Device.h"

namespace stage {

namespace {
constexpr std::string_view forGame = "event:";
}

std::string commandOf(std::string_view address) {
    return address.starts_with(forGame) ? std::string(address.substr(forGame.size())) : "";
}

void followLink(EventDispatcher& field, std::string_view address) {
    if (address.starts_with(forGame))
        field.dispatch(make<TextEvent>(TextEvent::LINK, commandOf(address)));
    else
        Device::inst().openAddress(std::string(address));
}

}  // namespace stage
