// wood.cpp: what trees are made of, and the apples that grow on them again.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// The texture is a file name without its ending; image() adds that, and a suffix if one is needed.
struct TreePart {
  Name name;
  const char *description, *texture;
};
struct Species {
  TreePart trunk, planks, leaves, sapling;
  // A whole file name, unlike the textures above, or null for a species without a simple picture,
  // whose leaves then get no special tile.
  const char* simple_leaves;
  // Both go to trunk and planks, and flammable to the sapling too. Leaves have fixed values of
  // their own.
  int choppy, flammable;
  // Opposite corners of the room, as offsets from the sapling. It starts at y 1, above the
  // sapling's own place: {-3, 1, -3} to {3, 6, 3} is 7 by 6 by 7 nodes.
  Pos low, high;
};
constexpr Species all_species[] = {
    // trunk, planks, leaves, sapling, plain leaves, choppy, flammable, the room that a tree needs
    {{"default:tree", "Apple Tree", "default_tree"}, {"default:wood", "Apple Wood Planks", "default_wood"},
        {"default:leaves", "Apple Tree Leaves", "default_leaves"},
        {"default:sapling", "Apple Tree Sapling", "default_sapling"}, "default_leaves_simple.png", 2, 2, {-3, 1, -3},
        {3, 6, 3}},
    {{"default:jungletree", "Jungle Tree", "default_jungletree"},
        {"default:junglewood", "Jungle Wood Planks", "default_junglewood"},
        {"default:jungleleaves", "Jungle Tree Leaves", "default_jungleleaves"},
        {"default:junglesapling", "Jungle Tree Sapling", "default_junglesapling"}, "default_jungleleaves_simple.png", 2,
        2, {-2, 1, -2}, {2, 15, 2}},
    {{"default:pine_tree", "Pine Tree", "default_pine_tree"},
        {"default:pine_wood", "Pine Wood Planks", "default_pine_wood"},
        {"default:pine_needles", "Pine Needles", "default_pine_needles"},
        {"default:pine_sapling", "Pine Tree Sapling", "default_pine_sapling"}, nullptr, 3, 3, {-2, 1, -2}, {2, 14, 2}},
    {{"default:acacia_tree", "Acacia Tree", "default_acacia_tree"},
        {"default:acacia_wood", "Acacia Wood Planks", "default_acacia_wood"},
        {"default:acacia_leaves", "Acacia Tree Leaves", "default_acacia_leaves"},
        {"default:acacia_sapling", "Acacia Tree Sapling", "default_acacia_sapling"}, "default_acacia_leaves_simple.png",
        2, 2, {-4, 1, -4}, {4, 7, 4}},
    {{"default:aspen_tree", "Aspen Tree", "default_aspen_tree"},
        {"default:aspen_wood", "Aspen Wood Planks", "default_aspen_wood"},
        {"default:aspen_leaves", "Aspen Tree Leaves", "default_aspen_leaves"},
        {"default:aspen_sapling", "Aspen Tree Sapling", "default_aspen_sapling"}, nullptr, 3, 3, {-2, 1, -2},
        {2, 12, 2}},
};

// In less light than this an apple doesn't come back yet; regrow_apple looks again after
// dark_seconds.
constexpr int apple_light = 11;
constexpr double dark_seconds = 200;

// For the apple trunk, the suffix "_top" gives default_tree_top.png, and no suffix gives
// default_tree.png.
Tile image(const TreePart& part, const char* suffix = "") { return cat(part.texture, suffix, ".png"); }

// Registers trunk, planks and leaves. The sapling is needed here only as something the leaves
// drop; register_tree_sapling makes its node.
void register_wood(const Species& species) {
  // The names are bound by position, so they must keep the order of the fields in Species.
  // Swapping choppy and flammable there would compile and silently mix them up here.
  const auto& [trunk, planks, leaves, sapling, simple_leaves, choppy, flammable, low, high] = species;
  register_node(trunk.name,
      ItemDef{
          .description = S(trunk.description),
          .groups = {{"tree", 1}, {"choppy", choppy}, {"oddly_breakable_by_hand", 1}, {"flammable", flammable}},
          .sounds = node_sound_wood_defaults(),
          .on_place = rotate_node,
          .tiles = {image(trunk, "_top"), image(trunk, "_top"), image(trunk)},
          .byte_kind = ByteKind::facing,
          .ground_content = false,
      });
  // The byte holds a facing, but place_byte sets it to 0 on placing, so planks don't turn with the
  // player as trunks do through rotate_node.
  register_node(planks.name,
      ItemDef{
          .description = S(planks.description),
          .groups = {{"choppy", choppy}, {"oddly_breakable_by_hand", 2}, {"flammable", flammable}, {"wood", 1}},
          .sounds = node_sound_wood_defaults(),
          .tiles = {image(planks)},
          .byte_kind = ByteKind::facing,
          .place_byte = 0,
          .ground_content = false,
      });
  // Leaves placed by a player are marked through after_place_leaves and then stay. They lack the
  // group leafdecay_drop, so decaying leaves don't drop themselves, though a sapling may still
  // fall.
  ItemDef foliage{
      .description = S(leaves.description),
      .groups = {{"snappy", 3}, {"leafdecay", 3}, {"flammable", 2}, {"leaves", 1}},
      .sounds = node_sound_leaves_defaults(),
      .draw = Draw::allfaces,
      .tiles = {image(leaves)},
      .waving = 1,
      .light_passes = true,
      .ground_content = false,
      .drop = rare_drop(sapling.name, 20, leaves.name),
      .after_place = after_place_leaves,
  };
  if (simple_leaves) foliage.special_tiles = {simple_leaves};
  register_node(leaves.name, foliage);
}

// The room and the fixed interval of 4 are passed on for the check made at planting. The groups
// are assigned as a whole, so nothing that plant() may have put there remains.
void register_tree_sapling(const TreePart& sapling, int flammable, Pos low, Pos high) {
  // The aspen's box is narrower and one step higher than that of the others.
  const Box selection = sapling.name == "default:aspen_sapling" ? upright(3, -8, 8) : upright(4, -8, 7);
  ItemDef def = plant(S(sapling.description), image(sapling).image, selection);
  def.groups = {{"snappy", 2}, {"dig_immediate", 3}, {"flammable", flammable}, {"attached_node", 1}, {"sapling", 1}};
  register_sapling(sapling.name, def, low, high, 4);
}

// An apple that grew here will grow again as long as there are leaves.
void mark_picked_apple(Pos pos, const Node& apple) {
  // Byte 1 means that a player put the apple there, so it leaves no marker behind and can't be
  // multiplied by placing and picking.
  if (apple.byte) return;
  // The marker holds the place. Its timer, started next, ends in regrow_apple.
  set_node(pos, {"default:apple_mark"});
  start_growth_timer(pos);
}
// Without leaves right beside it the marker goes for good. In poor light it stays and waits
// another 200 seconds; unknown light counts as 0. Otherwise the apple returns with byte 0, so it
// can be picked and grow again.
void regrow_apple(Pos pos) {
  if (!find_node_near(pos, 1, {"default:leaves"})) remove_node(pos);
  else if (light_at(pos).value_or(0) < apple_light) start_timer(pos, dark_seconds);
  else set_node(pos, {"default:apple"});
}

void load_apples() {
  ItemDef apple = plant(S("Apple"), "default_apple.png", upright(3, -7, 4));
  // Apples decay along with the leaves, but leafdecay_drop makes them fall as items instead of
  // vanishing.
  apple.groups = {{"fleshy", 3}, {"dig_immediate", 3}, {"flammable", 2}, {"leafdecay", 3}, {"leafdecay_drop", 1},
      {"food_apple", 1}};
  apple.ground_content = false;
  apple.on_use = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return eat_item(stack, user, pointed, 2, {});
  };
  // Marks a placed apple with byte 1, which mark_picked_apple and loosen_leaves both look for.
  // Apples set by regrow_apple keep 0.
  apple.after_place = [](Pos pos) { set_node(pos, {"default:apple", 1}); };
  apple.after_dig = mark_picked_apple;
  register_node("default:apple", apple);
  ItemDef mark = unseen_node("default_apple.png");
  mark.description = S("Apple Marker");
  // Players can build where the unseen marker is, which also ends the regrowing.
  mark.buildable_to = true;
  mark.on_timer = regrow_apple;
  register_node("default:apple_mark", mark);
}

}  // namespace

// Between 5 and 25 minutes, for saplings as well as for picked apples.
void start_growth_timer(Pos pos) { start_timer(pos, random_int(300, 1500)); }

// Takes the definition by value and sets three of its handlers, replacing whatever the caller had
// put there. A sapling starts its timer when it is set, and grow_sapling decides what happens when
// the time is up.
void register_sapling(Name name, ItemDef def, Pos low, Pos high, double interval) {
  def.on_construct = start_growth_timer;
  def.on_timer = [](Pos pos) { grow_sapling(pos); };
  // Name, room and interval are captured by copy, since the handler runs long after this call has
  // returned.
  def.on_place = [=](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
    return sapling_on_place(stack, placer, pointed, name, low, high, interval);
  };
  register_node(name, def);
}

void load_wood() {
  for (const Species& species : all_species) {
    register_wood(species);
    register_tree_sapling(species.sapling, species.flammable, species.low, species.high);
  }
  // Only a sapling: the giant grows from the same trunks as the jungle tree, so it needs no
  // Species of its own.
  constexpr TreePart giant{
      "default:emergent_jungle_sapling", "Emergent Jungle Tree Sapling", "default_emergent_jungle_sapling"};
  // The room reaches five below the sapling, unlike that of the other trees, because this one has
  // roots.
  register_tree_sapling(giant, 2, {-3, -5, -3}, {3, 31, 3});
  load_apples();
}

// This edits nodes that are registered elsewhere, so it has to run after load_wood and after the
// bushes are registered.
void load_leaf_decay() {
  // Under v6 the radii of apple and jungle trees change places: 2 and 3 instead of 3 and 2. A leaf
  // farther from the trunk than its radius would not be loosened by felling it.
  const bool classic = map_setting("mg_name") == "v6";
  for (const LeafDecay& decay : {
           LeafDecay{{"default:tree"}, {"default:apple", "default:leaves"}, classic ? 2 : 3},
           LeafDecay{{"default:jungletree"}, {"default:jungleleaves"}, classic ? 3 : 2},
           LeafDecay{{"default:pine_tree"}, {"default:pine_needles"}, 3},
           LeafDecay{{"default:acacia_tree"}, {"default:acacia_leaves"}, 2},
           LeafDecay{{"default:aspen_tree"}, {"default:aspen_leaves"}, 3},
           LeafDecay{{"default:bush_stem"}, {"default:bush_leaves"}, 1},
           LeafDecay{{"default:acacia_bush_stem"}, {"default:acacia_bush_leaves"}, 1},
           LeafDecay{{"default:pine_bush_stem"}, {"default:pine_bush_needles"}, 1},
       })
    register_leafdecay(decay);
}

}  // namespace brenmoor::default_
