// ground.cpp: soils with what covers them, sand and gravel, snow and ice.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// A covered soil shows its cover on top and hanging over its sides, and drops the bare soil.
struct CoveredSoil {
  // Without the "default:" in front, which register_covered adds; the same holds for bare.
  Name name;
  const char* description;
  Name bare;
  // Stands for two images: "snow" means default_snow.png for the top and default_snow_side.png for
  // the sides.
  const char* cover;
  Sound footstep;
  // These come on top of the groups that every covered soil gets. A row may give one or none, as
  // the last one does, and what it leaves out stays empty.
  Group groups[2];
};
constexpr Sound grass_steps(double gain) { return {"default_grass_footstep", gain}; }
constexpr Group spreads{"spreading_dirt_type", 1}, hidden{"not_in_creative_inventory", 1};
constexpr CoveredSoil covered_soils[] = {
    {"dirt_with_grass", "Dirt with Grass", "dirt", "grass", grass_steps(0.25), {spreads}},
    {"dirt_with_grass_footsteps", "Dirt with Grass and Footsteps", "dirt", "grass", grass_steps(0.25), {hidden}},
    {"dirt_with_dry_grass", "Dirt with Savanna Grass", "dirt", "dry_grass", grass_steps(0.4), {spreads}},
    {"dirt_with_snow", "Dirt with Snow", "dirt", "snow", {"default_snow_footstep", 0.2}, {spreads, {"snowy", 1}}},
    {"dirt_with_rainforest_litter", "Dirt with Rainforest Litter", "dirt", "rainforest_litter", grass_steps(0.4),
        {spreads}},
    {"dirt_with_coniferous_litter", "Dirt with Coniferous Litter", "dirt", "coniferous_litter", grass_steps(0.4),
        {spreads}},
    {"dry_dirt_with_dry_grass", "Savanna Dirt with Savanna Grass", "dry_dirt", "dry_grass", grass_steps(0.4)},
};

// Gives bare soils the same "crumbly" and "soil" ratings that register_covered gives covered ones;
// a change to one set should be weighed for the other.
ItemDef bare_soil(const char* description, Tile texture) {
  return {
      .description = S(description),
      .groups = {{"crumbly", 3}, {"soil", 1}},
      .sounds = node_sound_dirt_defaults(),
      .tiles = {texture},
  };
}

void register_covered(const CoveredSoil& soil) {
  const std::string bare = cat("default_", soil.bare, ".png"), cover = cat("default_", soil.cover);
  ItemDef def{
      .description = S(soil.description),
      .groups = {{"crumbly", 3}, {"soil", 1}},
      .sounds = node_sound_dirt_defaults({.footstep = soil.footstep}),
      .tiles = {Tile(cover + ".png"), Tile(bare), Tile(cat(bare, "^", cover, "_side.png"))},
      .drop = cat("default:", soil.bare),
  };
  // Only the top differs, by a footprint laid over the grass. The new list is complete before it
  // is assigned, so reading the old tiles 1 and 2 in it works.
  if (soil.name == "dirt_with_grass_footsteps")
    def.tiles = {"default_grass.png^default_footprint.png", def.tiles[1], def.tiles[2]};
  for (const Group& group : groups_in(soil.groups)) def.groups.add(group);
  register_node(cat("default:", soil.name), def);
}

void load_soils() {
  register_node("default:dirt", bare_soil("Dirt", "default_dirt.png"));
  for (const CoveredSoil& soil : covered_soils) {
    // Savanna dirt is registered along with the row that covers it. Just one row has this bare
    // soil; a second one would register the node twice.
    if (soil.bare == "dry_dirt") register_node("default:dry_dirt", bare_soil("Savanna Dirt", "default_dry_dirt.png"));
    register_covered(soil);
  }

  // One definition is changed step by step and registered three times. What is not set again
  // carries over: "cracky" holds for all three, while the moss has to replace the sounds of gravel
  // left by the stones.
  ItemDef permafrost{
      .description = S("Permafrost"),
      .groups = {{"cracky", 3}},
      .sounds = node_sound_dirt_defaults(),
      .tiles = {"default_permafrost.png"},
  };
  register_node("default:permafrost", permafrost);
  permafrost.description = S("Permafrost with Stones");
  permafrost.sounds = node_sound_gravel_defaults();
  permafrost.tiles = {"default_permafrost.png^default_stones.png", "default_permafrost.png",
      "default_permafrost.png^default_stones_side.png"};
  register_node("default:permafrost_with_stones", permafrost);
  permafrost.description = S("Permafrost with Moss");
  permafrost.sounds = node_sound_dirt_defaults({.footstep = grass_steps(0.25)});
  permafrost.tiles = {"default_moss.png", "default_permafrost.png", "default_permafrost.png^default_moss_side.png"};
  register_node("default:permafrost_with_moss", permafrost);
}

void load_sands() {
  struct Sand {
    Name name;
    const char *description, *texture;
  };
  constexpr Sand sands[] = {{"default:sand", "Sand", "default_sand.png"},
      {"default:desert_sand", "Desert Sand", "default_desert_sand.png"},
      {"default:silver_sand", "Silver Sand", "default_silver_sand.png"}};
  for (const Sand& sand : sands)
    register_node(sand.name,
        ItemDef{
            .description = S(sand.description),
            .groups = {{"crumbly", 3}, {"falling_node", 1}, {"sand", 1}},
            .sounds = node_sound_sand_defaults(),
            .tiles = {sand.texture},
        });
  // A dug gravel gives flint one time in 16 and otherwise itself.
  register_node("default:gravel",
      ItemDef{
          .description = S("Gravel"),
          .groups = {{"crumbly", 2}, {"falling_node", 1}},
          .sounds = node_sound_gravel_defaults(),
          .tiles = {"default_gravel.png"},
          .drop = rare_drop("default:flint", 16, "default:gravel"),
      });
  // The number in the drop is a count: one block gives four lumps.
  register_node("default:clay",
      ItemDef{
          .description = S("Clay"),
          .groups = {{"crumbly", 3}},
          .sounds = node_sound_dirt_defaults(),
          .tiles = {"default_clay.png"},
          .drop = "default:clay_lump 4",
      });
}

// Changes only plain grass; other covers and bare dirt below stay as they are. It serves both the
// thin snow and the snow block, as they are constructed.
void settle_on_grass(Pos pos) {
  if (node_name(pos.below()) == "default:dirt_with_grass") set_node(pos.below(), {"default:dirt_with_snow"});
}

void load_snow_and_ice() {
  // The layer looks 4 sixteenths high, from -8 to -4, but carries at 2 sixteenths, so whoever
  // walks there sinks in a little. Being buildable_to, it gives way to a node placed there.
  register_node("default:snow",
      ItemDef{
          .description = S("Snow"),
          .groups = {{"crumbly", 3}, {"falling_node", 1}, {"snowy", 1}},
          .inventory_image = "default_snowball.png",
          .wield_image = "default_snowball.png",
          .sounds = node_sound_snow_defaults(),
          .draw = Draw::boxes,
          .tiles = {"default_snow.png"},
          .light_passes = true,
          .buildable_to = true,
          .floodable = true,
          .node_box = {sixteenths(-8, -8, -8, 8, -4, 8)},
          .collision_box = {sixteenths(-8, -8, -8, 8, -6, 8)},
          .on_construct = settle_on_grass,
      });
  // Shares its image and sounds with the thin layer, but is a full cube that does not fall and
  // that cools lava.
  register_node("default:snowblock",
      ItemDef{
          .description = S("Snow Block"),
          .groups = {{"crumbly", 3}, {"cools_lava", 1}, {"snowy", 1}},
          .sounds = node_sound_snow_defaults(),
          .tiles = {"default_snow.png"},
          .on_construct = settle_on_grass,
      });
  ItemDef ice{
      .description = S("Ice"),
      .groups = {{"cracky", 3}, {"cools_lava", 1}, {"slippery", 3}},
      .sounds = node_sound_ice_defaults(),
      .tiles = {"default_ice.png"},
      .light_passes = true,
      .ground_content = false,  // no tunnels in the frozen sea
  };
  register_node("default:ice", ice);
  ice.description = S("Cave Ice");
  // Cave ice keeps the look and the slipperiness of ice but is hidden from the creative inventory.
  // Caves may cut through it, as ground_content is true again, and it drops ordinary ice, so
  // digging it never yields cave ice itself.
  ice.groups.add(hidden);
  ice.ground_content = true;
  ice.drop = "default:ice";
  register_node("default:cave_ice", ice);
}

}  // namespace

// The leading 1 limits the drop to a single item. The rare one is listed first with its odds, and
// the usual one has none, so it is what remains when the rare one fails; swapped, the rare one
// would not get its turn.
Drop rare_drop(Name rare, double one_in, Name usual) { return {1, {{{rare}, one_in}, {{usual}}}}; }

void load_ground() {
  load_soils();
  load_sands();
  load_snow_and_ice();
}

}  // namespace brenmoor::default_
