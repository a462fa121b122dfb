// The practice world is whole: whatever its tables name can be loaded.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "core/Defs.h"
#include "core/Extentions.h"
#include "game/json/JSONrev.h"
#include "game/jta/AniDef.h"
#include "game/world/effect/SkillEffectDef.h"
#include "practice/server/Bag.h"
#include "practice/server/Strength.h"
#include "practice/server/World.h"
#include "stage/art/AssetLibrary.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/sound/SoundFile.h"
#include "support/Folders.h"
#include "support/Resources.h"

using namespace core;
using namespace stage;
using game::AniDef;

namespace {

const std::string resources = test::built() + "/res/";

// The animation as the client shows it, with all frames of these actions there.
std::string faults(const std::string& name, const std::vector<int>& actions) {
    Ref<AniDef> animation = make<AniDef>(name);
    animation->read(make<Blob>(files::read(resources + name + ".jta")));
    // The list can have gaps, where an action is null.
    for (const Ref<game::ActionData>& action : animation->actionList)
        if (action) action->completeDir();
    Extentions::AniContentHandler(*animation);
    for (int index : actions) {
        // A missing action is reported and ends the search, since its frames can't be looked at.
        game::ActionData* action = animation->getAction(index);
        if (!action) return " lacks action " + std::to_string(index);
        // Directions count from 1 to 8, and every one of them needs its pictures.
        for (int direction = 1; direction <= 8; ++direction)
            for (const Ref<game::FrameData>& frame : action->getDir(direction)->frameList)
                if (frame->raw.empty()) return " has an empty frame in action " + std::to_string(index);
    }
    // Empty means whole. Callers compare with "", so a failed expectation prints the fault itself.
    return "";
}

// Reads the library and looks for at least one symbol; like faults(), it returns an empty text
// when there is nothing to tell.
std::string icon(const std::string& name) {
    return AssetLibrary::read(files::read(resources + "icon/" + name + ".art"))->symbols().empty() ? " is empty" : "";
}

class PracticeWorld : public testing::Test {
protected:
    // Every test here reads Defs::all, so the definitions have to be there first.
    void SetUp() override { test::readDefinitions(); }
    // The animations of all skills' effects, and of the two that are built in.
    static std::vector<std::string> effects() {
        using game::SkillEffectDef;
        std::vector<std::string> skills = {"*1", "*2"}, sources;
        for (const Record::Entry& trick : *Defs::all->record("trick")) skills.emplace_back(trick.key.view());
        for (const std::string& id : skills)
            for (const auto* list : {&SkillEffectDef::fireEffects(id), &SkillEffectDef::flyEffects(id),
                                     &SkillEffectDef::hitEffects(id), &SkillEffectDef::statusEffects(id)})
                for (const SkillEffectDef::Entry& effect : *list) {
                    // An effect can name a class of its own instead of an animation; then the
                    // animation is the src in that class's record.
                    Ref<Record> custom = SkillEffectDef::effectClass(effect.src);
                    sources.push_back(custom ? custom->str("src") : effect.src);
                }
        // An effect shared by several skills is listed once for each use, which only costs time.
        return sources;
    }
    // Hands over the id and the picture source of each entry in a table. An entry without src goes
    // by its id, so an item i1 would need item/i1.art. The trace adds the id to whatever fails
    // inside.
    template <typename Use>
    void each(const char* category, Use use) {
        for (const Record::Entry& entry : *Defs::all->record(category)) {
            std::string id(entry.key.view());
            SCOPED_TRACE(id);
            use(id, entry.value["src"].str(id));
        }
    }
};

}  // namespace

TEST_F(PracticeWorld, ShowsWhateverItsTablesName) {
    using Kind = std::tuple<const char*, const char*, const char*, std::vector<int>>;
    // Animations and icons have separate folders, which differ for mounts: mounts/ and mount/.
    // Each kind lists only the actions it needs, so a god is not asked to walk.
    for (auto [category, folder, icons, actions] :
         {Kind{"robot",
               "npc/",
               "npc/",
               {AniDef::STAND, AniDef::WALK, AniDef::ATTACK, AniDef::ATTACKED, AniDef::DIE, 15}},
          {"pet", "pet/", "pet/", {AniDef::STAND, AniDef::WALK, AniDef::ATTACK, AniDef::ATTACKED, AniDef::DIE, 15}},
          {"mount", "mounts/", "mount/", {AniDef::STAND, AniDef::WALK, 15}},
          {"god", "god/", "god/", {AniDef::STAND, AniDef::ATTACK}}})
        each(category, [&](const std::string&, const std::string& source) {
            EXPECT_EQ(faults(folder + source, actions), "");
            EXPECT_EQ(icon(icons + source), "");
        });
    each("item", [](const std::string&, const std::string& source) { EXPECT_EQ(icon("item/" + source), ""); });
    each("trick", [](const std::string& id, const std::string& source) {
        // The trick with an empty id needs no icon.
        if (!id.empty()) {
            EXPECT_EQ(icon("skill/" + source), "");
        }
    });
    // Without this the loop below would pass with next to nothing to check if the tables lost
    // their effects.
    ASSERT_GT(effects().size(), 2u);
    for (const std::string& effect : effects()) EXPECT_EQ(faults("effect/" + effect, {AniDef::STAND}), "") << effect;
    // An effect with a range needs walking frames as well as standing ones; one without a range
    // only stands. Without a src_path it lies in effect/scene/.
    for (const Record::Entry& scene : *Defs::all->record("scene_effect"))
        for (const Value& effect : *scene.value.list())
            EXPECT_EQ(faults(effect["src_path"].str("effect/scene/") + effect["src"].str(),
                             effect["range"].list() ? std::vector<int>{AniDef::STAND, AniDef::WALK}
                                                    : std::vector<int>{AniDef::STAND}),
                      "");
}

TEST_F(PracticeWorld, ScenesLeadBackAndAreInhabitedByKnownPeople) {
    each("scene", [](const std::string& id, const std::string&) {
        if (files::exists(test::source() + "/practice/content/floating/" + id + ".yaml")) return;  // on another scene
        for (const char* file : {".dat", ".zip"}) EXPECT_TRUE(files::exists(resources + "maps/" + id + file));
        Value places = game::JSONrev::decode(textOf(files::read(test::built() + "/practice/" + id + ".json")));
        for (const Value& exit : *places["es"].list()) {
            // A path of one step means that the exit leads straight there, and the way back must
            // be as short, unless the scene is marked with by.
            EXPECT_EQ(Defs::findMapPath(id, exit["ted"].str())->size(), 1);
            if (!Defs::getDef("scene", id)->has("by")) {
                EXPECT_EQ(Defs::findMapPath(exit["ted"].str(), id)->size(), 1);
            }
        }
        for (const Value& person : *places["ns"].list()) {
            std::string rid = person["rid"].str();
            // Only the part before the @ is the robot's id: r103@2 is looked up as r103. Without
            // an @, find() gives npos and substr() keeps the whole name.
            EXPECT_TRUE(Defs::all->record("robot")->has(rid.substr(0, rid.find('@')))) << rid;
        }
    });
}

TEST_F(PracticeWorld, LooksDifferentAfterDark) {
    constexpr double minute = 60000;
    // The clock is made virtual before the world, so that the world's time starts with it and the
    // minutes below pass at once.
    Clock::makeVirtual();
    auto world = make<practice::World>(test::built());
    world->roles.push_back(world->people.front());
    // The scene's replacement picture for this role; empty means that it looks as usual.
    auto picture = [&](const char* scene) { return world->firstThings(world->roles.front(), scene)["src"].str(); };
    world->land->lively = true;
    EXPECT_EQ(picture("s1"), "");  // it begins at noon
    // Night must have fallen in s1 after 18 minutes and be over after 18 + 28 = 46.
    Clock::advance(18 * minute);
    // A scene that is dark anyway has no other picture for the night.
    EXPECT_EQ(picture("s98"), "");  // where it is always dark
    const std::string night = picture("s1");
    ASSERT_NE(night, "");
    for (const char* file : {".dat", ".zip"}) EXPECT_TRUE(files::exists(resources + "maps/" + night + file));
    EXPECT_TRUE(files::exists(resources + "maps/thumb/" + night + ".jpg"));
    Clock::advance(28 * minute);
    EXPECT_EQ(picture("s1"), "");
}

// A shop shows it as the definition has it, a bag as the servers reckon it.
TEST_F(PracticeWorld, KeepsItsBackgroundsBelowAFightAndItsThemeWithoutOffset) {
    // Takes the bytes as 16-bit samples, scales them to between -1 and 1 and averages them raised
    // to a power. Power 2 gives the loudness, power 1 the offset from zero. A sound without
    // samples gives 0/0, which no EXPECT_NEAR accepts.
    const auto mean = [](const std::string& sound, int power) {
        const Bytes bytes = readSound(files::read(resources + "sound/" + sound));
        std::vector<int16_t> samples(bytes.size() / sizeof(int16_t));
        // Copied, not cast, because the bytes needn't be aligned for 16-bit numbers.
        std::memcpy(samples.data(), bytes.data(), bytes.size());
        double sum = 0;
        for (int16_t sample : samples) sum += std::pow(sample / 32768.0, power);
        return sum / double(samples.size());
    };
    constexpr double fight = -19;  // decibels
    for (const Record::Entry& scene : *Defs::all->record("scene"))
        if (const std::string sound = scene.value["sound"].str(); !sound.empty()) {
            // The aim is -19 - 12 = -31 decibels, so anything from -32.5 to -29.5 passes. Ten
            // times the logarithm is right here, as the mean is already one of squares.
            EXPECT_NEAR(10 * std::log10(mean(sound, 2)), fight - 12, 1.5) << sound;
        }
    // The allowed offset is a thousandth of full scale, about 33 of 32768 steps.
    EXPECT_NEAR(mean("login.mp3", 1), 0, 0.001);
}

TEST_F(PracticeWorld, TellsTheSamePowerOfEquipmentEverywhere) {
    int pieces = 0;
    for (const Record::Entry& item : *Defs::all->record("item")) {
        const std::string id(item.key.view());
        if (!practice::isWearable(id)) continue;
        // A piece with nothing but its id, so its strength comes from the definition alone.
        const Ref<Record> piece = makeRecord({{"rid", id}});
        EXPECT_EQ(item.value["pow"].integer(), practice::powerOf(practice::strengthOfItem(*piece))) << id;
        ++pieces;
    }
    // Keeps the test from passing because hardly anything counted as wearable.
    EXPECT_GT(pieces, 20);
}

// The layers of a player share one playback: they need the same frames at the same speed.
TEST(PracticePlayers, WearWhatHasTheSameFrames) {
    for (const char* who : {"11", "12", "21", "22", "31", "32"}) {
        Ref<AniDef> body;
        for (const std::string& layer :
             {std::string("u"), std::string("yf_1_"), std::string("yf_2_"), std::string("yf_8_"), std::string("yf_9_"),
              std::string("wq_1_"), std::string("wq_2_")}) {
            SCOPED_TRACE(layer + who);
            Ref<AniDef> animation = make<AniDef>("user/" + layer + who);
            animation->read(make<Blob>(files::read(resources + "user/" + layer + who + ".jta")));
            // The first layer, u, is the body that the clothes and weapons after it are measured
            // against.
            if (!body) body = animation;
            for (int index : {0, 1, 2, 3, 4, 5, 6, 7, 8, 10}) {
                game::ActionData *worn = animation->getAction(index), *bare = body->getAction(index);
                // Ends the test at a missing action, since the next lines would read through a
                // null pointer.
                ASSERT_TRUE(worn && bare) << index;
                EXPECT_EQ(worn->frameCount, bare->frameCount) << index;
                EXPECT_EQ(worn->speed, bare->speed) << index;
            }
        }
    }
}
