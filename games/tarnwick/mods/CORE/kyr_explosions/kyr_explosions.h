// Explosions: rays that lose strength in what they break, and push and hurt what they reach.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_explosions {

struct Info {
  Maybe<double> drop_chance;                  // not given: 1 / strength
  Default<1'000'000.0> max_blast_resistance;  // no node counts as harder, but for the indestructible ones
  Default<true> sound, particles, griefing;   // griefing: nodes are destroyed at all
  bool fire;                                  // a third of them burns
  bool grief_protected;                       // protected ones too
};
// `direct` is what exploded, `source` who is behind it.
void explode(Vec pos, double strength, const Info& info = {}, Object direct = {}, Object source = {});

}  // namespace tarnwick::kyr_explosions
