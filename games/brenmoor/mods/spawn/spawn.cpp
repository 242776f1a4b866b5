#include "spawn/spawn.h"
#include <set>
#include <stdexcept>
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/mapgen/spawn_point.h"

namespace brenmoor::spawn {
namespace {

constexpr int edge = 64, height = 8, most_points = 128 * 128;  // height: where a suitable biome must reach
constexpr int crown = 4;                                       // so far trees reach
constexpr Name usual_biomes[] = {"taiga", "coniferous_forest", "deciduous_forest", "grassland", "savanna"};
constexpr Name forests[] = {"taiga", "coniferous_forest", "deciduous_forest"};

struct State {
  std::vector<SpawnCallback> callbacks;
  std::set<int> biomes;
  Metadata& storage = module_storage("spawn");
  bool has_searched = false;
  std::optional<Vec> found;
  bool is_fixed = settings().pos("static_spawnpoint") || settings().flag("engine_spawn", false);
};
PerGame<State> state;

int map_number(const char* key, int otherwise) {
  return static_cast<int>(read_number(map_setting(key)).value_or(otherwise));
}

// On a small island there may be no tree, and without wood no boat leads away from it.
bool has_land_around(Pos at) {
  constexpr int enough = 4;
  int land = 0;
  for (const int x : {-edge, 0, edge})
    for (const int z : {-edge, 0, edge})
      if ((x || z) && spawn_height(at.x + x, at.z + z)) ++land;
  return land >= enough;
}

// In a square spiral around the middle. An island is taken when there is nothing else. When no tree grows far around
// the first place, the next forest is looked for.
std::optional<Vec> search() {
  constexpr Pos directions[] = {{0, 0, edge}, {-edge, 0, 0}, {0, 0, -edge}, {edge, 0, 0}};
  const int limit = std::max(0, map_number("mapgen_limit", 31007) - (map_number("chunksize", 5) + 1) * 16);
  Pos at{0, height, 0};
  std::optional<Vec> island, treeless;
  for (int point = 0, turns = 0, steps = 0; point < most_points; ++point) {
    if (const auto biome = biome_at(at);
        biome && state->biomes.contains(biome->id) &&
        (!treeless || std::ranges::count(forests, find_biome(biome->id)->name)))
      if (const auto ground = spawn_height(at.x, at.z)) {
        const Vec found(at.x, *ground, at.z);
        if (has_land_around(at)) {
          const std::optional<Vec> wooded = wooded_land_near(found);
          if (wooded || treeless) return wooded ? wooded : treeless;
          treeless = found;
        }
        if (!island) island = found;
      }
    at += directions[turns % 4];
    if (std::abs(at.x) > limit || std::abs(at.z) > limit) break;
    if (++steps > turns / 2) {
      ++turns;
      steps = 0;
    }
  }
  return treeless ? treeless : island;
}

bool is_blocked(Pos feet) {
  const auto is_full = [](Pos pos) { return def_at(pos).walkable && !def_at(pos).buildable_to; };
  return is_full(feet) || is_full(feet.above());
}

// Found once and kept with the world, whatever is felled or built there later.
std::optional<Vec> searched_pos() {
  constexpr const char* key = "found";
  if (std::exchange(state->has_searched, true)) return state->found;
  state->found = read_pos(state->storage.text(key));
  if (!state->found) {
    state->found = search();
    const Pos feet = node_at(state->found.value_or(Vec{0, 0, 0}));
    if (state->found && !is_blocked(feet) && !(can_begin(feet) && leads_away(feet))) state->found = clearing_near(feet);
  }
  if (state->found) state->storage.set(key, pos_text(*state->found));
  return state->found;
}

void add_biome(Name name) {
  const int id = biome_id(name);
  if (!id) throw std::logic_error(cat("there is no biome \"", name, "\""));
  state->biomes.insert(id);
}

// Trees stand on the land that was found, and reach over from the land beside it.
Vec place_beside_trees(Vec found) {
  const Pos feet = node_at(found);
  for (const int x : {-crown, crown})
    for (const int z : {-crown, crown}) force_node(feet + Pos{x, 0, z});
  return free_place(can_begin(feet) ? found : clearing_near(feet));
}

bool place(Player player, bool is_new) {
  for (const SpawnCallback& callback : std::vector(state->callbacks))
    if (callback(player, is_new)) return true;
  if (state->is_fixed) return false;
  const std::optional<Vec> pos = get_default_pos();
  if (pos) teleport(player, place_beside_trees(*pos));
  return pos.has_value();
}

void load() {
  const std::string generator = map_setting("mg_name");
  if (generator != "v6" && generator != "singlenode") {
    get_default_pos.replace(searched_pos);
    add_suitable_biome.replace(add_biome);
    for (const Name biome : usual_biomes)
      if (find_biome(biome)) add_suitable_biome(biome);
  }
  on_new_player.add([](Player player) { place(player, true); });
  on_respawn.add([](Player player) { return place(player, false); });
}

const Module module{"spawn", {.needs = {"default"}}, load};

}  // namespace

std::vector<SpawnCallback>& registered_on_spawn() { return state->callbacks; }
void register_on_spawn(SpawnCallback callback) { state->callbacks.push_back(callback); }

constinit Replaceable<std::optional<Vec>()> get_default_pos;
constinit Replaceable<void(Name)> add_suitable_biome;

}  // namespace brenmoor::spawn
