// Nodes and what is kept at them. The world is cut into map blocks of 16 nodes a side. Above each group stands the
// source that has it.
#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/defs/callbacks.h"
#include "engine/defs/replaceable.h"
#include "engine/items/inventory.h"

namespace engine {

// nodes.cpp, map.cpp: reading. "ignore" stands for what isn't loaded or not generated yet.
Node get_node(Pos pos);
std::optional<Node> find_node(Pos pos);  // nothing in that case
Node load_node(Pos pos);                 // loads its block from the store first, never generates
Name node_name(Pos pos);
const ItemDef& def_at(Pos pos);  // that of "unknown" under the node's own name when it has none
bool is_loaded(Pos pos);
bool is_generated(Pos pos);  // also when it only lies in the store
bool is_active(Pos pos);
void keep_active(Pos pos, bool yes = true);  // server/active.cpp; its block for good, also after a restart

// nodes.cpp: full writes. The old node's destruct handler runs, its metadata, inventory and timer go, then its
// after-destruct and the new node's construct handler run. False outside the generated world. For what was blown up,
// burnt or washed away see lose_node in server/play.h.
extern Replaceable<bool(Pos, const Node&)> set_node, add_node;
extern Replaceable<bool(Pos)> remove_node;
extern Replaceable<bool(const std::vector<Pos>&, const Node&)> set_nodes;  // one after the other, in order
// Changes the node alone: no handler, its metadata, inventory and timer stay; without a byte its byte stays too.
extern Replaceable<bool(Pos, const Node&)> swap_node;

// node_meta.cpp: what a node remembers. Made when it is first asked for; valid until the step ends.
Metadata& meta(Pos pos);
Inventory& inventory(Pos pos);
bool has_meta(Pos pos);
std::vector<Pos> nodes_with_meta(Pos corner, Pos other_corner);
// A copy of both, as after-dig handlers get it and as it travels with a falling or pushed node.
struct OldMeta {
  Metadata::Fields fields;
  struct List {
    Name name;
    int width;
    std::vector<ItemStack> stacks;
  };
  std::vector<List> lists;
  const std::string& text(std::string_view key) const;
  const std::vector<ItemStack>& list(Name name) const;
  bool empty() const { return fields.empty() && lists.empty(); }
};
OldMeta copy_meta(Pos pos);
void restore_meta(Pos pos, const OldMeta& meta);

// timers.cpp: one a node. The timer handler of the node that stands there when it runs out gets the time that has
// passed.
void start_timer(Pos pos, double seconds);
void set_timer(Pos pos, double seconds, double elapsed);
void stop_timer(Pos pos);
struct Timer {
  double timeout = 0, elapsed = 0;
};
std::optional<Timer> timer_at(Pos pos);  // nothing when none runs

// light.cpp: 0 to 15; nothing where the map isn't loaded.
std::optional<int> light_at(Pos pos);  // now
std::optional<int> light_at(Pos pos, double time_of_day);
std::optional<int> natural_light_at(Pos pos, double time_of_day);
void relight(Pos corner, Pos other_corner);

// search.cpp: corners in any order and included; results by z, then y, then x.
std::vector<Pos> find_nodes(Pos corner, Pos other_corner, const Filters& filters);
std::vector<Pos> find_nodes_under_air(Pos corner, Pos other_corner, const Filters& filters);
std::vector<std::pair<Name, std::vector<Pos>>> find_nodes_by_name(Pos corner, Pos other_corner, const Filters& filters);
int count_nodes(Pos corner, Pos other_corner, const Filters& filters);
// The nearest one, its centre within the cube that reaches `radius` to every side.
std::optional<Pos> find_node_near(Vec middle, double radius, const Filters& filters, bool with_middle = false);

// path.cpp: a way on foot. Node positions from start to goal, both included; nothing when there is no way.
std::optional<std::vector<Pos>> find_path(Pos from, Pos to, int search_distance, int max_climb, int max_drop);

// directions.cpp
Vec facing_direction(int byte);       // the front of a facing byte
int direction_facing(Vec direction);  // 0 to 3
int direction_wall(Vec direction);    // toward the support: a wall-mounted byte
Vec wall_direction(int byte);
int turn_byte(ByteKind kind, int byte, int quarters);  // what the byte becomes when the map is turned
// boxes.cpp
enum class BoxKind : std::uint8_t { node, selection, collision };
// Turned and connected, around the node's middle.
std::vector<Box> node_boxes(Pos pos, BoxKind kind = BoxKind::collision);

// levels.cpp, liquids.cpp: levels of liquids (7 or 8 = full) and of levelled nodes.
int level_at(Pos pos);
int max_level_at(Pos pos);
void set_level(Pos pos, int level);
int add_level(Pos pos, int level);  // what didn't fit
Vec flow_direction(Pos pos);        // horizontal, length 1; 0 in still liquid

// store.cpp: the rating of "connect_to_raillike" that stands for a kind of rail; the same at every start of a world.
int rail_number(Name kind);

// protection.cpp: who may change what; "" = nobody. Ask first, record what was refused.
extern Replaceable<bool(Pos, const std::string& player)> is_protected;
void record_violation(Pos pos, const std::string& player);
extern Callbacks<void(Pos, const std::string& player)> on_violation;
std::optional<Pos> protected_in(Pos corner, Pos other_corner, const std::string& player, double spacing = 4);

}  // namespace engine
