// spawning.cpp: every ten seconds, mobs come into the world somewhere around each player.
#include <ranges>
#include "engine/mapgen/biomes.h"
#include "kyr_mobs/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double seconds_between_cycles = 10;
// The two radii of the shell around a player in which candidates lie. The farther one is also the
// distance within which a class is counted against its cap.
constexpr double nearest = 24, farthest = 128;  // nodes from the player
// No more than ten of a class within 32 nodes, whatever its own cap. The usual cap is for classes
// without an entry in the table below.
constexpr double close_by = 32, close_cap = 10, usual_cap = 15;
constexpr double keeps_from_edge = 150;
// A column is searched up to 16 nodes above and below the point that was drawn.
constexpr int half_column = 16;
constexpr int first_tries = 16, later_tries = 8;
constexpr Name hostile = "hostile";

struct ClassCap {
  Name spawn_class;
  const char* setting;
  double usual;
};
constexpr ClassCap class_caps[] = {
    {hostile, "kyr_mob_cap_monster", 70},
    {"passive", "kyr_mob_cap_animal", 10},
    {"ambient", "kyr_mob_cap_ambient", 15},
    {"water", "kyr_mob_cap_water", 8},
    {"water_ambient", "kyr_mob_cap_water_ambient", 20},
    {"water_underground", "kyr_mob_cap_water_underground", 5},
    {"axolotl", "kyr_mob_cap_axolotl", 2},
};

// The most light in which monsters come: from lamps, and from the sky.
struct Darkness {
  Name dimension;
  const char* setting;
  double lamps;
  const char* sky_setting;
  double sky;
};
// Where no sky setting is named, State puts 15 for the sky, so that lamps alone decide. In a
// dimension that isn't listed, is_light_right() refuses monsters that have no check of their own.
constexpr Darkness darknesses[] = {
    {"overworld", "kyr_mobs_overworld_threshold", 0, "kyr_mobs_overworld_sky_threshold", 7},
    {"nether", "kyr_mobs_nether_threshold", 11},
    {"end", "kyr_mobs_end_threshold", 0},
};

constexpr Name farm_animals[] = {
    "mobs_yrm:pig", "mobs_yrm:cow", "mobs_yrm:sheep", "mobs_yrm:chicken", "mobs_yrm:horse", "mobs_yrm:donkey"};

// One for each game. The settings are read once, when it is made, so later changes to them have no
// effect here. The reference to the settings has to stay the first member, since those after it
// are initialised from it.
struct State {
  const Settings& set = settings();
  bool spawns = set.flag("mobs_spawn", true);
  bool spares_protected = set.flag("mobs_spawn_protected", true);
  bool modern_lighting = set.flag("kyr_mobs_modern_lighting", true);
  double passive_light = set.number("kyr_mobs_overworld_passive_threshold", 7);
  double peaceful_percentage = set.number("kyr_mob_peaceful_percentage_spawned", 30);
  double peaceful_group_percentage = set.number("kyr_mob_peaceful_group_percentage_spawned", 15);
  double hostile_group_percentage = set.number("kyr_mob_hostile_group_percentage_spawned", 20);
  double cap_hostile = set.number("kyr_mob_cap_hostile", 300),
         cap_non_hostile = set.number("kyr_mob_cap_non_hostile", 300);
  double cap_total = set.number("kyr_mob_cap_total", 500), cap_player = set.number("kyr_mob_cap_player", 75);
  std::map<Name, double> caps;
  std::map<Name, Darkness> monster_light;
  kyr_util::Logger log = kyr_util::make_kyr_logger("kyr_logging_mobs_spawn", "Mobs spawn");

  std::vector<SpawnEntry> spawn_dictionary;
  struct OtherLight {
    Name dimension;
    LightRange range;
  };
  // Light ranges of mobs that have no spawn entry, kept for mob_light_lvl() alone.
  std::map<Name, OtherLight> non_spawn;
  Handler<Name(Vec)> custom_biomecheck{};
  std::vector<SpawnEntry> drawn_from;  // those that were registered before the first cycle
  double weight = 0;                   // of them all
  double since_cycle = 0;
  SpawnCounts counts;

  State() {
    for (const ClassCap& cap : class_caps) caps[cap.spawn_class] = set.number(cap.setting, cap.usual);
    // By value, as the table is constant and each copy takes in the server's settings.
    for (Darkness dark : darknesses) {
      dark.lamps = set.number(dark.setting, dark.lamps);
      dark.sky = dark.sky_setting ? set.number(dark.sky_setting, dark.sky) : 15;
      monster_light[dark.dimension] = dark;
    }
  }
};
PerGame<State> state;

template <class... P> void debug(const P&... p) {
  if (state->log.enabled()) state->log(cat(p...));
}

// The roll must be below the percentage: with 30, the rolls 1 to 29 pass, and with 1 or less none
// does.
bool passes(double percentage) { return random_int(1, 100) < percentage; }

std::optional<Pos> any_of(const std::vector<Pos>& places) {
  if (places.empty()) return {};
  return places[static_cast<std::size_t>(random_int(0, static_cast<int>(places.size()) - 1))];
}

// A server may set how often a mob comes, in a setting of the mob's name: "chance,aoc". False: never.
bool heed_setting(SpawnEntry& entry) {
  // The entry is changed in place, so this has to run before it is put into the dictionary. Parts
  // that can't be read as numbers leave the entry's own values: "50" changes the chance alone,
  // "50,3" both, and a chance of 0 keeps the mob out.
  const std::optional<std::string> wanted = settings().get(entry.name.text());
  if (!wanted) return true;
  const std::vector<std::string> parts = split(*wanted, ",");
  if (parts.size() > 0) entry.chance = read_number(parts[0]).value_or(entry.chance);
  if (parts.size() > 1) entry.aoc = read_number(parts[1]).value_or(entry.aoc);
  if (entry.chance == 0) {
    log_warning("[kyr_mobs] ", entry.name, " has spawning disabled");
    return false;
  }
  log_action("[kyr_mobs] Chance setting for ", entry.name, " changed to ", entry.chance, " (total: ", entry.aoc, ")");
  return true;
}

// A place on the ground or on a liquid. Most are near.
std::optional<Pos> get_next_mob_spawn_pos(Vec player) {
  // Squaring the random number draws the distances inwards: u = 0.5 gives 24 + 104 * 0.25 = 50, so
  // half of all tries lie within 50 nodes although the shell reaches to 128.
  const double u = random_real(), far = nearest + (farthest - nearest) * u * u;
  Vec way{0, 0, 0};
  double square = 0;
  // Points outside the unit ball are thrown away, or the corners of the cube would be favoured and
  // directions be uneven. Those almost at the centre go as well, because the vector is divided by
  // its length below.
  while (square < 1e-6 || square > 1) {
    way = {random_real(-1, 1), random_real(-1, 1), random_real(-1, 1)};
    square = dot(way, way);
  }
  way *= far / std::sqrt(square);
  const Vec goal = player + way;
  if (std::max({std::abs(goal.x), std::abs(goal.y), std::abs(goal.z)}) >
      kyr_vars::vars().mapgen_limit - keeps_from_edge)
    return {};

  // Half the height of the outer sphere in this column. The root can't be of a negative number, as
  // way is never longer than farthest.
  const double aside = way.x * way.x + way.z * way.z, reach = std::sqrt(farthest * farthest - aside);
  double low = player.y - reach, high = player.y + reach;
  // The column passes through the inner sphere, so only the part on the side of the drawn point is
  // searched. Straight above the player, aside is 0 and the range goes from 24 to 128 nodes up.
  if (aside < nearest * nearest) {
    const double gap = std::sqrt(nearest * nearest - aside);
    if (way.y > 0) low = player.y + gap;
    else high = player.y - gap;
  }
  const Pos middle = node_at(goal);
  const int bottom = std::max(static_cast<int>(std::floor(low)), middle.y - half_column);
  const int top = std::min(static_cast<int>(std::ceil(high)), middle.y + half_column);
  std::vector<Pos> places = find_nodes_under_air(
      {middle.x, bottom, middle.z}, {middle.x, top, middle.z}, {"group:solid", "group:water", "group:lava"});
  // The column was rounded outwards to whole nodes, so its ends can lie slightly outside the
  // shell.
  std::erase_if(places, [player](Pos place) {
    const double away = distance(player, place);
    return away < nearest || away > farthest;
  });
  return any_of(places);
}

// A try fails when the point is too near the edge of the map or its column has no surface. Empty
// when all tries are used up.
std::optional<Pos> find_candidate(Vec player, int tries) {
  std::optional<Pos> found;
  while (!found && tries-- > 0) found = get_next_mob_spawn_pos(player);
  if (found) debug("Candidate: ", *found);
  return found;
}

bool is_light_right(const SpawnEntry& entry, const MobDef& def, Pos place) {
  // The upper four bits of a node's light are what lamps give it. A place whose light isn't known
  // counts as dark.
  const int light = light_at(place).value_or(0), lamps = get_node(place).light >> 4;
  const int sky = natural_light_at(place, time_of_day()).value_or(0);
  // The order decides who has the say: without modern lighting the entry's range alone, then the
  // mob's own check, then the rule for its type. With the usual settings, peaceful mobs need a
  // light of at least 8, while monsters in the overworld need no lamplight at all and at most 7
  // from the sky.
  if (!state->modern_lighting) return entry.min_light <= light && light <= entry.max_light;
  if (def.spawn_check) return def.spawn_check(Vec(place), light, lamps, sky);
  if (def.type != "monster") return light > state->passive_light;
  const auto dark = state->monster_light.find(kyr_worlds::pos_to_dimension(place));
  return dark != state->monster_light.end() && lamps <= dark->second.lamps && sky <= dark->second.sky;
}

bool is_biome_right(const SpawnEntry& entry, Pos place) {
  if (!entry.biomes) return true;
  // A registered check takes the place of the biome lookup entirely.
  if (state->custom_biomecheck) return is_among(state->custom_biomecheck(Vec(place)), *entry.biomes);
  const Biome* biome = biome_here(place);
  return biome && is_among(biome->name, *entry.biomes);
}

// What keeps it from coming there; nothing when it may.
const char* obstacle(const SpawnEntry& entry, const MobDef& def, Pos ground) {
  // The ground is the node below the mob and place the one it would fill. The first obstacle found
  // is returned, so when several apply, the log names just that one.
  const Name below = node_name(ground);
  const Pos place = ground.above();
  const auto [mg_min, mg_max] = std::pair(kyr_vars::vars().mg_overworld_min, kyr_vars::vars().mg_overworld_max);
  if (!find_item(below) || below == "kyr_core:bedrock") return "ground";
  // Entries without heights are held to those of the overworld. For other dimensions they have to
  // be given, which spawn_specific() insists on.
  if (place.y < entry.min_height.value_or(mg_min) || place.y > entry.max_height.value_or(mg_max)) return "height";
  const Name kind = entry.type_of_spawning;
  // Leaves are refused even where they are solid.
  if (kind == "ground" && (!group(below, "solid") || group(below, "leaves"))) return "no solid ground";
  if (kind == "water" && !group(below, "water")) return "no water";
  if (kind == "lava" && !group(below, "lava")) return "no lava";
  if (std::ranges::find(farm_animals, entry.name) != std::end(farm_animals) && !group(below, "grass_block"))
    return "no grass";
  if (def.fire_damage > 0 && group(below, "fire")) return "burns";
  if (!is_biome_right(entry, place)) return "biome";
  if (!has_room(def, place)) return "no room";
  if (entry.check_position && !entry.check_position(Vec(place))) return "its own rule";
  if (state->spares_protected && is_protected(place, "")) return "protected";
  if (!is_light_right(entry, def, place)) return "light";
  return nullptr;
}

// Where it would stand if it came at the candidate.
std::optional<Pos> spawn_check(Pos candidate, const SpawnEntry& entry) {
  // Counted before anything can fail, so the number is that of attempts.
  ++state->counts.tests;
  const MobDef* def = find_mob(entry.name);
  if (!def || kyr_worlds::pos_to_dimension(candidate) != entry.dimension) return {};
  const Name here = node_name(candidate);
  // A candidate may be the ground itself or what lies on it. On water, the ground is the node
  // below the surface, so a water mob needs a second node of water there, and the surface node is
  // what is returned. Unknown nodes count as ground, for obstacle() to refuse.
  const bool is_ground = !find_item(here) || group(here, "solid") || group(here, "lava");
  const Pos ground = is_ground ? candidate : candidate.below();
  const char* why_not = obstacle(entry, *def, ground);
  debug(entry.name, " at ", ground.above(), ": ", why_not ? why_not : "fits");
  if (why_not) return {};
  return ground.above();
}

std::optional<Pos> get_water_spawn(Pos surface) {
  // From one to fifteen nodes below the surface and up to two aside, so the mob doesn't come at
  // the very top. Empty when there is no water.
  return any_of(find_nodes(surface + Pos{-2, -15, -2}, surface + Pos{2, -1, 2}, {"group:water"}));
}

// Mobs by class around a place.
struct Count {
  // Mobs that are close are counted in wide as well.
  int close = 0, wide = 0;
};
using Counts = std::map<Name, Count>;
Counts count_mobs(Vec around) {
  Counts counts;
  for (const Object object : all_entities()) {
    const Mob* mob = mob_of(object);
    if (!mob) continue;
    const double away = distance(around, object.pos());
    if (away <= farthest) ++counts[mob->spawn_class].wide;
    if (away <= close_by) ++counts[mob->spawn_class].close;
  }
  return counts;
}

// How many more the whole world takes.
struct WorldRoom {
  double hostile, others;
};

// The smallest of three limits: the class's cap, the close cap and what the world still takes. A
// passive mob with 4 of its class around, 3 of them close, has min(10 - 4, 10 - 3, the world's
// room), so 6 at most. It may be zero or less, which the caller has to check.
double cap_room(Name spawn_class, Counts& counts, const WorldRoom& world) {
  const auto cap = state->caps.find(spawn_class);
  const Count there = counts[spawn_class];
  const double wide = (cap == state->caps.end() ? usual_cap : cap->second) - there.wide;
  const double room = std::min({wide, close_cap - there.close, spawn_class == hostile ? world.hostile : world.others});
  debug("Room for ", spawn_class, ": ", room);
  return room;
}

const SpawnEntry* draw() {
  // A draw weighted by chance: an entry with 100 of a total of 400 comes up one time in four. Null
  // if nothing brings the rest below zero, as when the weights add up to 0.
  double left = random_real() * state->weight;
  for (const SpawnEntry& entry : state->drawn_from)
    if ((left -= entry.chance) < 0) return &entry;
  return nullptr;
}

// One mob, or a group of its kind.
Object place_mobs(Pos place, const SpawnEntry& entry, const MobDef& def, double room) {
  const Name ground = node_name(place.below());
  const bool in_group =
      passes(def.spawn_class == hostile ? state->hostile_group_percentage : state->peaceful_group_percentage);
  if (!in_group) {
    if (state->log.enabled())
      log_action("[kyr_mobs] Mob ", entry.name, " spawns on ", ground, " at ", to_tenths(place));
    return spawn(place, entry.name);
  }
  // Keeps the range of the random number the right way round when the minimum is set above the
  // group's size.
  const int least = std::min(def.spawn_in_group_min, def.spawn_in_group);
  // The caller has made sure of a room of at least 1, so the group isn't empty. Fractions are cut
  // off: a room of 2.5 allows two.
  const int size = static_cast<int>(std::min<double>(random_int(least, def.spawn_in_group), room));
  if (state->log.enabled())
    log_action("[kyr_mobs] A group of ", size, " ", entry.name, " mob spawns on ", ground, " at ", to_tenths(place));
  return spawn_group(place, entry, {ground}, size);
}

void spawn_around(Vec player, const WorldRoom& world) {
  std::optional<Pos> candidate = find_candidate(player, first_tries);
  if (!candidate) return log_action("[Mobs spawn] Cannot find a valid spawn position after retries: ", first_tries);
  // Counted around the candidate, and again only after something has come.
  Counts counts = count_mobs(*candidate);
  // As many draws as there are entries, though the same one may be drawn more than once. They
  // share a candidate until a mob is placed.
  for (std::size_t i = 0; i < state->drawn_from.size(); ++i) {
    const SpawnEntry* entry = draw();
    const MobDef* def = entry ? find_mob(entry->name) : nullptr;
    if (!def) continue;
    const double room = cap_room(def->spawn_class, counts, world);
    // Peaceful mobs have to pass one more roll, which makes them rarer than their chance alone
    // would.
    if (room < 1 || (def->spawn_class != hostile && !passes(state->peaceful_percentage))) continue;
    std::optional<Pos> place = spawn_check(*candidate, *entry);
    if (!place) continue;
    if (entry->type_of_spawning == "water") place = get_water_spawn(*place);
    // Ends the whole round for this player, unlike an unfit place, which costs one draw only. The
    // same goes for a refusal by can_spawn.
    if (!place) return log_warning("[kyr_mobs] no water spawn for mob ", entry->name, " found at ", round_away(player));
    if (def->can_spawn && !def->can_spawn(Vec(*place)))
      return log_warning("[kyr_mobs] mob ", entry->name, " refused to spawn at ", *place);
    if (!place_mobs(*place, *entry, *def, room)) continue;
    counts = count_mobs(player);
    // When no new place is found, the old one stays in use.
    if (const std::optional<Pos> next = find_candidate(player, later_tries)) candidate = next;
  }
}

void run_cycle() {
  // The first cycle that finds entries takes them over and adds up their weights. Both stay fixed
  // from then on, so what is registered later is never drawn, and the sum keeps matching the list.
  if (state->drawn_from.empty()) {
    state->drawn_from = state->spawn_dictionary;
    for (const SpawnEntry& entry : state->drawn_from) state->weight += entry.chance;
  }
  // Full towers, villages and pastures keep nobody else away.
  int of_hostile = 0, of_others = 0;
  // Only the caps of the whole world leave these out: count_mobs() includes them, so they do take
  // up room near a player.
  for (const Object object : all_entities())
    if (const Mob* mob = mob_of(object); mob && !stays_for_good(*mob))
      ++(mob->spawn_class == hostile ? of_hostile : of_others);
  const int total = of_hostile + of_others;
  // With the usual settings a single player stops the cycle at 76 mobs, and seven or more are
  // bound by the total of 500 instead.
  if (total > state->cap_total || total > static_cast<double>(players().size()) * state->cap_player)
    return log_action("[kyr_mobs] global mob cap reached. no cycle spawning.");
  const WorldRoom world{state->cap_hostile - of_hostile, state->cap_non_hostile - of_others};
  // Goes through a copy, so that a change in the list of players while mobs are placed can't
  // disturb the loop.
  for (const Player player : std::vector(players()))
    if (const Vec pos = player.pos(); kyr_worlds::pos_to_dimension(pos) != kyr_worlds::void_) spawn_around(pos, world);
}

}  // namespace

// When spawning is off, no step handler is added and no cycle ever runs.
void load_spawning() {
  if (!state->spawns) return;
  debug("Mob cap hostile: ", state->caps[hostile]);
  debug("Mob cap water: ", state->caps["water"]);
  debug("Mob cap passive: ", state->caps["passive"]);
  debug("Percentage of peacefuls spawned: ", state->peaceful_percentage);
  debug("Percentage of peaceful spawns are group: ", state->peaceful_group_percentage);
  debug("Percentage of hostile spawns are group: ", state->hostile_group_percentage);
  engine::on_step.add([](double seconds) {
    if ((state->since_cycle += seconds) < seconds_between_cycles) return;
    // Set to zero and not lowered by ten: after a long step there is one cycle, and the time
    // beyond it is dropped.
    state->since_cycle = 0;
    run_cycle();
  });
}

bool logs_spawning() { return state->log.enabled(); }
const SpawnCounts& spawn_counts() { return state->counts; }

void spawn_specific(SpawnEntry entry) {
  // Checked before the setting for spawning, so missing heights are an error even when nothing
  // spawns.
  if (!entry.min_height || !entry.max_height)
    throw std::runtime_error(cat(entry.name, " comes into the world at no height"));
  if (state->spawns && heed_setting(entry)) state->spawn_dictionary.push_back(entry);
}

void spawn_setup(SpawnEntry entry) {
  if (!state->spawns) return;
  if (entry.name.empty()) return log_warning("Missing mob name");
  if (!heed_setting(entry)) return;
  // Comes after the server's setting: a setting of 0.5 is raised to 1, while 0 has already kept
  // the mob out.
  if (entry.chance < 1) {
    entry.chance = 1;
    log_warning("Chance shouldn't be less than 1 (mob name: ", entry.name, ")");
  }
  state->spawn_dictionary.push_back(entry);
}

void non_spawn_specific(Name mob, Name dimension, int min_light, int max_light) {
  state->non_spawn[mob] = {dimension, {min_light, max_light}};
}

// Looks in the dimension asked for, then in the overworld. A mob with a range from
// non_spawn_specific() is judged by that alone, even if it has spawn entries too.
LightRange mob_light_lvl(Name mob, Name dimension) {
  const auto other = state->non_spawn.find(mob);
  for (const Name wanted : {dimension, kyr_worlds::overworld}) {
    if (other != state->non_spawn.end()) {
      if (other->second.dimension == wanted) return other->second.range;
      continue;
    }
    // Backwards, so that the entry registered last wins.
    for (const SpawnEntry& entry : std::views::reverse(state->spawn_dictionary))
      if (entry.name == mob && entry.dimension == wanted) return {entry.min_light, entry.max_light};
  }
  log_action("There are no light levels for mob (", mob, ") in dimension (", dimension, "). Return defaults");
  return {};
}

void register_custom_biomecheck(Handler<Name(Vec)> biome_at) { state->custom_biomecheck = biome_at; }

// Tries to place up to amount mobs on suitable ground within five nodes to each side and three up
// or down. The result tells the caller whether something came; with an amount of 0 it is empty.
Object spawn_group(Pos pos, const SpawnEntry& entry, const Filters& ground, int amount) {
  constexpr Pos around{5, 3, 5};
  std::vector<Pos> candidates = find_nodes_under_air(pos - around, pos + around, ground);
  // Without such ground, all are tried at pos itself, which also means that the choice below never
  // comes from an empty list.
  if (candidates.empty()) candidates = {pos};
  Object last;
  for (int i = 0; i < amount; ++i) {
    // Each member passes the full check at its own place. One that fails isn't tried again, so a
    // group can come out smaller than planned.
    std::optional<Pos> place = spawn_check(*any_of(candidates), entry);
    if (!place) continue;
    if (entry.type_of_spawning == "water") place = get_water_spawn(*place);
    last = place ? spawn(*place, entry.name) : Object();
    if (last) ++state->counts.group_members;
  }
  return last;
}

}  // namespace tarnwick::kyr_mobs
