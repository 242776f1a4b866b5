// Every hit has a reason. What hurts a player passes a chain of modifiers: falls into water, effects, armour, shields,
// totems. Mobs get the same reasons without the chain.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_damage {

// What kind of hit it is, and which defences it ignores.
struct Flags {
  bool is_fire, is_lightning, is_magic, is_explosion, is_projectile;
  bool bypasses_armor, bypasses_magic, bypasses_invulnerability, bypasses_totem;
};
struct Reason {
  Name type = "generic";
  Object direct{};                 // what hit: the arrow
  Object source{};                 // who is behind it: the archer
  Flags flags{};                   // finish_reason fills them in
  const Record* engine = nullptr;  // further fields that came with the engine's reason; only during callbacks
  const char* called = "";         // what those read who are hurt, where the type doesn't tell it
};

// A modifier answers the damage that is left, or nothing to keep it. The lowest priority comes first; 0 ends the chain.
using Modifier = Handler<std::optional<double>(Object, double damage, Reason&)>;
void register_modifier(Modifier modifier, double priority = 0);
void register_on_damage(Handler<void(Object, double damage, Reason&)> f);
void register_on_death(Handler<void(Object, Reason&)> f);
void register_type(Name type, const Flags& flags);
const Flags* find_type(Name type);

double run_modifiers(Object object, double damage, Reason& reason);
void run_damage_callbacks(Object object, double damage, Reason& reason);
void run_death_callbacks(Object object, Reason& reason);
void from_punch(Reason& reason, Object puncher);
void finish_reason(Reason& reason);
void note_wound(Object who, Name type, Object by = {});  // for those who read what it was
Reason& from_engine(HealthReason& reason);               // the same record each time

// Code that changes a player's health itself puts one of these into the engine's reason.
inline constexpr Field<Reason> _kyr_reason{"_kyr_reason"};
inline constexpr Field<Name> _kyr_type{"_kyr_type"};  // also of an entity: what its blows are

}  // namespace tarnwick::kyr_damage
