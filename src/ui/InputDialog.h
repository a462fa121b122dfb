#pragma once
#include "coe/Form.h"
#include "coe/Window.h"

namespace ui {

using namespace stage;

// Asks for one or a few values. The caller gives it a title, fills the form once, and then only sets the
// values before each show(). The handler reads them and hides the dialog.
class InputDialog : public coe::Window {
public:
    coe::Form* form() const { return iForm.get(); }

    // OK, which calls the handler when nothing required is missing, and Cancel.
    void addDefaultActions(Delegate<void()> handler);
    void addCancelButton();

    // What the caller's handler needs to know; nothing for an unknown key.
    void setUserData(const std::string& key, const Value& value) { iUserData->set(key, value); }
    Value getUserData(const std::string& key) const { return iUserData->get(key); }
    Value removeUserData(const std::string& key);

protected:
    void onMade() override;
    void onShown() override;

private:
    void submitHandler();
    void cancelHandler() { hide(); }

    Ref<coe::Form> iForm;
    const Ref<Record> iUserData = new Record;
    Delegate<void()> handler_;
};

}  // namespace ui
