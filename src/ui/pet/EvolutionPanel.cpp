/*
 * Shows the present form of a companion beside its next one, with the progress between them.
 * onMade puts the art and two pictures in place, and update fills them from the server's record
 * and the definitions. The definition's "next" field decides whether there is a next form. The
 * subclasses supply the caption and, for mounts, a comparison of aptitudes and a help tooltip.
 */
#include "ui/pet/EvolutionPanel.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"

namespace ui {

using core::Defs;
using core::Texts;

void EvolutionPanel::onMade() {
    Sprite::onMade();
    panel_ = core::SwfLib::createObject<Container>(symbol_, "mountspets");
    add(panel_);
    panel_->need<Clip>("loadBar")->gotoAndStop(1);
    option_ = make<coe::MobileCheckBoxCtrl>(panel_->need<Clip>("checkpoint"));
    before_ = addImage("mcHolder1");
    after_ = addImage("mcHolder2");
}

Ref<PetImage> EvolutionPanel::addImage(const char* holder) {
    const Ref<DisplayObject> place = panel_->need<DisplayObject>(holder);
    // The picture takes over the size, cut to whole pixels, and the position of the placeholder,
    // which are read before it is replaced.
    auto image = make<PetImage>(static_cast<int>(place->width()), static_cast<int>(place->height()));
    image->setPosition(place->x(), place->y());
    panel_->replace(place.get(), image);
    return image;
}

DisplayObject* EvolutionPanel::button() const { return panel_->need<DisplayObject>("evolutionBtn"); }

void EvolutionPanel::update(const Value& companion) {
    const std::string id = game::Utils::getIdFromRid(companion["rid"].str());
    const Ref<Record> now = Defs::getDef(kind_.table, id);
    const std::string nextId = now->str("next");
    // Null for a last form, or when the next id has no definition; the picture, texts and bar
    // below all go by this.
    const Ref<Record> next = nextId.empty() ? Ref<Record>() : Defs::getDef(kind_.table, nextId);
    const int64_t progress = companion["luck"].integer64(), needed = companion["max"].integer64();
    before_->setDefId(id);
    // Clearing matters because the panel is reused: the picture of an earlier companion's next
    // form would stay otherwise.
    next ? after_->setDefId(nextId) : after_->clear();
    // With luck 30 and max 100 the text is the caption followed by "30/100". Without a next form
    // it is blank, as is the second name.
    fill(*panel_, {{"name1_txt", companion["name"]},
                   {"name2_txt", next ? next->str("name") : ""},
                   {"txt_xinYun", next ? caption() + std::to_string(progress) + "/" + std::to_string(needed) : ""}});
    // Frame 1 is also where onMade leaves the bar.
    panel_->need<Clip>("loadBar")->gotoAndStop(next ? progressState(companion["luck"], companion["max"]) : 1);
    compare(*panel_, *now, next.get());
}

std::string PetEvolutionPanel::caption() const { return Texts::text("pet_evolution"); }

void MountEvolutionPanel::onMade() {
    EvolutionPanel::onMade();
    // The base has just added its art as the first child, so its onMade must run before this.
    const Container& panel = static_cast<Container&>(*at(0));
    const auto line = [](const char* color, const char* key) {
        return game::UtilsStr::colored(Texts::text(key), color);
    };
    // The help button is optional: art without one gets no tooltip.
    if (auto* help = panel.find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(
            help, makeRecord({{"title", Texts::text("mountpet_txt0")},
                              {"desc", line("#ff0000", "mountpet_txt1") + "<br/>" + line("#000000", "mountpet_txt2") +
                                           "<br/>" + line("#ffff00", "mountpet_txt3")}}));
}

void MountEvolutionPanel::compare(const Container& panel, const Record& now, const Record* next) {
    for (const std::string key : aptitudes) {
        const std::string field = key + "_zz";
        // Values of 12 now and 15 next read "12->15", and a missing value counts as "0". Without a
        // next form the field is emptied, which removes the text of an earlier mount.
        fill(panel, {{"txt_" + key + "2_zz",
                      next ? now.get(field).str("0") + "->" + next->get(field).str("0") : std::string()}});
    }
}

}  // namespace ui
