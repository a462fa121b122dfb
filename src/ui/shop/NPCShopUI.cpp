/*
 * Shows a square grid of goods whose ids come from the caller, while the server is asked only for
 * the player's money. open() stores the goods and reopens, build() sizes the window around its
 * form, and refresh() fills the cells. The money text is kept in money_ and is written anew by an
 * answer with items, a refresh or a purchase.
 */
#include "ui/shop/NPCShopUI.h"

#include <cmath>

#include "coe/CoeAssets.h"
#include "coe/UILoader.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "game/world/WorldEvent.h"
#include "mv/World.h"
#include "stage/base/Numbers.h"
#include "ui/items.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using core::Texts;
using tooltip::CellSprite;

void NPCShopUI::onMade() {
    Screen::onMade();
    hearAnswer(CsKeys::ACMD_MY_ITEMS, CsKeys::QCMD_MY_ITEMS, {this, "money", [this](const Value& list) {
                                                                  money_ =
                                                                      game::Utils::formatPrice(list["money"].str("0"));
                                                                  showMoney();
                                                              }});
    mv::World::inst().listen(game::WorldEvent::LOAD_SCENE_COMPLETE, {this, &NPCShopUI::closeEventHandler});
}

void NPCShopUI::build() {
    const bool large = CoeConfig::RES_SUFFIX == coe::SCREEN_1280x720;
    const int side = large ? 3 : 5;
    constexpr double margin = 16, titleRoom = 44;
    Ref<DisplayObject> background = core::SwfLib::createObject("Mobile内容背景new", "ui_common");
    Ref<DisplayObject> title = core::SwfLib::createObject("tt购买物品", "ui_common");
    Ref<DisplayObject> close = coe::CoeAssets::createObject("窗口关闭按钮mobile");
    cells_ = make<CellSprite>(CellSprite::CSS_HAND_CURSOR);
    cells_->create(side, side, large ? 12 : 5, large ? 12 : 5);
    iForm = make<coe::Form>();
    iForm->setLineBackground("");
    iForm->setPosition(margin, titleRoom);
    iForm->addObject("cells", {}, cells_, Align::center);
    iForm->newLine();
    iForm->addCap(Texts::text("suo_chi_yin_liang"))->addText("money", CoeConfig::SMALL_FONT_SIZE * 8);
    iForm->updateLayout();
    // The window is sized by the form, so this must follow updateLayout(). A form 300 wide gives
    // 300 + 2 * 16 = 332, and a title 100 wide then starts at 116.
    setSize(iForm->formWidth() + 2 * margin, iForm->formHeight() + titleRoom + margin);
    background->setWidth(getWidth());
    background->setHeight(getHeight());
    title->setPosition(std::floor((getWidth() - title->width()) / 2), 8);
    close->setPosition(getWidth() - 10, 10);
    closeWith(close.get());
    for (const Ref<DisplayObject>& part : {background, Ref<DisplayObject>(iForm), title, close})
        contentPane()->add(part);
    addBoxBehind(*iForm, *cells_);
    setCenterPosition();
}

void NPCShopUI::open(const std::string& npcId, const Value& definitions) {
    npcId_ = npcId;
    goods_ = definitions;
    reopen();
}

void NPCShopUI::refresh() {
    // Runs over the cells and not over the goods, so that cells without an id are cleared of what
    // an earlier NPC sold.
    for (int i = 0; i < cells_->count(); ++i) {
        const std::string id = goods_[i].str();
        if (id.empty())
            cells_->clearCell(i);
        else
            cells_->setCell(i, id, {}, makeRecord({{"rid", id}, {"def", core::Defs::getDef("item", id)}}),
                            tooltip::FOR_SALE);
    }
    // Before the first answer there is no amount to show, so it is asked for; later a refresh
    // makes do without a request.
    if (money_.empty()) return renew();
    money_ = moneyText();
    showMoney();
}

// Only for the money, which comes with every list of items.
void NPCShopUI::renew() { ask(CsKeys::QCMD_MY_ITEMS, {}, "tianshen", "", 1, 1); }

void NPCShopUI::onBuy(const std::string& definition, int64_t count, double price) {
    const auto total = whole64(static_cast<double>(count) * price);
    // The total is captured by value, so each answer pays for its own purchase. moneyText() is
    // read after payMoney(), and the form may only be touched once it is built.
    const auto bought = [this, total](const Value& result) {
        if (result["code"].integer() != 0) return;
        payMoney(total);
        money_ = moneyText();
        if (built()) showMoney();
    };
    askUncovered(CsKeys::QCMD_BUY_ITEM_FROM_NPC, {this, "bought", bought}, npcId_, definition, count);
}

// Null before the window is built, when there are no cells to search, and for a definition that no
// cell holds.
DisplayObject* NPCShopUI::getGrid(const std::string& definition) {
    const int cell = built() ? cells_->findCellById(definition) : -1;
    return cell < 0 ? nullptr : cells_->getImageSprite(cell);
}

}  // namespace ui
