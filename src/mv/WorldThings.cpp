/*
 * Builds the things of a scene from the records of a server message. addThings walks the lists in
 * a fixed order, addEach unpacks the flag bits of each record and contains its errors, and the
 * adder for the kind passes it to add, which reads the shared fields and picks the layer. Users,
 * loot and corpses need more: the player is attached to Player, and loot or a corpse may stay
 * hidden until a creature has died.
 */
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/Corpse.h"
#include "mv/thing/FloatingScene.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "mv/thing/SceneExit.h"
#include "mv/thing/SceneItem.h"
#include "mv/thing/SceneOp.h"
#include "mv/thing/TianShen.h"
#include "stage/loop/Loop.h"

namespace mv {

using game::Thing;

namespace {

std::string figureOf(const Record& user) { return "u" + user.str("faction") + user.str("sex"); }

}  // namespace

// Calls for each record of a list, once its flag bits stand in it as keys. What goes wrong with one thing must not
// keep the others out.
void World::addEach(const Record& things, const char* key, std::initializer_list<const char*> flags,
                    const std::function<void(const Ref<Record>&)>& add) {
    const Ref<List> records = things.list(key);
    if (!records) return;
    for (const Value& item : *records) {
        const Ref<Record> record = item.record();
        if (!record) continue;
        int bit = 1;
        for (const char* flag : flags) {
            // The masked bit itself is stored, not 1: with the names air, dead, kill, tianshen a
            // flag of 6 gives 0, 2, 4, 0. The order of the names is therefore the order of the
            // bits, lowest first.
            record->set(flag, record->integer("flag") & bit);
            bit <<= 1;
        }
        try {
            add(record);
        } catch (const std::exception& error) {
            // addUser may have detached the old creature by then, so going on would leave Player
            // without one. The throw also ends addThings, and the lists after this one are not
            // read.
            if (record->flag("self")) throw;  // without the player there is nothing to play
            onError("enterScene", sceneId() + "|" + record->str("rid", record->str("id")) + "|" + error.what());
        }
    }
}

void World::addThings(const Ref<Record>& message) {
    const Record& things = *message;
    // Binds an adder to this world and drops the thing it returns.
    auto with = [this](Thing* (World::*add)(const Ref<Record>&)) {
        return [this, add](const Ref<Record>& record) { (this->*add)(record); };
    };
    // Companions and corpses look for their owners, so the player comes first and users before what is theirs. Who
    // fishes looks for the water.
    addEach(things, "ss", {}, with(&World::addFloatScene));
    addEach(things, "es", {}, with(&World::addExit));
    addEach(things, "os", {}, with(&World::addOp));
    // First pass over the users, for the player alone; the others follow in a second pass below.
    // He is added even when dead, and then the window for his revival opens.
    addEach(things, "us", {"air", "dead"}, [this](const Ref<Record>& user) {
        if (!user->flag("self")) return;
        addUser(user);
        if (user->flag("dead")) Loop::inst().guard([] { NoticePort::inst().openRelive(""); });
    });
    // The player's id is known by now, which the test for his own corpse needs. The monsters of
    // this message are not yet added, so loot and corpses find creatures that were in the scene
    // before.
    addEach(things, "is", {"air", "viw"}, [this](const Ref<Record>& item) {
        if (!item->flag("corpse_type"))
            addSceneItem(item);
        else if (item->str("org_rid") != Player::inst().id())
            addCorpse(item);
    });
    addEach(things, "us", {"air", "dead"}, [this](const Ref<Record>& user) {
        if (!user->flag("self")) addUser(user);
    });
    addEach(things, "ps", {"air", "dead"}, with(&World::addPet));
    addEach(things, "ms", {"air", "tmp"}, with(&World::addMount));
    addEach(things, "ns", {"air", "dead", "kill", "tianshen"}, with(&World::addNPC));
    // addTanBao returns nothing and so does not fit the member pointer that `with` takes.
    addEach(things, "bs", {}, [this](const Ref<Record>& marker) { addTanBao(marker); });
    addEach(things, "gs", {}, with(&World::addGod));
}

game::Env* World::getEnv(int index, bool air) {
    // Index 0 means no floating scene. An index that is not found, or is no floating scene, falls
    // through to the sky or the ground, which is why floating scenes have to be added before what
    // stands on them.
    if (index != 0)
        if (auto* scene = dynamic_cast<game::FloatingSceneBase*>(findThing(SCENE, index))) return scene->childEnv();
    return air ? skyEnv() : mainEnv();
}

// Reads the fields that all kinds share; the adders choose the type, the key of the id, the
// definition and whether the thing starts shown or as an icon.
template <class T>
T* World::add(ThingType type, const Ref<Record>& record, const char* idKey, const std::string& definition, bool display,
              bool iconized) {
    constexpr int running = -1;
    const game::Cell cell{record->integer("pos_x"), record->integer("pos_y")};
    // Exits and ops get -1 whatever their record says; the others get the index by which findThing
    // can look them up with their type.
    const int index = type == EXIT || type == OP ? running : record->integer("ind");
    return addThing<T>(record->str(idKey), definition, type, index, cell, record,
                       getEnv(record->integer("env"), record->flag("air")), display, iconized);
}

Thing* World::addUser(const Ref<Record>& record) {
    const bool self = record->flag("self");
    // Dead strangers are left out, but the player must exist to be revived.
    if (record->flag("dead") && !self) return nullptr;
    const std::string id = record->str("id");
    // What is told to all about the player himself must not replace him.
    if (!self && player() && id == player()->name()) return player();
    // A fight that all others only hear of.
    const bool shown = sceneId() != "s258" || id == sceneData_->str("kwid1") || id == sceneData_->str("kwid2");
    // The creature that he had until now goes without dying.
    if (self) Player::inst().detach();
    // In scene s258 users other than the two named are still added, just not displayed. The player
    // himself is not made an icon, whatever the switch says.
    auto* user = add<Critter>(USER, record, "id", figureOf(*record), shown, !self && hideOtherPlayers_);
    if (!self) return user;
    Player::inst().attach(user);
    Player::inst().iSkillSet.updateAll(record->get("kts"));
    Loop::inst().guard([] {
        MainPort::inst().updatePlayerInfo();
        MainPort::inst().updateHotkeys();
    });
    return user;
}

// The owner is matched by typed index, not by id. While there is no player, each pet counts as
// someone else's.
bool World::ownedByOthers(const Record& record) const {
    return !player() || record.integer("owner") != player()->iTypedIndex;
}

Thing* World::addPet(const Ref<Record>& record) {
    return add<Pet>(PET, record, "rid", {}, true, hideOtherPlayers_ && ownedByOthers(*record));
}

Thing* World::addMount(const Ref<Record>& record) { return add<Mount>(MOUNT, record, "rid"); }
Thing* World::addNPC(const Ref<Record>& record) { return add<Critter>(NPC, record, "rid"); }
Thing* World::addExit(const Ref<Record>& record) { return add<SceneExit>(EXIT, record, "id"); }
Thing* World::addOp(const Ref<Record>& record) { return add<SceneOp>(OP, record, "id"); }
Thing* World::addFloatScene(const Ref<Record>& record) { return add<FloatingScene>(SCENE, record, "rid"); }
Thing* World::addGod(const Ref<Record>& record) { return add<TianShen>(GOD, record, "rid"); }

// A treasure marker is a scene item under another key: addSceneItem files it by rid, and
// clickObject knows it by is_tanbao.
void World::addTanBao(const Ref<Record>& record) {
    record->set("rid", record->get("id"));
    record->set("is_tanbao", true);
    addSceneItem(record);
}

// What a monster in view drops stays hidden until it flies out of the dying monster.
Thing* World::addSceneItem(const Ref<Record>& record) {
    // Starts hidden, so that loot is not seen at its place before it has flown there.
    auto* item = add<SceneItem>(ITEM, record, "rid", {}, false);
    Thing* monster = record->has("ln") ? findThing(NPC, record->integer("ln")) : nullptr;
    if (!monster || !monster->inView()) {
        item->setDisplay(true);
        return item;
    }
    // The list waits in the monster's own record. The first drop makes it, later drops of the same
    // monster join it, and each entry keeps the rid by which BaoWuPin::play finds the item.
    Ref<List> loot = monster->data()->list("corpse_items");
    if (!loot) monster->data()->set("corpse_items", loot = make<List>());
    loot->add(record);
    return item;
}

// Only one kind of monster leaves a corpse. It shows once the dying creature has gone.
Thing* World::addCorpse(const Ref<Record>& record) {
    constexpr int ofPlayer = 1;
    const std::string dead = record->str("org_rid");
    // A player's figure starts with u, such as u21 for faction 2 and sex 1, so it cannot equal r18
    // and players leave no corpse here.
    const std::string source =
        record->integer("corpse_type") == ofPlayer ? figureOf(*record) : game::Utils::getIdFromRid(dead);
    if (source != "r18") return nullptr;
    auto* corpse = add<Corpse>(ITEM, record, "rid", source, false);
    Thing* thing = findThing(dead);
    // The record must be in place before die starts, so that the dying creature has it from the
    // beginning.
    if (thing && thing->critter() && thing->inView()) {
        thing->data()->set("corpse", record);
        thing->critter()->die(true);
        return corpse;
    }
    // Out of view there is no death to watch: the creature goes at once and the corpse shows right
    // away.
    if (thing) removeThing(thing);
    corpse->setDisplay(true);
    return corpse;
}

}  // namespace mv
