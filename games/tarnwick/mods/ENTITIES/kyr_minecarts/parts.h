#pragma once
#include "kyr_minecarts/kyr_minecarts.h"

namespace tarnwick::kyr_minecarts {

void load_store();
void load_rails();
void load_movement();
void load_carts();
void load_types();

// directions.cpp
constexpr Pos flat(Pos d) { return {d.x, 0, d.z}; }
int quarter_of(Pos direction);  // 0 north, 1 east, 2 south, 3 west
Pos quarter(int number);
bool blocks_carts(Pos pos);  // and turns them back
bool stops_carts(Pos pos);   // such as a chest, but no carpet or open door
// Of a cart that comes there diagonally, since it has cut a corner: how it would have come around it.
std::optional<Pos> last_way_around_corner(Pos pos, Pos way);
// Level, the way it goes. On a curve it leads across from one end to the other: who pushes it there from any side but
// the inner one, or looks along either of its ends, moves it.
Vec track_under(const CartData& cart);

// trains.cpp
CartData* car_ahead(const CartData& car);  // nobody: it is the first one
CartData* car_behind(const CartData& car);
inline bool is_in_train(const CartData& car) { return car_ahead(car) || car_behind(car); }

// movement.cpp
void do_movement(CartData& cart, double seconds);
void do_detached_movement(Object entity, CartData& cart, double seconds);
void handle_cart_enter(CartData& cart, Pos rail, Pos next = {0, 0, 0});
void handle_cart_leave(CartData& cart, Pos rail, Pos next);

// carts.cpp
inline constexpr Field<CartType> cart_type{"cart_type"};
inline constexpr Field<Object> _passenger{"_passenger"};  // a creature
void take_in(Object cart, Object creature);

}  // namespace tarnwick::kyr_minecarts
