/*
 * Collects per game what modules register for the land and hands it out as one Registered. Biomes
 * and decorations get ids counted up from 1, so that 0 can mean none, and are looked up by name or
 * by id. Registering a known name again replaces a biome in place, while ores, decorations,
 * shapers and biome bytes are only added.
 */
#include "engine/mapgen/registered.h"
#include <algorithm>
#include <stdexcept>
#include "engine/base/per_game.h"
#include "engine/base/text.h"

namespace engine {
namespace {

struct Registry {
  Registered land;
  // Points into land.biomes. A deque leaves its elements where they are when one is added at the
  // end, so these stay valid until clear_biomes empties both.
  std::vector<const Biome*> biomes;
  int last_biome = 0, last_decoration = 0;  // ids that were cleared aren't given again
};
PerGame<Registry> registry;

}  // namespace

const Registered& registered_land() { return registry->land; }

// A biome that is registered again keeps its id.
void register_biome(const Biome& biome) {
  if (biome.name.empty()) throw std::logic_error("a biome needs a name");
  Registry& s = *registry;
  for (RegisteredBiome& known : s.land.biomes)
    if (known.biome.name == biome.name) {
      // Assigned in place: pointers from find_biome and all_biomes stay valid and show the new
      // values.
      known.biome = biome;
      return;
    }
  s.biomes.push_back(&s.land.biomes.emplace_back(RegisteredBiome{biome, ++s.last_biome}).biome);
}
const Biome* find_biome(Name name) { return find_biome(biome_id(name)); }
const Biome* find_biome(int id) {
  // In the order of their ids.
  const std::deque<RegisteredBiome>& all = registry->land.biomes;
  // An id is no index: after three biomes were cleared, the next one is the first element and has
  // the id 4.
  const auto found = std::ranges::lower_bound(all, id, {}, &RegisteredBiome::id);
  return found != all.end() && found->id == id ? &found->biome : nullptr;
}
int biome_id(Name name) {
  for (const RegisteredBiome& known : registry->land.biomes)
    if (known.biome.name == name) return known.id;
  return 0;
}
const std::vector<const Biome*>& all_biomes() { return registry->biomes; }

void register_ore(const Ore& ore) {
  if (ore.ore.empty() || !ore.in.size())
    throw std::logic_error(cat("an ore needs a node and what it lies in: ", ore.ore));
  registry->land.ores.push_back(ore);
}
const std::vector<Ore>& all_ores() { return registry->land.ores; }

void register_land_shaper(const LandShaper& shaper) { registry->land.shapers.push_back(shaper); }
void register_biome_bytes(const BiomeBytes& bytes) { registry->land.biome_bytes.push_back(bytes); }

int register_decoration(const Decoration& decoration) {
  if (decoration.square < 1)
    throw std::logic_error(cat("a decoration needs squares to be placed in: ", decoration.name));
  Registry& s = *registry;
  s.land.decorations.push_back({decoration, ++s.last_decoration});
  return s.last_decoration;
}
int decoration_id(Name name) {
  // Nameless decorations are accepted, and an empty name would match the first of them.
  if (name.empty()) return 0;
  for (const RegisteredDecoration& known : registry->land.decorations)
    if (known.decoration.name == name) return known.id;
  return 0;
}

void clear_biomes() {
  registry->land.biomes.clear();
  registry->biomes.clear();
}
void clear_decorations() { registry->land.decorations.clear(); }

void report_decoration(int id) { registry->land.reported.insert(id); }
void report_dungeons() { registry->land.report_dungeons = true; }

}  // namespace engine
