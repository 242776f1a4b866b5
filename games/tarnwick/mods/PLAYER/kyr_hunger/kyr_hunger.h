// Hunger and eating.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_hunger {

inline constinit Replaceable<double(Player)> get_hunger{[](Player) { return 20.0; }};  // the food level, 0 to 20

// What a player eats now. The custom part belongs to the stack that it names and is run when that one is eaten.
struct Eating {
  ItemStack _custom_itemstack;
  int _custom_var = 0;
  Handler<void(Player)> _custom_func{};
  Handler<void(const std::string& player)> _custom_wrapper{};
};
Eating& eat_internal(const std::string& player);

// The place handler of food with an effect, which comes once the food is eaten up.
Answer eat_with_effect(ItemStack& stack, Object user, const Pointed& pointed, double food, Handler<void(Player)> effect);

}  // namespace tarnwick::kyr_hunger
