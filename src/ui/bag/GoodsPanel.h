#pragma once
#include <string>

#include "coe/Form.h"
#include "core/Asking.h"
#include "tooltip/CellSprite.h"

namespace ui {

using namespace stage;

// Beside the backpack: so many of one item for somebody else. The item is the one tapped in the backpack.
class GoodsPanel : public Sprite, protected core::Asking {
public:
    void setItem(const Value& item);

protected:
    // The keys of its texts.
    struct Keys {
        const char *receiver, *hint, *count, *deal;
    };
    explicit GoodsPanel(Keys texts) : texts_(texts) {}
    void onMade() override;
    // Tells the backpack what is left when the server has agreed.
    void onDealt(const Value& result);
    void showReceiver(const std::string& name) { iForm->setText("receiver", name); }
    virtual void deal(const std::string& rid, int64_t count) = 0;

private:
    void onAll();
    void onDeal();
    void onClose();

    const Keys texts_;
    Value item_;
    Ref<coe::Form> iForm;
    Ref<tooltip::CellSprite> cell_;
};

// Gives to a player or an NPC. Items can also be dropped on it.
class GiveItemPanel : public GoodsPanel {
public:
    static constexpr int TO_USER = 0, TO_NPC = 1;

    GiveItemPanel() : GoodsPanel({"zeng_song_text3", "zeng_song_text2", "zeng_song_text1", "zeng_song_text4"}) {}
    void setReceiver(const std::string& id, const std::string& name, int kind = TO_USER);

private:
    void onMade() override;
    void onDropped(Event& event);
    void deal(const std::string& rid, int64_t count) override;

    std::string receiver_;
    int kind_ = TO_USER;
};

// Sells to an NPC.
class SellToNPCPanel : public GoodsPanel {
public:
    SellToNPCPanel() : GoodsPanel({"sell_text2", "sell_text3", "sell_text1", "sell_text4"}) {}
    void setReceiver(const std::string& id, const std::string& name);

private:
    void deal(const std::string& rid, int64_t count) override;

    std::string receiver_;
};

}  // namespace ui
