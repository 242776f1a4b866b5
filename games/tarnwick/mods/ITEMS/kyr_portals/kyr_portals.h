// Portals between the dimensions.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_portals {

Metadata& storage();  // all that the module keeps with the world

extern Replaceable<bool(Pos)> light_nether_portal;  // when the position lies in a finished frame
bool nether_portal_cooloff(Object object);          // it has just come through one

// Builds one that is lit: the corner of the place it needs is given, and the answer is its first portal node. Nothing
// where none can stand, as beyond the edge of the world, and where that is protected against the player, who reads so.
struct Building {
  int width = 4, height = 5;
  std::optional<int> facing{};
  std::string player{};
  bool clear = false;
};
std::optional<Pos> build_nether_portal(Pos corner, const Building& how = {});
// The usual one, in a place that is cleared for it. The rotation is one of a schematic:
// "0", "90", "180", "270", "random".
std::optional<Pos> spawn_nether_portal(Pos corner, const std::string& rotation = "0", const std::string& player = {});

void end_teleport(
    Object object, std::optional<Vec> from = {});  // through a portal of the End; from where it is unless given
void end_portal_teleport(Pos pos);                 // all that are in this node of one
extern Replaceable<void()> spawn_gateway_portal;   // the next of the twenty around the End's island

}  // namespace tarnwick::kyr_portals
