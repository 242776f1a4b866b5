// What moving items (move_items in clicks.h) and taking crafted ones share.
#pragma once
#include "engine/server/clicks.h"

namespace engine {

// How many items the rules of the game let a player move in the own inventory, and the news that it was done.
struct Permission {
  int count;
  bool keeps = false;  // one answer was `unlimited`: the slot stays as it is
  void hear(int answer) {
    if (answer == unlimited) keeps = true;
    else if (answer < count) count = answer > 0 ? answer : 0;
  }
};
Permission ask_rules(Player player, const InventoryAction& action);
void tell_rules(Player player, const InventoryAction& action);

std::string words_in(Name name);                 // "mobs:iron_golem" is "Iron golem"
std::string shown_name(const ItemStack& stack);  // as players read it, in one line

// Uses up the grid and puts what it makes into a slot of the own inventory.
MoveResult take_crafted(Player player, const SlotAt& to, int count);

}  // namespace engine
