// roots.cpp: dry roots, roots full of water or mud. Water soaks from one into the next.
#include "kyr_mangrove/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_mangrove {
namespace {

constexpr const char *top = "kyr_mangrove_roots_top.png", *side = "kyr_mangrove_roots_side.png",
                     *water = "kyr_core_water_source_animation.png";
// The word "river" in the second name is more than a label: soak searches a neighbour's name for
// it, so these roots hand on river water and not sea water.
constexpr Name in_sea = "kyr_mangrove:water_logged_roots", in_river = "kyr_mangrove:river_water_logged_roots";

bool is_nether(Pos pos) { return kyr_worlds::pos_to_dimension(pos) == kyr_worlds::nether; }
void hiss(Pos pos) { play_sound({"fire_extinguish_flame", 0.25}, {.pos = Vec(pos), .distance = 16}, true); }

// Serves as on_construct of both wet kinds, so wet roots set down in the nether become dry ones
// with a hiss. The dry roots have no on_construct of their own, so set_node here does not lead
// back into this function.
void dry_in_nether(Pos pos) {
  if (!is_nether(pos)) return;
  hiss(pos);
  set_node(pos, {roots});
}

// Their water stays.
void leave(Pos pos, Name source) {
  // Runs once the wet roots are dug, so the node read here is what stands in their place by then.
  // If that is water already, or the place is in the nether, nothing is set and only the hiss is
  // heard.
  if (group(get_node(pos), "water") || is_nether(pos)) return hiss(pos);
  set_node(pos, {source});
}

// Looks at the four sides in a fixed order, and the first one in the group "water" decides the
// kind. Water that is only above or below leaves the roots dry.
void soak(Pos pos) {
  for (const Pos d : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}}) {
    const Node beside = get_node(pos + d);
    if (!group(beside, "water")) continue;
    // Beside "kyr_mangrove:river_water_logged_roots" the search finds "river" and gives in_river.
    // A name without that word gives in_sea.
    const bool is_river = beside.name.str().find("river") != std::string::npos;
    swap_node(pos, {is_river ? in_river : in_sea});
    return;
  }
}

void register_dry() {
  // The drop grows with the level: level 1 adds one of the roots, level 4 adds four.
  FortuneDrop more{};
  for (int level = 1; level <= 4; ++level) more.levels.add(Drop(cat(roots, " ", level)));
  register_node(roots,
      ItemDef{
          .description = S("Mangrove Roots"),
          .groups = {{"handy", 1}, {"hoey", 1}, {"shearsy", 1}, {"axey", 1}, {"swordy", 1}, {"flammable", 10},
              {"fire_encouragement", 30}, {"fire_flammability", 60}, {"deco_block", 1}, {"compostability", 30}},
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .draw = Draw::allfaces,
          .tiles = {top, top, side},
          .place_byte = 1,
          .light_passes = true,
          .fields = {_doc_items_longdesc(
                         S("Mangrove roots are decorative blocks that form as part of mangrove trees.")),
              _doc_items_hidden(false), _kyr_hardness(0.7), _kyr_blast_resistance(0.7), _kyr_shears_drop(true),
              _kyr_silk_touch_drop(true), _kyr_fortune_drop(more)},
      });
}

void register_wet() {
  Tile surface(water, 16, 16, 5), both_sides = surface;
  both_sides.keep_back = true;
  // One definition serves both wet kinds. It is registered for the sea first, then its tiles and
  // after_dig are replaced for the river, so a change made here reaches both. Its group "water" is
  // what lets wet roots soak dry ones beside them.
  ItemDef def{
      .description = S("water logged mangrove roots"),
      .groups = {{"handy", 1}, {"hoey", 1}, {"water", 4}, {"liquid", 3}, {"puts_out_fire", 1}, {"dig_by_piston", 1},
          {"deco_block", 1}, {"not_in_creative_inventory", 1}},
      .liquids_pointable = true,
      .sounds = kyr_sounds::node_sound_water_defaults(),
      .draw = Draw::allfaces,
      .tiles = {surface},
      .overlay_tiles = {top, top, side},
      .special_tiles = {both_sides},
      .alpha = Alpha::blend,
      .light_passes = true,
      .ground_content = false,
      .drop = roots,
      .on_construct = dry_in_nether,
      .after_dig = [](Pos pos) { leave(pos, "kyr_core:water_source"); },
      .fields = {_doc_items_entry_name(S("water logged mangrove roots")), _doc_items_hidden(false),
          _doc_items_longdesc(cat(S("Mangrove roots are decorative blocks that form as part of mangrove trees."),
              "\n\n", S("Mangrove roots, despite being a full block, can be waterlogged and do not flow water out"),
              "\n\n", S("These cannot be crafted: they only occur where mangrove roots get in contact with water."))),
          _kyr_hardness(-1), _kyr_blast_resistance(100)},
  };
  register_node(in_sea, def);

  // Cuts the first of 16 frames out of the water strip, tints it blue and lays the image over it.
  // The parentheses keep the tint on the water, so the roots hold their own colour.
  const auto still = [](const char* image) {
    return Tile(cat("(", water, "^[verticalframe:16:0^[multiply:#0084FF)^", image));
  };
  def.tiles = {still(top), still(top), still(side)};
  // The name of this source has "river" in it too, so dry roots next to the water left behind turn
  // into the river kind.
  def.after_dig = [](Pos pos) { leave(pos, "kyrx_core:river_water_source"); };
  register_node(in_river, def);
}

void register_muddy() {
  constexpr const char *muddy_top = "kyr_mud.png^kyr_mangrove_roots_top.png",
                       *muddy_side = "kyr_mud.png^kyr_mangrove_roots_side.png";
  register_node("kyr_mangrove:mangrove_mud_roots",
      ItemDef{
          .description = S("Muddy Mangrove Roots"),
          .groups = {{"handy", 1}, {"shovely", 1}, {"axey", 1}, {"building_block", 1}},
          .sounds = kyr_sounds::node_sound_sand_defaults(),
          .tiles = {muddy_top, muddy_top, muddy_side},
          .fields = {_tt_help(S("Crafted with Mud and Mangrove roots")),
              _doc_items_longdesc(S("Muddy Mangrove Roots is a solid block from mangrove swamps.")), _kyr_hardness(0.7),
              _kyr_blast_resistance(0.7)},
      });
  // One row of two: the roots go to the left of the mud.
  register_shaped("kyr_mangrove:mangrove_mud_roots", {{roots, "kyr_mud:mud"}});
}

}  // namespace

void load_roots() {
  register_dry();
  register_wet();
  register_muddy();
  // Wet roots are in the group "water" as well, so they count as neighbours here. A row of dry
  // roots with water at one end is thus soaked one after another.
  register_periodic({
      .label = "Waterlog mangrove roots",
      .nodes = {roots},
      .neighbours = {"group:water"},
      .interval = 5,
      .chance = 5,
      .action = soak,
  });
}

}  // namespace tarnwick::kyr_mangrove
