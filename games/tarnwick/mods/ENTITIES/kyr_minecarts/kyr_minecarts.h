// Carts on rails. Each is a record that travels on whether or not somebody sees it; an entity shows it near players.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_minecarts {

inline constexpr double SPEED_MAX = 10, FRICTION = 0.4, OFF_RAIL_FRICTION = 1.2;
inline constexpr int MAX_TRAIN_LENGTH = 4, CART_BLOCK_SIZE = 64;

struct CartData {
  std::string uuid{};
  Name cart_type{};                  // the entity that shows it
  std::optional<Pos> connected_at{}; // the rail where it is anchored; nothing off the rails
  Pos dir{0, 0, 0};                  // to the next anchor: ahead, up or down a slope, or diagonally
  double distance = 0;               // the part of that way that lies behind it
  double velocity = 0, mass = 1;
  int seq = 1;                       // of its newest entity: older ones go
  std::string ahead{}, behind{};     // in its train
  struct Controls { double impulse = 0; std::optional<long long> forward{}, brake{}; int look = 0; } controls{};
  std::vector<std::string> inventory{};  // item strings
  std::vector<Pos> node_watches{};   // their hook runs while it is there
  double fueltime = 0, hopper_delay = 0, rot_adjust = 0;
  long long last_regen = 0;
  std::string last_player{}, commands{}, commander{};
  bool dropped = false;
};

// The records. Valid until the step ends, even when the cart goes.
CartData* get_cart_data(const std::string& uuid);
void save_cart_data(const std::string& uuid);
CartData& update_cart_data(const CartData& record);  // in place of the former one, and saved
void destroy_cart_data(const std::string& uuid);
std::vector<CartData*> carts();

// Rails. A shape says where a cart goes that enters it, and what the node is called in its other shapes.
struct Rail {
  Name base_name, railtype;          // straight, sloped, corner, tee, cross
  Text suffix;
  Handler<Pos(Pos direction, const Node&)> get_next_dir;
  bool can_slope;
};
inline constexpr Field<Rail> _kyr_minecarts{"_kyr_minecarts"};
inline constexpr Field<double> _max_acceleration_velocity{"_max_acceleration_velocity"};
inline constexpr Field<Handler<double(Pos rail, const CartData&)>> _rail_acceleration{"_rail_acceleration"};
inline constexpr Pos north{0, 0, 1}, east{1, 0, 0}, south{0, 0, -1}, west{-1, 0, 0};

bool is_rail(Pos pos);
struct Connecting { bool legacy = false, ignore_neighbor_connections = false, no_bend_straights = false, convert_neighbors = true; };
void update_rail_connections(Pos pos, const Connecting& how = {});   // it and those around it take their shapes
Pos get_rail_direction(Pos pos, Pos direction);                      // of a cart that comes there
Pos snap_direction(Vec direction);
std::optional<Vec> get_cart_position(const CartData& cart);          // on the rails

// Nodes at and beside a rail: a cart has come there, or left. Nobody for the cart when nobody sees it.
using RailHook = Handler<void(Pos, Object cart, Pos next_direction, Pos rail, CartData&)>;
inline constexpr Field<RailHook> _kyr_minecarts_on_enter{"_kyr_minecarts_on_enter"}, _kyr_minecarts_on_leave{"_kyr_minecarts_on_leave"},
    _kyr_minecarts_on_enter_above{"_kyr_minecarts_on_enter_above"}, _kyr_minecarts_on_leave_above{"_kyr_minecarts_on_leave_above"},
    _kyr_minecarts_on_enter_below{"_kyr_minecarts_on_enter_below"}, _kyr_minecarts_on_leave_below{"_kyr_minecarts_on_leave_below"},
    _kyr_minecarts_on_enter_side{"_kyr_minecarts_on_enter_side"}, _kyr_minecarts_on_leave_side{"_kyr_minecarts_on_leave_side"};
// Of a node that a cart watches: true = it goes on watching.
inline constexpr Field<Handler<bool(Pos, Object cart, double seconds, CartData&)>> _kyr_minecarts_node_on_step{"_kyr_minecarts_node_on_step"};
void add_node_watch(CartData& cart, Pos pos);
void remove_node_watch(CartData& cart, Pos pos);

// Carts
inline constexpr Field<Handler<void(Object cart, std::optional<double> fuse)>> on_activate_by_rail{"on_activate_by_rail"};
std::string create_minecart(Name entity, std::optional<Pos> rail, Pos direction);  // the record alone; the entity's data is cart_staticdata
std::string cart_staticdata(const std::string& uuid, int seq = 1);
void kill_cart(CartData& cart, Object killer = {});                  // it and what it carries lie there as items
CartData* cart_of(Object entity);

}  // namespace tarnwick::kyr_minecarts
