// gourds.cpp: stems that grow a block beside them and bend towards it. When it is taken away they grow the next one.
#include "kyr_farming/parts.h"

namespace tarnwick::kyr_farming {
namespace {

// Where the gourd lies, and the facing that it gets.
struct Side { const char* suffix; Pos to; int facing; };
constexpr Side sides[] = {{"_r", {1, 0, 0}, 3}, {"_l", {-1, 0, 0}, 1}, {"_t", {0, 0, 1}, 2}, {"_b", {0, 0, -1}, 0}};

constexpr const char* tint = "^[colorize:#FFA800:127";

void grow_gourd(Pos stem, const std::string& connected, Name gourd) {
  if (light_at(stem, 0.5).value_or(0) < 9) return;
  const Side& side = sides[random_int(0, 3)];
  const Pos pos = stem + side.to, floor = pos.below();
  const Node ground = get_node(floor);
  const ItemDef* ground_def = find_item(ground.name);
  if (node_name(pos) != "air" || !ground_def || !ground_def->walkable || !lucky(stem)) return;
  swap_node(stem, {connected + side.suffix});
  set_node(pos, {gourd, item_def(gourd).byte_kind == ByteKind::facing ? side.facing : 0});
  if (group(ground, "dirtifies_below_solid")) set_node(floor, {"kyr_core:dirt"});
}

// A thin upright plane; its image is turned so that the stem always bends towards the gourd.
ItemDef connected_def(const Gourd& gourd, const Side& side) {
  const bool along_x = side.to.x != 0;
  const Tile image = gourd.connected_texture, mirrored = cat(gourd.connected_texture, "^[transformFX"), blank = "blank.png";
  const Tile& positive = side.to.x > 0 || side.to.z < 0 ? image : mirrored;  // on the face towards +z or +x
  const Tile& negative = side.to.x > 0 || side.to.z < 0 ? mirrored : image;
  const Vec to = side.to;
  return {
      .groups = {{"dig_immediate", 3}, {"not_in_creative_inventory", 1}, {"plant", 1}, {"attached_node", 1}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}},
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::boxes,
      .tiles = along_x ? List<Tile>{blank, blank, blank, blank, positive, negative} : List<Tile>{blank, blank, positive, negative, blank, blank},
      .alpha = Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .node_box = along_x ? Boxes{{-0.5, -0.5, 0, 0.5, 0.5, 0}} : Boxes{{0, -0.5, -0.5, 0, 0.5, 0.5}},
      .selection_box = {{to.x < 0 ? -0.5 : -0.1, -0.5, to.z < 0 ? -0.5 : -0.1, to.x > 0 ? 0.5 : 0.1, 0.2, to.z > 0 ? 0.5 : 0.1}},
      .drop = gourd.stem_drop,
      .fields = {_kyr_blast_resistance(0), _doc_items_create_entry(false)},
  };
}

ItemDef stem_def(Text description, Text image, double top) {
  ItemDef def = crop_def(description, image, top);
  def.groups.set("dig_by_piston", 0);
  def.byte_kind = ByteKind::none;
  def.place_byte = {};
  def.selection_box = {{-0.15, -0.5, -0.15, 0.15, top, 0.15}};
  return def;
}

}  // namespace

Handler<void(Pos, const Node&)> straighten_stems(Name stem, const std::string& connected) {
  return [stem, connected](Pos gourd) {
    for (const Side& side : sides)
      if (const Pos pos = gourd - side.to; node_name(pos) == Name(connected + side.suffix)) swap_node(pos, {stem});
  };
}

void add_gourd(const Gourd& gourd) {
  const std::string connected = gourd.connected_stem;
  ItemDef block = gourd.gourd_def;
  if (!block.after_destruct) block.after_destruct = straighten_stems(gourd.stem, connected);
  register_node(gourd.gourd, block);

  ItemDef stem = gourd.stem_def;
  stem.drop = gourd.stem_drop;
  register_node(gourd.stem, stem);
  count_as(gourd.stem, gourd.stem);
  for (const Side& side : sides) {
    const Name name = connected + side.suffix;
    register_node(name, connected_def(gourd, side));
    count_as(name, gourd.stem);
    doc::add_entry_alias("nodes", gourd.stem, "nodes", name);
  }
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
  ItemDef def = stem_def(description, cat(image, tint), 0.5);
  const Text name = S(gourd);
  def.fields.add(_doc_items_longdesc(S("A mature @1 stem attempts to grow a @1 at one of its four adjacent blocks. A @1 can only grow on top of farmland, dirt or a grass block. When a "
                                       "@1 is next to a @1 stem, the stem immediately bends and connects to the @1. A connected stem can't grow another @1. As soon all @1s around "
                                       "the stem have been removed, it loses the connection and is ready to grow another @1.", name)));
  return def;
}

void register_stem(const Stem& stem) {
  // From green to yellow in eight steps, the last one being the mature stem.
  const auto color = [](int stage) {
    constexpr int from[] = {0x2E, 0x9D, 0x2E}, to[] = {0xFF, 0xA8, 0x00};
    const double mix = (stage - 1) / 7.0;
    std::uint32_t rgb = 0xFF;
    for (int i = 0; i < 3; ++i) rgb = rgb << 8 | static_cast<std::uint32_t>(std::lround((1 - mix) * from[i] + mix * to[i]));
    return color_text(rgb);
  };
  std::vector<Name> stages;
  for (int s = 1; s <= 7; ++s) {
    const Name name = cat(stem.stage_name, s);
    const Text image = cat("([combine:16x16:0,", (8 - s) * 2, "=", stem.image, ")^[colorize:", color(s), ":127");
    ItemDef def = stem_def(S(cat(plain_text(stem.entry_name), " (Stage @1)").c_str(), s), image, -0.5 + s / 8.0);
    def.drop = stem.drop;
    def.fields.add(_on_bone_meal(feeds(stem.identifier, 2, 5)));
    if (s == 1) {
      def.fields.add(_doc_items_entry_name(stem.entry_name));
      def.fields.add(_doc_items_longdesc(stem.longdesc));
    } else {
      def.fields.add(_doc_items_create_entry(false));
      doc::add_entry_alias("nodes", stages[0], "nodes", name);
    }
    register_node(name, def);
    stages.push_back(name);
  }
  add_plant({stem.identifier, stem.full_grown, stages, stem.interval, 35});
}

}  // namespace tarnwick::kyr_farming
