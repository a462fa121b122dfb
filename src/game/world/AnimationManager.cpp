/*
 * Hands out animations from a table keyed by path without ".jta", so that all who ask for one path
 * get the same object, which may still be empty. DownloadManager does the fetching and brings the
 * results back through setAnimation() and setFrameLib(). A timer runs sweep(), which frees those
 * whose release time has passed.
 */
#include "game/world/AnimationManager.h"

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"
#include "game/world/DownloadManager.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"

namespace game {

void AnimationManager::onMade() { setGcInterval(180); }

void AnimationManager::setGcInterval(int seconds) {
    Timers::inst().add(double(seconds) * Frames::rate, 0, {this, &AnimationManager::sweep});
}

Ref<AniDef> AnimationManager::getAnimation(std::string_view path) {
    std::string id(path);
    // Both "npc/wolf.jta" and "npc/wolf" end up as the key "npc/wolf".
    if (UtilsStr::getFileExt(path) == "jta") id.resize(path.rfind('.'));
    Ref<AniDef>& animation = animations_[id];
    if (!animation) animation = make<AniDef>(id);
    return animation;
}

Ref<AniDef> AnimationManager::loadAnimation(std::string_view path) {
    Ref<AniDef> animation = getAnimation(path);
    if (!animation->loaded && !animation->loading) DownloadManager::inst().load(animation->id + ".jta");
    return animation;
}

bool AnimationManager::setAnimation(AniDef& animation, const Ref<Blob>& file) {
    try {
        animation.read(file);
    } catch (const Error& error) {
        Logger::print(error.what() + (": " + animation.id), Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
        animation.reset();
        return false;
    }
    complete(animation);
    // Runs after complete(), so the handler sees the filled-in actions and has the last word on
    // them.
    contentHandler_(animation);
    return true;
}

void AnimationManager::complete(AniDef& animation) {
    constexpr int attackedDelay = 6;
    auto& actions = animation.actionList;
    for (const auto& action : actions)
        if (action) action->completeDir();
    // Without a walking action an animation walks with its standing one; the list may be too short
    // for that place, so it grows first.
    if (!actions.empty() && !animation.getAction(AniDef::WALK)) {
        if (actions.size() <= AniDef::WALK) actions.resize(AniDef::WALK + 1);
        actions[AniDef::WALK] = actions[AniDef::STAND];
    }
    if (ActionData* attacked = animation.getAction(AniDef::ATTACKED))
        attacked->frameDelays.assign(attacked->frameCount, attackedDelay);
}

void AnimationManager::setFrameLib(const Ref<Blob>& library, AniDef& animation) {
    try {
        animation.appendLib(library);
    } catch (const Error& error) {
        Logger::print(error.what() + animation.id, Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
    }
}

void AnimationManager::sweep() {
    // freeAnimation() erases from animations_, so the loop over the table only collects, and these
    // references keep each animation alive until it has been reset. A releasedTime of 0 marks one
    // that is not due.
    std::vector<Ref<AniDef>> released;
    for (const auto& [id, animation] : animations_)
        if (animation->releasedTime != 0 && double(animation->releasedTime) < Clock::wall() / 1000)
            released.push_back(animation);
    for (const auto& animation : released) freeAnimation(animation);
}

void AnimationManager::freeAnimation(const Ref<AniDef>& animation) {
    bool filled = animation->loaded || animation->loading;
    // A file that cannot be taken out of the queue may still arrive, so its animation stays as it
    // is.
    if (animation->loading && !DownloadManager::inst().cancel(animation->id + ".jta")) return;
    if (filled) Logger::print("free " + animation->id, Logger::TYPE_RESOURCE, Logger::SEVERITY_INFO);
    // Unless ref is 0 the entry stays in the table, emptied, so that later requests get the same
    // object.
    if (animation->ref == 0) animations_.erase(animation->id);
    animation->reset();
}

}  // namespace game
