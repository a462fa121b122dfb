#pragma once
#include "practice/server/World.h"

// The bag of a role: `state["items"]`, a list of records with `rid`, `count`, and for equipment `pz` and `xj`.
namespace practice {

constexpr int bagSize = 200;

List& itemsOf(Role& role);
Record* findItem(Role& role, const std::string& rid);
// How many are left; -1 when there are not so many, and then nothing is taken.
int takeItems(Role& role, const std::string& rid, int count);
void giveItems(Role& role, const std::string& rid, int count);
// Whether so many still fit in. Single pieces take a place each.
bool hasRoomFor(Role& role, const std::string& rid, int count);
// A piece of its own: it has a number, which no other piece of its owner has.
bool isSingle(const std::string& rid);
std::string nameForPiece(const Role& role, const std::string& id);
// Gives them, and the player sees it fly into his bag.
void receive(Session& session, Role& role, const std::string& id, int count = 1);
void receiveMoney(Session& session, const Role& role, double amount);
void showGain(Session& session, const std::string& id, int count);
// What lies in a scene, by its name; false when it is gone.
bool pickUp(World& world, Session& session, Role& role, const std::string& name);

// What the role wears: `state["worn"]`, the same records. One piece for each part of the body.
List& wornBy(const Role& role);
constexpr int mostLuck = 100;  // of a piece in the forge
// In the bag, on the stall, on the body or on a pet.
Record* findOwned(Role& role, const std::string& rid);
// Whether it is a gem in one of the role's things, or a talisman in one of its skills. They have no records.
bool isSet(Role& role, const std::string& rid);
// What lists say of an item: how many there are, or the quality and the stars of a single piece.
int numberOf(const Record& item);
// What the client is told of a single piece, and the forge changes.
Record& detailsOf(Record& item);
// Works out what quality and stars add to it, after they have changed.
void temper(Record& item);
bool isWearable(const std::string& rid);
// Between the bag and the body; false when it isn't there.
bool wear(Role& role, const std::string& rid);
bool takeOff(Role& role, const std::string& rid);
// The same for another body, such as that of a pet: a list of what it wears.
bool wear(Role& role, List& body, const std::string& rid);
bool takeOff(Role& role, List& body, const std::string& rid);
// What the body wears where this piece belongs, if anything.
Record* wornInPlaceOf(const List& body, const std::string& rid);
// Whether it is made for pets, to wear or to eat.
bool isForPets(const std::string& rid);
// What a medicine does (`use_attr` and `use_value` of its definition), for the player or his pet.
void drink(World& world, const Role& role, const std::string& id, bool byPet = false);
// The client hears that it was used for the player or a companion, by the number of the kind, and how many are left.
void tellUsed(Session& session, int kind, const std::string& target, const std::string& rid, int left);

}  // namespace practice
