// Where new and dead players come into the world.
#pragma once
#include "brenmoor.h"

namespace brenmoor::spawn {

// Asked in the order of their registration; true = it has placed the player.
using SpawnCallback = Handler<bool(Player, bool is_new)>;
std::vector<SpawnCallback>& registered_on_spawn();
void register_on_spawn(SpawnCallback callback);

// A place in a friendly biome near the middle of the world, searched once. Nothing where there is none.
extern Replaceable<std::optional<Vec>()> get_default_pos;
extern Replaceable<void(Name biome)> add_suitable_biome;  // throws when it isn't registered

}  // namespace brenmoor::spawn
