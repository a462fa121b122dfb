/*
 * Sets up a player and a grid of cells, requests the role's items over the line client, and fills
 * the grid from the reply. The constructor returns once items are there, so a test can start with
 * look to tap one, then tip to get what opened.
 */
#pragma once
#include "core/Defs.h"
#include "core/GameLine.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"

namespace test {

// A player's bag on the screen, filled by the practice servers; taps show what is in it.
struct Bag : Play, Resources {
    explicit Bag(int width = 1280, int height = 720, int openType = 1) : Play(width, height) {
        using core::CsKeys;
        stage::Record& player = *mv::Player::inst().data();
        for (auto [key, value] : {std::pair("id", stage::Value(role().id)), {"faction", 1}, {"sex", 1}, {"lvl", 12}})
            player.set(key, value);
        cells->create(5, 6);
        cells->setPosition(20, 20);
        put(cells);
        core::SocketClient& client = core::GameLine::inst().client();
        // Listens before asking, so that the reply cannot be missed. openType is copied, as later
        // replies may come when the constructor is long done.
        client.addACmdListener(CsKeys::ACMD_MY_ITEMS, {cells.get(), "fill", [=, this](stage::Event& event) {
                                                           fill(static_cast<core::XDataEvent&>(event).data, openType);
                                                       }});
        client.sendRequest(CsKeys::QCMD_MY_ITEMS, "", "", 0, 100);
        // Ends with the first item, so the role must own at least one.
        until([this] { return cells->itemCount() > 0; });
        settle();
    }

    void fill(const stage::Value& list, int openType) {
        if (!list["type"].str().empty()) return;  // another screen asked for it
        // An item's index in the list is its cell. Indices without a record leave their cell as it
        // was, and entries beyond the grid are passed over.
        for (int i = 0; i < cells->count(); ++i) {
            stage::Record* item = list["items"][i].record();
            if (!item) continue;
            item->set("def", core::Defs::getDef("item", game::Utils::getIdFromRid(item->str("rid"))));
            item->set("owner", role().id);
            const int count = item->integer("count");
            // A single item gets no number; a count of 12 shows "12".
            cells->setCell(i, item->str("rid"), count > 1 ? std::to_string(count) : "", item, openType);
        }
    }
    // A tap on the item, and what the servers say of it.
    void look(const std::string& rid) {
        // Closes what an earlier tap opened, lest tip return that. The rid must be in the grid,
        // since its cell gives the place to tap.
        tooltip::TooltipManager::inst().hide();
        const stage::Point at = cells->getCellPosition(cells->findCellById(rid), true);
        tap(at.x + 10, at.y + 10);
        settle();
    }

    // What is shown beside the tap; null for nothing.
    stage::DisplayObject* tip() {
        coe::WindowManager& windows = coe::WindowManager::inst();
        // Looks at the topmost window only: a tip beneath another kind of window counts as
        // nothing.
        auto* top = windows.count() ? windows.at(windows.count() - 1) : nullptr;
        return dynamic_cast<tooltip::TipWindow*>(top);
    }

    const stage::Ref<tooltip::CellSprite> cells =
        stage::make<tooltip::CellSprite>(tooltip::CellSprite::CSS_HAND_CURSOR);
};

}  // namespace test
