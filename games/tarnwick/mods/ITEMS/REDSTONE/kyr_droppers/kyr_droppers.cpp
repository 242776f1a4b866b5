/*
 * Builds droppers on the launcher that dispensers offer: load registers the names, texts and
 * recipe, and hands over drop as the launch handler. A launch first tries a hopper push into what
 * is in front, then picks a random slot. The item's own handler may act on the place; if it does
 * nothing, the item is thrown. The stack is made smaller only after that.
 */
#include "kyr_dispensers/kyr_dispensers.h"
#include "kyr_droppers/kyr_droppers.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_droppers {
namespace {

using kyr_dispensers::Front;

// Nothing falls into a block. A rail is one too, but takes a cart.
void drop(Pos dropper, const Front& front) {
  kyr_util::hopper_push(dropper, front.pos);
  const int slot = kyr_dispensers::random_slot(dropper);
  // Slot 0 means that there is nothing to drop; real slots count from 1.
  if (!slot) return;
  const ItemStack one = inventory(dropper).get("main", slot).peek();
  const ItemDef* item = find_item(one.name);
  if (!item) return;
  const auto* own = item->fields[_kyr_dropper_on_drop];
  const bool is_placed = own && (*own)(one, front.pos);
  if (!is_placed) {
    // Returning here leaves the chosen stack as it was, since one is only a look at it.
    if (front.def().walkable) return;
    kyr_dispensers::throw_out(dropper, front, one);
  }
  // Reached once the item has been used or thrown: a stack of 5 is written back as 4.
  Inventory& inside = inventory(dropper);
  ItemStack rest = inside.get("main", slot);
  rest.take();
  inside.set("main", slot, rest);
}

void load() {
  constexpr Name dropper = "kyr_droppers:dropper", c = "kyr_core:cobble";
  kyr_dispensers::register_launcher({
      .name = dropper,
      .title = S("Dropper"),
      .up = S("Upwards-Facing Dropper"),
      .down = S("Downwards-Facing Dropper"),
      .image = "kyr_droppers_dropper_front.png",
      .tt_help = cat(S("9 inventory slots"), "\n", S("Drops item when powered by redstone power")),
      .longdesc = S("A dropper is a redstone component and a container with 9 inventory slots that drops an item when "
                    "it gets redstone power, or puts it into a container in front of it."),
      .usagehelp = S(
          "Droppers can face in 6 directions and drop items out of their hole, towards whoever places them. Use a "
          "dropper to open its inventory. Each time that it gets redstone power, it drops a random item, or puts "
          "the first one that fits into the container in front of it."),
      .update_label = "Update dropper formspecs (0.60.0)",
      .update_log = "[kyr_droppers]",
      .launch = drop,
  });
  register_shaped(dropper, {{c, c, c}, {c, "", c}, {c, "corvels:redstone", c}});
}

const Module module{"kyr_droppers", {.needs = {"kyr_dispensers", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_droppers
