// What flies: arrows, snowballs, rockets, fireballs. Each kind names its behaviours, which run in order in every step.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_projectile {

using Behavior = Handler<bool(Object self, double seconds)>;  // true ends the step
// Of the entity's definition.
struct Projectile {
  List<Behavior> behaviors{};
  double maximum_time = 300;
  bool ignore_gravity = false, damages_players = false;
  double grace_distance = 1.5;
  List<DamageGroup> damage_groups{};
  Handler<bool(Object self, Object)> allow_punching{};
  Handler<void(Object self, Vec pos, const Node&)> on_collide_with_solid{};
  Handler<void(Object self, Vec pos, Object)> on_collide_with_entity{};
};
inline constexpr Field<Projectile> _wex_projectile{"_wex_projectile"};
// Of a node's definition: what it does when one hits it. The position is the projectile's own.
struct NodeHit { Handler<void(Object self, Vec pos, const Node&, const ItemDef&)> on_collide; };
inline constexpr Field<NodeHit> of_node{"_wex_projectile"};

// The live one
inline constexpr Field<double> timer{"timer"};         // seconds since it came
inline constexpr Field<std::string> _owner{"_owner"};  // the id of who shot it
inline constexpr Field<Vec> _last_pos{"_last_pos"};

inline constinit Replaceable<void(Object self, double seconds)> update_projectile;  // its step, unless it has an own one
inline constinit Replaceable<bool(Object self, double seconds)> has_owner_grace_distance, collides_with_solids, collides_with_entities;

inline constinit Replaceable<void(Name, const EntityDef&)> register_{[](Name name, const EntityDef& def) { register_entity(name, def); }};
struct Options { Vec pos{0, 0, 0}; std::optional<Vec> dir{}; double velocity = 0, drag = 0; Object owner{}; std::string owner_id{}; };
inline constinit Replaceable<Object(Name, const Options&)> create{[](Name name, const Options& o) { return add_entity(o.pos, name); }};

}  // namespace tarnwick::wex_projectile
