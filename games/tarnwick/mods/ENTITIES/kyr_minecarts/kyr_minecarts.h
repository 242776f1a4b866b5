// Carts on rails. Each is a record that travels on whether or not somebody sees it; an entity shows it near players.
// Modules that bring rails of their own register them by rails.h.
#pragma once
#include <set>
#include "tarnwick.h"

namespace tarnwick::kyr_minecarts {

inline constexpr double SPEED_MAX = 10, FRICTION = 0.4, OFF_RAIL_FRICTION = 1.2;
inline constexpr int MAX_TRAIN_LENGTH = 4, CART_BLOCK_SIZE = 64;
inline constexpr Vec PASSENGER_ATTACH_POSITION{0, -1.75, 0};  // of a creature

struct CartData {
  std::string uuid{};
  Name cart_type{};                   // the entity that shows it
  std::optional<Pos> connected_at{};  // the rail where it is anchored; nothing off the rails
  std::optional<Pos> entered{};       // the rail that last learnt of its coming, and will learn of its leaving
  Pos dir{0, 0, 0};                   // to the next anchor: ahead, up or down a slope, or diagonally
  double distance = 0;                // the part of that way that lies behind it
  double velocity = 0, mass = 1;
  int seq = 1;                    // of its newest entity: older ones go
  std::string ahead{}, behind{};  // in its train
  struct Controls {
    double impulse = 0;
    std::optional<long long> forward{}, brake{};  // when the key was last held
    int look = 0;                                 // of the driver: 0 north, 1 west, 2 south, 3 east
  } controls{};
  std::vector<std::string> inventory{};  // item strings
  std::vector<Pos> node_watches{};       // their hook runs while it is there
  double fueltime = 0, hopper_delay = 0, rot_adjust = 0;
  double fuse = 0;  // of lit TNT: seconds left
  long long last_regen = 0;
  std::string last_player{}, commands{}, commander{};
  std::string name{};   // that its item was given
  std::string rider{};  // a creature that rolls along while nobody sees them
  bool dropped = false;
  Name railtype{};     // where it came back to the rails
  bool rests = false;  // as it was left, until the circuits go on or somebody moves it
};

// The records. Valid until the step ends, even when the cart goes.
CartData* get_cart_data(const std::string& uuid);
void save_cart_data(const std::string& uuid);
CartData& update_cart_data(const CartData& record);  // in place of the former one, and saved
void destroy_cart_data(const std::string& uuid);     // leaves its train, too
std::vector<CartData*> carts();

// Cubes of the world, CART_BLOCK_SIZE wide: to find the carts near players.
using BlockMap = std::set<Pos>;
void add_blocks_to_map(BlockMap& map, Vec lowest, Vec highest);       // and one more on the high sides
std::vector<CartData*> find_carts_by_block_map(const BlockMap& map);  // those on rails

// How rails turn to those around them: a rule asks for rails on all sides of its mask.
enum Side { NORTH = 1, SOUTH = 2, EAST = 4, WEST = 8 };
struct Rule {
  int mask;
  Text suffix;  // of the shape
  int byte, score;
  Handler<void(const Rule&, Pos, int mask)> after;
};
inline constexpr std::array<Rule, 6> HORIZONTAL_STANDARD_RULES{{
    {NORTH, "", 0, 1},
    {SOUTH, "", 0, 1},
    {NORTH | SOUTH, "", 0, 2},
    {EAST, "", 1, 1},
    {WEST, "", 1, 1},
    {EAST | WEST, "", 1, 2},
}};
inline constexpr std::array<Rule, 15> HORIZONTAL_CURVES_RULES{{
    {NORTH, "", 0, 1},
    {SOUTH, "", 0, 1},
    {NORTH | SOUTH, "", 0, 2},
    {EAST, "", 1, 1},
    {WEST, "", 1, 1},
    {EAST | WEST, "", 1, 2},
    {NORTH | EAST, "_corner", 3, 3},
    {NORTH | WEST, "_corner", 2, 3},
    {SOUTH | EAST, "_corner", 0, 3},
    {SOUTH | WEST, "_corner", 1, 3},
    {NORTH | EAST | WEST, "_tee_off", 3, 4},
    {SOUTH | EAST | WEST, "_tee_off", 1, 4},
    {NORTH | SOUTH | EAST, "_tee_off", 0, 4},
    {NORTH | SOUTH | WEST, "_tee_off", 2, 4},
    {NORTH | SOUTH | EAST | WEST, "_cross", 0, 5},
}};

// A shape says where a cart goes that enters it, and what the node is called in its other shapes.
struct Rail {
  Name base_name, railtype;  // straight, sloped, corner, tee, cross
  Text suffix;
  Handler<Pos(Pos direction, const Node&)> get_next_dir;
  bool can_slope;
  List<Rule> connection_rules;  // none: those of its group "rail"
};
inline constexpr Field<Rail> _kyr_minecarts{"_kyr_minecarts"};
inline constexpr Field<double> _max_acceleration_velocity{"_max_acceleration_velocity"};
inline constexpr Field<Handler<double(Pos rail, const CartData&)>> _rail_acceleration{"_rail_acceleration"};
inline constexpr Pos north{0, 0, 1}, east{1, 0, 0}, south{0, 0, -1}, west{-1, 0, 0};

bool is_rail(Pos pos, std::optional<int> railtype = {});  // a number of the group "connect_to_raillike"
int get_sign(double number);
Pos velocity_to_dir(Vec velocity);
struct Connecting {
  bool legacy = false, ignore_neighbor_connections = false, no_bend_straights = false, convert_neighbors = true;
};
int get_rail_connections(Pos pos, const Connecting& how = {});      // the mask of its neighbours
void update_rail_connections(Pos pos, const Connecting& how = {});  // it and those around it take their shapes
Pos get_rail_direction(Pos pos, Pos direction);                     // of a cart that comes there
Pos direction_on(Pos rail, Pos look);                               // of a cart that is put there
Pos snap_direction(Vec direction);
std::optional<Vec> get_cart_position(const CartData& cart);  // on the rails
void update_cart_orientation(Object entity, CartData& cart);
void reverse_cart_direction(CartData& cart);  // it alone
void reverse_direction(CartData& cart);       // with its train
void detach_minecart(CartData& cart);         // off the rails

// Nodes at and beside a rail: a cart has come there, or left. Nobody for the cart when nobody sees it.
using RailHook = Handler<void(Pos, Object cart, Pos next_direction, Pos rail, CartData&)>;
inline constexpr Field<RailHook> _kyr_minecarts_on_enter{"_kyr_minecarts_on_enter"},
    _kyr_minecarts_on_leave{"_kyr_minecarts_on_leave"}, _kyr_minecarts_on_enter_above{"_kyr_minecarts_on_enter_above"},
    _kyr_minecarts_on_leave_above{"_kyr_minecarts_on_leave_above"},
    _kyr_minecarts_on_enter_below{"_kyr_minecarts_on_enter_below"},
    _kyr_minecarts_on_leave_below{"_kyr_minecarts_on_leave_below"},
    _kyr_minecarts_on_enter_side{"_kyr_minecarts_on_enter_side"},
    _kyr_minecarts_on_leave_side{"_kyr_minecarts_on_leave_side"};
// The same for every node of the game, after the node's own hook.
using GameHook = Callbacks<void(Pos, Object cart, Pos next_direction, Pos rail, CartData&, const ItemDef& node)>;
extern GameHook on_enter, on_enter_above, on_enter_below, on_enter_side;
extern GameHook on_leave, on_leave_above, on_leave_below, on_leave_side;
// Of a node that a cart watches: true = it goes on watching.
inline constexpr Field<Handler<bool(Pos, Object cart, double seconds, CartData&)>> _kyr_minecarts_node_on_step{
    "_kyr_minecarts_node_on_step"};
void add_node_watch(CartData& cart, Pos pos);
void remove_node_watch(CartData& cart, Pos pos);

// Trains. The rear car comes first.
std::vector<CartData*> train_cars(CartData& car);
int train_length(CartData& car);
bool is_in_same_train(CartData& car, const CartData& other);
std::optional<double> distance_between_cars(const CartData& a, const CartData& b);
void link_cart_ahead(CartData& car, CartData& in_front);
void break_train_at(CartData& car);
void update_train(CartData& car);  // called for the rear car: all keep together
void reverse_train(CartData& car);

// Carts
inline constexpr Field<Groups> groups{"groups"};  // of the entities: "minecart", and "container" when they carry items
inline constexpr Field<Handler<void(Object cart, std::optional<double> fuse)>> on_activate_by_rail{
    "on_activate_by_rail"};
struct CartType {
  Name entity_id, itemstring;  // needed, as is `drop`
  List<Name> drop;
  List<List<Name>> craft;
  Text description, tt_help, longdesc, usagehelp, icon;
  Default<true> creative;  // shown in the creative inventory
  Text mesh;
  List<Text> textures;
  Groups groups;
  Handler<void(Object cart, Object clicker)> on_rightclick;
  Handler<void(Object cart, std::optional<double> fuse)> on_activate_by_rail;
  Handler<void(Object cart, double seconds)> _kyr_minecarts_on_step;
  Handler<void(Object cart, Object placer)> _kyr_minecarts_on_place;
  Handler<void(Object cart, Pos rail, CartData&)> _kyr_minecarts_on_enter, _kyr_minecarts_on_leave;
};
void register_minecart(const CartType& type);
std::string create_minecart(Name entity, std::optional<Pos> rail, Pos direction);  // the record alone
std::string cart_staticdata(const std::string& uuid, int seq = 1);                 // with which its entity is added
Answer place_minecart(ItemStack& stack, Object placer, const Pointed& pointed);
// It and what it carries lie there as items. Without a speed they scatter.
void kill_cart(CartData& cart, Object killer = {}, Vec thrown = {0, 0, 0});
CartData* cart_of(Object entity);
void attach_driver(Object entity, Object player);
void detach_driver(Object entity);

}  // namespace tarnwick::kyr_minecarts
