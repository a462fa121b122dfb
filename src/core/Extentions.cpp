/*
 * Acts on resources as they arrive. Downloads are told apart by category and name: tables are
 * inflated, decoded and handed to Defs, libraries to SwfLib. Animations are told apart by the
 * folder in their id, and their actions are changed in place: frames removed, speeds set, skill
 * effects queued for decoding.
 */
#include "core/Extentions.h"

#include "core/Amf3Reader.h"
#include "core/Defs.h"
#include "core/GameConfig.h"
#include "core/SwfLib.h"
#include "game/jta/DecodeSupport.h"
#include "game/zip/Zlib.h"

namespace core {

using game::ActionData;
using game::AniDef;

namespace {

constexpr size_t largestTable = 16 << 20;
// The attack of a character on a standing mount.
constexpr int rideAttack = 10;

void readTables(game::LoadingItem& item) {
    auto* file = item.contentAs<Blob>();
    if (!file) throw Error("there are no tables");
    Value tables = Amf3Reader::read(game::inflated(file->bytes, largestTable));
    if (!tables.record()) throw Error("there are no tables");
    Defs::addAll(*tables.record());
}

// A 0 leaves the speed or the fire frame as it is, and a missing action is passed over, so callers
// needn't ask which actions an animation has.
void thin(ActionData* action, std::initializer_list<int> frames, int speed = 0, int fireFrame = 0) {
    if (!action) return;
    for (int frame : frames) action->removeFrame(frame);
    if (speed) action->speed = speed;
    if (fireFrame) action->fireFrame = fireFrame;
}

void thinUser(AniDef& animation) {
    thin(animation.getAction(AniDef::STAND), {1}, 24);
    thin(animation.getAction(AniDef::ATTACK), {1}, 4, 2);
    thin(animation.getAction(AniDef::RIDE_STAND), {1});
    thin(animation.getAction(AniDef::SITTED), {1});
    thin(animation.getAction(rideAttack), {1}, 4, 2);
    // On iOS the walks keep all their frames.
    if (GameConfig::IOS) return;
    thin(animation.getAction(AniDef::WALK), {3, 2}, 4);
    thin(animation.getAction(AniDef::RIDE_WALK), {3, 2}, 3);
}

void thinMount(AniDef& animation, std::string_view name) {
    if (name != "m30" && name != "m31") thin(animation.getAction(AniDef::STAND), {1}, 24);
    // An animation without a walk of its own walks with its stand.
    ActionData* walk = animation.getAction(AniDef::WALK);
    // Without the test of the index, a stand that serves as the walk could be thinned here a
    // second time.
    if (!GameConfig::IOS && walk && walk->index != AniDef::STAND && walk->frameCount > 2) thin(walk, {3, 2}, 4);
}

void thinGod(AniDef& animation) {
    ActionData* stand = animation.getAction(AniDef::STAND);
    if (stand && stand->frameCount > 1) thin(stand, {1}, 24);
}

// Effects have to be there when the blow falls, so they are decoded at once.
void prepareEffect(AniDef& animation) {
    ActionData* action = animation.getAction(AniDef::STAND);
    if (!action) return;
    // The chain raises a speed by one step only: 2 becomes 3 and doesn't go on to 5.
    if (action->fireFrame == 0) {
        if (action->speed == 2)
            action->speed = 3;
        else if (action->speed == 3)
            action->speed = 5;
    }
    // An action that is decoded or already waits for it is not queued again.
    if (!action->ready && !action->queued) game::DecodeSupport::putQueue(action);
}

}  // namespace

bool Extentions::downloadContentHandler(game::LoadingItem& item) {
    std::string category = item.props()->str("category"), name = item.props()->str("name");
    if (category == "data" && (name == "config" || name == "defs")) readTables(item);
    if (category == "lib") SwfLib::onLibLoaded(name, item.contentAs<AssetLibrary>());
    return false;
}

void Extentions::AniContentHandler(AniDef& animation) {
    std::string_view id = animation.id;
    size_t slash = id.rfind('/');
    std::string_view folder = slash == std::string_view::npos ? std::string_view() : id.substr(0, slash);
    // Without a slash npos + 1 wraps to 0, so the whole id is the name and the folder is empty;
    // "effect/skill/a" gives "effect/skill" and "a".
    std::string_view name = id.substr(slash + 1);
    if (folder == "user" && !name.starts_with('z')) thinUser(animation);
    if (folder == "mounts") thinMount(animation, name);
    if (folder == "god") thinGod(animation);
    if (folder == "effect/skill") prepareEffect(animation);
}

}  // namespace core
