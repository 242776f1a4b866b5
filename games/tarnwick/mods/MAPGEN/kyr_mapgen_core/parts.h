// The files of the module, in the order in which they load.
#pragma once
#include "kyr_init/kyr_vars.h"
#include "kyr_mapgen_core/kyr_mapgen_core.h"

namespace tarnwick::kyr_mapgen_core {
using kyr_vars::vars;

void load_roles();  // what the engine's terrain is made of
void load_chain();
void load_ores();
void load_settings();  // of the engine's generator
void load_layers();    // void, barrier, bedrock and lava between and in the dimensions; the light of the End
void load_classic();   // what worlds of the generator "v6" need
void register_mgv6_decorations();
void load_structures();
void load_colors();  // of grass, leaves and water, by biome

std::uint16_t needed(Name node);  // its content id; without such a node the game doesn't start

inline bool is_classic_superflat() { return vars().mode == kyr_vars::Mode::classic_superflat; }
inline bool generator_is(std::string_view name) { return map_setting("mg_name") == name; }

}  // namespace tarnwick::kyr_mapgen_core
