// panes.cpp: a pane stands flat while it is alone, at an end or in a row, and has arms at corners and crossings.
#include "panes/panes.h"
#include "default/default.h"
#include "doors/doors.h"

namespace brenmoor::panes {
namespace {

// Half the thickness of a pane, which is thus 1/16 of a node.
constexpr double s = 1.0 / 32;
// Each pane is two nodes: "panes:bar_flat" is the sheet that players hold, and "panes:bar" the
// form with arms.
constexpr std::string_view flat_ending = "_flat";
// Opposite sides are two apart in this order. update_pane relies on that, and on the order itself
// when it derives the facing.
constexpr Pos sides[] = {{0, 0, 1}, {1, 0, 0}, {0, 0, -1}, {-1, 0, 0}};

// Chooses form and facing from the four level neighbours alone. It calls for no further updates,
// and nodes that are no panes are left as they are.
void update_pane(Pos pos) {
  const Node node = get_node(pos);
  if (group(node, "pane") <= 0) return;
  std::string_view connected = node.name.text();
  // Only the form with arms has the list connects_to, so its definition is looked up for flat
  // panes too.
  if (connected.ends_with(flat_ending)) connected.remove_suffix(flat_ending.size());
  const List<Name>& joined = item_def(Name(connected)).connects_to;
  bool joins[4]{};
  int count = 0, last = -1;
  for (int i = 0; i < 4; ++i) {
    joins[i] = matches(node_name(pos + sides[i]), joined);
    if (!joins[i]) continue;
    ++count;
    last = i;
  }
  // Of two joined sides, 0 and 2 agree only if they form a straight row: both are joined, or
  // neither is and it is 1 and 3. A corner such as 0 and 1 differs there and gets arms.
  const bool is_flat = count < 2 || (count == 2 && joins[0] == joins[2]);
  // A sheet at facing 0 runs along x. In a row along x, sides 1 and 3 join, last is 3, and (3 + 1)
  // % 4 gives 0. In a row along z last is 2, which gives 3, a quarter turn. A pane on its own
  // keeps the facing it has.
  const Node now{is_flat ? Name(cat(connected, flat_ending)) : Name(connected),
      !is_flat   ? 0
      : last < 0 ? int{node.byte}
                 : (last + 1) % 4,
      node.light};
  // Writes only on a real change, so most calls for settled panes leave the map alone.
  if (now.name != node.name || now.byte != node.byte) swap_node(pos, now);
}

// One ring of neighbours is enough. Both forms are in the group "pane", so a neighbour that
// changes form does not alter what the panes beyond it join.
void update_around(Pos pos) {
  for (const Pos side : sides) update_pane(pos + side);
}
void update_with_neighbours(Pos pos) {
  update_pane(pos);
  update_around(pos);
}

// Needs the flat bar as ingredient: six of them make a door and four a trapdoor. The door carries
// its recipe along, while that of the trapdoor is registered at the end.
void register_bar_doors() {
  const Name bar = "panes:bar_flat";
  const Name sound_open = "panes_steel_bar_door_open", sound_close = "panes_steel_bar_door_close";
  constexpr double gain_open = 0.15, gain_close = 0.13;
  doors::register_("panes:door_steel_bar",
      {
          .node =
              {
                  .description = S("Steel Bar Door"),
                  .groups = {{"node", 1}, {"cracky", 1}, {"level", 2}},
                  .inventory_image = "panes_item_steel_bar.png",
                  .sounds = default_::node_sound_metal_defaults(),
                  .tiles = {"panes_door_steel_bar.png"},
              },
          .protected_ = true,
          .sound_open = sound_open,
          .sound_close = sound_close,
          .gain_open = gain_open,
          .gain_close = gain_close,
          .recipe = {{bar, bar}, {bar, bar}, {bar, bar}},
      });
  const Text image = "panes_trapdoor_steel_bar.png";
  doors::register_trapdoor("panes:trapdoor_steel_bar",
      {
          .node =
              {
                  .description = S("Steel Bar Trapdoor"),
                  .groups = {{"node", 1}, {"cracky", 1}, {"level", 2}, {"door", 1}},
                  .inventory_image = image,
                  .wield_image = image,
                  .sounds = default_::node_sound_metal_defaults(),
              },
          .tile_front = image,
          .tile_side = "panes_trapdoor_steel_bar_side.png",
          .protected_ = true,
          .sound_open = sound_open,
          .sound_close = sound_close,
          .gain_open = gain_open,
          .gain_close = gain_close,
      });
  register_shaped("panes:trapdoor_steel_bar", {{bar, bar}, {bar, bar}});
}

void load() {
  on_place.add([](Pos pos) {
    update_with_neighbours(pos);
    return false;
  });
  // The dug place holds no pane any more, so only its neighbours are looked at.
  on_dig.add(update_around);
  // Brings panes that are already in the land into the right form when it is loaded.
  register_load_action({.name = "panes:gen2", .nodes = {"group:pane"}, .action = update_with_neighbours});

  const Name glass = "default:glass", obsidian_glass = "default:obsidian_glass", ingot = "default:steel_ingot";
  // Of the three textures register_pane reads the first for the faces and the third for the edges.
  register_pane("pane",
      {
          .description = S("Glass Pane"),
          .textures = {"default_glass.png", "", "panes_edge.png"},
          .inventory_image = "default_glass.png",
          .wield_image = "default_glass.png",
          .sounds = default_::node_sound_glass_defaults(),
          .groups = {{"snappy", 2}, {"cracky", 3}, {"oddly_breakable_by_hand", 3}},
          .recipe = {{glass, glass, glass}, {glass, glass, glass}},
      });
  register_pane("obsidian_pane",
      {
          .description = S("Obsidian Glass Pane"),
          .textures = {"default_obsidian_glass.png", "", "panes_edge_obsidian.png"},
          .inventory_image = "default_obsidian_glass.png",
          .wield_image = "default_obsidian_glass.png",
          .sounds = default_::node_sound_glass_defaults(),
          .groups = {{"snappy", 2}, {"cracky", 3}},
          .recipe = {{obsidian_glass, obsidian_glass, obsidian_glass},
              {obsidian_glass, obsidian_glass, obsidian_glass}},
      });
  register_pane("bar",
      {
          .description = S("Steel Bars"),
          .textures = {"panes_bar.png", "", "panes_bar_top.png"},
          .inventory_image = "panes_bar.png",
          .wield_image = "panes_bar.png",
          .sounds = default_::node_sound_metal_defaults(),
          .groups = {{"cracky", 2}},
          .recipe = {{ingot, ingot, ingot}, {ingot, ingot, ingot}},
      });
  register_bar_doors();
}

const Module module{"panes", {.needs = {"default", "doors"}}, load};

}  // namespace

// Registers both forms of a pane from one shared definition, and its recipe. As `drop` is set
// before the copy is made, either form gives back the flat one.
void register_pane(const std::string& name, const Pane& pane) {
  const Name connected = cat("panes:", name), flat = cat(connected, flat_ending);
  // Old numbered names, from "_1" to "_15", all lead to the flat form.
  for (int i = 1; i <= 15; ++i) register_alias(cat(connected, "_", i), flat);

  ItemDef def{
      .description = pane.description,
      .groups = pane.groups,
      .sounds = pane.sounds,
      .draw = Draw::boxes,
      .alpha = pane.use_texture_alpha ? Alpha::blend : Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = flat,
  };
  def.groups.set("pane", 1);

  const Tile face = pane.textures[0], edge = pane.textures[2];
  // Copied before the connected form is hidden from the creative inventory, so the sheet stays
  // visible there.
  ItemDef sheet = def;
  sheet.inventory_image = pane.inventory_image;
  sheet.wield_image = pane.wield_image;
  // The sheet is thin along z, so the last two tiles are its broad faces and the first four its
  // narrow rims.
  sheet.tiles = {edge, edge, edge, edge, face, face};
  sheet.byte_kind = ByteKind::facing;
  sheet.node_box = sheet.selection_box = {{-0.5, -0.5, -s, 0.5, 0.5, s}};
  sheet.connect_sides = {"left", "right"};
  register_node(cat(":", flat), sheet);

  def.groups.set("not_in_creative_inventory", 1);
  def.tiles = {edge, edge, face};
  // A post 1/16 wide in the middle, which is drawn even where no arm is.
  def.node_box = Boxes(Boxes::connected, {{-s, -0.5, -s, s, 0.5, s}});
  // The arms go to -z, -x, +z and +x, which is not the order of `sides` above. Each begins where
  // the post ends, so they do not overlap it.
  const Box arms[] = {{-s, -0.5, -0.5, s, 0.5, -s}, {-0.5, -0.5, -s, -s, 0.5, s}, {-s, -0.5, s, s, 0.5, 0.5},
      {s, -0.5, -s, 0.5, 0.5, s}};
  // The first two slots are left unset, as a pane has no arms upwards or downwards.
  for (int side = 0; side < 4; ++side) def.node_box.sides[side + 2] = {arms[side]};
  // update_pane reads this same list, so the choice of form and the arms that are drawn agree on
  // what a pane joins.
  def.connects_to = {"group:pane", "group:stone", "group:glass", "group:wood", "group:tree"};
  register_node(cat(":", connected), def);
  // One crafting yields sixteen flat panes.
  register_shaped(cat(flat, " 16"), pane.recipe);
}

}  // namespace brenmoor::panes
