/*
 * Powers droppers and checks where their items end up: in a container, in the world as an entity,
 * still in the slot, or as a cart on a rail. The first test runs through a table of nodes in
 * front, the second leaves a clocked dropper alone and comes back, the third runs through kinds of
 * cart.
 */
#include "testing/dispenser.h"
#include "kyr_minecarts/kyr_minecarts.h"

namespace tarnwick::kyr_droppers {
namespace {

void define() { register_node(":try:chest", ItemDef{.groups = {{"container", 2}}}); }

const Test drops{
    "a dropper fills containers, else lets one item fall where there is room", [] {
      corvel::Circuit c(define);
      const Pos front = c.at.below();
      remove_node(front);
      c.put(c.at, {"kyr_droppers:dropper_down"});
      struct Row {
        const char* item;
        Name front;
        int left;
        const char *inside, *thrown;
      };
      for (const Row& row : std::initializer_list<Row>{
               {"kyr_core:dirt", "try:chest", 4, "kyr_core:dirt", ""},
               {"kyr_core:dirt", "kyr_core:stone", 5, "", ""},
               {"kyr_core:dirt", "air", 4, "", "kyr_core:dirt"},
               {"kyr_core:dirt", "kyr_minecarts:rail_v2", 5, "", ""},
           }) {
        set_node(front, {row.front});
        Inventory& own = inventory(c.at);
        own.set_size("main", 9);
        // The other slots stay empty, so the random choice can only fall on slot 5.
        own.set("main", 5, ItemStack(row.item, 5));
        if (row.front == "try:chest") inventory(front).set_size("main", 1);
        c.put(c.at.above(), {"corvels_torch:redstoneblock"});
        c.wait(0.4);
        // Power has to go away again, or the next row would bring no new signal.
        c.take(c.at.above());
        SAME(inventory(c.at).get("main", 5).count, row.left);
        SAME(inventory(front).get("main", 1).to_text(), row.inside);
        std::string thrown;
        for (Object object : all_entities()) thrown += *object[item_entity::itemstring], object.remove();
        SAME(thrown, row.thrown);
      }
    }};

const Test alone{
    "a dropper on a clock drops nothing beside its hopper while everybody is far away", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"mobs_spawn", "false"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      corvel::lay_clock(anna);
      // The dropper at height 9 faces down over one free node to the hopper at 7, which should
      // catch what falls.
      for (const char* line : {"set 12 9 0 corvels_delayer:delayer_off_1 1", "set 13 9 0 kyr_droppers:dropper_down",
               "set 13 8 0 air", "set 13 7 0 kyr_hoppers:hopper", "give corvels_walllever:wall_lever_off",
               "aim 8 8 -1 +y", "place", "aim 8 9 -1"})
        anna.line(line);
      inventory(Pos{13, 9, 0}).set_list("main", {ItemStack("kyr_core:cobble", 64)});
      for (const char* line : {"go 8 -3", "aim 8 9 -1", "place", "wait 0.2 0.1", "place", "wait 9 0.1"})
        anna.line(line);
      const auto left = [] { return inventory(Pos{13, 9, 0}).get("main", 1).count; };
      CHECK(left() < 64);
      anna.line("go 300 0");
      anna.line("wait 60 0.1");
      anna.line("go 12 -3");
      anna.line("wait 9 0.1");
      // At most 23 of 64 may be gone, although anna was away for a whole minute of the run.
      CHECK(left() > 40);
      for (const Object object : all_entities()) CHECK(!object.is("__builtin:item"));
    }};

const Test carts{
    "a dropper sets carts onto the rail before it, and throws them where there is none", [] {
      kyr_dispensers::Device d(nullptr, "kyr_droppers:dropper");
      d.fill({"kyr_minecarts:minecart"});
      d.signal();
      SAME(d.thrown(), "kyr_minecarts:minecart, ");

      set_node(d.front, {"kyr_minecarts:rail_v2"});
      for (const char* kind : {"", "chest_", "command_block_", "hopper_", "furnace_", "tnt_"}) {
        const std::string cart = cat("kyr_minecarts:", kind, "minecart");
        d.fill({ItemStack(cart)});
        d.signal();
        SAME(d.contents(), "");
        const std::vector<Object> all = all_entities();
        SAME(all.size(), 1u);
        // Keeps all[0] from reading an empty list when no cart was made.
        if (all.empty()) return;
        SAME(all[0].entity_name(), cart);
        kyr_minecarts::CartData* placed = kyr_minecarts::cart_of(all[0]);
        // A cart on no rail falls back to the dropper's own place, which differs from the front
        // and so fails the check.
        SAME(placed->connected_at.value_or(d.at), d.front);
        // The cart has to go, as the next round expects exactly one entity.
        kyr_minecarts::kill_cart(*placed);
        d.thrown();
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_droppers
