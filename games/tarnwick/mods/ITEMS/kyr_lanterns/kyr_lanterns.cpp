/*
 * Registers the chain and two kinds of lantern, each lantern as a pair of nodes, one standing and
 * one hanging. Everything about a pair is set up in register_lantern, which gives the standing
 * node place_lantern as its placing function. That function picks the form from the face that was
 * clicked and asks the lists in state whether the support will do. The lists are read at each
 * placing, so a node added by the two add functions counts from then on.
 */
#include "kyr_lanterns/kyr_lanterns.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_lanterns {
namespace {

// What a lantern may stand on or hang from, by name or group. The lists are not the same: soil,
// the grass path and end portal frames are named for the ceiling alone, the dragon egg and the
// frame with an eye for the floor alone. A node missing by name still passes if it is in
// group:solid or group:opaque.
struct State {
  std::vector<Name> floor{"kyr_core:ice", "kyr_nether:soul_sand", "kyr_mobspawners:spawner", "kyr_core:barrier",
      "kyr_end:chorus_flower", "kyr_end:chorus_flower_dead", "kyr_end:end_rod", "kyr_end:dragon_egg",
      "kyr_portals:end_portal_frame_eye", "kyr_lanterns:chain", "group:anvil", "group:wall", "group:glass",
      "group:fence", "group:fence_gate", "group:pane", "group:solid", "group:opaque"};
  std::vector<Name> ceiling{"kyr_core:ice", "kyr_nether:soul_sand", "kyr_mobspawners:spawner", "kyr_core:barrier",
      "kyr_end:chorus_flower", "kyr_end:chorus_flower_dead", "kyr_end:end_rod", "kyr_core:grass_path",
      "kyr_lanterns:chain", "group:anvil", "group:wall", "group:glass", "group:fence", "group:fence_gate", "group:soil",
      "group:pane", "group:end_portal_frame", "group:solid", "group:opaque"};
};
PerGame<State> state;

// Puts down a lantern in the form that suits the clicked face. Where the support won't do, the
// stack comes back as it was.
Answer place_lantern(ItemStack& stack, Object placer, const Pointed& pointed, Name standing, Name hanging) {
  if (pointed.kind != Pointed::node) return stack;
  // The clicked node has the first say, so that using it does not also put a lantern on it.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const bool gives_way = def_at(pointed.under).buildable_to;  // such as grass, in whose place it stands
  // The underside of a block at y 5 gives under.y 5 and above.y 4, so the lantern hangs. At a side
  // both heights are equal, and it takes the standing form.
  const bool hangs = !gives_way && pointed.under.y > pointed.above.y;
  // A lantern that takes the place of the clicked node rests on whatever is below that node.
  const Name support = node_name(gives_way ? pointed.under.below() : pointed.under);
  if (!find_item(support) || !matches(support, hangs ? state->ceiling : state->floor)) return stack;
  ItemStack lantern = stack;
  // The name of the stack decides which node is placed, so the copy takes the name of the chosen
  // form. Afterwards what is left gets the standing name back, or hanging lanterns would turn up
  // in the player's hand.
  lantern.rename(hangs ? hanging : standing);
  Placed placed = place_node(lantern, placer, pointed, {});
  placed.stack.rename(standing);
  if (placed.pos)
    play_sound({kyr_sounds::node_sound_metal_defaults().place.name, 1.0}, {.pos = Vec(pointed.under)}, true);
  return placed.stack;
}

// The chain is in both lists of State, so lanterns can hang from it or stand on it.
void register_chain() {
  const Box post{-0.0625, -0.5, -0.0625, 0.0625, 0.5, 0.0625};
  register_node("kyr_lanterns:chain",
      ItemDef{
          .description = S("Chain"),
          .groups = {{"pickaxey", 1}, {"deco_block", 1}},
          .inventory_image = "kyr_lanterns_chain_inv.png",
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .on_place = kyr_util::place_away,
          .draw = Draw::mesh,
          .tiles = {"kyr_lanterns_chain.png"},
          .mesh = "kyr_lanterns_chain.obj",
          .alpha = Alpha::clip,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .ground_content = false,
          .selection_box = {post},
          .collision_box = {post},
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(6),
              _doc_items_longdesc(S("Chains are metallic decoration blocks."))},
      });
}

void load() {
  register_chain();
  constexpr Name n = "kyr_core:iron_nugget";
  register_shaped("kyr_lanterns:chain", {{n}, {"kyr_core:iron_ingot"}, {n}});
  const Text longdesc = S("Lanterns are light sources which can be placed on the top or the bottom of most blocks.");
  register_lantern("lantern", {S("Lantern"), longdesc, "kyr_lanterns_lantern.png", "kyr_lanterns_lantern_inv.png", 14});
  register_lantern("soul_lantern",
      {S("Soul Lantern"), longdesc, "kyr_lanterns_soul_lantern.png", "kyr_lanterns_soul_lantern_inv.png", 10});
  // Eight nuggets around a torch make a lantern, and the kind of torch decides which one. Only the
  // standing form has a recipe.
  for (const auto& [lantern, torch] : {std::pair{"kyr_lanterns:lantern_floor", Name("kyr_torches:torch")},
           {"kyr_lanterns:soul_lantern_floor", Name("kyr_blackstone:soul_torch")}})
    register_shaped(lantern, {{n, n, n}, {n, torch, n}, {n, n, n}});
}

const Module module{"kyr_lanterns", {.needs = {"kyr_sounds", "kyr_util"}}, load};

}  // namespace

// Registers both forms from one description. Both drop the standing one, so a lantern dug from a
// ceiling can be placed on a floor again.
void register_lantern(const std::string& name, const Lantern& lantern) {
  const Name standing = cat("kyr_lanterns:", name, "_floor"), hanging = cat("kyr_lanterns:", name, "_ceiling");
  ItemDef def{
      .description = lantern.description,
      .groups = {{"pickaxey", 1}, {"attached_node", 1}, {"deco_block", 1}, {"lantern", 1}},
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .placement_prediction = Text(""),
      .draw = Draw::mesh,
      .tiles = {Tile(lantern.texture, 16, 16, 3.3)},
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = lantern.light_level,
      .ground_content = false,
      .drop = standing,
      .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(3.5), on_rotate({})},
  };
  // The copy is taken before def gets its ceiling settings. What is added to def above this line
  // reaches both forms, what is added below it only the hanging one.
  ItemDef floor = def;
  floor.groups.add({"dig_by_piston", 1});
  floor.inventory_image = floor.wield_image = lantern.texture_inv;
  floor.mesh = "kyr_lanterns_lantern_floor.obj";
  // In a wall-mounted byte 1 means the floor and 0 the ceiling.
  floor.place_byte = 1;
  floor.selection_box = floor.collision_box = {{-0.1875, -0.5, -0.1875, 0.1875, -0.0625, 0.1875},
      {-0.125, -0.0625, -0.125, 0.125, 0.0625, 0.125}, {-0.0625, -0.5, -0.0625, 0.0625, 0.1875, 0.0625}};
  floor.on_place = [standing, hanging](ItemStack& stack, Object placer, const Pointed& pointed) {
    return place_lantern(stack, placer, pointed, standing, hanging);
  };
  floor.fields.add(_doc_items_longdesc(lantern.longdesc));
  // The leading colon allows a name that does not begin with the name of the calling module, which
  // matters when another module registers a lantern.
  register_node(cat(":", standing), floor);

  // Players are not meant to hold this form, so it is kept out of the creative inventory and the
  // help, and has no placing function of its own.
  def.groups.add({"not_in_creative_inventory", 1});
  def.mesh = "kyr_lanterns_lantern_ceiling.obj";
  def.place_byte = 0;
  def.selection_box = def.collision_box = {{-0.1875, 0, -0.1875, 0.1875, 0.4375, 0.1875},
      {-0.125, -0.125, -0.125, 0.125, 0, 0.125}, {-0.0625, -0.5, -0.0625, 0.0625, -0.125, 0.0625}};
  def.fields.add(_doc_items_create_entry(false));
  register_node(cat(":", hanging), def);
}

void add_allowed_non_solid_nodes_floor(Name node) { state->floor.push_back(node); }
void add_allowed_non_solid_nodes_ceiling(Name node) { state->ceiling.push_back(node); }

}  // namespace tarnwick::kyr_lanterns
