#pragma once
#include <functional>
#include <string>
#include <vector>

#include "coe/Form.h"
#include "coe/Window.h"
#include "stage/base/Single.h"
#include "tooltip/CellSprite.h"

namespace ui {

using namespace stage;

// Asks the player for an item of one type out of the backpack.
class SelectItemDialog : public coe::Window, public Single<SelectItemDialog> {
public:
    using Chosen = std::function<void(const std::string& rid)>;

    // A type such as "pet" or "baoshi.gongji"; without definition ids all of it are allowed.
    void open(const std::string& prompt, const std::string& type, std::vector<std::string> allowed, Chosen chosen);
    // The item is chosen, and the dialog goes; or it stays for the next one.
    void onSelected(const std::string& rid);
    void onSelected2(const std::string& rid);
    // The server changed the number of an item.
    void updateUI(const std::string& rid, int count);
    void onPressKey(const std::string& pressed) override;

private:
    friend class Single<SelectItemDialog>;
    SelectItemDialog() : Window(false) {}
    void onMade() override;
    bool isMyAnswer(int message, const Value& list) override;
    void onItems(const Value& list);
    void fillCell(int index, const Value& item);

    Ref<coe::Form> iForm;
    Ref<tooltip::CellSprite> cells_;
    std::string type_, subType_;
    std::vector<std::string> allowed_;
    Chosen chosen_;
};

}  // namespace ui
