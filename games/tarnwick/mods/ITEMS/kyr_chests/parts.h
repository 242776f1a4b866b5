#pragma once
#include "kyr_chests/kyr_chests.h"

namespace tarnwick::kyr_chests {

void register_lids();
void register_chests();
void register_plain_chests();
void register_ender_chest();
void register_shulker_boxes();

// What all placed chests share: an invisible box, the entity's fields and how they turn.
ItemDef placed_chest(const Text& texture, Name sound, Name mesh = "kyr_chests_chest", Name animation = "chest");
// An item that writes the node NAME_small in its own place, turned alike.
ItemDef chest_item(const Text& texture, Text mesh = "kyr_chests_chest.b3d");
std::optional<Pos> cover_of(Pos pos);  // the block that keeps the lid down
std::string chest_form(Text title, const std::string& place, Name list);

}  // namespace tarnwick::kyr_chests
