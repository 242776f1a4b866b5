// wood.cpp: the stems of huge fungi, their planks, and what is built of them. None of it burns but in a furnace.
#include "kyr_core/kyr_core.h"
#include "kyr_crimson/parts.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_fences/kyr_fences.h"
#include "kyr_stairs/kyr_stairs.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_crimson {
namespace {

// Node and image names are built from id, descriptions from word.
struct Wood {
  const char *id, *word, *stem_help, *stripped_help, *stripped_bark_help;
};
constexpr Wood woods[] = {
    {"warped", "Warped", "The stem of a warped hyphae", "The stripped hyphae of a warped fungus",
        "The stripped hyphae bark of a warped fungus"},
    {"crimson", "Crimson", "The stem of a crimson hyphae", "The stripped stem of a crimson hyphae",
        "The stripped wood of a crimson hyphae"},
};

// Derives all names from the id in one place, so that logs, planks, shapes and recipes agree. For
// "warped" the stem is kyr_crimson:warped_hyphae, the planks add "_wood" to it, and the stripped
// stem is kyr_crimson:stripped_warped_hyphae. Members are initialised in the order of their
// declaration, so stem must stay before bark and planks, and stripped before stripped_bark.
struct Names {
  Name stem, bark, stripped, stripped_bark, planks;
  explicit Names(const Wood& wood)
      : stem(cat("kyr_crimson:", wood.id, "_hyphae")),
        bark(cat(stem, "_bark")),
        stripped(cat("kyr_crimson:stripped_", wood.id, "_hyphae")),
        stripped_bark(cat(stripped, "_bark")),
        planks(cat(stem, "_wood")) {}
};

// Joins the parts first, so that S gets the whole description, such as "Stripped Warped Hyphae".
Text text(const char* before, const Wood& wood, const char* after) { return S(cat(before, wood.word, after).c_str()); }

// The kind becomes a group of the node, "tree" for stems and "bark" for bark blocks. Placing goes
// through rotate_axis, which lays the log along the face it is placed at.
ItemDef log(Text description, Text help, Name kind, List<Tile> tiles) {
  return {
      .description = description,
      .groups = {{"handy", 1}, {"axey", 1}, {kind, 1}, {"building_block", 1}, {"material_wood", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = tiles,
      .byte_kind = ByteKind::facing,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2), _doc_items_longdesc(help)},
  };
}

void register_logs(const Wood& wood, const Names& names) {
  const std::string stripped_image = cat("kyr_crimson_", wood.id, "_stem_stripped_");
  const Tile end = cat("kyr_crimson_", wood.id, "_hyphae.png"),
             side{Text(cat("kyr_crimson_", wood.id, "_hyphae_side.png")), 16, 16, 2.0},
             stripped_end = stripped_image + "top.png", stripped_side = stripped_image + "side.png";

  // The first two tiles are top and bottom, and the last one covers the remaining sides. Bark
  // passes a single tile and so looks the same all round.
  ItemDef stem = log(text("", wood, " Hyphae"), S(wood.stem_help), "tree", {end, end, side});
  stem.ground_content = false;
  stem.fields.add(_doc_items_hidden(false));
  // The stripped stem is given by name only, as it is registered further down.
  stem.fields.add(kyr_core::_kyr_stripped_variant(names.stripped));
  register_node(names.stem, stem);

  ItemDef bark = log(text("", wood, " Hyphae Bark"),
      S("This is a decorative block surrounded by the bark of an hyphae."), "bark", {side});
  bark.ground_content = false;
  bark.fields.add(kyr_core::_kyr_stripped_variant(names.stripped_bark));
  register_node(names.bark, bark);

  ItemDef stripped = log(
      text("Stripped ", wood, " Hyphae"), S(wood.stripped_help), "tree", {stripped_end, stripped_end, stripped_side});
  stripped.fields.add(_doc_items_hidden(false));
  register_node(names.stripped, stripped);

  ItemDef stripped_bark =
      log(text("Stripped ", wood, " Hyphae Bark"), S(wood.stripped_bark_help), "bark", {stripped_side});
  stripped_bark.ground_content = false;
  register_node(names.stripped_bark, stripped_bark);
}

// The group "wood" lets these planks serve in recipes that ask for group:wood, such as that of the
// crafting table.
void register_planks(const Wood& wood, Name planks) {
  register_node(planks,
      ItemDef{
          .description = text("", wood, " Hyphae Wood"),
          .groups = {{"handy", 5}, {"axey", 1}, {"wood", 1}, {"building_block", 1}, {"material_wood", 1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = {Tile(cat("kyr_crimson_", wood.id, "_hyphae_wood.png"))},
          .fields = {_kyr_hardness(2), _kyr_blast_resistance(3)},
      });
}

void register_shapes(const Wood& wood, const Names& names) {
  const std::string name = cat("kyr_crimson:", wood.id), image = cat("kyr_crimson_", wood.id);
  // The subname ends up in the names of the shapes, as in kyr_stairs:slab_warped_hyphae_wood.
  // Stair and slab share this one description.
  kyr_stairs::Shapes shapes{
      .subname = cat(wood.id, "_hyphae_wood"),
      .recipeitem = names.planks,
      .groups = Groups{{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"wood_stairs", 1}},
      .stair_description = text("", wood, " Stair"),
      .slab_description = text("", wood, " Slab"),
  };
  kyr_stairs::register_stair(shapes);
  // Must come between the two registrations, or the slab would carry the group of the stairs.
  shapes.groups = Groups{{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"wood_slab", 1}};
  kyr_stairs::register_slab(shapes);

  kyr_doors::register_wooden_doors({
      .door = name + "_door",
      .trapdoor = name + "_trapdoor",
      .planks = names.planks,
      .door_description = text("", wood, " Door"),
      .trapdoor_description = text("", wood, " Trapdoor"),
      .inventory_image = image + "_door.png",
      .tiles_bottom = image + "_door_bottom.png",
      .tiles_top = image + "_door_top.png",
      .tile_front = image + "_trapdoor.png",
      .tile_side = image + "_trapdoor_side.png",
      .from_underworld = true,
  });

  // Kept in a variable because the call below takes only a pointer to its characters, which must
  // stay valid until the call is over.
  const std::string fence = cat(wood.id, "_fence");
  // Read back from the registered stem, so register_logs has to run first. The fence thus gets the
  // stem's blast resistance of 2, not the 3 of the planks.
  const Fields& stem = item_def(names.stem).fields;
  kyr_fences::register_wooden_fence_and_gate(
      {
          .id = fence.c_str(),
          .fence_name = text("", wood, " Fence"),
          .fence_gate_name = text("", wood, " Fence Gate"),
          .texture = image + "_fence.png",
          .groups = {{"handy", 1}, {"axey", 1}, {"fence_wood", 1}},
          .hardness = *stem[_kyr_hardness],
          .blast_resistance = *stem[_kyr_blast_resistance],
      },
      names.planks);
}

void register_recipes(const Names& names) {
  // The binding goes by position, so these names must keep the order of the members of Names.
  const auto [stem, bark, stripped, stripped_bark, planks] = names;
  // Four stems give three bark blocks, and the next line does the same for stripped ones.
  register_shaped(cat(bark, " 3"), {{stem, stem}, {stem, stem}});
  register_shaped(cat(stripped_bark, " 3"), {{stripped, stripped}, {stripped, stripped}});
  // Any one of the four kinds of log gives four planks.
  for (Name from : {stem, bark, stripped, stripped_bark}) register_shaped(cat(planks, " 4"), {{from}});
}

}  // namespace

// Finishes one wood before it starts the next. Within a wood the logs come before the shapes,
// which look up the stem's definition.
void load_wood() {
  for (const Wood& wood : woods) {
    const Names names(wood);
    register_logs(wood, names);
    register_planks(wood, names.planks);
    register_shapes(wood, names);
    register_recipes(names);
  }
}

}  // namespace tarnwick::kyr_crimson
