/*
 * Plays through chests in a small world where a hand places, opens, fills and digs them, and the
 * checks read node names, inventories, sounds and forms afterwards. Each test builds a Store of
 * its own, whose constructor puts anna three nodes away from the spot `at`, so nothing carries
 * over between tests. Changes that come with time, such as lids going or hoppers moving items, are
 * checked only after a wait.
 */
#include "corvels/corvels.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_chests {
namespace {

struct Store : kyr_core::Meadow {
  void put_down(ItemStack item, Pos ground) { anna.slot(1).holds(item).aim(ground, {0, 1, 0}).place(); }
  std::string list(Pos pos, const char* name = "main") {
    return cat("node:", pos.x, ",", pos.y, ",", pos.z, ":", name);
  }
  // Counts entities and not nodes, so a double chest has to come out as 1.
  int lids() {
    int count = 0;
    for (const Object object : all_entities()) count += object.is("kyr_chests:chest");
    return count;
  }
  Store() { anna.go(Vec(at) + Vec{0, 0, -3}); }
};

const Test doubles{
    "two chests side by side are one, until one of them goes", [] {
      Store store;
      Hand& anna = store.anna;
      const Pos right = store.at, left = right - Pos{1, 0, 0};
      ItemStack named = "kyr_chests:chest";
      named.meta().set("name", "Odds");
      store.put_down("kyr_chests:chest", left.below());
      SAME(node_name(left).text(), "kyr_chests:chest_small");
      inventory(left).set("main", 1, "kyr_core:dirt 54");
      // With 54 dirt in slot 1 and stone in all the others, the left half has room for just 10
      // more dirt. Of the 64 moved below, 10 fill slot 1 up to 64 and 54 go on to the right half.
      for (int slot = 2; slot <= 27; ++slot) inventory(left).set("main", slot, "kyr_core:stone 64");
      // Only the second chest has a name, so the title looked for below must come from the right
      // half.
      store.put_down(named, right.below());
      SAME(cat(node_name(left), " ", node_name(right)), "kyr_chests:chest_left kyr_chests:chest_right");
      // The lid of the former small chest goes in its own step, once it sees another node name, so
      // time must pass before lids are counted.
      store.wait(1);
      SAME(store.lids(), 1);

      anna.keys({}).aim(right).place();
      CHECK(contains(anna.form(), "Odds"));
      anna.slot(2).holds("kyr_core:dirt 64");
      SAME(anna.move("main", 2), 64);  // with shift
      SAME(cat(inventory(left).at("main", 1).count, " ", inventory(right).at("main", 1).count), "64 54");
      CHECK(contains(join(anna.heard(), " "), "default_chest_open"));
      anna.close();
      CHECK(contains(join(anna.heard(), " "), "default_chest_close"));

      anna.slot(1).holds("kyr_core:stone").aim(left).dig();
      SAME(node_name(right).text(), "kyr_chests:chest_small");
      // Only what was in the left half falls out; the 54 dirt in the right one must outlive the
      // change back to a small chest.
      SAME(store.lying("kyr_core:dirt"), 64);
      SAME(inventory(right).at("main", 1).count, 54);
      // A block above one chest keeps its lid down, so the click after it must show no form.
      set_node(right.above(), {"kyr_core:stone"});
      anna.aim(right, {0, 0, -1}).place();
      SAME(anna.form_name(), "");
    }};

const Test hoppers{
    "hoppers fill and empty the left half first", [] {
      Store store;
      const Pos right = store.at, left = right - Pos{1, 0, 0}, above = right.above(), below = right.below();
      for (const Pos pos : {left, right}) set_node(pos, {"kyr_chests:chest"});
      set_node(above, {"kyr_hoppers:hopper"});
      inventory(above).set("main", 1, "kyr_core:dirt 2");
      store.wait(4, 0.1);
      SAME(inventory(left).at("main", 1).to_text(), "kyr_core:dirt 2");
      // The hopper stands under the right half, yet the 2 dirt of the left half must arrive before
      // this stone.
      inventory(right).set("main", 3, "kyr_core:stone");
      set_node(below, {"kyr_hoppers:hopper"});
      store.wait(5, 0.1);
      SAME(cat(inventory(below).at("main", 1).to_text(), ", ", inventory(below).at("main", 2).to_text()),
          "kyr_core:dirt 2, kyr_core:stone");
    }};

const Test trapped{
    "a trapped chest sends while somebody looks inside", [] {
      Store store;
      Hand& anna = store.anna;
      const Pos right = store.at, left = right - Pos{1, 0, 0};
      for (const Pos pos : {left, right}) set_node(pos, {"kyr_chests:trapped_chest"});
      anna.keys({}).aim(right).place();
      store.wait(0.5);
      CHECK(corvel::is_receptor_on(node_name(left)) && corvel::is_receptor_on(node_name(right)));
      // Both halves are other nodes by now; the lid has to follow that change and not vanish or
      // get a twin.
      SAME(store.lids(), 1);
      anna.close();
      store.wait(0.5);
      SAME(cat(node_name(left), " ", node_name(right)), "kyr_chests:trapped_chest_left kyr_chests:trapped_chest_right");

      anna.place();
      // From here the hand acts as ben, until as("anna"). Ben opens and closes the left half while
      // anna's form, opened on the right one, stays up.
      anna.join("ben");
      anna.go(Vec(store.at) + Vec{0, 0, -3}).aim(left).place();
      anna.close();
      store.wait(0.5);
      CHECK(corvel::is_receptor_on(node_name(left)));  // anna still looks
      anna.aim(right).dig();
      anna.wait(0.1);
      SAME(node_name(left), "kyr_chests:trapped_chest_small");  // the form is gone, and with it the signal
      anna.as("anna");
      SAME(anna.form_name(), "");
    }};

const Test ender{
    "an ender chest shows its own list to each player, from nearby", [] {
      Store store;
      Hand& anna = store.anna;
      set_node(store.at, {"kyr_chests:ender_chest"});
      anna.slot(1).holds("kyr_core:diamond 3").aim(store.at).place();
      SAME(anna.move("main", 1), 3);
      anna.join("ben");
      CHECK(anna.player().inventory().empty("enderchest"));
      anna.as("anna");
      SAME(anna.player().inventory().at("enderchest", 1).count, 3);
      // The list belongs to the player and not to the node, so being twenty nodes off has to be
      // what stops the move.
      anna.go(Vec(store.at) + Vec{20, 0, 0});
      CHECK(refuses([&] { anna.move("enderchest", 1, "main", 1); }));
    }};

const Test shulkers{
    "a shulker box carries its contents, takes no other box and can be dyed", [] {
      Store store;
      Hand& anna = store.anna;
      const Pos at = store.at;
      store.put_down("kyr_chests:red_shulker_box", at.below());
      SAME(node_name(at).text(), "kyr_chests:red_shulker_box_small");
      anna.holds({}).aim(at).place();
      anna.holds("kyr_chests:blue_shulker_box");
      CHECK(refuses([&] { anna.move("main", 1, store.list(at), 1); }));
      anna.holds("kyr_core:diamond 5");
      SAME(anna.move("main", 1, store.list(at), 4), 5);
      anna.holds({}).aim(at).dig();
      SAME(store.lying("kyr_chests:red_shulker_box"), 1);

      ItemStack box;
      // The loop keeps the last item it finds, which will do as long as the box is the only thing
      // lying about.
      for (const Object object : all_entities())
        if (const std::string* item = object[item_entity::itemstring]) box = ItemStack::read(*item);
      anna.player().inventory().set_size("craft", 9);
      anna.player().inventory().set("craft", 1, box);
      anna.player().inventory().set("craft", 2, "kyr_dye:blue");
      // Taking the result has to bring the contents along: the 5 diamonds put in slot 4 before
      // digging are looked for in slot 4 of the blue box.
      anna.move("craftpreview", 1, "main", 5);
      store.put_down(anna.player().inventory().at("main", 5), at.below());
      SAME(cat(node_name(at), " ", inventory(at).at("main", 4).to_text()),
          "kyr_chests:blue_shulker_box_small kyr_core:diamond 5");
    }};

}  // namespace
}  // namespace tarnwick::kyr_chests
