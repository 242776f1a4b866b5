// igloo.cpp: a dome of snow. Under every other one a ladder leads down to a basement.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_structures {
namespace {

// Where the shaft begins, and the bytes of its ladder and trapdoor, by how the dome is turned.
struct Shaft {
  // An offset from the position of the igloo, not of its schematic, which is placed two nodes
  // lower.
  Pos top;
  int ladder, trapdoor;
};
// The index is the number of the Turn, so the order of these rows must follow that of its values.
constexpr Shaft shafts[] = {{{7, -2, 3}, 2, 23}, {{3, -2, 1}, 5, 22}, {{1, -2, 3}, 3, 21}, {{3, -2, 7}, 4, 20}};
constexpr LootRow supplies[] = {
    {"kyr_core:coal_lump", 15, 1, 4},
    {"kyr_core:apple", 15, 1, 3},
    {"kyr_farming:wheat_item", 10, 2, 3},
    {"kyr_core:gold_nugget", 10, 1, 3},
    {"kyr_mobitems:rotten_flesh", 10},
    {"kyr_tools:axe_stone", 2},
    {"kyr_core:emerald"},
    {"kyr_core:apple_gold"},
};
constexpr LootRow treasure[] = {{"kyr_core:apple_gold"}};

constexpr int least_depth = 19;
constexpr Pos reach{5, 5, 5};
constexpr Name ladder = "kyr_core:ladder";

// How far down a basement may lie, keeping ten nodes above the lava of the overworld and the
// nether. With lava up to -50 and pos.y at 10 the answer is 10 - (-40) = 50. It can be negative,
// and is empty outside the three dimensions.
std::optional<int> depth_below(Pos pos) {
  const auto& vars = kyr_vars::vars();
  const Name dimension = kyr_worlds::pos_to_dimension(Vec(pos));
  if (dimension == "overworld") return pos.y - (vars.mg_lava_overworld_max + 10);
  if (dimension == "nether") return pos.y - (vars.mg_lava_nether_max + 10);
  if (dimension == "end") return pos.y - (vars.mg_end_min + 1);
  return {};
}

// Unknown nodes, liquids, air and whatever isn't natural ground all count as no ground, and so end
// a shaft.
bool is_ground(Pos pos) {
  const ItemDef* def = find_item(kyr_vars::get_node(pos).name);
  return def && def->walkable && def->liquid == Liquid::none && def->ground_content;
}

// A villager and a zombie that was one, each in its cell. They wait there for whoever comes to heal it.
struct Pair {
  Object villager, zombie;
};
// Only the missing one of the two is added, so another try doesn't double the first. Tries are a
// second apart and end with the last one, complete or not. The zombie is kept from despawning at
// each pass.
void complete_pair(Pair pair, Pos first, Pos second, int tries) {
  if (!pair.villager) pair.villager = add_entity(Vec(first.above()), "mobs_yrm:villager");
  if (!pair.zombie) pair.zombie = add_entity(Vec(second.above()), "mobs_yrm:villager_zombie");
  if (kyr_mobs::Mob* zombie = kyr_mobs::mob_of(pair.zombie)) zombie->can_despawn = false;
  if (tries > 1 && !(pair.villager && pair.zombie)) after(1, [=] { complete_pair(pair, first, second, tries - 1); });
}

// Both draws are made for each brick, so the result of one doesn't shift the draws for the next.
Name draw_brick(Random& random) {
  const bool cracked = random.next(1, 3) == 1, infested = random.next(1, 10) == 1;
  if (infested)
    return cracked ? "kyr_monster_eggs:monster_egg_stonebrickcracked" : "kyr_monster_eggs:monster_egg_stonebrick";
  return cracked ? "kyr_core:stonebrickcracked" : "kyr_core:stonebrick";
}

// A shaft of bricks around a ladder, down to a cave or as deep as was drawn. The answer is where its basement lies.
std::optional<Pos> dig_shaft(Pos pos, const Shaft& shaft, Random& random) {
  const auto deepest = depth_below(pos);
  if (!deepest || *deepest <= least_depth) return {};
  const int depth = static_cast<int>(random.next(least_depth, *deepest));
  const Pos top = pos + shaft.top;
  Pos basement = pos.below(depth);
  int steps = 0;
  // Follows the column below the top until it meets something that isn't ground. If that is 12
  // nodes down, the basement moves up to one node above it, at pos.y - 2 - 12 + 1 = pos.y - 13;
  // otherwise it stays at the drawn depth.
  while (steps < depth - 5)
    if (!is_ground(top.below(++steps))) {
      basement.y = top.y - steps + 1;
      break;
    }
  // Nothing has been set up to here, so a cave too close below leaves the dome untouched.
  if (steps <= 6) return {};
  // Starts one below the top, whose place is left to the trapdoor. The bricks come before the
  // ladder, which needs a wall to hang on.
  for (int y = 1; y < steps; ++y) {
    const Pos middle = top.below(y);
    for (const Pos side : {Pos{-1, 0, 0}, Pos{1, 0, 0}, Pos{0, 0, -1}, Pos{0, 0, 1}})
      set_node(middle + side, {draw_brick(random)});
    set_node(middle, {ladder, shaft.ladder});
  }
  return basement;
}

}  // namespace

// The turn is drawn here and handed back, because shaft and basement must be turned like the dome.
Dome generate_igloo_top(Pos pos, Random& random, bool comes_with_land) {
  const Turn turn = static_cast<Turn>(random.next(0, 3));
  const bool started = place_schematic(
      pos.below(2), "kyr_structures_igloo_top", {.turn = turn, .force = true}, [=](const Placed& placed) {
        const Pos door = in_world(placed, {0, 2, 3});
        // The difference of two points of the placed schematic gives the way out of the door,
        // however the dome is turned.
        clear_way(door, in_world(placed, {-1, 2, 3}) - door, {pos.y, comes_with_land});
        construct_nodes(pos - reach, pos + reach, {"kyr_furnaces:furnace", "kyr_books:bookshelf"});
        const Shaft& shaft = shafts[static_cast<int>(turn)];
        const Pos top = pos + shaft.top;
        // A ladder below tells that a shaft was dug; other domes keep their floor closed.
        if (node_name(top.below()) == ladder) set_node(top, {"kyr_doors:trapdoor", shaft.trapdoor});
      });
  return {started, turn};
}

void generate_igloo_basement(Pos pos, Turn orientation, const List<Container>& loot, Random& random) {
  // The callback may outlast the caller's generator, so it gets one of its own, seeded now. Copies
  // of the callback share its state.
  const auto later = std::make_shared<Random>(random.next(0, 1 << 30));
  place_schematic(pos, "kyr_structures_igloo_basement", {.turn = orientation, .force = true}, [=](const Placed&) {
    const Pos low = pos - reach, high = pos + reach;
    fill_chests(low, high, loot, *later);
    construct_nodes(low, high, {"kyr_brewing:stand_000", "kyr_books:bookshelf"});
    const std::vector<Pos> cells = find_nodes_under_air(low, high, {"kyr_core:stonebrickmossy"});
    // The schematic marks the two cells with mossy bricks under air. With any other number found,
    // nobody is put in.
    if (cells.size() == 2) complete_pair({}, cells[0], cells[1], 3);
  });
}

// The answer speaks for the dome alone: a shaft that can't be dug doesn't make the igloo fail. The
// loot is handed on to the basement only.
bool generate_igloo(Pos pos, const StructureDefinition& def, Random& random, std::int64_t seed) {
  const Dome dome = generate_igloo_top(pos, random, comes_with_land(pos, seed));
  if (random.next(1, 2) != 1) return dome.started;
  const auto basement = dig_shaft(pos, shafts[static_cast<int>(dome.turn)], random);
  if (basement) generate_igloo_basement(*basement, dome.turn, def.loot, random);
  return dome.started;
}

void register_igloo() {
  register_structure("igloo",
      {
          .place_on = {"kyr_core:snowblock", "kyr_core:snow", "group:grass_block_snow"},
          .biomes = {"ColdTaiga", "IcePlainsSpikes", "IcePlains"},
          .fill_ratio = 0.01,
          .y_min = 0,
          .y_max = kyr_vars::vars().mg_overworld_max,
          .chunk_probability = 250,
          .sidelen = 16,
          .solid_ground = true,
          .make_foundation = true,
          .place_func = generate_igloo,
          .loot = {{"kyr_chests:chest_small", {pool(1, 1, treasure), pool(2, 8, supplies)}}},
      });
}

}  // namespace tarnwick::kyr_structures
