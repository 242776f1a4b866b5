// soil.cpp: farmland is watered by rain and by what stands or flows near it, dries, and turns back into dirt.
#include "kyr_farming/parts.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_farming {
namespace {

// Registers dry and wet farmland and a periodic action that moves a node between dry, wet and
// dirt. hydrate keeps no record besides the node's own name, so drying goes one step per run: wet
// to dry, and dry to dirt at a later one. The first check that settles the matter ends the run.
constexpr Name dry = "kyr_farming:soil", wet = "kyr_farming:soil_wet", dirt = "kyr_core:dirt";

void hydrate(Pos pos, const Node& soil) {
  // Writes only on a real change and carries the node's byte over.
  const auto becomes = [&](Name name) {
    if (name != soil.name) set_node(pos, {name, soil.byte});
  };
  const auto above = find_node(pos.above());
  // Comes before rain and water, so covered farmland turns to dirt even where it would be wet.
  if (above && group(*above, "solid")) return becomes(dirt);
  if (kyr_weather::rain::raining() && settings().flag("weather_allow_abm", true) && kyr_weather::is_outdoor(pos))
    return becomes(wet);
  int water = 0;
  bool all_loaded = true;
  // Nine by two by nine nodes: four to each side, at the farmland's height and one above, as its
  // long description says. Places that aren't loaded show up as "ignore", so that is searched for
  // too.
  for (const auto& [name, places] :
      find_nodes_by_name(pos - Pos{4, 0, 4}, pos + Pos{4, 1, 4}, {"group:water", "ignore"}))
    if (name == "ignore") all_loaded = all_loaded && places.empty();
    else water += static_cast<int>(places.size());
  // One water node is enough, even if part of the area isn't loaded. Without water, an unloaded
  // part leaves the answer open, so nothing changes. A plant above keeps dry farmland from turning
  // to dirt.
  if (water) becomes(wet);
  else if (!all_loaded) return;
  else if (soil.name == wet) becomes(dry);
  else if (!above || !group(*above, "plant")) becomes(dirt);
}

}  // namespace

void load_soil() {
  // The top is at 0.4375, a sixteenth below that of a full node.
  const Box box{-0.5, -0.5, -0.5, 0.5, 7.0 / 16, 0.5};
  ItemDef def{
      .description = S("Farmland"),
      .groups = {{"handy", 1}, {"shovely", 1}, {"dirtifies_below_solid", 1}, {"dirtifier", 1}, {"soil", 2},
          {"soil_sapling", 1}, {"deco_block", 1}},
      .sounds = kyr_sounds::node_sound_dirt_defaults(),
      .draw = Draw::boxes,
      .tiles = {"kyr_farming_farmland_dry.png", "default_dirt.png"},
      .light_passes = true,
      .node_box = {box},
      .drop = dirt,
      .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6),
          _tt_help(cat(S("Surface for crops"), "\n", S("Can become wet"))),
          _doc_items_longdesc(S(
              "Farmland is used for farming, a necessary surface to plant crops. It is created when a hoe is used on "
              "dirt or a similar block. Plants are able to grow on farmland, but slowly. Farmland will become "
              "hydrated farmland (on which plants grow faster) when it rains or a water source is nearby: up to four "
              "blocks away, and at the height of the farmland or one higher. This block "
              "will turn back to dirt when a solid block appears above it or a piston arm extends above it."))},
  };
  // def is used again for the wet kind: shape, sounds, drop and hardness carry over, and what
  // differs is set below.
  register_node(dry, def);
  def.description = S("Hydrated Farmland");
  // Replaces the whole list, so groups common to both kinds are repeated.
  def.groups = {{"handy", 1}, {"shovely", 1}, {"not_in_creative_inventory", 1}, {"dirtifies_below_solid", 1},
      {"dirtifier", 1}, {"soil", 3}, {"soil_sapling", 1}};
  def.tiles = {"kyr_farming_farmland_wet.png", "default_dirt.png"};
  def.fields.remove("_tt_help");
  def.fields.set(_doc_items_longdesc(S(
      "Hydrated farmland is used in farming, this is where you can plant and grow some plants. It is created when "
      "farmland is under rain or near water. Without water, this block will dry out eventually. This block will turn "
      "back to dirt when a solid block appears above it or a piston arm extends above it.")));
  register_node(wet, def);
  register_periodic({
      .label = "Farmland hydration",
      .nodes = {dry, wet},
      .interval = 2.73,
      .chance = 25.0,
      .action = hydrate,
  });
}

}  // namespace tarnwick::kyr_farming
