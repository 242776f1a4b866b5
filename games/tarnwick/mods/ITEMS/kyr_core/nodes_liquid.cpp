// nodes_liquid.cpp: water and lava.
#include "kyr_core/parts.h"

namespace tarnwick::kyr_core {
namespace {

// The surface is seen from below too.
Tile animated(const char* image, double seconds, bool both_sides) {
  // The image is a strip of frames of 16 by 16 pixels. With keep_back the faces seen from behind
  // are drawn as well.
  Tile tile(image, 16, 16, seconds);
  tile.keep_back = both_sides;
  return tile;
}

// What all four nodes have in common.
ItemDef liquid_def(Name source, Name flowing, bool flows, Text animation, double seconds) {
  // The animation of a flowing liquid is cut down to the first of its 64 frames, a still picture
  // for the hand and for the ordinary tile. A source gets an empty wield image here and an
  // animated tile instead.
  const Text first_frame = flows ? Text(cat(animation, "^[verticalframe:64:0")) : Text();
  // The moving surface goes into both special tiles, which liquids are drawn with.
  const Tile surface = animated(animation.c_str(), seconds, true);
  // Both nodes of a liquid name the same source and flowing pair, by which the engine turns one
  // into the other, so the names must match those registered later. Liquids cannot be pointed at
  // or dug, but building into them is allowed.
  return ItemDef{
      .wield_image = first_frame,
      .draw = flows ? Draw::flowing_liquid : Draw::liquid,
      .tiles = {flows ? Tile(first_frame.c_str()) : animated(animation.c_str(), seconds, false)},
      .special_tiles = {surface, surface},
      .byte_kind = flows ? ByteKind::flow_level : ByteKind::none,
      .light_passes = true,
      .walkable = false,
      .pointable = false,
      .diggable = false,
      .buildable_to = true,
      .ground_content = false,
      .liquid = flows ? Liquid::flowing : Liquid::source,
      .liquid_source = source,
      .liquid_flowing = flowing,
      .drowning = 4,
      .drop = nothing,
      .fields = {_kyr_hardness(-1), _kyr_blast_resistance(100)},
  };
}

void take_biome_color(Pos pos) {
  // A colour that is already set stays. If the place calls for index 0, nothing is written, since
  // the byte is 0 already.
  if (get_node(pos).byte) return;
  if (const Node colored = get_water_block_type(pos); colored.byte) swap_node(pos, colored);
}

// Water spreads up to 7 nodes at viscosity 1, against 3 nodes at viscosity 7 for lava. The groups
// are assigned as a whole, so additions for one form have to come after this call.
ItemDef water_def(bool flows, Text animation, double seconds) {
  ItemDef def = liquid_def("kyr_core:water_source", "kyr_core:water_flowing", flows, animation, seconds);
  def.color = "#3F76E4";
  def.alpha = Alpha::blend;
  def.waving = 3;
  def.tint = 0x3C192E59;
  def.viscosity = 1;
  def.liquid_range = 7;
  def.sounds = kyr_sounds::node_sound_water_defaults();
  def.groups = {{"water", 3}, {"liquid", 3}, {"puts_out_fire", 1}, {"not_in_creative_inventory", 1}, {"freezes", 1},
      {"dig_by_piston", 1}};
  return def;
}

void register_water() {
  ItemDef flowing = water_def(true, "kyr_core_water_flow_animation.png", 1.5);
  flowing.description = S("Flowing Water");
  flowing.groups.set("melt_around", 1);
  flowing.fields.add(_doc_items_create_entry(false));
  register_node("kyr_core:water_flowing", flowing);

  ItemDef source = water_def(false, "kyr_core_water_source_animation.png", 3.0);
  source.description = S("Water Source");
  source.groups.set("water_palette", 1);
  // Only the source can carry a biome colour. In flowing water the byte is taken up by the flow
  // level, so that form keeps the fixed colour from water_def.
  source.byte_kind = ByteKind::color;
  source.palette = "kyr_core_palette_water.png";
  source.on_construct = take_biome_color;
  source.fields.add(_doc_items_entry_name(S("Water")));
  source.fields.add(_doc_items_hidden(false));
  source.fields.add(_doc_items_longdesc(cat(
      S("Water fills the oceans and wells up from some springs. It is easy to "
        "swim in, but come up for breath in time."),
      "\n\n", S("Where water and lava meet, one of them hardens:"), "\n",
      S("• Water directly above a lava source or right beside it turns the lava into obsidian."), "\n",
      S("• Flowing water that touches flowing lava from above or from the side turns the lava into cobblestone."), "\n",
      S("• Water directly below lava turns into stone."))));
  register_node("kyr_core:water_source", source);
}

ItemDef lava_def(bool flows, Text animation, double seconds) {
  ItemDef def = liquid_def("kyr_core:lava_source", "kyr_core:lava_flowing", flows, animation, seconds);
  def.alpha = Alpha::opaque;
  def.tint = 0xF5D0490A;
  def.light_source = 14;
  def.viscosity = 7;
  def.liquid_range = 3;
  // Lava sources do not renew: two of them side by side make no third one between them.
  def.renewable = false;
  def.damage_per_second = 8;
  def.sounds = kyr_sounds::node_sound_lava_defaults();
  def.groups = {{"lava", 3}, {"liquid", 2}, {"destroys_items", 1}, {"not_in_creative_inventory", 1},
      {"dig_by_piston", 1}, {"set_on_fire", 15}};
  return def;
}

void register_lava() {
  ItemDef flowing = lava_def(true, "kyr_core_lava_flow_animation.png", 6.6);
  flowing.description = S("Flowing Lava");
  flowing.fields.add(_doc_items_create_entry(false));
  register_node("kyr_core:lava_flowing", flowing);

  ItemDef source = lava_def(false, "kyr_core_lava_source_animation.png", 3.0);
  source.description = S("Lava Source");
  // The particles below find their nodes by this group, which flowing lava does not have.
  source.groups.set("lava_source", 1);
  source.groups.set("fire_damage", 1);
  // An absent setting counts as true. Here it decides only whether the help text mentions fire.
  const bool burns = settings().flag("enable_fire", true);
  source.fields.add(_doc_items_entry_name(S("Lava")));
  source.fields.add(_doc_items_longdesc(cat(
      S("Lava is hot. It hurts a lot, and it is hard to get out of: keep away from it."), "\n",
      burns ? S("A lava source sets fire to a couple of air blocks above when they're next to a flammable block.")
            : Text(),
      "\n\n", S("Where lava and water meet, one of them hardens:"), "\n",
      S("• A lava source directly below water or right beside it turns into obsidian."), "\n",
      S("• Flowing lava that touches flowing water from below or from the side turns into cobblestone."), "\n",
      S("• Lava directly above water turns the water into stone."))));
  register_node("kyr_core:lava_source", source);
}

// Where water has flowed, new sources have no colour yet, and old ones may have the colour of another biome.
void color_waters(const std::vector<Pos>& changed) {
  // Each change is looked at with its 26 neighbours. Two changes side by side share 18 of their 27
  // positions, so the same water is often found more than once.
  std::vector<Pos> waters;
  for (Pos pos : changed)
    for (Pos water : find_nodes(pos - Pos{1, 1, 1}, pos + Pos{1, 1, 1}, {"group:water_palette"}))
      waters.push_back(water);
  // std::unique drops only equal neighbours, so the list has to be sorted first. After that each
  // water is looked up once.
  std::sort(waters.begin(), waters.end());
  waters.erase(std::unique(waters.begin(), waters.end()), waters.end());
  // The bytes are compared, not just tested for 0, so a wrong old colour is replaced, even by
  // index 0, and water that is already right is not written again.
  for (Pos water : waters)
    if (const Node colored = get_water_block_type(water); colored.byte != get_node(water).byte)
      set_node(water, colored);
}

// A glowing drop leaps out of the lava and is gone where it falls.
void throw_droplet(Pos lava) {
  // This runs some time after the lava was chosen, and by then the source may have hardened or
  // been taken away.
  if (!group(get_node(lava), "lava_source")) return;
  // The start is at most 7/16 from the centre, inside the node, and just under its top at 0.5. At
  // an upward speed of 5 the drop rises about 1.27 nodes and is back at its starting height after
  // about one second, well within its life of 2.5.
  add_particle({
      .pos = Vec(lava) + Vec{random_int(-7, 7) / 16.0, 0.45, random_int(-7, 7) / 16.0},
      .velocity = Vec{random_int(-3, 3) / 10.0, random_int(4, 7), random_int(-3, 3) / 10.0},
      .acceleration = Vec{0, -9.81, 0},
      .life = 2.5,
      .size = random_int(20, 30) / 10.0,
      .collides = true,
      .vanishes = true,
      .texture = "kyr_particles_lava.png",
      .glow = 14,
  });
}

}  // namespace

void load_nodes_liquid() {
  register_water();
  register_lava();
  on_liquids.add(color_waters);
  // Any other value of the setting, or none, means that the periodic work is not registered at all
  // and costs nothing.
  if (settings().text("kyr_node_particles") == "full")
    register_periodic({
        .label = "Lava particles",
        .nodes = {"group:lava_source"},
        .interval = 8,
        .chance = 20,
        .action =
            [](Pos pos) {
              // The delay is anything from 0 to 8 seconds, as long as the interval, so the drops
              // of one round are spread over the time until the next instead of leaping all at
              // once. Lava covered by anything but air throws none.
              if (node_name(pos.above()) == "air") after(random_int(0, 800) * 0.01, [pos] { throw_droplet(pos); });
            },
    });
}

}  // namespace tarnwick::kyr_core
