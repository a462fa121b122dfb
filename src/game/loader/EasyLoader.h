#pragma once
#include <vector>

#include "game/loader/LoaderExt.h"

namespace game {

// Loads with one call. The callback comes once, when all is loaded or has failed; what failed has no
// content but an error. Whoever waits is kept alive.
class EasyLoader {
public:
    using Loaders = std::vector<Ref<LoaderExt>>;

    static void load(const std::string& url, const Ref<Record>& props, const Delegate<void(LoaderExt&)>& callback);
    // All at the same time; the loaders come in the order of the addresses.
    static void loadMultiple(const std::vector<std::string>& urls, const Ref<Record>& props,
                             const Delegate<void(const Loaders&)>& callback);
};

}  // namespace game
