// kyr_raids.cpp: how a raid goes on, from the first wave to the fireworks.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_bells/kyr_bells.h"
#include "kyr_events/kyr_events.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_raids/parts.h"

namespace tarnwick::kyr_raids {
namespace {

using kyr_events::Event;
using kyr_events::Start;

constexpr Name mobs[] = {"mobs_yrm:pillager", "mobs_yrm:vindicator", "mobs_yrm:witch", "mobs_yrm:evoker"};
struct Wave {
  int count[std::size(mobs)];
};
constexpr Wave waves[] = {{{5, 1, 0, 0}}, {{4, 3, 0, 0}}, {{4, 1, 1, 0}}, {{5, 2, 3, 0}}, {{5, 5, 1, 1}}},
               extra_wave{{5, 5, 1, 1}};
constexpr Name omen = "bad_omen";
constexpr double near = 64, spawn_radius = 32;
constexpr int spawn_points = 12;

constexpr Field<std::vector<Object>> of_wave{"mobs"};
constexpr Field<double> health_max{"health_max"};
// The wave, with those who have fallen asleep.
struct Seen {
  Vec pos;
  double health;
};
constexpr Field<std::map<Object, Seen>> last_seen{"kyr_raids:last_seen"};
// Where each of them came last, and when.
struct Halt {
  Vec pos;
  Micros since;
};
constexpr Field<std::map<Object, Halt>> halts{"kyr_raids:halts"};
// Of a raider: the village, how many raids had been won there when it came, its wave, how many there are, and how
// strong its own was.
constexpr Field<Vec> raid_village{"raid_village"};
constexpr Field<int> raids_before{"raids_before"}, raid_wave{"raid_wave"}, raid_waves{"raid_waves"};
constexpr Field<double> raid_strength{"raid_strength"};

std::string victories(Vec village) { return cat("won at ", node_at(village)); }
int raids_won(Vec village) { return module_storage("kyr_raids").whole(victories(village)); }

// Where it still raids. Who slept through the end of its raid does so no more.
const Vec* target_of(Object mob) {
  const Vec* village = mob[raid_village];
  return village && mob[raids_before] == raids_won(*village) ? village : nullptr;
}

bool is_anybody_near(const Event& event) {
  return std::ranges::any_of(players(), [&](Player player) { return distance(player.pos(), event.pos) < near; });
}

// Nobody has beaten a raider who has come to where the land sleeps.
bool is_asleep(Object mob, const Seen& seen) {
  constexpr Vec one_step{1, 1, 1};
  const bool is_awake_land = is_active(node_at(seen.pos - one_step)) && is_active(node_at(seen.pos + one_step));
  return !mob && seen.health > 0 && !is_awake_land;
}

// The strength that the wave has left. Mobs that slept in between are found again, one after the other.
double check_mobs(Event& event) {
  std::vector<Object>& left = event.fields.get(of_wave);
  std::map<Object, Seen>& seen = event.fields.get(last_seen);
  std::erase_if(left, [](Object mob) { return !mob; });
  for (const Object object : all_entities())
    if (const Vec* village = target_of(object); village && *village == event.pos && !std::ranges::count(left, object))
      left.push_back(object);
  std::erase_if(seen, [](const auto& known) { return !is_asleep(known.first, known.second); });
  for (const Object mob : left) seen[mob] = {mob.pos(), mob[health].value_or(0)};
  double sum = 0;
  for (const auto& [_, mob] : seen) sum += mob.health;
  return sum;
}

// A raid comes to those who bring an omen. Where raiders are left of one that nobody remembers it goes on for whoever
// comes, even though the villagers have fled.
std::vector<Start> find_victims() {
  std::vector<Start> starts;
  for (const Object object : all_entities())
    if (const Vec* village = target_of(object))
      for (const Player player : players())
        if (distance(player.pos(), *village) < near) starts.push_back({*village, player.name()});
  for (const Player player : players())
    if (kyr_potions::has_effect(player, omen))
      if (const auto bed = find_village(player.pos())) starts.push_back({*bed, player.name()});
  return starts;
}

// A raid that nobody remembers, as after a restart, goes on where its raiders still stand.
void go_on(Event& event, double strength) {
  event.fields.set(health_max, strength);
  for (const Object mob : event.fields.get(of_wave)) {
    event.stage = std::max(event.stage, mob[raid_wave].value_or(1));
    event.max_stage = mob[raid_waves].value_or(event.max_stage);
    event.fields.set(health_max, std::max(event.fields.get(health_max), mob[raid_strength].value_or(0)));
  }
}

void fill_bar(Event& event, double strength) {
  event.percent = std::max(0.0, strength / event.fields.get(health_max) * 100);
}

// The worst omen counts, whoever bears it.
void begin(Event& event) {
  event.fields.set(of_wave, {});
  event.fields.set(health_max, 1);
  for (const Player player : players())
    if (distance(player.pos(), event.pos) < near && kyr_potions::get_effect_level(player, omen) > 1)
      event.max_stage = std::size(waves) + 1;
  const double strength = check_mobs(event);
  if (strength == 0) return;
  go_on(event, strength);
  fill_bar(event, strength);
}

// Open ground on a side of the village; nothing when that side has none with room for a raider.
std::optional<Pos> find_ground(Vec village, int side, const Filters& ground) {
  constexpr int least_light = 8;  // not in caves
  constexpr Pos reach{5, 50, 5};
  const double angle = side * 2 * M_PI / spawn_points;
  const Pos middle = node_at(village + Vec{std::cos(angle), 0, std::sin(angle)} * spawn_radius);
  std::vector<Pos> places = find_nodes_under_air(middle - reach, middle + reach, ground);
  shuffle(places);
  const auto found = std::ranges::find_if(places, [](Pos place) {
    return light_at(place.above(), 0.5).value_or(0) >= least_light &&
           kyr_mobs::has_room(*kyr_mobs::find_mob(mobs[0]), place.above());
  });
  return found == places.end() ? std::nullopt : std::optional(*found);
}

bool stands_near(Pos place) {
  constexpr double surprise = 24;
  return std::ranges::any_of(players(), [&](Player player) { return distance(player.pos(), place) < surprise; });
}

// In a jungle, by the sea or where the land isn't loaded many sides have no meadow. A raid doesn't end for that. While
// there is another place, raiders don't come out of the air beside whoever defends the village, nor where the land
// sleeps.
std::optional<Pos> choose_side(Vec village) {
  const int first = random_int(1, spawn_points);
  constexpr Name meadows[] = {
      "group:grass_block", "group:grass_block_snow", "group:snow_cover", "group:sand", "kyr_core:ice"};
  constexpr Name bare[] = {"group:dirt"};
  std::optional<Pos> last_resort;
  for (const Filters& ground : {Filters(meadows), Filters(bare)})
    for (int i = 0; i < spawn_points; ++i) {
      const auto place = find_ground(village, first + i, ground);
      if (place && is_active(*place) && !stands_near(*place)) return place;
      if (!last_resort) last_resort = place;
    }
  return last_resort;
}

// Who gets no farther for minutes, as in a ditch or before a fence with a golem behind it, sets out again from another
// side. Else a raid could go on for ever, and nobody would know where.
void set_out_again(Event& event) {
  constexpr double farther = 16;  // than the longest ditch
  const Micros patience = to_micros(180);
  std::map<Object, Halt>& known = event.fields.get(halts);
  std::erase_if(known, [](const auto& halt) { return !halt.first; });
  for (Object raider : event.fields.get(of_wave)) {
    Halt& halt = known.try_emplace(raider, Halt{raider.pos(), step_time()}).first->second;
    const bool is_stuck = distance(halt.pos, raider.pos()) < farther;
    if (is_stuck && step_time() - halt.since < patience) continue;
    if (is_stuck && !stands_near(node_at(raider.pos())))
      if (const auto place = choose_side(event.pos)) raider.set_pos(Vec(place->above()) - Vec{0, 0.5, 0});
    halt = {raider.pos(), step_time()};
  }
}

std::optional<int> progress(Event& event) {
  if (!is_anybody_near(event)) return {};
  const double strength = check_mobs(event);
  if (event.stage == 0 && strength > 0) go_on(event, strength);
  fill_bar(event, strength);
  for (const Object mob : event.fields.get(of_wave)) drive_on(mob, event.pos);
  set_out_again(event);
  return event.fields.get(last_seen).empty() ? std::optional(kyr_events::next_stage) : std::nullopt;
}

void spawn_wave(Event& event, Vec pos) {
  const Wave& wave = event.stage <= static_cast<int>(std::size(waves)) ? waves[event.stage - 1] : extra_wave;
  std::vector<Object>& spawned = event.fields.get(of_wave);
  double& strength = event.fields.get(health_max) = 0;
  for (std::size_t kind = 0; kind < std::size(mobs); ++kind)
    for (int i = 0; i < wave.count[kind]; ++i) {
      const Object object = kyr_mobs::spawn(pos, mobs[kind]);
      kyr_mobs::Mob* mob = kyr_mobs::mob_of(object);
      if (!mob) continue;
      object.set(raidmob, true);
      object.set(raid_village, event.pos);
      object.set(raids_before, raids_won(event.pos));
      object.set(raid_wave, event.stage);
      object.set(raid_waves, event.max_stage);
      mob->persistent = true;  // or some would be gone after a restart
      strength += mob->health;
      spawned.push_back(object);
      mob->gopath(event.pos, {}, true);  // all of them: in turn only the first one would set out
    }
  for (Object raider : spawned) raider.set(raid_strength, strength);
}

}  // namespace

bool spawn_raid(Event& event) {
  const std::optional<Pos> place = choose_side(event.pos);
  kyr_bells::ring_once(event.pos);
  if (!place) return true;
  log_action("[kyr_raids] Raid Spawn Position chosen at ", *place, ".");
  spawn_wave(event, place->above());
  std::vector<Object>& spawned = event.fields.get(of_wave);
  if (event.stage == 1 && !spawned.empty()) {
    shuffle(spawned);
    promote_to_raidcaptain(spawned[0]);
  }
  log_action("[kyr_raids] Raid Spawned. Illager Count: ", spawned.size(), ".");
  return spawned.empty();
}

namespace {

bool is_beaten(Event& event) {
  if (!is_anybody_near(event)) return false;
  check_mobs(event);
  return event.stage >= event.max_stage && event.fields.get(last_seen).empty();
}

// All who defended the village are its heroes. Whoever helped to slay a captain has an omen too, which would bring the
// next raid at once.
void end(Event& event) {
  module_storage("kyr_raids").set(victories(event.pos), raids_won(event.pos) + 1);
  for (const Player player : players()) {
    const bool is_near = distance(player.pos(), event.pos) < near;
    if (is_near) kyr_achievements::unlock(player.name(), "kyr:hero_of_the_village");
    if (is_near || player.name() == event.player) kyr_potions::clear_effect(player, omen);
  }
  make_firework(open_sky_above(event.pos));
}

void load() {
  load_captains();
  kyr_events::register_event("raid",
      {
          .readable_name = "Raid",
          .max_stage = static_cast<int>(std::size(waves)),
          .enable_bossbar = true,
          .exclusive_to_area = 128,
          .cond_start = find_victims,
          .on_start = begin,
          .cond_progress = progress,
          .on_stage_begin = spawn_raid,
          .cond_complete = is_beaten,
          .on_complete = end,
      });
  load_new_year();
}

const Module module{"kyr_raids",
    {
        .needs = {"kyr_bows", "kyr_events", "kyr_mobs", "kyr_potions", "kyr_banners", "mobs_yrm"},
    },
    load};

}  // namespace

std::optional<Pos> find_bed(Vec pos) { return find_node_near(pos, 32, {"kyr_beds:bed_red_bottom"}, true); }
bool find_villager(Vec pos) {
  return std::ranges::any_of(objects_near(pos, 8), [](Object object) { return object.is("mobs_yrm:villager"); });
}

// It runs against a wall after a player whom it doesn't see. Under a roof they are left alone.
static bool needs_a_door(const kyr_mobs::Mob& mob) {
  constexpr double patience = 3;  // seconds
  constexpr int under_the_sky = 15;
  if (mob.state != "attack" || !mob.attack.is_player() || mob.target_time_lost == 0) return false;
  return static_cast<double>(step_time()) / 1e6 - mob.target_time_lost > patience &&
         light_at(node_at(mob.attack.pos()).above(), 0.5) == under_the_sky;
}

// Nobody is called away from a fight, and nobody falls asleep because the players are far away: neither they nor the
// villagers and golems whom they meet.
void drive_on(Object attacker, Vec village) {
  constexpr double until_next_call = 5;  // seconds
  kyr_mobs::Mob* mob = kyr_mobs::mob_of(attacker);
  if (!mob) return;
  mob->stay_awake(until_next_call);
  for (const Object object : objects_near(attacker.pos(), mob->view_range))
    if (kyr_mobs::Mob* other = kyr_mobs::mob_of(object); other && other->type == "npc")
      other->stay_awake(until_next_call);
  const bool is_idle = mob->state == "stand" || mob->state == "walk", is_shut_off = needs_a_door(*mob);
  if ((!is_idle && !is_shut_off) || !mob->ready_to_path()) return;
  if (is_shut_off) {
    const Vec foe = mob->attack.pos();
    mob->clear_aggro();
    mob->gopath(foe);
    return;
  }
  std::vector<Object> villagers = objects_near(village, near);
  std::erase_if(villagers, [](Object object) { return !object.is("mobs_yrm:villager"); });
  shuffle(villagers);  // some can't be reached
  mob->gopath(villagers.empty() ? village : villagers[0].pos());
}

std::optional<Pos> find_village(Vec pos) {
  const auto bed = find_bed(pos);
  return bed && find_villager(*bed) ? bed : std::nullopt;
}

}  // namespace tarnwick::kyr_raids
