/*
 * Keeps which effects belong to each skill, sorted by the stage in which they are shown. setDef()
 * fills the lists, the lookups hand out references into them, and an unknown skill gets an empty
 * list. An entry with settings of its own receives a made-up id, which effectClass() turns back
 * into its record when the effect is built or preloaded.
 */
#include "game/world/effect/SkillEffectDef.h"

#include "game/world/DownloadManager.h"
#include "game/world/effect/SkillEffect.h"
#include "stage/base/TextHash.h"

namespace game {

namespace {

using Lists = TextMap<SkillEffectDef::Entries>;
Lists fireLists, flyLists, hitLists, statusLists;
TextMap<Ref<Record>> customRecords;
TextSet preloaded;

// Types not named here, such as waves and missiles, count as flying. Both kinds of hit share one
// list and are told apart by their type when shown.
Lists& listsOf(int type) {
    switch (type) {
        case SkillEffectDef::TYPE_FIRE:
            return fireLists;
        case SkillEffectDef::TYPE_HIT_ALL_TARGETS:
        case SkillEffectDef::TYPE_HIT:
            return hitLists;
        case SkillEffectDef::TYPE_STATUS:
            return statusLists;
        default:
            return flyLists;
    }
}

const SkillEffectDef::Entries& entriesIn(const Lists& lists, const std::string& skillId) {
    // Shared by all misses, so that a reference can be returned. A reference to a found list must
    // not be kept across setDef() for the same skill, which erases it.
    static const SkillEffectDef::Entries none;
    auto found = lists.find(skillId);
    return found == lists.end() ? none : found->second;
}

}  // namespace

void SkillEffectDef::setDef(const std::string& skillId, const List& records) {
    // Erased first, so a new definition replaces the old one and does not add to it.
    for (Lists* lists : {&fireLists, &flyLists, &hitLists, &statusLists}) lists->erase(skillId);
    for (size_t i = 0; i < records.size(); ++i) {
        const Value& record = records.get(i);
        if (!record.record()) continue;
        Entry entry{record["src"].str(), record["type"].integer()};
        if (record["custom"].truthy()) {
            // The third record of skill "7" gets the id "7#2". The index counts skipped records
            // too, so it matches the given list.
            entry.src = skillId + "#" + std::to_string(i);
            customRecords[entry.src] = record.record();
        }
        // Entries keep the order of the records, on which SkillBase relies: the last fire effect
        // sets the time.
        listsOf(entry.type)[skillId].push_back(entry);
    }
}

void SkillEffectDef::preloadSkillEffects(const std::string& skillId) {
    // insert() tells whether the id is new, so only the first call for a skill requests files.
    if (!preloaded.insert(skillId).second) return;
    for (const Lists* lists : {&fireLists, &hitLists, &flyLists, &statusLists})
        for (const Entry& entry : entriesIn(*lists, skillId)) {
            // A made-up id names no file, so the path comes from the record.
            Ref<Record> custom = effectClass(entry.src);
            DownloadManager::inst().load(SkillEffect::cfg_effectPath + (custom ? custom->str("src") : entry.src) +
                                         ".jta");
        }
}

const SkillEffectDef::Entries& SkillEffectDef::fireEffects(const std::string& skillId) {
    return entriesIn(fireLists, skillId);
}
const SkillEffectDef::Entries& SkillEffectDef::flyEffects(const std::string& skillId) {
    return entriesIn(flyLists, skillId);
}
const SkillEffectDef::Entries& SkillEffectDef::hitEffects(const std::string& skillId) {
    return entriesIn(hitLists, skillId);
}
const SkillEffectDef::Entries& SkillEffectDef::statusEffects(const std::string& skillId) {
    return entriesIn(statusLists, skillId);
}

Ref<Record> SkillEffectDef::effectClass(const std::string& effectId) {
    auto found = customRecords.find(effectId);
    return found == customRecords.end() ? nullptr : found->second;
}

}  // namespace game
