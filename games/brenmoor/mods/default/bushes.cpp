// bushes.cpp: bushes, and berries that grow again.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

struct BushPart {
  Name name;
  const char* description;
};
struct Bush {
  BushPart stem, leaves, sapling;
  const char* texture;
  int sapling_half_width;
};
constexpr Bush bushes[] = {
    {{"bush_stem", "Bush Stem"}, {"bush_leaves", "Bush Leaves"}, {"bush_sapling", "Bush Sapling"},
        "default_leaves_simple.png", 4},
    {{"acacia_bush_stem", "Acacia Bush Stem"}, {"acacia_bush_leaves", "Acacia Bush Leaves"},
        {"acacia_bush_sapling", "Acacia Bush Sapling"}, "default_acacia_leaves_simple.png", 3},
    {{"pine_bush_stem", "Pine Bush Stem"}, {"pine_bush_needles", "Pine Bush Needles"},
        {"pine_bush_sapling", "Pine Bush Sapling"}, "default_pine_needles.png", 4},
};

// The least light in which berries return: at 10 the bush waits another round, at 11 it bears.
constexpr int berry_light = 11;
constexpr double dark_bush_seconds = 200;

// The common base of the leaf nodes here. Callers add the drop and the callbacks, which differ
// between ordinary leaves and those with berries.
ItemDef foliage(const char* description, Tile texture) {
  return {
      .description = S(description),
      .groups = {{"snappy", 3}, {"flammable", 2}, {"leaves", 1}},
      .sounds = node_sound_leaves_defaults(),
      .draw = Draw::allfaces,
      .tiles = {texture},
      .light_passes = true,
  };
}

void register_bush_sapling(const BushPart& sapling, int half_width) {
  ItemDef def = plant(S(sapling.description), cat("default_", sapling.name, ".png"), upright(half_width, -8, 2));
  def.groups = {{"snappy", 2}, {"dig_immediate", 3}, {"flammable", 2}, {"attached_node", 1}, {"sapling", 1}};
  register_sapling(cat("default:", sapling.name), def, {-1, 0, -1}, {1, 1, 1}, 2);
}

void register_bush(const Bush& bush) {
  // The stem starts from the same kind of definition as a sapling; the lines below make it sound
  // like wood and stop players from walking through it.
  ItemDef stem = plant(S(bush.stem.description), cat("default_", bush.stem.name, ".png"), upright(7, -8, 8));
  stem.groups = {{"choppy", 2}, {"oddly_breakable_by_hand", 1}, {"flammable", 2}};
  stem.sounds = node_sound_wood_defaults();
  stem.visual_scale = 1.41;
  stem.walkable = true;
  register_node(cat("default:", bush.stem.name), stem);

  const Name leaves_name = cat("default:", bush.leaves.name);
  ItemDef leaves = foliage(bush.leaves.description, bush.texture);
  leaves.drop = rare_drop(cat("default:", bush.sapling.name), 5, leaves_name);
  leaves.after_place = after_place_leaves;
  register_node(leaves_name, leaves);

  register_bush_sapling(bush.sapling, bush.sapling_half_width);
}

// Runs after the node was dug, so it puts bare leaves back where the berries were and the bush
// survives the picking. The growth timer then leads to regrow_berries through the on_timer of
// those leaves.
void pick_berries(Pos pos) {
  set_node(pos, {"default:blueberry_bush_leaves"});
  start_growth_timer(pos);
}
void regrow_berries(Pos pos) {
  // Light that can't be told counts as 0. Too dark a place restarts the timer instead of giving
  // up, so a bush that gets light later still bears; once berries are set, no timer is started
  // until they are picked.
  if (light_at(pos).value_or(0) < berry_light) start_timer(pos, dark_bush_seconds);
  else set_node(pos, {"default:blueberry_bush_leaves_with_berries"});
}

}  // namespace

void load_bushes() {
  // The blueberry bush isn't in the table, because register_bush gives leaves neither a timer nor
  // berries; its nodes follow one by one.
  for (const Bush& bush : bushes) register_bush(bush);

  ItemDef berries =
      foliage("Blueberry Bush Leaves with Berries", "default_blueberry_bush_leaves.png^default_blueberry_overlay.png");
  berries.groups.add({"dig_immediate", 3});
  // Digging yields the berries, not the node, while pick_berries restores the leaves.
  berries.drop = "default:blueberries";
  berries.after_dig = pick_berries;
  register_node("default:blueberry_bush_leaves_with_berries", berries);
  ItemDef leaves = foliage("Blueberry Bush Leaves", "default_blueberry_bush_leaves.png");
  leaves.drop = rare_drop("default:blueberry_bush_sapling", 5, "default:blueberry_bush_leaves");
  leaves.after_place = after_place_leaves;
  // This closes the circle: picking starts the timer, and the timer brings back the node with
  // berries.
  leaves.on_timer = regrow_berries;
  register_node("default:blueberry_bush_leaves", leaves);
  register_bush_sapling({"blueberry_bush_sapling", "Blueberry Bush Sapling"}, 4);
}

}  // namespace brenmoor::default_
