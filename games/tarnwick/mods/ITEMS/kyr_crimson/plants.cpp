// plants.cpp: fungi, which bone meal turns into huge ones, roots and sprouts, and the pots that hold them.
#include "kyr_crimson/parts.h"
#include "kyr_flowerpots/kyr_flowerpots.h"

namespace tarnwick::kyr_crimson {
namespace {

// Each fungus has three schematics, numbered from 1, and bone meal works once in five attempts on
// average.
constexpr int forms = 3, attempts = 5;

// The soil is the nylium on which the fungus can become huge, besides netherrack. Without a
// selection the box stays as small_plant leaves it.
struct Fungus {
  const char *id, *description, *help;
  Name soil;
  Maybe<Box> selection;
};
constexpr Fungus fungi[] = {
    {"warped_fungus", "Warped Fungus", "Warped fungus is a mushroom found in the nether's warped forest.",
        warped_nylium, {}},
    {"crimson_fungus", "Crimson Fungus", "Crimson fungus is a mushroom found in the nether's crimson forest.",
        crimson_nylium, Box{-3 / 16.0, -0.5, -3 / 16.0, 3 / 16.0, -2 / 16.0, 3 / 16.0}},
};

// On its own soil or plain netherrack, one time in five.
bool grow_huge(Pos pos, const Fungus& fungus) {
  const Name soil = node_name(pos.below());
  if (soil != fungus.soil && soil != netherrack) return false;
  if (random_int(1, attempts) != 1) return false;
  // Draws one of the fungus's files, for instance warped_fungus_1.mts to warped_fungus_3.mts.
  const auto huge =
      read_schematic(cat(module_folder("kyr_crimson"), "/schematics/", fungus.id, "_", random_int(1, forms), ".mts"));
  if (!huge) return false;
  // The fungus is removed only once the schematic has been read, so a file that cannot be read
  // leaves it standing. Centring in x and z then puts the stem where the fungus stood.
  remove_node(pos);
  return place_schematic(pos, *huge, {.turn = Turn::random, .centre_x = true, .centre_z = true});
}

void register_fungus(const Fungus& fungus) {
  ItemDef def = small_plant(fungus.id, S(fungus.description),
      {{"mushroom", 1}, {"attached_node", 1}, {"rover_takable", 1}, {"compostability", 65}});
  def.wield_image = def.inventory_image;
  def.light_source = 1;
  if (fungus.selection) def.selection_box = {*fungus.selection};
  def.fields.add(_tt_help(S(fungus.help)));
  def.fields.add(_doc_items_longdesc(S(fungus.help)));
  // Here pointed.under is the fungus itself; grow_huge looks for the soil one below it.
  def.fields.add(
      _on_bone_meal([fungus](ItemStack&, Object, const Pointed& pointed) { return grow_huge(pointed.under, fungus); }));
  register_node(cat("kyr_crimson:", fungus.id), def);
}

struct Undergrowth {
  const char *id, *description;
  int compostability;
  Box selection;
};
constexpr Box root_box{-6 / 16.0, -0.5, -6 / 16.0, 6 / 16.0, -4 / 16.0, 6 / 16.0};
constexpr Undergrowth roots[] = {
    {"warped_roots", "Warped Roots", 65, root_box}, {"crimson_roots", "Crimson Roots", 65, root_box}};
constexpr Undergrowth sprouts{
    "nether_sprouts", "Nether Sprouts", 50, {-4 / 16.0, -0.5, -4 / 16.0, 4 / 16.0, 0, 4 / 16.0}};

ItemDef undergrowth(const Undergrowth& plant) {
  ItemDef def = small_plant(
      plant.id, S(plant.description), {{"vines", 1}, {"shearsy", 1}, {"compostability", plant.compostability}});
  // Other nodes can be placed right into undergrowth and replace it, which register_fungus does
  // not allow for fungi.
  def.buildable_to = true;
  def.selection_box = {plant.selection};
  def.fields.add(_kyr_silk_touch_drop(false));
  return def;
}

}  // namespace

// Returns a definition that callers change before they register it: fungi add light and bone meal,
// roots and sprouts a selection box, and vines put in another tile and their own handlers. The id
// must fit the image's file name, as "warped_roots" does for kyr_crimson_warped_roots.png.
ItemDef small_plant(const char* id, Text description, std::initializer_list<Group> own_groups) {
  const std::string image = cat("kyr_crimson_", id, ".png");
  Groups groups{
      {"dig_immediate", 3}, {"dig_by_water", 1}, {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}, {"deco_block", 1}};
  for (const Group& group : own_groups) groups.add(group);
  return {
      .description = description,
      .groups = groups,
      .inventory_image = image,
      .sounds = kyr_sounds::node_sound_leaves_defaults(),
      .draw = Draw::plant,
      .tiles = {image},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .fields = {_kyr_blast_resistance(0)},
  };
}

void load_plants() {
  for (const Fungus& fungus : fungi) register_fungus(fungus);
  for (const Undergrowth& root : roots) register_node(cat("kyr_crimson:", root.id), undergrowth(root));
  ItemDef def = undergrowth(sprouts);
  // Sprouts are built like the roots, but plain digging yields nothing; the field for shears added
  // next makes the exception.
  def.drop = nothing;
  def.fields.add(_kyr_shears_drop(true));
  register_node("kyr_crimson:nether_sprouts", def);
}

void load_pots() {
  struct Potted {
    const char *id, *description, *old_name;
  };
  constexpr Potted all[] = {{"warped_fungus", "Warped Fungus", "warped fungus"},
      {"warped_roots", "Warped Roots", "warped roots"}, {"crimson_fungus", "Crimson Fungus", "crimson fungus"},
      {"crimson_roots", "Crimson Roots", "crimson roots"}};
  for (const Potted& plant : all)
    kyr_flowerpots::register_potted_flower(cat("kyr_crimson:", plant.id),
        {.name = plant.id, .desc = S(plant.description), .image = cat("kyr_crimson_", plant.id, ".png")});
  constexpr const char* pot = "kyr_flowerpots:flower_pot_";
  // Makes names with a space, such as "kyr_flowerpots:flower_pot_warped fungus", lead to the pot
  // whose name ends in "warped_fungus". The aliases rely on id and old_name standing for the same
  // plant in each row.
  for (const Potted& plant : all) register_alias(cat(pot, plant.old_name), cat(pot, plant.id));
}

}  // namespace tarnwick::kyr_crimson
