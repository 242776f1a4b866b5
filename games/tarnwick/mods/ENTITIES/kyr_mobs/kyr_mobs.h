// Creatures. A module registers what is special about a kind; the framework gives each of them its life: it wanders,
// looks at players, falls, swims, burns, fights, breeds, is ridden and dies.
//
//   register_mob("mobs_yrm:squid", MobDef{.type = "animal", .textures = {{"squid.png"}}, .hp_min = 10, .hp_max = 10});
//
// Each concern has a file of its own, named in this header where its functions stand.
// life.cpp calls them, step by step.
#pragma once
#include "kyr_mobs/definition.h"

namespace tarnwick::kyr_mobs {

void register_mob(Name name, MobDef def);
MobDef* find_mob(Name name);  // as registered; to change it while the game loads. Nothing for no mob
const std::vector<MobDef*>& registered_mobs();
const std::set<Name>& spawning_mobs();  // their names: what a mob spawner may be set to
Mob* mob_of(Object object);             // nothing when it is none. Valid until the step ends, even when the mob goes

// Why a mob is hurt or dies: hit, light, rain, water, lava, fire, dps, cactus, drowning, suffocation, fall, cramming,
// unknown; none when others lowered its health.
struct Cause {
  Name cause{};
  Name type() const;         // punch, environment, light, fire, cactus, fall, cramming, unknown
  Object puncher{};          // hit
  std::optional<Vec> pos{};  // what its surroundings did, and
  Name node{};               // where it stands
};

// What an explosion may do to an entity besides calling this.
struct Blasted {
  bool damages = false, pushes = true;
  std::vector<ItemStack> drops{};
};
inline constexpr Field<Handler<Blasted(Object self, double damage)>> blast{"on_blast"};

// What it wears, as it was picked up.
struct ArmorList {
  ItemStack helmet{}, chestplate{}, boots{}, leggings{};
};

// Ways that a mob was sent along, with doors to open and close.
struct PathAction {
  bool open = true;
  Pos target{};
};
struct Waypoint {
  Pos pos{};
  int failed_attempts = 0;
  std::optional<PathAction> action{};
};
// The way to what it attacks.
struct Chase {
  std::vector<Pos> way{};
  bool following = false;
  double stuck_timer = 0;  // seconds since it last looked for a way
};

// A live mob. It begins with all that its definition says. What changes of that is saved with it, and so is what it has
// gone through; the list in saving.cpp names both. What it does at the moment isn't: it wakes standing, its looks are
// made anew. Whatever else a creature's module remembers lies in fields of the object, saved too when they are numbers,
// flags, texts, positions (Vec) or tables (Value): mob.object.set(_inv_size, 9).
struct Mob : MobDef {
  explicit Mob(Object object = {}, const MobDef& def = {});

  Object object;
  double& health;        // the object's field of that name
  Name state = "stand";  // stand, walk, runaway, attack, gowp, flop, die
  Object attack{}, following{};

  // Looks: those of a grown mob that was never sheared, from which the present ones follow.
  int texture_selected = 0;
  List<Text> base_texture{};
  Text base_mesh{};
  Vec base_size{1, 1, 1};
  Box base_colbox{}, base_selbox{};
  List<Text> worn_textures{};  // those that are shown; never saved
  std::vector<std::string> texture_mods{};
  Name _current_animation{};
  Object _locked_object{};  // its head is turned to it
  double frame_speed_multiplier = 1;
  double opinion_sound_cooloff = 0, jump_sound_cooloff = 0;  // seconds until it may be heard again
  double _particle_timer = 0;
  bool gotten = false;  // sheared or milked, and not yet recovered

  // Life
  bool on_spawn_run = false;         // on_spawn has answered true
  bool despawn_immediately = false;  // it goes as soon as nobody is near
  bool persistent = false;           // it never goes by itself
  Name jockey{};                     // its mount
  bool riden_by_jock = false;        // it is such a mount itself, and comes back with its rider
  ArmorList armor_list{};
  std::string nametag2{};    // its name while another text is shown
  double htimer = 0;         // seconds until its name shows again in place of other text
  bool leaving = false;      // the world, for now or for good
  bool has_dropped = false;  // dead, and its drops lie there

  // Motion
  Vec acc{0, 0, 0};  // its own drive, added to the velocity in each step
  std::optional<double> target_yaw{};
  double delay = 0;              // usual steps until it looks there
  bool _kb_turn = false;         // knocked back: it can't turn now
  bool shaking = false;          // trembles, as one does that is changing into something else
  bool is_Brillowmarch = false;  // hangs upside down, for the sake of its name
  bool _flowing = false;         // a stream carries it
  bool cram = false;             // one too many in its place, which hurts it
  double old_y = 0;              // where it last stood

  Micros awake_until = 0;  // though nobody is near

  // Surroundings, looked at once a second
  Name standing_in = "ignore", standing_on = "ignore", standing_under = "ignore";
  double time_of_day = 0.5;
  double env_damage_timer = 0, suffocation_timer = 0, breath = 15;
  bool has_breathed = false;  // since the last look
  double old_health = 0;

  // Wandering
  bool facing_fence = false, _jumping_cliff = false, _can_jump_cliff = false, move_in_group = true,
       look_at_players = false;
  int _jump_count = 0;
  double runaway_timer = 0;
  std::optional<Vec> _home{}, _bed{};

  // Ways
  std::optional<Vec> _target{};
  std::vector<Waypoint> waypoints{};
  std::optional<Waypoint> current_target{};
  Handler<void(Mob&)> callback_arrived{};
  double _pf_last_failed = 0;  // in seconds of the game; 0 = never

  // Fighting
  bool _aggro = false;
  double _check_aggro_timer = 0, target_time_lost = 0;  // in seconds of the game; 0 = in sight
  double timer = 0, blinktimer = 0, pause_timer = 0, dogshoot_count = 0, strafe_direction = 0;
  bool v_start = false;      // its fuse burns
  bool blinkstatus = false;  // shown brighter, while the fuse burns
  bool firing = false;       // shown while it shoots
  bool protected_ = false;   // whoever may not change its place can't hurt it
  Chase path{};
  double invul_timestamp = 0;  // when it was last hit: for half a second another blow only adds what it does more than
  double last_blow = 0;        // this one

  // Young ones
  bool tamed = false, horny = false;
  double hornytimer = 0;  // seconds in love, or in a young one's life
  double food = 0;        // what it has eaten towards being tame or in love
  double _luck = 0;       // of the player who fed it

  // Riders. Creatures that can be ridden set these.
  Object driver{};
  Vec driver_attach_at{0, 0, 0}, driver_eye_offset{0, 0, 0}, driver_scale{1, 1, 1}, player_rotation{0, 0, 0};
  double accel = 0, max_speed_forward = 0, max_speed_reverse = 0;
  double lava_counter = 0;  // seconds in lava under a rider
  int terrain_type = 0;     // 2 and 3: it swims with its rider

  // Does something later, unless the mob is gone by then.
  template <class F> void later(double seconds, F f) {
    after(seconds, [object = object, f = std::move(f)] {
      if (Mob* mob = mob_of(object)) f(*mob);
    });
  }

  // saving.cpp: anything of it that is saved, by its name. Nothing when there is no such thing.
  Value field(Name name) const;
  void set_field(Name name, const Value& value);
  bool change_field(Name name, const Value& value);  // the same for what people type: false when it can't be that

  // life.cpp: it wakes, is saved, takes its steps.
  void mob_activate(const std::string& data, double seconds_asleep);
  std::string get_staticdata();
  void leave();  // the world, for now or for good
  void on_step(double seconds, const Moved& moved);
  bool do_states(double seconds, bool awake);  // true: it is gone
  bool outside_limits();
  void update_tag();  // after its name has changed
  void jock_to(Name mount, Vec relative_pos, Vec rotation);

  // motion.cpp: what moves it, and how it turns.
  bool player_in_active_range();
  bool is_awake();                  // as long as a player is in range,
  void stay_awake(double seconds);  // and at least so long
  void check_suspend(bool awake);
  Player turns_back_to();               // nobody, unless it is at the edge of that range
  bool object_in_range(Object object);  // it could notice it
  Vec collision();                      // the push of those around it
  void set_speed(double speed);         // ahead; 0 = stands, but can be pushed
  double speed();
  std::optional<double> turn_by(double angle, double delay);
  std::optional<double> turn_in_direction(double dx, double dz, double delay);
  std::optional<double> set_yaw(double yaw, double delay = 0);  // over so many steps
  void check_smooth_rotation(double seconds);
  void update_roll();
  bool flight_check();  // it is in a node that it flies or swims in
  void check_entity_cramming();
  bool falling(Vec pos, const Moved& moved);  // true: the fall killed it
  void check_water_flow();

  // death.cpp: lower its health first, then ask. True when it is dead or dying.
  bool check_for_death(const Cause& cause = {});
  bool damage_mob(Name cause, double damage);  // both at once, for whole amounts
  bool check_dying();
  bool check_death_and_slow_mob(double seconds);
  void drop_items(bool cooked, int looting);

  // effects.cpp: what is heard and seen of it. Sounds are named by their place: mob_sound(&MobSounds::eat). Of those
  // that only say what it feels, one is heard in a second.
  void mob_sound(Sound MobSounds::*sound, bool is_opinion = false, bool fixed_pitch = false);
  void step_opinion_sound(double seconds);
  void add_texture_mod(const std::string& modifier);
  void remove_texture_mod(const std::string& modifier);
  void damage_effect(double damage);
  void add_particlespawners(const std::string& player);
  void remove_particlespawners(const std::string& player);
  void check_particlespawners(double seconds);
  void set_animation(Name animation, bool fixed_frame = false);  // fixed: its first picture only
  bool has_animation(Name name) const { return animation.find(name); }
  void check_head_swivel(double seconds);
  void set_animation_speed(double seconds);
  void set_textures(const List<Text>& textures);  // shown from now on, until it wakes the next time

  // hazards.cpp: what its surroundings do to it. True when it died.
  bool step_damage(double seconds, Vec pos);
  bool do_env_damage();
  bool deal_light_damage(Vec pos, double damage);

  // equipment.cpp
  void put_on_armor_groups();  // its rating protects it from now on
  void set_armor_texture();
  void check_item_pickup();

  // movement.cpp: it judges the ground and moves of its own accord.
  void stand();
  bool is_node_dangerous(Name node);
  bool is_node_waterhazard(Name node);
  bool target_visible(Vec origin);
  bool can_see(Vec from, Vec to);
  bool can_jump_cliff();
  std::string is_at_cliff_or_danger();  // what lies ahead; "" = nothing
  Name is_at_water_danger();
  bool stops_at_danger();  // before a drop or what hurts it, whomever it follows; through water it swims
  bool do_jump();
  bool follow_holding(Player player);
  void replace_node(Vec pos);
  void check_runaway_from();
  void check_follow();
  void flop();
  bool go_to_pos(Vec pos, std::optional<double> speed = {});
  void check_herd(double seconds);
  bool teleport(Object target);  // what its own do_teleport answers
  void animate_walk_or_fly();

  // idle.cpp: what it does when nothing happens.
  void env_danger_movement_checks(bool awake);
  void do_states_walk();
  void do_states_stand(bool awake);
  void do_states_runaway();

  // pathfinding.cpp
  bool ready_to_path(bool prioritised = false);
  // True when it is on its way.
  bool gopath(Vec target, Handler<void(Mob&)> callback_arrived = {}, bool prioritised = false);
  void check_gowp(double seconds);
  void do_pathfind_action(const PathAction& action);
  void interact_with_door(bool open, Pos target);

  // targeting.cpp: whom it fights.
  bool day_docile();
  void do_attack(Object object);
  void monster_attack();
  void npc_attack();
  void check_aggro(double seconds);
  void clear_aggro();

  // combat.cpp
  bool do_states_attack(double seconds);  // true: it blew itself up
  int dogswitch(double seconds);

  // chasing.cpp
  void smart_mobs(Vec pos, double seconds);

  // punching.cpp
  void on_punch(Object hitter, std::optional<double> since_last, const ToolCaps& caps, Vec direction);

  // breeding.cpp
  bool feed_tame(Player clicker, int feed_count, bool breed, bool tame, bool notake = false);  // true: it was food
  void check_breeding();
  void toggle_sit(Object clicker, double icon_height = 0);
  void tell_to_sit(bool sits);  // or else to roam

  // mount.cpp: steering, from do_custom.
  void drive(Name moving_anim, Name stand_anim, bool can_fly, double seconds);
  void on_detach_child(Object child);

  // placing.cpp
  bool despawn_allowed();
  bool check_despawn(Vec pos, double seconds);  // true: it is gone
};

// The nearest of the players who count, whoever joined first.
template <class F> Player nearest_player(Vec pos, F counts) {
  Player found;
  for (const Player player : players())
    if (counts(player) && (!found || distance(pos, player.pos()) < distance(pos, found.pos()))) found = player;
  return found;
}
inline Player nearest_player(Vec pos) {
  return nearest_player(pos, [](Player) { return true; });
}

// Players whom mobs neither attack nor follow.
std::set<std::string>& invis();
// The node there; where nothing is loaded or known, the fallback (ordinary ground when none is given).
const ItemDef& node_ok(Vec pos, Name fallback = {});
Name fallback_node();
bool within_limits(Vec pos, double radius = 0);  // of the map

// effects.cpp: a short puff.
struct Puff {
  double min_size = 0.5, max_size = 1, radius = 2, gravity = -14.715;
  int glow = 0;
  bool go_down = false;
};
void effect(Vec pos, double amount, const char* texture, const Puff& puff = {});
void death_effect(Vec pos, double yaw, const Box& collisionbox, bool rotate);  // death.cpp

// pathfinding.cpp: the points of a way, into the log of ways; one way behind another, when there are both.
void output_table(const std::vector<Waypoint>& way);
void append_paths(std::vector<Waypoint>& first, const std::vector<Waypoint>& second);

// punching.cpp: of a weapon's definition. One of them is heard when it hits a mob.
inline constexpr Field<List<Name>> hit_sounds{"sounds"};
// A mob minds what somebody has done to it as it does a blow; for harm without one, such as a potion's.
void answer_harm(Object victim, Object by);

// combat.cpp: any entity may blow up.
void entity_physics(Vec pos, double radius);                            // hurts everyone near
void safe_boom(Object entity, Vec pos, double strength);                // the land stays whole
void boom(Object entity, Vec pos, double strength, bool fire = false);  // the entity goes

bool is_pet_of(Object mob, Object who);
bool eats(const Mob& mob, Name item);                                     // breeding.cpp: it follows who holds that
Object spawn_child(Vec pos, Name mob);                                    // breeding.cpp; nobody when it can't be there
inline constexpr Field<bool> _kyr_not_consumable{"_kyr_not_consumable"};  // of an item that is never fed
// Mobs can be neither caught nor protected.
inline bool capture_mob(Mob&, Object) { return false; }
inline bool protect(Mob&, Object) { return false; }
void attach(Mob& mob, Player player);          // mount.cpp: into the saddle
std::optional<Vec> place_beside(Object seat);  // where a rider can stand; nothing when there is only lava around
void detach(Player player);                    // and off, to there
void fly(Mob& mob, double speed, bool shoots, Name arrow, Name moving_anim, Name stand_anim);  // where its rider looks

// placing.cpp: nobody when the place is refused or too small. "zombie" stands for "mobs_yrm:zombie".
Object spawn(Vec pos, Name mob);
bool has_room(const MobDef& def, Vec pos);
// Of an entity's definition: the room that it needs, if not its box.
inline constexpr Field<Box> spawnbox{"spawnbox"};
// Who shoots comes so near to their foe first, in nodes; without it they shoot as far as they see.
inline constexpr Field<double> shoots_within{"shoots_within"};

// spawning.cpp: where a kind comes into the world by itself.
struct SpawnEntry {
  Name name{};
  Name dimension = "overworld";
  Name type_of_spawning = "ground";    // ground, water, lava
  std::optional<List<Name>> biomes{};  // not given: everywhere
  int min_light = 0, max_light = 15;
  double chance = 1000;                              // weight among all
  double aoc = 136;                                  // only told in the log
  std::optional<double> min_height{}, max_height{};  // not given: those of the overworld
  Handler<bool(Vec)> check_position{};
};
void spawn_specific(SpawnEntry entry);  // its heights must be given
void spawn_setup(SpawnEntry entry);
void non_spawn_specific(Name mob, Name dimension, int min_light, int max_light);  // only for the light of mob spawners
struct LightRange {
  int min = 0, max = 15;
};
LightRange mob_light_lvl(Name mob, Name dimension);
void register_custom_biomecheck(Handler<Name(Vec)> biome_at);  // answers in place of the map's own biomes
// So many of a kind around a place, above such nodes. The last one; nobody when it had no room.
Object spawn_group(Pos pos, const SpawnEntry& entry, const Filters& ground, int amount);

// projectiles.cpp: what mobs shoot. The projectile goes after any of the calls.
struct MobArrow {
  Visual visual = Visual::sprite;
  Vec visual_size{1, 1, 1};
  List<Text> textures{};
  double velocity = 1;  // nodes a second
  Box collisionbox{0, 0, 0, 0, 0, 0};
  Handler<void(Object self, Player)> hit_player{};
  Handler<void(Object self, Object mob)> hit_mob{};
  Handler<void(Object self, Object)> hit_object{};              // anything else, and mobs when the above isn't given
  Handler<void(Object self, Vec pos, const Node&)> hit_node{};  // without it, it flies through
  bool drop = false;                                            // an item of its name lies where it hit a node
  bool homing = false;                                          // turns to `_target` while it sees it
  double _lifetime = 7;
  bool _is_fireball = false;
  Handler<std::optional<bool>(Object self, Object)> allow_punching{};  // false: flies past it
  List<DamageGroup> damage{};
  Handler<void(Object self, Object puncher, Vec direction)> on_punch{};  // not given: flies back
  Handler<void(Object self, const std::string& data, double seconds_asleep)> on_activate{};
  Handler<void(Object self, double seconds)> on_step{};  // in place of update_arrow
  std::optional<double> rotate{};                        // degrees from where it flies
  Text tail_texture{};                                   // leaves a trail
  double tail_size = 5, expire = 0.25;
  int glow = 0;
  Fields fields{};
};
void register_arrow(Name name, const MobArrow& arrow);
// For `shoot_arrow`: so much higher that what falls on its way still hits whom the mob fights.
Vec against_fall(const Mob& mob, Vec from, Vec direction, double speed);
void update_arrow(Object self, double seconds);
Handler<void(Object self, Object)> get_arrow_damage_func(double damage, Name type = "arrow");
// Fields of the live projectile. Whoever adds one launches it by setting the first; others vanish.
inline constexpr Field<bool> switch_{"switch"};
inline constexpr Field<double> velocity{"velocity"};
inline constexpr Field<bool> homing{"homing"};
inline constexpr Field<Object> _target{"_target"}, _shooter{"_shooter"};
inline constexpr Field<Vec> _saved_shooter_pos{"_saved_shooter_pos"};

// eggs.cpp
void register_egg(Name mob, Text description, const char* background, const char* overlay, bool egg_shape = false,
    bool hidden = false);
void register_conversion(Name old, Name now);  // entities of the old name become mobs of the new one
inline constexpr Field<Name> _convert_to{"_convert_to"};
inline constexpr Field<Handler<void(Object)>> _on_after_convert{"_on_after_convert"};
void strip_staticdata(Value& data);  // its looks are chosen anew

}  // namespace tarnwick::kyr_mobs
