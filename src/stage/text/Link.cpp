#include "stage/text/Link.h"

#include "stage/device/Device.h"

namespace stage {

void followLink(EventDispatcher& field, std::string_view address) {
    constexpr std::string_view game = "event:";
    if (address.starts_with(game))
        field.dispatch(make<TextEvent>(TextEvent::LINK, std::string(address.substr(game.size()))));
    else
        Device::inst().openAddress(std::string(address));
}

}  // namespace stage
