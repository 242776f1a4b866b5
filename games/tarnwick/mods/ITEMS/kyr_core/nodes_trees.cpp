// nodes_trees.cpp: the blocks of wood species, ours and those of other modules, and how leaves lose their hold.
#include "doc/doc.h"
#include "kyr_core/parts.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_core {
namespace {

constexpr int trunk_reach = 6;  // leaves live that near to a trunk, on each axis

// Blocks are named after the module that loads now.
std::string own_name(const std::string& subname) { return cat(loading_module(), ":", subname); }

// A trunk, or with the kind "bark" what shows bark on every side.
ItemDef log_def(Name kind, Text description, Text longdesc, List<Tile> tiles) {
  // The kind is itself a group, and that decides more than looks: update_leaves searches for
  // "group:tree", so a log of the kind "tree" keeps leaves alive and one of the kind "bark"
  // doesn't.
  ItemDef def{
      .description = description,
      .groups = {{"handy", 1}, {"axey", 1}, {kind, 1}, {"flammable", 2}, {"building_block", 1}, {"material_wood", 1},
          {"fire_encouragement", 5}, {"fire_flammability", 5}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .on_place = kyr_util::rotate_axis,
      .tiles = tiles,
      .byte_kind = ByteKind::facing,
      .ground_content = false,
      .fields = {_doc_items_longdesc(longdesc), _kyr_hardness(2), _kyr_blast_resistance(2)},
  };
  if (kind == "tree") def.fields.add(_doc_items_hidden(false));
  def.fields.add(on_rotate(screwdriver::rotate_3way));
  return def;
}

// Four logs in a square give three blocks of bark.
void register_bark_recipe(Name log, Name bark) { register_shaped(cat(bark, " 3"), {{log, log}, {log, log}}); }

// With more fortune come more saplings, sticks and apples, but for a few odd steps.
Drop leaves_drop(const Leaves& leaves, std::size_t fortune) {
  // Both tables are indexed by fortune directly, so it must lie between 0 and 4. Each number means
  // one in so many.
  constexpr double stick_rarity[] = {50, 45, 30, 35, 10}, apple_rarity[] = {200, 180, 160, 120, 40};
  // A list shorter than the fortune levels repeats its last value: with {20, 16, 12, 10}, fortune
  // 4 is cut to index 3 and gives 10. The list must not be empty, because size() - 1 would then
  // wrap round to a huge index.
  const double sapling_rarity = leaves.sapling_rarities[std::min(fortune, leaves.sapling_rarities.size() - 1)];
  List<DropEntry> drops{{{leaves.sapling}, sapling_rarity}, {{"kyr_core:stick 1"}, stick_rarity[fortune]},
      {{"kyr_core:stick 2"}, stick_rarity[fortune]}};
  if (leaves.drop_apples) drops.add({{"kyr_core:apple"}, apple_rarity[fortune]});
  // The 1 limits the drop to one entry, so the sapling, tried first, comes before sticks and
  // apples.
  return {1, drops};
}

void take_biome_color(Pos pos) {
  // A byte other than zero is a colour already chosen, so it is kept.
  if (get_node(pos).byte) return;
  // swap_node doesn't run on_construct, which is this very function; set_node would call it again.
  // When the biome gives colour 0 there is nothing to change.
  if (const Node colored = get_foliage_block_type(pos); colored.byte) swap_node(pos, colored);
}

bool sapling_may_stand(Pos pos) {
  // pos is where the sapling would stand, so the soil to judge is one node lower.
  const Node soil = get_node(pos.below());
  return group(soil, "grass_block") == 1 ||
         matches(soil.name,
             {"kyr_core:podzol", "kyr_core:podzol_snow", "kyr_core:dirt", "kyr_core:mycelium", "kyr_core:coarse_dirt"});
}

// The dice come first: in 45 of 100 cases growth is tried at all. The result is true just when
// grow_sapling succeeds too, and it goes back to the bone meal handler.
bool feed_sapling(Pos pos) { return random_int(1, 100) <= 45 && grow_sapling(pos, get_node(pos)); }

}  // namespace

// Registers a trunk and its bark block, the latter under the same name with "_bark" added. It must
// run while the owning module loads, because own_name takes the prefix from there.
void register_tree_trunk(const std::string& subname, Text description_trunk, Text description_bark, Text longdesc,
    Text tile_inner, Text tile_bark, Name stripped_variant) {
  const Tile inner = tile_inner.c_str(), bark = tile_bark.c_str();
  // The tiles are top, bottom and sides; the last one covers the remaining faces.
  ItemDef trunk = log_def("tree", description_trunk, longdesc, {inner, inner, bark});
  // This runs when the trunk is already gone, so the search in update_leaves no longer finds it
  // among the trunks that hold leaves.
  trunk.after_destruct = update_leaves;
  trunk.fields.add(_kyr_stripped_variant(stripped_variant));
  ItemDef block = log_def(
      "bark", description_bark, S("This is a decorative block surrounded by the bark of a tree trunk."), {bark});
  // Relies on register_stripped_trunk using the same suffix: for "kyr_core:stripped_oak" the bark
  // points to "kyr_core:stripped_oak_bark".
  block.fields.add(_kyr_stripped_variant(cat(stripped_variant, "_bark")));

  const Name name = own_name(subname), bark_name = own_name(subname + "_bark");
  register_node(name, trunk);
  register_node(bark_name, block);
  register_bark_recipe(name, bark_name);
}

// These logs have no after_destruct, so taking one away never makes leaves decay. Being of the
// kind "tree", they still hold the leaves near them when another trunk goes.
void register_stripped_trunk(const std::string& subname, Text description_trunk, Text description_bark, Text longdesc,
    Text longdesc_bark, Text tile_inner, Text tile_bark) {
  const Tile inner = tile_inner.c_str(), bark = tile_bark.c_str();
  const Name name = own_name(subname), bark_name = own_name(subname + "_bark");
  register_node(name, log_def("tree", description_trunk, longdesc, {inner, inner, bark}));
  register_node(bark_name, log_def("bark", description_bark, longdesc_bark, {bark}));
  register_bark_recipe(name, bark_name);
}

void register_wooden_planks(const std::string& subname, Text description, List<Tile> tiles) {
  register_node(own_name(subname),
      ItemDef{
          .description = description,
          .groups = {{"handy", 1}, {"axey", 1}, {"flammable", 3}, {"wood", 1}, {"building_block", 1},
              {"material_wood", 1}, {"fire_encouragement", 5}, {"fire_flammability", 20}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = tiles,
          .ground_content = false,
          .fields = {_doc_items_longdesc(doc::sub::items::temp::build()), _doc_items_hidden(false), _kyr_hardness(2),
              _kyr_blast_resistance(3)},
      });
}

// Registers two nodes from one definition: the living leaves and, with "_orphan" added to the
// name, the decaying ones. update_leaves finds the second by that suffix, so both have to keep it.
void register_leaves(const std::string& subname, const Leaves& leaves) {
  const Name name = own_name(subname);
  // The plain drop is fortune 0, and the fortune list starts at level 1, so its first entry is
  // leaves_drop(leaves, 1). The byte stores a colour only when there is a palette. The player mark
  // hangs on after_place, which set_node doesn't run, so leaves set by code stay unmarked and can
  // decay.
  ItemDef def{
      .description = leaves.description,
      .groups = {{"handy", 1}, {"hoey", 1}, {"shearsy", 1}, {"swordy", 1}, {"dig_by_piston", 1}, {"flammable", 2},
          {"fire_encouragement", 30}, {"fire_flammability", 60}, {"leaves", 1}, {"deco_block", 1},
          {"compostability", 30}},
      .palette = leaves.palette,
      .color = leaves.color,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::allfaces,
      .tiles = leaves.tiles,
      .waving = 2,
      .byte_kind = leaves.palette.empty() ? ByteKind::none : ByteKind::color,
      .light_passes = true,
      .ground_content = false,
      .drop = leaves_drop(leaves, 0),
      .on_construct = take_biome_color,
      .after_place = make_player_leaves,
      .fields = {_doc_items_longdesc(leaves.longdesc), _doc_items_hidden(false), _kyr_hardness(0.2),
          _kyr_blast_resistance(0.2),
          _kyr_fortune_drop(FortuneDrop{
              .levels = {leaves_drop(leaves, 1), leaves_drop(leaves, 2), leaves_drop(leaves, 3),
                  leaves_drop(leaves, 4)},
          }),
          _kyr_shears_drop(true), _kyr_silk_touch_drop(true)},
  };
  // The group is left out altogether for species with a fixed colour.
  if (leaves.foliage_palette) def.groups.set("foliage_palette", leaves.foliage_palette);
  register_node(name, def);

  // From here on def describes the orphan. These changes must follow the registration above, or
  // the living leaves would carry them too.
  def.groups.set("not_in_creative_inventory", 1);
  // Orphans remain in the group "leaves", so searches for leaves still return them; this mark
  // tells them apart, and update_leaves skips them by it.
  def.groups.set("orphan_leaves", 1);
  def.fields.add(_doc_items_create_entry(false));
  // Shears and silk touch give the living leaves here, so the orphan block doesn't reach the
  // inventory that way.
  def.fields.set(_kyr_shears_drop({name}));
  def.fields.set(_kyr_silk_touch_drop({name}));
  register_node(own_name(subname + "_orphan"), def);
}

void register_sapling(
    const std::string& subname, Text description, Text longdesc, Text tooltip, Text texture, Box selection_box) {
  // An empty tooltip is replaced by the general one about soil and light; any other text stands
  // alone and has to repeat that line if it is wanted. A new sapling starts at stage 0 in its
  // metadata, and bone meal feeds the node that is pointed at.
  register_node(own_name(subname),
      ItemDef{
          .description = description,
          .groups = {{"plant", 1}, {"sapling", 1}, {"non_mycelium_plant", 1}, {"attached_node", 1}, {"deco_block", 1},
              {"dig_immediate", 3}, {"dig_by_water", 1}, {"dig_by_piston", 1}, {"destroy_by_lava_flow", 1},
              {"compostability", 30}},
          .inventory_image = texture,
          .wield_image = texture,
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .placement_prediction = Text(""),
          .on_place = kyr_util::generate_on_place_plant_function(sapling_may_stand),
          .draw = Draw::plant,
          .tiles = {texture.c_str()},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .selection_box = {selection_box},
          .on_construct = [](Pos pos) { meta(pos).set("stage", 0); },
          .fields = {_doc_items_longdesc(longdesc), _doc_items_hidden(false),
              _tt_help(tooltip.empty() ? S("Needs soil and light to grow") : tooltip), _kyr_hardness(0),
              _kyr_blast_resistance(0),
              _on_bone_meal([](ItemStack&, Object, const Pointed& pointed) { return feed_sapling(pointed.under); })},
      });
}

// Leaves without a trunk near them begin to decay, unless somebody has put them there.
void update_leaves(Pos pos, const Node&) {
  // pos is the place where a trunk has just been removed.
  constexpr Pos reach{trunk_reach, trunk_reach, trunk_reach};
  // Leaves are searched up to 6 nodes away, and each may be held by a trunk 6 nodes beyond that,
  // so trunks are needed up to 12 away. A leaf at x + 6, say, is kept by a trunk at x + 12. They
  // are collected once and then compared with each leaf.
  const std::vector<Pos> trunks = find_nodes(pos - reach * 2, pos + reach * 2, {"group:tree"});
  const auto is_held = [&](Pos leaf) {
    return std::any_of(trunks.begin(), trunks.end(), [&](Pos trunk) {
      const Pos d = trunk - leaf;
      // The largest difference on any axis counts, so the reach is a cube and not a sphere: an
      // offset of (6, 6, -6) is still held, (7, 0, 0) isn't. What lies between leaf and trunk
      // doesn't matter.
      return std::max({std::abs(d.x), std::abs(d.y), std::abs(d.z)}) <= trunk_reach;
    });
  };
  // Leaves further off can't have been held by the lost trunk, so they are left alone even if no
  // trunk is near them. The result is grouped by node name, which lets the name checks run once
  // per species instead of once per leaf.
  for (const auto& [leaves, places] : find_nodes_by_name(pos - reach, pos + reach, {"group:leaves"})) {
    const Name orphan = cat(leaves, "_orphan");
    // Leaves that are orphans already need nothing, and a species that registered no orphan node
    // can't be turned into one.
    if (group(leaves, "orphan_leaves") == 1 || !find_item(orphan)) continue;
    // Leaves with the player mark stay even when no trunk holds them. For the others set_node runs
    // on_construct, so the orphan looks up its biome colour afresh.
    for (Pos leaf : places)
      if (!is_held(leaf) && !(has_meta(leaf) && meta(leaf).whole("player_leaves") == 1)) set_node(leaf, {orphan});
  }
}

// update_leaves compares with exactly this key and value.
void make_player_leaves(Pos pos) { meta(pos).set("player_leaves", 1); }

namespace {

// One row for each call of register_tree_trunk; the texts are plain English and pass through S()
// when they are registered.
struct Trunk {
  const char *subname, *trunk, *bark, *longdesc, *inner, *side;
  // Written out in full because it doesn't follow from subname: "darktree" belongs to
  // "stripped_dark_oak". It must match a subname in stripped_trunks.
  Name stripped;
};
constexpr Trunk trunks[] = {
    {"tree", "Oak Wood", "Oak Bark", "The trunk of an oak tree.", "default_tree_top.png", "default_tree.png",
        "kyr_core:stripped_oak"},
    {"darktree", "Dark Oak Wood", "Dark Oak Bark", "The trunk of a dark oak tree.", "kyr_core_log_big_oak_top.png",
        "kyr_core_log_big_oak.png", "kyr_core:stripped_dark_oak"},
    {"acaciatree", "Acacia Wood", "Acacia Bark", "The trunk of an acacia.", "default_acacia_tree_top.png",
        "default_acacia_tree.png", "kyr_core:stripped_acacia"},
    {"sprucetree", "Spruce Wood", "Spruce Bark", "The trunk of a spruce tree.", "kyr_core_log_spruce_top.png",
        "kyr_core_log_spruce.png", "kyr_core:stripped_spruce"},
    {"birchtree", "Birch Wood", "Birch Bark", "The trunk of a birch tree.", "kyr_core_log_birch_top.png",
        "kyr_core_log_birch.png", "kyr_core:stripped_birch"},
    {"jungletree", "Jungle Wood", "Jungle Bark", "The trunk of a jungle tree.", "default_jungletree_top.png",
        "default_jungletree.png", "kyr_core:stripped_jungle"},
};

struct StrippedTrunk {
  // Here bark is the description of the node whose name ends in "_bark", which players see as
  // "Stripped ... Wood".
  const char *subname, *trunk, *bark, *longdesc, *longdesc_bark;
};
constexpr StrippedTrunk stripped_trunks[] = {
    {"stripped_oak", "Stripped Oak Log", "Stripped Oak Wood", "The stripped trunk of an oak tree.",
        "The stripped wood of an oak tree."},
    {"stripped_acacia", "Stripped Acacia Log", "Stripped Acacia Wood", "The stripped trunk of an acacia tree.",
        "The stripped wood of an acacia tree."},
    {"stripped_dark_oak", "Stripped Dark Oak Log", "Stripped Dark Oak Wood", "The stripped trunk of a dark oak tree.",
        "The stripped wood of a dark oak tree."},
    {"stripped_birch", "Stripped Birch Log", "Stripped Birch Wood", "The stripped trunk of a birch tree.",
        "The stripped wood of a birch tree."},
    {"stripped_spruce", "Stripped Spruce Log", "Stripped Spruce Wood", "The stripped trunk of a spruce tree.",
        "The stripped wood of a spruce tree."},
    {"stripped_jungle", "Stripped Jungle Log", "Stripped Jungle Wood", "The stripped trunk of a jungle tree.",
        "The stripped wood of a jungle tree."},
};

struct Planks {
  const char *subname, *description, *texture;
};
constexpr Planks planks[] = {
    {"wood", "Oak Wood Planks", "default_wood.png"},
    {"darkwood", "Dark Oak Wood Planks", "kyr_core_planks_big_oak.png"},
    {"junglewood", "Jungle Wood Planks", "default_junglewood.png"},
    {"sprucewood", "Spruce Wood Planks", "kyr_core_planks_spruce.png"},
    {"acaciawood", "Acacia Wood Planks", "default_acacia_wood.png"},
    {"birchwood", "Birch Wood Planks", "kyr_core_planks_birch.png"},
};

constexpr const char *only_four = "2×2 saplings required", *large_with_four = "2×2 saplings = large tree";
// Sixteenths of a node.
struct Sapling {
  // second_tip may be null, which means that the general tooltip is enough.
  const char *subname, *description, *second_tip, *texture;
  // Both are measured from the middle of the node, so a top of 8 reaches its upper edge.
  int half_width, top;
  const char* longdesc;
};
constexpr Sapling saplings[] = {
    {"sapling", "Oak Sapling", nullptr, "default_sapling.png", 5, 8,
        "On soil and in the light, this sapling grows into an oak after some time."},
    {"darksapling", "Dark Oak Sapling", only_four, "kyr_core_sapling_big_oak.png", 5, 7,
        "Dark oaks only grow from four saplings that stand in a 2×2 square, on soil and in the light. A lone sapling "
        "never grows."},
    {"junglesapling", "Jungle Sapling", large_with_four, "default_junglesapling.png", 5, 8,
        "On soil and in the light, this sapling grows into a jungle tree after some time. Four of them in a 2×2 square "
        "grow into a huge one."},
    {"acaciasapling", "Acacia Sapling", nullptr, "default_acacia_sapling.png", 5, 4,
        "On soil and in the light, this sapling grows into an acacia after some time."},
    {"sprucesapling", "Spruce Sapling", large_with_four, "kyr_core_sapling_spruce.png", 4, 8,
        "On soil and in the light, this sapling grows into a spruce after some time. Four of them in a 2×2 square grow "
        "into a huge one."},
    {"birchsapling", "Birch Sapling", nullptr, "kyr_core_sapling_birch.png", 4, 8,
        "On soil and in the light, this sapling grows into a birch after some time."},
};

struct LeavesRow {
  const char *subname, *description, *longdesc, *texture, *color;
  // Decides two things together: whether the leaves get the foliage palette and whether they join
  // the group "foliage_palette".
  bool by_biome;
  Name sapling;
  bool apples;
  // Rows may give four values; the fifth is then zero, which load_nodes_trees takes as absent and
  // not as a rarity.
  double rarities[5];
};
constexpr LeavesRow all_leaves[] = {
    // name, description, help, texture, colour, by biome, sapling, apples, a sapling in so many by fortune
    {"leaves", "Oak Leaves", "Oak leaves are grown from oak trees.", "default_leaves.png", "#48B518", true,
        "kyr_core:sapling", true, {20, 16, 12, 10}},
    {"darkleaves", "Dark Oak Leaves", "Dark oak leaves are grown from dark oak trees.", "kyr_core_leaves_big_oak.png",
        "#48B518", true, "kyr_core:darksapling", true, {20, 16, 12, 10}},
    {"jungleleaves", "Jungle Leaves", "Jungle leaves are grown from jungle trees.", "default_jungleleaves.png",
        "#48B518", true, "kyr_core:junglesapling", false, {40, 26, 32, 24, 10}},
    {"acacialeaves", "Acacia Leaves", "Acacia leaves are grown from acacia trees.", "default_acacia_leaves.png",
        "#48B518", true, "kyr_core:acaciasapling", false, {20, 16, 12, 10}},
    {"spruceleaves", "Spruce Leaves", "Spruce leaves are grown from spruce trees.", "kyr_core_leaves_spruce.png",
        "#619961", false, "kyr_core:sprucesapling", false, {20, 16, 12, 10}},
    {"birchleaves", "Birch Leaves", "Birch leaves are grown from birch trees.", "kyr_core_leaves_birch.png", "#80A755",
        false, "kyr_core:birchsapling", false, {20, 16, 12, 10}},
};

}  // namespace

// Trunks refer to their stripped variants by name before the loop below registers those. The
// tables also spell out "kyr_core:" in places, so this has to run while that module loads, or
// own_name would build names that don't match.
void load_nodes_trees() {
  for (const Trunk& t : trunks)
    register_tree_trunk(t.subname, S(t.trunk), S(t.bark), S(t.longdesc), t.inner, t.side, t.stripped);
  // Texture names come from the subname: "stripped_oak" gives "kyr_core_stripped_oak_top.png" and
  // "kyr_core_stripped_oak_side.png". A new row needs files named that way.
  for (const StrippedTrunk& t : stripped_trunks)
    register_stripped_trunk(t.subname, S(t.trunk), S(t.bark), S(t.longdesc), S(t.longdesc_bark),
        cat("kyr_core_", t.subname, "_top.png"), cat("kyr_core_", t.subname, "_side.png"));
  for (const Planks& p : planks) register_wooden_planks(p.subname, S(p.description), {p.texture});
  for (const Sapling& s : saplings) {
    // A half width of 5 gives 0.3125, so the box is ten sixteenths wide. It starts at the floor,
    // -0.5; the acacia's top of 4 ends at 0.25 and makes it three quarters of a node high.
    const double side = s.half_width / 16.0;
    // The general line is put in front because a tooltip that isn't empty replaces the default in
    // register_sapling. Without a second line the text stays empty and the default applies.
    const Text tip = s.second_tip ? Text(cat(S("Needs soil and light to grow"), "\n", S(s.second_tip))) : Text();
    register_sapling(
        s.subname, S(s.description), S(s.longdesc), tip, s.texture, {-side, -0.5, -side, side, s.top / 16.0, side});
  }
  // The length passed for the rarities leaves out a zero in fifth place. Otherwise leaves_drop
  // would use 0 as the rarity at fortune 4 instead of repeating the fourth value.
  for (const LeavesRow& l : all_leaves)
    register_leaves(l.subname,
        {
            .description = S(l.description),
            .longdesc = S(l.longdesc),
            .tiles = {l.texture},
            .color = l.color,
            .palette = l.by_biome ? "kyr_core_palette_foliage.png" : "",
            .sapling = l.sapling,
            .drop_apples = l.apples,
            .sapling_rarities = List<double>(l.rarities, l.rarities[4] ? 5 : 4),
            .foliage_palette = l.by_biome,
        });
  // Nodes and items stored under these names are read as ours.
  register_alias("default:acacia_tree", "kyr_core:acaciatree");
  register_alias("default:acacia_leaves", "kyr_core:acacialeaves");
}

}  // namespace tarnwick::kyr_core
