/*
 * Sets up the scrolling quest text and the reward icons in panels whose art has room for them.
 * RewardSlots looks up its slots once, when it is made; show then fills or hides the same slots
 * for each quest.
 */
#include "ui/quests.h"

#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "tooltip/TooltipManager.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;

Ref<coe::RichTextArea> placeQuestText(Container& panel, std::string_view holder) {
    auto text = make<coe::RichTextArea>();
    place(panel, holder, text);
    coe::RichTextField& field = *text->textField();
    field.setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                .size = CoeConfig::SMALL_FONT_SIZE,
                                .color = 0xFFF1DD,
                                .bold = true,
                                .leading = 5});
    field.ALinkFormat = {{.size = CoeConfig::LINK_FONT_SIZE, .color = 0xFFFF00, .bold = true, .underline = true}};
    // Copied after the link format is complete, so that hovering changes nothing but the colour.
    field.AHoverFormat = field.ALinkFormat;
    field.AHoverFormat.color = 0xFF0000;
    return text;
}

// Slots are counted from 0 until a frame is missing, so "r0", "r1" and "r3" give only two. Each
// frame found must have its count field.
RewardSlots::RewardSlots(Container& panel, const std::string& frames, const std::string& counts) {
    constexpr double border = 3;
    for (int i = 0; auto* frame = panel.find<DisplayObject>(frames + std::to_string(i)); ++i) {
        auto* count = panel.need<TextField>(counts + std::to_string(i));
        auto icon = make<coe::UILoader>();
        icon->setScaleContent(true);
        icon->setPosition(frame->x(), frame->y());
        icon->setWidth(frame->width() - border);
        icon->setHeight(frame->height() - border);
        // Takes the count's place in the drawing order, so that the number stays above the icon.
        panel.addAt(icon, panel.indexOf(count));
        slots_.push_back({frame, count, icon});
    }
    show({});
}

// With four slots and two rewards, slots 2 and 3 are hidden. Rewards beyond the last slot are not
// shown.
void RewardSlots::show(const std::vector<Reward>& rewards) {
    for (size_t i = 0; i < slots_.size(); ++i) {
        const auto& [frame, count, icon] = slots_[i];
        const bool given = i < rewards.size();
        for (DisplayObject* part :
             {frame.get(), static_cast<DisplayObject*>(count.get()), static_cast<DisplayObject*>(icon.get())})
            part->setVisible(given);
        if (!given) continue;
        icon->setIconSrc(rewards[i].item);
        count->setText(rewards[i].count.str());
        tooltip::TooltipManager::inst().mountText(icon.get(), core::Defs::getString("item", rewards[i].item, "name"));
    }
}

}  // namespace ui
