// kyr_amethyst.cpp: budding amethyst sprouts buds on its free faces, which grow into clusters full of shards.
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_wip/kyr_wip.h"

namespace tarnwick::kyr_amethyst {
namespace {

// The node that a bud turns into. Buds alone carry it; a cluster has none, which is how grow knows
// that it is done.
constexpr Field<Name> _kyr_amethyst_next_grade{"_kyr_amethyst_next_grade"};
constexpr Name budding = "kyr_amethyst:budding_amethyst_block", shard = "kyr_amethyst:amethyst_shard";

Sounds amethyst_sounds() {
  return kyr_sounds::node_sound_glass_defaults(
      {.footstep = {"kyr_amethyst_amethyst_walk", 0.4}, .dug = {"kyr_amethyst_amethyst_break", 0.44}});
}

void register_blocks() {
  register_node("kyr_amethyst:amethyst_block",
      ItemDef{
          .description = S("Block of Amethyst"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}},
          .sounds = amethyst_sounds(),
          .tiles = {"kyr_amethyst_amethyst_block.png"},
          .fields = {_doc_items_longdesc(
                         S("The Block of Amethyst is a decoration block crafted from amethyst shards.")),
              _kyr_hardness(1.5), _kyr_blast_resistance(1.5)},
      });
  register_node("kyr_amethyst:budding_amethyst_block",
      ItemDef{
          .description = S("Budding Amethyst"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}, {"dig_by_piston", 1}},
          .sounds = amethyst_sounds(),
          .tiles = {"kyr_amethyst_budding_amethyst.png"},
          .drop = nothing,
          .fields = {_doc_items_longdesc(S("The Budding Amethyst can grow amethyst")), _kyr_hardness(1.5),
              _kyr_blast_resistance(1.5)},
      });
  kyr_wip::register_wip_item("kyr_amethyst:budding_amethyst_block");
  register_node("kyr_amethyst:calcite",
      ItemDef{
          .description = S("Calcite"),
          .groups = {{"pickaxey", 1}, {"building_block", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"kyr_amethyst_calcite_block.png"},
          .fields = {_doc_items_longdesc(S("Calcite can be found as part of amethyst geodes.")), _kyr_hardness(0.75),
              _kyr_blast_resistance(0.75)},
      });
  // Unlike the buds, this sets no light_passes: one sees through the glass, yet it holds back
  // light.
  register_node("kyr_amethyst:tinted_glass",
      ItemDef{
          .description = S("Tinted Glass"),
          .groups = {{"handy", 1}, {"building_block", 1}, {"deco_block", 1}},
          .sounds = kyr_sounds::node_sound_glass_defaults(),
          .draw = Draw::glasslike,
          .tiles = {"kyr_amethyst_tinted_glass.png"},
          .alpha = Alpha::blend,
          .ground_content = false,
          .fields = {_doc_items_longdesc(
                         S("Tinted Glass is a type of glass which blocks lights while it is visually transparent.")),
              _kyr_hardness(0.3), _kyr_blast_resistance(0.3)},
      });
  register_craftitem("kyr_amethyst:amethyst_shard",
      ItemDef{
          .description = S("Amethyst Shard"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_amethyst_amethyst_shard.png",
          .fields = {_doc_items_longdesc(S("An amethyst shard is a crystalline mineral."))},
      });
}

// Boxes in sixteenths of a node.
struct Grade {
  Name name, next;
  const char *description, *longdesc, *image;
  int light;
  Box box;
};
// In order of growth: each next names the row below it, up to the cluster, where it is empty. A
// grade put in between also needs the next of the row above it changed, or no bud would ever reach
// it.
constexpr Grade grades[] = {
    {"kyr_amethyst:small_amethyst_bud", "kyr_amethyst:medium_amethyst_bud", "Small Amethyst Bud",
        "Small Amethyst Bud is the first growth of amethyst bud.", "kyr_amethyst_amethyst_bud_small.png", 3,
        {-4, -7, -4, 4, -3, 4}},
    {"kyr_amethyst:medium_amethyst_bud", "kyr_amethyst:large_amethyst_bud", "Medium Amethyst Bud",
        "Medium Amethyst Bud is the second growth of amethyst bud.", "kyr_amethyst_amethyst_bud_medium.png", 4,
        {-4.5, -8, -4.5, 4.5, -2, 4.5}},
    {"kyr_amethyst:large_amethyst_bud", "kyr_amethyst:amethyst_cluster", "Large Amethyst Bud",
        "Large Amethyst Bud is the third growth of amethyst bud.", "kyr_amethyst_amethyst_bud_large.png", 5,
        {-4.5, -8, -4.5, 4.5, -1, 4.5}},
    {"kyr_amethyst:amethyst_cluster", "", "Amethyst Cluster", "Amethyst Cluster is the final growth of amethyst bud.",
        "kyr_amethyst_amethyst_cluster.png", 7, {-4.8, -8, -4.8, 4.8, 3.9, 4.8}},
};

void register_grades() {
  for (const Grade& g : grades) {
    const bool is_bud = !g.next.empty();
    // Sixteenths become node units below: -8 gives -0.5, the edge of the node, and 3.9 gives about
    // 0.24.
    const Box& b = g.box;
    // All grades are fixed to a side: the byte holds which one, and attached_node makes them fall
    // off when that support goes.
    ItemDef def{
        .description = S(g.description),
        .groups = {{"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}, {"pickaxey", 1}, {"deco_block", 1},
            {"attached_node", 1}},
        .inventory_image = g.image,
        .sounds = amethyst_sounds(),
        .draw = Draw::plant,
        .tiles = {g.image},
        .alpha = Alpha::clip,
        .byte_kind = ByteKind::wall_mounted,
        .light_passes = true,
        .sunlight_passes = true,
        .light_source = g.light,
        .walkable = false,
        .selection_box = {{b.x0 / 16, b.y0 / 16, b.z0 / 16, b.x1 / 16, b.y1 / 16, b.z1 / 16}},
        .drop = nothing,
        .fields = {_doc_items_longdesc(S(g.longdesc)), _kyr_hardness(1.5), _kyr_blast_resistance(1.5),
            _kyr_silk_touch_drop(true)},
    };
    if (is_bud) {
      // The group brings the bud under the growth rule in load, the field tells grow what comes
      // next; a bud needs both.
      def.groups.set("amethyst_buds", 1);
      def.fields.set(_kyr_amethyst_next_grade(g.next));
    } else {
      def.groups.set("handy", 1);  // any tool breaks some shards off it
      // The 1 lets a single entry through, and they are tried in order: a pickaxe gets 4 shards,
      // anything else 2, and nobody gets 6.
      def.drop = {1,
          {{.items = {"kyr_amethyst:amethyst_shard 4"}, .tools = {"~kyr_tools:pick_"}},
              {.items = {"kyr_amethyst:amethyst_shard 2"}}}};
    }
    register_node(g.name, def);
  }
}

void register_recipes() {
  register_shaped("kyr_amethyst:amethyst_block", {{shard, shard}, {shard, shard}});
  register_shaped("kyr_amethyst:tinted_glass 2", {{"", shard, ""}, {shard, "kyr_core:glass", shard}, {"", shard, ""}});
  constexpr Name ingot = "kyr_copper:copper_ingot";
  // The old recipes go first; the other way round this would remove the new one, too.
  remove_recipes("kyr_spyglass:spyglass");
  register_shaped("kyr_spyglass:spyglass", {{shard}, {ingot}, {ingot}});
}

void grow(Pos pos, const Node& bud) {
  const Name* next = item_def(bud).fields[_kyr_amethyst_next_grade];
  // The growth rule only asks for a budding block somewhere near, so this looks at the very node
  // that the bud hangs on. Keeping the byte leaves the next grade on the same side.
  if (next && node_name(pos + node_at(wall_direction(bud.byte))) == budding) swap_node(pos, {*next, bud.byte});
}

void sprout(Pos pos) {
  static constexpr Pos sides[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {-1, 0, 0}, {0, -1, 0}, {0, 0, -1}};
  // One side is tried in each run, free or not: with a single free side of six, about one run in
  // six makes a bud.
  const Pos side = sides[random_int(0, 5)];
  const Name there = node_name(pos + side);
  // A bud may take the place of water. Its byte points back to the budding block, where grow will
  // look: a bud on top, at {0, 1, 0}, is given the direction {0, -1, 0}.
  if (there == "air" || group(there, "water"))
    swap_node(pos + side, {"kyr_amethyst:small_amethyst_bud", direction_wall(-side)});
}

void load() {
  register_blocks();
  register_grades();
  register_recipes();
  // Every 10 seconds with a chance of 1 in 5, a grade takes about 50 seconds on average, and the
  // three steps from small bud to cluster about 150.
  register_periodic({
      .label = "Amethyst Bud Growth",
      .nodes = {"group:amethyst_buds"},
      .neighbours = {budding},
      .interval = 10,
      .chance = 5.0,
      .action = grow,
  });
  // 34.135 seconds at 1 in 2 make a try about every 68 seconds for a block that has air or water
  // near.
  register_periodic({
      .label = "Spawn Amethyst Bud",
      .nodes = {budding},
      .neighbours = {"air", "group:water"},
      .interval = 34.135,
      .chance = 2.0,
      .action = sprout,
  });
}

// kyr_spyglass has to come first, or its recipes would not be there to remove.
const Module module{"kyr_amethyst", {.needs = {"kyr_core", "kyr_wip", "kyr_spyglass", "kyr_copper"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_amethyst
