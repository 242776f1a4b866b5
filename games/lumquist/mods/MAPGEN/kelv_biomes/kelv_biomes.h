// Biomes of the platform's own land, by groups: for placing things where they belong.
#pragma once
#include <map>
#include "lumquist.h"

namespace lumquist::kelv_biomes {

const std::map<std::string, Biome>& registered_biomes();
const std::vector<Name>& all_biomes();  // in the order of registration
const std::map<std::string, std::vector<Name>>& biome_group();
void register_biome(const Biome& biome, const List<Name>& groups);
std::string get_schematic_path(const std::string& name);  // of a file of this module

}  // namespace lumquist::kelv_biomes
