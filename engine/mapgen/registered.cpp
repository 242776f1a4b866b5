#include "engine/mapgen/registered.h"
#include <algorithm>
#include <stdexcept>
#include "engine/base/per_game.h"
#include "engine/base/text.h"

namespace engine {
namespace {

struct State {
  Registered land;
  std::vector<const Biome*> biomes;
  int last_biome = 0, last_decoration = 0;  // ids that were cleared aren't given again
};
PerGame<State> state;

}  // namespace

const Registered& registered_land() { return state->land; }

// A biome that is registered again keeps its id.
void register_biome(const Biome& biome) {
  if (biome.name.empty()) throw std::logic_error("a biome needs a name");
  State& s = *state;
  for (RegisteredBiome& known : s.land.biomes)
    if (known.biome.name == biome.name) {
      known.biome = biome;
      return;
    }
  s.biomes.push_back(&s.land.biomes.emplace_back(RegisteredBiome{biome, ++s.last_biome}).biome);
}
const Biome* find_biome(Name name) { return find_biome(biome_id(name)); }
const Biome* find_biome(int id) {
  // In the order of their ids.
  const std::deque<RegisteredBiome>& all = state->land.biomes;
  const auto found = std::ranges::lower_bound(all, id, {}, &RegisteredBiome::id);
  return found != all.end() && found->id == id ? &found->biome : nullptr;
}
int biome_id(Name name) {
  for (const RegisteredBiome& known : state->land.biomes)
    if (known.biome.name == name) return known.id;
  return 0;
}
const std::vector<const Biome*>& all_biomes() { return state->biomes; }

void register_ore(const Ore& ore) {
  if (ore.ore.empty() || !ore.in.size())
    throw std::logic_error(cat("an ore needs a node and what it lies in: ", ore.ore));
  state->land.ores.push_back(ore);
}

void register_land_shaper(const LandShaper& shaper) { state->land.shapers.push_back(shaper); }
void register_biome_bytes(const BiomeBytes& bytes) { state->land.biome_bytes.push_back(bytes); }

int register_decoration(const Decoration& decoration) {
  if (decoration.square < 1)
    throw std::logic_error(cat("a decoration needs squares to be placed in: ", decoration.name));
  State& s = *state;
  s.land.decorations.push_back({decoration, ++s.last_decoration});
  return s.last_decoration;
}
int decoration_id(Name name) {
  if (name.empty()) return 0;
  for (const RegisteredDecoration& known : state->land.decorations)
    if (known.decoration.name == name) return known.id;
  return 0;
}

void clear_biomes() {
  state->land.biomes.clear();
  state->biomes.clear();
}
void clear_decorations() { state->land.decorations.clear(); }

void report_decoration(int id) { state->land.reported.insert(id); }
void report_dungeons() { state->land.report_dungeons = true; }

}  // namespace engine
