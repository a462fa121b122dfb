#pragma once
#include "ui/rows.h"

namespace ui {

// An extra attribute of a piece of equipment: its "id", its "text" and whether it is "locked". Its button calls the
// list's "lockAttr" with the id, once.
class FjAttrItem : public ArtRow {
public:
    using Lock = std::function<void(const std::string& key)>;

private:
    const char* symbol() const override { return "附加属性项目"; }
    const char* library() const override { return "build_equip"; }
    void build(coe::ListView& owner) override;
    void show(const Value& attribute) override;
};

}  // namespace ui
