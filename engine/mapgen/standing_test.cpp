/*
 * Builds a small scene on flat ground, a tower with a burning top and a low table, and checks
 * where place_to_stand() puts somebody whose wish is free, in the air, too close to a wall, in
 * rock or far off the map.
 */
#include "engine/mapgen/mapgen.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

const Test standing{
    "whoever is put somewhere gets the nearest place to stand", [] {
      Game game("proving");  // its ground ends at 8.5
      const auto put = [](Pos corner, Pos other, Name node) {
        for (int x = corner.x; x <= other.x; ++x)
          for (int y = corner.y; y <= other.y; ++y)
            for (int z = corner.z; z <= other.z; ++z) set_node({x, y, z}, {node});
      };
      force_node({0, 20, 0});
      edit_item("ground:glass").damage_per_second = 1;
      put({20, 9, -1}, {22, 12, 1}, "ground:stone");   // a tower
      // Its top at 13.5 is nearer to the wish at 14 than the ground at 8.5, so the damage set
      // above must rule it out.
      put({20, 13, -1}, {22, 13, 1}, "ground:glass");  // that burns on top
      put({-1, 11, -1}, {1, 11, 1}, "ground:stone");   // a table two nodes high
      struct Row {
        const char* what;
        Vec wish, place;
      };
      for (const Row& row : {
               Row{"a good place stays as it is", {5.3, 8.5, 5.1}, {5.3, 8.5, 5.1}},
               {"down from the air", {7.2, 12, 7}, {7.2, 8.5, 7}},
               {"below the table", {0, 9, 0}, {0, 8.5, 0}},
               {"away from the wall", {19.45, 8.5, 0}, {19, 8.5, 0}},
               {"not onto what burns", {19, 14, 0}, {19, 8.5, 0}},
               {"up from the rock", {7.2, 0, 7}, {7.2, 8.5, 7}},
           })
        SAME(cat(row.what, " ", place_to_stand(row.wish)), cat(row.what, " ", row.place));
      // The search clamps such a wish into the map before it looks around.
      CHECK(can_stand(place_to_stand({1e6, 9, 0})));
      // Below the table 2 nodes are free, from 8.5 to 10.5, too few for 2.7.
      constexpr Box tall{-0.3, 0, -0.3, 0.3, 2.7, 0.3};
      CHECK(!has_place({0, 8.5, 0}, tall) && can_stand(place_to_stand({0, 8.5, 0}, 16, tall), tall));
    }};

}  // namespace
}  // namespace engine
