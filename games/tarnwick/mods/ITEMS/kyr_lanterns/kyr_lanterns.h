// Lanterns stand on blocks and hang below them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_lanterns {

struct Lantern {
  Text description, longdesc, texture, texture_inv;
  int light_level;
};
void register_lantern(const std::string& name, const Lantern& lantern);  // "kyr_lanterns:NAME_floor" and "..._ceiling"

// More nodes to stand on or to hang from.
void add_allowed_non_solid_nodes_floor(Name node);
void add_allowed_non_solid_nodes_ceiling(Name node);

}  // namespace tarnwick::kyr_lanterns
