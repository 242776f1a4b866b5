// springs.cpp: no brook runs through what comes with the land, nor lava in the Nether. Springs above it are stopped,
// but only in land that has just arisen: elsewhere they may be somebody's.
#include "engine/mapgen/mapgen.h"
#include "kyr_structures/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_structures {
namespace {

constexpr Name module_name = "kyr_structures";
constexpr int longest_brook = 160;
constexpr double stays_new = 15;  // seconds: nobody has dug a mine there yet

struct Box {
  Pos low, high;
  bool meets(const Box& other) const {
    const Pos from = high_corner(low, other.low), to = low_corner(high, other.high);
    return from.x <= to.x && from.y <= to.y && from.z <= to.z;
  }
};

struct Springs {
  Name dimension, source, flowing, rock;
};
constexpr Springs of_dimensions[] = {
    {kyr_worlds::overworld, "kyr_core:water_source", "kyr_core:water_flowing", "kyr_core:stone"},
    {kyr_worlds::nether, "kyr_nether:nether_lava_source", "kyr_nether:nether_lava_flowing", "kyr_nether:netherrack"},
};
const Springs* springs_around(Pos pos) {
  const auto found = std::ranges::find(of_dimensions, kyr_worlds::pos_to_dimension(Vec(pos)), &Springs::dimension);
  return found == std::end(of_dimensions) ? nullptr : found;
}

struct NewLand {
  Box place;
  double since;
};
PerGame<std::vector<NewLand>> new_land;

bool is_in(const std::vector<Box>& places, Pos pos) {
  return std::ranges::any_of(places, [&](const Box& place) { return place.meets({pos, pos}); });
}

bool is_ground(Pos pos) {
  const ItemDef& def = def_at(pos);
  return def.ground_content && def.walkable;
}

// A lone source in the ground or the roof of a cave. Lakes and seas stay as they are.
bool is_spring(Pos pos, Name source) {
  constexpr Pos one{1, 1, 1};
  return node_name(pos) == source && (is_ground(pos.below()) || is_ground(pos.above())) &&
         count_nodes(pos - one, pos + one, {source}) == 1;
}

// What can run down doesn't spread.
bool feeds_beside(Pos from, int level, Name flowing) {
  constexpr int from_above = 8;
  const Node node = get_node(from);
  const ItemDef& below = def_at(from.below());
  return node.name == flowing && (node.byte >= from_above || node.byte > level) && !below.floodable &&
         below.liquid == Liquid::none;
}

// Those from which the liquid in the building comes.
std::vector<Pos> find_springs(const Box& building, const Springs& kind, const std::vector<Box>& land) {
  constexpr Pos beside[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}, one{1, 1, 1};
  std::vector<Pos> brook = find_nodes(building.low - one, building.high + one, {kind.flowing}), springs;
  std::set<Pos> known(brook.begin(), brook.end());
  for (std::size_t i = 0; i < brook.size(); ++i) {
    const Pos pos = brook[i];
    const int level = get_node(pos).byte & 7;
    const auto go_up = [&](Pos from, bool runs) {
      if (runs && known.insert(from).second) brook.push_back(from);
      if (is_in(land, from) && is_spring(from, kind.source) && known.insert(from).second) springs.push_back(from);
    };
    go_up(pos.above(), node_name(pos.above()) == kind.flowing);
    for (const Pos side : beside) go_up(pos + side, feeds_beside(pos + side, level, kind.flowing));
  }
  return springs;
}

// Where brooks meet, the stronger one hides the others until it is gone.
void stop_springs(const Box& building, const std::vector<Box>& land) {
  constexpr int most_tries = 20;
  const Springs* const kind = springs_around(building.low);
  if (!kind) return;
  for (int i = 0; i < most_tries; ++i) {
    const std::vector<Pos> springs = find_springs(building, *kind, land);
    if (springs.empty()) return;
    set_nodes(springs, {kind->rock});
    Box wet = building;
    for (const Pos spring : springs) wet = {low_corner(wet.low, spring), high_corner(wet.high, spring)};
    settle_land(wet.low, wet.high);
  }
}

}  // namespace

void mark_new_land(Pos low, Pos high) { new_land->push_back({{low, high}, exact_world_age()}); }

bool is_new_land(Pos pos) {
  return std::ranges::any_of(*new_land, [&](const NewLand& land) {
    return land.since + stays_new >= exact_world_age() && land.place.meets({pos, pos});
  });
}

void keep_dry(Pos low, Pos high) {
  if (!springs_around(low)) return;
  std::erase_if(*new_land, [](const NewLand& land) { return land.since + stays_new < exact_world_age(); });
  std::vector<Box> places;
  for (const NewLand& land : *new_land) places.push_back(land.place);
  stop_springs({low, high}, places);
  module_storage(module_name).set(pos_text(low), pos_text(high));
}

void keep_buildings_dry(Pos low, Pos high) {
  const Pos reach{longest_brook, longest_brook, longest_brook};
  const Box land{low, high}, near{low - reach, high + reach};
  mark_new_land(low, high);
  for (const auto& [from, to] : module_storage(module_name).fields()) {
    const auto a = read_pos(from), b = read_pos(to);
    if (!a || !b) continue;
    const Box building{node_at(*a), node_at(*b)};
    if (!near.meets(building)) continue;
    emerge(building.low, building.high, [=](Pos, Emerged, int remaining) {
      if (!remaining) stop_springs(building, {land});
    });
  }
}

}  // namespace tarnwick::kyr_structures
