/*
 * Plays the life of a map through the eyes of one player, and checks the table of colours. The
 * first test is one long story in which each step builds on the last: an empty map is used, its
 * picture is awaited, the map is held, carried over its edge, copied and put in a frame. The
 * second goes through all items and wants a colour for each solid node that can stand in the
 * world.
 */
#include "engine/base/files.h"
#include "engine/terminal/picture.h"
#include "engine/testing/test_folder.h"
#include "kyr_core/kyr_core.h"
#include "kyr_maps/parts.h"

namespace tarnwick::kyr_maps {
namespace {

const Test life{
    "an empty map becomes a picture of the land; copies show the same one", [] {
      TestFolder folder;
      Game game({
          .game = "tarnwick",
          .world = folder,
          .settings = {{"mg_name", "flat"}, {"chunksize", "2"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      CHECK(!contains(anna.line("look"), "Map"));  // nothing is shown before there is one
      // Just west of x = 0, so the cube runs from -128 to -1 in x, but from 0 to 127 in y and z.
      anna.go({-1, 9, 5}).holds("kyr_maps:empty_map 3").aim_at_nothing().place();
      Inventory& inventory = anna.player().inventory();
      SAME(anna.player().wielded().to_text(), "kyr_maps:empty_map 2");
      // Two empty maps are still in the hand, so the filled one went to another slot.
      int slot = 1;
      while (inventory.get("main", slot).name != "kyr_maps:filled_map") ++slot;
      const ItemStack map = inventory.get("main", slot);
      SAME(values(map.meta().text(id_key), map.meta().text(low_key), map.meta().text(high_key)),
          "0 (-128,0,0) (-1,127,127)");
      const std::string file = folder / "kyr_maps/kyr_maps_map_texture_0.tga";
      // The picture is written later, so the game runs on in steps of half a second, 600 at most,
      // until the file is there.
      for (int i = 0; i < 600 && !read_file(file); ++i) game.run(0.5, 0.5);
      const auto picture = read_file(file);
      // 18 bytes of header, 128 * 128 * 3 = 49152 of pixels and 26 of footer.
      CHECK(picture && picture->size() == 49196);
      const auto at = [&](int x, int z) { return picture->substr(18 + 3 * static_cast<std::size_t>(z * 128 + x), 3); };
      CHECK(at(5, 5) != std::string(3, '\0'));

      const auto shown = [&] {
        std::string all;
        for (const auto& [_, element] : hud_of(anna.player()))
          if (element.name == "Map") all += element.content + " ";
        return all;
      };
      anna.holds(map);
      game.run(0.5, 0.1);
      CHECK(contains(shown(), "kyr_maps_map_texture_0.tga") && contains(shown(), "arrow"));
      // Four nodes to the east is beyond the edge at x = -1, so the arrow must give way to the
      // dot.
      anna.go({3, 9, 5});
      game.run(0.5, 0.1);
      CHECK(contains(shown(), "dot"));
      const auto saved = [&] {
        const std::string view = folder / "view.png";
        anna.line("picture " + view);
        return read_file(view);
      };
      const auto with_map = saved();
      anna.slot(9).line("look");
      CHECK(with_map != saved());
      // Both elements remain on the screen, but blank.
      SAME(shown(), "blank.png blank.png ");
      anna.slot(1);
      inventory.set("main", 2, map);
      inventory.set("main", 3, "kyr_maps:empty_map");
      inventory.set("main", 4, {});
      anna.move("main", 2, "craft", 1);
      anna.move("main", 3, "craft", 2);
      // Taking the result from the preview does the craft, and the copies must carry the count and
      // the id of the source.
      anna.move("craftpreview", 1, "main", 4);
      SAME(inventory.get("main", 4).count, 2);
      SAME(inventory.get("main", 4).meta().text(id_key), "0");

      set_node({3, 10, 8}, {"kyr_core:stone"});
      anna.give("kyr_itemframes:item_frame");
      const auto is_green = [&] {
        const Picture seen = take_picture(anna.player(), 33, 33);
        // The middle of a picture of 33 by 33: row 16, column 16. Green is read from bits 8 to 15
        // and red from bits 16 to 23.
        const std::uint32_t pixel = seen.pixels[33 * 16 + 16];
        return (pixel >> 8 & 255) > (pixel >> 16 & 255);
      };
      for (const char* line : {"clock 0.5", "aim 3 10 8 -z", "place frame", "aim frame"}) anna.line(line);
      // The empty frame must not look green, or the check after the map is placed would prove
      // nothing.
      CHECK(!is_green());
      anna.line("place map");
      anna.wait(0.5);
      CHECK(is_green());  // as the grass on the map
    }};

const Test colors{
    "maps know a colour for everything solid", [] {
      Game game("tarnwick");
      const NodeColors known = read_colors(module_folder("kyr_maps") + "/colors.json");
      std::string missing;
      // Names are gathered and not checked one by one, so a failure lists all the missing nodes at
      // once.
      for (const ItemDef* def : all_items()) {
        const bool is_solid = def->kind == ItemKind::node && def->walkable && def->draw != Draw::airlike;
        const bool is_held_only =
            def->name == "unknown" || group(def->name, "filled_map") || def->name.str().starts_with("kyr_meshhand:");
        if (is_solid && !is_held_only && !known.contains(def->name)) missing += cat(def->name, " ");
      }
      SAME(missing, "");
    }};

}  // namespace
}  // namespace tarnwick::kyr_maps
