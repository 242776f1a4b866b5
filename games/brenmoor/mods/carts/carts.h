// Rails, and carts that follow them.
#pragma once
#include <map>
#include "brenmoor.h"

namespace brenmoor::carts {

struct Limits {
  double speed_max = 7;        // nodes a second
  double punch_speed_max = 5;  // above it, who sits inside can't push any more; -1 = never
  int path_distance_max = 3;   // nodes that one correction of the path follows
};
Limits& limits();

struct RailParams {
  double acceleration = 0;  // along the way of the cart, in place of friction and brake
  Handler<void(Object cart, double seconds)> on_step{};
};
std::map<Name, RailParams>& railparams();  // by node
// What the definition says itself stays; the rest is that of every rail.
void register_rail(Name name, const ItemDef& overrides, std::optional<RailParams> params = {});
Groups get_rail_groups(const Groups& additional = Groups{});

// Directions: at most one of x and z is 1 or -1; y is 1 uphill and -1 downhill. All 0: no way on.
// Rail types are the numbers in the group `connect_to_raillike`.
bool is_rail(Pos pos, std::optional<int> rail_type = {});
int get_sign(double number);
Pos velocity_to_dir(Vec velocity);
std::optional<Pos> check_front_up_down(Pos pos, Pos dir, bool check_up, std::optional<int> rail_type);
// Whether a key chose the way at the last node: 0 = no, 1 = the left one, 2 = the right one.
// Nothing: the cart may turn back.
using Switch = std::optional<int>;
struct Way {
  Pos dir{0, 0, 0};
  Switch last_switch{};
};
Way get_rail_direction(
    Vec pos, Pos dir, std::optional<Controls> keys, Switch last_switch, std::optional<int> rail_type);
// Where a cart should be that was at `old_pos` and has come so far; nothing when it is where the rails lead.
struct Correction {
  Pos pos, dir;
};
std::optional<Correction> pathfinder(Vec pos, Pos old_pos, Pos old_dir, double distance, std::optional<Controls> keys,
    Switch last_switch, std::optional<int> rail_type);

void manage_attachment(Player player, Object cart);  // seats the player there; with nobody: lets them out

}  // namespace brenmoor::carts
