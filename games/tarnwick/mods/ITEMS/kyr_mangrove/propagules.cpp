// propagules.cpp: young mangroves. On land they stand on their soil; under water the soil block holds them.
#include "kyr_core/kyr_core.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_flowerpots/kyr_flowerpots.h"
#include "kyr_mangrove/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_mangrove {
namespace {

// What a propagule can be planted on, and what a tree may replace in the ground layer outside its
// room.
constexpr Name soils[] = {"kyr_core:dirt", "kyr_core:coarse_dirt", "kyr_core:dirt_with_grass", "kyr_core:podzol",
    "kyr_core:mycelium", "kyr_lush_caves:rooted_dirt", "kyr_lush_caves:moss", "kyr_farming:soil",
    "kyr_farming:soil_wet", "kyr_core:clay", "kyr_mud:mud"};
// A soil and the block that stands for that soil with a propagule in it.
struct Rooted {
  Name soil, plant;
};
// Only these soils can hold a plant under water. On the others it stands in the water's place.
constexpr Rooted rooted[] = {{"kyr_mud:mud", "kyr_mangrove:propagule_mud"},
    {"kyr_core:dirt", "kyr_mangrove:propagule_dirt"}, {"kyr_core:coarse_dirt", "kyr_mangrove:propagule_coarse_dirt"},
    {"kyr_core:clay", "kyr_mangrove:propagule_clay"}};

// The soil under water takes it in; the water stays.
kyr_util::PlantRule may_stand(Pos pos, const Node&, ItemStack& stack, Object placer) {
  // True lets the general planting function put the propagule at pos. False means that it must
  // not, either because the soil won't do or because the work is done here.
  const Pos below = pos.below();
  const Name soil = get_node(below).name;
  if (!matches(soil, soils)) return false;
  const auto wet = std::ranges::find(rooted, soil, &Rooted::soil);
  if (wet == std::end(rooted) || !group(get_node(pos), "water")) return true;
  // The block below changes and not pos, so its own protection is asked. Nothing is taken from the
  // stack unless the soil was changed.
  if (!kyr_util::check_position_protection(below, placer)) {
    set_node(below, {wet->plant, 1});
    stack.take();
  }
  // Also false after a successful planting, or a second propagule would take the place of the
  // water.
  return false;
}

// Trees

constexpr int forms = 5, first_tall_one = 4;

// What was found free above the ground: so many nodes to each side of the middle, and upwards.
struct Room {
  int reach, height;
};

// In its room a tree takes every place. Farther out it takes air and water only, and in the ground soil: what players
// have built there stays.
bool gives_way(Pos pos, Pos ground, const Room& room) {
  // The drawing starts at the ground, so d.y is 0 in the ground layer and grows upwards. With a
  // reach of 2, a node at d.x 2 and d.z -2 is still in the room, and one at d.x 3 is outside.
  const Pos d = pos - ground;
  const Node there = get_node(pos);
  if (group(there, "water")) return true;
  if (d.y == 0) return pos == ground || matches(there.name, soils);
  return std::max(std::abs(d.x), std::abs(d.z)) <= room.reach && d.y <= room.height;
}

// False when its drawing can't be read; then nothing changes.
bool place_tree(Pos ground, std::int64_t form, const Room& room) {
  const auto drawing =
      read_schematic(cat(module_folder("kyr_mangrove"), "/schematics/kyr_mangrove_tree_", form, ".mts"));
  if (!drawing) return false;
  Schematic tree = *drawing;
  // The turn is drawn here and not left to place_schematic, since the loop below must know where
  // each node will land. One middle serves x and z, which counts on drawings with a square base.
  const int quarters = random_int(0, 3), middle = (tree.size.x - 1) / 2;
  for (int z = 0; z < tree.size.z; ++z)
    for (int y = 0; y < tree.size.y; ++y)
      for (int x = 0; x < tree.size.x; ++x) {
        // The flags belong to the unturned drawing, but gives_way asks about places in the world,
        // so the offset is turned first. Each quarter takes (2, y, 0) to (0, y, -2), then to (-2,
        // y, 0). A node without force replaces air only.
        Pos from_middle{x - middle, y, z - middle};
        for (int i = 0; i < quarters; ++i) from_middle = {from_middle.z, y, -from_middle.x};
        tree.at(x, y, z).force = gives_way(ground + from_middle, ground, room);
      }
  place_schematic(ground, tree, {.turn = static_cast<Turn>(quarters), .centre_x = true, .centre_z = true});
  kyr_core::update_sapling_foliage_colors(ground);
  return true;
}

// The place decides which form it gets. Under water the soil that holds the plant is the tree's ground, and only the
// column above it has to be free.
void grow(Pos pos, const Node& plant) {
  // The sum of the coordinates is the seed, so a place gives the same form at each try, and a
  // plant that lacks room for a tall form does not switch to a low one.
  const auto form = Random(pos.x + pos.y + pos.z).next(1, forms);
  if (plant.name == propagule) {
    // Forms 4 and 5 need 18 free nodes upwards, the others 10. The width is 2 * 2 + 1 = 5. Without
    // that room the plant stays and is tried again later.
    const Room room{2, form >= first_tall_one ? 18 : 10};
    if (kyr_core::check_growth_width(pos.below(), 2 * room.reach + 1, room.height)) place_tree(pos.below(), form, room);
    return;
  }
  const Room room{0, 10};
  // The ten nodes above the soil must all be water or air, so a lower count means that something
  // is in the way. A reach of 0 lets the tree take only this column by force.
  if (count_nodes(pos.above(), pos.above(room.height), {"group:water", "air"}) < room.height) return;
  // Without a tree the vines around must stay, so this comes before they are removed.
  if (!place_tree(pos, form, room)) return;
  for (Pos vine : find_nodes(pos - Pos{5, 1, 5}, pos + Pos{5, 5, 5}, {"kyr_core:vine"})) remove_node(vine);
}

// Nodes

constexpr const char* image = "kyr_mangrove_propagule_item.png";

// What the planted, rooted and hanging nodes have in common, plus the groups that differ.
Groups plant_groups(std::initializer_list<Group> more) {
  Groups groups{{"plant", 1}, {"non_mycelium_plant", 1}, {"deco_block", 1}, {"dig_immediate", 3}, {"dig_by_piston", 1},
      {"destroy_by_lava_flow", 1}, {"compostability", 30}};
  for (const Group& group : more) groups.set(group.name, group.rating);
  return groups;
}

void register_planted() {
  register_node(propagule,
      ItemDef{
          .description = S("Mangrove Propagule"),
          .groups = plant_groups({{"sapling", 1}, {"attached_node", 1}}),
          .inventory_image = image,
          .wield_image = image,
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .placement_prediction = Text(""),
          .on_place = kyr_util::generate_on_place_plant_function(may_stand),
          .draw = Draw::plant,
          .tiles = {image},
          .waving = 1,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .selection_box = {{-5 / 16.0, -0.5, -5 / 16.0, 5 / 16.0, 0.5, 5 / 16.0}},
          .on_construct = [](Pos pos) { meta(pos).set("stage", 0); },
          .fields = {_tt_help(S("Needs soil and light to grow")), _doc_items_hidden(false),
              _doc_items_longdesc(S("When placed on soil (such as dirt) and exposed to light, a propagule will grow "
                                    "into a mangrove after some time.")),
              _kyr_hardness(0), _kyr_blast_resistance(0)},
      });
  kyr_flowerpots::register_potted_flower(
      propagule, {.name = "propagule", .desc = S("Mangrove Propagule"), .image = "kyr_mangrove_propagule.png"});
}

// The soil stays where it was, unless silk touch takes it along.
void leave_soil(Pos pos, Name soil, Object digger) {
  // In creative mode the soil stays even with silk touch.
  const bool taken = kyr_enchanting::has_enchantment(digger.wielded(), "silk_touch") && !is_creative(digger.name());
  // The dug block is already gone by now, so the soil is put into the gap.
  if (!taken) set_node(pos, {soil});
}

// One block that looks like its soil with a plant on top. It borrows the soil's tiles, so the soil
// has to be registered before this runs. The second selection box covers the plant, which reaches
// into the node above.
void register_rooted(const Rooted& row) {
  register_node(row.plant,
      ItemDef{
          .short_description = S("Mangrove Propagule"),
          .groups = plant_groups({{"sapling", 1}, {"attached_node", 1}, {"not_in_creative_inventory", 1}}),
          .sounds = kyr_sounds::node_sound_leaves_defaults(),
          .draw = Draw::rooted_plant,
          .tiles = item_def(row.soil).tiles,
          .special_tiles = {image},
          .byte_kind = ByteKind::mesh_option,
          .place_byte = 1,
          .light_passes = true,
          .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}, {-0.5, 0.5, -0.5, 0.5, 1.0, 0.5}},
          .drop = propagule,
          .after_dig =
              [soil = row.soil](Pos pos, const Node&, const OldMeta&, Object digger) { leave_soil(pos, soil, digger); },
          .fields = {_kyr_hardness(0), _kyr_blast_resistance(0), _kyr_silk_touch_drop(true)},
      });
}

// Attached with rating 4, which ties it to the node above, so it drops when its leaves go.
void register_hanging() {
  register_node("kyr_mangrove:hanging_propagule_1",
      ItemDef{
          .description = S("Hanging Propagule"),
          .groups = plant_groups({{"attached_node", 4}, {"not_in_creative_inventory", 1}}),
          .inventory_image = "kyr_mangrove_propagule.png",
          .draw = Draw::mesh,
          .tiles = {"kyr_mangrove_propagule_hanging.png"},
          .mesh = "propagule_hanging.obj",
          .alpha = Alpha::clip,
          .light_passes = true,
          .sunlight_passes = true,
          .walkable = false,
          .selection_box = {{-0.125, -0.5, -0.125, 0.125, 0.5, 0.125}},
          .drop = propagule,
          .fields = {_tt_help(S("Grows on Mangrove leaves")), _doc_items_longdesc(""), _doc_items_usagehelp(""),
              on_rotate({})},
      });
}

}  // namespace

void load_propagules() {
  register_planted();
  for (const Rooted& row : rooted) register_rooted(row);
  register_hanging();

  // The planted node and the four rooted ones grow. The hanging one is left out and stays as it
  // is.
  List<Name> young{propagule};
  for (const Rooted& row : rooted) young.add(row.plant);
  // With a chance of 1 in 5 every 30 seconds a plant is tried about every 150 seconds. Nothing is
  // kept between tries, so grow checks the room afresh each time.
  register_periodic({.label = "Mangrove_tree_growth", .nodes = young, .interval = 30, .chance = 5, .action = grow});
}

}  // namespace tarnwick::kyr_mangrove
