// snippets_kyr.cpp: armour, food, blocks, bows, potions and fireworks.
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_potions/potions.h"
#include "kyr_tt/parts.h"
#include "kyr_util/kyr_util.h"
#include "tt/numbers.h"
#include "wex_fireworks/wex_fireworks.h"

namespace tarnwick::kyr_tt {
namespace {

// An unknown item counts as 0, like one that lacks the group, so callers need no check of their
// own.
int rating(Name item, Name group) {
  const ItemDef* def = find_item(item);
  return def ? def->groups[group] : 0;
}

// The first group that matches decides, so an item gets one slot line at most.
Lines armor_slot_snippet(Name item) {
  if (rating(item, "armor_head") > 0) return lines(S("Head armor").str());
  if (rating(item, "armor_torso") > 0) return lines(S("Torso armor").str());
  if (rating(item, "armor_legs") > 0) return lines(S("Legs armor").str());
  if (rating(item, "armor_feet") > 0) return lines(S("Feet armor").str());
  return {};
}

// Without a stack this is the plain number of uses. With one, unbreaking stretches the uses first
// and the wear is taken from the stretched number: 100 uses with unbreaking 3 become 142, and at
// wear 32768 the text is "71/142".
std::string armor_durability(double uses, const ItemStack* stack) {
  if (!stack) return number_text(uses);
  if (const int unbreaking = kyr_enchanting::get_enchantment(*stack, "unbreaking"); unbreaking > 0)
    uses = std::floor(uses / (0.6 + 0.4 / (unbreaking + 1)));
  const double left = uses_left(uses, stack->wear);
  // An unworn piece shows one number instead of "142/142".
  return left == uses ? number_text(uses) : cat(left, "/", uses);
}

Lines armor_snippet(Name item, const ToolCaps*, const ItemStack* stack) {
  std::string text;
  if (const int points = rating(item, "kyr_armor_points"); points > 0) add_line(text, S("Armor points: @1", points));
  if (const int uses = rating(item, "kyr_armor_uses"); uses > 0)
    add_line(text, S("Armor durability: @1", armor_durability(uses, stack)));
  return lines(text);
}

Lines horse_armor_snippet(Name item) {
  // The group holds the percentage that still gets through, so a value of 40 is told as
  // "Protection: 60%".
  const int taken = rating(item, "horse_armor");
  return taken > 0 ? lines(S("Protection: @1%", 100 - taken)) : std::nullopt;
}

Lines eating_snippet(Name item) {
  const ItemDef* def = find_item(item);
  if (!def) return {};
  std::string text;
  if (const int hunger = def->groups["eatable"]; hunger > 0) add_line(text, S("Hunger points: +@1", hunger));
  // A missing field counts as 0 and gives no line. One decimal is kept, so 6 reads "+6.0".
  if (const double saturation = def->fields[_kyr_saturation].value_or(0); saturation > 0)
    add_line(text, S("Saturation points: +@1", tt::decimals(saturation, 1)));
  return lines(text);
}

Lines falling_snippet(Name item) {
  if (rating(item, "crush_after_fall") != 1) return {};
  // Sets its own colour, as this line is a warning and the default is green.
  return tt::Line{S("Deals damage when falling").str(), kyr_colors::YELLOW};
}

Lines flower_snippet(Name item) {
  // The value tells the kind of ground, not a strength. Items without the group give 0 and end in
  // the default case.
  switch (rating(item, "place_flowerlike")) {
    case 1: return lines(S("Grows on grass blocks or dirt").str());
    case 2: return lines(S("Grows on grass blocks, podzol, dirt or coarse dirt").str());
    default: return {};
  }
}

// Also those that no fire consumes are listed in the group.
Lines flammable_snippet(Name item) {
  const ItemDef* def = find_item(item);
  // Asks whether the group is there, not for its value, so -1 counts as well.
  return def && def->groups.has("flammable") ? lines(S("Flammable").str()) : std::nullopt;
}

Lines head_snippet(Name item) {
  if (!find_item(item)) return {};
  if (item == "kyr_heads:zombie") return lines(S("Zombie view range: -50%").str());
  if (item == "kyr_heads:skeleton") return lines(S("Skeleton view range: -50%").str());
  if (item == "kyr_heads:stalker") return lines(S("Stalker view range: -50%").str());
  return {};
}

// They dig nothing, so the uses aren't among their capabilities.
Lines rod_and_bow_snippet(Name item, const ToolCaps*, const ItemStack* stack) {
  // Compares the beginning of the name, so variants with something behind "kyr_bows:bow" are
  // covered too.
  if (!find_item(item) || (!item.starts_with("kyr_fishing:fishing_rod") && !item.starts_with("kyr_bows:bow")))
    return {};
  // The durability is worked out from a stack, so a fresh one stands in when the item in general
  // is asked for. That is why even the plain item reads "385/385 uses".
  const ItemStack one = stack ? *stack : ItemStack(item);
  const double uses = kyr_util::calculate_durability(one);
  return lines(S("Durability: @1", S("@1 uses", cat(uses_left(uses, one.wear), "/", uses))));
}

// Fractions of a second are dropped and single digits get a zero: 125.5 gives "2:05".
std::string minutes(double seconds) {
  const int whole = static_cast<int>(seconds);
  return cat(whole / 60, whole % 60 < 10 ? ":0" : ":", whole % 60);
}

// The share shortens the duration alone; level and factor stay as the dose has them. With 180
// seconds and a share of 0.75 the first line ends in "(2:15)". Each line ends with a break, which
// potion_snippet trims off behind the last effect. An unknown effect adds nothing.
std::string effect_lines(const kyr_potions::EffectEntry& entry, kyr_potions::Strength strength, double share) {
  const kyr_potions::Effect* effect = kyr_potions::find_effect(entry.effect);
  if (!effect) return "";
  const kyr_potions::Dose dose = kyr_potions::dose_of(entry, strength);
  std::string text = cat(effect->description, dose.level > 1 ? " " + kyr_util::to_roman(dose.level) : "", " (",
      minutes(dose.seconds * share), ")\n");
  // Effects that don't use a factor get 0 for it. The grey is set inside the text, within the
  // default colour that tt puts around the whole.
  if (effect->get_tt)
    text += colored("grey", effect->get_tt(effect->uses_factor ? effect->level_to_factor(dose.level) : 0)) + "\n";
  if (entry.effect_stacks) text += colored("grey", S("...stacks")) + "\n";
  return text;
}

// Plain ones are told at load, too: else tipped arrows that somebody picks up would differ from those just made, and
// they wouldn't join in one slot.
Lines potion_snippet(Name item, const ToolCaps*, const ItemStack* stack) {
  const ItemDef& def = item_def(item);
  if (def.groups["_kyr_potion"] != 1) return {};
  // Without a stack the default strength is used, so the item in general is described as the plain
  // potion.
  const kyr_potions::Strength strength = stack ? kyr_potions::strength_of(*stack) : kyr_potions::Strength{};
  double scale = 1;
  if (def.groups["splash_potion"] == 1) scale = kyr_potions::SPLASH_FACTOR;
  else if (def.groups["ling_potion"] == 1) scale = kyr_potions::LINGERING_FACTOR;
  std::string text;
  // The argument counts levels from 1: a potion with potent 1 passes 2, times the scale of its
  // kind.
  if (const auto* by_level = def.fields[kyr_potions::_dynamic_tt])
    text += (*by_level)((strength.potent + 1) * scale) + "\n";
  if (const auto* effects = def.fields[kyr_potions::_effect_list])
    for (const kyr_potions::EffectEntry& entry : *effects) {
      // Entries with a fixed duration last equally long in all kinds of bottles.
      const double bottle = entry.dur_variable ? scale : 1;
      // Ammunition takes the splash factor for all its effects, even those with a fixed duration.
      text += effect_lines(entry, strength, def.groups["ammo"] ? kyr_potions::SPLASH_FACTOR : bottle);
    }
  // Trimming can leave nothing, and then no line is added at all.
  return lines(std::string(trim(text)));
}

Lines rocket_snippet(Name, const ToolCaps*, const ItemStack* stack) {
  // The text depends on what is stored in the stack, so the item in general gets no lines from
  // here.
  const auto* text = stack ? stack->def().fields[wex_fireworks::_wex_fireworks_tt] : nullptr;
  if (!text) return {};
  // A rocket without stored stars passes an empty table on, so the text function needs no case for
  // it.
  const Value stars = deserialize(stack->meta().text("wex_fireworks:stars"));
  return lines(
      std::string(trim((*text)(stack->meta().real("wex_fireworks:duration"), stars ? stars : Value::table()))));
}

Lines star_snippet(Name, const ToolCaps*, const ItemStack* stack) {
  if (!stack || !stack->def().groups["firework_star"]) return {};
  // A star with no stored effect counts as "generic", which gives it a line too.
  const Value effect = deserialize(stack->meta().text("wex_fireworks:star_effect"));
  return lines(wex_fireworks::star_tt(effect ? effect : Value::table({{"fn", "generic"}})));
}

}  // namespace

void load_game_snippets() {
  // Lines appear in this order: a helmet tells its slot, then its points and then its durability.
  // These snippets come behind the base ones, since they are registered after them.
  const tt::Snippet snippets[] = {
      armor_slot_snippet,
      armor_snippet,
      horse_armor_snippet,
      eating_snippet,
      falling_snippet,
      flower_snippet,
      flammable_snippet,
      head_snippet,
      rod_and_bow_snippet,
      potion_snippet,
      rocket_snippet,
      star_snippet,
  };
  for (const tt::Snippet& snippet : snippets) tt::register_snippet(snippet);
}

}  // namespace tarnwick::kyr_tt
