// gourds.cpp: stems that grow a block beside them and bend towards it. When it is taken away they grow the next one.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

// Where the gourd lies, and the facing that it gets.
struct Side {
  // Added to the name of the connected stem; straighten_stems tells by it which way a stem is
  // bent.
  const char* suffix;
  Pos to;
  int facing;
};
constexpr Side sides[] = {{"_r", {1, 0, 0}, 3}, {"_l", {-1, 0, 0}, 1}, {"_t", {0, 0, 1}, 2}, {"_b", {0, 0, -1}, 0}};

constexpr Rgb green{0x2E, 0x9D, 0x2E}, yellow{0xFF, 0xA8, 0x00};
constexpr const char* tint = "^[colorize:#FFA800:127";  // of the full-grown stem: the same yellow

void grow_gourd(Pos stem, const std::string& connected, Name gourd) {
  // This is the light at noon, so a stem under open sky grows at night too. Where no light is
  // known it counts as 0.
  if (light_at(stem, 0.5).value_or(0) < 9) return;
  // One side is tried per call, and a blocked one ends the attempt. A stem with a single free side
  // therefore succeeds at most one time in four.
  const Side& side = sides[random_int(0, 3)];
  const Pos pos = stem + side.to, floor = pos.below();
  const Node ground = get_node(floor);
  const ItemDef* ground_def = find_item(ground.name);
  if (node_name(pos) != "air" || !ground_def || !ground_def->walkable || !lucky(stem)) return;
  swap_node(stem, {connected + side.suffix});
  // The facing is written just for gourds whose byte means one; for others the byte stays 0.
  set_node(pos, {gourd, item_def(gourd).byte_kind == ByteKind::facing ? side.facing : 0});
  if (group(ground, "dirtifies_below_solid")) set_node(floor, {"kyr_core:dirt"});
}

// A thin upright plane; its image is turned so that the stem always bends towards the gourd.
ItemDef connected_def(const Gourd& gourd, const Side& side) {
  // The plane runs along the line from stem to gourd. Tiles come in the order top, bottom, +x, -x,
  // +z, -z, so a plane along x shows its image on the last two and one along z on the middle two.
  // The back needs the mirrored image, or the stem would bend away from the gourd when seen from
  // there.
  const bool along_x = side.to.x != 0;
  const Tile image = gourd.connected_texture, mirrored = cat(gourd.connected_texture, "^[transformFX"),
             blank = "blank.png";
  const Tile& positive = side.to.x > 0 || side.to.z < 0 ? image : mirrored;  // on the face towards +z or +x
  const Tile& negative = side.to.x > 0 || side.to.z < 0 ? mirrored : image;
  const Vec to = side.to;
  return {
      .short_description = gourd.stem_def.description,
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"plant", 1}, {"attached_node", 1},
          {"dig_by_water", 1}, {"dig_by_piston", 1}, {"destroy_by_lava_flow", 1}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::boxes,
      .tiles = along_x ? List<Tile>{blank, blank, blank, blank, positive, negative}
                       : List<Tile>{blank, blank, positive, negative, blank, blank},
      .alpha = Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .node_box = along_x ? Boxes{{-0.5, -0.5, 0, 0.5, 0.5, 0}} : Boxes{{0, -0.5, -0.5, 0, 0.5, 0.5}},
      .selection_box = {{to.x < 0 ? -0.5 : -0.1, -0.5, to.z < 0 ? -0.5 : -0.1, to.x > 0 ? 0.5 : 0.1, 0.2,
          to.z > 0 ? 0.5 : 0.1}},
      .drop = gourd.stem_drop,
      .fields = {ripens_into(gourd.gourd), _kyr_blast_resistance(0), _doc_items_create_entry(false)},
  };
}

ItemDef stem_def(Text description, Text image, double top) {
  return plant_def(description, image, {-0.15, -0.5, -0.15, 0.15, top, 0.15});
}

// The full-grown stem: what its own definition leaves open is as with other stems.
ItemDef completed(ItemDef stem, const Drop& drop) {
  const ItemDef usual = stem_def(stem.description, stem.inventory_image, 0.5);
  // A cube is what a definition has when it says nothing, so it is taken as left open. The lines
  // below do likewise with empty groups and sounds and with a drop of the node itself, whereas
  // both kinds of passing light are set in any case.
  if (stem.draw == Draw::cube) stem.draw = usual.draw;
  if (!stem.walkable.given()) stem.walkable = false;
  if (!stem.selection_box.kind) stem.selection_box = usual.selection_box;
  if (!stem.groups.size()) stem.groups = usual.groups;
  if (stem.sounds.dug.name.empty() && stem.sounds.footstep.name.empty()) stem.sounds = usual.sounds;
  if (stem.drop.kind == Drop::itself) stem.drop = drop;
  stem.light_passes = true;
  stem.sunlight_passes = true;
  return stem;
}

}  // namespace

// Looks from the removed gourd back to the four places where its stem could be. For a gourd at x
// 5, a stem at x 4 must have the suffix "_r"; one that is bent towards another gourd has another
// suffix and stays. The names are captured by value, because the handler runs long after this
// call.
Handler<void(Pos, const Node&)> straighten_stems(Name stem, const std::string& connected) {
  return [stem, connected](Pos gourd) {
    for (const Side& side : sides)
      if (const Pos pos = gourd - side.to; node_name(pos) == Name(connected + side.suffix)) swap_node(pos, {stem});
  };
}

void add_gourd(const Gourd& gourd) {
  const std::string connected = gourd.connected_stem;
  ItemDef block = gourd.gourd_def;
  // A gourd that brings its own handler keeps it, and then that handler has to straighten the
  // stems.
  if (!block.after_destruct) block.after_destruct = straighten_stems(gourd.stem, connected);
  register_node(gourd.gourd, block);

  ItemDef stem = completed(gourd.stem_def, gourd.stem_drop);
  stem.fields.add(ripens_into(gourd.gourd));
  register_node(gourd.stem, stem);
  count_as(gourd.stem, gourd.stem);
  for (const Side& side : sides) {
    const Name name = connected + side.suffix;
    register_node(name, connected_def(gourd, side));
    // Connected stems count as the straight one, and their help entries lead to it, so the four
    // shapes appear as one plant.
    count_as(name, gourd.stem);
    doc::add_entry_alias("nodes", gourd.stem, "nodes", name);
  }
  // No growth means no periodic action, and the division by the factor below never meets a zero.
  // With a factor of 2, an interval of 30 becomes 15.
  if (growth_factor() <= 0) return;
  register_periodic({
      .label = cat("Grow gourd stem to gourd (", gourd.stem, " → ", gourd.gourd, ")"),
      .nodes = {gourd.stem},
      .neighbours = {"air"},
      .interval = gourd.interval / growth_factor(),
      .chance = static_cast<double>(gourd.chance),
      .action = [connected, name = gourd.gourd](Pos pos) { grow_gourd(pos, connected, name); },
  });
}

Drop seeds_of_stem(Name seeds) { return Drop(1, {{{seeds}, 6}, {{cat(seeds, " 2")}, 31}, {{cat(seeds, " 3")}, 125}}); }

ItemDef mature_stem_def(Text description, const char* gourd, Text image) {
  const Text grown = cat(image, tint);
  return {
      .description = description,
      .inventory_image = grown,
      .wield_image = grown,
      .tiles = {grown},
      .fields = {_doc_items_longdesc(S(
          "A mature @1 stem attempts to grow a @1 at one of its four adjacent blocks. A @1 grows on top of any solid "
          "block: on farmland, dirt or grass, but also on stone or a chest. When a @1 is next to a @1 stem, the stem "
          "immediately bends and connects to the @1. A connected stem can't grow another @1. As soon as all @1s around "
          "the stem have been removed, it loses the connection and is ready to grow another @1.",
          S(gourd)))},
  };
}

void register_stem(const Stem& stem) {
  constexpr int steps = 8;  // the last one is the full-grown stem
  std::vector<Name> stages;
  for (int step = 1; step < steps; ++step) stages.push_back(cat(stem.stage_name, step));
  register_stages(stages, stem.full_grown, stem.entry_name, stem.longdesc, [&stem](int step) {
    const std::string color = stem_color(green, yellow, step, steps);
    // The picture is pushed down so that just its top shows: by 14 of 16 pixels at step 1 and by 2
    // at step 7. The selection box grows with it, from -0.5 + 1 / 8 = -0.375 to 0.375.
    const Text image = cat("([combine:16x16:0,", (steps - step) * 2, "=", stem.image, ")^[colorize:", color, ":127");
    ItemDef def = stem_def(S(cat(plain_text(stem.entry_name), " (Stage @1)").c_str(), step), image, -0.5 + step / 8.0);
    def.drop = stem.drop;
    def.fields.add(_on_bone_meal(feeds(stem.identifier, 2, 5)));
    return def;
  });
  add_plant({stem.identifier, stem.full_grown, stages, stem.interval, 35});
}

std::string stem_color(const Rgb& startcolor, const Rgb& endcolor, int step, int step_count) {
  // Runs from 0 at step 1 to 1 at the last step, so there must be at least two steps. At step 4 of
  // 8 it is 3 / 7, which turns a red of 46 on the way to 255 into 136.
  const double mix = (step - 1.0) / (step_count - 1);
  // Rounds to the nearest whole value, and the limits keep a step outside the range from spilling
  // into the neighbouring channel.
  const auto channel = [mix](int from, int to) {
    return static_cast<std::uint32_t>(std::clamp(std::lround((1 - mix) * from + mix * to), 0L, 255L));
  };
  constexpr std::uint32_t opaque = 0xFF000000;
  return color_text(
      opaque | channel(startcolor.r, endcolor.r) << 16 | channel(startcolor.g, endcolor.g) << 8 |
      channel(startcolor.b, endcolor.b));
}

}  // namespace tarnwick::kyr_farming
