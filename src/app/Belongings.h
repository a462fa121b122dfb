#pragma once
#include "core/Asking.h"
#include "stage/base/Single.h"

namespace app {

using namespace stage;

// Knows when something has changed that belongs to the player, by his own deals or not. The windows that are open hear
// of it here, whoever asked for the change.
class Belongings : public Object, public core::Asking, public Single<Belongings> {
protected:
    void onMade() override;

private:
    friend class Single<Belongings>;
    Belongings() = default;
    void onAnswered(const Answered& answered);
    void onState(const Value& state);
    void onChanged();

    std::string worth_;
};

}  // namespace app
