// land.cpp: temples, the witch's hut, cabins in the woods and the pillagers' outposts.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/parts.h"

namespace tarnwick::kyr_structures {
namespace {

// Registers the buildings that stand on land, each with its places, drawings and chests. Once one
// is placed, its finishing function corrects single nodes and may call spawn_mobs, which also
// marks the floor nodes it finds. The registrations at the end watch the same floor lists, and
// spawn_again ignores a node without that mark. register_land_structures reads the height limits
// from kyr_vars, so these must be set before it runs.
constexpr const char* chest_small = "kyr_chests:chest_small";

// What lies in their chests

constexpr LootRow desert_treasure[] = {
    // item, weight, least, most, enchanted
    {"kyr_mobitems:bone", 25, 4, 6},
    {"kyr_mobitems:rotten_flesh", 25, 3, 7},
    {"kyr_mobitems:spider_eye", 25, 1, 3},
    {"kyr_books:book", 20, 1, 1, enchanted},
    {"kyr_mobitems:saddle", 20},
    {"kyr_core:apple_gold", 20},
    {"kyr_core:gold_ingot", 15, 2, 7},
    {"kyr_core:iron_ingot", 15, 1, 5},
    {"kyr_core:emerald", 15, 1, 3},
    {"", 15},
    {"kyr_core:diamond", 5, 1, 3},
    {"kyr_core:apple_gold_enchanted", 2},
    {"kyr_armor:dune", 20, 2, 2},
    {"kyr_mobitems:iron_horse_armor", 15},
    {"kyr_mobitems:gold_horse_armor", 10},
    {"kyr_mobitems:diamond_horse_armor", 5},
};

constexpr LootRow desert_remains[] = {
    {"kyr_mobitems:bone", 10, 1, 8},
    {"kyr_mobitems:rotten_flesh", 10, 1, 8},
    {"kyr_mobitems:gunpowder", 10, 1, 8},
    {"kyr_core:sand", 10, 1, 8},
    {"kyr_mobitems:string", 10, 1, 8},
};

constexpr LootRow jungle_treasure[] = {
    {"kyr_mobitems:bone", 20, 4, 6},
    {"kyr_mobitems:rotten_flesh", 16, 3, 7},
    {"kyr_core:gold_ingot", 15, 2, 7},
    {"kyr_core:iron_ingot", 15, 1, 5},
    {"kyr_core:diamond", 3, 1, 3},
    {"kyr_mobitems:saddle", 3},
    {"kyr_core:emerald", 2, 1, 3},
    {"kyr_books:book", 1, 1, 1, enchanted},
    {"kyr_core:apple_gold_enchanted", 2},
    {"kyr_armor:wild"},
    {"kyr_mobitems:iron_horse_armor", 1},
    {"kyr_mobitems:gold_horse_armor", 1},
    {"kyr_mobitems:diamond_horse_armor", 1},
};

constexpr LootRow cabin_remains[] = {
    {"kyr_mobitems:bone", 10, 1, 8},
    {"kyr_mobitems:gunpowder", 10, 1, 8},
    {"kyr_mobitems:rotten_flesh", 10, 1, 8},
    {"kyr_mobitems:string", 10, 1, 8},
    {"kyr_core:gold_ingot", 15, 2, 7},
};

constexpr LootRow cabin_supplies[] = {
    {"kyr_farming:wheat_item", 20, 1, 4},
    {"kyr_farming:bread", 20},
    {"kyr_core:coal_lump", 15, 1, 4},
    {"corvels:corvel", 15, 1, 4},
    {"kyr_farming:beetroot_seeds", 10, 2, 4},
    {"kyr_farming:melon_seeds", 10, 2, 4},
    {"kyr_farming:pumpkin_seeds", 10, 2, 4},
    {"kyr_core:iron_ingot", 10, 1, 4},
    {"kyr_buckets:bucket_empty", 10},
    {"kyr_core:gold_ingot", 5, 1, 4},
};

constexpr LootRow cabin_treasure[] = {
    {"kyr_mobs:nametag", 2, 1, 3},
    {"kyr_books:book", 1, 1, 1, enchanted},
    {"kyr_armor:chestplate_chain"},
    {"kyr_armor:chestplate_diamond"},
    {"kyr_core:apple_gold_enchanted", 2},
    {"kyr_armor:vex"},
};

constexpr LootRow outpost_food[] = {
    {"kyr_farming:wheat_item", 7, 3, 5},
    {"kyr_farming:carrot_item", 5, 3, 5},
    {"kyr_farming:potato_item", 5, 2, 5},
};

constexpr LootRow outpost_weapons[] = {
    {"kyr_experience:bottle", 6, 0, 1},
    {"kyr_bows:arrow", 4, 2, 7},
    {"kyr_mobitems:string", 4, 1, 6},
    {"kyr_core:iron_ingot", 3, 1, 3},
    {"kyr_books:book", 1, 1, 1, enchanted},
    {"kyr_armor:sentry"},
};

constexpr LootRow outpost_timber[] = {
    {"kyr_core:darktree", 1, 2, 3},
};

constexpr LootRow outpost_crossbow[] = {
    {"kyr_bows:crossbow"},
};

// What happens when they stand

// Cactuses that stand on the temple go, and some of its plates don't work any more.
void finish_desert_temple(Pos pos, const StructureDefinition&, Random& random) {
  const Pos reach{9, 9, 9};
  // Only a cactus resting directly on sandstone goes. Those in the sand around the temple have
  // another node beneath them and stay.
  for (const Pos cactus : find_nodes_under_air(pos - reach, pos + reach, {"kyr_core:cactus"}))
    if (node_name(cactus.below()) == "kyr_core:sandstone") swap_node(cactus, {"air", 0});
  // At most five plates go. A draw of 50 to 100 removes one, 51 times in 100. Once the budget is
  // used up, the check stops before the draw and the other plates are kept.
  int budget = 5;
  for (const Pos plate : find_nodes(pos - reach, pos + reach, {"corvels_pressureplates:pressure_plate_stone_off"})) {
    if (budget > 0 && random.next(1, 100) >= 50) {
      remove_node(plate);
      --budget;
    } else {
      init_node_construct(plate);
    }
  }
}

void spawn_witch(Pos low, Pos high) {
  // The floor lies one node below the cauldron. The search starts at the low corner of
  // finish_witch_hut's box, whose far corner is about 13.9 nodes away (8 times the root of 3), so
  // 15 covers the box. Without a cauldron or free sprucewood in that layer nobody is spawned.
  const auto cauldron = find_node_near(Vec(low), 15, {"kyr_cauldrons:cauldron"});
  if (!cauldron) return;
  const int floor = cauldron->y - 1;
  const std::vector<Pos> places =
      find_nodes_under_air({low.x, floor, low.z}, {high.x, floor, high.z}, {"kyr_core:sprucewood"});
  if (places.empty()) return;
  // Picks a floor node anew for each call, so witch and cat may start on the same one. The result
  // is null when no mob came of it, and a caller must check that.
  const auto add = [&](Name mob) {
    const Pos place = places[static_cast<std::size_t>(random_int(0, static_cast<int>(places.size()) - 1))].above();
    kyr_mobs::Mob* made = kyr_mobs::mob_of(add_entity(Vec(place), mob));
    if (!made) return made;
    made->_home = Vec(*cauldron);
    made->can_despawn = false;
    return made;
  };
  if (!is_peaceful()) add("mobs_yrm:witch");
  // The cat comes in peaceful worlds too. Its texture also goes into the object's properties, as
  // the object already exists by now.
  if (kyr_mobs::Mob* cat = add("mobs_yrm:cat")) {
    cat->base_texture = {"mobs_yrm_cat_black.png"};
    cat->owner = "!witch!";
    cat->object.change_properties([](Properties& p) { p.textures = {"mobs_yrm_cat_black.png"}; });
  }
}

// It stands on trunks that reach through the water.
void finish_witch_hut(Pos pos) {
  const Pos low = pos - Pos{4, 4, 4}, high = pos + Pos{4, 4, 4};
  std::vector<Pos> trunks;
  // Follows each trunk in the layer of pos down while water is right beneath it. With pos at
  // height 1 and water at 0, -1 and -2, these three are collected and the walk ends above -3.
  for (Pos leg : find_nodes({low.x, pos.y, low.z}, {high.x, pos.y, high.z}, {"kyr_core:tree"}))
    while (group(kyr_vars::get_node(leg.below(), true), "water")) trunks.push_back(leg = leg.below());
  set_nodes(trunks, {"kyr_core:tree", 2});
  spawn_witch(low, high);
}

// finish_cabin marks these nodes, and the vindicators' and evokers' registrations watch them. Were
// the lists to differ, some floors would be marked or watched in vain.
List<Name> cabin_floors() {
  return {"kyr_deepslate:deepslate", "kyr_core:birchwood", "kyr_wool:red_carpet", "kyr_wool:brown_carpet"};
}
List<Name> outpost_floors() { return {"kyr_core:stripped_oak", "kyr_stairs:slab_birchwood_top"}; }

void finish_cabin(Pos pos) {
  const Pos low = pos - Pos{32, 1, 32}, high = pos + Pos{32, 32, 32};
  spawn_mobs("mobs_yrm:vindicator", cabin_floors(), low, high, 5);
  let_stay(spawn_mobs("mobs_yrm:evoker", cabin_floors(), low, high));
  spawn_mobs("mobs_yrm:parrot", {"kyr_heads:wither_skeleton"}, low, high);
}

// This one also needs the seed and the placement, for the cages. Parrots and golems are put on
// pressure plates and buttons, so these nodes in the drawings decide where they appear.
void finish_outpost(Pos pos, const StructureDefinition&, Random&, std::int64_t seed, const Placed& placed) {
  const Pos low = pos - Pos{9, 0, 9}, high = pos + Pos{9, 32, 9};
  spawn_mobs("mobs_yrm:pillager", outpost_floors(), low, high, 5);
  spawn_mobs("mobs_yrm:parrot", {"corvels_pressureplates:pressure_plate_stone_off"}, low, high, 3);
  spawn_mobs("mobs_yrm:iron_golem", {"corvels_button:button_stone_off"}, low, high);
  for (const Pos wall : find_nodes(low, high, {"group:wall"})) {  // only the plain wall knows how to join others
    // Cuts digits and underscores off the end: in x:wall_12 the last other character is at index
    // 5, so six characters remain, x:wall. A plain wall must therefore not have a name that ends
    // in a digit.
    const std::string name = node_name(wall).str();
    item_def(Name(name.substr(0, name.find_last_not_of("_0123456789") + 1))).on_construct(wall);
  }
  // On a slope the cages beside the tower lie in the hill, and nobody would find who is in them.
  struct Cage {
    Pos bars, before;  // in the drawings
  };
  for (const Cage& cage : {Cage{{1, 1, 1}, {1, 1, 0}}, Cage{{16, 1, 1}, {16, 1, 0}}, Cage{{2, 1, 17}, {2, 1, 18}}}) {
    // Both places go through in_world, so their difference points out of the cage as the tower
    // really stands. A way is cleared only if the node before the bars is walkable; a cage in the
    // open is left alone.
    const Pos bars = in_world(placed, cage.bars), before = in_world(placed, cage.before);
    if (def_at(before).walkable) clear_way(bars, before - bars, {pos.y, comes_with_land(pos, seed)});
  }
}

}  // namespace

void register_land_structures() {
  const int top = kyr_vars::vars().mg_overworld_max, bottom = kyr_vars::vars().mg_overworld_min;
  const List<Name> grass{"group:grass_block", "group:dirt", "kyr_core:dirt_with_grass"};
  // The offset sinks the temple by 12 and the door is given at height 12, so they cancel out: -12
  // + 12 = 0, level with the ground. Change one and the other has to follow.
  register_structure("desert_temple",
      {
          .place_on = {"group:sand"},
          .biomes = {"Desert"},
          .fill_ratio = 0.01,
          .y_min = 1,
          .y_max = top,
          .chunk_probability = 300,
          .y_offset = [](Random&) { return -12; },
          .sidelen = 18,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = {"kyr_structures_desert_temple"},
          .door = Pos{0, 12, 0},
          .after_place = finish_desert_temple,
          .loot = {{"kyr_chests:chest", {pool(2, 4, desert_treasure), pool(4, 4, desert_remains)}}},
      });
  // A draw of -3 to 0, less 5, gives an offset from -8 to -5. With the door at height 5 it ends up
  // between three nodes below the ground and level with it.
  register_structure("jungle_temple",
      {
          .place_on = grass,
          .biomes = {"Jungle"},
          .fill_ratio = 0.01,
          .y_min = 1,
          .y_max = top,
          .chunk_probability = 200,
          .y_offset = [](Random& random) { return static_cast<int>(random.next(-3, 0)) - 5; },
          .sidelen = 18,
          .solid_ground = true,
          .make_foundation = true,
          .filenames = {"kyr_structures_jungle_temple", "kyr_structures_jungle_temple_nice"},
          .door = Pos{0, 5, 1},
          .loot = {{"kyr_chests:trapped_chest_small", {pool(2, 6, jungle_treasure)}}},
      });
  // Asks for a water surface instead of solid ground and no foundation; finish_witch_hut lengthens
  // the trunks down through the water instead.
  register_structure("witch_hut",
      {
          .place_on = {"kyr_core:water_source", "kyrx_core:river_water_source"},
          .biomes = {"Swampland", "Swampland_ocean", "Swampland_shore"},
          .fill_ratio = 0.01,
          .liquid_surface = true,
          .y_min = -4,
          .y_max = top,
          .chunk_probability = 300,
          .sidelen = 8,
          .filenames = {"kyr_structures_witch_hut"},
          .after_place = finish_witch_hut,
      });
  register_structure("woodland_cabin",
      {
          .place_on = grass,
          .biomes = {"RoofedForest"},
          .fill_ratio = 0.01,
          .y_min = 1,
          .y_max = top,
          .chunk_probability = 800,
          .sidelen = 32,
          .solid_ground = true,
          .make_foundation = true,
          .far_from_start = 40,  // its people shoot and chase
          .filenames = {"kyr_structures_woodland_cabin", "kyr_structures_woodland_outpost"},
          .door = Pos{-3, 1, 0},
          .after_place = finish_cabin,
          .loot = {{chest_small, {pool(3, 3, cabin_remains), pool(1, 4, cabin_supplies), pool(1, 4, cabin_treasure)}}},
          .construct_nodes = {"kyr_barrels:barrel_closed", "kyr_books:bookshelf"},
      });
  List<Name> outpost_ground = grass;
  outpost_ground.add("group:sand");
  register_structure("pillager_outpost",
      {
          .place_on = outpost_ground,
          .biomes = {"Desert", "Plains", "Savanna", "IcePlains", "Taiga"},
          .fill_ratio = 0.01,
          .y_min = 1,
          .y_max = top,
          .chunk_probability = 600,
          .sidelen = 32,
          .solid_ground = true,
          .make_foundation = true,
          .far_from_start = 40,  // its people shoot and chase
          .filenames = {"kyr_structures_pillager_outpost", "kyr_structures_pillager_outpost_2"},
          .door = Pos{0, 1, 6},
          .after_place = finish_outpost,
          .loot = {{chest_small, {pool(2, 3, outpost_food), pool(1, 2, outpost_weapons), pool(1, 3, outpost_timber),
                                     pool(1, 1, outpost_crossbow)}}},
          .construct_nodes = {"kyr_anvils:anvil_damage_2"},
      });
  // finish_outpost starts with at most five pillagers, and this lets them grow to nine. The limit
  // counts all registered inhabitants within 64 nodes, not pillagers alone.
  register_structure_spawn({
      .name = "mobs_yrm:pillager",
      .spawnon = outpost_floors(),
      .y_min = bottom,
      .y_max = top,
      .chance = 10,
      .limit = 9,
  });
  // Vindicators and evokers crowd each other out, because the count takes in both: with five
  // vindicators and one evoker near, neither kind comes again.
  register_structure_spawn({
      .name = "mobs_yrm:vindicator",
      .spawnon = cabin_floors(),
      .y_min = bottom,
      .y_max = top,
      .chance = 10,
      .limit = 6,
  });
  // A chance of 50 against 10 means evokers are tried a fifth as often as vindicators. Beyond
  // twelve inhabitants, twice the limit, thin_crowd lets evokers despawn again, even those that
  // let_stay had kept.
  register_structure_spawn({
      .name = "mobs_yrm:evoker",
      .spawnon = cabin_floors(),
      .y_min = bottom,
      .y_max = top,
      .chance = 50,
      .limit = 6,
  });
}

}  // namespace tarnwick::kyr_structures
