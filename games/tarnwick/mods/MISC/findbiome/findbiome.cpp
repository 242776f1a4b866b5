// findbiome.cpp: finds a place of a biome on a square spiral around the player, and takes the player there.
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/spawn_point.h"
#include "tarnwick.h"

namespace tarnwick::findbiome {
namespace {

constexpr int resolution = 64, most_points = 2 * 128 * 128, most_classic_points = 128 * 128, margin = 8;
constexpr int tries_for_default = 100;
constexpr int most_places = 30;  // new land is made at each to see whether somebody can stand there

struct State {
  bool loaded = false, classic = false;
  int water_level = 1, limit = 0;
};
PerGame<State> state;

struct Range {
  int low, high;
};
Range range(Maybe<int> low, Maybe<int> high) { return {low.value_or(-state->limit), high.value_or(state->limit)}; }

struct Limits {
  Range x, y, z;
};
Limits limits(const Biome& biome) {
  const Range y = range(biome.min_y, biome.max_y);
  if (!biome.area) return {range({}, {}), y, range({}, {})};
  const auto& [low, high] = *biome.area;
  return {{low.x, high.x}, {std::max(y.low, low.y), std::min(y.high, high.y)}, {low.z, high.z}};
}

void move_into(int& at, Range range) {
  const bool wide = range.high - range.low > 2 * margin;
  if (at < range.low) at = wide ? std::max(range.low + margin, -state->limit) : range.low;
  if (at > range.high) at = wide ? std::min(range.high - margin, state->limit) : range.high;
}

bool inside(Pos p, const Limits& l) {
  const auto in = [](int at, Range r) { return at >= r.low && at <= r.high; };
  const auto in_world = [](int at) { return std::abs(at) <= state->limit; };
  return in(p.x, l.x) && in(p.y, l.y) && in(p.z, l.z) && in_world(p.x) && in_world(p.y) && in_world(p.z);
}

// Runs of 1, 1, 2, 2, 3, 3, ... points, turning from +z to -x to -z to +x.
class Spiral {
 public:
  explicit Spiral(Pos start) : at(start) {}
  Pos at;
  void next() {
    static constexpr Pos ways[] = {{0, 0, 1}, {-1, 0, 0}, {0, 0, -1}, {1, 0, 0}};
    at += ways[run_ % 4] * resolution;
    if (++done_ == run_ / 2 + 1) {
      ++run_;
      done_ = 0;
    }
  }

 private:
  int run_ = 0, done_ = 0;
};

bool lies_in(const Biome& biome, Pos pos) {
  const auto here = biome_at(pos);
  return here && here->id == biome_id(biome.name);
}

// More air than rock around somebody who stands there.
bool is_open(Pos feet) {
  constexpr Pos low{-6, 0, -6}, high{6, 6, 6};
  return count_nodes(feet + low, feet + high, {"air"}) > 13 * 7 * 13 / 2;
}

// The land of the Nether and the End lies at the bottom of their biomes.
Range land_of_deep(Range biome) { return {biome.low, std::min(biome.high, biome.low + 250)}; }

// The nearest floor in a wide cave, else in a hollow of the rock. The roof of the Nether is none.
std::optional<Vec> find_floor(Pos from, const Biome& biome) {
  constexpr int beside = 24;
  const Range y = land_of_deep(limits(biome).y);
  const Pos low{from.x - beside, y.low, from.z - beside}, high{from.x + beside, y.high, from.z + beside};
  const Pos first = chunk_at(low).low;
  for (int cz = first.z; cz <= high.z; cz += chunk_side())
    for (int cy = first.y; cy <= high.y; cy += chunk_side())
      for (int cx = first.x; cx <= high.x; cx += chunk_side()) force_node(high_corner({cx, cy, cz}, low));
  std::vector<Pos> floors = find_nodes_under_air(low, high, {"group:solid"});
  std::ranges::sort(floors, {}, [&](Pos floor) { return distance(floor, from); });
  std::optional<Vec> hollow;
  for (const Pos floor : floors) {
    const Vec feet = Vec(floor) + Vec{0, 0.5, 0};
    const bool wide = is_open(floor.above());
    if ((hollow && !wide) || node_name(floor) == "kyr_core:bedrock" || !lies_in(biome, floor.above())) continue;
    if (!can_stand(feet)) continue;
    if (wide) return feet;
    hollow = feet;
  }
  return hollow;
}

// On the ground, beside a tree if need be.
std::optional<Vec> place_on_land(Pos found, const Biome& biome) {
  const Vec place = place_to_stand(Vec(found));
  return can_stand(place) && lies_in(biome, node_at(place)) ? std::optional(place) : std::nullopt;
}

std::optional<Vec> place_below(Pos found, const Biome& biome) {
  force_node(found);
  return def_at(found).liquid != Liquid::none ? std::optional(Vec(found)) : find_floor(found, biome);
}

// The ground of a column decides, not the height at which the player stands. Where it lies under the sea they swim
// above it: the same heights below a meadow are only rock and caves.
std::optional<Vec> find_under_sky(Pos start, const Biome& biome) {
  const Limits allowed = limits(biome);
  Spiral spiral(start);
  int places = 0;
  for (int i = 0; i < most_points; ++i, spiral.next()) {
    Pos& at = spiral.at;
    move_into(at.x, allowed.x);
    move_into(at.z, allowed.z);
    const auto land = spawn_height(at.x, at.z), ground = land ? land : sea_floor(at.x, at.z);
    const Pos found{at.x, ground.value_or(0), at.z};
    if (!ground || !inside(found, allowed) || !lies_in(biome, found)) continue;
    if (!land) return free_place(Vec(at.x, state->water_level - 0.5, at.z));
    if (const auto place = place_on_land(found, biome)) return place;
    if (++places == most_places) return {};
  }
  return {};
}

std::optional<Vec> find_below_from(Pos start, const Biome& biome) {
  const Limits allowed = limits(biome);
  const Range heights = land_of_deep(allowed.y);
  Spiral spiral(start);
  int places = 0;
  for (int i = 0; i < most_points; ++i, spiral.next()) {
    Pos& at = spiral.at;
    move_into(at.y, heights);
    move_into(at.x, allowed.x);
    move_into(at.z, allowed.z);
    if (!inside(at, allowed) || !lies_in(biome, at)) continue;
    if (const auto place = place_below(at, biome)) return place;
    if (++places == most_places) return {};
  }
  return {};
}

// Such as the Nether, or what lies below all seas. The island of the End lies in the midst of its area, all round it is
// nothing.
std::optional<Vec> find_below(Pos start, const Biome& biome) {
  const auto place = find_below_from(start, biome);
  if (place || !biome.area) return place;
  const auto& [low, high] = *biome.area;
  return find_below_from({(low.x + high.x) / 2, start.y, (low.z + high.z) / 2}, biome);
}

std::optional<Vec> find(Pos start, const Biome& biome) {
  constexpr int deepest_sea = 32;
  const bool is_below_all = limits(biome).y.high < state->water_level - deepest_sea;
  return is_below_all ? find_below(start, biome) : find_under_sky(start, biome);
}

std::optional<Vec> find_classic(Pos start, Name name) {
  Spiral spiral(start);
  for (int i = 0; i < most_classic_points; ++i, spiral.next()) {
    const auto here = classic_biome_at(spiral.at);
    const auto height = here && here->name == name ? spawn_height(spiral.at.x, spiral.at.z) : std::nullopt;
    if (height && std::abs(spiral.at.x) <= state->limit && std::abs(spiral.at.z) <= state->limit)
      return place_to_stand(Vec(spiral.at.x, *height, spiral.at.z));
  }
  return {};
}

// The biome "default" is what lies where no other one fits.
std::optional<Vec> find_default() {
  if (all_biomes().empty()) return Vec(0, spawn_height(0, 0).value_or(0), 0);
  const auto anywhere = [] { return random_int(-state->limit, state->limit); };
  for (int i = 0; i < tries_for_default; ++i) {
    const int x = anywhere(), y = anywhere(), z = anywhere();
    if (const Biome* here = biome_here({x, y, z}); here && here->name == "default") return Vec(x, y, z);
  }
  return {};
}

CommandAnswer go_to_biome(const std::string& caller, const std::string& parameter) {
  if (!state->loaded) return {false};
  Player player = find_player(caller);
  if (!player) return {false, S("No player.").str()};
  const Name name(parameter);
  const Pos start = round_away(player.pos());
  std::optional<Vec> found;
  if (state->classic) {
    if (std::ranges::find(classic_biomes(), name) == classic_biomes().end())
      return {false, S("Biome does not exist!").str()};
    found = find_classic(start, name);
  } else if (name == "default") {
    found = find_default();
  } else {
    const Biome* biome = find_biome(name);
    if (!biome) return {false, S("Biome does not exist!").str()};
    found = find(start, *biome);
  }
  if (!found) return {false, S("No biome found!").str()};
  teleport(player, *found);
  return {true, S("Biome found at @1.", node_at(*found))};
}

CommandAnswer list_biomes(const std::string& caller, const std::string&) {
  if (!state->loaded) return {false};
  std::vector<std::string> names;
  if (state->classic)
    for (const Name name : classic_biomes()) names.push_back(name.str());
  else
    for (const Biome* biome : all_biomes()) names.push_back(biome->name.str());
  if (names.empty()) return {true, S("No biomes.").str()};
  std::ranges::sort(names);
  for (const std::string& name : names) tell(caller, name);
  return {};
}

void load() {
  state->classic = map_setting("mg_name") == "v6";
  state->water_level = static_cast<int>(read_number(map_setting("water_level")).value_or(1));
  state->limit = static_cast<int>(std::max(0.0,
      read_number(map_setting("mapgen_limit")).value_or(31000) -
          (read_number(map_setting("chunksize")).value_or(5) + 1) * 16));
  on_mods_loaded.add([] { state->loaded = true; });
  register_command("findbiome",
      {
          .parameters = S("<biome>"),
          .description = S("Find and teleport to biome"),
          .privileges = {"debug", "teleport"},
          .run = go_to_biome,
      });
  register_command("listbiomes", {.description = S("List all biomes"), .privileges = {"debug"}, .run = list_biomes});
}

const Module module{"findbiome", {}, load};

}  // namespace
}  // namespace tarnwick::findbiome
