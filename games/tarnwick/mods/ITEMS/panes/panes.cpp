// panes.cpp: a pane stands flat while it is alone, at an end or in a row, and has arms at corners and crossings.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "panes/panes.h"

namespace tarnwick::panes {
namespace {

// The order matters to update_pane: opposite sides lie two apart, 0 and 2 along z, 1 and 3 along
// x, and the index of a side also yields the byte of a flat pane that reaches towards it.
constexpr Pos sides[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};

// Callers need not look first, as update_pane passes over whatever is no pane. One round of four
// is enough: a pane joins by the name and groups of its neighbours, and both forms are in the
// group "pane", so a neighbour that changes its form changes nothing further out.
void update_around(Pos pos) {
  for (const Pos side : sides) update_pane(pos + side);
}

// The plain one speaks for itself in the help, the yellow one for all stained ones.
struct Glass {
  const char *suffix, *description;
  Name block;
};
constexpr Glass glasses[] = {
    {"_natural", "Glass Pane", "kyr_core:glass"},
    {"_red", "Red Stained Glass Pane", "kyr_core:glass_red"},
    {"_green", "Green Stained Glass Pane", "kyr_core:glass_green"},
    {"_blue", "Blue Stained Glass Pane", "kyr_core:glass_blue"},
    {"_light_blue", "Light Blue Stained Glass Pane", "kyr_core:glass_light_blue"},
    {"_black", "Black Stained Glass Pane", "kyr_core:glass_black"},
    {"_white", "White Stained Glass Pane", "kyr_core:glass_white"},
    {"_yellow", "Yellow Stained Glass Pane", "kyr_core:glass_yellow"},
    {"_brown", "Brown Stained Glass Pane", "kyr_core:glass_brown"},
    {"_orange", "Orange Stained Glass Pane", "kyr_core:glass_orange"},
    {"_pink", "Pink Stained Glass Pane", "kyr_core:glass_pink"},
    {"_gray", "Grey Stained Glass Pane", "kyr_core:glass_gray"},
    {"_lime", "Lime Stained Glass Pane", "kyr_core:glass_lime"},
    {"_silver", "Light Grey Stained Glass Pane", "kyr_core:glass_silver"},
    {"_magenta", "Magenta Stained Glass Pane", "kyr_core:glass_magenta"},
    {"_purple", "Purple Stained Glass Pane", "kyr_core:glass_purple"},
    {"_cyan", "Cyan Stained Glass Pane", "kyr_core:glass_cyan"},
};

void register_glass(const Glass& glass) {
  const std::string_view suffix = glass.suffix;
  const bool plain = suffix == "_natural", yellow = suffix == "_yellow";
  // The plain texture does not follow the naming pattern of the coloured ones, though its top
  // texture does.
  const Text texture = plain ? Text("default_glass.png") : Text(cat("kyr_core_glass", suffix, ".png"));
  const Name b = glass.block;
  Pane pane{
      .description = S(glass.description),
      .no_entry = !plain && !yellow,
      .textures = {texture, texture, cat("panes_top_glass", suffix, ".png")},
      .inventory_image = texture,
      .wield_image = texture,
      .use_texture_alpha = Alpha::blend,
      .groups = {{"handy", 1}, {"material_glass", 1}},
      .drop = nothing,
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .recipe = {{b, b, b}, {b, b, b}},
      .blast_resistance = 0.3,
      .hardness = 0.3,
      .silk_touch = true,
  };
  if (plain)
    pane.longdesc =
        S("Glass panes are thin layers of glass which neatly connect to their neighbors as you build them.");
  if (yellow) {
    pane.entry_name = S("Stained Glass Pane");
    pane.longdesc = S(
        "Stained glass panes are thin layers of stained glass which neatly connect to their neighbors as "
        "you build them. They come in many different colors.");
  }
  const std::string name = cat("pane", suffix);
  register_pane(name, pane);
  // These colours have no help entry of their own, so both of their forms lead to the yellow one.
  // For the plain and the yellow glass, register_pane links the form with arms to the flat one
  // instead.
  if (pane.no_entry)
    for (const char* form : {"", "_flat"})
      doc::add_entry_alias("nodes", "panes:pane_yellow_flat", "nodes", cat("panes:", name, form));
}

void load() {
  on_place.add([](Pos pos, const Node& placed) {
    if (group(placed, "pane")) {
      update_pane(pos);
      update_around(pos);
    }
  });
  // The dug place holds no pane any more, so only the panes around it can need another form.
  on_dig.add([](Pos pos, const Node& old) {
    if (group(old, "pane")) update_around(pos);
  });
  corvel::on_mvps_move.add([](const std::vector<corvel::MovedNode>& pushed) {
    // A pushed pane leaves a gap at its old place and joins others at the new one, so the
    // neighbours of both places are fitted again, and the pane itself where it now stands.
    for (const corvel::MovedNode& node : pushed) {
      if (!group(node.node, "pane")) continue;
      update_around(node.oldpos);
      update_pane(node.pos);
      update_around(node.pos);
    }
  });
  constexpr Name i = "kyr_core:iron_ingot";
  register_pane("bar",
      {
          .description = S("Iron Bars"),
          .longdesc = S("Iron bars neatly connect to their neighbors as you build them."),
          .textures = {"panes_pane_iron.png", "panes_pane_iron.png", "panes_top_iron.png"},
          .inventory_image = "panes_pane_iron.png",
          .wield_image = "panes_pane_iron.png",
          .use_texture_alpha = Alpha::clip,
          .groups = {{"pickaxey", 1}},
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .recipe = {{i, i, i}, {i, i, i}},
          .blast_resistance = 6,
          .hardness = 5,
      });
  for (const Glass& glass : glasses) register_glass(glass);
}

const Module module{"panes", {.needs = {"corvels_mvps", "kyr_core", "kyr_sounds", "doc"}}, load};

}  // namespace

// Both forms grow out of one definition: def first gets what they share, plate is copied from it
// and becomes the flat form, and def then goes on to become the form with arms. A line moved
// across that copy changes which form it applies to.
void register_pane(const std::string& name, const Pane& pane) {
  // Half the thickness: a pane reaches from -1/32 to 1/32 and so is 1/16 of a node thick.
  constexpr double s = 1.0 / 32;
  const Name connected = cat("panes:", name), flat = cat(connected, "_flat");
  const auto& [side, bottom, top] = pane.textures;
  // The numbered names, such as "panes:bar_15", all resolve to the flat form.
  for (int i = 1; i <= 15; ++i) register_alias(cat(connected, "_", i), flat);

  ItemDef def{
      .groups = pane.groups,
      .sounds = pane.sounds,
      .draw = Draw::boxes,
      .tiles = {top, bottom, side},
      .alpha = pane.use_texture_alpha,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = pane.drop.kind == Drop::itself ? Drop(flat) : pane.drop,
      .fields = {_kyr_hardness(pane.hardness), _kyr_blast_resistance(pane.blast_resistance)},
  };
  // Without this group neither the callbacks in load nor update_pane would take the node for a
  // pane.
  def.groups.set("pane", 1);
  if (pane.silk_touch) def.fields.add(_kyr_silk_touch_drop({Text(flat)}));

  ItemDef plate = def;
  plate.description = pane.description;
  plate.inventory_image = pane.inventory_image;
  plate.wield_image = pane.wield_image;
  plate.groups.set("deco_block", 1);
  plate.byte_kind = ByteKind::facing;
  // At byte 0 the plate runs along x and is thin along z; update_pane relies on this when it picks
  // a byte.
  plate.node_box = plate.selection_box = {{-0.5, -0.5, -s, 0.5, 0.5, s}};
  plate.connect_sides = {"left", "right"};
  if (pane.no_entry) plate.fields.add(_doc_items_create_entry(false));
  if (!pane.entry_name.empty()) plate.fields.add(_doc_items_entry_name(pane.entry_name));
  if (!pane.longdesc.empty()) plate.fields.add(_doc_items_longdesc(pane.longdesc));
  if (!pane.usagehelp.empty()) plate.fields.add(_doc_items_usagehelp(pane.usagehelp));
  register_node(cat(":", flat), plate);

  def.short_description = pane.description;
  // Players hold and place the flat form; this one only comes about through update_pane, so it
  // stays out of the inventory and below gets no help entry.
  def.groups.set("not_in_creative_inventory", 1);
  def.node_box = Boxes(Boxes::connected, {{-s, -0.5, -s, s, 0.5, s}});
  // These run -z, -x, +z, +x, unlike the table of sides above, and fill the entries 2 to 5 of the
  // connected box. Each begins at the face of the middle post, 1/32 from the centre, and ends at
  // the edge of the node.
  const Box arms[] = {{-s, -0.5, -0.5, s, 0.5, -s}, {-0.5, -0.5, -s, -s, 0.5, s}, {-s, -0.5, s, s, 0.5, 0.5},
      {s, -0.5, -s, 0.5, 0.5, s}};
  for (int i = 0; i < 4; ++i) def.node_box.sides[i + 2] = {arms[i]};
  def.connects_to = {"group:pane", "group:stone", "group:glass", "group:wood", "group:tree"};
  def.fields.add(_doc_items_create_entry(false));
  register_node(cat(":", connected), def);
  register_shaped(cat(flat, " 16"), pane.recipe);
  if (!pane.no_entry) doc::add_entry_alias("nodes", flat, "nodes", connected);
}

void update_pane(Pos pos) {
  const Node node = get_node(pos);
  if (!group(node, "pane")) return;
  std::string_view connected = node.name.text();
  if (connected.ends_with("_flat")) connected.remove_suffix(5);
  // The list is looked up under the name of the form with arms, since register_pane sets
  // connects_to only there, after the flat form has been copied.
  const List<Name>& joined = item_def(Name(connected)).connects_to;
  std::vector<int> joins;  // the sides towards which it has neighbours
  for (int side = 0; side < 4; ++side)
    if (const Name other = node_name(pos + sides[side]); group(other, "pane") || matches(other, joined))
      joins.push_back(side);
  // The indices were gathered in rising order, so a row is 0 and 2 or 1 and 3. A corner differs by
  // 1, or by 3 for the sides 0 and 3.
  const bool in_row = joins.size() == 2 && joins[1] - joins[0] == 2;
  Node now{Name(connected), 0};
  if (joins.size() < 2 || in_row) {
    now.name = cat(connected, "_flat");
    // The last joined side decides the direction: a lone neighbour at +z (0) gives 1, a row along
    // z (0 and 2) gives 3, and both lie along z. A row along x (1 and 3) gives 0. With no
    // neighbour the pane keeps the byte it has.
    now.byte = joins.empty() ? int{node.byte} : (joins.back() + 1) % 4;
  }
  // A pane that already fits is not written again.
  if (now.name != node.name || now.byte != node.byte) set_node(pos, now);
}

}  // namespace tarnwick::panes
