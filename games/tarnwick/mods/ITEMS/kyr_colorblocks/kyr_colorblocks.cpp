// kyr_colorblocks.cpp: terracotta and concrete in all colours. Concrete begins as a powder, which water hardens.
#include "doc/doc.h"
#include "kyr_dye/kyr_dye.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_colorblocks {
namespace {

// Set on the powders, it names the concrete of the same colour. Both place_powder and harden go by
// it.
constexpr Field<Name> _kyr_colorblocks_harden_to{"_kyr_colorblocks_harden_to"};
constexpr Name hardened_clay = "kyr_colorblocks:hardened_clay";

// Powder placed into water is set as concrete at once: the stack takes the concrete's name just
// for place_node, and what is left gets the powder's name back. Nine red powders used on water
// leave one red concrete in the world and eight red powders in hand.
Answer place_powder(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Name powder = stack.name;
  // The water has to be looked for before place_node, which puts the block in its stead. The field
  // is read without a check, so an item with this on_place must carry it.
  if (group(get_node(pointed.above), "water")) stack.rename(*stack.def().fields[_kyr_colorblocks_harden_to]);
  ItemStack rest = place_node(stack, placer, pointed, {}).stack;
  rest.rename(powder);
  return rest;
}

// On water the concrete sinks in, and what lay on the powder comes down.
void harden(Pos pos, const Node& powder) {
  const Name* hard = item_def(powder).fields[_kyr_colorblocks_harden_to];
  // The periodic action goes by group, so a node of the group without the field is left as it is.
  if (!hard) return;
  const bool sinks = group(get_node(pos.below()), "water");
  // The powder's own place is cleared after the concrete stands below, and check_falling_around
  // comes last, when there is a gap to fall into.
  set_node(sinks ? pos.below() : pos, {*hard, powder.byte});
  if (!sinks) return;
  remove_node(pos);
  check_falling_around(pos);
}

// The yellow one speaks for all colours in the help. The pillars of the others aren't there at all.
struct Kind {
  const char *id, *words;  // after the colour's
  Text entry_name, longdesc;
  bool aliased;
};

// Takes def by value, since each colour adds its own description and help fields to what the kind
// brings. An id of concrete and a colour of red make kyr_colorblocks:concrete_red. The powder's
// field and the recipes spell such names out again, so they must change together.
void register_kind(const Kind& kind, const kyr_dye::Color& color, ItemDef def) {
  const Name name = cat("kyr_colorblocks:", kind.id, "_", color.id),
             yellow = cat("kyr_colorblocks:", kind.id, "_yellow");
  def.description = S(cat(color.word, " ", kind.words).c_str());
  if (name == yellow) {
    def.fields.add(_doc_items_entry_name(kind.entry_name));
    def.fields.add(_doc_items_longdesc(kind.longdesc));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    if (kind.aliased) doc::add_entry_alias("nodes", yellow, "nodes", name);
  }
  register_node(name, def);
}

ItemDef clay_def(Text texture) {
  return {
      .groups = {{"pickaxey", 1}, {"hardened_clay", 1}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .tiles = {texture},
      .fields = {_kyr_hardness(1.25), _kyr_blast_resistance(4.2)},
  };
}

// The blast resistance is passed in because the block takes 1.4 and the pillar 4.2, while the rest
// is shared.
ItemDef glazed_def(List<Tile> tiles, double blast_resistance) {
  return {
      .groups = {{"handy", 1}, {"pickaxey", 1}, {"glazed_terracotta", 1}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .tiles = tiles,
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .fields = {_kyr_hardness(1.4), _kyr_blast_resistance(blast_resistance), on_rotate(screwdriver::rotate_simple)},
  };
}

void register_blocks(const kyr_dye::Color& color) {
  const std::string id = color.id;
  register_kind(
      {"hardened_clay", "Terracotta", S("Colored Terracotta"),
          S("Terracotta is a basic building material which comes in many different colors."), true},
      color, clay_def(cat("hardened_clay_stained_", id, ".png")));
  register_kind(
      {"concrete_powder", "Concrete Powder", S("Concrete Powder"),
          S("Concrete powder is used for creating concrete. But it can also be used as decoration itself. It comes in "
            "different colors. Concrete powder turns into concrete of the same color when it comes in contact with "
            "water."),
          true},
      color,
      {
          .groups = {{"handy", 1}, {"shovely", 1}, {"concrete_powder", 1}, {"building_block", 1}, {"falling_node", 1},
              {"material_sand", 1}, {"float", 1}},
          .sounds = kyr_sounds::node_sound_sand_defaults(),
          .on_place = place_powder,
          .tiles = {cat("kyr_colorblocks_concrete_powder_", id, ".png")},
          .ground_content = false,
          .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5),
              _kyr_colorblocks_harden_to(cat("kyr_colorblocks:concrete_", id)),
              _tt_help(S("Turns into concrete on water contact"))},
      });
  register_kind(
      {"concrete", "Concrete", S("Concrete"),
          S("Concrete is a decorative block which comes in many different colors. It is notable for having a very "
            "strong and clean color."),
          true},
      color,
      {
          .groups = {{"handy", 1}, {"pickaxey", 1}, {"concrete", 1}, {"building_block", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {cat("kyr_colorblocks_concrete_", id, ".png")},
          .ground_content = false,
          .fields = {_kyr_hardness(1.8), _kyr_blast_resistance(1.8)},
      });
  const std::string pattern = cat("kyr_colorblocks_glazed_terracotta_", id, ".png"),
                    pillar = "kyr_colorblocks_glazed_terracotta_pillar_";
  // One picture does for all six sides: the last four are turned by 180, 0, 270 and 90 degrees, so
  // the pattern runs differently on each of them.
  const ItemDef glazed = glazed_def(
      {pattern, pattern, pattern + "^[transformR180", pattern, pattern + "^[transformR270", pattern + "^[transformR90"},
      1.4);
  register_kind(
      {"glazed_terracotta", "Glazed Terracotta", S("Glazed Terracotta"),
          S("Glazed terracotta is a decorative block with a complex pattern. It can be rotated by placing it in "
            "different directions."),
          true},
      color, glazed);
  const std::string end = cat(pillar, "top_", id, ".png");
  ItemDef column = glazed_def({end, end, cat(pillar, "side_", id, ".png")}, 4.2);
  column.on_place = kyr_util::rotate_axis;
  register_kind(
      {"glazed_terracotta_pillar", "Glazed Terracotta Pillar", S("Glazed Terracotta Pillar"),
          S("Glazed terracotta pillars are decorative blocks. Together with glazed terracotta they make uneven "
            "patterns."),
          false},
      color, column);
}

// Leads from plain terracotta to pillars: it is dyed, cooked to glazed terracotta, and two of
// those stacked make two pillars. Concrete gets no recipe here, just its powder; water does the
// rest.
void register_recipes(const kyr_dye::Color& color) {
  constexpr Name c = hardened_clay, sand = "kyr_core:sand", gravel = "kyr_core:gravel";
  const Name clay = cat(c, "_", color.id), glazed = cat("kyr_colorblocks:glazed_terracotta_", color.id),
             pillar = cat("kyr_colorblocks:glazed_terracotta_pillar_", color.id);
  // Eight blocks go in and eight come out, so just the dye is spent. The powder keeps the same
  // rate, with four sand and four gravel.
  register_shaped(cat(clay, " 8"), {{c, c, c}, {c, color.dye, c}, {c, c, c}});
  register_shapeless(cat("kyr_colorblocks:concrete_powder_", color.id, " 8"),
      {sand, sand, sand, sand, gravel, gravel, gravel, gravel, color.dye});
  register_cooking(glazed, clay, 10);
  register_shaped(cat(pillar, " 2"), {{glazed}, {glazed}});
  // One for one, the same rate as the two for two above.
  kyr_stonecutter::register_recipe(glazed, pillar, 1);
}

// The plain block is registered by hand, as it has no colour for register_kind to build a name
// from. The dyeing recipes of all colours start from it.
void load() {
  ItemDef plain = clay_def("hardened_clay.png");
  plain.description = S("Terracotta");
  plain.fields.add(_doc_items_longdesc(S(
      "Terracotta is a basic building material which comes in many different "
      "colors. This particular block is uncolored.")));
  register_node(hardened_clay, plain);
  register_cooking(hardened_clay, "kyr_core:clay", 10);
  for (const kyr_dye::Color& color : kyr_dye::colors) {
    register_blocks(color);
    register_recipes(color);
  }
  // Catches powder that place_powder didn't put into water: beside it, on top of it, or reached by
  // it later. The neighbours filter is what proves that water is near, for harden itself only
  // looks below.
  register_periodic({
      .label = "Concrete powder hardening",
      .nodes = {"group:concrete_powder"},
      .neighbours = {"group:water"},
      .interval = 1,
      .action = harden,
  });
}

const Module module{
    "kyr_colorblocks", {.needs = {"kyr_dye", "kyr_sounds", "kyr_util", "kyr_stonecutter", "screwdriver", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_colorblocks
