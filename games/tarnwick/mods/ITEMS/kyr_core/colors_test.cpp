/*
 * Checks that soil, plants and water take their palette index, kept in the node's byte, from the
 * biome they stand in. `define` leaves a single biome with different numbers for grass, foliage
 * and water, so a mixed-up field shows. The test then places one node after another at the same
 * spot.
 */
#include "engine/mapgen/biomes.h"
#include "testing/meadow.h"

namespace tarnwick::kyr_core {
namespace {

void define() {
  constexpr Field<int> grass{"_kyr_grass_palette_index"}, foliage{"_kyr_foliage_palette_index"},
      water{"_kyr_water_palette_index"};
  clear_biomes();
  register_biome(Biome{.name = "meadow", .heat = 50, .humidity = 50, .fields = {grass(5), foliage(7), water(3)}});
}

const Test colors{
    "grass, leaves, vines and water take the colour of their biome, through snow, floods and falling leaves", [] {
      Meadow meadow(define);
      const Pos at = meadow.at;
      struct Row {
        Node placed;
        int byte;
      };
      // A byte without a colour is filled in from the biome, a colour given beforehand stays.
      // Vines keep another value in the low three bits: 3 becomes 7 * 8 + 3 = 59, while 2 * 8 + 3
      // = 19 already has a colour and remains.
      for (const Row& row :
          {Row{{"kyr_core:dirt_with_grass"}, 5}, Row{{"kyr_core:dirt_with_grass", 9}, 9}, Row{{"kyr_core:reeds"}, 5},
              Row{{"kyr_core:leaves"}, 7}, Row{{"kyr_core:leaves_orphan"}, 7}, Row{{"kyr_core:vine", 3}, 7 * 8 + 3},
              Row{{"kyr_core:vine", 2 * 8 + 3}, 2 * 8 + 3}, Row{{"kyr_core:water_source"}, 3}}) {
        set_node(at, row.placed);
        SAME(cat(row.placed.name, " ", int{get_node(at).byte}), cat(row.placed.name, " ", row.byte));
      }
      // Water doesn't keep a foreign colour: the 9 has to turn into the biome's 3.
      set_node(at, {"kyr_core:water_source", 9});
      meadow.wait(4);
      SAME(int{get_node(at).byte}, 3);
      // Clears away what has spread during the wait, before snow and a tree take the same place.
      set_nodes(find_nodes(at - Pos{8, 0, 8}, at + Pos{8, 2, 8}, {"group:water"}), {"air"});

      set_node(at, {"kyr_core:snow"});
      const Node snowed = get_node(at.below());
      CHECK(snowed.name == "kyr_core:dirt_with_grass_snow" && snowed.byte == 5);
      remove_node(at);
      const Node cleared = get_node(at.below());
      CHECK(cleared.name == "kyr_core:dirt_with_grass" && cleared.byte == 5);

      generate_tree(at);
      for (Pos leaf : find_nodes(at - Pos{4, 0, 4}, at + Pos{4, 9, 4}, {"group:leaves"}))
        SAME(int{get_node(leaf).byte}, 7);
    }};

}  // namespace
}  // namespace tarnwick::kyr_core
