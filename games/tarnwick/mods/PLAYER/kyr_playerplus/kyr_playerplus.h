// What the bodies of the players do and suffer: pushing, jumping, swimming, gliding, poses, walls and cacti.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_playerplus {

struct Elytra {
  bool active = false;   // gliding now
  double rocketing = 0;  // seconds that a rocket still drives
  double speed = 0;
};
Elytra& elytra(Player player);
bool is_pressing_jump(const std::string& player);  // in the last step

}  // namespace tarnwick::kyr_playerplus
