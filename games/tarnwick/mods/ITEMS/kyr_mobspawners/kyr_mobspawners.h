// Cages that make mobs appear around them while a player is near.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_mobspawners {

struct Spawner {
  Name mob = "mobs_yrm:pig";
  int min_light = 0, max_light = 15;  // where it appears
  int max_mobs_in_area = 4;           // of its kind; 0: the spawner rests
  int player_distance = 15;           // 0: nobody need be near
  int y_offset = 0;
};
// The spawner stands there already.
extern Replaceable<void(Pos, const Spawner&)> setup_spawner;

}  // namespace tarnwick::kyr_mobspawners
