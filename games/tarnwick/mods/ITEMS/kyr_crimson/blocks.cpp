// blocks.cpp: nylium, on which bone meal lets plants shoot up and which withers under solid blocks;
// shroomlight and warts.
#include "kyr_crimson/parts.h"
#include "kyr_dye/kyr_dye.h"

namespace tarnwick::kyr_crimson {
namespace {

// The side image is laid over the netherrack image. Each entry of plants is equally likely to
// sprout, so the list must not be empty.
struct Nylium {
  Name name;
  const char* description;
  Text top, side;
  List<Name> plants;
};

constexpr int most_plants = 12;
// Counts both ways from the centre, so the searched box is 11 by 7 by 11 nodes.
constexpr Pos reach{5, 3, 5};

// Around the block that got the bone meal, which itself comes first.
bool spread_nether_plants(Pos pos, const Nylium& nylium) {
  // Only soil of the same nylium with air above it is found; the shuffle then makes it a matter of
  // chance which of it gets plants.
  std::vector<Pos> soils = find_nodes_under_air(pos - reach, pos + reach, {nylium.name});
  shuffle(soils);
  // Without any open soil the list is empty, and the next line needs a first element.
  if (soils.empty()) soils.push_back(pos);
  // Replaces whichever soil the shuffle put first. If pos also stands further back in the list,
  // its second turn finds the plant from the first one and is skipped by the check for air.
  soils[0] = pos;
  // The number of soils caps the count as well: with 30 soils it is 1 to 12, with 4 it is 1 to 4.
  const int count = random_int(1, std::min(static_cast<int>(soils.size()), most_plants));
  for (int i = 0; i < count; ++i) {
    const Pos above = soils[static_cast<std::size_t>(i)].above();
    if (node_name(above) != "air") continue;
    const int plant = random_int(0, static_cast<int>(nylium.plants.size()) - 1);
    set_node(above, {nylium.plants[static_cast<std::size_t>(plant)]});
    kyr_dye::add_bone_meal_particle(above);
  }
  return true;
}

void register_nylium(const Nylium& nylium) {
  constexpr const char* rock = "kyr_nether_netherrack.png";
  register_node(nylium.name,
      ItemDef{
          .description = S(nylium.description),
          .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {Tile(nylium.top), rock, Tile(cat(rock, "^", nylium.side))},
          .drop = netherrack,
          .fields = {_kyr_hardness(0.4), _kyr_blast_resistance(0.4), _kyr_silk_touch_drop(true),
              _on_bone_meal([nylium](ItemStack&, Object, const Pointed& pointed) {
                // The handler keeps its own copy of nylium, since load_blocks passes a temporary
                // that is gone by the time somebody uses bone meal.
                return spread_nether_plants(pointed.under, nylium);
              })},
      });
}

void wither(Pos pos) {
  // The neighbours condition in load_blocks does not say on which side the solid block lies, so
  // the one above is looked at here.
  if (group(node_name(pos.above()), "solid")) set_node(pos, {netherrack});
}

// They grow on huge fungi.
ItemDef soft_block(Text description, Text tile, int compostability) {
  return {
      .description = description,
      .groups = {{"handy", 1}, {"hoey", 7}, {"swordy", 1}, {"deco_block", 1}, {"compostability", compostability}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(
          {.footstep = {"default_dirt_footstep", 0.7}, .dug = {"default_dirt_footstep", 1.5}}),
      .tiles = {Tile(tile)},
      .ground_content = false,
      .fields = {_kyr_hardness(1)},
  };
}

}  // namespace

void load_blocks() {
  register_node(
      "kyr_crimson:warped_wart_block", soft_block(S("Warped Wart Block"), "kyr_crimson_warped_wart_block.png", 85));
  ItemDef shroomlight = soft_block(S("Shroomlight"), "kyr_crimson_shroomlight.png", 65);
  shroomlight.light_source = 14;
  register_node("kyr_crimson:shroomlight", shroomlight);

  register_nylium({warped_nylium, "Warped Nylium", "kyr_crimson_warped_nylium.png",
      "kyr_crimson_warped_nylium_side.png",
      {"kyr_crimson:warped_roots", "kyr_crimson:warped_fungus", "kyr_crimson:twisting_vines",
          "kyr_crimson:nether_sprouts"}});
  register_nylium({crimson_nylium, "Crimson Nylium", "kyr_crimson_crimson_nylium.png",
      "kyr_crimson_crimson_nylium_side.png",
      {"kyr_crimson:crimson_roots", "kyr_crimson:crimson_fungus", "kyr_crimson:warped_fungus"}});
  register_shaped(cat(warped_nylium, " 2"), {{"kyr_crimson:warped_wart_block"}, {netherrack}});
  register_shaped(cat(crimson_nylium, " 2"), {{"kyr_nether:nether_wart_block"}, {netherrack}});

  // With a chance of 1 in 50 every 8 seconds, covered nylium lasts about 400 seconds on average.
  register_periodic({
      .label = "Turn Crimson Nylium and Warped Nylium below solid block into Netherrack",
      .nodes = {crimson_nylium, warped_nylium},
      .neighbours = {"group:solid"},
      .interval = 8,
      .chance = 50,
      .action = wither,
  });
}

}  // namespace tarnwick::kyr_crimson
