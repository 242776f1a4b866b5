// findbiome.cpp: finds a place of a biome on a square spiral around the player, and takes the player there.
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/objects/teleport.h"
#include "tarnwick.h"

namespace tarnwick::findbiome {
namespace {

constexpr int resolution = 64, points_per_pass = 128 * 128, margin = 8, tries_for_default = 100;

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

std::optional<Pos> find(Pos start, const Biome& biome) {
  const int id = biome_id(biome.name);
  const Limits allowed = limits(biome);
  Spiral spiral(start);
  for (int pass = 1; pass <= 2; ++pass)
    for (int i = 0; i < points_per_pass; ++i, spiral.next()) {
      const auto here = biome_at(spiral.at);
      Pos& at = spiral.at;
      move_into(at.y, allowed.y);
      move_into(at.x, allowed.x);
      move_into(at.z, allowed.z);
      if (!here || here->id != id) continue;
      const auto height = spawn_height(at.x, at.z);
      const bool at_the_shore = at.y >= state->water_level && at.y <= state->water_level + 16;
      if (!height && at_the_shore && pass == 1) continue;
      if (const Pos found{at.x, height.value_or(at.y), at.z}; inside(found, allowed)) return found;
    }
  return {};
}

std::optional<Pos> find_classic(Pos start, Name name) {
  Spiral spiral(start);
  for (int i = 0; i < points_per_pass; ++i, spiral.next()) {
    const auto here = classic_biome_at(spiral.at);
    const auto height = here && here->name == name ? spawn_height(spiral.at.x, spiral.at.z) : std::nullopt;
    if (height && std::abs(spiral.at.x) <= state->limit && std::abs(spiral.at.z) <= state->limit)
      return Pos{spiral.at.x, *height, spiral.at.z};
  }
  return {};
}

// The biome "default" is what lies where no other one fits.
std::optional<Pos> find_default() {
  if (all_biomes().empty()) return Pos{0, spawn_height(0, 0).value_or(0), 0};
  const auto anywhere = [] { return random_int(-state->limit, state->limit); };
  for (int i = 0; i < tries_for_default; ++i) {
    const int x = anywhere(), y = anywhere(), z = anywhere();
    if (const Biome* here = biome_here({x, y, z}); here && here->name == "default") return Pos{x, y, z};
  }
  return {};
}

// The nearest place in that biome where one can stand, and not on the roof of the Nether.
std::optional<Pos> find_floor(Pos from, Pos low, Pos high, int biome) {
  std::vector<Pos> floors = find_nodes_under_air(low, high, {"group:solid"});
  std::ranges::sort(floors, {}, [&](Pos floor) { return distance(floor, from); });
  const auto floor = std::ranges::find_if(floors, [&](Pos floor) {
    if (node_name(floor) == "kyr_core:bedrock" || node_name(floor.above(2)) != "air") return false;
    const auto here = biome_at(floor.above());
    return here && here->id == biome;
  });
  if (floor == floors.end()) return {};
  return floor->above();
}

// Where no surface lies under the open sky, as in the Nether, they would fall or be stuck in the rock. Once that land
// is there, they are put on its floor, or back where they came from; in the sea they swim.
void set_on_floor(Player player, Vec home, Pos found, const Biome& biome, int beside = 24) {
  constexpr int far = 80;      // from one island of the End to the next
  constexpr int height = 250;  // the land of the Nether and the End lies at the bottom of their biomes
  const Range y = limits(biome).y;
  const Pos low{found.x - beside, y.low, found.z - beside},
      high{found.x + beside, std::min(y.high, y.low + height), found.z + beside};
  emerge(low, high, [=, &biome](Pos, Emerged, int remaining) {
    if (remaining || !player || player.health() <= 0 || def_at(found).liquid != Liquid::none) return;
    if (const auto floor = find_floor(found, low, high, biome_id(biome.name)))
      return teleport(player, Vec(*floor) - Vec{0, 0.5, 0});
    if (beside < far) return set_on_floor(player, home, found, biome, far);
    teleport(player, home);
    tell(player.name(), S("No biome found!").str());
  });
}

CommandAnswer go_to_biome(const std::string& caller, const std::string& parameter) {
  if (!state->loaded) return {false};
  Player player = find_player(caller);
  if (!player) return {false, S("No player.").str()};
  const Name name(parameter);
  const Pos start = round_away(player.pos());
  std::optional<Pos> found;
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
  const Vec home = player.pos();
  teleport(player, *found);
  const Biome* biome = find_biome(name);
  if (biome && !spawn_height(found->x, found->z)) set_on_floor(player, home, *found, *biome);
  return {true, S("Biome found at @1.", *found)};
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
