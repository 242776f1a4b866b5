/*
 * Checks frames from both ends of their life. One scenario places a frame by hand, fills, turns
 * and refills it, and then takes its wall away. The other writes frames in their old form into a
 * world folder, closes the game and opens the same folder again to see them converted.
 */
#include "engine/testing/test_folder.h"
#include "engine/world/store.h"
#include "testing/meadow.h"
#include "kyr_itemframes/kyr_itemframes.h"

namespace tarnwick::kyr_itemframes {
namespace {

const Test life{
    "a frame at a wall shows one item, gives it back, turns it, and falls with its wall", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      // The frame hangs on the -z side of the wall, so the wall is at +z and the byte is 0.
      const Pos wall = meadow.at + Pos{0, 1, 2}, at = wall - Pos{0, 0, 1};
      set_node(wall, {"kyr_core:stone"});
      // Searches anew at each call, because updates replace the display, and leaves out other
      // objects nearby, such as dropped items.
      const auto displays = [&] {
        std::vector<Object> all = objects_near(Vec(at), 0.5);
        std::erase_if(all, [](Object object) { return !object.is("kyr_itemframes:item_frame_item"); });
        return all;
      };
      // Pointing at the top of the wall must place nothing, so both frames stay in the hand.
      anna.go(Vec(at) + Vec{0, -1, -3}).holds("kyr_itemframes:item_frame 2").aim(wall, {0, 1, 0}).place();
      SAME(anna.player().wielded().count, 2);
      anna.aim(wall, {0, 0, -1}).place();
      SAME(cat(node_name(at), " ", int{get_node(at).byte}), "kyr_itemframes:item_frame 0");
      ItemStack torches = "kyr_torches:torch 5";
      torches.meta().set("name", "Mine");
      anna.holds("kyr_core:stick").aim(at).place();
      // The second click swaps the items: the stick falls out and one of five torches goes in.
      anna.holds(torches).place();
      SAME(anna.player().wielded().count, 4);
      SAME(meadow.lying("kyr_core:stick"), 1);
      SAME(inventory(at).get("main", 1).name.text(), "kyr_torches:torch");
      SAME(meta(at).text("infotext"), "Mine");
      SAME(displays().size(), 1);
      anna.holds("screwdriver:screwdriver").place();
      SAME(meta(at).whole("roll"), 1);
      displays()[0].remove();
      // One second more than the 40 after which a frame shows its item again. The new display must
      // have the roll kept in the node.
      meadow.wait(41);
      SAME(displays().size(), 1);
      CHECK(std::abs(displays()[0].rotation().z - M_PI / 4) < 1e-9);
      remove_node(wall);
      check_falling_around(wall);
      SAME(node_name(at).text(), "air");
      CHECK(displays().empty());
      // One torch and one frame.
      SAME(meadow.lying("kyr_torches:torch") + meadow.lying("kyr_itemframes:item_frame"), 2);
    }};

const Test old_frames{
    "frames of older worlds keep their item, whichever way it was written down", [] {
      TestFolder folder;
      const Pos as_text{0, 20, 0}, as_table{3, 20, 0};
      const GameOptions options{
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      };
      {
        // This game lives in a block of its own, so that it is closed before the second one opens
        // the folder.
        Game game(options);
        const Value named = Value::table({{"name", "Mine"}});
        const Value table = Value::table({{"name", "kyr_core:stick"}, {"count", 1}, {"wear", 0}, {"meta", named}});
        for (const auto& [at, kept] : {std::pair(as_text, Value("kyr_core:stick")), std::pair(as_table, table)}) {
          force_node(at);
          // Byte 1 rather than 0, so that a lost direction would be noticed.
          set_node(at, {"itemframes:frame", 1});
          meta(at).set("item", "kyr_core:stick");
          meta(at).set("itemdata", serialize(kept));
        }
        game.step();
      }
      // Removes the world's record of this action, so that the second game treats it as new and
      // runs it on nodes that are already there.
      Store(folder).remove(Store::world, "action kyr_itemframes:update_legacy_item_frames");
      Game game(options);
      for (const Pos at : {as_text, as_table}) {
        force_node(at);
        keep_active(at);
      }
      game.step();
      for (const Pos at : {as_text, as_table}) {
        SAME(cat(node_name(at), " ", int{get_node(at).byte}), "kyr_itemframes:item_frame 1");
        SAME(inventory(at).get("main", 1).name.text(), "kyr_core:stick");
      }
      SAME(inventory(as_table).get("main", 1).meta().text("name"), "Mine");
    }};

}  // namespace
}  // namespace tarnwick::kyr_itemframes
