// pets.cpp: who comes along with somebody goes through their portals with them, and not alone.
#include "kyr_mobs/companions.h"
#include "kyr_portals/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// Not so those that are ridden.
const kyr_mobs::Mob* free_animal(Object object) {
  const kyr_mobs::Mob* mob = kyr_mobs::mob_of(object);
  const bool is_free = !object.parent() && object.children().empty();
  return mob && mob->tamed && is_free ? mob : nullptr;
}
const kyr_mobs::Mob* pet_of(Object object) { return object[kyr_mobs::comes_along] ? free_animal(object) : nullptr; }

// Where somebody got off their horse they find it again, unless it is led on with food.
bool waits_for_owner(const kyr_mobs::Mob& mob) {
  return mob.object[kyr_mobs::comes_along] || (mob.accel > 0 && !mob.following);
}

void add_pets_of(Object owner, std::vector<Object>& pets) {
  constexpr double near_owner = 10;
  for (const Object object : objects_near(owner.pos(), near_owner)) {
    const kyr_mobs::Mob* pet = pet_of(object);
    if (pet && kyr_mobs::leader_of(*pet) == owner) pets.push_back(object);
  }
}

}  // namespace

bool stays_here(Object object, Name destination) {
  const kyr_mobs::Mob* animal = free_animal(object);
  if (!animal || !waits_for_owner(*animal)) return false;
  const Player owner = animal->order == "sit" ? Player() : find_player(animal->owner);
  return !owner || kyr_worlds::pos_to_dimension(owner.pos()) != destination;
}

Player owner_beside(Object object) {
  const kyr_mobs::Mob* pet = pet_of(object);
  const Player owner = pet ? kyr_mobs::leader_of(*pet) : Player();
  const auto dimension = [](Object who) { return kyr_worlds::pos_to_dimension(who.pos()); };
  return owner && dimension(owner) == dimension(object) ? owner : Player();
}

std::vector<Object> pets_with(Object traveller) {
  std::vector<Object> pets;
  add_pets_of(traveller, pets);
  for (const Object rider : traveller.children()) add_pets_of(rider, pets);
  return pets;
}

}  // namespace tarnwick::kyr_portals
