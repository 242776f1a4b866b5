/*
 * Registers the three stages of cocoa pods and the beans that plant them. The beans' on_place
 * hands over to place, which hangs a pod of the first stage on the side of a jungle trunk. From
 * there a periodic action and bone meal both call grow, which swaps a pod for the next stage and
 * leaves a mature one alone. The order of pods and stages ties it together: the same number picks
 * a node's name, its boxes, its drop and its successor.
 */
#include "doc/doc.h"
#include "engine/defs/ripe.h"
#include "kyr_cocoas/kyr_cocoas.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_cocoas {
namespace {

constexpr Name beans = "kyr_cocoas:cocoa_beans",
               pods[] = {"kyr_cocoas:cocoa_1", "kyr_cocoas:cocoa_2", "kyr_cocoas:cocoa_3"};

struct Stage {
  // A null longdesc means that the stage has no help page of its own and is sent to that of the
  // first pod.
  const char *description, *longdesc;
  Box collision, selection;
  Text drop;
};
constexpr Stage stages[] = {
    {"Premature Cocoa Pod", "Cocoa pods grow on the side of jungle trees in 3 stages.",
        {-0.125, -0.0625, 0.1875, 0.125, 0.25, 0.4375}, {-0.125, -0.0625, 0.1875, 0.125, 0.5, 0.5},
        "kyr_cocoas:cocoa_beans"},
    {"Medium Cocoa Pod", nullptr, {-0.1875, -0.1875, 0.0625, 0.1875, 0.25, 0.4375},
        {-0.1875, -0.1875, 0.0625, 0.1875, 0.5, 0.5}, "kyr_cocoas:cocoa_beans"},
    {"Mature Cocoa Pod",
        "A mature cocoa pod grew on a jungle tree to its full size and it is ready to be harvested for cocoa beans. It "
        "won't grow any further.",
        {-0.25, -0.3125, -0.0625, 0.25, 0.25, 0.4375}, {-0.25, -0.3125, -0.0625, 0.25, 0.5, 0.5},
        "kyr_cocoas:cocoa_beans 3"},
};

void register_pod(int number) {
  const Stage& stage = stages[number];
  const std::string model = cat("kyr_cocoas_cocoa_stage_", number);
  ItemDef def{
      .description = S(stage.description),
      .groups = {{"handy", 1}, {"axey", 1}, {"attached_node_facedir", 1}, {"dig_by_water", 1},
          {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}, {"cocoa", number + 1}, {"not_in_creative_inventory", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::mesh,
      .tiles = {model + ".png"},
      .mesh = model + ".obj",
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .selection_box = {stage.selection},
      .collision_box = {stage.collision},
      .drop = stage.drop,
      .fields = {_kyr_hardness(0.2), _kyr_blast_resistance(3), on_rotate({})},
  };
  // The mature pod gets neither field, as grow has no stage after number 2.
  if (number < 2) {
    def.fields.add(_on_bone_meal([](ItemStack&, Object, const Pointed& pointed) { return grow(pointed.under); }));
    def.fields.add(ripens_into(pods[2]));
  }
  if (stage.longdesc) {
    def.fields.add(_doc_items_longdesc(S(stage.longdesc)));
  } else {
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", pods[0], "nodes", pods[number]);
  }
  register_node(pods[number], def);
}

void load() {
  for (int number = 0; number < 3; ++number) register_pod(number);
  register_craftitem(beans,
      ItemDef{
          .description = S("Cocoa Beans"),
          .groups = {{"craftitem", 1}, {"compostability", 65}},
          .inventory_image = "kyr_cocoa_beans.png",
          .on_place = [](ItemStack& stack, Object placer,
                          const Pointed& pointed) { return place(stack, placer, pointed, pods[0]); },
          .fields = {_tt_help(S("Grows at the side of jungle trees")),
              _doc_items_longdesc(S("Cocoa beans can be used to plant cocoa, bake cookies or craft brown dye.")),
              _doc_items_usagehelp(S("Rightclick a sheep to turn its wool brown. Rightclick on the side of a jungle "
                                     "tree trunk (Jungle Wood) to plant a young cocoa."))},
      });
  register_periodic({
      .label = "Cocoa pod growth",
      .nodes = {pods[0], pods[1]},
      .interval = 50,
      .chance = 20.0,
      .action = [](Pos pos) { grow(pos); },
  });
}

const Module module{"kyr_cocoas", {.needs = {"kyr_sounds", "kyr_util", "doc"}}, load};

}  // namespace

// Returning at the first match keeps a call to one stage: cocoa_1 becomes cocoa_2 and isn't looked
// at again. The byte goes along, so the pod stays turned to its trunk.
Replaceable<bool(Pos)> grow{[](Pos pos) {
  const Node pod = get_node(pos);
  for (int number : {0, 1})
    if (pod.name == pods[number]) return set_node(pos, {pods[number + 1], pod.byte});
  return false;
}};

Answer place(ItemStack& stack, Object placer, const Pointed& pointed, Name pod) {
  if (pointed.kind != Pointed::node || !find_item(node_name(pointed.under))) return {};
  // The right click of the node pointed at goes first. If it hands back the stack unchanged, it
  // counts as having done nothing, and planting goes on.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed); clicked && !(*clicked == stack))
    return clicked;
  // The step from the air to the trunk serves both as the test for a side and as the pod's facing.
  // A trunk to the east gives {1, 0, 0}, stored as facing 1; pointing at the top or bottom leaves
  // y at -1 or 1, which is refused.
  const Pos to_trunk = pointed.under - pointed.above;
  if (node_name(pointed.under) != "kyr_core:jungletree" || node_name(pointed.above) != "air" || to_trunk.y) return {};
  // Protection is asked about the pod's place, not the trunk's, and before anything changes.
  if (kyr_util::check_position_protection(pointed.above, placer)) return stack;
  set_node(pointed.above, {pod, direction_facing(Vec(to_trunk))});
  play_sound({"default_place_node", 1.0}, {.pos = Vec(pointed.above)}, true);
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

}  // namespace tarnwick::kyr_cocoas
