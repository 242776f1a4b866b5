// Questions before somebody harms a friend, a pet or themselves. Who types the same again within a short while does it.
#pragma once
#include <string>
#include "engine/objects/player.h"

namespace engine {

void ask_before_harm(Player player, Object creature, const std::string& deed);  // "hit": their own dog, or a friend's
// With a bucket of lava in the hand, when it would run to where somebody stands before they can step aside.
void ask_before_pouring(Player player, const Pointed& clicked);
void ask_before_pouring_at(Player player, Pos pos);
void ask_before_boat_burns(Player player, const Pointed& clicked);
void ask_before_drinking_in_vain(Player player);    // a weak potion while a stronger one works
void ask_before_blast(Player player, Pos clicked);  // of a bed in the Nether

}  // namespace engine
