// Particle spawners that belong to a node and go with it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_particles {

// The level is the one of the setting "kyr_node_particles" from which on it is shown; nothing when it isn't.
std::optional<int> add_node_particlespawner(Pos pos, const Particles& spawner, Name level);
bool delete_node_particlespawners(Pos pos);  // false: there were none
// The position box is relative to the node; the amount is spread over nine spawners.
void spawn_smoke(Pos pos, Name kind, const Particles& base);

}  // namespace tarnwick::kyr_particles
