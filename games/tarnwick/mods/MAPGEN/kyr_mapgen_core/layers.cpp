// layers.cpp: the dimensions lie one above the other. Void parts them, bedrock and lava close them below; the End is
// dry and lit.
#include <algorithm>
#include "engine/mapgen/new_land.h"
#include "kyr_mapgen_core/parts.h"

namespace tarnwick::kyr_mapgen_core {
namespace {

struct State {
  std::uint16_t void_, realm_barrier, bedrock, lava, nether_lava, water;
  bool flat, singlenode, classic;  // the engine's generator; classic = "v6"
};
PerGame<State> state;

// Fills the chunk between two heights where check(height, what is there) says so; whether it changed any cell.
template <class Check>
bool set_layers(Buffer& land, std::uint16_t id, int lowest, int highest, Pos low, Pos high, Check check) {
  lowest = std::max(lowest, low.y);
  highest = std::min(highest, high.y);
  if (lowest > highest) return false;
  bool changed = false;
  for (int z = low.z; z <= high.z; ++z)
    for (int y = lowest; y <= highest; ++y) {
      std::uint16_t* cell = &land.ids[land.index(low.x, y, z)];
      for (int x = low.x; x <= high.x; ++x, ++cell)
        if (check(y, *cell)) {
          *cell = id;
          changed = true;
        }
    }
  return changed;
}
bool everywhere(int, std::uint16_t) { return true; }
bool in_air(int, std::uint16_t there) { return there == air_id; }

// Each band of bedrock is five nodes high: whole on its outer side, with more and more holes toward the inside.
bool bedrock_check(int y, Random& random) {
  const kyr_vars::Vars& v = vars();
  const int overworld = v.mg_bedrock_overworld_max - y, floor = v.mg_bedrock_nether_bottom_max - y,
            ceiling = 4 - (v.mg_bedrock_nether_top_max - y);
  constexpr int one_hole_in[] = {2, 3, 4, 10};
  for (int i = 0; i < 4; ++i)
    if (overworld == i || floor == i || ceiling == i) return random.next(1, one_hole_in[i]) < one_hole_in[i];
  return overworld == 4 || floor == 4 || ceiling == 4;
}

constexpr int air_above_nether = 128;

bool set_all_layers(Buffer& land, Pos low, Pos high, std::uint32_t seed) {
  const State& s = *state;
  const kyr_vars::Vars& v = vars();
  bool changed = false;
  const auto fill = [&](std::uint16_t id, int lowest, int highest, auto check) {
    changed |= set_layers(land, id, lowest, highest, low, high, check);
  };
  fill(s.void_, v.mapgen_edge_min, v.mg_nether_min - 1, everywhere);
  fill(air_id, v.mg_nether_max + 1, v.mg_nether_max + air_above_nether, everywhere);
  fill(s.void_, v.mg_nether_max + air_above_nether + 1, v.mg_end_min - 1, everywhere);
  fill(s.realm_barrier, v.mg_realm_barrier_overworld_end_min, v.mg_realm_barrier_overworld_end_max, everywhere);
  fill(s.void_, v.mg_realm_barrier_overworld_end_max + 1, v.mg_overworld_min - 1, everywhere);
  if (s.singlenode) return changed;

  Random random(seed);
  const auto rough = [&](int y, std::uint16_t) { return !v.mg_bedrock_is_rough || bedrock_check(y, random); };
  fill(s.bedrock, v.mg_bedrock_overworld_min, v.mg_bedrock_overworld_max, rough);
  fill(s.bedrock, v.mg_bedrock_nether_bottom_min, v.mg_bedrock_nether_bottom_max, rough);
  fill(s.bedrock, v.mg_bedrock_nether_top_min, v.mg_bedrock_nether_top_max, rough);
  if (s.flat) fill(air_id, *v.mg_flat_nether_floor, *v.mg_flat_nether_ceiling, everywhere);
  if (v.mg_lava) {
    fill(s.lava, v.mg_overworld_min, v.mg_lava_overworld_max, in_air);
    fill(s.nether_lava, v.mg_nether_min, v.mg_lava_nether_max, in_air);
  }
  return changed;
}

// What grows on the underworld's bedrock.
Changes growth(Pos low, Pos high) {
  const kyr_vars::Vars& v = vars();
  Changes wanted;
  if (low.y < v.mg_nether_min + 10 || high.y < v.mg_nether_min + 60)
    wanted.decorations = wanted.ores = Again(v.mg_nether_min - 10, v.mg_nether_min + 20);
  else if (low.y > v.mg_nether_deco_max - 64 && high.y < v.mg_nether_max + air_above_nether)
    wanted.decorations = Again(v.mg_nether_deco_max, v.mg_nether_max);
  return wanted;
}

// Most land gets its layers while it is made, which holds up nobody. The chain does the rest.
void shape_land(Buffer& land, Pos low, Pos high, std::uint32_t seed) {
  if (!growth(low, high).decorations.wanted) set_all_layers(land, low, high, seed);
}
Changes world_structure(Pos low, Pos high, std::uint32_t seed) {
  Changes done = growth(low, high);
  if (done.decorations.wanted) done.changed = done.shadow = set_all_layers(chunk_buffer(), low, high, seed);
  return done;
}

// There is no water in the End, and it is as bright everywhere as under the sky.
Changes end_basic(Pos low, Pos high) {
  if (high.y < vars().mg_end_min || low.y > vars().mg_end_max) return {};
  ChunkBuffer& buffer = chunk_buffer();
  if (!state->classic) std::ranges::replace(buffer.ids, state->water, air_id);
  buffer.set_light(15, 0);
  return {.changed = true};
}

}  // namespace

std::uint16_t needed(Name node) {
  if (!find_item(node)) throw std::logic_error(cat("the land needs a node that isn't registered: ", node));
  return id_of(node);
}

void load_layers() {
  *state = {needed("kyr_core:void"), needed("kyr_core:realm_barrier"), needed("kyr_core:bedrock"),
      needed("kyr_core:lava_source"), needed("kyr_nether:nether_lava_source"), needed("kyr_core:water_source"),
      generator_is("flat"), generator_is("singlenode"), generator_is("v6")};
  register_land_shaper(shape_land);
  register_generator("world_structure", world_structure, {}, 1);
  register_generator("end_fixes", end_basic, {}, 9999);
}

}  // namespace tarnwick::kyr_mapgen_core
