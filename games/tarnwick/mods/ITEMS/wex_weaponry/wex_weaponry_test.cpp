/*
 * Plays through the weapons in a small test world, with a simulated player who presses keys,
 * changes slots and digs. The spear tests look for the flying entity and count the items lying
 * around, so they notice both a lost spear and a doubled one. One of them skips the throw and sets
 * the fields of a stuck spear by hand. The last test digs a block with a hammer.
 */
#include "kyr_bows/kyr_bows.h"
#include "testing/meadow.h"

namespace tarnwick::wex_weaponry {
namespace {

// The first spear entity found, or nobody; the tests have at most one in the air.
Object flying() {
  for (const Object object : all_entities())
    if (object.is("wex_weaponry:spear_entity")) return object;
  return {};
}

const Test thrown{
    "a spear flies the harder the longer it was raised, and lies there afterwards", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Player player = anna.player();
      anna.go(Vec(meadow.at) + Vec{-6, 0, 0}).turn(-90, 20);
      // The click makes the spear ready, so holding the key afterwards raises it without delay.
      anna.holds("wex_weaponry:spear_iron").aim_at_nothing().place();
      anna.keys({Key::place}).wait(0.2);
      CHECK(player.physics().speed < 1 && contains(player.wielded().meta().text("inventory_image"), "transformR90"));
      // Together with the 0.2 before, this is more than the second needed for full power, hence
      // the undiminished 7 of the iron spear below.
      anna.wait(1.2);
      anna.keys({}).wait(0.1);
      const Object spear = flying();
      CHECK(spear && player.wielded().empty() && player.physics().speed == 1);
      SAME(spear[kyr_bows::_damage].value_or(0), 7);
      // Thrown with 30; the margin leaves room for what the flight has changed since.
      CHECK(length(spear.velocity()) > 25);
      meadow.wait(70, 0.1);
      CHECK(!flying());
      SAME(meadow.lying("wex_weaponry:spear_iron"), 1);
    }};

const Test dug_out{
    "a spear falls out of a block that is gone, once", [] {
      kyr_core::Meadow meadow;
      meadow.anna.go(Vec(meadow.at) + Vec{-6, 0, 0});
      Object spear = wex_projectile::create("wex_weaponry:spear_entity", {.pos = Vec(meadow.at)});
      spear.set(wex_projectile::_arrow_item, "wex_weaponry:spear_iron");
      spear.set(wex_projectile::_collectable, true);
      // Stuck at a place where the test has put no node, as if the block had been dug away.
      spear.set(wex_projectile::_stuck, true);
      spear.set(wex_projectile::_stuckin, meadow.at);
      meadow.wait(2, 0.1);
      CHECK(!flying());
      // A second drop during the removal would make it 2.
      SAME(meadow.lying("wex_weaponry:spear_iron"), 1);
    }};

const Test cancelled{
    "another slot ends the raising", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Player player = anna.player();
      anna.turn(0, -60).holds("wex_weaponry:spear_gold").aim_at_nothing().place();
      anna.keys({Key::place}).wait(0.3);
      // The charge belongs to slot 1, so it ends although the key is still held.
      anna.slot(2).wait(0.2);
      CHECK(player.physics().speed == 1 && !flying());
      // The spear is no longer in the hand, yet reset has found it and cleared its picture.
      SAME(player.inventory().get("main", 1).meta().text("inventory_image"), "");
      anna.keys({}).wait(0.2);
      CHECK(!flying());
    }};

const Test hammer{
    "a hammer crushes what it digs", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      set_node(at, {"kyr_core:cobble"});
      meadow.anna.holds("wex_weaponry:hammer_wood").aim(at);
      CHECK(meadow.anna.dig());
      // The gravel may lie on the ground or have been picked up already; either way the sum must
      // be 1.
      SAME(cat(meadow.lying("kyr_core:gravel") + meadow.anna.player().inventory().contains("main", "kyr_core:gravel")),
          "1");
    }};

}  // namespace
}  // namespace tarnwick::wex_weaponry
