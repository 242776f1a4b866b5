// What lies on the ground, and who gets it.
#include "engine/testing/test_folder.h"
#include "kyr_experience/kyr_experience.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_item_entity {
namespace {

// Compares just the name inside the stack's text, so count and metadata don't matter. The first
// match wins, and without one an empty object comes back, which tests as false.
Object find(Name item) {
  for (const Object object : all_entities())
    if (const std::string* held = object[item_entity::itemstring]; held && ItemStack::read(*held).name == item)
      return object;
  return {};
}

// Dirt in each slot leaves no room, so `pick_up` gets the whole diamond back from the inventory
// and returns before it unlocks anything. The diamond stays, and the same one is collected as soon
// as a slot is free.
const Test full_pockets{
    "nobody reaches DIAMONDS! with one that stays on the ground", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      Inventory& own = anna.player().inventory();
      for (int slot = 1; slot <= own.size("main"); ++slot) own.set("main", slot, ItemStack("kyr_core:dirt", 64));
      // The point of pickup is 0.8 above the player's position, here at 9.3. The diamond starts
      // 0.3 from it, well within the reach of 2.0, so that distance can't be why it isn't
      // collected.
      add_item(Pos{0, 9, 0}, "kyr_core:diamond");
      anna.wait(2);
      CHECK(!has_achievement("anna", "kyr:diamonds"));
      own.set("main", 5, {});
      anna.wait(1);
      CHECK(has_achievement("anna", "kyr:diamonds"));
    }};

// Three stones make the lintel and two on either side the posts, with the door between them. Flint
// is then dropped from 27 points around the door's lower half, since a few of them alone could
// miss the leaf or the frame.
const Test doorway{
    "what is dropped in an open doorway falls to the ground, and doesn't hang below the lintel", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos door = meadow.at + Pos{0, 0, 3};
      for (const int x : {-1, 0, 1}) set_node(door + Pos{x, 2, 0}, {"kyr_core:stone"});
      for (const int x : {-1, 1})
        for (const int y : {0, 1}) set_node(door + Pos{x, y, 0}, {"kyr_core:stone"});
      anna.go(Vec(meadow.at) + Vec{0, -0.5, 0}).turn(0, 0).holds("kyr_doors:wooden_door");
      anna.aim(door.below(), {0, 1, 0}).place();
      // Another slot is in hand, so this click opens the door that was just placed.
      anna.slot(2).aim(door).place();
      anna.wait(0.5);
      // Five nodes off, she is out of reach of the flint, which she would otherwise collect before
      // its height is read.
      anna.go(Vec(door) + Vec{0, -0.5, -5});
      for (const double x : {-0.3, 0.1, 0.3})
        for (const double y : {0.0, 0.6, 1.2})
          for (const double z : {-0.3, -0.2, 0.2}) {
            const Object flint = add_item(Vec(door) + Vec{x, y, z}, "kyr_core:flint");
            anna.wait(3, 0.1);
            // The coordinates stand on both sides so that a failure shows the starting point.
            // Below the middle of the door's lower node counts as fallen.
            SAME(values(x, y, z, flint.pos().y - door.y < 0), values(x, y, z, true));
            // Each flint goes before the next one comes, so that no two can meet and merge.
            Object(flint).remove();
          }
    }};

const Test sliding{
    "what is thrown onto ice, a fence, rails or a carpet comes to rest there", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      struct Row {
        // `farthest` is the limit for the distance between the thrower and the place of rest, in
        // nodes.
        Name ground;
        double farthest;
      };
      for (const Row& row : {Row{"kyr_core:ice", 16}, Row{"kyr_fences:fence", 7}, Row{"kyr_minecarts:rail_v2", 7},
               Row{"kyr_wool:white_carpet", 7}}) {
        // A strip three nodes wide and 39 long, from 8 behind the middle to 30 ahead, so that the
        // diamond doesn't leave the ground under test.
        meadow.cover(meadow.at - Pos{1, 0, 8}, meadow.at + Pos{1, 0, 30}, row.ground);
        anna.go(Vec(meadow.at) + Vec{0, 1.5, -6}).turn(0, 0).holds("kyr_core:diamond").drop();
        anna.wait(12);
        Object diamond = find("kyr_core:diamond");
        const Vec before = diamond.pos();
        anna.wait(2);
        // Two seconds without the least change of position count as rest, so the comparison is
        // exact.
        CHECK(diamond.pos() == before && distance(before, anna.player().pos()) < row.farthest);
        // Otherwise `find` could return this diamond again in the next row.
        diamond.remove();
      }
    }};

const Test whole{
    "nothing is lost of what lies on the ground while the world is saved", [] {
      // The world needs a folder that outlives the restart, because what is checked is what was
      // read back from it.
      const TestFolder folder;
      Game game(GameOptions{.game = "tarnwick", .world = folder, .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      ItemStack letter("kyr_books:written_book");
      // A text this long makes the item's saved state large, and its full length must come back.
      letter.meta().set("text", std::string(90'000, 'a'));
      for (const ItemStack& stack : {letter, ItemStack("kyr_compass:18_recovery")}) {
        anna.go(0, 0).slot(1).holds(stack).turn(0, 0).drop();
        anna.wait(2);
        anna.restart();
        anna.join("anna");
        anna.wait(0.5);
        const Object lying = find(stack.name);
        CHECK(lying);
        // She walks to where it lies, so that the ordinary pickup brings it into her inventory.
        if (lying) anna.go(lying.pos()).wait(1);
        CHECK(std::ranges::any_of(anna.stacks("main"), [&](const ItemStack& mine) {
          // The compass may carry another number in its name once she holds it, so part of the
          // name is enough.
          const bool points_to_death = contains(mine.name.str(), "_recovery");
          return stack == letter ? mine.meta().text("text").size() == 90'000 : points_to_death;
        }));
      }
    }};

// Both stand within the reach of 2.0: the near one starts about 0.85 from the diamond, the far one
// about 1.53. Both may claim it, and distance has to decide. The second run swaps the roles, so
// the order of joining can't give the right result by chance.
const Test shared{
    "items and experience go to the nearest player, whoever joined first", [] {
      for (const bool anna_is_near : {true, false}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        Hand berta(meadow.game, "berta");
        Hand &near = anna_is_near ? anna : berta, &far = anna_is_near ? berta : anna;
        const Vec at = meadow.at;
        near.go(at + Vec{0.8, -0.5, 0});
        far.go(at + Vec{-1.5, -0.5, 0});
        add_item(at, "kyr_core:diamond");
        kyr_experience::throw_xp(at, 30);
        anna.wait(3);
        CHECK(near.player().inventory().contains("main", "kyr_core:diamond"));
        CHECK(kyr_experience::get_xp(near.player()) == 30 && kyr_experience::get_xp(far.player()) == 0);
      }
    }};

const Test harvest{
    "water that is poured over a field of wheat carries all of it into the hopper at its end", [] {
      kyr_core::Meadow meadow;
      const Pos start = meadow.at - Pos{3, 0, 0}, hopper = meadow.at + Pos{2, -1, 0};
      // Glass on both sides and behind the hopper keeps the water, and what floats in it, on the
      // way to the hopper.
      for (const int side : {-1, 1}) meadow.cover(start + Pos{0, 0, side}, hopper + Pos{1, 3, side}, "kyr_core:glass");
      meadow.cover(hopper + Pos{1, 1, 0}, hopper + Pos{1, 3, 0}, "kyr_core:glass");
      meadow.cover(start + Pos{1, -1, 0}, hopper - Pos{1, 0, 0}, "kyr_farming:soil_wet");
      meadow.cover(start + Pos{1, 0, 0}, hopper + Pos{-1, 1, 0}, "kyr_farming:wheat");
      set_node(hopper, {"kyr_hoppers:hopper"});
      // Four nodes of wheat were set, from 2 before the middle to 1 behind it. The last one,
      // beside the hopper, is cleared again, so three are left and three items are expected.
      set_node(hopper + Pos{-1, 1, 0}, {"air"});
      set_node(hopper - Pos{1, 0, 0}, {"kyr_nether:soul_sand"});
      Hand& anna = meadow.anna;
      anna.go(Vec(start) + Vec{-1, -0.5, 0}).holds("kyr_buckets:bucket_water").aim(start.below(), {0, 1, 0}).place();
      anna.wait(20);
      int wheat = 0;
      for (const ItemStack& stack : inventory(hopper).list("main"))
        if (stack.name == "kyr_farming:wheat_item") wheat += stack.count;
      SAME(wheat, 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_item_entity
