// kyr_walls.cpp: walls take their shape from what stands beside and on them.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_walls/kyr_walls.h"

namespace tarnwick::kyr_walls {
namespace {

constexpr double s = 1.0 / 16;  // a sixteenth of a node
// Half a node wide and as high as the node; the arms begin at its edges, 4 sixteenths from the
// middle.
constexpr Box post{-4 * s, -0.5, -4 * s, 4 * s, 0.5, 4 * s};
// By side: +x, +z, -x, -z, whose bits make the number of a shape.
constexpr Pos sides[] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}};
// In the same order as the sides, since shape uses the number of a side's bit as the index here.
constexpr Box arms[] = {{4 * s, -0.5, -3 * s, 0.5, 5 * s, 3 * s}, {-3 * s, -0.5, 4 * s, 3 * s, 5 * s, 0.5},
    {-0.5, -0.5, -3 * s, -4 * s, 5 * s, 3 * s}, {-3 * s, -0.5, -0.5, 3 * s, 5 * s, -4 * s}};
// A run goes through the whole node: the first along x, the second along z.
constexpr Box runs[] = {{-0.5, -0.5, -3 * s, 0.5, 5 * s, 3 * s}, {-3 * s, -0.5, -0.5, 3 * s, 5 * s, 0.5}};
// 5 is 1 + 4, both sides along x, and 10 is 2 + 8, both along z. With something on top they become
// 16 and 21, above the 15 that four bits can reach.
constexpr int straight[] = {5, 10}, raised = 11;  // what a straight run gains when something stands on it

// Turns a number into boxes. For 7 (+x, +z and -x) the x pair is complete and gives a run, +z
// alone gives an arm, and the arm brings the post. A plain 5 or 10 is a run without a post, and 16
// or 21 is that run with one.
List<Box> shape(int number) {
  for (const int i : {0, 1})
    if (number == straight[i] + raised) return {post, runs[i]};
  std::vector<Box> boxes;
  bool arm = false;
  for (const int i : {0, 1}) {
    if ((number & straight[i]) == straight[i]) {
      boxes.push_back(runs[i]);
      continue;
    }
    for (const int side : {i, i + 2})
      if (number >> side & 1) {
        boxes.push_back(arms[side]);
        arm = true;
      }
  }
  // 15 has two runs and no arm, so the crossing has to be named here to get its post; 0 would
  // otherwise have no box at all.
  if (arm || number == 0 || number == 15) boxes.push_back(post);
  return boxes;
}

// As it is drawn, but too high to jump over.
Boxes barrier(const List<Box>& drawn) {
  std::vector<Box> boxes(drawn.begin(), drawn.end());
  // The top of the node is at 0.5, so the barrier reaches half a node into the one above.
  for (Box& box : boxes) box.y1 = 1;
  return {Boxes::fixed_, boxes};
}

bool joins(Pos pos) {
  const Node node = get_node(pos);
  return group(node, "wall") == 1 || group(node, "solid") == 1;
}

// Works out the number afresh from the neighbours and swaps the node for the piece with that
// number. Anything but a wall is left alone, so callers may pass any position.
void update_wall(Pos pos) {
  const Node wall = get_node(pos);
  if (!group(wall, "wall")) return;
  const std::string_view name = wall.name.text();
  // The search for the underscore starts at the colon, because the name of the module may have one
  // too: "kyr_walls:cobble_5" gives "kyr_walls:cobble". A name without a number is kept whole. An
  // underscore in the wall's own part would cut it short.
  const std::string_view base = name.substr(0, name.find('_', name.find(':')));
  int number = 0;
  for (int i = 0; i < 4; ++i)
    if (joins(pos + sides[i])) number |= 1 << i;
  // Only straight runs have a raised piece; the other shapes ignore what is on top. A torch counts
  // although it need not be solid.
  if ((number == straight[0] || number == straight[1]) &&
      (joins(pos.above()) || group(get_node(pos.above()), "torch") == 1))
    number += raised;
  // The numbered pieces have no on_construct, so setting one doesn't lead back here.
  set_node(pos, {cat(base, "_", number), 0});
}

// What changed at pos matters to walls at its four sides and to the wall under it, whose top it
// is. A wall above doesn't look down and is left out.
void update_around(Pos pos) {
  for (const Pos side : sides) update_wall(pos + side);
  update_wall(pos.below());
}

// Without tiles of its own, a stone leaves the list empty and register_wall takes those of the
// source.
struct Stone {
  Name name;
  const char* description;
  Name source;
  const char* tiles[3];
};
constexpr Stone stones[] = {
    {"kyr_walls:cobble", "Cobblestone Wall", "kyr_core:cobble",
        {"kyr_walls_cobble_wall_top.png", "default_cobble.png", "kyr_walls_cobble_wall_side.png"}},
    {"kyr_walls:mossycobble", "Mossy Cobblestone Wall", "kyr_core:mossycobble",
        {"kyr_walls_cobble_mossy_wall_top.png", "default_mossycobble.png", "kyr_walls_cobble_mossy_wall_side.png"}},
    {"kyr_walls:andesite", "Andesite Wall", "kyr_core:andesite", {}},
    {"kyr_walls:granite", "Granite Wall", "kyr_core:granite", {}},
    {"kyr_walls:diorite", "Diorite Wall", "kyr_core:diorite", {}},
    {"kyr_walls:brick", "Brick Wall", "kyr_core:brick_block", {}},
    {"kyr_walls:sandstone", "Sandstone Wall", "kyr_core:sandstone", {}},
    {"kyr_walls:redsandstone", "Red Sandstone Wall", "kyr_core:redsandstone", {}},
    {"kyr_walls:stonebrick", "Stone Brick Wall", "kyr_core:stonebrick", {}},
    {"kyr_walls:stonebrickmossy", "Mossy Stone Brick Wall", "kyr_core:stonebrickmossy", {}},
    {"kyr_walls:prismarine", "Prismarine Wall", "kyr_ocean:prismarine", {}},
    {"kyr_walls:endbricks", "End Stone Brick Wall", "kyr_end:end_bricks", {}},
    {"kyr_walls:netherbrick", "Nether Brick Wall", "kyr_nether:nether_brick", {}},
    {"kyr_walls:rednetherbrick", "Red Nether Brick Wall", "kyr_nether:red_nether_brick", {}},
    {"kyr_walls:mudbrick", "Mud Brick Wall", "kyr_mud:mud_bricks", {}},
};

void load() {
  for (const Stone& stone : stones)
    register_wall({
        .name = stone.name,
        .description = S(stone.description),
        .source = stone.source,
        .tiles = stone.tiles[0] ? List<Tile>{stone.tiles[0], stone.tiles[1], stone.tiles[2]} : List<Tile>(),
    });
  // A new wall shapes itself through on_construct, so only its neighbours are left to do here.
  on_place.add([](Pos pos) { update_around(pos); });
  on_dig.add([](Pos pos) { update_around(pos); });
  // A pushed wall arrives with the number of its old place. So the walls it left, the wall itself
  // and those it now stands beside are brought up to date.
  corvel::on_mvps_move.add([](const std::vector<corvel::MovedNode>& pushed) {
    for (const corvel::MovedNode& node : pushed) {
      update_around(node.oldpos);
      update_wall(node.pos);
      update_around(node.pos);
    }
  });
}

// The modules that bring the source blocks must load before this one, or register_wall finds no
// source and throws.
const Module module{"kyr_walls",
    {
        .needs = {"corvels_mvps", "kyr_core", "kyr_nether", "kyr_end", "kyr_ocean", "kyr_mud", "kyr_stonecutter",
            "doc"},
    },
    load};

}  // namespace

// Registers the numbered pieces first, then turns the same definition into the plain wall that
// players hold, and last adds the recipes. The order matters, since the pieces must not get what
// is added for the plain wall.
void register_wall(const Wall& wall) {
  const ItemDef* source = wall.source.empty() ? nullptr : find_item(wall.source);
  if (!wall.source.empty() && !source) throw std::logic_error(cat("there is no ", wall.source, " to make a wall of"));
  // A given value wins, then that of the source, and the usual one serves only a wall without a
  // source. A source that lacks the field gives 0, not the usual value.
  const auto strength = [&](const Field<double>& field, const Maybe<double>& given, double usual) {
    if (given) return field(*given);
    return field(source ? source->fields[field].value_or(0) : usual);
  };
  Groups groups = wall.groups ? *wall.groups : Groups{{"pickaxey", 1}};
  // Set even on groups the caller gave, since joins and update_wall know a wall by it.
  groups.set("wall", 1);
  ItemDef def{
      .groups = groups,
      .draw = Draw::boxes,
      .tiles = wall.tiles.size() || !source ? wall.tiles : source->tiles,
      .alpha = Alpha::opaque,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .drop = wall.name,
      .fields = {strength(_kyr_hardness, wall.hardness, 2), strength(_kyr_blast_resistance, wall.blast_resistance, 6)},
  };
  if (wall.sounds || source) def.sounds = wall.sounds ? *wall.sounds : source->sounds;

  def.groups.set("not_in_creative_inventory", 1);
  // Runs from 0 to 21 and leaves out 17 to 20, which update_wall never makes: 18 pieces in all.
  for (int number = 0; number <= straight[1] + raised; ++number) {
    if (number > 16 && number < 21) continue;
    const Name name = cat(wall.name, "_", number);
    def.node_box = Boxes(Boxes::fixed_, shape(number));
    def.collision_box = barrier(shape(number));
    register_node(cat(":", name), def);
    doc::add_entry_alias("nodes", wall.name, "nodes", name);
  }

  def.description = wall.description;
  // Starts again from the saved groups, which drops the mark that hides the pieces from the
  // creative inventory.
  def.groups = groups;
  def.groups.set("deco_block", 1);
  def.inventory_image = wall.inventory_image;
  def.node_box = {post};
  def.collision_box = barrier({post});
  def.drop = {};
  // A placed plain wall becomes the numbered piece that fits at once.
  def.on_construct = update_wall;
  def.fields.add(_doc_items_longdesc(S(
      "A piece of wall. It cannot be jumped over with a simple jump. When multiple of these are "
      "placed next to each other, they will automatically build a nice wall structure.")));
  register_node(cat(":", wall.name), def);
  // Without a source there is nothing to craft the wall from.
  if (wall.source.empty()) return;
  const Name from = wall.source;
  register_shaped(cat(wall.name, " 6"), {{from, from, from}, {from, from, from}});
  kyr_stonecutter::register_recipe(from, wall.name, 1);
}

}  // namespace tarnwick::kyr_walls
