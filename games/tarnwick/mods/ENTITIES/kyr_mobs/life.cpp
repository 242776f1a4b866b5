// life.cpp: a mob wakes, takes its steps and is saved; players nearby keep it in the world.
#include "engine/base/guarded.h"
#include "engine/client/seen.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/companions.h"
#include "kyr_mobs/flying.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_mobs {
namespace {

using kyr_util::check_dtime_timer;

// In nodes and seconds. keep_alive lifts a lifetimer to kept_alive, and get_staticdata lets a
// leaving mob go if it has no more than that left. Both must use the same number, or the time lent
// by a nearby player would keep the mob for good.
constexpr double keep_alive_radius = 47, kept_alive = 20;
constexpr int edge = 90;  // nodes before the end of the map that mobs keep away from
constexpr int seconds_between_warnings = 60;
constexpr Field<Mob> live{"kyr_mobs:mob"};
constexpr Field<Vec> _jockey_seat{"_jockey_seat"}, _jockey_turn{"_jockey_turn"};  // how it sits on its mount

// The settings are read once, when the state is made, so changing them in a running game has no
// effect here.
struct State {
  bool debug = settings().flag("mobs_debug", false);
  bool logs_despawning = settings().flag("kyr_logging_mobs_spawn", true);
  bool development = settings().flag("kyr_development", false);
  double since_keep_alive = 0;
  std::int64_t last_warning = 0;
};
PerGame<State> shared;

// Those that it drew at first, unless its definition has lost them since.
void choose_look(Mob& mob) {
  // texture_selected counts from 1, and 0 means that nothing is chosen. With two textures a saved
  // 5 falls back to 0 and is drawn again, while a saved 2 without a base_texture takes the second
  // texture once more.
  const int looks = static_cast<int>(mob.textures.size());
  if (mob.texture_selected > looks) mob.texture_selected = 0;
  if (mob.base_texture.size() && mob.texture_selected) return;
  if (!mob.texture_selected) mob.texture_selected = looks ? random_int(1, looks) : 0;
  mob.base_texture =
      mob.texture_selected ? mob.textures[static_cast<std::size_t>(mob.texture_selected) - 1] : List<Text>{};
  // take_on_look starts from these each time, so they must hold the full-grown look. The return
  // above keeps a mob that already has its look from overwriting them.
  mob.base_mesh = mob.mesh;
  mob.base_size = mob.visual_size;
  mob.base_colbox = mob.collisionbox;
  mob.base_selbox = *mob.selectionbox;
}

// A difficult world may have raised the least health above the most.
int draw_health(const Mob& mob) {
  // Both ends are rounded up, and the lower one is capped: with a least of 30 and a most of 20 the
  // draw is from 20 to 20, so random_int gets no reversed range.
  const int most = static_cast<int>(std::ceil(mob.hp_max));
  return random_int(std::min(static_cast<int>(std::ceil(mob.hp_min)), most), most);
}

// The general notice appears at most about once a minute, however many mobs fail, but the details
// below it are logged for each error.
void report(const Mob& mob, std::string_view error) {
  if (const std::int64_t now = wall_time(); now - shared->last_warning > seconds_between_warnings) {
    shared->last_warning = now;
    log_line(Level::none,
        "A game crashing bug was prevented. Please provide debug.log information to Dunvale dev team "
        "for investigation. (Search for: --- Bug report start)");
  }
  const std::optional<Vec> pos = mob.object.find_pos();
  const Value place = pos ? Value(*pos) : Value();
  if (pos && node_name(node_at(*pos)) == "ignore") log_warning("Pos is ignored: ", dump(place));
  log_action("--- Bug report start (please provide a few lines before this also for context) ---");
  log_action("Error: ", dump(error));
  log_action("Bug info: ", dump(place));
  log_action("Bug info additional: ", dump(saved_fields(mob)));
  log_action("--- Bug report end ---");
}

// What can remove or kill the mob comes first, and the step ends there, since everything after it
// works on a living object. Then follow the body, the will of a mob that is awake, and last its
// state.
void take_step(Mob& mob, double seconds, const Moved& moved) {
  const Object object = mob.object;
  const std::optional<Vec> pos = object.find_pos();
  if (!pos || mob.check_despawn(*pos, seconds) || mob.outside_limits()) return;
  mob.check_death_and_slow_mob(seconds);
  if (mob.falling(*pos, moved) || mob.step_damage(seconds, *pos) || mob.state == "die") return;

  // Asked once, so that the whole step goes by one answer, whatever the calls below change.
  const bool awake = mob.is_awake();
  mob.check_suspend(awake);
  mob.check_water_flow();
  mob._can_jump_cliff = !mob._jumping_cliff && mob.can_jump_cliff();
  mob.flop();
  mob.check_smooth_rotation(seconds);
  if (awake) {
    if (mob.driver) mob.acc = {0, 0, 0};  // its rider alone decides where it goes
    mob.set_animation_speed(seconds);
    mob.check_head_swivel(seconds);
    if (!mob.driver && check_dtime_timer(object, seconds, "onstep_engage", 0.2)) {
      mob.check_follow();
      mob.check_runaway_from();
      mob.monster_attack();
      mob.npc_attack();
    }
    if (mob.following && !mob.driver) mob.stops_at_danger();
    if (!mob.driver) mob.check_herd(seconds);
    if (mob.jump_sound_cooloff > 0) mob.jump_sound_cooloff -= seconds;
    mob.do_jump();
  }
  // A sleeping mob gets here too, but of this block just the breeding reaches it.
  if (check_dtime_timer(object, seconds, "onstep_occassional", 1)) {
    if (awake) {
      mob.check_item_pickup();
      mob.set_armor_texture();
      mob.step_opinion_sound(seconds);
    }
    mob.check_breeding();
  }
  mob.check_aggro(seconds);
  mob.check_particlespawners(seconds);
  // An empty answer doesn't equal false, so it takes an explicit false to end the step. do_states
  // is then skipped, and with it the countdown of pause_timer.
  if (mob.do_custom && mob.do_custom(mob, seconds) == false) return;
  if (mob.do_states(seconds, awake)) return;
  if (shared->debug) mob.update_tag();
}

// Its mount went when it fell asleep: it brings the next one.
void mount_again(Mob& rider, Name mount) {
  // jock_to left both of these on the rider. Without them there is no seat to put it on, and it
  // stays on foot.
  const Vec *seat = rider.object[_jockey_seat], *turn = rider.object[_jockey_turn];
  if (seat && turn) rider.jock_to(mount, Vec(*seat), Vec(*turn));
}

// Monsters that neither burn nor fight would gather around a house for ever: after a day they may leave.
constexpr Field<Micros> near_player_since{"kyr_mobs:near_player_since"};
// The clock starts when keep_alive first finds the monster near a player, and an attack seen by
// such a check starts it again. Once more than 1200 seconds have passed, keep_alive stops renewing
// its lifetimer, and the usual despawning can take it.
bool has_waited_long(const Mob& mob) {
  constexpr double a_day = 1200;
  if (mob.type != "monster") return false;
  if (!mob.object[near_player_since] || mob.state == "attack") Object(mob.object).set(near_player_since, step_time());
  return step_time() - *mob.object[near_player_since] > to_micros(a_day);
}

// Steps are added up until a second is full, so the search around the players runs about once a
// second and not in each step.
void keep_alive(double seconds) {
  if ((shared->since_keep_alive += seconds) < 1) return;
  shared->since_keep_alive = 0;
  for (const Player player : players())
    for (const Object object : objects_near(player.pos(), keep_alive_radius))
      if (Mob* mob = mob_of(object); mob && !has_waited_long(*mob)) {
        // A longer lifetimer is left as it is; one of 3 becomes 20.
        mob->lifetimer = std::max(kept_alive, mob->lifetimer);
        mob->despawn_immediately = false;
      }
}

bool is_word(std::string_view text) {
  // The parameter is an unsigned char because std::isalnum is undefined for negative values, which
  // a plain char can have outside ASCII.
  return !text.empty() && std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c); });
}

// Apart from the three fixed words, part of a name is enough: "cow" selects "try:cow".
bool is_selected(const Mob& mob, const std::string& which) {
  if (which == "all") return true;
  if (which == "monster") return mob.type == "monster";
  if (which == "passive") return mob.type != "monster" && mob.type != "npc";
  return contains(mob.name.text(), which);
}

// `how`: which of them go.
bool is_meant(const Mob& mob, std::string_view how, bool near) {
  // These two words pick mobs at any distance. Otherwise a nametag or an owner's taming protects a
  // mob, even within the range.
  if (how == "nametagged") return !mob.nametag.empty();
  if (how == "tamed") return mob.tamed;
  return near && mob.nametag.empty() && !mob.tamed;
}

// Splits at the first blank: "cow 5" gives "cow" and "5". Without a parameter blank is 0 and
// monsters are meant. "all  5", with two blanks, leaves " 5", which is no word, so nothing is
// removed.
CommandAnswer clear_mobs(const std::string& caller, const std::string& parameter) {
  if (parameter.empty())
    tell(caller, S("Default usage. Clearing hostile mobs. For more options please type: /help clearmobs").str());
  const std::size_t blank = std::min(parameter.find(' '), parameter.size());
  const std::string which = parameter.empty() ? "monster" : parameter.substr(0, blank);
  const std::string how = blank < parameter.size() ? parameter.substr(blank + 1) : "";
  if (!is_word(which) || (blank < parameter.size() && !is_word(how))) return {};
  // A range of 0 stands for no limit. With a limit the caller's own position is needed, so nothing
  // is near if that player isn't found.
  const double range = read_number(how).value_or(0);
  const Player player = find_player(caller);
  for (const Object object : all_entities()) {
    const Mob* mob = mob_of(object);
    if (!mob || !is_selected(*mob, which)) continue;
    const bool near = range <= 0 || (player && distance(player.pos(), object.pos()) <= range);
    if (is_meant(*mob, how, near)) vanish(object);
  }
  return {};
}

}  // namespace

// Stops a pet before its next bit of way leads into danger. Speed and acceleration are tested
// apart, because a pet that stands still may already be pushing towards an edge.
void keep_footing(Mob& pet) {
  constexpr double a_bit = 0.1;
  const Vec v = pet.object.velocity();
  if (pet.fly || pet.driver) return;
  if (v.y != 0) {
    pet.stops_at_danger();
    return;
  }
  // Measured from a step's height above the feet, so that a ledge the pet can climb doesn't count
  // as a wall.
  const Vec over_step = feet_of(pet) + Vec{0, pet.stepheight, 0};
  const auto is_free = [&](Vec way) { return has_place(over_step + normalize(way) * a_bit, body_of(pet)); };
  const auto leads_off = [&](Vec way) {
    if (way == Vec{0, 0, 0}) return false;
    const Vec along_x{way.x, 0, 0}, along_z{0, 0, way.z};
    // A slanting way that is blocked, with just one axis free, becomes a slide along that axis.
    // With (1, 0, 1) against a wall in x, the place tested for danger is (0, 0, 0.1) ahead, where
    // the pet will really go.
    const bool slides = !is_free(way) && is_free(along_x) != is_free(along_z);  // along a wall
    return leads_into_danger(pet, normalize(!slides ? way : is_free(along_x) ? along_x : along_z) * a_bit);
  };
  if (leads_off({v.x, 0, v.z})) pet.object.set_velocity({0, 0, 0});
  if (leads_off(pet.acc)) pet.acc = {0, 0, 0};
}

// A mount that keeps this mark is removed by mob_activate when it next wakes, so a rider that goes
// for good has to clear it.
void free_mount(Object rider) {
  if (Mob* mount = mob_of(rider.parent())) mount->riden_by_jock = false;
}

// The mount is freed first, while the rider still has a parent to ask for.
void vanish(Object mob) {
  free_mount(mob);
  kyr_burning::extinguish(mob);
  kyr_util::remove_entity(mob);
}

// Fish that could take a step would leave the water over its shore, and die there.
double step_height(const Mob& mob) {
  const bool only_swims = mob.fly && !mob.jump;
  return only_swims ? 0 : mob.stepheight;
}

// Until it is turned upside down again: its box is that of one that stands.
void stand_upright(Mob& mob) {
  // update_roll moved the mob by y0 + y1 when it turned it, so a box from 0 to 1.5 left it 1.5
  // higher. This takes the same amount back and clears the mark, and update_roll can turn it
  // afresh. It needs the upright box, so take_on_look must have run before.
  if (std::exchange(mob.is_Brillowmarch, false))
    mob.object.set_pos(mob.object.pos() - Vec{0, mob.collisionbox.y0 + mob.collisionbox.y1, 0});
}

// Everything is worked out from the base_ fields and not from the present values, so it can run at
// each waking without halving a child twice. The child's part comes last: its texture wins over
// the gotten one, while a gotten mesh stays.
void take_on_look(Mob& mob) {
  mob.worn_textures = mob.base_texture;
  mob.mesh = mob.base_mesh;
  mob.visual_size = mob.base_size;
  mob.collisionbox = mob.base_colbox;
  mob.selectionbox = mob.base_selbox;
  if (mob.gotten && mob.gotten_texture.size()) mob.worn_textures = mob.gotten_texture;
  if (mob.gotten && !mob.gotten_mesh.empty()) mob.mesh = mob.gotten_mesh;
  if (mob.child) {
    mob.visual_size = mob.base_size / 2;
    if (mob.child_texture.size()) mob.worn_textures = mob.child_texture;
    if (mob.child_animations.frames.size()) mob.animation = mob.child_animations;
    mob.collisionbox = halved(mob.base_colbox);
    mob.selectionbox = halved(mob.base_selbox);
  }
  mob.object.change_properties([&mob](Properties& p) {
    p.textures = mob.worn_textures;
    p.mesh = mob.mesh;
    p.visual_size = mob.visual_size;
    p.collision_box = mob.collisionbox;
    p.selection_box = *mob.selectionbox;
    p.step_height = step_height(mob);
    p.glow = mob.glow;
    p.collides_with_objects = false;
  });
}

// Null for an object that carries no mob, such as a dropped item, so callers check it.
Mob* mob_of(Object object) { return const_cast<Mob*>(object[live]); }

// The definition is copied into the mob, so a field changed on one mob leaves its kind and its
// fellows as they were.
Mob::Mob(Object object, const MobDef& def)
    : MobDef(def), object(object), health(object.fields().get(tarnwick::health)), breath(def.breath_max) {}

namespace {

// Where somebody's animals are, also those that sleep since nobody is near. Their owner finds them again.
std::string key_of_sleepers(const std::string& owner) { return cat("sleeping_pets_of_", owner); }

engine::OwnAnimal described(const Mob& mob) {
  const Text* kind = mob.object[description];
  return {!mob.nametag.empty() ? mob.nametag : kind ? kind->str() : cat(mob.name), mob.object.pos()};
}

// Entries without a readable position are passed over.
std::vector<engine::OwnAnimal> sleeping_pets(const std::string& owner) {
  std::vector<engine::OwnAnimal> pets;
  const Value stored = deserialize(module_storage("kyr_mobs").text(key_of_sleepers(owner)));
  for (const auto& [_, pet] : stored.entries())
    if (const auto pos = pet["pos"].pos()) pets.push_back({pet["name"].text(), *pos});
  return pets;
}

void keep_sleeping(const std::string& owner, const std::vector<engine::OwnAnimal>& pets) {
  Value list = Value::table();
  for (const engine::OwnAnimal& pet : pets) {
    Value entry = Value::table();
    entry.set("name", pet.name);
    entry.set("pos", pet.pos);
    list.add(std::move(entry));
  }
  module_storage("kyr_mobs").set(key_of_sleepers(owner), pets.empty() ? "" : serialize(list));
}

bool has_owner(const Mob& mob) { return mob.tamed && !mob.owner.empty(); }

// Joins the saved list with the mobs now in the world. Sleepers whose place is active are dropped
// from the first, or a pet could be named twice.
std::vector<engine::OwnAnimal> animals_of(Player owner) {
  std::vector<engine::OwnAnimal> pets = sleeping_pets(owner.name());
  std::erase_if(pets, [](const engine::OwnAnimal& pet) { return is_active(node_at(pet.pos)); });  // it would be awake
  for (const Object object : engine::all_entities())
    if (const Mob* mob = mob_of(object); mob && has_owner(*mob) && mob->owner == owner.name() && mob->health > 0)
      pets.push_back(described(*mob));
  return pets;
}

}  // namespace

void note_sleep(const Mob& mob) {
  constexpr std::size_t most = 40;  // of one owner
  if (!has_owner(mob) || mob.health <= 0) return;
  std::vector<engine::OwnAnimal> pets = sleeping_pets(mob.owner);
  // The oldest entry makes room. One is enough, as the list grows by one at a time.
  if (pets.size() >= most) pets.erase(pets.begin());
  pets.push_back(described(mob));
  keep_sleeping(mob.owner, pets);
}

// Finds the entry by position, so it must run after restore_fields has brought back the owner and
// before stand_upright may move the mob.
void note_waking(const Mob& mob) {
  constexpr double same_place = 0.1;
  if (!has_owner(mob)) return;
  std::vector<engine::OwnAnimal> pets = sleeping_pets(mob.owner);
  const Vec pos = mob.object.pos();
  if (std::erase_if(pets, [pos](const engine::OwnAnimal& pet) { return distance(pet.pos, pos) < same_place; }))
    keep_sleeping(mob.owner, pets);
}

// An entity whose name has no definition gets no mob, and nothing is activated.
void add_mob(Object self, const std::string& data, double seconds_asleep) {
  if (const MobDef* def = find_mob(self.entity_name())) self.set(live, Mob(self, *def));
  if (Mob* mob = mob_of(self)) mob->mob_activate(data, seconds_asleep);
}

void Mob::mob_activate(const std::string& data, double seconds_asleep) {
  // "remove" is what get_staticdata returns for a mob that shouldn't come back.
  if (data == "remove" || (type == "monster" && settings().flag("only_peaceful_mobs", false))) return vanish(object);
  Value stored = deserialize(data);
  if (stored.is_table()) {
    // Here mesh is still that of the definition, so a difference means that the model has changed
    // since the mob was saved. The saved look is stripped before it can be restored.
    if (stored["base_mesh"].text() != mesh.str()) strip_staticdata(stored);
    restore_fields(*this, stored);
    note_waking(*this);
  }
  const Name mount = jockey;
  choose_look(*this);
  take_on_look(*this);
  stand_upright(*this);
  // One that was saved without any was dying, and goes on with that.
  if (!stored[tarnwick::health.name]) health = draw_health(*this);
  put_on_armor_groups();
  // Taken after stand_upright, so neither waking nor being set right counts as a fall.
  old_y = object.pos().y;
  old_health = health;
  object.set_texture_modifier("");
  set_yaw(random_real(0, 2 * M_PI), 6);
  update_tag();
  set_animation("stand");
  // This mount was saved under a rider. The rider brings a new one through mount_again, so keeping
  // this one would leave two.
  if (riden_by_jock) return object.remove();
  if (!mount.empty()) later(0, [mount](Mob& rider) { mount_again(rider, mount); });
  // An on_spawn that returns false is asked again at the next waking, until it returns true.
  if (on_spawn && !on_spawn_run) on_spawn_run = on_spawn(*this);
  if (!wears_armor) armor_list = {};
  else if (!stored) draw_armor(*this);
  set_armor_texture();
  if (!object[kyr_potions::_kyr_potions]) object.set(kyr_potions::_kyr_potions, Value::table());
  kyr_potions::_load_entity_effects(object);
  if (after_activate) after_activate(*this, data, seconds_asleep);
}

// The engine also asks for a copy while the mob lives on, so nothing of it changes here.
std::string Mob::get_staticdata() {
  if (has_dropped) return "remove";
  // leaving is set by leave, so a copy asked for in between can't end the mob.
  if (leaving && despawn_allowed() && lifetimer <= kept_alive) {
    if (shared->logs_despawning)
      log_action("[kyr_mobs] Mob ", name, " despawns at ", round_away(object.pos()), " - out of range");
    return "remove";
  }
  kyr_potions::save_entity_effects(object);
  return serialize(saved_fields(*this));
}

void Mob::leave() {
  leaving = true;
  for (const Player player : players()) remove_particlespawners(player.name());
}

// An error costs a mob the rest of this step and no more: it stays in the world and tries again in
// the next. In development and where errors pass on, it goes through to the caller.
void Mob::on_step(double seconds, const Moved& moved) {
  if (shared->development || errors_pass_on()) return take_step(*this, seconds, moved);
  try {
    take_step(*this, seconds, moved);
  } catch (const std::exception& error) {
    report(*this, error.what());
  }
}

// Returns true if the step should end at once, which here comes from an attack alone. A pause
// holds back all states, and "gowp" goes before fire and fighting.
bool Mob::do_states(double seconds, bool awake) {
  if (pause_timer > 0) {
    pause_timer -= seconds;
    return false;
  }
  env_danger_movement_checks(awake);
  if (state == "gowp") {
    check_gowp(seconds);
    return false;
  }
  const bool minds_fire = tamed && !fly && !driver && state != "runaway";
  if (minds_fire && runs_out_of_fire(*this)) return false;  // and fights on beside it
  if (state == "attack") return do_states_attack(seconds);
  hover(*this);
  if (tamed && state != "runaway") keep_footing(*this);
  // Attacks, hovering and footing are handled in each step that gets this far; the calmer states
  // below are timed at one second.
  if (!check_dtime_timer(object, seconds, "onstep_dostates", 1)) return false;
  if (state == "stand") do_states_stand(awake);
  else if (state == "walk") do_states_walk();
  else if (state == "runaway") do_states_runaway();
  return false;
}

// With a limit of 1000, a mob is free up to 910 and halted beyond that. Setting "stand" also keeps
// the nearer warning from being logged again while it stands there. True ends the step in both
// cases.
bool Mob::outside_limits() {
  const Vec pos = object.pos();
  const int limit = kyr_vars::vars().mapgen_limit;
  const double farthest = std::max({std::abs(pos.x), std::abs(pos.y), std::abs(pos.z)});
  if (farthest <= limit - edge) return false;
  if (farthest > limit) {
    log_action("Warning mob past limits of worldgen: ", pos);
  } else if (state != "stand") {
    log_action("Warning mob close to limits of worldgen: ", pos);
    state = "stand";
    set_animation("stand");
    object.set_acceleration({0, 0, 0});
    object.set_velocity({0, 0, 0});
  }
  return true;
}

void Mob::update_tag() {
  object.set(tarnwick::nametag, nametag);
  std::string shown = nametag;
  if (shared->debug)
    shown = cat("name = '", nametag.empty() ? name.str() : nametag, "'\nstate = '", state, "'\norder = '", order,
        "'\nattack = ", attack.id(), "\nhealth = ", health, "\nbreath = ", breath, "\ngotten = ", gotten,
        "\ntamed = ", tamed, "\nhorny = ", horny, "\nhornytimer = ", hornytimer, "\nrunaway_timer = ", runaway_timer,
        "\nfollowing = ", following.id(), "\nlifetimer = ", lifetimer);
  // Properties are changed only if the text differs, since this may run in each step.
  if (object.properties().nametag == std::string_view(shown)) return;
  object.change_properties([&shown](Properties& p) { p.nametag = Text(shown); });
}

void Mob::jock_to(Name mount, Vec relative_pos, Vec rotation) {
  if (!object) return;
  jockey = mount;
  object.set(_jockey_seat, relative_pos);
  object.set(_jockey_turn, rotation);
  // The mark is set after spawn has returned. Were it there during mob_activate, the new mount
  // would be removed at once.
  Mob* below = mob_of(spawn(object.pos(), mount));
  if (!below) return;
  below->docile_by_day = false;
  below->riden_by_jock = true;
  object.attach(below->object, {}, relative_pos, rotation);
}

void load_life() {
  engine::own_animals.replace(animals_of);
  engine::on_step.add(keep_alive);
  // falling measures from old_y: without this, a mob teleported from 100 down to 10 would be hurt
  // for a fall of 90.
  engine::on_teleport.add([](Object object) {
    if (Mob* mob = mob_of(object)) mob->old_y = object.pos().y;
  });
  if (settings().flag("only_peaceful_mobs", false))
    on_join.add([](Player player) { tell(player.name(), S("Peaceful mode active! No monsters will spawn.").str()); });
  register_command("clearmobs",
      {
          .parameters = S("[all|monster|passive|<mob name> [<range>|nametagged|tamed]]"),
          .description = S(
              "Removes specified mobs except nametagged and tamed ones. For the second parameter, use nametagged/tamed "
              "to select only nametagged/tamed mobs, or a range to specify a maximum distance from the player."),
          .privileges = {"maphack"},
          .run = clear_mobs,
      });
}

}  // namespace tarnwick::kyr_mobs
