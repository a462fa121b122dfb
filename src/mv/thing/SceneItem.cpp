/*
 * Shows an item on the ground or the marker of a buried treasure, and decides what picking it
 * does. One flag of the record, read by isMarker(), splits both looks and behaviour. onCreate()
 * puts an animation or an icon beneath the label. pick() asks the server for a plain item, but for
 * a marker it opens a dialogue whose text markerState() builds from the burial time, the clock and
 * the owner's id.
 */
#include "mv/thing/SceneItem.h"

#include <algorithm>
#include <cctype>
#include <string_view>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "game/world/JtSprite.h"
#include "game/world/WorldBase.h"
#include "mv/Player.h"
#include "mv/addin/ItemIconImpl.h"
#include "mv/addin/LabelImpl.h"
#include "mv/ports/NpcPort.h"
#include "stage/base/Numbers.h"

namespace mv {

using core::Texts;

namespace {

// Whether a UBB tag, without its brackets, only gives or ends a colour.
bool isColor(std::string_view tag) {
    if (tag == "/color") return true;
    constexpr std::string_view start = "color=";
    // Only signs "#", letters and digits may follow, so "color=#ff0000" passes and "color=red
    // size=40" fails at the space.
    return tag.starts_with(start) && std::all_of(tag.begin() + start.size(), tag.end(),
                                                 [](unsigned char sign) { return sign == '#' || std::isalnum(sign); });
}

// Who buried a treasure chose his name himself: it may have a colour, but no links and no pictures.
std::string onlyColored(std::string_view name) {
    std::string result;
    for (size_t at = 0; at < name.size(); ++at) {
        if (name[at] != '[') {
            result += name[at];
            continue;
        }
        const size_t end = name.find(']', at);
        // A bracket that is never closed is dropped alone and the text after it stays: "a[b"
        // becomes "ab".
        if (end == std::string_view::npos) continue;
        // Other tags vanish but the words between them stay: "[url=x]Bo[/url]" becomes "Bo".
        if (isColor(name.substr(at + 1, end - at - 1))) result += name.substr(at, end - at + 1);
        at = end;
    }
    return result;
}

std::string waiting(const char* text, int seconds) { return Texts::text(text, game::Utils::getTimeName(seconds)); }

}  // namespace

Ref<game::Label> SceneItem::createLabel() { return make<LabelImpl>(); }
Ref<game::ItemIcon> SceneItem::createItemIcon() { return make<ItemIconImpl>(); }

void SceneItem::onMade() {
    SceneItemBase::onMade();
    // Comes after the base call, so no filter set there stays on the icon.
    iIcon->setFilters({});
}

void SceneItem::onCreate() {
    iLabel->setVisible(!isMarker());
    if (isMarker()) {
        iLabel->setText(data()->str("una"));
        iAnimation->create("effect/item/tanbao");
        addAt(iAnimation, 0);
    } else {
        iLabel->setText(core::Defs::getString("item", iDefId, "name"));
        iIcon->setSrc(world()->getResourcePath(iDefId));
        addAt(iIcon, 0);
    }
}

void SceneItem::pick() {
    if (!isMarker()) return core::GameLine::inst().client().sendRequest(core::CsKeys::QCMD_PICK_ITEM, name());
    // The record is made up here, as a list with the marker's text as its one entry.
    NpcPort::inst().talk(makeRecord({{"ws", makeList({makeRecord({{"cmt", markerState()}})})}}));
}

// For an hour the owner can dig it up unused, then take what it has become; half an hour later all others can.
std::string SceneItem::markerState() const {
    constexpr int ripe = 3600, free = ripe + 1800;
    // The clock counts milliseconds, the burial time seconds.
    const int age = whole(game::Timers::time() / 1000 - data()->num("time"));
    const bool owner = data()->str("uid") == Player::inst().id();
    std::string wait, command, link;
    // A stranger who comes after 5000 seconds waits another 400 and gets no link. From 5400 on he
    // falls through to the next branch, as his age is then above `ripe` too.
    if (!owner && age < free) {
        wait = waiting("tan_bao_text6", free - age);
    } else if (age > ripe) {
        command = "tanbao_gain";
        link = Texts::text(owner ? "tan_bao_text4" : "tan_bao_text3");
    } else {
        // Only the owner gets here, up to and including second 3600. After 600 seconds he reads
        // that 3000 are left.
        command = "tanbao_cancel";
        link = Texts::text("tan_bao_text5");
        wait = waiting("tan_bao_text7", ripe - age);
    }
    std::string state = onlyColored(data()->str("una")) + Texts::text("tan_bao_text2") + "\n" + wait;
    // The link carries the command and this thing's name. An empty link means that there is
    // nothing to do yet but wait.
    if (!link.empty()) state += "\n[url=event:" + command + " " + name() + "]" + link + "[/url]";
    return state;
}

}  // namespace mv
