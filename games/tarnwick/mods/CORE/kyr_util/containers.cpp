// containers.cpp: what hoppers move, and what is left of a container that goes.
#include "kyr_util/containers.h"
#include "kyr_item_entity/kyr_item_entity.h"
#include "kyr_util/general.h"
#include "kyr_util/objects.h"
#include "tt/tt.h"

namespace tarnwick::kyr_util {
namespace {

// Compared for equality, so a node with a rating of 1 or 3 is passed over like one without the
// group.
constexpr int takes_part = 2;

// Null stands both for an unknown node name and for another rating, so callers need only one
// check.
const ItemDef* container_at(Pos pos) {
  const ItemDef* def = find_item(get_node(pos).name);
  return def && def->groups["container"] == takes_part ? def : nullptr;
}

void throw_stack(Pos pos, const ItemStack& stack) {
  if (!stack.empty()) add_item(Vec(pos) + Vec{random_real(-0.5, 0.5), 0, random_real(-0.5, 0.5)}, stack);
}

}  // namespace

// Slots count from 1, which leaves 0 free to mean that nothing was found.
int select_stack(const Inventory& from, Name from_list, const Inventory& to, Name to_list,
    Handler<bool(const ItemStack&)> condition, int count) {
  for (int slot = 1; slot <= from.size(from_list); ++slot) {
    ItemStack stack = from.get(from_list, slot);
    // Only the copy is shortened. With a count of 1, a stack of 64 is judged as a single item and
    // fits beside 63 of its kind. With 0 the whole stack has to fit.
    if (count > 0 && stack.count >= count) stack.count = count;
    if (!stack.empty() && to.has_room(to_list, stack) && (!condition || condition(stack))) return slot;
  }
  return 0;
}

// Works on a copy of the stack and writes nothing until it knows that there is room, so a refusal
// leaves both lists as they were.
bool move_item(Inventory& from, Name from_list, int slot, Inventory& to, Name to_list) {
  ItemStack stack = from.get(from_list, slot);
  const ItemStack one = stack.take();
  if (one.empty() || !to.has_room(to_list, one)) return false;
  // The source is written before the item is added. If both are the same list, the other order
  // could overwrite the slot that has just received it.
  from.set(from_list, slot, stack);
  to.add(to_list, one);
  return true;
}

std::optional<bool> hopper_push(Pos hopper, Pos target) {
  const ItemDef* def = container_at(target);
  if (!def) return {};
  Inventory& own = inventory(hopper);
  // The inventory and list say where the item goes, but the slot counts in the hopper's own list,
  // since that is where it comes from.
  HopperSlot to{&inventory(target), "main", 0};
  // A hook replaces the whole answer, so it can choose another list of the target, such as "fuel",
  // as well as the slot.
  if (const auto* hook = def->fields[_kyr_hoppers_on_try_push]) to = (*hook)(target, hopper, own, "main");
  else to.slot = select_stack(own, "main", *to.inventory, "main", {}, 1);
  if (!to.slot || !to.inventory) return false;
  const bool moved = move_item(own, "main", to.slot, *to.inventory, to.list);
  // This runs whenever a slot was chosen, even if the move then found no room.
  if (const auto* hook = def->fields[_kyr_hoppers_on_after_push]) (*hook)(target);
  return moved;
}

// The mirror of `hopper_push`: here the slot counts in the source's list. Without a hook,
// `select_stack` gets no count, so a stack is chosen only if all of it would fit, although one
// item moves.
void hopper_pull_to_inventory(Inventory& to, Name list, Pos source, Pos hopper) {
  const ItemDef* def = container_at(source);
  if (!def) return;
  HopperSlot from{&inventory(source), "main", 0};
  if (const auto* hook = def->fields[_kyr_hoppers_on_try_pull]) from = (*hook)(source, hopper, to, list);
  else from.slot = select_stack(*from.inventory, "main", to, list);
  if (!from.slot || !from.inventory) return;
  move_item(*from.inventory, from.list, from.slot, to, list);
  if (const auto* hook = def->fields[_kyr_hoppers_on_after_pull]) (*hook)(source);
}

void hopper_pull(Pos hopper, Pos source) { hopper_pull_to_inventory(inventory(hopper), "main", source, hopper); }

Handler<void(Pos, const Node&, const OldMeta&)> drop_items_from_meta_container(Name list) {
  return [list](Pos pos, const Node&, const OldMeta& old) {
    // No lists in the old metadata means that the node is still in place, and its contents are
    // read from the position instead.
    const bool stands = old.lists.empty();
    const OldMeta held = stands ? copy_meta(pos) : old;
    // Emptied only after the copy above is made, or there would be nothing left to throw. A second
    // call then finds an empty list and can't throw the same items again.
    if (stands) restore_meta(pos, {});
    for (const ItemStack& stack : held.list(list)) throw_stack(pos, stack);
  };
}

void guard_container(ItemDef& def, Name what, Name moves) {
  // These handlers answer how many items may move: 0 refuses, the full count allows. The check
  // also records a violation when it refuses.
  def.allow_move = [](Pos pos, Name, int, Name, int, int count, Player player) {
    return check_position_protection(pos, player) ? 0 : count;
  };
  def.allow_put = def.allow_take = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return check_position_protection(pos, player) ? 0 : stack.count;
  };
  def.on_move = [what, moves](Pos pos, Name, int, Name, int, int, Player player) {
    log_action(player.name(), " moves stuff ", moves, " ", what, " at ", pos);
  };
  def.on_put = [what](Pos pos, Name, int, const ItemStack&, Player player) {
    log_action(player.name(), " moves stuff to ", what, " at ", pos);
  };
  def.on_take = [what](Pos pos, Name, int, const ItemStack&, Player player) {
    log_action(player.name(), " takes stuff from ", what, " at ", pos);
  };
}

void keep_given_name(ItemDef& def) {
  // The handler already in the definition is captured here and called last, so it has to be set
  // before this function runs. One assigned afterwards would replace both.
  def.after_place = [before = def.after_place](Pos pos, Object placer, ItemStack& stack, const Pointed& pointed) {
    meta(pos).set("name", std::as_const(stack).meta().text("name"));
    return before(pos, placer, stack, pointed);
  };
  def.keep_metadata = [](Pos, const Node&, const OldMeta& old, std::vector<ItemStack>& drops) {
    if (old.text("name").empty()) return;
    for (ItemStack& stack : drops) {
      if (stack.def().kind != ItemKind::node) continue;  // such as the books of a shelf
      // The name goes in first, so that the description is rebuilt from a stack that already
      // carries it.
      stack.meta().set("name", old.text("name"));
      tt::reload_itemstack_description(stack);
    }
  };
}

void spill_contents(ItemDef& def) {
  def.after_dig = drop_items_from_meta_container("main");
  def.fields.add(on_blast([](Pos pos) { blow_up(pos, false, {"main"}); }));
}

void scatter(Pos pos, const OldMeta& of_container, std::initializer_list<Name> lists) {
  // Offsets go in steps of 0.1 from -0.5 to 0.5: a draw of 3 gives 0.3.
  for (const Name list : lists)
    for (const ItemStack& stack : of_container.list(list))
      if (!stack.empty()) add_item(Vec(pos) + Vec{random_int(-5, 5) / 10.0, 0, random_int(-5, 5) / 10.0}, stack);
}

void blow_up(Pos pos, bool drops, std::initializer_list<Name> lists) {
  // Metadata and node are both read before `lose_node`, because the position no longer holds them
  // afterwards.
  const OldMeta old = copy_meta(pos);
  const Node node = get_node(pos);
  std::vector<ItemStack> itself = drops ? node_drops({node.name}) : std::vector<ItemStack>();
  // Lets the node write its name or other data onto its own drops before they are thrown. Without
  // drops the vector is empty and there is nothing to write on.
  item_def(node).keep_metadata(pos, node, old, itself);
  lose_node(pos);
  for (const ItemStack& stack : itself) add_item(pos, stack);
  scatter(pos, old, lists);
}

void guard_workstation(ItemDef& def) {
  def.allow_take = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return check_position_protection(pos, player) ? 0 : stack.count;
  };
  def.allow_put = [](Pos pos, Name list, int, const ItemStack& stack, Player player) {
    // The protection check stands first, so an attempt on "output" in a protected place is
    // recorded too.
    return check_position_protection(pos, player) || list == "output" ? 0 : stack.count;
  };
  def.allow_move = [](Pos pos, Name from, int, Name to, int to_slot, int count, Player player) {
    if (check_position_protection(pos, player) || to == "output") return 0;
    // What is shown in "output" may go only to an empty input slot. Moves between the inputs
    // aren't limited this way.
    return from == "output" && !inventory(pos).at(to, to_slot).empty() ? 0 : count;
  };
}

void use_inputs(Pos pos, int count, int except_slot) {
  Inventory& own = inventory(pos);
  for (int slot = 1; slot <= own.size("input"); ++slot) {
    // The default of 0 matches no slot, so then every input is used.
    if (slot == except_slot) continue;
    ItemStack left = own.get("input", slot);
    left.take(count);
    own.set("input", slot, left);
  }
}

bool is_fuel(Name item) { return craft_result(Method::fuel, 1, {ItemStack(item)}).seconds != 0; }

std::vector<ItemStack> move_list(Inventory& from, Name from_list, Inventory& to, Name to_list, Vec pos,
    std::optional<Vec> direction, bool insta_collect) {
  std::vector<ItemStack> all_thrown;
  for (int slot = 1; slot <= from.size(from_list); ++slot) {
    const ItemStack stack = from.get(from_list, slot);
    if (stack.empty()) continue;
    // A stack goes over whole or not at all: 5 dirt don't top up a stack of 60 in a full list,
    // they are thrown as 5.
    if (to.has_room(to_list, stack)) {
      from.set(from_list, slot, {});
      to.add(to_list, stack);
      continue;
    }
    const double x = random_int(1, 3) * 0.2, z = random_int(1, 3) * 0.2;
    Object thrown = add_item(pos + Vec{x, 0, z}, stack);
    if (!thrown) continue;  // better kept than lost
    from.set(from_list, slot, {});
    all_thrown.push_back(stack);
    if (direction) {
      // Four times the direction plus a lift of 2: looking along (1, 0, 0) gives (4, 2, 0).
      const Vec velocity{4 * direction->x, 4 * direction->y + 2, 4 * direction->z};
      thrown.set_velocity(velocity);
      kyr_log(cat("item velocity calculated ", velocity), "[kyr_util]");
    }
    if (!insta_collect) thrown.set(kyr_item_entity::_insta_collect, false);
  }
  return all_thrown;
}

void move_player_list(Player player, Name list) {
  Inventory& inventory = player.inventory();
  const Vec before_eyes = player.pos() + Vec{0, 1.2, 0};
  // Source and target are lists of the same inventory. Only the stacks that were thrown come back,
  // so the player hears nothing about those that fitted.
  for (const ItemStack& thrown : move_list(inventory, list, inventory, "main", before_eyes, player.look_dir()))
    tell(player.name(),
        S("You have no room for @1: it falls to the ground.",
            cat(thrown.count, " ", plain_text(thrown.short_description()))));
}

}  // namespace tarnwick::kyr_util
