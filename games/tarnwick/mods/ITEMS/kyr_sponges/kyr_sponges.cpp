// kyr_sponges.cpp: a dry sponge empties the water around it, and dries again in a furnace or in the underworld.
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_sponges {
namespace {

constexpr Name dry = "kyr_sponges:sponge", wet = "kyr_sponges:sponge_wet",
               wet_river = "kyr_sponges:sponge_wet_river_water";
// Counted from the middle in each direction, so a sponge empties a cube of 7 by 7 by 7, or 343
// nodes, corners included.
constexpr int reach = 3;

// The kind of wet sponge that it becomes; nothing when there was no water. Roots that were full of it stay.
std::optional<Name> absorb(Pos middle) {
  int river = 0, other = 0;
  std::vector<Pos> emptied;
  for (int x = -reach; x <= reach; ++x)
    for (int y = -reach; y <= reach; ++y)
      for (int z = -reach; z <= reach; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const Node node = get_node(pos);
        if (!group(node, "water")) continue;
        // A node of the water group that is no liquid itself is taken for waterlogged roots and
        // becomes plain roots; other water is removed.
        if (item_def(node).liquid == Liquid::none) set_node(pos, {"kyr_mangrove:mangrove_roots"});
        else remove_node(pos);
        emptied.push_back(pos);
        // The condition picks which of the two counters goes up. River water counts whether it is
        // a source or flowing.
        ++(node.name == "kyrx_core:river_water_source" || node.name == "kyrx_core:river_water_flowing" ? river : other);
      }
  // Waits until all the water is gone. Things that rested on it are then checked against the
  // finished hole, not one that is half emptied.
  for (const Pos pos : emptied) check_falling_around(pos);
  if (river + other == 0) return {};
  // A tie goes to the ordinary wet sponge: 2 river and 2 other nodes give wet, 3 and 2 give
  // wet_river.
  return river > other ? wet_river : wet;
}

// Places another item than the one in the hand, which is used up only when that was done.
Answer place_instead(ItemStack& stack, Object placer, const Pointed& pointed, Name item) {
  // The item placed is a fresh stack, so the one in the hand must be reduced separately. No
  // position in the answer means that nothing was placed, and creative players keep their sponge.
  if (place_item(ItemStack(item), placer, pointed, {}).pos && !is_creative(placer.name())) stack.take();
  return stack;
}

Answer place_dry(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // A node that answers to a right click comes first; the sponge is placed only if it has nothing
  // to say.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Pos at = pointed.above;
  // Must come before absorb, which changes the nodes around without asking about protection.
  if (is_protected(at, placer.name())) return stack;
  // Water has to be at the spot or right beside it to set the sponge off; only then does it reach
  // out 3 nodes. With the nearest water 3 nodes away it is placed dry.
  const bool at_water = group(get_node(at), "water") || find_node_near(at, 1, {"group:water"});
  if (const auto soaked = at_water ? absorb(at) : std::nullopt) return place_instead(stack, placer, pointed, *soaked);
  return place_item(stack, placer, pointed, {}).stack;
}

// Each of the five pictures gets a short-lived spawner of its own, over the top of the node.
void show_steam(Pos pos) {
  for (int n = 1; n <= 5; ++n)
    add_spawner({
        .pos = {Vec(pos) + Vec{-0.5, 0.6, -0.5}, Vec(pos) + Vec{0.5, 0.6, 0.5}},
        .velocity = {{0, 0.1, 0}, {0, 1, 0}},
        .life = {0.1, 1},
        .size = {2, 5},
        .amount = 5,
        .seconds = 0.1,
        .texture = cat("kyr_particles_sponge", n, ".png"),
    });
}

// Outside the nether this places the wet sponge as it is. In the nether it places a dry one in its
// stead, with steam, and the hand loses one wet sponge.
Answer place_wet(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (is_protected(pointed.above, placer.name())) return stack;
  if (kyr_worlds::pos_to_dimension(pointed.above) != kyr_worlds::nether)
    return place_item(stack, placer, pointed, {}).stack;
  show_steam(pointed.above);
  return place_instead(stack, placer, pointed, dry);
}

void register_sponge(
    Name name, Text description, Text tooltip, Text image, bool hoey, Text longdesc, kyr_util::PlaceHandler place) {
  ItemDef def{
      .description = description,
      .groups = {{"handy", 1}, {"building_block", 1}},
      .sounds = kyr_sounds::node_sound_dirt_defaults(),
      .on_place = place,
      .tiles = {Tile(image.str())},
      .ground_content = false,
      .fields = {_tt_help(tooltip), _doc_items_longdesc(longdesc), _kyr_hardness(0.6), _kyr_blast_resistance(0.6)},
  };
  // Set afterwards because only some sponges have this group; wet_river is registered without it.
  if (hoey) def.groups.set("hoey", 1);
  register_node(name, def);
}

void load() {
  register_sponge(dry, S("Sponge"), S("Removes water on contact"), "kyr_sponges_sponge.png", true,
      S("Sponges are blocks which remove water around them when they are placed or come in contact with water, turning "
        "it into a wet sponge."),
      place_dry);
  register_sponge(wet, S("Waterlogged Sponge"), S("Can be dried in furnace"), "kyr_sponges_sponge_wet.png", true,
      S("A waterlogged sponge can be dried in the furnace to turn it into (dry) sponge. When there's an empty bucket "
        "in the fuel slot of a furnace, the water will pour into the bucket."),
      place_wet);
  // Both wet kinds cook back into the same dry sponge, so the difference in water is lost there.
  register_cooking("kyr_sponges:sponge", wet, 10);
  register_sponge(wet_river, S("Riverwaterlogged Sponge"), S("Can be dried in furnace"),
      "kyr_sponges_sponge_wet_river_water.png", false,
      S("This is a sponge soaking wet with river water. It can be dried in the furnace to turn it into (dry) sponge. "
        "When there's an empty bucket in the fuel slot of the furnace, the river water will pour into the bucket.\nA "
        "sponge becomes riverwaterlogged (instead of waterlogged) if it sucks up more river water than (normal) "
        "water."),
      place_wet);
  register_cooking("kyr_sponges:sponge", wet_river, 10);
  // Catches dry sponges that water reaches after they were placed. The sponge that absorb chooses
  // replaces the node, and as only dry ones are listed, a soaked sponge isn't handled again.
  register_periodic({
      .label = "Sponge water absorbtion",
      .nodes = {dry},
      .neighbours = {"group:water"},
      .interval = 1,
      .action =
          [](Pos pos) {
            if (const auto soaked = absorb(pos)) set_node(pos, {*soaked});
          },
  });
}

const Module module{"kyr_sponges", {.needs = {"kyr_core", "kyr_util", "kyr_worlds", "kyrx_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_sponges
