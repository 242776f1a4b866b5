// The creatures of the game.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_mobs {
struct Mob;
}

namespace tarnwick::mobs_yrm {

int water_level();  // of the overworld's sea

// Withers by dimension: each adds one in each of its steps.
// Whoever wants to know how many there are sets them to 0 first.
struct WitherCounts {
  int wither_count_overworld = 0, wither_count_nether = 0, wither_count_end = 0;
};
WitherCounts& wither_counts();

// Fields of live creatures that others set.
inline constexpr Field<std::string> _spawner{"_spawner"};  // of a wither: the player who built it
inline constexpr Field<Vec> _portal_pos{"_portal_pos"};    // of an ender dragon: the exit portal that it guards
inline constexpr Field<bool> _initial{"_initial"};         // the first dragon of a world
inline constexpr Field<std::string> _id{"_id"};            // of a villager: how its bed knows it
inline constexpr Field<bool> _shot_from_dispenser{"_shot_from_dispenser"};  // a fireball

// Builds a golem of the blocks below a carved pumpkin that was just placed, when they have its shape.
void check_iron_golem_summon(Pos pumpkin);
void check_snow_golem_summon(Pos pumpkin);

// Sheep lose their wool, mooshrooms their mushrooms, snow golems their pumpkins. False: there is nothing to shear.
bool shear(kyr_mobs::Mob& mob, ItemStack& shears);

}  // namespace tarnwick::mobs_yrm
