// Places where players can look around.
#pragma once
#include <optional>
#include "engine/objects/player.h"

namespace engine {

// requests.cpp: all land that lies so near is there at once, not only what the next steps bring.
void bring_land_around(Pos middle, int reach);

// Without wood there is no tool. That land when trees grow there, else the nearest with some; nothing when all is bare.
std::optional<Vec> wooded_land_near(Vec land);
// Whether somebody can come into the world there: they have room, and don't fall into a tunnel or a mine.
bool can_begin(Pos feet);
// Whether somebody who has their feet there can walk away, without digging.
bool leads_away(Pos feet);
// For those who come into the world on that land: not in a bush, before a trunk or in a hole.
Vec clearing_near(Pos land);

// A place that somebody has chosen, perhaps in the air. When something stands there now, the nearest one to stand;
// under water, the surface above it.
Vec free_place(Vec chosen);
// For who gets up: where they stood, or another place in the same room when somebody else stands there by now.
Vec place_beside_bed(Player player, Vec bed, Vec stood);

}  // namespace engine
