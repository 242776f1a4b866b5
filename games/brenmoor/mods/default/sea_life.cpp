// sea_life.cpp: kelp rooted in sand, and corals. Both stand in the water above the node that they belong to.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

constexpr Box full_node = sixteenths(-8, -8, -8, 8, 8, 8);

// One node that shows both the ground and the plant in the water above it: `ground` covers the
// block, `plant` is drawn on top. The water node itself stays untouched. The empty prediction
// keeps the client from showing a placed node before the server has decided.
ItemDef rooted(const char* description, Tile ground, Text plant) {
  return {
      .description = S(description),
      .groups = {{"snappy", 3}},
      .inventory_image = plant,
      .wield_image = plant,
      .placement_prediction = Text(""),
      .draw = Draw::rooted_plant,
      .tiles = {ground},
      .special_tiles = {Tile(plant)},
      .waving = 1,
      .light_passes = true,
  };
}

// A click on the sand itself; how high the kelp gets is left to chance, so in shallow water it may take some tries.
Answer place_kelp(ItemStack& stack, Object placer, const Pointed& pointed) {
  // A node that reacts to clicks itself goes first; its answer ends the placing.
  if (const Answer clicked = click_pointed_node(stack, placer, pointed)) return clicked;
  if (pointed.kind != Pointed::node || node_name(pointed.under) != "default:sand") return stack;
  const int height = random_int(4, 6);
  const Pos top = pointed.under.above(height);
  const Node water = get_node(top);
  // The tip must be in a water source. With 5 nodes of water, heights 4 and 5 succeed and 6 fails,
  // and a failed try costs nothing.
  if (item_def(water).liquid != Liquid::source || !group(water, "water")) return stack;
  const std::string& player = placer.name();
  // The kelp changes the sand but also reaches up to `top`, so both ends must be free to the
  // player.
  if (is_protected(pointed.under, player) || is_protected(top, player)) {
    tell(player, "Node is protected");
    record_violation(pointed.under, player);
    return stack;
  }
  // The byte holds the height in sixteenths of a node: 16 * 4 = 64 for kelp four nodes high.
  set_node(pointed.under, {"default:sand_with_kelp", 16 * height});
  if (!is_creative(player)) stack.take();
  return stack;
}

// A skeleton under water comes to life.
Answer coral_on_place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = click_pointed_node(stack, placer, pointed)) return clicked;
  const Pos above = pointed.under.above();
  const Node skeleton = get_node(pointed.under);
  // Unlike kelp, a coral needs exactly default:water_source above it; river water won't do.
  if (skeleton.name != "default:coral_skeleton" || node_name(above) != "default:water_source") return stack;
  const std::string& player = placer.name();
  if (is_protected(pointed.under, player) || is_protected(above, player)) {
    record_violation(pointed.under, player);
    return stack;
  }
  // All rooted corals share this handler, so the item's name tells which one to set. It is read
  // before take, which may use up the last item. The skeleton's byte is kept.
  set_node(pointed.under, {stack.name, skeleton.byte});
  if (!is_creative(player)) stack.take();
  return stack;
}

struct Coral {
  // Used for the node's name and also for its image, so the two must match.
  Name name;
  const char* description;
};
constexpr Coral rooted_corals[] = {
    {"coral_green", "Green Coral"}, {"coral_pink", "Pink Coral"}, {"coral_cyan", "Cyan Coral"}};
// Whole blocks without a plant on top. Each drops the skeleton, which can then carry a rooted
// coral.
constexpr Coral stony_corals[] = {
    {"coral_brown", "Brown Coral"}, {"coral_orange", "Orange Coral"}, {"coral_skeleton", "Coral Skeleton"}};

constexpr Sound snaps{"default_dig_snappy", 0.2}, rustles{"default_grass_footstep", 0.25};

}  // namespace

void load_sea_life() {
  ItemDef kelp = rooted("Kelp", "default_sand.png", "default_kelp.png");
  // Sounds like the sand it stands in, except when it is dug: then it sounds like a plant.
  kelp.sounds = node_sound_sand_defaults({.dig = snaps, .dug = rustles});
  kelp.byte_kind = ByteKind::level;
  // The second box is the stem above the ground: from 8 to 56 sixteenths, three nodes, whatever
  // height the byte holds.
  kelp.selection_box = {full_node, sixteenths(-2, 8, -2, 2, 56, 2)};
  kelp.on_place = place_kelp;
  // Digging takes the whole node away, so the sand is put back; the corals below do the same with
  // their skeleton.
  kelp.after_dig = [](Pos pos) { set_node(pos, {"default:sand"}); };
  register_node("default:sand_with_kelp", kelp);

  for (const Coral& coral : rooted_corals) {
    ItemDef def = rooted(coral.description, "default_coral_skeleton.png", cat("default_", coral.name, ".png"));
    def.sounds = node_sound_stone_defaults({.dig = snaps, .dug = rustles});
    def.selection_box = {full_node, sixteenths(-4, 8, -4, 4, 24, 4)};
    def.on_place = coral_on_place;
    def.after_dig = [](Pos pos) { set_node(pos, {"default:coral_skeleton"}); };
    register_node(cat("default:", coral.name), def);
  }
  for (const Coral& coral : stony_corals)
    register_node(cat("default:", coral.name),
        ItemDef{
            .description = S(coral.description),
            .groups = {{"cracky", 3}},
            .sounds = node_sound_stone_defaults(),
            .tiles = {Tile(cat("default_", coral.name, ".png"))},
            .drop = "default:coral_skeleton",
        });
}

}  // namespace brenmoor::default_
