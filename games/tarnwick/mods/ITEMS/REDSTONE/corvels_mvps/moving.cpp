// moving.cpp: a stack moves by one node, and pushes whoever is in its way or on top of it.
#include "corvels_mvps/parts.h"
#include "kyr_observers/kyr_observers.h"

namespace tarnwick::corvel {
namespace {

struct State {
  bool pushing = false;
  // Without gravity mvps_move_objects leaves out those standing on the stack.
  const double gravity = settings().number("movement_gravity", 9.81);
};
PerGame<State> state;

constexpr double object_reach = 1.15;

// Whether a node may move into this place. Land that isn't loaded ("ignore") and unknown nodes
// count as taken.
bool is_available(Pos pos) {
  const Node node = load_node(pos);
  const ItemDef* def = find_item(node.name);
  return node.name != "ignore" && def && (def->buildable_to || group(node, "dig_by_piston") == breaks);
}

bool are_protected(const Stack& nodes, const std::string& player) {
  return std::ranges::any_of(nodes, [&](const StackEntry& entry) { return is_protected(entry.pos, player); });
}

bool holds(const Stack& stack, Pos pos) { return std::ranges::find(stack, pos, &StackEntry::pos) != stack.end(); }

// Unless it is gone already: it may be there twice, or have gone with what it hung on.
void break_node(const StackEntry& entry) {
  if (node_name(entry.pos) != entry.node.name) return;
  // The drops are worked out while the node still stands and handed out once it is gone.
  const std::vector<ItemStack> drops = node_drops({entry.node.name});
  lose_node(entry.pos);
  handle_drops(entry.pos, drops, {});
}

// Metadata and timer are lost with the node, so they are copied into the entry first;
// mvps_push_or_pull hands them on to put_down.
void take_away(StackEntry& entry) {
  entry.meta = copy_meta(entry.pos);
  entry.node_timer = timer_at(entry.pos);
  state->pushing = true;
  // Resets the flag on every way out, even if a callback of remove_node throws.
  const struct End {
    ~End() { state->pushing = false; }
  } end;
  remove_node(entry.pos);
}

// The node comes first, because setting it clears the metadata and timer of the place.
void put_down(const StackEntry& entry, Pos to) {
  set_node(to, entry.node);
  restore_meta(to, entry.meta);
  if (entry.node_timer) set_timer(to, entry.node_timer->timeout, entry.node_timer->elapsed);
  if (entry.node.name.starts_with("kyr_observers:observer")) kyr_observers::observer_activate(to);
}

void settle(const std::vector<MovedNode>& moved) {
  for (const MovedNode& node : moved) {
    on_placenode(node.pos, node.node);
    // Put off until the current work is over, so that a falling node doesn't drop into a place
    // while the rest of the stack is still being settled.
    after(0, [from = node.oldpos, to = node.pos] {
      check_falling_around(from);
      check_falling_around(to);
    });
    if (const Hooks* own = item_def(node.node).fields[hooks])
      own->on_mvps_move(node.pos, node.node, node.oldpos, node.meta);
  }
}

// How fast slime throws what is pushed along it, up or down and to the side.
struct Launch {
  double sideways, upwards;
};
Launch launch_of(Object object) {
  if (object.is_player()) return {10, 13};
  if (object.is("__builtin:item")) return {9, 11};
  if (object.is("__builtin:falling_node")) return {43, 72};
  return {6, 9};
}

// An unknown node counts as solid.
bool has_room(Vec pos) {
  const ItemDef* there = find_item(node_name(node_at(pos)));
  return there && !there->walkable;
}

void push_object(Object object, Pos direction) {
  if (!object || is_mvps_unmov(object.entity_name())) return;
  const Vec target = object.pos() + direction;
  const Box box = object.collision_box();
  // For a box from 0 to 1.8 this is 0.9 up, so a tall body is tested at half its height as well as
  // at its own position.
  const Vec middle{0, (box.y0 + box.y1) / 2, 0};
  if (!has_room(target) || !has_room(target + middle)) return;  // else it could leave on the far side
  object.set_pos(target);
  // The slime is looked for around the new place. A player pushed along x gets a speed of 10 that
  // way, one pushed straight up gets 13.
  for (const Rule& side : rules::alldirs) {
    if (node_name(node_at(target) + side) != "kyr_core:slimeblock") continue;
    const Launch launch = launch_of(object);
    object.set_acceleration({direction.x, -state->gravity, direction.z});
    object.add_velocity({direction.x * launch.sideways, direction.y * launch.upwards, direction.z * launch.sideways});
  }
}

}  // namespace

constinit Callbacks<void(const std::vector<MovedNode>&)> on_mvps_move;
bool is_pushing() { return state->pushing; }

// Everything that can refuse comes before the first change, so a refused push leaves the world as
// it was.
Push mvps_push_or_pull(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston) {
  const Collected found = mvps_get_stack(pos, direction, maximum, piston);
  if (found.blocked || found.has_loop || found.too_many) return {};
  if (are_protected(found.stack, player) || are_protected(found.dig_nodes, player)) return {};
  for (const StackEntry& entry : found.stack) {
    const Pos to = entry.pos + direction;
    // A place is also free if another node of the stack is about to leave it: of three stones in a
    // row, just the foremost needs an empty place ahead.
    if (to == piston || is_protected(to, player) || (!is_available(to) && !holds(found.stack, to))) return {};
  }

  Stack all = found.stack, old_stack;
  // The nodes that move come first, then those that break. Droppers' rules get this joint list,
  // and their index counts through it.
  all.insert(all.end(), found.dig_nodes.begin(), found.dig_nodes.end());
  for (std::size_t i = 0; i < all.size(); ++i) {
    // The whole stack is taken away before anything is put down, else a node would overwrite the
    // next one in its row.
    if (is_mvps_dropper(all[i].node, direction, all, i)) {
      break_node(all[i]);
    } else {
      take_away(all[i]);
      old_stack.push_back(all[i]);
    }
  }
  // Signals go out once all old places are empty, so no neighbour sees a half-moved stack.
  for (const StackEntry& entry : old_stack) on_dignode(entry.pos, entry.node);

  Push push{.done = true, .stack = old_stack, .old_stack = old_stack};
  std::vector<MovedNode> moved;
  for (StackEntry& entry : push.stack) {
    // `from` gets the old place while the entry already takes the new one.
    const Pos from = std::exchange(entry.pos, entry.pos + direction);
    put_down(entry, entry.pos);
    moved.push_back({from, entry.pos, entry.node, entry.meta, entry.node_timer});
  }
  on_mvps_move.run("on_mvps_move", moved);
  return push;
}

// Checks `pos` itself as well, which counts when it is empty and the stack therefore has no entry
// to check.
Push mvps_push(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston) {
  return is_protected(pos, player) ? Push() : mvps_push_or_pull(pos, direction, maximum, player, piston);
}

// Pulls if at least one node of the stack isn't unsticky. A blocked, looping or too long stack
// comes back empty and so pulls nothing.
Push mvps_pull_single(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston) {
  const Stack stack = mvps_get_stack(pos, direction, maximum, piston).stack;
  for (std::size_t i = 0; i < stack.size(); ++i)
    if (!is_mvps_unsticky(stack[i].node, direction, stack, i))
      return mvps_push_or_pull(pos, direction, maximum, player, piston);
  return {};
}

void mvps_process_stack(const Stack& stack) {
  for (const StackEntry& entry : stack) on_placenode(entry.pos, get_node(entry.pos));
}

// Who stands on several nodes of a row is found for each of them, but moves once.
void mvps_move_objects(Pos pos, Pos direction, const Stack& old_stack) {
  // With three nodes in a row from x = 5 to 7, pushed along x, this looks around x = 8, the place
  // the foremost one moves into.
  std::vector<Object> objects = objects_near(pos + direction * static_cast<int>(old_stack.size()), object_reach);
  if (state->gravity > 0)
    for (const StackEntry& entry : old_stack)
      for (const Object object : objects_near(entry.pos.above(), object_reach))
        if (!std::ranges::count(objects, object)) objects.push_back(object);
  for (const Object object : objects) push_object(object, direction);
}

void mvps_set_owner(Pos piston, Object placer) {
  // A placer without a name still leaves an owner that isn't empty.
  const std::string& name = placer.name();
  meta(piston).set("owner", name.empty() ? "$unknown" : name);
}

void load_moving() {
  on_mvps_move.add(move_hot_nodes);
  on_mvps_move.add(settle);
}

}  // namespace tarnwick::corvel
