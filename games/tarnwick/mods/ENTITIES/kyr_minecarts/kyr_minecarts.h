// Carts on rails. Each is a record that travels on whether or not somebody sees it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_minecarts {

struct CartData;

// Of a node beside a rail: a cart has come there. Nobody for the cart when nobody sees it.
inline constexpr Field<Handler<void(Pos, Object cart, Vec next_direction, Pos rail, CartData&)>> _kyr_minecarts_on_enter_side{"_kyr_minecarts_on_enter_side"};

inline constinit Replaceable<void(CartData&, Object killer)> kill_cart;  // it and what it carries lie there as items

}  // namespace tarnwick::kyr_minecarts
