#pragma once
#include <optional>
#include <string>
#include <vector>

#include "stage/base/Value.h"

namespace core {

using namespace stage;

// The definition tables of the game world, by category: items, scenes, skills and their tricks, people,
// pets, mounts, gods, effects. A definition is one shared record; some screens change theirs in place.
class Defs {
public:
    // Category by category, a record of definitions by their ids.
    static const Ref<Record> all;

    // Takes the categories of a data file in, in place of those of the same names.
    static void addAll(const Record& tables);
    // Completes the tables, once, when all data files are there, and gives every skill its effects.
    static void init();

    // An id that the table lacks gets a definition of type "etc" that is named after it.
    static Ref<Record> getDef(std::string_view category, std::string_view id);
    static std::string getString(std::string_view category, std::string_view id, std::string_view field,
                                 std::string_view absent = {}) {
        return getDef(category, id)->str(field, absent);
    }
    // A text that is no number is 0, not absent.
    static int32_t getInt(std::string_view category, std::string_view id, std::string_view field, int32_t absent = 0) {
        const Value value = getDef(category, id)->get(field);
        return value.isNothing() ? absent : value.integer();
    }
    static double getNumber(std::string_view category, std::string_view id, std::string_view field, double absent = 0) {
        const Value value = getDef(category, id)->get(field);
        return value.isNothing() ? absent : value.num();
    }
    // What belongs to no category: maps, achievements, privileges and the like.
    static Ref<Record> globals();

    // The scenes to pass through, the target last; none when no way leads there.
    static std::optional<std::vector<std::string>> findMapPath(const std::string& from, const std::string& to);
    // The next of an NPC's lines; empty when it has none. All of its kind take turns.
    static std::string getNPCSpeakWord(std::string_view id, bool attacking);
    // The scenes of a map that one can leave, in their order; none for an unknown map.
    static std::optional<std::vector<std::string>> getFbScenes(std::string_view map);
    // The order of scene ids, "s2" before "s10": negative, 0 or positive.
    static double sortName(std::string_view a, std::string_view b);

private:
    static Ref<Record> table(std::string_view category);
    static void initItems();
    static void initScenes();
    static void initSkills();
    static void initEffects();
};

}  // namespace core
