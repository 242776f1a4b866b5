// What flies: arrows, snowballs, rockets, fireballs. Each kind names its behaviours, which run in order in every step.
#pragma once
#include "tarnwick.h"

namespace tarnwick::wex_projectile {

// True ends the step. A kind lists those that meet somebody before the one that meets nodes: its way ends at a node.
using Behavior = Handler<bool(Object self, double seconds)>;
using Impact = Handler<void(Vec pos, Object hit)>;  // its sound; nobody = a node was hit
Impact impact(Name sound, double gain, double distance);

// Of the entity's definition.
struct Projectile {
  List<Behavior> behaviors{};
  double maximum_time = 300;  // seconds, for those that weren't made by `create`
  bool ignore_gravity = false;
  bool liquid_drag = false;  // liquids slow it down
  double yaw_offset = 0, pitch_offset = 0;
  double grace_distance = 1.5;
  Handler<bool(Object self)> hide_tracer{};
  Text tracer_texture = "mobs_yrm_arrow_particle.png";
  Text item{};                 // stays in its place when it names none itself
  List<Name> collides_with{};  // besides what is walkable
  bool passes_nodes = false;   // none stops it, and none shields anybody from it
  bool sticks_in_nodes = false, sticks_in_players = false, survive_collision = false, damages_players = false;
  Handler<bool(Object self, Object hit)> survives{};  // instead, asked at each collision; nobody = with a node
  List<DamageGroup> damage_groups{};
  Handler<double(Object self)> damage{};  // instead: the "fleshy" part
  const ToolCaps* tool = nullptr;         // instead of both
  Handler<bool(Object self, Object)> allow_punching{};
  Handler<void(Object self, Vec pos, const Node&)> on_collide_with_solid{};
  Handler<void(Object self, Vec pos, Object)> on_collide_with_entity{};
  Impact on_solid_collision{}, on_entity_collision{};
  // Of any entity: whether it can be hit, and that it was.
  Handler<bool(Object self, Object projectile)> can_punch{};
  Handler<void(Object self, Object projectile)> on_collide{};
};
inline constexpr Field<Projectile> _wex_projectile{"_wex_projectile"};
inline constexpr Field<bool> _hittable_by_projectile{"_hittable_by_projectile"};  // of entities that are no mobs
// Of a node's definition: what it does when one bumps into it, or into what is behind it.
// The position lies in the node.
struct NodeHit {
  Handler<void(Object self, Vec pos, const Node&, const ItemDef&)> on_collide;
};
inline constexpr Field<NodeHit> of_node{"_wex_projectile"};

// The live one
inline constexpr Field<double> timer{"timer"};                // seconds since it came
inline constexpr Field<double> maximum_time{"maximum_time"};  // its own
inline constexpr Field<std::string> _owner{"_owner"};         // the id of who shot it
inline constexpr Field<Vec> _startpos{"_startpos"}, _last_pos{"_last_pos"};
inline constexpr Field<bool> _stuck{"_stuck"}, _in_player{"_in_player"}, _blocked{"_blocked"};
inline constexpr Field<bool> _is_critical{"_is_critical"};
inline constexpr Field<bool> was_stopped{"was_stopped"};  // by the shield of whom it has hit last
inline constexpr Field<Pos> _stuckin{"_stuckin"};
inline constexpr Field<double> _stucktimer{"_stucktimer"}, _stuckrechecktimer{"_stuckrechecktimer"};
inline constexpr Field<double> _deflection_cooloff{"_deflection_cooloff"};
inline constexpr Field<bool> _collectable{"_collectable"};       // it may become an item again
inline constexpr Field<std::string> _arrow_item{"_arrow_item"};  // the item string of what it was
inline constexpr Field<bool> _picked_up{"_picked_up"};           // its item was given back already
inline constexpr Field<double> _knockback{"_knockback"};         // more of it for whom it hits
inline constexpr Field<std::string> _itemstring{"_itemstring"};  // preferred to it when a player picks it up

void register_(Name name, EntityDef def);  // throws without behaviours
struct Options {
  Vec pos{0, 0, 0};
  std::optional<Vec> dir{};  // none: at rest
  double velocity = 0, drag = 0;
  Object owner{};
  std::string owner_id{}, staticdata{};
  std::optional<Vec> hand{};  // where it comes from, when it starts farther on: what lies between is in its way
  Value extra{};              // the caller's own data
};
inline constexpr Field<Value> extra{"extra"};
Object create(Name name, const Options& options);  // nobody when it can't be added
// Gravity, the drag of liquids, and the turn to where it flies. Absent: the velocity that it has, and no acceleration.
void projectile_physics(
    Object self, std::optional<Vec> velocity = {}, Vec acceleration = {0, 0, 0}, double seconds = 0);
// Its step, unless it has an own one. `moved` is what the movement of a physical one met.
void update_projectile(Object self, double seconds, const Moved& moved = {});
std::optional<Pos> node_hit(Object self);  // that it bumped into in this step

// For kinds that save themselves: what is the projectile's own, and how it looks.
Value own_table(Object self);
void set_own_table(Object self, const Value& table);
Value look_of(Object self);
void set_look(Object self, const Value& look);

// Behaviours
bool burns(Object self, double seconds);
bool has_owner_grace_distance(Object self, double seconds);  // it hits nobody near the place where it was shot
bool has_tracer(Object self, double seconds);
bool sticks(Object self, double seconds);  // what happens to one that does
bool collides_with_solids(Object self, double seconds);
bool collides_with_entities(Object self, double seconds);          // whoever is near
bool raycast_collides_with_entities(Object self, double seconds);  // whoever is in its way

void replace_with_item_drop(Object self, Vec pos);

}  // namespace tarnwick::wex_projectile
