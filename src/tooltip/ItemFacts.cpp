/*
 * Turns the records about an item into the words and numbers that tips show. The constructor
 * settles which definition holds and what its id is; the other methods only read, mostly weighing
 * the detail against the definition. The blocks join their lines with line breaks and stay empty
 * when there is nothing to tell, by which ItemDetails hides their lines. Some results are markup
 * and others plain text, and the caller has to pass them on accordingly.
 */
#include "tooltip/ItemFacts.h"

#include <algorithm>

#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "tooltip/ItemPanel.h"

namespace tooltip {

using core::Defs;
using core::Texts;
using game::Utils;
using game::UtilsStr;

namespace {

constexpr const char* indent = "    ";

std::string nameIn(const char* table, const std::string& key) { return Texts::g[table][key].str(key); }

// The break goes before a line and not after it, so a block without lines remains an empty string.
void addLine(std::string& lines, const std::string& line) {
    if (!lines.empty()) lines += '\n';
    lines += line;
}

// What the server adds to an attribute has the attribute's key with "p_" or "x_" before it.
struct Attribute {
    const char *key, *label;
};

}  // namespace

std::string attributeName(const std::string& key) { return nameIn("attr_names", key); }

// The detail counts as an answer only if it is a record other than the item's: ItemWin passes the
// item itself as its detail when it doesn't ask the server.
ItemFacts::ItemFacts(const Value& item, const Value& definition, const Value& detail)
    : item(item), answered_(detail.record() && detail.record() != item.record()) {
    const std::string rid = item["rid"].str();
    // The first definition that isn't empty wins: the one given, then the item's own. After these
    // comes the one found by the id in rid, and without a rid the item is taken for a definition
    // itself.
    for (const Value& known : {definition, item["def"]})
        if (def->size() == 0 && known.record()) def = known.record();
    if (def->size() == 0) {
        if (!rid.empty())
            def = Defs::getDef("item", UtilsStr::getIdFromRid(rid));
        else if (item.record())
            def = item.record();
    }
    defId = rid.empty() ? def->str("id") : UtilsStr::getIdFromRid(rid);
    // Without a detail the empty record from the header stays, so the methods can read it without
    // a check for null.
    if (detail.record()) this->detail = detail.record();
}

std::string ItemFacts::mainType() const { return Utils::getItemMainType(def->str("type")); }

// Decides in ItemPanel between EquipDetails and ThingDetails.
bool ItemFacts::isEquipment() const {
    const std::string main = mainType();
    return main == "bingqi" || main == "fangju";
}

std::string ItemFacts::typeName(std::string_view type) {
    const std::string sub = Utils::getItemSubType(type);
    const std::string main = nameIn("item_types", Utils::getItemMainType(type));
    return sub.empty() ? main : main + "·" + nameIn("item_types", sub);
}

// The result lies within PZ_COLOR, so it can serve as an index there.
int ItemFacts::qualityTier() const { return ItemPanel::qualityTier(detail->get("pz")); }

std::string ItemFacts::qualityName(int tier) { return Texts::g["pinzi_names"][tier].str(); }

// The detail's name goes before the definition's; only when both are empty does the text for
// unknown names appear.
std::string ItemFacts::name() const {
    const std::string own = detail->str("name"), name = own.empty() ? def->str("name") : own;
    return name.empty() ? Texts::text("unknown_name") : UtilsStr::markupOf(name);
}

// Here the order is the reverse of name(): the definition's text wins, and the detail's fills in.
std::string ItemFacts::description() const {
    const std::string general = def->str("dsc");
    return UtilsStr::markupOf(general.empty() ? detail->str("dsc") : general);
}

// A level of 0 counts as not given, at either place, so the lowest result by default is 1.
int ItemFacts::levelNeeded() const {
    if (int own = detail->integer("use_lvl")) return own;
    int general = def->integer("use_lvl");
    return general ? general : 1;
}

// Things whose definition lacks mosun are always at 100. For the others a missing nj means 0 in an
// answer of the server, but 100 as long as only the item's own record is known.
int ItemFacts::durability() const {
    constexpr int full = 100;
    return def->flag("mosun") ? detail->integer("nj", answered_ ? 0 : full) : full;
}

std::string ItemFacts::basicAttributes() const {
    std::string lines;
    auto add = [&](const char* label, const std::string& value) {
        addLine(lines, indent + Texts::text(label) + value);
    };
    // The base value, else the definition's, and what quality and strengthening add to it.
    auto addBase = [&](const std::string& key, const char* base, const char* quality, const char* strength) {
        // A detail that has the key is believed even when it says 0; the definition is asked only
        // when the key is missing.
        const int own = detail->integer(key), value = detail->has(key) ? own : def->integer(key);
        if (value) add(base, "+" + std::to_string(value));
        // Additions belong to the detail's own value. With at 50, p_at 5 and x_at 0 there are two
        // lines, +50 and +5; with a value from the definition there is just that one.
        if (!own) return;
        for (auto [prefix, label] : {std::pair("p_", quality), {"x_", strength}})
            if (int more = detail->integer(prefix + key); more > 0) add(label, "+" + std::to_string(more));
    };
    addBase("at", "tips_text10", "tips_text11", "tips_text12");
    if (detail->flag("atsd")) add("tips_text13", " " + detail->str("atsd") + Texts::text("ci_mei_miao"));
    addBase("re", "tips_text14", "tips_text15", "tips_text16");
    if (detail->flag("atsd_r")) add("tips_text13", "+" + detail->str("atsd_r") + "%");
    constexpr Attribute others[] = {{"mz", "tips_text45"},   {"sb", "tips_text46"},   {"bj", "tips_text47"},
                                    {"hp", "tips_text48"},   {"p_mz", "tips_text49"}, {"p_sb", "tips_text50"},
                                    {"p_bj", "tips_text51"}, {"p_hp", "tips_text52"}, {"x_mz", "tips_text53"},
                                    {"x_sb", "tips_text54"}, {"x_bj", "tips_text55"}, {"x_hp", "tips_text56"}};
    // These are read from the detail alone; the definition's values don't stand in for them.
    for (const Attribute& one : others)
        if (detail->flag(one.key)) add(one.label, "+" + detail->str(one.key));
    return lines;
}

std::string ItemFacts::extraAttributes() const {
    std::string lines;
    for (const char* key : ItemPanel::FJ_KEYS) {
        const std::string field = std::string("fj_") + key;
        // For the key hp the value is in fj_hp and its maximum in fj_hp_m. 12 of 20 shows the
        // maximum behind the value, while 20 of 20 ends with tips_text18 instead.
        const int value = detail->integer(field), most = detail->integer(field + "_m");
        if (!value) continue;
        addLine(lines, indent + attributeName(key) + "+" + std::to_string(value) + "  " +
                           (value < most ? Texts::text("tips_text17") + "+" + std::to_string(most)
                                         : Texts::text("tips_text18")));
    }
    return lines;
}

std::string ItemFacts::gems() const {
    std::string lines;
    const List* gems = detail->list("ems");
    for (size_t i = 0; gems && i < gems->size(); ++i) {
        // A socket without a gem keeps its line, so the numbers go on matching the sockets: an
        // empty second one gives "2:".
        const std::string gem = UtilsStr::getIdFromRid(gems->get(i).str());
        addLine(lines,
                indent + std::to_string(i + 1) + ":" + (gem.empty() ? gem : Defs::getString("item", gem, "name")));
    }
    return lines;
}

std::string ItemFacts::sets() const {
    std::string lines;
    const List* sets = detail->list("tz");
    for (size_t i = 0; sets && i < sets->size(); ++i) {
        const Value& set = sets->get(i);
        addLine(lines, UtilsStr::encodeHTML(set["na"].str()));
        // Bonuses of 0 are left out, and the rest keep the order of TZ_KEYS.
        for (const std::string key : ItemPanel::TZ_KEYS) {
            const int value = set[key].integer();
            if (!value) continue;
            std::string line = indent + attributeName(key) + "+" + std::to_string(value);
            // With tr set, the value under the key with "_f" follows: hp 30 and hp_f 100 give +30
            // and then +100. The second part is grey unless cj_tz is set; its colour is nested in
            // the green of the whole line.
            if (set["tr"].truthy()) {
                const std::string whole =
                    "  " + Texts::text("tips_text40") + "+" + std::to_string(set[key + "_f"].integer());
                line += set["cj_tz"].truthy() ? whole : UtilsStr::colored(whole, "#999999");
            }
            addLine(lines, UtilsStr::colored(line, "#00FF00"));
        }
    }
    return lines;
}

std::string ItemFacts::uses() const {
    std::string lines;
    if (def->flag("use_attr"))
        addLine(lines, Texts::text("tips_text43") + attributeName(def->str("use_attr")) + " " + def->str("use_value"));
    // typeName() expects main type and subtype in one string, so the two fields are joined with a
    // dot, or the main type stands alone.
    if (detail->flag("org_type"))
        addLine(lines, Texts::text("item_for") +
                           typeName(detail->str("org_type") +
                                    (detail->flag("org_subtype") ? "." + detail->str("org_subtype") : "")));
    if (detail->flag("org_pz"))
        addLine(lines, Texts::text("item_quality") + qualityName(ItemPanel::qualityTier(detail->get("org_pz"))));
    if (detail->flag("org_xj")) addLine(lines, Texts::text("item_stars") + detail->str("org_xj"));
    if (detail->flag("org_atsd"))
        addLine(lines, Texts::text("item_speed") + detail->str("org_atsd") + Texts::text("ci_mei_miao"));
    return lines;
}

std::string ItemFacts::price() const {
    // The mere presence of cash decides, whatever its value; otherwise the detail's value goes
    // before the definition's.
    if (def->has("cash")) return def->str("cash", "0") + Texts::text("xian_bi");
    const Value& value = detail->flag("value") ? detail->get("value") : def->get("value");
    return value.truthy() ? value.str() + Texts::text("money_unit") : "";
}

}  // namespace tooltip
