/*
 * Decodes the embedded settings at the first call and keeps them for the whole run. All callers
 * share that one record, so a change made through channelSettings() shows in every later
 * setting().
 */
#include "partner/ChannelSettings.h"

#include "game/json/JSONrev.h"
#include "stage/base/Embedded.h"

EMBEDDED_FILE(velmor_channels, CHANNELS_FILE);

namespace partner {

stage::Record& channelSettings() {
    static const stage::Value settings = game::JSONrev::decode(std::string_view(velmor_channels, velmor_channels_end));
    return *settings.record();
}

std::string setting(const std::string& channel, const std::string& key) {
    return channelSettings().get(channel)[key].str();
}

}  // namespace partner
