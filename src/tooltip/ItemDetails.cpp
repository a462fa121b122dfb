/*
 * Lays out the texts of an item as named lines of a form. Each onMade() builds its lines once and
 * in their final order; fill() then replaces the texts by name and hides the lines that have
 * nothing to say. Positions are right only after updateLayout(), so whatever depends on them, such
 * as top(), the sign of worn items and the spacer of ThingDetails, comes after it. Both kinds of
 * form leave room at the right for ItemCorner, which ItemPanel lays over them.
 */
#include "tooltip/ItemDetails.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/thing/Pet.h"
#include "tooltip/ItemPanel.h"

namespace tooltip {

using coe::CoeConfig;
using core::SwfLib;
using core::Texts;

namespace {

constexpr uint32_t nameColor = 0x00FF00, valueColor = 0xFF9900, descriptionColor = 0xCCCCCC, powerColor = 0xFFFF00;
constexpr int forPets = 11;  // as the faction that can use it

uint32_t colorOf(bool fulfilled) { return fulfilled ? ItemPanel::COMMON_COLOR : ItemPanel::FAILED_COLOR; }

}  // namespace

int tipWidth() {
    if (CoeConfig::RES_SUFFIX == coe::SCREEN_1280x720) return 500;
    return CoeConfig::RES_SUFFIX.starts_with("_960x") ? 400 : 320;
}

int itemPanelWidth() { return CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? 300 : tipWidth(); }

void makePlain(coe::Form& form) {
    form.setLineBackground({});
    form.setLinePaddingH(0);
    form.setLinePaddingV(0);
    form.setLineMargin(0);
}

void ItemDetails::onMade() {
    Form::onMade();
    makePlain(*this);
    addName();
}

void ItemDetails::addName() {
    addText("name", width_, {}, nameColor, Align::left, MULTILINE_TEXT | HTML_TEXT);
    newLine();
    addSeparator("name_sep", Align::left);
}

// The name is the handle by which fillBlock() hides the separator; one added with an empty name
// stays in view for good.
void ItemDetails::addSeparator(const std::string& name, Align align) {
    addObject(name, width_, SwfLib::createObject("分割线", "ui_common"), align);
}

void ItemDetails::addBlock(const std::string& name, uint32_t color) {
    addText(name, width_, {}, color, Align::left, MULTILINE_TEXT);
}

void ItemDetails::addDescription() {
    newLine();
    addSeparator("desc_sep");
    newLine();
    addBlock("desc", descriptionColor);
}

// The text is set even when it is empty, so nothing of the previous item remains. With an empty
// "tz" its separator and title vanish along with the block.
void ItemDetails::fillBlock(const std::string& name, const std::string& text, std::initializer_list<const char*> others,
                            bool markup) {
    setText(name, text, markup);
    setLineVisible(name, !text.empty());
    for (const char* other : others) setLineVisible(other, !text.empty());
}

// A name that wraps pushes the separator down, so this differs from item to item and has to be
// read after fill().
double ItemDetails::top() const {
    const DisplayObject* line = getItemDisplayObject("name_sep");
    return line->y() + line->height();
}

void EquipDetails::onMade() {
    // The base class adds the name and its separator first, so they stand above all that follows.
    ItemDetails::onMade();
    newLine();
    addObject("stars", {}, stars_ = make<coe::StarSprite>());
    newLine(true, 4);
    addValue("tips_text44", "power", powerColor);
    setTextColor("power", powerColor);
    newLine(true, 2);
    addValue("tips_text1", "type");
    newLine();
    addValue("tips_text2", "use_fct");
    newLine();
    addValue("tips_text3", "use_lvl");
    newLine();
    addValue("tips_text4", "naijiu");
    newLine();
    addSeparator({});
    newLine();
    addCap(Texts::text("tips_text5"));
    newLine();
    addBlock("basic", valueColor);
    newLine();
    addCap(Texts::text("tips_text6"), CoeConfig::FORM_CAPTION_COLOR, "fujia_title");
    newLine();
    addBlock("fujia", valueColor);
    newLine();
    addCap(Texts::text("tips_text7"), CoeConfig::FORM_CAPTION_COLOR, "emb_title");
    addObject("emb_state", {}, sockets_ = SwfLib::createObject<Clip>("镶孔状态", "ui_common"));
    newLine(true, 2);
    addBlock("emb", valueColor);
    newLine();
    addSeparator("tz_sep");
    newLine();
    addCap(Texts::text("tips_text41"), CoeConfig::FORM_CAPTION_COLOR, "tz_title");
    newLine();
    addBlock("tz", CoeConfig::FORM_TEXT_COLOR);
    addDescription();
    // Added to the sprite and not to a line of the form, so the layout doesn't move it; fill() has
    // to place it.
    wornSign_ = SwfLib::createObject("已装备", "ui_common");
    add(wornSign_);
}

void EquipDetails::addValue(const char* caption, const std::string& name, uint32_t captionColor) {
    addCap(Texts::text(caption), captionColor);
    addText(name, CoeConfig::SMALL_FONT_SIZE * 10);
}

void EquipDetails::fill(const ItemFacts& item) {
    const int tier = item.qualityTier();
    std::string name = item.name();
    const List* sets = item.detail->list("tz");
    // The name is markup already, while the names of sets are plain text, so only these are
    // encoded before they are joined.
    for (size_t i = 0; sets && i < sets->size(); ++i)
        name += "·" + game::UtilsStr::encodeHTML(sets->get(i)["na"].str());
    setTextColor("name", ItemPanel::PZ_COLOR[tier]);
    setText("name", name + "·" + ItemFacts::qualityName(tier), true);
    fillBlock("desc", item.description(), {"desc_sep"}, true);

    const int stars = item.detail->integer("xj");
    stars_->setStarCount(stars);
    setLineVisible("stars", stars != 0);
    // The detail's power goes before the definition's, and "0" stands in when neither has one.
    setText("power", item.detail->str("pow", item.def->str("pow", "0")));
    setText("type", item.typeName());
    fillNeeds(item);

    setText("basic", item.basicAttributes());
    fillBlock("fujia", item.extraAttributes(), {"fujia_title"});
    fillSockets(item);
    fillBlock("tz", item.sets(), {"tz_sep", "tz_title"}, true);

    // The length of the name decides where the separator ends up, so the layout has to be done
    // before the sign is placed by it.
    updateLayout();
    wornSign_->setVisible(item.detail->flag("puton"));
    const DisplayObject* line = getItemDisplayObject("name_sep");
    constexpr double usual = 90;
    // Flush with the right end of the separator and never over the corner. With the separator at
    // 30, 2 high, and a corner of 100, the larger of 120 and 132 puts the sign at 132.
    wornSign_->setPosition(line->x() + line->width() - wornSign_->width(),
                           std::max(line->y() + usual, top() + ItemCorner::cornerHeight()));
}

// Shows who can use the item and from which level, in the failed colour where the player doesn't
// qualify. Without a faction anyone may use it, and use_sex isn't looked at.
void EquipDetails::fillNeeds(const ItemFacts& item) {
    mv::Player& player = mv::Player::inst();
    const int faction = item.def->integer("use_fct"), sex = item.def->integer("use_sex");
    const int level = item.levelNeeded();
    std::string who = Texts::text(faction == forPets ? "pet" : "tips_text8");
    bool mayUse = true, strongEnough = level <= player.level();
    // The pet's level counts here, not the player's; without a pet the level shows as not reached.
    if (faction == forPets) {
        strongEnough = player.pet() && level <= player.pet()->data()->integer("lvl");
    } else if (faction) {
        who = Texts::g["faction_names"][faction].str();
        if (sex) who += Texts::text(sex == 1 ? "male" : "female");
        mayUse = faction == player.faction() && (!sex || sex == player.sex());
    }
    setText("use_fct", who);
    setTextColor("use_fct", colorOf(mayUse));
    setText("use_lvl", std::to_string(level));
    setTextColor("use_lvl", colorOf(strongEnough));

    // At 20 of 100 the value already has the failed colour, at 21 not yet.
    constexpr int worn = 20;
    const int durability = item.durability();
    setText("naijiu", std::to_string(durability) + "/100");
    setTextColor("naijiu", colorOf(durability > worn));
}

void EquipDetails::fillSockets(const ItemFacts& item) {
    const std::string gems = item.gems();
    const int open = item.detail->integer("embc"), links = item.detail->integer("ltc");
    setText("emb", gems);
    setLineVisible("emb", !gems.empty());
    // The clip with the sockets is on the title's line, so open sockets keep that line in view
    // even when there is no gem to list below it.
    setLineVisible("emb_title", !gems.empty() || open > 0);
    sockets_->setVisible(open > 0);
    for (int i = 0; i < 4; ++i) {
        auto* socket = sockets_->need<Clip>("e" + std::to_string(i));
        // With embc at 2, e0 and e1 are visible and e2 and e3 hidden; the second frame marks a
        // socket with a gem.
        socket->setVisible(i < open);
        socket->gotoAndStop(item.detail->get("ems")[i].truthy() ? 2 : 1);
    }
    // The first ltc links get the second frame: with 2 these are link0 and link1. The others are
    // set back to the first, since the clip is used again for the next item.
    for (int i = 0; i < 3; ++i) sockets_->need<Clip>("link" + std::to_string(i))->gotoAndStop(links > i ? 2 : 1);
}

void ThingDetails::onMade() {
    ItemDetails::onMade();
    newLine();
    addCap(Texts::text("tips_text1"))->addText("type", 210);
    newLine();
    addBlock("etc", nameColor);
    newLine();
    // An empty sprite whose height fill() uses to push the description down.
    addObject("room", {}, room_ = make<coe::UISprite>());
    addDescription();
}

void ThingDetails::fill(const ItemFacts& item) {
    std::string name = item.name();
    if (item.detail->flag("gid"))
        name += "(" + game::UtilsStr::encodeHTML(core::Defs::getString("god", item.detail->str("gid"), "name")) + ")";
    setText("name", name, true);
    fillBlock("desc", item.description(), {"desc_sep"}, true);
    setText("type", item.typeName());
    fillBlock("etc", item.uses(), {});
    // What follows is as wide as the panel, so it begins below the corner.
    setLineVisible("room", true);
    // The first layout only finds out where the spacer's line falls. It has to be visible for
    // that, as the previous item may have hidden it.
    updateLayout();
    // With top() at 40, a corner of 110 and the spacer at 90, 60 are missing and become its
    // height. At 160 the result is -10, the texts already reach below the corner, and the line is
    // hidden.
    const double missing = top() + ItemCorner::cornerHeight() - room_->y();
    if (missing > 0)
        room_->setHeight(missing);
    else
        setLineVisible("room", false);
    // Moves the description to where the new height, or the hidden line, puts it.
    updateLayout();
}

}  // namespace tooltip
