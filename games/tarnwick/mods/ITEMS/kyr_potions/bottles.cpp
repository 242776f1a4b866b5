// bottles.cpp: glass bottles, the two kinds of water that fill them, and the other plain things to brew with.
#include "kyr_potions/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_potions {
namespace {

constexpr Name glass_bottle = "kyr_potions:glass_bottle", water = "kyr_potions:water",
               river_water = "kyr_potions:river_water";
// Only a prefix: the suffixes in the two tables below complete it, and the bare name is the empty
// cauldron.
constexpr const char* cauldron = "kyr_cauldrons:cauldron";

// What stands behind the name of a cauldron now, and after a bottle of water or river water.
// It keeps the kind that it holds.
struct Filling {
  const char *now, *water, *river_water;
};
// Only an empty cauldron takes its kind from the bottle. River water poured on "_1" gives "_2",
// and plain water on "_1r" gives "_2r". The full levels "_3" and "_3r" have no row, so a bottle
// used on them is drunk instead.
constexpr Filling cauldron_levels[] = {
    {"", "_1", "_1r"},
    {"_1", "_2", "_2"},
    {"_2", "_3", "_3"},
    {"_1r", "_2r", "_2r"},
    {"_2r", "_3r", "_3r"},
};
// The same after a bottle was filled from it.
struct Taking {
  const char *now, *left;
  bool river;
};
// The empty cauldron has no row, so fill_bottle hands the bottles back unchanged there. The last
// level of either kind leaves the same empty cauldron.
constexpr Taking cauldron_takings[] = {
    {"_3", "_2", false},
    {"_2", "_1", false},
    {"_1", "", false},
    {"_3r", "_2r", true},
    {"_2r", "_1r", true},
    {"_1r", "", true},
};

// True means that the place is protected, and the attempt has then been recorded. So callers ask
// only when they are about to change the node, and return the stack as it was.
bool refuse(Pos pos, Object user) {
  if (!is_protected(pos, user.name())) return false;
  record_violation(pos, user.name());
  return true;
}
void play_at(Pos pos, const char* sound) { play_sound({sound, 0.5}, {.pos = pos, .distance = 16}, true); }

// What the pointed node does with the click, when it does something.
Answer clicked(ItemStack& stack, Object user, const Pointed& pointed) {
  // The handler gets the stack by reference and may change it, so a copy is kept for the
  // comparison. An answer equal to that copy counts as no answer, and the bottle goes on with its
  // own use.
  const ItemStack before = stack;
  const Answer answer = kyr_util::call_on_rightclick(stack, user, pointed);
  return answer && !(*answer == before) ? answer : Answer();
}

// Returns what the hand holds afterwards. A single bottle is simply replaced by the filled one.
// From a stack of five, one is taken, four stay in hand and the filled one goes to the inventory
// or to the ground.
ItemStack take_water(ItemStack& bottles, Object user, Pos pos, Name filled) {
  play_at(pos, "kyr_potions_bottle_fill");
  if (is_creative(user.name())) {
    // In creative mode no bottle is used up, so a filled one is added only if the main list has
    // none; otherwise each click would add another.
    if (!user.inventory().contains("main", filled)) user.inventory().add("main", filled);
    return bottles;
  }
  if (bottles.count == 1) return filled;
  bottles.take();
  give_or_drop(user, user.pos(), filled);
  return bottles;
}

Answer fill_bottle(ItemStack& bottles, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return bottles;
  if (const Answer answer = clicked(bottles, user, pointed)) return answer;
  const Pos pos = pointed.under;
  const Node node = get_node(pos);
  // Asked before the general test for water, which would hand out the plain kind if this node is
  // in that group. Sources are not changed, so no protection is asked for; flowing water fills
  // nothing.
  if (node.name == "kyrx_core:river_water_source") return take_water(bottles, user, pos, river_water);
  if (group(node, "water") && item_def(node).liquid == Liquid::source) return take_water(bottles, user, pos, water);
  if (!node.name.starts_with("kyr_cauldrons:")) return bottles;
  if (refuse(pos, user)) return bottles;
  for (const Taking& taking : cauldron_takings) {
    if (node.name != Name(cat(cauldron, taking.now))) continue;
    // The cauldron's level falls by one before the bottle is handed out, and the matched row also
    // tells which kind of water goes into it.
    set_node(pos, {cat(cauldron, taking.left)});
    return take_water(bottles, user, pos, taking.river ? river_water : water);
  }
  return bottles;
}

bool is_dirt(const Node& node) { return node.name == "kyr_core:dirt" || node.name == "kyr_core:coarse_dirt"; }

// What the node becomes under such a bottle; "" = nothing.
Name pour_on(const Node& node, Name bottle) {
  for (const auto& [now, with_water, with_river_water] : cauldron_levels)
    if (node.name == Name(cat(cauldron, now))) return cat(cauldron, bottle == water ? with_water : with_river_water);
  return is_dirt(node) ? Name("kyr_mud:mud") : Name();
}

Answer drink(ItemStack& bottle, Object user, const Pointed& pointed) {
  return eat_item(bottle, user, pointed, 0, glass_bottle);
}

Answer pour_or_drink(ItemStack& bottle, Object user, const Pointed& pointed) {
  const Pos pos = pointed.under;
  const Name now = pointed.kind == Pointed::node ? pour_on(get_node(pos), bottle.name) : Name();
  // Whoever drinks hands the click to the node first, so here only those hear of it that take the water.
  if (now.empty()) return drink(bottle, user, pointed);
  if (const Answer answer = clicked(bottle, user, pointed)) return answer;
  // Comes after the node's own handler has had the click and before anything changes, so a
  // protected node keeps its state and the user keeps the full bottle.
  if (refuse(pos, user)) return bottle;
  set_node(pos, {now});
  play_at(pos, "kyr_potions_bottle_pour");
  return is_creative(user.name()) ? bottle : add_to_others(user, glass_bottle);
}

// Returns what stays in the dispenser. Dirt turns to mud and leaves an empty bottle, another
// walkable node leaves the full bottle where it is, and into a node that isn't walkable the bottle
// is thrown out as an item.
Answer dispense(ItemStack& bottle, Pos, Pos front, const Node& node) {
  if (!is_dirt(node)) {
    if (item_def(node).walkable) return bottle;
    add_item(front, bottle);
    return ItemStack();
  }
  set_node(front, {"kyr_mud:mud"});
  play_at(front, "kyr_potions_bottle_pour");
  return ItemStack(glass_bottle);
}

constexpr const char* usagehelp =
    "Hold the right mouse button to drink (“place 2”). Place this item on a cauldron to "
    "pour the water into the cauldron.";
constexpr const char* river_usagehelp =
    "Hold the right mouse button to drink (“place 2”). Place this item on a "
    "cauldron to pour the river water into the cauldron.";

// Both bottles share the same handlers, which tell them apart by the item's name. The stack limit
// of one matters: dispense and pour_or_drink swap the whole stack for a single glass bottle. The
// parameter usagehelp hides the constant of the same name, so the river bottle shows its own text.
void register_water(Name name, Text description, Text longdesc, Text usagehelp, const char* color) {
  const std::string image = bottle_image(color);
  register_craftitem(name,
      {
          .description = description,
          .groups = {{"brewitem", 1}, {"food", 3}, {"can_eat_when_full", 1}, {"water_bottle", 1}, {"bottle", 1}},
          .inventory_image = image,
          .wield_image = image,
          .stack_max = 1,
          .on_place = pour_or_drink,
          .on_secondary_use = drink,
          .fields = {_tt_help(S("No effect")), _doc_items_longdesc(longdesc), _doc_items_usagehelp(usagehelp),
              _on_dispense(dispense), _dispense_into_walkable(true)},
      });
}

// Roses of the underworld wither whoever stands in them.
struct State {
  // Seconds gathered since the players were last looked at.
  double since_look = 0;
};
PerGame<State> state;
// Looks about twice a second instead of at every step. The time starts again at zero, so any
// surplus is dropped: with steps of 0.2 seconds the look comes at 0.6, not at 0.5.
void step(double seconds) {
  if (!reached(state->since_look += seconds, 0.5)) return;
  state->since_look = 0;
  // The 0.2 lifts the point off the boundary between two nodes. Feet on a floor whose top is at
  // 9.5 give 9.7, which lies clearly in node 10, where the flower stands.
  for (const Player player : players())
    if (get_node(node_at(player.pos() + Vec{0, 0.2, 0})).name == "kyr_flowers:wither_rose")
      withering_func(player, 1, 2);
}

}  // namespace

void load_bottles() {
  register_craftitem("kyr_potions:fermented_spider_eye",
      {
          .description = S("Fermented Spider Eye"),
          .groups = {{"brewitem", 1}},
          .inventory_image = "kyr_potions_spider_eye_fermented.png",
          .wield_image = "kyr_potions_spider_eye_fermented.png",
          .stack_max = 64,
          .fields = {_doc_items_longdesc(S("Try different combinations to create potions."))},
      });
  // Liquids must be pointable here, or a click would pass through the water and fill_bottle would
  // never see a source.
  register_craftitem(glass_bottle,
      {
          .description = S("Glass Bottle"),
          .groups = {{"brewitem", 1}},
          .inventory_image = "kyr_potions_potion_bottle.png",
          .wield_image = "kyr_potions_potion_bottle.png",
          .liquids_pointable = true,
          .on_place = fill_bottle,
          .fields = {_tt_help(S("Liquid container")),
              _doc_items_longdesc(
                  S("A glass bottle is used as a container for liquids and can be used to collect water directly.")),
              _doc_items_usagehelp(S("To collect water, use it on a cauldron with water (which removes a level of "
                                     "water) or any water source (which removes no water)."))},
      });
  register_water(water, S("Water Bottle"),
      S("Water bottles can be used to fill cauldrons. Drinking water has no effect."), S(usagehelp), "#0022FF");
  register_water(river_water, S("River Water Bottle"),
      S("River water bottles can be used to fill cauldrons. Drinking it has no effect."), S(river_usagehelp),
      "#0044FF");
  register_craftitem("kyr_potions:speckled_melon",
      {
          .description = S("Glistering Melon"),
          .groups = {{"brewitem", 1}},
          .inventory_image = "kyr_potions_melon_speckled.png",
          .stack_max = 64,
          .fields = {_doc_items_longdesc(S(
              "This shiny melon is full of tiny gold nuggets and would be nice in an item "
              "frame. It isn't edible, but it is what makes potions of healing."))},
      });

  constexpr Name glass = "kyr_core:glass", nugget = "kyr_core:gold_nugget";
  register_shapeless("kyr_potions:fermented_spider_eye",
      {"kyr_mushrooms:mushroom_brown", "kyr_core:sugar", "kyr_mobitems:spider_eye"});
  register_shaped("kyr_potions:glass_bottle 3", {{glass, "", glass}, {"", glass, ""}});
  register_shaped("kyr_potions:speckled_melon",
      {{nugget, nugget, nugget}, {nugget, "kyr_farming:melon_item", nugget}, {nugget, nugget, nugget}});
  // The withering depends on this: since_look grows only through these calls.
  on_step.add(step);
}

}  // namespace tarnwick::kyr_potions
