// Every hit has a reason. What hurts a player passes a chain of modifiers: armour, shields, effects.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_damage {

struct Flags {
  bool bypasses_armor, bypasses_invulnerability, bypasses_magic, bypasses_totem, is_explosion, is_fall, is_fire,
      is_lightning, is_magic, is_projectile;
};
struct Reason {
  Name type{};      // "generic" when nothing else fits
  Object direct{};  // what hit: the arrow
  Object source{};  // who is behind it: the archer
  Flags flags{};
  bool finished = false;
};

// Modifiers answer the damage that is left, the lowest priority first; 0 ends the chain.
void register_modifier(Handler<double(Object, double damage, Reason&)> modifier, double priority = 0);
extern Callbacks<void(Object, double damage, const Reason&)> on_damage;
extern Callbacks<void(Object, const Reason&)> on_death;
void register_type(Name type, const Flags& flags);
const Flags* find_type(Name type);

double run_modifiers(Object object, double damage, Reason& reason);
void from_punch(Reason& reason, Object puncher);
void finish_reason(Reason& reason);
Reason from_engine(HealthReason& reason);
// Puts a reason into the record that the engine hands to its callbacks.
inline constexpr Field<Reason> _kyr_reason{"_kyr_reason"};

}  // namespace tarnwick::kyr_damage
