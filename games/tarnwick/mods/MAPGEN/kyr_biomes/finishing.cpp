// finishing.cpp: what a decoration alone can't do, once a chunk stands in the map: mangroves take root, and chorus
// flowers grow into plants.
#include <span>
#include "kyr_biomes/parts.h"
#include "kyr_end/kyr_end.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"

namespace tarnwick::kyr_biomes {
namespace {

constexpr Name mangrove_names[] = {"kyr_biomes:mangrove_tree_1", "kyr_biomes:mangrove_tree_2",
    "kyr_biomes:mangrove_tree_3", "kyr_biomes:mangrove_tree_4", "kyr_biomes:mangrove_tree_5",
    "kyr_biomes:mangrove_bee_nest"};

// Ids of decorations: those that the world has.
struct State {
  std::vector<int> mangroves;
  int deco_id_chorus_plant;
};
PerGame<State> state;

// What a root becomes that grows into this node; nothing where it can't.
struct Growth {
  Name into, root;
};
std::optional<Growth> growth_into(Name below) {
  if (group(below, "water") > 0) {
    const bool river = below.str().find("river") != std::string::npos;
    return Growth{
        "group:water", river ? Name("kyr_mangrove:river_water_logged_roots") : Name("kyr_mangrove:water_logged_roots")};
  }
  if (below == "kyr_mud:mud") return Growth{below, "kyr_mangrove:mangrove_mud_roots"};
  if (below == "air") return Growth{below, "kyr_mangrove:mangrove_roots"};
  return {};
}

// Each root reaches further down, through whatever else lies between.
void mangrove_roots_gen(Pos ground, Random& random) {
  for (Pos root : find_nodes(ground + Pos{-8, -1, -8}, ground + Pos{8, 0, 8}, {"kyr_mangrove:mangrove_roots"})) {
    const int length = static_cast<int>(random.next(2, 16));
    if (const auto growth = growth_into(node_name(root.below())))
      set_nodes(find_nodes(root - Pos{0, length, 0}, root, {growth->into}), {growth->root});
  }
}

// The middle of the End stays free.
void chorus_gen(Pos ground, Random& random) {
  const Pos off = ground - kyr_vars::vars().mg_end_exit_portal_pos;
  if (std::abs(off.x) <= 10 && std::abs(off.z) <= 10) return;
  const Pos flower = ground.above();
  if (const Node node = get_node(flower); node.name == "kyr_end:chorus_flower")
    kyr_end::grow_chorus_plant(flower, node, random);
}

void chorus_grow(Pos, Pos, std::uint32_t seed) {
  Random random(std::int64_t{seed} + 14);
  for (int tree : state->mangroves)
    for (Pos ground : placed_decorations(tree)) mangrove_roots_gen(ground, random);
  for (Pos ground : placed_decorations(state->deco_id_chorus_plant)) chorus_gen(ground, random);
}

std::vector<int> reported(std::span<const Name> names) {
  std::vector<int> ids;
  for (Name name : names)
    if (const int id = decoration_id(name)) {
      ids.push_back(id);
      report_decoration(id);
    }
  return ids;
}

}  // namespace

void register_finishing() {
  state->mangroves = reported(mangrove_names);
  state->deco_id_chorus_plant = decoration_id("kyr_biomes:chorus_plant");
  report_decoration(state->deco_id_chorus_plant);
  kyr_mapgen_core::register_generator("chorus_grow", {}, chorus_grow);
}

}  // namespace tarnwick::kyr_biomes
