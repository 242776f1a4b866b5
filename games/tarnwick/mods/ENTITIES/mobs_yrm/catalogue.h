// Kinds of creatures in rows of a table: what all of them have in common is said once.
#pragma once
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {

enum Trait : unsigned {
  undead = 1,
  burns_by_day = 2,
  fireproof = 4,
  flies = 8,
  swims = 16,
  is_docile_by_day = 32,
  tameable = 64,
  hunts_villagers = 128,
  wears_armor = 256,
  keeps_to_itself = 512,  // until it is hit
};

// Where a kind comes into the world by itself.
struct Home {
  Name dimension{};
  double chance = 0;        // its weight among all that come there
  Name biomes[6]{};         // none named: all of them
  Name surface = "ground";  // ground, water, lava
};

struct Kind {
  const char *id, *title;
  const char *background, *overlay;  // colours of its egg
  double hp;
  double damage = 0;  // of its hands; 0 = it never attacks
  double width = 0.6, height = 1.94;
  double walk = 1, run = 3;
  unsigned traits = 0;
  Home homes[3]{};  // none: others bring it into the world
  Name food[4]{};
  MobDrop drops[5]{};
  void (*more)(MobDef&) = nullptr;  // what is special about it
};
void register_kind(const Kind& kind, Name type);  // monster, animal, npc

// Drops: so many, more of them or likelier with the looting enchantment; and one in so many of its kind has it.
constexpr MobDrop some(Name name, int most, int least = 0) {
  return {.name = name, .min = least, .max = most, .looting = Looting::common};
}
constexpr MobDrop rarely(Name name, double one_in) {
  return {.name = name, .chance = one_in, .looting = Looting::rare};
}

}  // namespace tarnwick::mobs_yrm
