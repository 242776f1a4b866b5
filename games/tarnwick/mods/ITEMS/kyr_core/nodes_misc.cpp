// nodes_misc.cpp: bone, slime, cobweb and dead bush.
#include "corvels_mvps/corvels_mvps.h"
#include "kyr_core/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_core {
namespace {

// Registers bone block, slime block, cobweb and dead bush, and then has the technical nodes
// loaded. Most of it is plain definitions, but slime also takes part in piston movement. When a
// slime block is moved, its sticky rule asks sticky_neighbours which of the six nodes around it
// come along, and that in turn uses piston_direction to treat retracted pistons apart. The
// function takes the node that does not stick as a parameter, so it is not tied to slime.
void register_bone_block() {
  ItemDef def{
      .description = S("Bone Block"),
      .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = {"kyr_core_bone_block_top.png", "kyr_core_bone_block_top.png", "kyr_core_bone_block_side.png"},
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2),
          _doc_items_longdesc(S("Bone blocks are decorative blocks and a compact storage of bone meal."))},
  };
  def.fields.add(on_rotate(screwdriver::rotate_3way));
  register_node("kyr_core:bone_block", def);
}

// Where a retracted piston pushes; nothing for all other nodes.
std::optional<Pos> piston_direction(const Node& node) {
  // The order follows the rotation in the byte, so it must not be changed. Byte 5 gives 5 % 4 = 1,
  // which pushes towards lower x. Pistons facing up or down are nodes of their own and ignore the
  // byte.
  constexpr Pos sideways[] = {{0, 0, -1}, {-1, 0, 0}, {0, 0, 1}, {1, 0, 0}};
  if (matches(node.name, {"corvels_pistons:piston_normal_off", "corvels_pistons:piston_sticky_off"}))
    return sideways[node.byte % 4];
  if (matches(node.name, {"corvels_pistons:piston_up_normal_off", "corvels_pistons:piston_up_sticky_off"}))
    return Pos{0, 1, 0};
  if (matches(node.name, {"corvels_pistons:piston_down_normal_off", "corvels_pistons:piston_down_sticky_off"}))
    return Pos{0, -1, 0};
  return {};
}

void register_slime_block() {
  // A small cube is drawn inside the full one and shows through the blended outer faces. The value
  // -100 takes away the whole of the fall damage.
  register_node("kyr_core:slimeblock",
      ItemDef{
          .description = S("Slime Block"),
          .groups = {{"dig_immediate", 3}, {"bouncy", 80}, {"fall_damage_add_percent", -100}, {"deco_block", 1}},
          .sounds =
              {
                  .footstep = {"slimenodes_step", 0.3},
                  .dug = {"slimenodes_dug", 0.6},
                  .place = {"slimenodes_place", 0.6},
              },
          .draw = Draw::boxes,
          .tiles = {"kyr_core_slime.png"},
          .alpha = Alpha::blend,
          .light_passes = true,
          .ground_content = false,
          .node_box = {{-0.25, -0.25, -0.25, 0.25, 0.25, 0.25}, {-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .fields = {_kyr_hardness(0), _kyr_blast_resistance(0),
              corvel::mvps_sticky([](Pos slime, const Node&, std::optional<Pos> piston) {
                // Honey is passed as the node that slips, so slime does not drag along honey
                // beside it.
                return sticky_neighbours(slime, piston, "kyr_honey:honey_block");
              }),
              _doc_items_longdesc(S("Slime blocks are very bouncy and prevent fall damage."))},
      });
}

// Whoever is inside moves as through a very thick liquid.
void register_cobweb() {
  // Walkable is off so that one can enter at all; the slowing then comes from liquid_movement
  // together with the resistance of 14.
  register_node("kyr_core:cobweb",
      ItemDef{
          .description = S("Cobweb"),
          .groups = {{"swordy_cobweb", 1}, {"shearsy_cobweb", 1}, {"fake_liquid", 1}, {"disable_jump", 1},
              {"deco_block", 1}, {"dig_by_piston", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}},
          .inventory_image = "kyr_core_web.png",
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .draw = Draw::plant,
          .tiles = {"kyr_core_web.png"},
          .visual_scale = 1.1,
          .byte_kind = ByteKind::degrees,
          .light_passes = true,
          .walkable = false,
          .move_resistance = 14,
          .liquid_movement = true,
          .drop = "kyr_mobitems:string",
          .fields = {_kyr_hardness(4), _kyr_blast_resistance(4), _kyr_shears_drop(true),
              _tt_help(S("Slows down movement")),
              _doc_items_longdesc(S("Cobwebs can be walked through, but significantly slow you down."))},
      });
}

// At most one of the two drops is given. They are tried in order at one in two each, which makes
// two sticks in half of the cases, one stick in a quarter and nothing in the rest.
void register_dead_bush() {
  register_node("kyr_core:deadbush",
      ItemDef{
          .description = S("Dead Bush"),
          .groups = {{"handy", 1}, {"shearsy", 1}, {"flammable", 3}, {"attached_node", 1}, {"plant", 1},
              {"non_mycelium_plant", 1}, {"dig_by_piston", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1},
              {"deco_block", 1}, {"fire_encouragement", 60}, {"fire_flammability", 100}},
          .inventory_image = "default_dry_shrub.png",
          .wield_image = "default_dry_shrub.png",
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .draw = Draw::plant,
          .tiles = {"default_dry_shrub.png"},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .buildable_to = true,
          .selection_box = {{-0.3125, -0.5, -0.3125, 0.3125, 0.0625, 0.3125}},
          .drop = Drop(1, {{{"kyr_core:stick 2"}, 2}, {{"kyr_core:stick 1"}, 2}}),
          .fields = {_kyr_hardness(0), _kyr_blast_resistance(0), _kyr_shears_drop(true), _doc_items_hidden(false),
              _doc_items_longdesc(S("Dead bushes are small plants of dry areas. They can be harvested for sticks."))},
      });
  register_fuel("kyr_core:deadbush", 5);
}

}  // namespace

// Gives the positions that move along with the block, at most one for each side, so none appears
// twice. The piston is the one at work, if there is one; slips names the node that does not stick
// to this block.
corvel::Sticky sticky_neighbours(Pos block, std::optional<Pos> piston, Name slips) {
  corvel::Sticky taken;
  for (const Pos side : {Pos{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}, {0, -1, 0}, {0, 1, 0}}) {
    const Pos pos = block + side;
    const Node node = load_node(pos);
    // Empty and unloaded places, the slipping node and nodes marked as unsticky stay behind.
    if (matches(node.name, {"air", "ignore", slips}) || corvel::mvps_unsticky(node.name)) continue;
    if (const auto direction = piston_direction(node)) {
      // A piston whose pushing face touches the block is not pulled along. With the block at
      // 0,0,0, a piston at -1,0,0 that pushes towards higher x points right at it and is left out.
      if (pos + *direction == block) continue;
      // The block touches the working piston somewhere other than at its pushing face, and a
      // piston cannot move itself. What was gathered so far is dropped, and the flag tells the
      // caller so. Without a working piston the comparison is false, as an empty optional equals
      // no position.
      if (pos == piston) return {{}, true};
    }
    // Other retracted pistons that do not point at the block get here too and move like ordinary
    // nodes.
    taken.positions.push_back(pos);
  }
  return taken;
}

void load_nodes_misc() {
  register_bone_block();
  register_slime_block();
  register_cobweb();
  register_dead_bush();
  load_technical_nodes();
}

}  // namespace tarnwick::kyr_core
