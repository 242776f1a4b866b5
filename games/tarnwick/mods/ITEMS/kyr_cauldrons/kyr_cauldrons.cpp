// kyr_cauldrons.cpp: cauldrons hold water or lava in three levels, which their names tell.
#include "kyr_cauldrons/kyr_cauldrons.h"
#include "doc/doc.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_cauldrons {
namespace {

constexpr Name empty = "kyr_cauldrons:cauldron";
// Seconds between two looks at who stands in a cauldron.
constexpr double look_seconds = 0.5;

struct State {
  double since_look = 0;
};
PerGame<State> state;

// The ending comes right after the level, so two thirds of water, river water and lava are "_2",
// "_2r" and "_2_lava". The function bathe reads the filling back from these names, so a new ending
// has to fit its checks.
struct Look {
  const char *ending, *description;  // of the node's name, and what players read
  Text surface;
};
Look look_of(Filling filling) {
  const char* water = "(kyr_core_water_source_animation.png^[verticalframe:16:0^[multiply:";
  switch (filling) {
    case Filling::lava:
      return {"_lava", "Cauldron (@1/3 Lava)", "(kyr_core_lava_source_animation.png^[verticalframe:16:0)"};
    case Filling::river_water: return {"r", "Cauldron (@1/3 River Water)", cat(water, "#0084FF)")};
    default: return {"", "Cauldron (@1/3 Water)", cat(water, "#3F76E4)")};
  }
}

// Feet, walls, and a floor up to the surface of what is in it.
Boxes shape(int level) {
  // Height of the floor or surface in sixteenths of a node, by level from 0 (empty) to 3. The
  // level is used as an index unchecked, so it must stay in that range.
  constexpr int surfaces[] = {5, 9, 12, 15};
  // Takes sixteenths counted from the node's corner and moves them to its centre: 0 becomes -0.5
  // and 16 becomes 0.5.
  const auto box = [](double x0, double y0, double z0, double x1, double y1, double z1) {
    return Box{x0 / 16 - 0.5, y0 / 16 - 0.5, z0 / 16 - 0.5, x1 / 16 - 0.5, y1 / 16 - 0.5, z1 / 16 - 0.5};
  };
  return {box(0, 5, 0, 2, 16, 16), box(14, 5, 0, 16, 16, 16), box(2, 5, 0, 14, 16, 2), box(2, 5, 14, 14, 16, 16),
      box(0, 3, 0, 16, surfaces[level], 16), box(0, 0, 0, 4, 3, 2), box(0, 0, 2, 2, 3, 4), box(12, 0, 0, 16, 3, 2),
      box(14, 0, 2, 16, 3, 4), box(0, 0, 14, 4, 3, 16), box(0, 0, 12, 2, 3, 14), box(12, 0, 14, 16, 3, 16),
      box(14, 0, 12, 16, 3, 14)};
}

// The collision box is that of an empty cauldron at every level, so whoever steps in sinks through
// the drawn surface to the floor at 5/16.
ItemDef cauldron_def(Text description, int level, Text surface) {
  return {
      .description = description,
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .draw = Draw::boxes,
      .tiles = {cat(surface, "^kyr_cauldrons_cauldron_top.png"),
          "kyr_cauldrons_cauldron_inner.png^kyr_cauldrons_cauldron_bottom.png", "kyr_cauldrons_cauldron_side.png"},
      .alpha = Alpha::opaque,
      .light_passes = true,
      .ground_content = false,
      .node_box = shape(level),
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
      .collision_box = shape(0),
      .fields = {_kyr_hardness(2), _kyr_blast_resistance(2)},
  };
}

// Gives back whatever the armor module answers, and plays the sound only if something was washed.
// The level stays the same.
Answer wash(Pos pos, const Node&, Object, ItemStack& stack) {
  const Answer washed = kyr_armor::wash_leather_armor(stack);
  if (washed) play_sound({"kyr_potions_bottle_pour", 0.5}, {.pos = Vec(pos), .distance = 16}, true);
  return washed;
}

// Water puts out whoever stands in it, and sinks by one level. Lava does the opposite.
void bathe(Object object) {
  const auto at = object.find_pos();
  // Only filled cauldrons are in this group, so an empty one does nothing to those standing in it.
  const auto pos = at ? find_node_near(*at, 0.4, {"group:cauldron_filled"}, true) : std::nullopt;
  if (!pos) return;
  const Node node = get_node(*pos);
  if (contains(node.name.str(), "lava")) return kyr_burning::set_on_fire(object, 5);
  // Water is used up only by someone who burns; others can stand in it without lowering it.
  if (!kyr_burning::is_burning(object)) return;
  kyr_burning::extinguish(object);
  const int left = group(node, "cauldron_filled") - 1;
  // From "_3r" comes "_2r", so river water stays river water, and below level 1 the plain empty
  // cauldron is left. Lava never gets this far.
  swap_node(*pos, {left ? Name(cat(empty, "_", left, node.name.str().ends_with("r") ? "r" : "")) : empty});
}

// Looks at players and mobs at most once in each half second; time beyond that is dropped when the
// clock goes back to 0.
void step(double seconds) {
  state->since_look += seconds;
  if (state->since_look < look_seconds) return;
  state->since_look = 0;
  for (const Player player : players()) bathe(player);
  for (const Object entity : all_entities())
    if (entity[is_mob]) bathe(entity);
}

void load() {
  ItemDef def = cauldron_def(S("Cauldron"), 0, "kyr_cauldrons_cauldron_inner.png");
  def.groups = {{"pickaxey", 1}, {"deco_block", 1}, {"cauldron", 1}};
  def.inventory_image = def.wield_image = "kyr_cauldrons_cauldron.png";
  def.fields.add(_tt_help(S("Stores water")));
  def.fields.add(_doc_items_longdesc(S(
      "Cauldrons are used to store water and slowly fill up under rain. They can also be used to wash off banners.")));
  def.fields.add(_doc_items_usagehelp(S(
      "Place a water bucket into the cauldron to fill it with water. Place an empty bucket on a full cauldron to "
      "retrieve the water. Place a water bottle into the cauldron to fill the cauldron to one third with water. "
      "Place a glass bottle in a cauldron with water to retrieve one third of the water. Use an emblazoned banner on "
      "a cauldron with water to wash off its top layer.")));
  register_node(empty, def);
  // Three fillings at three levels make nine nodes; the level takes the place of @1, as in
  // "Cauldron (2/3 Water)".
  for (const Filling filling : {Filling::water, Filling::lava, Filling::river_water})
    for (int level = 1; level <= 3; ++level)
      register_filled_cauldron(level, S(look_of(filling).description, level), filling);
  constexpr Name i = "kyr_core:iron_ingot";
  register_shaped(empty, {{i, "", i}, {i, "", i}, {i, i, i}});
  on_step.add(step);
}

const Module module{"kyr_cauldrons", {.needs = {"kyr_sounds", "doc", "kyrx_core"}}, load};

}  // namespace

void register_filled_cauldron(int level, Text description, Filling filling) {
  const Look look = look_of(filling);
  const Name name = cat(empty, "_", level, look.ending);
  ItemDef def = cauldron_def(description, level, look.surface);
  // The group "cauldron" is one above the level, as the empty one already has 1, so a full
  // cauldron has 4. The group "cauldron_filled" is the level itself, and bathe counts down from
  // it.
  def.groups = {{"pickaxey", 1}, {"not_in_creative_inventory", 1}, {"cauldron", 1 + level}, {"cauldron_filled", level},
      {"comparator_signal", level}};
  // Digging a filled cauldron yields the empty one, and the contents are lost.
  def.drop = empty;
  def.on_rightclick = wash;
  // Asks the same function as wash does, so only clicks that would wash something are taken.
  def.fields.add(clicked_with([](const ItemStack& held) { return bool(kyr_armor::wash_leather_armor(held)); }));
  def.fields.add(_doc_items_create_entry(false));
  register_node(name, def);
  doc::add_entry_alias("nodes", empty, "nodes", name);
}

}  // namespace tarnwick::kyr_cauldrons
