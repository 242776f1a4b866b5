// A plain block of stone.
#include "lumquist.h"

namespace lumquist::kelv_stone {
namespace {

void load() {
  // Fields that aren't set here, among them draw, light and drop, stay at the defaults of ItemDef,
  // whereas the groups must all be listed.
  register_node("kelv_stone:stone",
      ItemDef{
          .description = "Dirt",
          .groups = {{"item_dirt", 1}, {"solid", 1}, {"suffocates", 2}, {"oddly_breakable_by_hand", 2}, {"cracky", 1},
              {"stone", 1}},
          .tiles = {"default_stone.png"},
      });
}

const Module module{"kelv_stone", {}, load};

}  // namespace
}  // namespace lumquist::kelv_stone
