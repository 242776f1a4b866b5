// Campfires cook food, send up smoke and burn whoever stands in them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_campfires {

struct Campfire {
  Text description, inv_texture, fire_texture, lit_logs_texture;
  Text drops;  // when it is dug without silk touch
  int lightlevel, damage;
};
void register_campfire(Name name, const Campfire& campfire);  // the unlit one, and "NAME_lit"
void light_campfire(Pos pos);
void take_item(Pos pos, Object player, ItemStack& stack);  // puts one piece of food on it, where there is room
bool cook_item(Pos pos);                                   // a second of cooking; false when no food is left

// What becomes of a lit one when water or a shovel puts it out.
inline constexpr Field<Name> _kyr_campfires_smothered_form{"_kyr_campfires_smothered_form"};

}  // namespace tarnwick::kyr_campfires
