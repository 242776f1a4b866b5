// kyr_dispensers.cpp: a dispenser uses one of its items at the place in front of it, or throws it out.
#include "kyr_armor/kyr_armor.h"
#include "kyr_dispensers/parts.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_dispensers {
namespace {

// On whoever stands there, one piece each. Heads that nobody has taken become blocks.
void equip(Pos dispenser, const Front& front, ItemStack& stack) {
  // Looks around the hole and around the place below it, and offers a piece to each object found
  // until the stack is empty. With three pumpkins and one player in front, one is worn, one
  // becomes a block and one stays.
  for (const Pos at : {front.pos, front.pos.below()})
    for (const Object object : objects_near(at, 1))
      if (!stack.empty()) stack = kyr_armor::equip(stack, object, false);
  const bool is_block = group(stack.name, "head") || stack.name == "kyr_farming:pumpkin_face";
  if (stack.empty() || !is_block || !front.def().buildable_to) return;
  // The block takes over the facing of the dispenser. The name is still needed here, so take()
  // comes after.
  set_node(front.pos, {stack.name, get_node(dispenser).byte});
  stack.take();
}

// The mob has the name of its egg.
void hatch(const Front& front, const ItemStack& egg) {
  // An entity that is no mob, or an egg without a name, gets no tag.
  kyr_mobs::Mob* mob = kyr_mobs::mob_of(add_entity(front.pos, egg.name));
  const std::string& name = egg.meta().text("name");
  if (!mob || name.empty()) return;
  mob->nametag = name;
  mob->update_tag();
}

// What the item left takes its place.
void use(Pos dispenser, const Front& front, int slot, const ItemDef& item) {
  // The handler works on a single item while the slot still holds the whole stack. The slot is
  // read again afterwards, so that changes made meanwhile are not overwritten with an old copy.
  ItemStack one = inventory(dispenser).get("main", slot).peek();
  Answer left;
  if (const auto* own = item.fields[_on_dispense])
    left = (*own)(one, dispenser, front.pos, get_node(front.pos), front.direction);
  else throw_out(dispenser, front, one);

  Inventory& inside = inventory(dispenser);
  ItemStack rest = inside.get("main", slot);
  rest.take();
  // No answer means that the item is used up. An answer replaces the last item in its slot, so one
  // leaf becomes a stick there; with two leaves one stays and the stick goes to another slot, or
  // out of the hole if there is no room.
  const bool fits = rest.empty() && left;
  inside.set("main", slot, fits ? *left : rest);
  if (fits || !left || left->empty()) return;
  if (inside.has_room("main", *left)) inside.add("main", *left);
  else throw_out(dispenser, front, *left);
}

void dispense(Pos dispenser, const Front& front) {
  const int slot = random_slot(dispenser);
  if (!slot) return;
  Inventory& inside = inventory(dispenser);
  ItemStack stack = inside.get("main", slot);
  // An unknown item stays where it is.
  const ItemDef* item = find_item(stack.name);
  if (!item) return;
  const bool blocked = front.def().walkable;
  // The order decides for an item in several of these groups. Armour and shears are tried before a
  // solid block too, while eggs are held back.
  if (item->groups["armor"]) {
    equip(dispenser, front, stack);
  } else if (item->groups["shears"]) {
    shear(front, stack);
  } else if (item->groups["spawn_egg"]) {
    if (blocked) return;
    hatch(front, stack.take());
  } else {
    // use() writes the slot itself, so the function has to return here: storing the stack read
    // above would bring the used item back.
    if (!blocked || item->fields[_dispense_into_walkable]) use(dispenser, front, slot, *item);
    return;
  }
  inside.set("main", slot, stack);
}

void load() {
  constexpr Name dispenser = "kyr_dispensers:dispenser", c = "kyr_core:cobble";
  // Registers the three nodes; dispense() is what they call for each signal that gets past the
  // cooldown.
  register_launcher({
      .name = dispenser,
      .title = S("Dispenser"),
      .up = S("Upwards-Facing Dispenser"),
      .down = S("Downwards-Facing Dispenser"),
      .image = "kyr_dispensers_dispenser_front.png",
      .tt_help = cat(S("9 inventory slots"), "\n", S("Launches item when powered by redstone power")),
      .longdesc = S("A dispenser is a block that acts as a redstone component: When it gets redstone power, it "
                    "dispenses an item. It has a container with 9 inventory slots."),
      .usagehelp = S(
          "Dispensers can face in 6 directions and throw items out of their hole, towards whoever places them. Use a "
          "dispenser to open its inventory. One pulse of redstone power dispenses a random item. What becomes of it "
          "depends on its kind:\n"
          "• Arrows and firework rockets are launched\n• Fire charges are fired in a straight line\n"
          "• Eggs, snowballs, splash potions and bottles o' enchanting are thrown\n"
          "• Shears cut sheep, mooshrooms and snow golems\n"
          "• Armor is put on players and armor stands\n• Boats are placed on water or dropped\n"
          "• Minecarts are placed on rails or dropped\n• Bone meal is applied to the block in front\n"
          "• Empty buckets collect a liquid source\n• Filled buckets place one\n"
          "• Heads and pumpkins are put on somebody or placed as a block\n• Shulker boxes are placed\n"
          "• TNT is placed and ignited\n• Flint and steel lights a fire in air and ignites TNT\n"
          "• Spawn eggs summon their mob\n• Other items are dropped\n"
          "Before a solid block, or a slab, most of them stay inside."),
      .update_label = "Update dispenser formspecs (0.60.0)",
      .update_log = "[kyr_dispenser]",
      .launch = dispense,
  });
  register_shaped(dispenser, {{c, c, c}, {c, "kyr_bows:bow", c}, {c, "corvels:redstone", c}});
}

const Module module{"kyr_dispensers", {.needs = {"corvels", "kyr_formspec", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_dispensers
