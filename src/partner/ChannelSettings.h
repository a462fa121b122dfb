#pragma once
#include <string>

#include "stage/base/Value.h"

namespace partner {

// What this build agreed with the store channels: their keys, and the hosts of web pages. The build takes them from
// a file like channels.json (-DCHANNELS=...); the practice world changes them.
stage::Record& channelSettings();

// Empty when nothing was agreed.
std::string setting(const std::string& channel, const std::string& key);

}  // namespace partner
