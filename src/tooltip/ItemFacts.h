#pragma once
#include <string>

#include "stage/base/Value.h"

namespace tooltip {

using namespace stage;

// What is known of an item, in words: from its record, its definition and the server's details.
class ItemFacts {
public:
    // An item of a list, or a definition. Without a definition it has its own, or that of its id.
    ItemFacts() = default;
    ItemFacts(const Value& item, const Value& definition, const Value& detail);

    Value item;
    Ref<Record> def = make<Record>(), detail = make<Record>();
    std::string defId;

    std::string mainType() const;
    bool isEquipment() const;
    // "兵器·剑"
    std::string typeName() const { return typeName(def->str("type")); }
    static std::string typeName(std::string_view type);

    int qualityTier() const;
    static std::string qualityName(int tier);

    // Markup, as people wrote it in names and descriptions; the name without its sets and quality.
    std::string name() const;
    std::string description() const;

    int levelNeeded() const;
    int durability() const;  // of 100

    // Blocks of lines; empty when there is nothing to say.
    std::string basicAttributes() const;
    std::string extraAttributes() const;
    std::string gems() const;
    std::string sets() const;  // markup
    // What only things other than equipment have.
    std::string uses() const;

    std::string price() const;

private:
    bool answered_ = false;  // the detail is the server's answer
};

// The name that a text table has for a key: attributeName("hp") is "生命". The key itself when it has none.
std::string attributeName(const std::string& key);

}  // namespace tooltip
