#pragma once
#include "core/Asking.h"
#include "stage/base/Single.h"

namespace app {

using namespace stage;

// Keeps the player's clan id, whichever screen he joins, founds or leaves one by, and offers him invitations.
class ClanHandler : public Object, public core::Asking, public Single<ClanHandler> {
protected:
    void onMade() override;

private:
    friend class Single<ClanHandler>;
    ClanHandler() = default;
    void onInvited(const Value& invitation);
};

}  // namespace app
