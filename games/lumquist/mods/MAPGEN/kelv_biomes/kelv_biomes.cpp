/*
 * Passes each biome on to the engine and also records it for the running game: by name, in order
 * of registration and by group. Other modules read these records through const references.
 */
#include "kelv_biomes/kelv_biomes.h"

namespace lumquist::kelv_biomes {
namespace {

struct State {
  std::map<std::string, Biome> registered;
  std::vector<Name> all;
  std::map<std::string, std::vector<Name>> groups;
};
PerGame<State> state;

const Module module{"kelv_biomes"};

}  // namespace

const std::map<std::string, Biome>& registered_biomes() { return state->registered; }
const std::vector<Name>& all_biomes() { return state->all; }
const std::map<std::string, std::vector<Name>>& biome_group() { return state->groups; }

void register_biome(const Biome& biome, const List<Name>& groups) {
  engine::register_biome(biome);
  // A later biome of the same name would replace this entry, while the lists below would take the
  // name again.
  state->registered[biome.name.str()] = biome;
  state->all.push_back(biome.name);
  for (const Name group : groups) state->groups[group.str()].push_back(biome.name);
}

std::string get_schematic_path(const std::string& name) {
  return cat(module_folder("kelv_biomes"), "/schematics/", name, ".mts");
}

}  // namespace lumquist::kelv_biomes
