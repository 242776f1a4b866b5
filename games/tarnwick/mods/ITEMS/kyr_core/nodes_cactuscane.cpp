// nodes_cactuscane.cpp: cactus and sugar cane. How they grow is in world_rules.cpp.
#include "engine/defs/harm.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_core/parts.h"
#include "kyr_minecarts/kyr_minecarts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_core {
namespace {

// Defines the two column plants, cactus and sugar cane, and the rules by which a player may put
// them down. Each definition hands its test of the ground to generate_on_place_plant_function,
// whose result becomes the on_place handler. The other helpers are hooks in the definitions: a
// cane takes its grass colour when it is constructed, and the cactus gives the minecart mod a
// handler for carts passing at its side. Nothing here is active until load_nodes_cactuscane has
// registered both nodes.
constexpr double px = 1 / 16.0;
// The body is 14/16 wide, as 7 * px is 0.4375 on either side of the centre, and as high as the
// whole node. It serves both as the first drawn box and as the selection box, so the spikes cannot
// be pointed at.
constexpr Box cactus_body{-7 * px, -0.5, -7 * px, 7 * px, 0.5, 7 * px};

// The sand group has to be exactly 1, so a node with another rating in that group is refused. A
// cactus below is accepted whatever stands beneath it, which means that this test sets no limit on
// height.
bool cactus_may_stand(Pos pos) {
  const Node soil = get_node(pos.below());
  return soil.name == "kyr_core:cactus" || group(soil, "sand") == 1;
}

// On other canes, or beside water at the height of the soil or of the cane itself.
bool cane_may_stand(Pos pos) {
  const Pos below = pos.below();
  const Node soil = get_node(below);
  // A cane below is enough without any search for water, so the upper canes of a stack can stand
  // higher than the water reaches.
  if (soil.name == "kyr_core:reeds") return true;
  // The cell the cane would fill must not hold liquid itself: canes stand beside water, not in it.
  if (!group(soil, "soil_sugarcane") || def_at(pos).liquid != Liquid::none) return false;
  // The box is two layers of 3 by 3. For a cane at 0,5,0 it runs from -1,4,-1 to 1,5,1, so water
  // at a diagonal counts as well, and frosted ice counts like water.
  return count_nodes(below - Pos{1, 0, 1}, below + Pos{1, 1, 1}, {"group:water", "group:frosted_ice"}) > 0;
}

// The byte is an index into the grass palette. One that is already set is kept, which also stops a
// second round should set_node construct the cane anew. Index 0 needs no write, since the byte is
// 0 at that point.
void take_biome_color(Pos pos) {
  if (get_node(pos).byte) return;
  if (const int color = kyr_util::get_palette_indexes_from_pos(pos).grass) set_node(pos, {"kyr_core:reeds", color});
}

// What it carried falls on the other side of the track: the cactus would destroy it.
void break_cart(Pos cactus, Object, Pos, Pos rail, kyr_minecarts::CartData& cart) {
  // The difference points from the cactus to the rail. With the rail one node along x, the offset
  // is 1,0,0 times 1.5 plus 1 upwards, that is 1.5,1,0, clear of the cactus.
  constexpr double away = 1.5, up = 1;
  kyr_minecarts::kill_cart(cart, {}, Vec(rail - cactus) * away + Vec{0, up, 0});
}

}  // namespace

void load_nodes_cactuscane() {
  // The four spike boxes have no thickness: each is a plane lying on a face of the body and
  // reaching out to the full width of the node, and the clipped alpha cuts out its empty pixels.
  // The collision box ends at 7/16, a sixteenth below the drawn top, so what stands on a cactus
  // reaches into its node.
  register_node("kyr_core:cactus",
      ItemDef{
          .description = S("Cactus"),
          .groups = {{"handy", 1}, {"attached_node", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"plant", 1},
              {"rover_takable", 1}, {"compostability", 50}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .placement_prediction = Text(""),
          .on_place = kyr_util::generate_on_place_plant_function(cactus_may_stand),
          .draw = Draw::boxes,
          .tiles = {"kyr_core_cactus_top.png", "kyr_core_cactus_bottom.png", "kyr_core_cactus_side.png"},
          .alpha = Alpha::clip,
          .light_passes = true,
          .sunlight_passes = true,
          .node_box =
              {
                  cactus_body,
                  // Spikes
                  {-0.5, -0.5, -7 * px, 0.5, 0.5, -7 * px},
                  {-0.5, -0.5, 7 * px, 0.5, 0.5, 7 * px},
                  {-7 * px, -0.5, -0.5, -7 * px, 0.5, 0.5},
                  {7 * px, -0.5, -0.5, 7 * px, 0.5, 0.5},
              },
          .selection_box = {cactus_body},
          .collision_box = {{-7 * px, -0.5, -7 * px, 7 * px, 7 * px, 7 * px}},
          .fields = {_tt_help(cat(S("Grows on sand"), "\n",
                         colored(kyr_colors::YELLOW, S("Contact damage: @1 per half second", 1)))),
              _doc_items_longdesc(S(
                  "Cacti grow in dry places, above all in deserts. On sand and red sand they slowly grow up to 3 "
                  "blocks high. Whatever lives and touches a cactus loses 1 HP every half second. When one of its "
                  "blocks breaks, all cactus blocks above it break too. Minecarts that pass beside one break.")),
              _doc_items_usagehelp(S("A cactus can only be placed on top of another cactus or any sand.")),
              hurts_within(0.98), _kyr_hardness(0.4), _kyr_blast_resistance(0.4),
              kyr_minecarts::_kyr_minecarts_on_enter_side(break_cart)},
      });

  // The whole byte is the palette index that take_biome_color fills in.
  register_node("kyr_core:reeds",
      ItemDef{
          .description = S("Sugar Canes"),
          .groups = {{"dig_immediate", 3}, {"craftitem", 1}, {"deco_block", 1}, {"dig_by_piston", 1}, {"plant", 1},
              {"non_mycelium_plant", 1}, {"compostability", 50}, {"grass_palette", 1}},
          .inventory_image = "kyr_core_reeds.png",
          .wield_image = "kyr_core_reeds.png",
          .palette = "kyr_core_palette_grass.png",
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .placement_prediction = Text(""),
          .on_place = kyr_util::generate_on_place_plant_function(cane_may_stand),
          .draw = Draw::plant,
          .tiles = {"kyr_core_papyrus.png"},
          .byte_kind = ByteKind::color,
          .light_passes = true,
          .walkable = false,
          .selection_box = {{-6 * px, -0.5, -6 * px, 6 * px, 0.5, 6 * px}},
          .drop = "kyr_core:reeds",
          .on_construct = take_biome_color,
          .fields = {_tt_help(S("Grows on sand or dirt next to water")),
              _doc_items_longdesc(S(
                  "Sugar canes are used in crafting. Next to water they slowly grow up to 3 blocks "
                  "high, on grass blocks, dirt, sand, red sand, podzol and coarse dirt. When one of "
                  "them breaks, all canes above it break too.")),
              _doc_items_usagehelp(S(
                  "Sugar canes can only be placed on top of other sugar canes and on top of blocks on "
                  "which they would grow.")),
              _kyr_hardness(0), _kyr_blast_resistance(0)},
      });
}

}  // namespace tarnwick::kyr_core
