/*
 * Plays the crafting, placing and washing of banners through a player's hand, so the recipes, the
 * preview and the craft itself are tried together. Loft fills the grid, takes the result out and
 * remembers what the preview slot showed. The tests then compare layers, descriptions, counts and
 * the entities that show a banner. Later steps in a test build on the banners and nodes that
 * earlier ones left, so their order matters.
 */
#include "testing/meadow.h"
#include "kyr_banners/kyr_banners.h"

namespace tarnwick::kyr_banners {
namespace {

struct Loft : kyr_core::Meadow {
  Inventory& inventory = anna.player().inventory();
  Loft() {
    inventory.set_width("craft", 3);
    inventory.set_size("craft", 9);
  }
  // Nine cells in reading order.
  ItemStack craft(const std::vector<ItemStack>& cells) {
    // Refills main 10 to 18 and empties the grid, also for cells that the caller left out, so one
    // craft doesn't leak into the next. Cell 4, the middle, goes to main 14 and from there to
    // craft 5.
    for (std::size_t i = 0; i < 9; ++i) {
      inventory.set("main", 10 + static_cast<int>(i), i < cells.size() ? cells[i] : ItemStack());
      inventory.set("craft", 1 + static_cast<int>(i), {});
    }
    for (int i = 0; i < static_cast<int>(std::min<std::size_t>(9, cells.size())); ++i)
      if (!cells[static_cast<std::size_t>(i)].empty()) anna.move("main", 10 + i, "craft", 1 + i);
    preview = inventory.get("craftpreview", 1).name;
    // An empty preview means that the craft was refused. Nothing is taken out then, and the items
    // stay in the grid until the next call clears them.
    if (preview.empty()) return {};
    // The result of the last craft may still lie in main 9 and would be in the way of the new one.
    inventory.set("main", 9, {});
    anna.move("craftpreview", 1, "main", 9);
    return inventory.get("main", 9);
  }
  Name preview{};
};

const Test painting{
    "dyes around a banner paint it, a clean one takes over what is on another, and water washes it off", [] {
      Loft loft;
      const ItemStack white = "kyr_banners:banner_item_white", black = "kyr_dye:black", none{};
      const ItemStack bordered = loft.craft({black, black, black, black, white, black, black, black, black});
      SAME(loft.preview.text(), "kyr_banners:banner_preview_border_black");
      SAME(layers_of(bordered).size(), 1);
      SAME(layers_of(bordered)[0].pattern + " " + layers_of(bordered)[0].color, "border unicolor_black");
      CHECK(plain_text(bordered.description()).ends_with("\nBlack Bordure"));
      // One red dye among seven black ones still matches group:dye in the recipe, so it is the
      // craft hook that has to refuse this.
      CHECK(loft.craft({black, black, black, black, white, black, black, black, "kyr_dye:red"}).empty());
      const ItemStack bricks = loft.craft({bordered, "kyr_core:brick_block", none, "kyr_dye:green"});
      SAME(layers_of(bricks).size(), 2);
      // The layer keeps the key of the colour, not the name of the dye: green dye gives
      // unicolor_lime. The new layer comes after the border, at index 1.
      SAME(layers_of(bricks)[1].pattern + " " + layers_of(bricks)[1].color, "bricks unicolor_lime");
      // The clean banner lies in cell 1 and the painted one in cell 2, so the layers go from 2
      // onto 1, and the painted banner must still be in the grid afterwards.
      const ItemStack copied = loft.craft({white, bricks});
      SAME(copied.meta().text("layers"), bricks.meta().text("layers"));
      CHECK(loft.inventory.get("craft", 2) == bricks && loft.inventory.get("craft", 1).empty());
      CHECK(loft.craft({white, white}).empty());

      ItemStack full = white;
      // Each round adds one layer, so the twelfth craft is the last one that the limit allows, and
      // the thirteenth, below, must give nothing.
      for (int i = 0; i < 12; ++i) full = loft.craft({full, "kyr_core:brick_block", black});
      SAME(layers_of(full).size(), 12);
      CHECK(plain_text(full.description()).ends_with("\nAnd 6 additional layers"));
      CHECK(loft.craft({full, "kyr_core:brick_block", black}).empty());

      // Washing costs one level of water, from 3 to 2, and takes one of the two layers off the
      // banner in the hand.
      set_node(loft.at, {"kyr_cauldrons:cauldron_3"});
      loft.anna.go(Vec(loft.at) + Vec{0, 0, -2}).holds(bricks).aim(loft.at).place();
      SAME(node_name(loft.at).text(), "kyr_cauldrons:cauldron_2");
      SAME(layers_of(loft.anna.player().wielded()).size(), 1);
    }};

const Test stacked{
    "banners that are painted at once lie in one slot, called by what is on them", [] {
      Loft loft;
      loft.inventory.set_list("main", {"kyr_banners:banner_item_white 3", "kyr_core:vine 3", "kyr_dye:black 3"});
      for (const int slot : {1, 2, 3}) loft.anna.move("main", slot, "craft", slot);
      // Taking the result once crafts three times, and the three banners must be alike enough to
      // share a slot.
      SAME(loft.anna.line("move result"), "3 White Banner (Black Bordure Indented): main");
      SAME(cat(loft.inventory.get("main", 1).count, " ", loft.inventory.get("main", 2).count), "3 0");
    }};

const Test small_grid{
    "the small grid paints what the same corner of the large one would", [] {
      Loft loft;
      loft.inventory.set_width("craft", 2);
      loft.inventory.set_size("craft", 4);
      loft.inventory.set("main", 1, "kyr_banners:banner_item_white");
      loft.inventory.set("main", 2, "kyr_dye:black");
      loft.anna.move("main", 1, "craft", 1);
      // Slot 4 of the small grid is its second row and second column, which is the middle cell of
      // the large one. With the banner in the corner that makes the circle, B../.D./...
      loft.anna.move("main", 2, "craft", 4);
      SAME(loft.inventory.get("craftpreview", 1).name, "kyr_banners:banner_preview_circle_black");
    }};

const Test life{
    "a banner stands or hangs with its pattern, turns, is shown again after it was lost, and comes back as it was", [] {
      Loft loft;
      Hand& anna = loft.anna;
      ItemStack banner = loft.craft({"kyr_banners:banner_item_red", "kyr_core:brick_block", "kyr_dye:white"});
      banner.meta().set("name", "Mine");
      // The wall is one node up and two along z, and on_wall is the free node in front of it, at +
      // {0, 1, 1}.
      const Pos at = loft.at, wall = at + Pos{0, 1, 2}, on_wall = wall - Pos{0, 0, 1};
      set_node(wall, {"kyr_core:stone"});
      const auto shown = [&] {
        std::vector<Object> all = all_entities();
        std::erase_if(all, [](Object object) {
          return !object.is("kyr_banners:standing_banner") && !object.is("kyr_banners:hanging_banner");
        });
        return all;
      };
      anna.go(Vec(at) + Vec{-2, 0, 0}).holds(banner).aim(at.below(), {0, 1, 0}).place();
      SAME(meta(at).whole("rotation_level"), 12);
      anna.go(Vec(at) + Vec{0, 0, -2});
      SAME(node_name(at).text(), "kyr_banners:standing_banner");
      SAME(shown().size(), 1);
      SAME(shown()[0].properties().textures[0].str(), make_banner_texture("unicolor_red", layers_of(banner)));
      // Only the entity goes; the node stays, and a hit on it must bring the entity back.
      shown()[0].remove();
      anna.aim(at).hit();
      SAME(shown().size(), 1);
      anna.dig_now();
      CHECK(shown().empty());
      anna.holds(banner).aim(wall, {0, 0, -1}).place();
      SAME(node_name(on_wall).text(), "kyr_banners:hanging_banner");
      SAME(meta(on_wall).whole("rotation_level"), 0);
      anna.holds(banner).aim(on_wall.below(2), {0, 1, 0}).place();  // stands below the other one
      SAME(shown().size(), 2);
      // The lower banner goes first, which must not take the entity of the one hanging above it.
      remove_node(on_wall.below());
      SAME(shown().size(), 1);
      remove_node(on_wall);
      int kept = 0;
      for (const Object object : all_entities())
        if (const std::string* item = object[item_entity::itemstring]) kept += ItemStack::read(*item) == banner;
      // Three banners were placed: one was dug and two were removed with their nodes. Each must
      // lie there as an item equal to the first, with its name and layers. Entities without an
      // itemstring are passed over.
      SAME(kept, 3);
    }};

}  // namespace
}  // namespace tarnwick::kyr_banners
