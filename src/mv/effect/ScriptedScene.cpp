/*
 * Runs the frame of a scripted scene: begin() takes the wide screen, the input or the camera,
 * prepare() waits for animations, and end() gives back what was taken. Scenes that play stand in a
 * shared list, which keeps them alive and tells giveBack() what others still hold. An actor's
 * disposal ends its scene as well.
 */
#include "mv/effect/ScriptedScene.h"

#include <algorithm>
#include <vector>

#include "core/ports/GamePort.h"
#include "game/jta/DecodeTask.h"
#include "game/world/AnimationManager.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"

namespace mv {

using core::GamePort;
using game::StatusType;

namespace {
std::vector<Ref<ScriptedScene>>& playingNow() {
    static auto& all = *new std::vector<Ref<ScriptedScene>>;
    return all;
}
}  // namespace

void ScriptedScene::endAll() {
    // A copy, because each end() takes its scene out of the list.
    const auto all = playingNow();
    for (const Ref<ScriptedScene>& scene : all) scene->end();
}

void ScriptedScene::begin(const Takes& takes, Critter* actor) {
    if (playing_) release();
    playing_ = true;
    takes_ = takes;
    playingNow().emplace_back(this);
    actor_ = actor;
    if (actor) actor->addStatusListener(StatusType::DISPOSED, {this, &ScriptedScene::end});
    if (takes.wideScreen)
        GamePort::inst().setWideScreen(true);
    else if (takes.input)
        GamePort::inst().disableInput(true);
    if (takes.view) World::inst().setCamera(actor);
}

void ScriptedScene::prepare(std::initializer_list<const char*> animations, const Delegate<void()>& then) {
    constexpr int patience = 10;  // in seconds
    auto task = make<game::DecodeTask>();
    std::vector<Ref<game::AniDef>> wanted;
    for (const char* path : animations) {
        wanted.push_back(game::AnimationManager::inst().loadAnimation(path));
        task->add(wanted.back());
    }
    loading_ = task;
    task->start({task.get(), "decoded",
                 [this, wanted, then] {
                     // The end of the task is not taken as proof: a single animation without a
                     // ready STAND action ends the scene.
                     const bool complete = std::all_of(wanted.begin(), wanted.end(), [](const Ref<game::AniDef>& one) {
                         const game::ActionData* stand = one->getAction(game::AniDef::STAND);
                         return stand && stand->ready;
                     });
                     // Cleared before then(), which may call prepare() again and set a new task.
                     loading_ = nullptr;
                     complete ? then() : end();
                 }},
                patience);
}

void ScriptedScene::end() {
    if (!playing_) return;
    const Takes taken = takes_;
    // Must come before giveBack(): while this scene is in the list it would count as another
    // holder, and nothing would be returned.
    release();
    giveBack(taken);
}

void ScriptedScene::release() {
    Ref<ScriptedScene> alive(this);
    // Cleared before onEnd(), so that an end() called from there returns at once.
    playing_ = false;
    std::erase(playingNow(), alive);
    if (auto* task = dynamic_cast<game::DecodeTask*>(loading_.get())) task->reset();
    loading_ = nullptr;
    onEnd();
    if (actor_) actor_->removeStatusListener(StatusType::DISPOSED, {this, &ScriptedScene::end});
    actor_ = nullptr;
}

// Unless another scene that still plays has taken it as well.
void ScriptedScene::giveBack(const Takes& taken) {
    Takes others;
    for (const Ref<ScriptedScene>& scene : playingNow()) {
        others.wideScreen |= scene->takes_.wideScreen;
        others.input |= scene->takes_.input;
        others.view |= scene->takes_.view;
    }
    if (taken.wideScreen && !others.wideScreen) GamePort::inst().setWideScreen(false);
    // If this scene took the wide screen and another holds only the input, the wide screen goes
    // and input stays disabled. While another holds the wide screen, input is left alone.
    if (!others.wideScreen && (taken.wideScreen || taken.input)) GamePort::inst().disableInput(others.input);
    if (taken.view && !others.view) World::inst().setCamera(World::inst().player());
}

}  // namespace mv
