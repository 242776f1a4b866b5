/*
 * Kills a player in different surroundings and checks where the things they carried end up. In the
 * first test `die` fills the inventory, takes the health, collects the items lying around and
 * respawns the player, and puts the result into one line of text; `define` registers two further
 * lists beforehand. The other two tests shape a cell and a staircase, wait for the items to
 * settle, and count those that lie inside.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_death_drop/kyr_death_drop.h"
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_death_drop {
namespace {

struct State {
  Inventory bag;
};
PerGame<State> state;

void define() {
  // The gold of this list is gone after a death but not among the things found, whereas the dirt
  // of the main list lies around.
  register_dropped_list([](Player) { return &state->bag; }, "bag", false);
  register_dropped_list([](Player) { return nullptr; }, "main", true);
}

// What lies around after a death with these items, and what the player still has.
std::string die(Hand& hand, Vec pos, const ItemStack& dirt = "kyr_core:dirt 7") {
  hand.go(pos);
  Player player = hand.player();
  state->bag.set_size("bag", 1);
  state->bag.set("bag", 1, "kyr_core:gold_ingot");
  player.inventory().set_size("armor", 5);
  player.inventory().set("main", 3, dirt);
  player.inventory().set("armor", 2, "kyr_core:iron_ingot");
  player.set_health(0);
  std::vector<std::string> found;
  for (Object object : objects_near(pos, 8))
    if (const std::string* item = object[item_entity::itemstring]) {
      found.push_back(*item);
      // Several deaths share one place, so what is left lying would be counted again by the next.
      object.remove();
    }
  std::ranges::sort(found);
  std::string text =
      cat(join(found, ", "), " |", player.inventory().get("main", 3).name, " ", state->bag.get("bag", 1).name);
  player.respawn();
  return text;
}

const Test losses{
    "the dead lose what they carry, unless the world keeps it", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      // Before the bar stands what was found, after it what slot 3 and the bag still hold; two
      // empty slots leave just the space.
      SAME(die(anna, {0, 8.5, 0}), "kyr_core:dirt 7, kyr_core:iron_ingot | ");
      SAME(die(anna, {0, 0, 0}), "kyr_core:dirt 7, kyr_core:iron_ingot | ");  // within rock
      SAME(die(anna, {0, -200, 0}), " | ");
      SAME(die(anna, {0, 8.5, 0}, kyr_enchanting::enchant("kyr_core:dirt 7", "curse_of_vanishing", 1)),
          "kyr_core:iron_ingot | ");
      settings().set("kyr_keepInventory", true);
      SAME(die(anna, {0, 8.5, 0}), " |kyr_core:dirt kyr_core:gold_ingot");
      settings().remove("kyr_keepInventory");
    }};

const Test cell{
    "who dies in a closed cell or a low tunnel finds their things in it", [] {
      for (const int ceiling : {12, 11}) {
        Game game({.game = "tarnwick", .settings = {{"mobs_spawn", "false"}}});  // zombies would take some
        Hand anna(game, "anna");
        for (int x = -4; x <= 4; ++x)
          for (int z = -4; z <= 4; ++z)
            for (int y = 8; y <= 12; ++y) {
              const int aside = std::max(std::abs(x), std::abs(z));
              // A room of 3 by 3 nodes: with the ceiling at 12 its air is at y 9 to 11, with 11 at
              // 9 and 10. Beyond the ring of stone is air again, and things that got there are not
              // counted.
              const bool is_wall = aside == 2 || y == 8 || (y >= ceiling && aside < 2);
              set_node({x, y, z}, {is_wall ? Name("kyr_core:stone") : Name("air")});
            }
        anna.go({0, 8.5, 0});
        for (int slot = 1; slot <= 20; ++slot) anna.player().inventory().set("main", slot, "kyr_core:dirt");
        anna.player().set_health(0);
        anna.wait(2);
        int inside = 0;
        for (const Object object : objects_near({0, 10, 0}, 20))
          if (const std::string* item = object[item_entity::itemstring])
            if (std::max(std::abs(object.pos().x), std::abs(object.pos().z)) < 1.5 && object.pos().y < ceiling)
              inside += ItemStack::read(*item).count;
        // Items may lie as merged stacks, so the sum of their counts is compared, one for each of
        // the 20 slots.
        SAME(inside, 20);
      }
    }};

const Test steps{
    "who dies on steep stairs through the rock finds their things on them", [] {
      Game game({.game = "tarnwick", .settings = {{"mobs_spawn", "false"}}});
      Hand anna(game, "anna");
      for (int x = -4; x <= 4; ++x)
        for (int z = -6; z <= 6; ++z)
          for (int y = 8; y <= 24; ++y) set_node({x, y, z}, {"kyr_core:stone"});
      // One node wide and three high, climbing a node with each z: air from 9 to 11 at z -4, from
      // 17 to 19 at z 4.
      for (int z = -4; z <= 4; ++z)
        for (int y = 13 + z; y <= 15 + z; ++y) set_node({0, y, z}, {"air"});
      for (const int z : {0, 4}) {
        anna.go({0, 12.5 + z, double(z)}).turn(90, 0);
        for (int slot = 1; slot <= 30; ++slot) anna.player().inventory().set("main", slot, "kyr_core:dirt");
        anna.player().set_health(0);
        anna.wait(2);
        int on_them = 0;
        for (const Object object : objects_near({0, 13.0 + z, double(z)}, 20))
          if (const std::string* item = object[item_entity::itemstring]; item && node_at(object.pos()).x == 0)
            if (node_name(node_at(object.pos())) == "air") on_them += ItemStack::read(*item).count;
        // The 30 of the first death still lie there when the second is counted.
        SAME(on_them, z ? 60 : 30);
        anna.press("respawn");
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_death_drop
