// kyr_composters.cpp: seven layers of compost make bone meal. The level is in the node's name.
#include "doc/doc.h"
#include "kyr_bone_meal/kyr_bone_meal.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_composters {
namespace {

constexpr Field<int> _kyr_compost_level{"_kyr_compost_level"};
constexpr Name composter = "kyr_composters:composter", ready = "kyr_composters:composter_ready",
               meal = "kyr_bone_meal:bone_meal";
constexpr int full = 7;

void play(Name sound, double gain, Pos pos) { play_sound({sound, gain}, {.pos = Vec(pos), .distance = 16}, true); }

// The draw runs from 0 to 100 with both ends in it, so a chance of 65 adds a layer for 66 of the
// 101 numbers, and 100 does every time. The level comes from the node's definition and the next
// node is found by name: composter_6 turns into composter_7, and composter_7 into composter_ready.
void composter_progress_chance(Pos pos, int chance) {
  if (chance < random_int(0, 100)) return;
  const int level = def_at(pos).fields[_kyr_compost_level].value_or(0);
  // Eight steps to a node: at level 4 the particles are centred half a node up.
  const Vec top = Vec(pos) + Vec{0, level / 8.0, 0}, half{0.5, 0.5, 0.5};
  kyr_bone_meal::add_bone_meal_particle(pos, {.minpos = top - half, .maxpos = top + half});
  swap_node(pos, {level < full ? Name(cat(composter, "_", level + 1)) : ready, 0});
  play("default_grass_footstep", 0.4, pos);
  // Only what is full ripens: a timer that ran on would ripen the next layers too early.
  if (level + 1 == full) start_timer(pos, 1);
  else stop_timer(pos);
}

Answer composter_add_item(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  const Player player(clicker);
  if (!player || player.holds(Key::sneak) || kyr_util::check_position_protection(pos, player)) return stack;
  // Read before take, which may use up the last item and leave nothing to ask.
  const int chance = group(stack.name, "compostability");
  if (stack.empty() || !chance) return stack;
  // The item is spent whether or not a layer comes of it; in creative mode it stays.
  if (!is_creative(player.name())) {
    stack.take();
    play("default_gravel_dug", 1, pos);
  }
  composter_progress_chance(pos, chance);
  return stack;
}

void composter_harvest(Pos pos, const Node&, Object clicker) {
  const Player player(clicker);
  if (!player || player.holds(Key::sneak) || kyr_util::check_position_protection(pos, player)) return;
  // A hopper that asked may have left a meal in dst, where offer_meal puts it in advance. It has
  // to go, or the same compost would pay out twice.
  inventory(pos).set("dst", 1, {});
  swap_node(pos, {composter, 0});
  add_item(pos, meal);
}

// Runs off the timer that composter_progress_chance starts at level 7, a second after the last
// layer.
void composter_ready(Pos pos) {
  swap_node(pos, {ready, 0});
  play("default_dig_snappy", 1, pos);
}

bool composts(const ItemStack& stack) { return group(stack.name, "compostability") > 0; }

kyr_util::HopperSlot refuse(Pos, Pos, Inventory&, Name) { return {}; }
// This just picks the stack to take and the slot to put it in; compost_from_hopper does the
// composting once the item lies in src.
kyr_util::HopperSlot take_from_hopper(Pos pos, Pos, Inventory& hopper, Name list) {
  Inventory& own = inventory(pos);
  return {&own, "src", kyr_util::select_stack(hopper, list, own, "src", composts, 1)};
}
kyr_util::HopperSlot offer_meal(Pos pos, Pos, Inventory& hopper, Name list) {
  Inventory& own = inventory(pos);
  // Put there on each request, and by set rather than by adding, so that asking again doesn't pile
  // up meals.
  own.set("dst", 1, meal);
  if (!hopper.has_room(list, meal)) return {};
  return {&own, "dst", 1};
}
void compost_from_hopper(Pos pos) {
  Inventory& own = inventory(pos);
  const int chance = group(own.at("src", 1).name, "compostability");
  // src has a single slot, so it is cleared whatever the outcome, or the next item would find it
  // taken.
  own.set("src", 1, {});
  if (chance) composter_progress_chance(pos, chance);
}

Boxes shape(int level) {
  return {{-0.5, -0.5, -0.5, -0.375, 0.5, 0.5}, {0.375, -0.5, -0.5, 0.5, 0.5, 0.5},
      {-0.375, -0.5, 0.375, 0.375, 0.5, 0.5}, {-0.375, -0.5, -0.5, 0.375, 0.5, -0.375},
      {-0.375, -0.5, -0.375, 0.375, (2 * level - 7) / 16.0, 0.375}};
}

ItemDef composter_def(Text description, int level, const char* inside) {
  ItemDef def{
      .description = description,
      .groups = {{"handy", 1}, {"material_wood", 1}, {"deco_block", 1}, {"dirtifier", 1}, {"flammable", 2},
          {"fire_encouragement", 3}, {"fire_flammability", 4}, {"container", 2}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::boxes,
      .tiles = {cat(inside, "^kyr_composter_top.png"), "kyr_composter_bottom.png", "kyr_composter_side.png"},
      .light_passes = true,
      .ground_content = false,
      .node_box = shape(level),
      .selection_box = {{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5}},
      .on_rightclick = composter_add_item,
      .fields = {_kyr_hardness(0.6), _kyr_blast_resistance(0.6), _kyr_compost_level(level), clicked_with(composts),
          kyr_util::_kyr_hoppers_on_try_pull(refuse), kyr_util::_kyr_hoppers_on_try_push(take_from_hopper),
          kyr_util::_kyr_hoppers_on_after_push(compost_from_hopper)},
  };
  return def;
}

void register_filled(Name name, ItemDef def, int signal) {
  for (const Group& group :
      {Group{"not_in_creative_inventory", 1}, Group{"not_in_craft_guide", 1}, Group{"comparator_signal", signal}})
    def.groups.add(group);
  // Dug at any level, it gives back the empty composter, and the compost is lost.
  def.drop = composter;
  def.fields.add(_doc_items_create_entry(false));
  register_node(name, def);
  doc::add_entry_alias("nodes", composter, "nodes", name);
}

void load() {
  ItemDef empty = composter_def(S("Composter"), 0, "kyr_composter_bottom.png");
  // Just the empty node has this callback. The filled ones come about by swap_node and use the
  // inventory made here, so they need it to be kept across the swap.
  empty.on_construct = [](Pos pos) {
    for (const Name list : {Name("src"), Name("dst")}) inventory(pos).set_size(list, 1);
  };
  empty.fields.add(_tt_help(S("Converts organic items into bone meal")));
  empty.fields.add(_doc_items_longdesc(S("Composters can convert various organic items into bone meal.")));
  empty.fields.add(_doc_items_usagehelp(S(
      "Use organic items on the composter to fill it with layers of compost. Every time an item is put in the "
      "composter, there is a chance that the composter adds another layer of compost. Some items have a bigger "
      "chance of adding an extra layer than other items. After filling up with 7 layers of compost, the composter is "
      "full. After a delay of approximately one second the composter becomes ready and bone meal can be retrieved "
      "from it. Right-clicking the composter takes out the bone meal and empties the composter.")));
  register_node(composter, empty);
  for (int level = 1; level <= full; ++level) {
    ItemDef def =
        composter_def(cat(S("Composter"), " (", level, "/7 ", S("filled"), ")"), level, "kyr_composter_compost.png");
    if (level == full) def.on_timer = composter_ready;
    register_filled(cat(composter, "_", level), def, level);
  }
  // Starts from the same definition at the full level, then takes back what belongs to filling: a
  // right click now harvests whatever is in hand, hoppers can't push, and pulling hands out the
  // meal.
  ItemDef done = composter_def(cat(S("Composter"), "(", S("ready for harvest"), ")"), full, "kyr_composter_ready.png");
  done.on_rightclick = composter_harvest;
  done.fields.remove("clicked_with");
  done.fields.set(kyr_util::_kyr_hoppers_on_try_push(refuse));
  done.fields.set(kyr_util::_kyr_hoppers_on_try_pull(offer_meal));
  done.fields.remove("_kyr_hoppers_on_after_push");
  // The meal has left with the hopper, so the composter starts over without composter_harvest.
  done.fields.add(kyr_util::_kyr_hoppers_on_after_pull([](Pos pos) { swap_node(pos, {composter, 0}); }));
  // Signals run from 1 to 7 with the layers, and 8 tells ready apart from merely full.
  register_filled(ready, done, full + 1);
  constexpr Name s = "group:wood_slab";
  register_shaped(composter, {{s, "", s}, {s, "", s}, {s, s, s}});
  register_fuel(composter, 15);
}

const Module module{"kyr_composters", {.needs = {"kyr_bone_meal", "kyr_sounds", "kyr_util", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_composters
