// home.cpp: those who look round are told where their bed or anchor is, unless they have taken it along.
#include "engine/client/seen.h"
#include "kyr_spawn/parts.h"

namespace tarnwick::kyr_spawn {

void load_home() {
  engine::home_of.replace([](Player player) {
    const Place bed = get_bed_spawn_pos(player);
    return bed.custom && is_home(node_at(bed.pos)) ? std::optional(bed.pos) : std::nullopt;
  });
}

}  // namespace tarnwick::kyr_spawn
