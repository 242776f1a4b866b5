#pragma once
#include "kyr_minecarts/kyr_minecarts.h"

namespace tarnwick::kyr_minecarts {

void load_store();
void load_rails();
void load_carts();
void load_types();

// directions.cpp
constexpr Pos flat(Pos d) { return {d.x, 0, d.z}; }
int quarter_of(Pos direction);                                       // 0 north, 1 east, 2 south, 3 west
Pos quarter(int number);
bool blocks_carts(Pos pos);
void update_cart_orientation(Object entity, CartData& cart);
void reverse_cart_direction(CartData& cart);

// trains.cpp
std::vector<CartData*> train_cars(CartData& car);                    // from the rear one on
void break_train_at(CartData& car);
void update_train(CartData& car);
void link_cart_ahead(CartData& car, CartData& in_front);
void reverse_train(CartData& car);

// movement.cpp
void do_movement(CartData& cart, double seconds);
void do_detached_movement(Object entity, CartData& cart);
void handle_cart_enter(CartData& cart, Pos rail, Pos next = {0, 0, 0});
void handle_cart_leave(CartData& cart, Pos rail, Pos next);
void reverse_direction(CartData& cart);                              // its train with it

// carts.cpp
struct CartType {
  Name name;                                                         // of the item and the entity
  Text description, tt_help, longdesc, usagehelp, icon, mesh;
  List<Text> textures;
  List<Name> drop;
  List<List<Name>> craft;
  Handler<void(Object cart, Object clicker)> on_rightclick;
  Handler<void(Object cart, std::optional<double> fuse)> on_activate_by_rail;
  Handler<void(Object cart, double seconds)> on_step;
  Handler<void(Object cart, Object placer)> on_place;
  Handler<void(Object cart, Pos rail)> on_enter;
};
inline constexpr Field<CartType> cart_type{"cart_type"};
void register_minecart(const CartType& type);
void attach_driver(Object entity, Object player);
void detach_driver(Object entity);
inline constexpr Field<Object> _passenger{"_passenger"};             // a creature
inline constexpr Vec PASSENGER_ATTACH_POSITION{0, -1.75, 0};

}  // namespace tarnwick::kyr_minecarts
