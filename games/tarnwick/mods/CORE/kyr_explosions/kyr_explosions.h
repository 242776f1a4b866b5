// Explosions: rays that lose strength in what they break, and push and hurt what they reach.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_explosions {

struct Info {
  Maybe<double> drop_chance;          // not given: 1 / strength
  Maybe<double> max_blast_resistance;
  Default<true> sound, particles, griefing, grief_protected;
  bool fire;
};
void explode(Vec pos, double strength, const Info& info = {}, Object direct = {}, Object source = {});

}  // namespace tarnwick::kyr_explosions
