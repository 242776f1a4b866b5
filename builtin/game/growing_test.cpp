// What grows spares what players have set up around it, in every game.
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace builtin {
namespace {

using namespace engine;

// Plants each sapling in a plot of its own, with filled containers in the soil and in the air
// beside it, and lets the game run. Wherever the sapling has then given way to something else,
// each container must still stand and hold something. Plots are 24 apart and 11 wide, so 13 nodes
// lie free between two neighbours.
constexpr int apart = 24, ground = 40;
constexpr double until_grown = 3000;
constexpr Pos field[] = {{0, -2, 0}, {1, -3, 0}, {0, -4, 1}, {-1, -5, 0}, {0, -6, 0}, {2, 0, 0}, {-3, 1, 0}, {0, 0, 3},
    {1, -2, -1}, {-2, 0, -2}, {0, -3, 0}};

struct Land {
  const char* game;
  Name soil, container;
};
constexpr Land lands[] = {{"tarnwick", "kyr_core:dirt_with_grass", "kyr_barrels:barrel_closed"},
    {"brenmoor", "default:dirt_with_grass", "default:chest"}};

void plant(Pos middle, Name sapling, const Land& land) {
  constexpr int side = 5;
  for (int x = -side; x <= side; ++x)
    for (int z = -side; z <= side; ++z)
      for (int y = -7; y < 0; ++y) {
        force_node(middle + Pos{x, y, z});
        set_node(middle + Pos{x, y, z}, {land.soil});
      }
  // This has to come after the soil, which would overwrite the containers below ground. No place
  // in the field is right under a sapling or on one of the corners below, so each sapling keeps
  // its soil.
  for (const Pos place : field) {
    set_node(middle + place, {land.container});
    inventory(middle + place).add("main", resolve("mapgen_stone"));
  }
  for (const Pos corner : {Pos{0, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{1, 0, -1}})
    if (corner == Pos{0, 0, 0} || sapling == "kyr_core:darksapling") set_node(middle + corner, {sapling});
}

const Test growing{
    "what players keep around a sapling is there when the tree has grown", [] {
      int grown = 0;
      for (const Land& land : lands) {
        Game game({
            .game = land.game,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "6"}, {"time_speed", "0"},
                {"mobs_spawn", "false"}},
        });
        Hand ann(game, "ann");
        set_time_of_day(0.5);
        std::vector<std::pair<Pos, Name>> trees;
        for (const ItemDef* def : all_items())
          if (def->groups["sapling"] && !def->groups["not_in_creative_inventory"]) {
            // Four plots to a row: number 5 comes to x = 24, z = 24.
            const int number = static_cast<int>(trees.size());
            trees.emplace_back(Pos{number % 4 * apart, ground, number / 4 * apart}, def->name);
          }
        ann.go(Vec(2 * apart - apart / 2, ground + 30, apart));
        set_node(node_at(ann.player().pos()).below(), {resolve("mapgen_stone")});
        for (const auto& [pos, sapling] : trees) plant(pos, sapling, land);
        ann.wait(until_grown, 1);
        for (const auto& [pos, sapling] : trees) {
          // A sapling that still stands tells nothing and is passed over; the count at the end
          // sees to it that enough of them grew.
          if (node_name(pos) == sapling) continue;
          ++grown;
          std::string lost;
          for (const Pos place : field)
            if (node_name(pos + place) != land.container || inventory(pos + place).empty("main"))
              lost += cat(place, " ");
          SAME(cat(sapling, ": ", lost), cat(sapling, ": "));
        }
      }
      CHECK(grown > 12);
    }};

}  // namespace
}  // namespace builtin
