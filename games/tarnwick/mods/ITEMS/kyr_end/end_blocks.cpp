// end_blocks.cpp: what the End is made of, its rods of light, and the egg that its dragon leaves.
#include "engine/server/placed_row.h"
#include "doc/doc.h"
#include "kyr_end/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_end {
namespace {

constexpr Name end_stone = "kyr_end:end_stone", end_bricks = "kyr_end:end_bricks",
               purpur_block = "kyr_end:purpur_block", purpur_pillar = "kyr_end:purpur_pillar",
               end_rod = "kyr_end:end_rod", popped = "kyr_end:chorus_fruit_popped";

struct Block {
  Name name;
  const char* description;
  double hardness, blast_resistance;
};
constexpr Block blocks[] = {
    {end_stone, "End Stone", 3, 9},
    {end_bricks, "End Stone Bricks", 3, 9},
    {purpur_block, "Purpur Block", 1.5, 6},
    {purpur_pillar, "Purpur Pillar", 1.5, 6},
};

// Fills one definition per row of the table and then adjusts it for the blocks that differ, so a
// new plain block needs a row and a texture. The texture name is built from the node name:
// substr(8) cuts off the eight characters of "kyr_end:", so that "kyr_end:end_bricks" gives
// "kyr_end_end_bricks.png".
void register_blocks() {
  for (const Block& block : blocks) {
    ItemDef def{
        .description = S(block.description),
        .groups = {{"pickaxey", 1}, {"building_block", 1}, {"material_stone", 1}},
        .sounds = kyr_sounds::node_sound_stone_defaults(),
        .tiles = {Tile(cat("kyr_end_", block.name.str().substr(8), ".png"))},
        .ground_content = block.name == end_stone,
        .fields = {_kyr_hardness(block.hardness), _kyr_blast_resistance(block.blast_resistance),
            _doc_items_longdesc(doc::sub::items::temp::build())},
    };
    // Chorus plants hold on to end stone, so digging it has to check whether a plant beside it has
    // lost its hold. The other blocks of the table bear no plants and need no such check.
    if (block.name == end_stone) def.after_dig = check_detach_chorus_plant;
    if (block.name == purpur_block || block.name == purpur_pillar) def.groups.add({"purpur_block", 1});
    // The pillar has a direction, unlike the rest: its ends and sides differ, the facing in the
    // node's byte says how it lies, and rotate_axis sets that when it is placed. These tiles
    // replace the single one that was built from the name above.
    if (block.name == purpur_pillar) {
      def.tiles = {"kyr_end_purpur_pillar_top.png", "kyr_end_purpur_pillar_top.png", "kyr_end_purpur_pillar.png"};
      def.byte_kind = ByteKind::facing;
      def.on_place = kyr_util::rotate_axis;
      def.fields.add(on_rotate(screwdriver::rotate_3way));
    }
    register_node(block.name, def);
  }
}

struct Dyed {
  Name rod;
  const char *color, *description;
  Name dye;
  const char* texture_tail;
};
// Endings for the texture that register_rods builds. Each one closes the bracket that is opened
// there, so a new ending must close it too. A saturation of -100 takes the colour out, which suits
// white, greys and black.
constexpr const char *pale = "^[hsl:0:-100^[opacity:170)", *tinted = "^[hsl:0:300^[opacity:120)",
                     *pink = "^[hsl:0:300)";
// The colour goes into the texture's multiply step, so it must be a colour name that the engine
// knows. It need not match the dye: the green rod takes dark_green and the lime rod takes green,
// just as grey takes dark_grey and silver takes grey.
constexpr Dyed dyed_rods[] = {
    {"kyr_end:end_rod_white", "white", "White End Rod", "kyr_dye:white", pale},
    {"kyr_end:end_rod_grey", "grey", "Grey End Rod", "kyr_dye:dark_grey", pale},
    {"kyr_end:end_rod_silver", "silver", "Light Grey End Rod", "kyr_dye:grey", pale},
    {"kyr_end:end_rod_black", "black", "Black End Rod", "kyr_dye:black", pale},
    {"kyr_end:end_rod_red", "red", "Red End Rod", "kyr_dye:red", tinted},
    {"kyr_end:end_rod_yellow", "yellow", "Yellow End Rod", "kyr_dye:yellow", tinted},
    {"kyr_end:end_rod_green", "green", "Green End Rod", "kyr_dye:dark_green", tinted},
    {"kyr_end:end_rod_cyan", "cyan", "Cyan End Rod", "kyr_dye:cyan", tinted},
    {"kyr_end:end_rod_blue", "blue", "Blue End Rod", "kyr_dye:blue", tinted},
    {"kyr_end:end_rod_magenta", "magenta", "Magenta End Rod", "kyr_dye:magenta", tinted},
    {"kyr_end:end_rod_orange", "orange", "Orange End Rod", "kyr_dye:orange", tinted},
    {"kyr_end:end_rod_purple", "purple", "Purple End Rod", "kyr_dye:violet", tinted},
    {"kyr_end:end_rod_brown", "brown", "Brown End Rod", "kyr_dye:brown", tinted},
    {"kyr_end:end_rod_pink", "pink", "Pink End Rod", "kyr_dye:pink", pink},
    {"kyr_end:end_rod_lime", "lime", "Lime End Rod", "kyr_dye:green", tinted},
    {"kyr_end:end_rod_lightblue", "lightblue", "Light Blue End Rod", "kyr_dye:lightblue", tinted},
};

void register_rods() {
  constexpr Box shaft{-0.125, -0.5, -0.125, 0.125, 0.5, 0.125};
  ItemDef rod{
      .description = S("End Rod"),
      .groups = {{"dig_immediate", 3}, {"deco_block", 1}, {"destroy_by_lava_flow", 1}, {"end_rod", 1}},
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .on_place = kyr_util::place_away,
      .draw = Draw::mesh,
      .tiles = {"kyr_end_end_rod.png"},
      .mesh = "kyr_end_rod.obj",
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = 14,
      .ground_content = false,
      .selection_box = {shaft},
      .collision_box = {shaft},
      .fields = {_kyr_blast_resistance(0), _doc_items_longdesc(S("End rods are decorative light sources."))},
  };
  register_node(end_rod, rod);

  // From here on the same definition serves for the dyed rods. Just the plain rod, registered
  // above, keeps a help text and an entry of its own; the sixteen others would repeat it.
  rod.fields.remove(_doc_items_longdesc.name);
  rod.fields.add(_doc_items_create_entry(false));
  for (const Dyed& dyed : dyed_rods) {
    rod.description = S(dyed.description);
    rod.tiles = {Tile(cat("kyr_end_end_rod.png^(kyr_end_end_rod.png^[mask:kyr_end_end_rod_mask.png^[multiply:",
        dyed.color, dyed.texture_tail))};
    register_node(dyed.rod, rod);
    // The dyed rods are in the group end_rod as well, because they share the definition, so a rod
    // that has been dyed can be dyed again.
    register_shapeless(dyed.rod, {"group:end_rod", dyed.dye});
  }
}

// The egg

// Whether the way down ends on firm ground. The only egg of a world must not fall into a portal, or for ever.
bool falls_on_ground(Pos pos) {
  std::optional<Node> below;
  // The position moves down before each look, so that after the loop it is the place of the node
  // that ended the fall. A place where no node can be read ends the loop too, and counts as no
  // ground.
  do below = find_node(pos = pos.below());
  while (below && below->name == "air");
  // The node that stops the fall must be solid and must not be one that gives way when something
  // is built there.
  return below && def_at(pos).walkable && !def_at(pos).buildable_to;
}

// It flees to any free place around, and falls from there.
void move_egg(Pos pos, const Node& node, Object puncher) {
  const Node egg = node;
  // In a protected place the egg stays where it is for those who may not build there.
  if (is_protected(pos, puncher.name())) return;
  // The box is 31 nodes wide and deep and 15 high, with the egg in its middle. The egg's own place
  // is not among the results, as it holds no air.
  std::vector<Pos> free = find_nodes(pos - Pos{15, 7, 15}, pos + Pos{15, 7, 15}, {"air"});
  shuffle(free);
  // The list has been shuffled, so the first place that passes is a random one among the good
  // ones, and the columns below the rest need not be walked.
  const auto to = std::ranges::find_if(free, falls_on_ground);
  if (to == free.end()) return;
  // The egg is taken away when its new place is certain. Without one the function has already
  // returned and the egg is still there.
  remove_node(pos);
  set_node(*to, egg);
  // The new place may be in mid-air, so the fall has to be started here.
  check_falling(*to);
}

// From the bottom up, in sixteenths of a node.
struct Ring {
  // Each ring begins at the height where the one below it ends; a gap in the table would show as a
  // gap in the egg.
  int from, to, width;
};
constexpr Ring egg_rings[] = {
    {0, 1, 12}, {1, 5, 16}, {5, 8, 14}, {8, 10, 12}, {10, 12, 10}, {12, 13, 8}, {13, 14, 6}, {14, 15, 4}, {15, 16, 2}};

void register_egg() {
  List<Box> shape{};
  for (const Ring& ring : egg_rings) {
    // The width is halved and turned into nodes at once: 12 sixteenths give 12 / 32 = 0.375 to
    // either side. Heights are moved down by half a node, as boxes are measured from the middle,
    // so 0 becomes -0.5 and 16 becomes 0.5.
    const double half = ring.width / 32.0;
    shape.add({-half, ring.from / 16.0 - 0.5, -half, half, ring.to / 16.0 - 0.5, half});
  }
  register_node("kyr_end:dragon_egg",
      ItemDef{
          .description = S("Dragon Egg"),
          .groups = {{"handy", 1}, {"falling_node", 1}, {"deco_block", 1}, {"not_in_creative_inventory", 1},
              {"dig_by_piston", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .draw = Draw::boxes,
          .tiles = {"kyr_end_dragon_egg.png"},
          .light_passes = true,
          .light_source = 1,
          .ground_content = false,
          .node_box = {Boxes::fixed_, shape},
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
          .on_punch = move_egg,
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(9),
              _doc_items_longdesc(S(
                  "A dragon egg is a decorative item which can be placed. It jumps away from your "
                  "hand. Let it fall onto a "
                  "torch, or push it with a piston, and it drops as an item."))},
      });
}

void register_recipes() {
  const auto square = [](Name item) { return List<List<Name>>{{item, item}, {item, item}}; };
  register_shaped("kyr_end:end_bricks 4", square(end_stone));
  register_shaped("kyr_end:purpur_block 4", square(popped));
  // Two rows of one item: the blaze rod lies above the popped fruit.
  register_shaped("kyr_end:end_rod 4", {{"kyr_mobitems:blaze_rod"}, {popped}});
  kyr_stonecutter::register_recipe(end_stone, end_bricks, 1);
  kyr_stonecutter::register_recipe(purpur_block, purpur_pillar, 1);
}

}  // namespace

void load_end_blocks() {
  register_blocks();
  register_rods();
  register_egg();
  register_recipes();
}

}  // namespace tarnwick::kyr_end
