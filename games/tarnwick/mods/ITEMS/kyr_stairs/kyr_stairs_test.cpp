/*
 * Plays through the building of stairs and slabs with a player, `anna`, in a meadow and compares
 * the resulting nodes by name and byte. The first test covers the upper and lower half and the
 * joining of two slabs, the second the corners that stairs form and lose again. The last one needs
 * no player: it asks for craft results, aliases and groups directly.
 */
#include "testing/meadow.h"
#include "kyr_stairs/kyr_stairs.h"

namespace tarnwick::kyr_stairs {
namespace {

using kyr_core::Meadow;

std::string there(Pos pos) { return cat(get_node(pos).name, " ", int{get_node(pos).byte}); }

const Test placing{
    "stairs and slabs lie in the half that is pointed at, and two slabs make a block", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos block = meadow.at + Pos{0, 2, 0}, beside = block + Pos{0, 0, -1};
      set_node(block, {"kyr_core:stone"});
      anna.go(Vec(beside) + Vec{0, -2.5, -2});
      // Where the eye looks at the side decides.
      const auto aim = [&](double height) {
        const Vec eye = anna.player().eye_pos();
        anna.aim(block, {0, 0, -1});
        // The side facing her is half a node before the middle of `block`, hence `z - 0.5`.
        // `height` counts from that middle, so -0.3 meets the lower half and 0.3 the upper.
        anna.player().set_look(0, -std::atan2(block.y + height - eye.y, block.z - 0.5 - eye.z));
      };
      struct Row {
        Name item;
        double height;
        const char* node;
      };
      // Stairs that hang keep their name and have the byte 20, while an upper slab is a node of
      // its own with the byte 0.
      for (const Row& row : {Row{"kyr_stairs:stair_wood", -0.3, "kyr_stairs:stair_wood 0"},
               Row{"kyr_stairs:stair_wood", 0.3, "kyr_stairs:stair_wood 20"},
               Row{"kyr_stairs:slab_cobble", -0.3, "kyr_stairs:slab_cobble 0"},
               Row{"kyr_stairs:slab_cobble", 0.3, "kyr_stairs:slab_cobble_top 0"}}) {
        anna.holds({row.item, 5});
        aim(row.height);
        anna.place();
        SAME(there(beside), row.node);
        SAME(anna.player().wielded().to_text(), cat(row.item, " 4"));
        // The upper slab of the last row stays, as the next step fills the space below it.
        if (row.height < 0 || row.item != "kyr_stairs:slab_cobble") remove_node(beside);
      }
      anna.aim(beside, {0, -1, 0}).place();
      SAME(there(beside), "kyr_stairs:slab_cobble_double 0");
      SAME(anna.player().wielded().count, 3);
      // A slab of another material must not be joined: cobble is still in her hand, and the wooden
      // slab has to remain as it is.
      set_node(beside, {"kyr_stairs:slab_wood"});
      anna.aim(beside, {0, 1, 0}).place();
      SAME(there(beside), "kyr_stairs:slab_wood 0");
    }};

const Test corners{
    "stairs at right angles make corners, which go with the stair that made them", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      constexpr Vec from[] = {{0, 0, -2}, {-2, 0, 0}, {0, 0, 2}, {2, 0, 0}};
      const auto place = [&](Pos pos, int facing) {
        // She stands two nodes away on the side opposite to `facing`, so she looks in the
        // direction that the stair shall face.
        anna.go(Vec(pos) + from[facing]).holds("kyr_stairs:stair_wood").aim(pos.below(), {0, 1, 0}).place();
      };
      struct Row {
        int facing;
        Pos other;
        int other_facing;
        const char* corner;
      };
      // In the first row the other stair is behind and faces side 1, which makes an outer corner.
      // In the third it is in front, which makes an inner one. The last two stay straight: one
      // neighbour faces the opposite way, the other stands beside.
      for (const Row& row :
          {Row{0, {0, 0, 1}, 1, "kyr_stairs:stair_wood_outer 0"}, Row{0, {0, 0, 1}, 3, "kyr_stairs:stair_wood_outer 3"},
              Row{0, {0, 0, -1}, 1, "kyr_stairs:stair_wood_inner 0"},
              Row{1, {-1, 0, 0}, 0, "kyr_stairs:stair_wood_inner 0"}, Row{0, {0, 0, 1}, 2, "kyr_stairs:stair_wood 0"},
              Row{0, {1, 0, 0}, 1, "kyr_stairs:stair_wood 0"}}) {
        const std::string which = cat(row.facing, " and ", row.other, row.other_facing, ": ");
        place(at + row.other, row.other_facing);
        place(at, row.facing);
        SAME(which + there(at), which + row.corner);
        anna.go(Vec(at) + Vec{2, 0, 2}).aim(at + row.other).dig_now();
        SAME(group(get_node(at), "stair"), 1);
        // Both "_inner" and "_outer" end in "er", so this one check rules out either corner.
        CHECK(!get_node(at).name.str().ends_with("er"));
        remove_node(at);
      }
    }};

const Test crafting{
    "shapes are crafted of their block; a carved block of two slabs", [] {
      Game game("tarnwick");
      const auto crafted = [](int width, std::initializer_list<ItemStack> cells) {
        return craft_result(Method::normal, width, cells).output.to_text();
      };
      const Name t = "kyr_core:tree";
      SAME(crafted(3, {t, {}, {}, t, t, {}, t, t, t}), "kyr_stairs:stair_tree_bark 4");
      SAME(crafted(3, {t, t, t}), "kyr_stairs:slab_tree_bark 6");
      SAME(crafted(1, {"kyr_stairs:slab_quartzblock", "kyr_stairs:slab_quartzblock"}), "kyr_nether:quartz_chiseled 2");
      CHECK(!find_item("kyr_stairs:stair_stone"));
      SAME(resolve("stairs:stair_wood_outer").text(), "kyr_stairs:stair_wood_outer");
      // The cobble slab is registered in one call with its stairs and gets their group, the stone
      // brick slab apart and without it: 1 - 0 = 1.
      SAME(group("kyr_stairs:slab_cobble", "stair") - group("kyr_stairs:slab_stonebrick", "stair"), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_stairs
