// What the files of this module share among themselves.
#pragma once
#include "kyr_util/steps.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

inline constexpr double DEFAULT_FALL_SPEED = -9.81 * 1.5;
inline constexpr double safe_fall = 5;        // nodes
inline constexpr double kept_of_speed = 0.7;  // in a usual step, without a drive

// Each file's own beginning, in this order.
void load_effects();
void load_life();
void load_death();
void load_equipment();
void load_mounts();
void load_pathfinding();
void load_spawning();
void load_placing();

// Settings as they were when the game began.
struct Rules {
  bool griefing = settings().flag("mobs_griefing", true), damage = settings().flag("enable_damage", true);
};
const Rules& rules();

void add_mob(Object self, const std::string& data, double seconds_asleep);  // its entity has woken

void note_sleep(const Mob& mob);  // life.cpp: its owner still finds it
void note_waking(const Mob& mob);

void give_name(Mob& mob, std::string_view name);  // that a player has chosen

// saving.cpp: what a mob is, as a table; and a mob that takes over such a table.
Value saved_fields(const Mob& mob);
void restore_fields(Mob& mob, const Value& fields);

void draw_armor(Mob& mob);    // equipment.cpp: what it comes with
void take_on_look(Mob& mob);  // life.cpp: of its age, sheared or not
void stand_upright(Mob& mob);
void free_mount(Object rider);  // it lives on by itself, also once the world is left
void vanish(Object mob);        // its fire goes out as well
// targeting.cpp: whether it sees whom it fights; nothing: it has let go
std::optional<bool> watch_target(Mob& mob);
void answer_hit(Mob& victim, Object weapon, bool is_deadly);  // it and those around it turn against who is behind that
Object who_is_behind(Object weapon);   // punching.cpp: the archer rather than the arrow, as long as they are there
bool was_just_struck(const Mob& mob);  // and feels no other blow now

// placing.cpp: who lives with people, in a village or in a tower doesn't go by itself.
bool stays_for_good(const Mob& mob);

// spawning.cpp
struct SpawnCounts {
  int tests = 0, group_members = 0;
};
const SpawnCounts& spawn_counts();  // since the game began
bool logs_spawning();
std::string to_tenths(Vec pos);  // placing.cpp: for the log

// movement.cpp
void log_movement(const Mob& mob, std::string_view what);
bool is_solid(Pos pos);  // in the way; unknown nodes are
// What ends a fall from there: ground, a liquid or a fire, but no vines that hang in the air.
std::optional<Pos> ground_below(Vec from, double depth);
bool hides(Pos pos);                               // who stands behind it, as no ladder or open door does
bool leads_to(Vec from, Vec to, const Box& body);  // straight: not past a wall, a fence or a closed door

// chasing.cpp: how it gets to whom it fights.
inline constexpr double looks_for_way_every = 0.5;  // seconds
bool is_free_land(Vec pos);                         // nobody has protected it
Vec next_on_way(Mob& mob);                          // straight to its target, else along the way that it has found
void turn_towards(Mob& mob, Vec way);
double speed_towards(Mob& mob, Vec way);
bool shies(Mob& mob, Vec way);  // from a drop or harm before it

// avoiding.cpp: fire, cacti, thorns and the like, of which it keeps clear.
bool is_unharmed(Mob& mob, Vec from, Vec to);  // by what lies on that way
bool faces_harm(Mob& mob);                     // with its next step
bool is_harmful(Mob& mob, Pos place);          // to stand there
// The same for one that has time to go round a corner. Who is brave walks through what only pricks or singes it.
bool strolls_into_harm(Mob& mob, bool is_brave);
bool leads_into_danger(Mob& mob, Vec way);              // or over a deep drop
std::optional<Vec> way_round_harm(Mob& mob, Vec goal);  // where to go first; nothing: there is no harm, or no way

// pathfinding.cpp: the node in which somebody stands: above a slab or a bed, and beside the fence, the pane or the door
// on which they lean.
Pos place_of(Vec feet);

// So long after a fight it is awake, wherever the players are.
inline constexpr double returns_within = 20;  // seconds

inline bool is_among(Name name, const List<Name>& names) { return std::ranges::find(names, name) != names.end(); }
// Lava doesn't hurt it, but it can't walk on it as a strider does: it swims there as others do in water, and wants out.
inline bool swims_in(const Mob& mob, Name node) {
  return mob.lava_damage == 0 && !mob.floats_on_lava && !mob.fly && group(node, "lava");
}
// Who lives with people would be gone from them in the sea, also one that can't drown.
inline bool strolls_round(Mob& mob, Name node) {
  return mob.is_node_waterhazard(node) || (mob.type == "npc" && group(node, "water"));
}
inline bool is_hazard(Mob& mob, Name node) {
  return mob.is_node_dangerous(node) || mob.is_node_waterhazard(node) || swims_in(mob, node);
}
bool stands_in_danger(Mob& mob);  // idle.cpp: on a stroll it heads for land then
bool runs_out_of_fire(Mob& mob);  // or off what else hurts it there; false: it stands well
bool is_open(Vec from, Vec to);   // movement.cpp: grass and flowers hide nobody, and stop no arrow

// aiming.cpp: the place in somebody's body to which the way is free; nothing: they are behind a wall. The usual one, so
// high above their feet, comes first; else their middle.
std::optional<Vec> open_part(Vec from, Object who, std::optional<double> usual = {});
struct Aim {
  Vec from, at;
};
std::optional<Aim> take_aim(const Mob& mob);  // at whom it fights

inline Vec eyes_of(Object who) {
  constexpr double share = 0.9;  // of a creature's height
  return who.is_player() ? Player(who).eye_pos() : who.pos() + Vec{0, who.collision_box().y1 * share, 0};
}
// From its position to the node before it.
inline Vec front_reach(const Mob& mob) { return yaw_direction(mob.object.yaw()) * (mob.collisionbox.x1 + 0.5); }

// The nearest of the living who count and whom it sees.
template <class F> Object nearest_visible(Mob& mob, const std::vector<Object>& around, F counts) {
  constexpr Vec head{0, 1, 0};
  const Vec pos = mob.object.pos();
  double nearest = mob.view_range + 1;
  Object found;
  for (const Object other : around) {
    const double far = distance(pos, other.pos());
    if (far >= nearest || other.health() <= 0 || !counts(other)) continue;
    // Somebody may look over a parapet.
    if (!mob.can_see(pos + head, other.pos() + head) && !mob.can_see(eyes_of(mob.object), eyes_of(other))) continue;
    nearest = far;
    found = other;
  }
  return found;
}

void fly_on_level(Mob& mob);  // once it no longer rises or sinks to its target

inline Vec feet_of(const Mob& mob) { return mob.object.pos() + Vec{0, mob.object.collision_box().y0, 0}; }
// From its feet up.
inline Box body_of(const Mob& mob) {
  const Box box = mob.object.collision_box();
  return {box.x0, 0, box.z0, box.x1, box.y1 - box.y0, box.z1};
}
inline Vec middle_of(const Mob& mob) {
  const Box& box = mob.collisionbox;
  return mob.object.pos() + Vec{0, (box.y1 - box.y0) / 2, 0};
}
constexpr Box halved(const Box& b) { return {b.x0 / 2, b.y0 / 2, b.z0 / 2, b.x1 / 2, b.y1 / 2, b.z1 / 2}; }

// Whole seconds of the game, never 0. Time that somebody lets pass at once counts like any other.
inline std::int64_t game_seconds() { return step_time() / 1'000'000; }

}  // namespace tarnwick::kyr_mobs
