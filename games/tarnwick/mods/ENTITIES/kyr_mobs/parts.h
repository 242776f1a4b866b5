// What the files of this module share among themselves.
#pragma once
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

inline constexpr double DEFAULT_FALL_SPEED = -9.81 * 1.5;

// Each file's own beginning, in this order.
void load_effects();
void load_life();
void load_equipment();

void add_mob(Object self, const std::string& data, double seconds_asleep);  // its entity has woken

void give_name(Mob& mob, std::string_view name);  // that a player has chosen

// saving.cpp: what a mob is, as a table; and a mob that takes over such a table.
Value saved_fields(const Mob& mob);
void restore_fields(Mob& mob, const Value& fields);

inline Vec middle_of(const Mob& mob) {
  const Box& box = mob.collisionbox;
  return mob.object.pos() + Vec{0, (box.y1 - box.y0) / 2, 0};
}
constexpr Box halved(const Box& b) { return {b.x0 / 2, b.y0 / 2, b.z0 / 2, b.x1 / 2, b.y1 / 2, b.z1 / 2}; }

}  // namespace tarnwick::kyr_mobs
