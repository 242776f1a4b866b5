// chance.cpp: enchantments that nobody chose, and those that pass from one item to another.
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {
namespace {

// Draws enchantments by chance and merges those of two items. generate_random_enchantments turns a
// level into a strength, then draws on a working copy while halving that strength; the reliable
// form repeats this until something comes out, and enchant_randomly writes it on the stack. Draws
// use the caller's Random if there is one, otherwise the general generator.
int random(Random* source, int low, int high) {
  return static_cast<int>((source ? *source : general_random()).next(low, high));
}
double random(Random* source) { return source ? source->next() / 32767.0 : random_real(); }

// The highest level that such a strength gives; 0 = none.
int level_for(const Enchantment& enchantment, int strength) {
  const List<PowerRange>& ranges = enchantment.power_range_table;
  // Searched from the top because ranges overlap. A strength above all ranges fits none either: 70
  // gives 0 for sharpness, which ends at 65.
  for (int level = std::min<int>(enchantment.max_level, static_cast<int>(ranges.size())); level > 0; --level)
    if (strength >= ranges[level - 1].min && strength <= ranges[level - 1].max) return level;
  return 0;
}

// The level that the player pays for, more for materials that take enchantments well, and up to 15 percent by chance.
int strength_of(int enchantability, double level, Random* source) {
  const int bonus = enchantability / 4;
  // Enchantability 10 makes bonus 2, so level 30 becomes 31 to 35.
  level += 1 + random(source, 0, bonus) + random(source, 0, bonus);
  // Two fractions less 1 lie between -1 and 1, mostly near 0. From 35 this leads to 30 to 40 after
  // rounding.
  level += level * (random(source) + random(source) - 1) * 0.15;
  return std::max(static_cast<int>(std::floor(level + 0.5)), 1);
}

}  // namespace

Name get_random_enchantment(
    const ItemStack& stack, bool treasure, bool weighted, const List<Name>& exclude, Random* source) {
  std::vector<Name> candidates;
  for (const auto& [id, enchantment] : enchantments()) {
    const Check check = can_enchant(stack, id, 1);
    if (!check || !(check.primary || treasure) || std::ranges::find(exclude, id) != exclude.end()) continue;
    // An id is entered as often as its weight, so weight 10 is drawn twice as often as weight 5.
    candidates.insert(candidates.end(), weighted ? int(enchantment.weight) : 1, id);
  }
  if (candidates.empty()) return {};
  return candidates[random(source, 1, static_cast<int>(candidates.size())) - 1];
}

std::optional<Enchanting> generate_random_enchantments(const ItemStack& stack, double level, const Chance& chance) {
  const int enchantability = get_enchantability(stack.name);
  if (enchantability == -1 || (!chance.ignore_already_enchanted && !can_enchant_freshly(stack.name))) return {};
  // Enchanting the copy lets the next draw see what was already chosen, while the caller's stack
  // stays as it is.
  ItemStack copy = stack;
  Enchanting result;
  int strength = strength_of(enchantability, level, chance.random);
  for (bool first = true; strength > 0; first = false, strength /= 2) {
    const Name id = get_random_enchantment(copy, chance.treasure, true, {}, chance.random);
    if (id.empty()) break;
    const int its_level = level_for(*find_enchantment(id), strength);
    // A first draw without a fitting level ends the attempt; later ones are merely skipped.
    if (first && !its_level) return {};
    if (first) result.description = get_enchantment_description(id, its_level);
    if (its_level) {
      result.enchantments[id] = its_level;
      copy = enchant(copy, id, its_level);
    }
    // Strength 30 goes on in about 31 of 50 cases, then 15 in about 16 of 50.
    if (!chance.no_reduced_bonus_chance && random(chance.random) >= (strength + 1) / 50.0) break;
  }
  if (result.enchantments.empty()) return {};
  return result;
}

Enchantments generate_random_enchantments_reliable(const ItemStack& stack, double level, const Chance& chance) {
  constexpr int patience = 1000;  // some items take nothing at such a level
  for (int i = 0; i < patience; ++i)
    if (const auto enchanting = generate_random_enchantments(stack, level, chance)) return enchanting->enchantments;
  return {};
}

ItemStack enchant_randomly(ItemStack stack, double level, const Chance& chance) {
  const Enchantments chosen = generate_random_enchantments_reliable(stack, level, chance);
  if (chosen.empty()) return stack;
  set_enchanted_itemstring(stack);
  set_enchantments(stack, chosen);
  return stack;
}

ItemStack enchant_uniform_randomly(ItemStack stack, const List<Name>& exclude, Random* source) {
  const Name id = get_random_enchantment(stack, true, false, exclude, source);
  // Level and enchantment are drawn evenly, without regard to weights or power ranges.
  return id.empty() ? stack : enchant(stack, id, random(source, 1, find_enchantment(id)->max_level));
}

bool combine(ItemStack& stack, const ItemStack& with) {
  const Name twin = get_enchanted_itemstring(stack.name);
  // Comparing the enchanted names lets a plain tool match its enchanted form.
  const bool is_alike = get_enchanted_itemstring(with.name) == twin && !group(with.name, "disable_repair");
  if (twin.empty() || !(is_alike || is_book(with.name))) return false;
  const Enchantments before = get_enchantments(stack);
  Enchantments merged = before;
  for (const auto& [id, level] : get_enchantments(with)) {
    const Enchantment* enchantment = find_enchantment(id);
    if (!enchantment || level <= 0) continue;
    if (const auto own = merged.find(id); own != merged.end()) {
      // Equal levels rise by one up to the maximum: 3 and 3 give 4, while 3 and 2 stay 3.
      own->second = own->second == level && level < enchantment->max_level ? level + 1 : std::max(own->second, level);
    } else if (item_supports_enchantment(stack.name, id).supported &&
               std::ranges::none_of(enchantment->incompatible, [&](Name other) { return merged.contains(other); })) {
      merged[id] = level;
    }
  }
  if (merged == before) return false;
  set_enchanted_itemstring(stack);
  set_enchantments(stack, merged);
  return true;
}

}  // namespace tarnwick::kyr_enchanting
