/*
 * Keeps animated clips in a table by group and key and puts one clip of a group on the main screen
 * at a time. addItem prepares a clip and gives its last frame a script that takes it off its
 * parent, so a prompt ends by itself. play ends the others of the group and starts the chosen one
 * from frame 1. The weather clips are made when their group is first played.
 */
#include "ui/main/FlashText.h"

#include <map>

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "core/SwfLib.h"
#include "ui/main/MainUI.h"

namespace ui {

using coe::SmartPositions;

namespace {

using Group = std::map<std::string, Ref<Clip>>;

std::map<std::string, Group>& groups() {
    static auto& all = *new std::map<std::string, Group>();
    return all;
}

void addWeather() {
    constexpr const char* changes[] = {"下雨", "下雪", "晴转阴", "雨转晴", "雪转晴", "阴转晴"};
    constexpr double x = 222, y = 403;
    for (int i = 0; i < 6; ++i)
        FlashText::addItem("weatherReport", std::to_string(i),
                           core::SwfLib::createObject(std::string("天气提示动画_") + changes[i], "common"), x, y);
}

void rest(Clip& clip) {
    clip.gotoAndStop(1);
    clip.removeFromParent();
}

}  // namespace

void FlashText::addItem(const std::string& group, const std::string& key, const Ref<DisplayObject>& object, double x,
                        double y) {
    Ref<Clip> clip = dynamic_cast<Clip*>(object.get());
    if (!clip) return;
    // One plays on below the rain.
    clip->setTakesPointer(false);
    clip->setInsideTakesPointer(false);
    clip->gotoAndStop(1);
    // The places are for larger screens than the smallest ones.
    const double scale = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? 0.6 : 1;
    // On 480x320 the weather's place 222, 403 becomes 133.2, 241.8.
    clip->setPosition(x * scale, y * scale);
    SmartPositions::add(clip.get(), SmartPositions::HZ_STRETCH, SmartPositions::VT_FIX_BOTTOM);
    // The clip keeps this callback, so it holds a bare pointer: with a Ref the clip would own
    // itself.
    clip->onFrame(clip->frameCount(), [clip = clip.get()] {
        clip->stop();
        clip->removeFromParent();
    });
    // A replaced clip leaves the screen first, since play could no longer find it here to end it.
    Ref<Clip>& place = groups()[group][key];
    if (place) rest(*place);
    place = clip;
}

void FlashText::play(const std::string& group, const std::string& key) {
    if (group == "weatherReport" && !groups().contains(group)) addWeather();
    const auto found = groups().find(group);
    if (found == groups().end()) return;
    for (const auto& [name, clip] : found->second)
        if (name != key && clip->parent()) rest(*clip);
    const auto prompt = found->second.find(key);
    if (prompt == found->second.end()) return;
    const Ref<Clip>& clip = prompt->second;
    clip->gotoAndPlay(1);
    SmartPositions::apply(clip.get());
    MainUI::inst().add(clip);
}

}  // namespace ui
