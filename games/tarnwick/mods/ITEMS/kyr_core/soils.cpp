// soils.cpp: the soils, with grass in the colour of its biome, loose sand and gravel, and sandstone.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

Sounds grass_footstep() { return kyr_sounds::node_sound_dirt_defaults({.footstep = {"default_grass_footstep", 0.1}}); }

// What has come into being without a colour takes that of its biome; snow may lie on it already.
void begin_grass(Pos pos) {
  // A byte other than 0 is a colour already given and is kept. Where the biome's colour is 0 as
  // well, there is nothing to write.
  if (!get_node(pos).byte)
    if (const Node colored = get_grass_block_type(pos); colored.byte) swap_node(pos, colored);
  // Must follow the colouring: a snowed block has no colour byte, and get_grass_block_type would
  // otherwise read the snowed name and put a colour on it.
  on_snowable_construct(pos);
}

void register_grass() {
  // White keeps the tint of the grass off the earth; the green of the sides comes from the overlay
  // alone.
  Tile dirt("default_dirt.png"), shaded("default_dirt.png^kyr_dirt_grass_shadow.png");
  dirt.color = shaded.color = "white";
  // The colour byte picks a shade from the palette, while the plain color serves where there is no
  // byte to go by. Dug by ordinary means it yields dirt, and the block itself comes with silk
  // touch.
  register_node("kyr_core:dirt_with_grass",
      ItemDef{
          .description = S("Grass Block"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"dirt", 2}, {"grass_block", 1}, {"grass_block_no_snow", 1},
              {"soil", 1}, {"soil_sapling", 2}, {"soil_sugarcane", 1}, {"cultivatable", 2}, {"spreading_dirt_type", 1},
              {"rover_takable", 1}, {"building_block", 1}, {"compostability", 30}, {"path_creation_possible", 1},
              {"grass_palette", 1}},
          .palette = "kyr_core_palette_grass.png",
          .color = "#7CBD6B",
          .sounds = grass_footstep(),
          .tiles = {"kyr_core_grass_block_top.png", dirt, shaded},
          .overlay_tiles = {"kyr_core_grass_block_top.png", "blank.png", "kyr_core_grass_block_side_overlay.png"},
          .byte_kind = ByteKind::color,
          .drop = "kyr_core:dirt",
          .on_construct = begin_grass,
          .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6), _kyr_silk_touch_drop(true),
              _kyr_snowed("kyr_core:dirt_with_grass_snow"), _doc_items_hidden(false),
              _doc_items_longdesc(S(
                  "A grass block is dirt with a cover of grass, and a soil for many plants. A hoe "
                  "makes farmland of it, a shovel a grass path. In light the grass spreads onto dirt "
                  "nearby; under an opaque block or a liquid it dies."))},
      });
  // Must come after the grass block, whose definition it copies. The empty tiles and sounds select
  // the snowy defaults, true strips palette, byte and overlay, and the 1 sets the group
  // grass_palette, which would otherwise become 0.
  register_snowed_node(
      "kyr_core:dirt_with_grass_snow", "kyr_core:dirt_with_grass", {}, {}, true, S("Dirt with Snow"), 1);
}

void register_grass_path() {
  // The box ends at 0.4375 instead of 0.5, so the path is a sixteenth of a node lower than a full
  // block. It names no snowed form, so snow on top leaves it as it is, and it isn't in
  // soil_sapling, so saplings find no soil here.
  register_node("kyr_core:grass_path",
      ItemDef{
          .description = S("Grass Path"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"cultivatable", 2}, {"dirtifies_below_solid", 1}, {"dirtifier", 1},
              {"deco_block", 1}, {"path_remove_possible", 1}},
          .sounds = grass_footstep(),
          .draw = Draw::boxes,
          .tiles = {"kyr_core_grass_path_top.png", "default_dirt.png", "kyr_core_grass_path_side.png"},
          .light_passes = true,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, 0.4375, 0.5}},
          .drop = "kyr_core:dirt",
          .fields = {_kyr_hardness(0.65), _kyr_blast_resistance(0.65),
              _doc_items_longdesc(S(
                  "Grass paths are an ornamental form of grass blocks: a little lower, and of another colour. To "
                  "make one, right-click a grass block with a shovel. It turns to dirt under a solid block, or when "
                  "you right-click it with a shovel while you sneak."))},
      });
}

// Only some plants grow on them, but snow lies there as on grass.
void register_podzol_and_mycelium() {
  // It has no colour of its own, so on_snowable_construct is enough where grass needs begin_grass.
  // The group "mycelium" is what the periodic action in load_soils looks for; without it no spores
  // would appear.
  register_node("kyr_core:mycelium",
      ItemDef{
          .description = S("Mycelium"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"dirt", 2}, {"spreading_dirt_type", 1}, {"rover_takable", 1},
              {"building_block", 1}, {"soil_sapling", 2}, {"path_creation_possible", 1}, {"mycelium", 1}},
          .sounds = grass_footstep(),
          .tiles = {"kyr_core_mycelium_top.png", "default_dirt.png", "kyr_core_mycelium_side.png"},
          .drop = "kyr_core:dirt",
          .on_construct = on_snowable_construct,
          .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6), _kyr_silk_touch_drop(true),
              _kyr_snowed("kyr_core:mycelium_snow"),
              _doc_items_longdesc(S("Mycelium is a kind of dirt and the ideal soil for mushrooms. It can't be tilled. "
                                    "Like grass it spreads onto dirt nearby, and dies under an opaque block."))},
      });
  // False because there are no colours to strip. The copy takes over the drop of the clear node,
  // so it yields dirt as well.
  register_snowed_node("kyr_core:mycelium_snow", "kyr_core:mycelium", {}, {}, false, S("Mycelium with Snow"));

  // Unlike grass and mycelium it isn't in spreading_dirt_type. It is also what spread_podzol in
  // trees.cpp lays around huge spruces, by this very name, so the two must change together.
  register_node("kyr_core:podzol",
      ItemDef{
          .description = S("Podzol"),
          .groups = {{"handy", 1}, {"shovely", 3}, {"dirt", 2}, {"soil", 1}, {"soil_sapling", 2}, {"soil_sugarcane", 1},
              {"rover_takable", 1}, {"building_block", 1}, {"path_creation_possible", 1}},
          .sounds = kyr_sounds::node_sound_dirt_defaults(),
          .tiles = {"kyr_core_dirt_podzol_top.png", "default_dirt.png", "kyr_core_dirt_podzol_side.png"},
          .drop = "kyr_core:dirt",
          .on_construct = on_snowable_construct,
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _kyr_silk_touch_drop(true),
              _kyr_snowed("kyr_core:podzol_snow"),
              _doc_items_longdesc(S("Podzol is a kind of dirt found in taiga forests. Only few plants grow on it."))},
      });
  // Pairs with _kyr_snowed above: that field leads to this name, and register_snowed_node writes
  // the way back.
  register_snowed_node("kyr_core:podzol_snow", "kyr_core:podzol", {}, {}, false, S("Podzol with Snow"));
}

void register_dirt() {
  // The rating of 2 in soil_sapling satisfies every species in saplings.cpp, as the most
  // demanding, acacia and dark oak, ask for 2. No snowed form is named, so bare dirt keeps its
  // look under snow.
  register_node("kyr_core:dirt",
      ItemDef{
          .description = S("Dirt"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"dirt", 1}, {"soil", 1}, {"soil_sapling", 2}, {"soil_sugarcane", 1},
              {"cultivatable", 2}, {"rover_takable", 1}, {"building_block", 1}, {"path_creation_possible", 1}},
          .sounds = kyr_sounds::node_sound_dirt_defaults(),
          .tiles = {"default_dirt.png"},
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _doc_items_hidden(false),
              _doc_items_longdesc(S(
                  "Dirt is a soil for a few plants. In light, grass or mycelium grows onto it from its neighbours."))},
      });
  // The group "dirt" tells the kinds apart by rating: 1 for plain dirt, 2 for grass, mycelium and
  // podzol, 3 for this one. Code that asks for the group alone takes them all, as spread_podzol
  // does.
  register_node("kyr_core:coarse_dirt",
      ItemDef{
          .description = S("Coarse Dirt"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"dirt", 3}, {"soil", 1}, {"soil_sugarcane", 1}, {"cultivatable", 1},
              {"rover_takable", 1}, {"building_block", 1}, {"soil_sapling", 2}, {"path_creation_possible", 1}},
          .sounds = kyr_sounds::node_sound_dirt_defaults(),
          .tiles = {"kyr_core_coarse_dirt.png"},
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5),
              _doc_items_longdesc(S("Coarse dirt is a soil like dirt, but no grass or mycelium ever grows onto it."))},
      });
  // In spite of its sounds it is in none of the groups for dirt or soil, so no sapling grows on
  // it. It breaks into four lumps, and silk touch keeps it whole.
  register_node("kyr_core:clay",
      ItemDef{
          .description = S("Clay"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"rover_takable", 1}, {"building_block", 1}},
          .sounds = kyr_sounds::node_sound_dirt_defaults(),
          .tiles = {"default_clay.png"},
          .drop = "kyr_core:clay_lump 4",
          .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6), _kyr_silk_touch_drop(true),
              _doc_items_hidden(false),
              _doc_items_longdesc(S("Clay is a kind of earth that is often found under water, at beaches."))},
      });
}

void register_gravel() {
  // At most one of the two drops. Flint is tried first, at one in rarity; gravel has no rarity and
  // so fills in whenever flint fails.
  const auto flint_or_gravel = [](double rarity) {
    return Drop(1, {{{"kyr_core:flint"}, rarity}, {{"kyr_core:gravel"}}});
  };
  // Ordinary digging gives flint once in 10. The levels of fortune raise that to once in 7, then
  // once in 4, and the third gives flint for certain.
  register_node("kyr_core:gravel",
      ItemDef{
          .description = S("Gravel"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"falling_node", 1}, {"rover_takable", 1}, {"building_block", 1},
              {"material_sand", 1}},
          .sounds = kyr_sounds::node_sound_gravel_defaults(),
          .tiles = {"default_gravel.png"},
          .drop = flint_or_gravel(10),
          .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6), _kyr_silk_touch_drop(true),
              _wex_crushing_drop({"kyr_core:greysand"}),
              _kyr_fortune_drop(FortuneDrop{.levels = {flint_or_gravel(7), flint_or_gravel(4), "kyr_core:flint"}}),
              _doc_items_longdesc(S("Gravel consists of loose stones. It falls when nothing holds it."))},
      });
}

// Texts are kept untranslated, as the table is constant; S is applied to them at registration.
struct Sand {
  Name name;
  const char *description, *texture, *longdesc;
  bool is_known = true;  // its help is there from the beginning
};
constexpr Sand sands[] = {
    {"kyr_core:greysand", "Grey Sand", "kyr_core_grey_sand.png",
        "Grey sand is found on the ground of swamps and cold shores. It falls when nothing holds it."},
    {"kyr_core:sand", "Sand", "default_sand.png",
        "Sand is found in large quantities at beaches and in deserts. It falls when nothing holds it."},
    {"kyr_core:redsand", "Red Sand", "kyr_core_red_sand.png",
        "Red sand is found in large quantities in mesas. It falls when nothing holds it.", false},
};

void register_sands() {
  for (const Sand& sand : sands) {
    // The group falling_node makes sand fall. It has soil_sugarcane but not soil_sapling, so sugar
    // cane finds soil here and saplings don't.
    ItemDef def{
        .description = S(sand.description),
        .groups = {{"handy", 1}, {"shovely", 1}, {"falling_node", 1}, {"sand", 1}, {"soil_sugarcane", 1},
            {"rover_takable", 1}, {"building_block", 1}, {"material_sand", 1}},
        .sounds = kyr_sounds::node_sound_sand_defaults(),
        .tiles = {sand.texture},
        .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _doc_items_longdesc(S(sand.longdesc))},
    };
    // Red sand gets no such field at all, which leaves its help to the usual rule of the help
    // pages.
    if (sand.is_known) def.fields.add(_doc_items_hidden(false));
    register_node(sand.name, def);
  }
}

// A null side does more than choose the tiles: register_sandstones takes it as the mark of the
// smooth kind and makes that one harder too.
struct Sandstone {
  Name name;
  const char *description, *side, *longdesc;  // without a side it shows its top everywhere
  bool is_known = false;                      // from the beginning
};
// The plain kind must stay first, since register_sandstones knows it by its place. Each table must
// have exactly four rows, as the parameter is a reference to an array of that size.
constexpr Sandstone sandstones[] = {
    {"sandstone", "Sandstone", "normal", "Sandstone is compressed sand and a rather soft kind of stone.", true},
    {"sandstonesmooth", "Cut Sandstone", "smooth", "Cut sandstone is an ornamental building block."},
    {"sandstonecarved", "Chiseled Sandstone", "carved", "Chiseled sandstone is an ornamental building block."},
    {"sandstonesmooth2", "Smooth Sandstone", nullptr,
        "Smooth sandstone is compressed sand, and harder than the rough kind.", true},
};
constexpr Sandstone red_sandstones[] = {
    {"redsandstone", "Red Sandstone", "normal",
        "Red sandstone is compressed red sand and a rather soft kind of stone."},
    {"redsandstonesmooth", "Cut Red Sandstone", "smooth", "Cut red sandstone is an ornamental building block."},
    {"redsandstonecarved", "Chiseled Red Sandstone", "carved",
        "Chiseled red sandstone is an ornamental building block."},
    {"redsandstonesmooth2", "Smooth Red Sandstone", nullptr,
        "Smooth red sandstone is compressed red sand, and harder than the rough kind."},
};

// Serves both colours: group is the one that tells them apart, texture the beginning of their
// image names, and crushed the sand that the plain kind turns into.
void register_sandstones(const Sandstone (&kinds)[4], Name group, const std::string& texture, Text crushed) {
  for (const Sandstone& kind : kinds) {
    // The address matches the start of the table for the first row alone. This works because kind
    // is a reference; a copy would have an address of its own, and no kind would be plain.
    const bool plain = &kind == kinds, smooth = !kind.side;
    // The smooth kind wears this tile on all sides. The others add a bottom and a side: the carved
    // one gets kyr_core_sandstone_carved.png. The side is read in that branch alone, so the null
    // pointer is not touched.
    const Tile top = cat(texture, "_top.png");
    ItemDef def{
        .description = S(kind.description),
        .groups = {{"pickaxey", 1}, {"sandstone", 1}, {group, 1}, {"building_block", 1}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = smooth ? List<Tile>{top}
                        : List<Tile>{top, cat(texture, "_bottom.png"), cat(texture, "_", kind.side, ".png")},
        .ground_content = plain,
        .fields = {_kyr_hardness(smooth ? 2 : 0.8), _kyr_blast_resistance(smooth ? 6 : 0.8),
            _doc_items_longdesc(S(kind.longdesc))},
    };
    // Crushing gives sand back from the plain kind; the three worked kinds get no such field.
    if (plain) def.fields.add(_wex_crushing_drop({crushed}));
    if (kind.is_known) def.fields.add(_doc_items_hidden(false));
    register_node(cat("kyr_core:", kind.name), def);
  }
}

// Spores drift over mycelium that somebody can see.
void show_spores(Pos pos) {
  // One player within 16 nodes is enough. With nobody near, or nobody in the game, it ends before
  // a spawner is made.
  const auto near = [pos](Player player) { return distance(player.pos(), pos) < 16; };
  if (std::ranges::none_of(players(), near)) return;
  // The spores start in a flat sheet four nodes wide, at 0.51 just above the top face at 0.5. They
  // rise by at most a sixth of a node a second, about 0.67 in their life of 4. The 6.0 matters,
  // since 1 / 6 in whole numbers would be 0.
  add_spawner({
      .pos = Range(Vec(pos) + Vec{-2, 0.51, -2}, Vec(pos) + Vec{2, 0.51, 2}),
      .velocity = Range(Vec{-0.3, 0, -0.3}, Vec{0.3, 1 / 6.0, 0.3}),
      .life = 4,
      .amount = 5,
      .seconds = 2,
      .collides = true,
      .vanishes = true,
      .texture = "kyr_core_mycelium_particle.png",
  });
}

}  // namespace

// Takes the place of all the registrations above and belongs in the loading of the module. Each
// soil with a snowed form registers the clear node before the copy within its own function, so the
// functions don't depend on each other for that.
void load_soils() {
  register_grass();
  register_grass_path();
  register_podzol_and_mycelium();
  register_dirt();
  register_gravel();
  register_sands();
  register_sandstones(sandstones, "normal_sandstone", "kyr_core_sandstone", "kyr_core:sand");
  register_sandstones(red_sandstones, "red_sandstone", "kyr_core_red_sandstone", "kyr_core:redsand");
  // With an interval of 2 and a chance of 30, a block gets its turn about once a minute, while its
  // spawner lasts 2 seconds. So few blocks of a large field give off spores at the same time.
  register_periodic({
      .label = "Mycelium particles",
      .nodes = {"group:mycelium"},
      .interval = 2,
      .chance = 30,
      .action = show_spores,
  });
}

}  // namespace tarnwick::kyr_core
