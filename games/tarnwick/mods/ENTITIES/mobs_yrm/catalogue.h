// Kinds of creatures in rows of a table: what all of them have in common is said once.
#pragma once
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {

enum Trait : unsigned {
  undead = 1, burns_by_day = 2, fireproof = 4, flies = 8, swims = 16, is_docile_by_day = 32, tameable = 64, hunts_villagers = 128,
};

struct Kind {
  const char *id, *title;
  double hp, damage, width, height, walk, run;
  unsigned traits;
  const char *background, *overlay;  // of its egg
  Name dimension;                    // where it comes into the world by itself, and
  double chance;                     // how often; 0 = never
  Name food[2];
  MobDrop drops[3];
  void (*more)(MobDef&);             // what is special about it
};
void register_kind(const Kind& kind, Name type);  // monster, animal, npc

}  // namespace tarnwick::mobs_yrm
