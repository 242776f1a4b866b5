// What a module says about a kind of mob. Whatever it leaves out is as it stands here.
#pragma once
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_mobs {

struct Mob;
struct Cause;

// Sounds that a mob makes by itself; one without a name is silent.
struct MobSounds {
  Sound random{}, damage{}, death{}, eat{}, jump{}, flop{}, fuse{}, attack{}, shoot_attack{}, explode{};
  double distance = 10, base_pitch = 1;
};

// Pictures of the model: {{{"stand", 0, 20}, {"walk", 20, 40, 30}}}. The framework plays stand, walk, run, fly, jump,
// punch, punch2, shoot, fuse, sit, die and jockey.
struct Frames {
  Name name{};
  double first = 0, last = 0, speed = 0;  // pictures a second; 0 = speed_normal
  bool once = false;                      // not again and again
};
struct MobAnimation {
  List<Frames> frames{};
  double speed_normal = 15, walk_speed = 25;
  const Frames* find(Name name) const {
    for (const Frames& f : frames)
      if (f.name == name) return &f;
    return nullptr;
  }
};

enum class Looting : std::uint8_t { none, common, rare };  // the enchantment gives more of it, or makes it likelier
struct MobDrop {
  Name name{};        // an item string: what it wore remembers more than its name
  double chance = 1;  // once in so many times
  int min = 1, max = 1;
  Looting looting = Looting::none;
  double looting_factor = 0.01;                          // rare: more chance by level
  Handler<double(int level)> looting_chance_function{};  // the chance itself
  bool looting_ignore_chance = false;                    // common: even when the chance wasn't met
};

// That weapon always deals so much.
struct Immunity {
  Name item;
  double damage;
};
struct Replacement {
  Name what, with;  // what it eats, and what is left of it
  double offset;    // how far above its feet
};
struct DealtEffect {
  Name name{};
  int level = 1;
  double dur = 0;
};

struct MobDef {
  Name name{};  // given by the registration
  Text description{};
  Name type{};                        // monster, animal, npc
  Name spawn_class{};                 // hostile, passive, water, water_ambient, axolotl, ...: each has its own limit
  std::optional<bool> can_despawn{};  // not given: unless it is passive
  Handler<bool(Vec)> can_spawn{};
  Handler<bool(Vec, int light, int artificial, int sky)> spawn_check{};
  int spawn_in_group = 4, spawn_in_group_min = 1;  // so many come together, at most and at least
  bool unused = false;                             // has no help entry
  bool is_boss = false;                            // knows no status effects

  // Looks
  Visual visual = Visual::mesh;
  Text mesh{};
  List<List<Text>> textures{};  // each mob draws one of these sets
  List<Text> child_texture{}, gotten_texture{};
  Text gotten_mesh{};  // gotten: sheared or milked
  Vec visual_size{1, 1, 1};
  Box collisionbox{-0.25, -0.25, -0.25, 0.25, 0.25, 0.25};  // its top lies at 0.79 at least
  std::optional<Box> selectionbox{};                        // not given: the collision box
  // From the front of the model to where it goes: in degrees, and in radians once registered.
  double rotate = 0;
  double stepheight = 0.6;
  bool makes_footstep_sound = false, use_texture_alpha = false;
  int glow = 0;
  bool noyaw = false;  // never turns
  std::string nametag{};
  Name head_swivel{};          // the bone that looks at players; none: its head doesn't move
  double head_yaw_offset = 0;  // degrees; radians once registered
  double head_pitch_multiplier = 1;
  double head_eye_height = 1;  // above its feet
  double head_max_yaw = 0.66 * M_PI, head_max_pitch = 0.45 * M_PI;
  double bone_eye_height = 1.4, horizontal_head_height = 0;
  std::optional<Vec> head_bone_position{};  // not given: the two above
  double curiosity = 1;                     // the higher, the sooner it looks at somebody, and away again
  char head_yaw = 'y';                      // the axis of the bone that it turns on: y or z
  int wears_armor = 0;                      // which texture shows what it wears, 1 = the first; 0 = wears nothing
  List<Name> may_wear{};                    // one in twenty comes with one of these on, and drops it in the end
  MobAnimation animation{}, child_animations{};
  MobSounds sounds{};
  std::optional<MobSounds> sounds_child{};
  List<const Particles*> particlespawners{};  // {keep(Particles{...})}

  // Health and what hurts it
  double hp_min = 5, hp_max = 10;
  double damage = 0;  // of its hand
  Groups armor{};     // none given: {{"fleshy", 100}}
  int xp_min = 0, xp_max = 0;
  double breath_max = 15;  // -1: never drowns
  bool breathes_in_water = false;
  double light_damage = 0, sunlight_damage = 0, water_damage = 0, lava_damage = 8, fire_damage = 1, rain_damage = 0;
  bool suffocation = true;
  bool fall_damage = true;
  double fall_speed = -14.715;
  List<Immunity> immune_to{};
  bool instant_death = false;          // its body doesn't lie there
  bool fire_resistant = false;         // never burns
  bool fire_damage_resistant = false;  // burns and doesn't mind
  bool ignited_by_sunlight = false;
  bool harmed_by_heal = false;  // the undead: healing potions hurt them, harming ones heal
  bool knock_back = true;
  List<MobDrop> drops{};
  Handler<void(Mob&, double damage, const kyr_damage::Reason&)> deal_damage{};  // in place of less health
  // Punched: an answer of false ends it.
  Handler<std::optional<bool>(Mob&, Object hitter, std::optional<double> since_last, const ToolCaps&, Vec direction)>
      do_punch{};
  Handler<bool(Mob&, Vec, const Cause&)> on_die{};  // true: it has seen to everything, the mob just goes
  Handler<void(Mob&, double damage)> on_blast{};

  // Movement
  double walk_velocity = 1, run_velocity = 2, follow_velocity = 2.4;
  bool jump = true;
  double jump_height = 4;
  bool fly = false;     // or swims
  List<Name> fly_in{};  // none given: air
  bool floats = true, floats_on_lava = false;
  double fear_height = 0;   // the drop that it refuses; 0 = none
  double walk_chance = 50;  // percent
  bool pushable = true;
  int pathfinding = 0;  // 1: looks for ways, 2: breaks through as well
  double view_range = 16;
  List<Name> follow{};               // what it follows and eats
  bool nofollow = false;             // it eats that, but doesn't follow it
  int replace_rate = 0;              // eats once in so many seconds; 0 = never
  List<Replacement> replace_what{};  // one of these is tried each time
  double replace_delay = 0;
  Handler<std::optional<bool>(Mob&, Vec, const Node& old, const Node& now)> on_replace{};  // false: not this one
  bool runaway = false;                                                                    // from players who hit it
  List<Name> runaway_from{};                                                               // entities, or "player"
  Handler<bool(Mob&, Object target)> do_teleport{};

  // Fighting
  Name attack_type{};           // dogfight, shoot, dogshoot, explode, custom
  double attack_frequency = 1;  // seconds between blows
  double reach = 3;
  Name arrow{};               // the entity that it shoots
  double shoot_interval = 0;  // 0 = never shoots
  double shoot_offset = 0;    // how far above its position the arrow starts
  Handler<void(Mob&, Vec from, Vec direction)> shoot_arrow{};
  Handler<void(Mob&, Vec target)> custom_attack{};
  Handler<void(Mob&, double seconds)> attack_state{}, on_attack{};
  bool double_melee_attack = false;  // strikes with either hand
  int dogshoot_switch = 0;           // 1: begins with shooting, 2: with its hands; 0 = by distance alone
  double dogshoot_count_max = 5;     // seconds of shooting
  double dogshoot_count2_max = 0;    // seconds of fighting with its hands; 0 = as long as the shooting
  bool strafes = false;              // runs around its target while it shoots
  bool shooter_avoid_enemy = false;  // backs away from a target that is nearer than this:
  double avoid_distance = 9;
  double explosion_strength = 0, explosion_radius = 1, explosion_damage_radius = 0;  // 0 = twice the radius
  double explosion_timer = 3;                                                        // seconds that its fuse burns
  bool allow_fuse_reset = true;            // the fuse goes out when its target hides, or gets as far away as this:
  double explosiontimer_reset_radius = 0;  // 0 = no distance is enough
  bool stop_to_explode = true;             // stands while its fuse burns
  bool passive = false;                    // never attacks
  bool docile_by_day = false;              // attacks by night alone
  bool attacks_monsters = false, attack_animals = false, attack_npcs = false;
  bool group_attack = false;      // joins in when one of its kind is hit,
  List<Name> group_attack_for{};  // or one of these
  List<Name> specific_attack{};   // only these, or "player"; none given: all
  bool owner_loyal = false;       // attacks what its owner hits
  bool extra_hostile = false;     // attacks everything but these:
  Handler<bool(Object)> attack_exception{};
  DealtEffect dealt_effect{};

  // Life
  std::string owner{};
  Name order{};  // sit, roam, follow, stand, sleep, work
  bool child = false;
  Handler<std::optional<bool>(Mob& parent, Mob& other)> on_breed{};  // false: the young one is already there
  Handler<void(Mob&)> on_grown{};
  double lifetimer = 57.73;                         // seconds until it may go
  List<Text> pick_up{};                             // items whose names hold one of these texts
  Handler<Answer(Mob&, Object item)> on_pick_up{};  // what is left of it
  bool ignores_nametag = false;                     // can't be named
  Handler<bool(Mob&, Object child)> detach_child{};
  Handler<bool(Mob&)> on_spawn{};  // called each time it wakes until it answers true
  Handler<void(Mob&, const std::string& data, double seconds_asleep)> after_activate{};
  Handler<std::optional<bool>(Mob&, double seconds)> do_custom{};  // in each step; false ends it
  Handler<void(Mob&, Object clicker)> on_rightclick{};
  Handler<void(Mob&, Vec)> on_lightning_strike{};
  Name spawn_small_alternative{};
  bool can_open_doors = false;

  Fields fields{};  // what else all of its kind have
};

}  // namespace tarnwick::kyr_mobs
