// brewing.cpp: what ingredients make of potions.
#include <deque>
#include "kyr_potions/parts.h"
#include "kyr_wip/kyr_wip.h"
#include "tt/tt.h"

namespace tarnwick::kyr_potions {
namespace {

// Here spider_eye is the fermented eye, which inverts potions. The plain eye from kyr_mobitems is
// an ordinary ingredient in the tables below.
constexpr Name redstone = "corvels:wire_00000000_off", glowstone = "kyr_nether:glowstone_dust",
               gunpowder = "kyr_mobitems:gunpowder", dragon_breath = "kyr_potions:dragon_breath",
               spider_eye = "kyr_potions:fermented_spider_eye";

struct Row {
  Name ingredient, potion;
};
// Serves plain and river water alike. Several of these ingredients are also modifiers, but a row
// here wins: redstone in water gives the mundane potion and glowstone the thick one, with no
// attempt to extend or enhance.
constexpr Row water_table[] = {
    {"kyr_nether:nether_wart_item", "kyr_potions:awkward"},
    {"kyr_potions:fermented_spider_eye", "kyr_potions:weakness"},
    {"kyr_potions:speckled_melon", "kyr_potions:mundane"},
    {"kyr_core:sugar", "kyr_potions:mundane"},
    {"kyr_mobitems:magma_cream", "kyr_potions:mundane"},
    {"kyr_mobitems:blaze_powder", "kyr_potions:mundane"},
    {"corvels:wire_00000000_off", "kyr_potions:mundane"},
    {"kyr_mobitems:ghast_tear", "kyr_potions:mundane"},
    {"kyr_mobitems:spider_eye", "kyr_potions:mundane"},
    {"kyr_mobitems:rabbit_foot", "kyr_potions:mundane"},
    {"kyr_nether:glowstone_dust", "kyr_potions:thick"},
    {"kyr_mobitems:gunpowder", "kyr_potions:water_splash"},
};
constexpr Row awkward_table[] = {
    {"kyr_potions:speckled_melon", "kyr_potions:healing"},
    {"kyr_farming:carrot_item_gold", "kyr_potions:night_vision"},
    {"kyr_core:sugar", "kyr_potions:swiftness"},
    {"kyr_mobitems:magma_cream", "kyr_potions:fire_resistance"},
    {"kyr_mobitems:blaze_powder", "kyr_potions:strength"},
    {"kyr_fishing:pufferfish_raw", "kyr_potions:water_breathing"},
    {"kyr_mobitems:ghast_tear", "kyr_potions:regeneration"},
    {"kyr_mobitems:spider_eye", "kyr_potions:poison"},
    {"kyr_flowers:wither_rose", "kyr_potions:withering"},
    {"kyr_mobitems:rabbit_foot", "kyr_potions:leaping"},
    {"kyr_flowers:fourleaf_clover", "kyr_potions:luck"},
    {"kyr_farming:potato_item_poison", "kyr_potions:nausea"},
    {"kyr_mobitems:spectre_membrane", "kyr_potions:slow_falling"},
    {"kyr_core:apple_gold", "kyr_potions:resistance"},
    {"kyr_mobitems:aery_charge", "kyr_potions:haste"},
    {"kyr_mobitems:crystalline_drop", "kyr_potions:absorption"},
    {"kyr_mobitems:earthen_ash", "kyr_potions:stone_cloak"},
    {"kyr_mobitems:shiny_ice_crystal", "kyr_potions:frost"},
};
constexpr Row mundane_table[] = {{"kyr_potions:fermented_spider_eye", "kyr_potions:weakness"}};
constexpr Row thick_table[] = {
    {"kyr_crimson:shroomlight", "kyr_potions:glowing"},
    {"kyr_mobitems:nether_star", "kyr_potions:ominous"},
    {"kyr_mobitems:ink_sac", "kyr_potions:blindness"},
    {"kyr_farming:carrot_item_gold", "kyr_potions:saturation"},
};
// Lists drinkable forms only; invert_all_forms adds the splash and lingering ones. It can't be
// read backwards, since swiftness and leaping both turn into slowness.
constexpr struct {
  Name potion, inverted;
} inversion_table[] = {
    {"kyr_potions:healing", "kyr_potions:harming"},
    {"kyr_potions:swiftness", "kyr_potions:slowness"},
    {"kyr_potions:leaping", "kyr_potions:slowness"},
    {"kyr_potions:night_vision", "kyr_potions:invisibility"},
    {"kyr_potions:poison", "kyr_potions:harming"},
    {"kyr_potions:luck", "kyr_potions:bad_luck"},
    {"kyr_potions:haste", "kyr_potions:fatigue"},
    {"kyr_potions:saturation", "kyr_potions:food_poisoning"},
    {"kyr_potions:slow_falling", "kyr_potions:levitation"},
    {"kyr_potions:absorption", "kyr_potions:health_boost"},
    {"kyr_potions:glowing", "kyr_potions:darkness"},
};
constexpr Name unfinished[] = {"kyr_potions:night_vision", "kyr_potions:night_vision_splash",
    "kyr_potions:night_vision_lingering", "kyr_potions:night_vision_arrow"};

struct State {
  // A deque, because the maps below keep pointers to these tables, and emplace_back on a deque
  // leaves the existing elements where they are. A vector could move them and leave the pointers
  // dangling.
  std::deque<Brews> others;  // registered by other modules
  Brews water, awkward, mundane, thick, inversion;
  // The two maps are keyed the opposite way round: ingredient_potions goes from potion to a table
  // by ingredient, table_modifiers from ingredient to a table by potion.
  std::map<Name, const Brews*> ingredient_potions, table_modifiers;
  // By ingredient, for changes that keep the item and alter only its metadata. An empty stack from
  // a handler means that nothing can be brewed.
  std::map<Name, Handler<ItemStack(const ItemStack&)>> meta_modifiers;
};
PerGame<State> state;

void refuse_when(bool wrong, const char* why) {
  if (wrong) throw std::runtime_error(why);
}
void refuse_twice(bool there) { refuse_when(there, "Attempt to register the same ingredient twice!"); }

// A second row for the same ingredient throws instead of replacing the first, so two modules can't
// silently overrule each other. The same ingredient in different tables is fine.
void register_brew(Brews& table, Name ingredient, Name potion) {
  refuse_twice(table.contains(ingredient));
  refuse_when(ingredient.empty(), "Invalid argument! ingr must be a string");
  refuse_when(potion.empty(), "Invalid argument! potion must be a string");
  table[ingredient] = potion;
}
// Keeps the address, not a copy, so the table must live as long as the state. In return, rows
// added to it later still take effect.
void set_ingredients(Name potion, const Brews& by_ingredient) {
  refuse_twice(state->ingredient_potions.contains(potion));
  refuse_when(potion.empty(), "Invalid argument! input must be a string");
  state->ingredient_potions[potion] = &by_ingredient;
}
void set_modifier(Name ingredient, const Brews& by_potion) {
  refuse_twice(state->table_modifiers.contains(ingredient));
  refuse_when(ingredient.empty(), "Invalid argument! ingr must be a string");
  state->table_modifiers[ingredient] = &by_potion;
}

// Looks up the table first and the row in it second. Either one missing gives an empty name, which
// get_alchemy takes as a reason to try the next way.
Name brewed(const std::map<Name, const Brews*>& tables, Name table, Name key) {
  const auto found = tables.find(table);
  if (found == tables.end()) return {};
  const auto row = found->second->find(key);
  return row == found->second->end() ? Name() : row->second;
}

// Redstone makes it last longer, glowstone makes it stronger: one of them, and once. Only drinkable potions take them.
ItemStack strengthen(const ItemStack& potion, const Field<bool>& possible, int Strength::*what, Strength now) {
  if (!find_potion(potion.name) || !potion.def().fields[possible] || strength_of(potion).*what) return {};
  ItemStack result = potion;
  set_strength(result, now);
  return result;
}
// The pair is potent, then plus. A potion that is already potent may still be extended, but {0,
// level} takes its potency away.
ItemStack extend(const ItemStack& potion) {
  return strengthen(potion, has_plus, &Strength::plus, {0, potion.def().fields[_default_extend_level].value_or(1)});
}
// The stored value counts from zero: a _default_potent_level of 2 is kept as potent 1.
ItemStack enhance(const ItemStack& potion) {
  return strengthen(
      potion, has_potent, &Strength::potent, {potion.def().fields[_default_potent_level].value_or(1) - 1, 0});
}

// What holds for two drinkable potions holds for their other forms.
void invert_all_forms() {
  Brews& table = state->inversion;
  // Walks over a copy, because the body adds rows to the table itself; otherwise the loop could
  // meet its own new rows, such as "_splash" names, and look for potions of that name.
  for (const auto& [from, to] : Brews(table)) {
    const Potion *potion = find_potion(from), *inverted = find_potion(to);
    // The message names the missing side: the inverted potion if the first one was found, else the
    // first.
    if (!potion || !inverted) throw std::runtime_error(cat("No potion ", potion ? to : from, " to invert"));
    if (!potion->has_splash || !inverted->has_splash) continue;
    table[cat(from, "_splash")] = cat(to, "_splash");
    // Needs both potions to have the form. Healing to harming thus brings healing_splash to
    // harming_splash, and the lingering pair only if both potions linger.
    if (potion->has_lingering && inverted->has_lingering) table[cat(from, "_lingering")] = cat(to, "_lingering");
  }
  set_modifier(spider_eye, table);
}

}  // namespace

// Three ways are tried in order: the potion's own ingredients, then the ingredient's table of
// potions, then its metadata modifier. An empty stack means that the two don't react.
ItemStack get_alchemy(Name ingredient, const ItemStack& potion) {
  Name result = brewed(state->ingredient_potions, potion.name, ingredient);
  if (result.empty()) result = brewed(state->table_modifiers, ingredient, potion.name);
  if (!result.empty()) {
    ItemStack stack(result);
    // The metadata goes along to the new item, so an extended potion stays extended when gunpowder
    // makes it a splash potion. The description is rebuilt afterwards, once the new stack has its
    // metadata.
    if (potion.has_meta()) stack.meta().assign(potion.meta().fields());
    tt::reload_itemstack_description(stack);
    return stack;
  }
  const auto modifier = state->meta_modifiers.find(ingredient);
  return modifier == state->meta_modifiers.end() ? ItemStack() : modifier->second(potion);
}

// Keeps its own copy in the state, so the caller's table may go away, and later changes to that
// table have no effect here.
void register_ingredient_potion(Name potion, const Brews& by_ingredient) {
  set_ingredients(potion, state->others.emplace_back(by_ingredient));
}
// Holds for river water too, since both names point to this one table.
void register_water_brew(Name ingredient, Name potion) { register_brew(state->water, ingredient, potion); }
void register_awkward_brew(Name ingredient, Name potion) { register_brew(state->awkward, ingredient, potion); }
void register_mundane_brew(Name ingredient, Name potion) { register_brew(state->mundane, ingredient, potion); }
void register_thick_brew(Name ingredient, Name potion) { register_brew(state->thick, ingredient, potion); }
void register_table_modifier(Name ingredient, const Brews& by_potion) {
  set_modifier(ingredient, state->others.emplace_back(by_potion));
}
// Must be called before all mods are loaded: invert_all_forms runs then, once, and a pair added
// later would get no splash or lingering form.
void register_inversion_recipe(Name potion, Name inverted) {
  refuse_when(state->inversion.contains(potion), "Attempt to register the same input twice!");
  refuse_when(potion.empty(), "Invalid argument! input must be a string");
  refuse_when(inverted.empty(), "Invalid argument! output must be a string");
  state->inversion[potion] = inverted;
}
// Asked last in get_alchemy, so a table row for the same ingredient and potion wins over this
// handler.
void register_meta_modifier(Name ingredient, Handler<ItemStack(const ItemStack&)> modify) {
  refuse_twice(state->meta_modifiers.contains(ingredient));
  refuse_when(ingredient.empty(), "Invalid argument! ingr must be a string");
  refuse_when(!modify, "Invalid argument! mod_func must be a function");
  state->meta_modifiers[ingredient] = modify;
}

void load_brewing() {
  for (const auto& [ingredient, potion] : water_table) register_water_brew(ingredient, potion);
  for (const auto& [ingredient, potion] : awkward_table) register_awkward_brew(ingredient, potion);
  for (const auto& [ingredient, potion] : mundane_table) register_mundane_brew(ingredient, potion);
  for (const auto& [ingredient, potion] : thick_table) register_thick_brew(ingredient, potion);
  // The tables are joined to their potions by address, so modules that register brews after this
  // point still reach them.
  set_ingredients("kyr_potions:water", state->water);
  set_ingredients("kyr_potions:river_water", state->water);
  set_ingredients("kyr_potions:awkward", state->awkward);
  set_ingredients("kyr_potions:mundane", state->mundane);
  set_ingredients("kyr_potions:thick", state->thick);

  Brews splash, lingering;
  // Only potions registered by now get these recipes. The lingering table is keyed by the splash
  // item, so the steps can't be skipped: healing with gunpowder gives healing_splash, and only
  // that with dragon breath gives healing_lingering.
  for (const Potion& potion : registered_potions()) {
    const std::string thrown = cat(potion.item, "_splash");
    if (potion.has_splash) splash[potion.item] = thrown;
    if (potion.has_splash && potion.has_lingering) lingering[thrown] = cat(potion.item, "_lingering");
  }
  // The two local tables are copied into the state here, so they may end with this function.
  register_table_modifier(gunpowder, splash);
  register_table_modifier(dragon_breath, lingering);
  for (const auto& [potion, inverted] : inversion_table) register_inversion_recipe(potion, inverted);
  register_meta_modifier(redstone, extend);
  register_meta_modifier(glowstone, enhance);
  // Put off until all mods are loaded, so that the pairs and potions of other modules are there
  // when the forms are derived.
  on_mods_loaded.add(invert_all_forms);

  for (const Name item : unfinished) kyr_wip::register_wip_item(item);
}

}  // namespace tarnwick::kyr_potions
