/*
 * Checks the stand in a running game, mainly by the texture its entity shows, since that is the
 * end of the path from the hand through the node's inventory to the entity. One test goes through
 * swapping, taking and dropping, one through the older layout with a list for each kind of piece,
 * and one through a restart of the world.
 */
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_armor_stand {
namespace {

// What the stand at that place shows, once for each of its entities.
std::string shown_at(Pos pos) {
  // Two entities would give a longer text and none an empty one, so each comparison with a single
  // texture also checks that there is exactly one.
  std::string textures;
  for (const Object object : objects_near(pos, 0))
    if (object.is("kyr_armor_stand:armor_entity")) textures += object.properties().textures[0].str();
  return textures;
}

const Test pieces{
    "a stand swaps pieces with the hand, shows them, and drops them when it is dug", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      set_node(at, {"kyr_armor_stand:armor_stand"});
      SAME(shown_at(at), "blank.png");
      anna.holds("kyr_armor:helmet_iron").aim(at).place();
      CHECK(anna.player().wielded().empty());
      SAME(shown_at(at), "(kyr_armor_helmet_iron.png)");
      anna.holds("kyr_armor:helmet_gold").aim(at).place();
      SAME(anna.player().wielded().name, "kyr_armor:helmet_iron");
      CHECK(contains(anna.line("aim armor stand"), "Armor Stand \"Golden Helmet\""));
      // A stick is no armour, so both the hand and the stand must stay as they are.
      anna.holds("kyr_core:stick").aim(at).place();
      SAME(cat(anna.player().wielded().name, " ", shown_at(at)), "kyr_core:stick (kyr_armor_helmet_gold.png)");
      anna.holds("kyr_armor:boots_iron").aim(at).place();
      anna.place();  // the empty hand takes the top piece
      SAME(cat(anna.player().wielded().name, " ", shown_at(at)), "kyr_armor:helmet_gold (kyr_armor_boots_iron.png)");
      remove_node(at);
      // Gives the entity a step in which to notice that its node is gone.
      meadow.wait(1);
      SAME(meadow.lying("kyr_armor:boots_iron"), 1);
      SAME(shown_at(at), "");
    }};

const Test old_layout{
    "stands of old worlds keep their pieces", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      set_node(at, {"kyr_armor_stand:armor_stand"});
      // The entity made by set_node goes, so that the one added below finds the old list when it
      // is activated.
      for (Object object : objects_near(at, 0))
        if (!object.is_player()) object.remove();
      inventory(at).set_size("armor", 0);
      inventory(at).set_size("armor_feet", 1);
      inventory(at).set("armor_feet", 1, "kyr_armor:boots_iron");
      add_entity(at, "kyr_armor_stand:armor_entity");
      SAME(values(inventory(at).get("armor", 5).name, inventory(at).size("armor_feet")), "kyr_armor:boots_iron 0");
    }};

const Test restart{
    "a stand wears the same after a restart", [] {
      const TestFolder folder;
      Game game({
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      anna.wait(0.5);
      const Pos at = node_at(anna.player().pos()) + Pos{2, 1, 0};
      force_node(at);
      set_node(at, {"kyr_armor_stand:armor_stand"});
      // Writing to the inventory doesn't redraw the stand, so the texture seen below must come
      // from the entity made after the restart.
      inventory(at).set("armor", 3, "kyr_armor:chestplate_iron");
      anna.restart();
      anna.join("anna");
      anna.wait(1);
      SAME(shown_at(at), "(kyr_armor_chestplate_iron.png)");
    }};

}  // namespace
}  // namespace tarnwick::kyr_armor_stand
