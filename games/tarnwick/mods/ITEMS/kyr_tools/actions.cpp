// actions.cpp: shovels make paths, axes strip logs and scrape copper, shears carve pumpkins.
#include "kyr_tools/actions.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_autogroup/kyr_autogroup.h"
#include "kyr_core/kyr_core.h"
#include "kyr_util/kyr_util.h"
#include "tt/tt.h"

namespace tarnwick::kyr_tools {
namespace {

// Costs as much as digging one node.
void pay(ItemStack& tool, Object user, Name dig_group) {
  // Leaves before any wear is added, so in creative mode the tool stays as it was.
  if (is_creative(user.name())) return;
  tool.add_wear(kyr_autogroup::get_wear(tool.name, dig_group));
  // The wear may have used the tool up, and an empty stack has no description to renew.
  if (!tool.empty()) tt::reload_itemstack_description(tool);
}

// The user can be an object that isn't a player, so that is tested before it is treated as one.
bool sneaks(Object user) { return user.is_player() && Player(user).holds(Key::sneak); }
void rustle(Pos pos) { play_sound({"default_grass_footstep"}, {.pos = Vec(pos), .distance = 16}, true); }

}  // namespace

// Sneaking turns a path back into dirt, otherwise grass becomes a path. The lower face is refused,
// and so is a node without air above it. Wear is paid after all tests have passed, so a refused
// click costs nothing.
Answer make_path(ItemStack& shovel, Object user, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(shovel, user, pointed)) return clicked;
  if (pointed.kind != Pointed::node || pointed.above.y < pointed.under.y) return shovel;
  const Pos pos = pointed.under;
  const Name node = node_name(pos);
  const bool fits =
      sneaks(user) ? group(node, "path_remove_possible") == 1 : group(node, "path_creation_possible") == 1;
  if (!fits || node_name(pos.above()) != "air" || kyr_util::check_position_protection(pos, user)) return shovel;
  pay(shovel, user, "shovely");
  rustle(pos.above());
  swap_node(pos, {sneaks(user) ? Name("kyr_core:dirt") : Name("kyr_core:grass_path"), 0});
  return shovel;
}

Answer strip(ItemStack& axe, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return {};
  const Pos pos = pointed.under;
  const Node node = get_node(pos);
  const ItemDef* def = find_item(node.name);
  if (!def) {
    log_warning("Trying to right click with an axe the unregistered node: ", node.name);
    return {};
  }
  // A node with its own click action gets the click, unless the user sneaks to work on the node
  // itself.
  if (!sneaks(user) && def->on_rightclick) return place_item(axe, user, pointed, {}).stack;
  if (kyr_util::check_position_protection(pos, user)) return axe;
  const Name* stripped = def->fields[kyr_core::_kyr_stripped_variant];
  if (!stripped) return axe;
  // No byte is given, so the old one stays and a lying trunk keeps its direction: a tree with byte
  // 12 becomes stripped_oak with byte 12. The waxed test below uses the node as it was read before
  // the swap.
  swap_node(pos, {*stripped});
  if (group(node, "waxed")) kyr_achievements::unlock(user.name(), "kyr:wax_off");
  pay(axe, user, "axey");
  return axe;
}

Answer carve_pumpkin(ItemStack& shears, Object user, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(shears, user, pointed)) return clicked;
  const Pos pos = pointed.under, front = pointed.above;
  // Equal heights mean that a side was clicked; top and bottom are refused.
  if (pointed.kind != Pointed::node || pos.y != front.y) return {};
  if (node_name(pos) != "kyr_farming:pumpkin" || kyr_util::check_position_protection(pos, user)) return shears;
  pay(shears, user, "shearsy");
  rustle(front);
  // The direction runs from the clicked side into the pumpkin: a click on the +x side gives {-1,
  // 0, 0}.
  set_node(pos, {"kyr_farming:pumpkin_face", direction_facing(Vec(pos - front))});
  add_item(front, "kyr_farming:pumpkin_seeds 4");
  return shears;
}

}  // namespace tarnwick::kyr_tools
