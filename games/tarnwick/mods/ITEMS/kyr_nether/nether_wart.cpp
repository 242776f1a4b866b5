// nether_wart.cpp: the plant of soul sand. It needs neither light nor the underworld, only time.
#include "doc/doc.h"
#include "engine/defs/ripe.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_nether/parts.h"

namespace tarnwick::kyr_nether {
namespace {

constexpr Name item = "kyr_nether:nether_wart_item";
constexpr int like_a_hash_sign = 3;  // the parameter byte of plants with two faces along each axis

// One stage of growth. top is the upper edge of the selection box, whose bottom is at -0.5: the
// first stage, with -0.125, is 0.375 high.
struct Stage {
  Name name;
  const char *description, *image;
  double top;
};
// The order is the order of growth, as grow goes from one row to the next. The second and third
// stages share image and height.
constexpr Stage stages[] = {
    {"kyr_nether:nether_wart_0", "Premature Nether Wart (Stage 1)", "kyr_nether_nether_wart_stage_0.png", -0.125},
    {"kyr_nether:nether_wart_1", "Premature Nether Wart (Stage 2)", "kyr_nether_nether_wart_stage_1.png", 0.15},
    {"kyr_nether:nether_wart_2", "Premature Nether Wart (Stage 3)", "kyr_nether_nether_wart_stage_1.png", 0.15},
    {"kyr_nether:nether_wart", "Mature Nether Wart", "kyr_nether_nether_wart_stage_2.png", 0.45},
};
// Index of the last row. It has to follow the table when a stage is added or removed, as growth,
// drops and help texts depend on it.
constexpr int mature = 3;

// What all stages share, including a drop of one wart, which register_stages replaces for the
// mature plant.
ItemDef stage_def(const Stage& stage) {
  return ItemDef{
      .description = S(stage.description),
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"plant", 1}, {"attached_node", 1},
          {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}},
      .inventory_image = stage.image,
      .wield_image = stage.image,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {stage.image},
      .byte_kind = ByteKind::mesh_option,
      .light_passes = true,
      .walkable = false,
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, stage.top, 0.5}},
      .drop = "kyr_nether:nether_wart_item",
      .fields = {_kyr_hardness(0), _kyr_blast_resistance(0)},
  };
}

void register_stages() {
  for (const Stage& stage : stages) {
    ItemDef def = stage_def(stage);
    // The loop variable refers into the table, so comparing addresses tells which row it is. Each
    // unripe stage names the mature one as its goal, not merely the next.
    if (&stage != &stages[mature]) def.fields.add(ripens_into(stages[mature].name));
    if (&stage == &stages[0]) {
      def.fields.add(_doc_items_longdesc(S(
          "A premature nether wart has just been planted on soul sand. It grows slowly in 4 stages, of which the "
          "second and the third look the same, and it does so in any dimension.")));
    } else if (&stage == &stages[mature]) {
      // At most two entries are taken, and the first is sure: 2 warts, then 2 more in 1 of 3
      // cases, else 1 more in 1 of 3. That gives 4, 3 or 2 warts in 3/9, 2/9 and 4/9 of the cases.
      def.drop = {2,
          {{{"kyr_nether:nether_wart_item 2"}}, {{"kyr_nether:nether_wart_item 2"}, 3},
              {{"kyr_nether:nether_wart_item 1"}, 3}}};
      def.fields.add(_kyr_fortune_drop(
          FortuneDrop{.discrete_uniform_distribution = true, .items = {item}, .min_count = 2, .max_count = 4}));
      def.fields.add(
          _doc_items_longdesc(S("This nether wart is fully grown. It grows no further and is ready for the harvest.")));
    } else {
      // The two middle stages have no help entry and lead to that of the first.
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", stages[0].name, "nodes", stage.name);
    }
    register_node(stage.name, def);
  }
}

Answer plant(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // A node that reacts to a right click goes first, and nothing is planted then.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // The place in front of the face pointed at. The soil is looked for below this place, which need
  // not be the node that was clicked.
  const Pos pos = pointed.above;
  if (!group(get_node(pos.below()), "soil_nether_wart") || !def_at(pos).buildable_to) return {};
  // Checked before anything changes, so a refused player hears no sound and keeps the wart.
  if (kyr_util::check_position_protection(pos, placer)) return stack;
  play_sound({"default_place_node", 1.0}, {.pos = pos}, true);
  set_node(pos, {stages[0].name, like_a_hash_sign});
  // Taken after the plant is set; in creative mode the stack stays whole.
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

void grow(Pos pos, const Node& wart) {
  // The periodic action asks for soil merely somewhere beside the plant, so the node right below
  // is checked here.
  if (!group(get_node(pos.below()), "soil_nether_wart")) return;
  // Stops short of the mature stage, so stages[i + 1] stays within the table.
  for (int i = 0; i < mature; ++i)
    if (wart.name == stages[i].name) {
      // Passes the byte on, or the plant would change its shape while growing.
      set_node(pos, {stages[i + 1].name, wart.byte});
      return;
    }
}

}  // namespace

void load_nether_wart() {
  register_stages();
  register_craftitem(item,
      ItemDef{
          .description = S("Nether Wart"),
          .groups = {{"craftitem", 1}, {"brewitem", 1}, {"compostability", 30}},
          .inventory_image = "kyr_nether_nether_wart.png",
          .wield_image = "kyr_nether_nether_wart.png",
          .on_place = plant,
          .fields = {_tt_help(S("Grows on soul sand")),
              _doc_items_longdesc(
                  S("Nether warts are plants of the underworld. They are planted on soul sand and grow in 4 stages.")),
              _doc_items_usagehelp(S("Place it on soul sand and watch it grow."))},
      });
  // Every 35 seconds a plant has a chance of 1 in 11, about 385 seconds a step and 19 minutes for
  // all three. The mature stage is not listed, as it has nothing left to do.
  register_periodic({
      .label = "Nether wart growth",
      .nodes = {stages[0].name, stages[1].name, stages[2].name},
      .neighbours = {"group:soil_nether_wart"},
      .interval = 35,
      .chance = 11,
      .action = grow,
  });
}

}  // namespace tarnwick::kyr_nether
