#pragma once
#include "coe/Form.h"
#include "coe/Window.h"
#include "stage/base/Single.h"

namespace partner {

using namespace stage;

// Asks how much to recharge, in yuan.
class EnterMoneyUI : public coe::Window, public Single<EnterMoneyUI> {
public:
    using Chosen = Delegate<void(double amount, const Value& parameter)>;
    // Next to the pointer. Nothing is called when the player cancels.
    void open(const Chosen& callback, const Value& parameter = {});

protected:
    void onMade() override;

private:
    friend class Single<EnterMoneyUI>;
    EnterMoneyUI();
    void addAmounts(std::initializer_list<int> amounts);
    void onTyped();
    void choose(double amount);
    void close() { hide(); }

    Ref<coe::Form> iForm;
    Chosen callback_;
    Value parameter_;
};

}  // namespace partner
