// search.cpp: the world's own spawn point: on soil, under the open sky, with a tree within reach. It is looked for in
// growing squares around the place where the first players began, one stretch of land at a time. That place itself is
// taken when it will do.
#include "engine/mapgen/biomes.h"
#include "engine/objects/body.h"
#include "engine/server/saving.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_spawn/parts.h"

namespace tarnwick::kyr_spawn {
namespace {

constexpr double respawn_search_initial_delay = 30, respawn_search_interval = 30;
constexpr int res = 64, half_res = 32;  // between two places that are looked at, and how far around each
constexpr int alt_min = -10, alt_max = 200;
constexpr int checks = 128 * 128;
constexpr int attempts_to_find_pos = 50, attempts_to_find_trees = 50;
constexpr int treeless_before_giving_up = 10, treeless_searches = 200;
constexpr int least_light = 8;

constexpr Name biomes_white_list[] = {
    "ColdTaiga",
    "Taiga",
    "MegaTaiga",
    "MegaSpruceTaiga",
    "Plains",
    "SunflowerPlains",
    "Forest",
    "FlowerForest",
    "BirchForest",
    "BirchForestM",
    "Jungle",
    "JungleM",
    "JungleEdge",
    "JungleEdgeM",
    "Savanna",
    "SavannaM",
};

struct Area {
  Pos low, high;
};
struct State {
  Metadata& storage = module_storage("kyr_spawn");

  // Kept with the world.
  bool success = whole("kyr_spawn_success", 0);
  std::optional<Vec> wsp = read_pos(storage.text("kyr_spawn_world_spawn_point"));
  bool searched = whole("kyr_spawn_searched", 0);  // begun, at least
  int check = whole("kyr_spawn_check", 0);
  std::optional<Vec> cp = read_pos(storage.text("kyr_spawn_cp"));  // the place that is looked at
  int edge_len = whole("kyr_spawn_edge_len", 1), edge_dist = whole("kyr_spawn_edge_dist", 0);
  int dir_step = whole("kyr_spawn_dir_step", 0), dir_ind = whole("kyr_spawn_dir_ind", 1);

  int no_trees = 0;                        // areas without any in a row; below 0: so many more without asking for trees
  std::optional<std::vector<int>> biomes;  // ids
  bool is_awake = false;                   // the worker has run since the start

  int whole(const char* key, int otherwise) const {
    return storage.has(key) ? static_cast<int>(storage.whole(key)) : otherwise;
  }
};
PerGame<State> state;

// Nothing is stored before the search has begun.
void save() {
  Metadata& to = state->storage;
  const State& s = *state;
  if (!s.cp) return;
  to.set("kyr_spawn_success", s.success);
  to.set("kyr_spawn_searched", s.searched);
  if (s.wsp) to.set("kyr_spawn_world_spawn_point", pos_text(*s.wsp));
  to.set("kyr_spawn_check", s.check);
  to.set("kyr_spawn_cp", pos_text(*s.cp));
  to.set("kyr_spawn_edge_len", s.edge_len);
  to.set("kyr_spawn_edge_dist", s.edge_dist);
  to.set("kyr_spawn_dir_step", s.dir_step);
  to.set("kyr_spawn_dir_ind", s.dir_ind);
}

// The next place of the square spiral.
void next_pos() {
  constexpr Pos directions[] = {{0, 0, 1}, {-1, 0, 0}, {0, 0, -1}, {1, 0, 0}};
  State& s = *state;
  if (s.edge_dist >= s.edge_len) {
    s.edge_dist = 1;
    s.dir_ind = s.dir_ind % 4 + 1;
    ++s.dir_step;
    s.edge_len = s.dir_step / 2 + 1;
  } else {
    ++s.edge_dist;
  }
  *s.cp += Vec(directions[s.dir_ind - 1] * res);
}

bool left_the_map() {
  const int limit = kyr_vars::vars().mapgen_edge_max;
  if (std::abs(state->cp->x) <= limit && std::abs(state->cp->z) <= limit) return false;
  state->check = checks + 1;
  return true;
}

// From here on the land around is looked at.
bool take_place() {
  const Pos column = node_at(*state->cp);
  state->cp->y = spawn_height(column.x, column.z).value_or(static_cast<int>(spawn_point().y));
  state->wsp = state->cp;
  return true;
}

bool is_listed(Pos pos) {
  const std::optional<BiomeAt> here = biome_at(pos);
  if (!here) return false;
  if (const Biome* biome = find_biome(here->id))
    log_verbose("[kyr_spawn] Search white-listed biome at ", pos, ": ", biome->name);
  return std::ranges::count(*state->biomes, here->id) > 0;
}

bool next_biome() {
  State& s = *state;
  if (!s.biomes) {
    s.biomes.emplace();
    for (const Name name : biomes_white_list)
      if (const int id = biome_id(name)) s.biomes->push_back(id);
    if (!s.biomes->empty()) log_action("[kyr_spawn] Suitable biomes found: ", s.biomes->size());
  }
  if (s.biomes->empty()) {
    if (s.check > 0) next_pos();  // the beginning is looked at first here, too
    if (left_the_map()) {
      log_warning("[kyr_spawn] No white-listed biomes found - search stopped by overlimit");
      return false;
    }
    ++s.check;
    log_warning("[kyr_spawn] No white-listed biomes found - using current");
    return take_place();
  }
  while (s.check <= checks) {
    if (s.check == 0 || is_listed(node_at(*s.cp))) return take_place();
    next_pos();
    if (left_the_map()) return false;
    ++s.check;
  }
  return false;
}

bool is_bright(Pos pos) { return light_at(pos, 0.5).value_or(0) >= least_light; }

// One of so many, in their order or, when there are too many, by chance.
template <class T, class F> bool any_of_some(const std::vector<T>& all, int attempts, int in_order, F fits) {
  const int count = static_cast<int>(all.size()), most = count > 3 * attempts ? attempts : std::min(count, in_order);
  for (int i = 0; i < most; ++i)
    if (fits(all[static_cast<std::size_t>(count > 3 * attempts ? random_int(0, count - 1) : i)])) return true;
  return false;
}

int sign(int n) { return (n > 0) - (n < 0); }

bool can_find_tree(Pos spot, const std::vector<Pos>& trees) {
  return any_of_some(trees, attempts_to_find_trees, attempts_to_find_trees + 1, [&](Pos tree) {
    const Pos beside = tree + Pos{sign(spot.x - tree.x), 0, sign(spot.z - tree.z)};
    return !is_protected(tree, "") && find_path(spot, beside, res, 1, 3);
  });
}

// Beside it. Players build their house there, or dig a mine, and want to come back to that.
std::optional<Pos> good_place_near(Pos lost) {
  constexpr int aside = 16, down = 4, up = 2;  // not onto the roof
  std::vector<Pos> places;
  for (int x = -aside; x <= aside; ++x)
    for (int z = -aside; z <= aside; ++z)
      for (int y = -down; y <= up; ++y) places.push_back(lost + Pos{x, y, z});
  std::ranges::sort(places, {}, [lost](Pos place) { return distance(place, lost); });
  const auto found = std::ranges::find_if(places, [](Pos place) { return good_for_respawn(place); });
  return found == places.end() ? std::nullopt : std::optional(*found);
}

// The first player may have begun where nobody else is sent: on snow or sand, in high grass, or far from any tree.
std::optional<Pos> try_start() {
  const Pos start = node_at(spawn_point()), middle = node_at(*state->wsp);
  const bool is_here = std::max(std::abs(start.x - middle.x), std::abs(start.z - middle.z)) <= half_res;
  if (!is_here) return {};
  return good_for_respawn(start) ? start : good_place_near(start);  // they may have dug there at once
}

std::optional<Pos> try_ground(const std::vector<Pos>& ground, const std::vector<Pos>* trees) {
  const auto will_do = [&](Pos spot) { return good_for_respawn(spot) && (!trees || can_find_tree(spot, *trees)); };
  std::optional<Pos> found;
  any_of_some(ground, attempts_to_find_pos, attempts_to_find_pos, [&](Pos soil) {
    if (will_do(soil.above())) found = soil.above();
    return found.has_value();
  });
  return found;
}

// Where no trees grow far and wide, they are done without for a while.
void look_at_land(const Area& area) {
  State& s = *state;
  const std::vector<Pos> ground = find_nodes_under_air(area.low, area.high, {"group:soil"});
  log_verbose("[kyr_spawn] Data emerge callback: ", *s.wsp, " - ", ground.size(), " node(s) found under air");

  std::optional<Pos> found = try_start();
  const bool wants_trees = s.no_trees >= 0;
  if (found) {
    s.no_trees = 0;
  } else if (!wants_trees) {
    ++s.no_trees;
    found = try_ground(ground, nullptr);
  } else if (const std::vector<Pos> trees = find_nodes(area.low, area.high, {"group:tree"}); !trees.empty()) {
    s.no_trees = 0;
    found = try_ground(ground, &trees);
  } else if (++s.no_trees > treeless_before_giving_up) {
    log_verbose("[kyr_spawn] More than 10 times no trees at all! Won't search trees next 200 calls");
    s.no_trees = -treeless_searches;
  }
  if (!found) {
    next_pos();
    search();
    return;
  }
  const bool by_chance = ground.size() > 3 * attempts_to_find_pos;
  log_action("[kyr_spawn] Dynamic world spawn ", by_chance ? "randomly " : "", "determined to be ", *found,
      wants_trees ? "" : " (no trees)");
  s.wsp = Vec(*found);
  s.searched = s.success = true;
}

// Where nothing is loaded nobody knows. Trees count only for the choice: players fell them, and the place stays.
bool is_unsafe(Pos spot) { return find_node(spot) && !good_for_respawn(spot); }

bool needs_no_search() {
  const std::string& generator = map_setting("mg_name");
  return generator == "v6" || generator == "singlenode" || settings().pos("static_spawnpoint");
}

}  // namespace

void load_search() {
  on_saving.add(save);
  after(respawn_search_initial_delay, shadow_worker);
}

bool good_for_respawn(Pos feet, const std::string& player) {
  for (const Pos pos : {feet.below(), feet, feet.above()}) {
    const Node node = load_node(pos);
    const ItemDef* def = find_item(node.name);
    if (!def || node.name == "ignore" || def->groups["destroys_items"] || def->groups["portal"]) return false;
    const bool is_ground = pos.y < feet.y;
    if (def->walkable != is_ground || (!is_ground && def->damage_per_second > 0) || is_protected(pos, player))
      return false;
    if (player.empty() && !is_ground && !is_bright(pos)) return false;
  }
  return true;
}

bool found_world_spawn() { return state->success; }

bool search() {
  if (!state->cp) state->cp = spawn_point();
  if (!next_biome() || state->check > checks) return false;
  ++state->check;
  const Pos middle = node_at(*state->wsp);
  const Area area{
      {middle.x - half_res, alt_min, middle.z - half_res}, {middle.x + half_res, alt_max, middle.z + half_res}};
  emerge(area.low, area.high, [area](Pos, Emerged, int remaining) {
    if (!remaining) look_at_land(area);
  });
  return true;
}

Vec get_world_spawn_pos() {
  if (settings().pos("static_spawnpoint")) return spawn_point();
  if (state->success) return *state->wsp;
  log_action("[kyr_spawn] Failed to determine dynamic world spawn!");
  return spawn_point();
}

void check_world_spawn() {
  if (!state->success || !is_unsafe(node_at(*state->wsp))) return;
  log_action("[kyr_spawn] World spawn position isn't safe anymore: ", *state->wsp);
  if (const std::optional<Pos> beside = good_place_near(node_at(*state->wsp))) {
    state->wsp = Vec(*beside);
    return;
  }
  state->success = false;
  search();
}

void shadow_worker() {
  State& s = *state;
  const bool was_interrupted = !s.is_awake && !s.success && s.check <= checks;
  s.is_awake = true;
  if ((!s.searched || was_interrupted) && !needs_no_search()) {
    s.searched = true;
    search();
    log_action("[kyr_spawn] Started world spawn point search");
  }
  check_world_spawn();
  after(respawn_search_interval, shadow_worker);
}

}  // namespace tarnwick::kyr_spawn
