/*
 * Registers a chest node with eight slots, and a bucket, milk and cheese as plain items. The chest
 * keeps its stacks in the inventory at its own position. Setup, form and dig rule all find them by
 * the list name "main", so that name must change in all three at once.
 */
#include "chest/chest.h"

namespace proving::chest {
namespace {

void load() {
  register_node("chest:chest",
      ItemDef{
          .description = S("Chest"),
          .groups = {{"handy", 1}},
          .on_construct =
              [](Pos pos) {
                inventory(pos).set_size("main", 8);
                meta(pos).set("infotext", S("Chest"));
                meta(pos).set("formspec",
                    "size[8,7]label[0,0;Chest]"
                    "list[context;main;0,1;8,1;0]list[current_player;main;0,3;8,4;0]"
                    "listring[context;main]listring[current_player;main]");
              },
          .can_dig = [](Pos pos) { return inventory(pos).empty("main"); },
      });
  register_craftitem("chest:bucket", ItemDef{.description = S("Bucket"), .stack_max = 16});
  register_craftitem("chest:milk", ItemDef{.description = S("Milk Bucket"), .stack_max = 16});
  register_craftitem("chest:cheese", ItemDef{.description = S("Cheese")});
  // One craft uses up a stick and turns the milk bucket back into an empty bucket, beside the two
  // cheeses it yields.
  register_shapeless("chest:cheese 2", {"chest:milk", "ground:stick"}, {{"chest:milk", "chest:bucket"}});
}

const Module module{"chest", {.needs = {"ground"}}, load};

}  // namespace
}  // namespace proving::chest
