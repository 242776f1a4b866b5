// protection.cpp: armour takes its share of every hit, wears by it, and may strike back.
#include "kyr_armor/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_armor {
namespace {

// Lowers damage by what the worn pieces and their enchantments are worth. take_share runs as a
// damage modifier: it goes through the armour slots, adds up points, toughness and protection,
// wears the pieces down and gathers thorns, then strikes back at the source and returns what is
// left of the hit. The shared list holds which damage each protective enchantment answers to and
// how strongly; registration fills it and protection_of reads it for each piece.
struct State {
  std::vector<ProtectionEntry> protections;
};
PerGame<State> state;

constexpr double most = 20, out_of = 25;  // at most so many parts of the damage are taken away
constexpr int most_thorns = 4, always_strikes = 10;

// An enchantment that is absent, or has a negative level, counts as level 0.
int level_in(const kyr_enchanting::Enchantments& enchantments, Name id) {
  const auto found = enchantments.find(id);
  return found == enchantments.end() ? 0 : std::max(0, found->second);
}

// An entry with a flag goes by that flag alone and its type is not looked at. Without a flag, an
// empty type matches every reason and any other must be equal. A fall against protection 2 and
// feather falling 3 gives 2 * 1 + 3 * 3 = 11.
int protection_of(const kyr_enchanting::Enchantments& enchantments, const kyr_damage::Reason& reason) {
  int sum = 0;
  for (const ProtectionEntry& p : state->protections)
    if (p.flag ? reason.flags.*p.flag : p.type.empty() || p.type == reason.type)
      sum += level_in(enchantments, p.enchantment) * p.factor;
  return sum;
}

void wear(Object wearer, Inventory& inventory, int slot, int uses) {
  ItemStack piece = inventory.get("armor", slot);
  if (piece.empty()) return;
  // Fetched before the wear, because a piece that breaks leaves an empty stack that no longer
  // leads to its definition.
  const BreakHandler* breaks = piece.def().fields[_on_break];
  kyr_util::use_item_durability(piece, uses);
  if (piece.empty() && breaks)
    if (const Answer rest = (*breaks)(wearer)) piece = *rest;
  // The piece is a stack of its own, so wear, breakage or what the break handler left only reaches
  // the slot here.
  inventory.set("armor", slot, piece);
}

// What the thorns of all pieces deal: weak ones by luck and never more than 4 together, overstrong ones always.
struct Thorns {
  // The part won by luck, held to 4, and the part from levels above 10, which has no limit.
  int regular = 0, irregular = 0;
  std::vector<int> slots{};
};
void add_thorns(Thorns& thorns, int level, int slot) {
  // Noted before the roll, so a piece whose luck failed can still be the one that pays for the
  // blow.
  thorns.slots.push_back(slot);
  // Level 12 adds 2 for certain. Level 3 has a chance of 0.45 to add 1 to 4, and once the lucky
  // part has reached 4 no further piece rolls.
  if (level > always_strikes) thorns.irregular += level - always_strikes;
  else if (thorns.regular < most_thorns && random_real() < level * 0.15)
    thorns.regular = std::min(most_thorns, thorns.regular + random_int(1, 4));
}
void strike_back(Object wearer, const Thorns& thorns, const kyr_damage::Reason& reason) {
  const int damage = thorns.regular + thorns.irregular;
  // Thorns never answer thorns; otherwise two wearers could strike each other back and forth
  // without end.
  if (damage == 0 || reason.type == "thorns" || reason.source == wearer) return;
  const Object source = reason.source;
  kyr_util::deal_damage(source, damage, {.type = "thorns", .direct = wearer});
  // Thorns are gathered only when there is a source, so this asks again after the damage has been
  // dealt. Damage above 0 also means that slots has at least one entry to draw from.
  if (Inventory* inventory = source ? kyr_util::get_inventory(wearer) : nullptr)
    wear(wearer, *inventory,
        thorns.slots[static_cast<std::size_t>(random_int(0, static_cast<int>(thorns.slots.size()) - 1))], 2);
}

std::optional<double> take_share(Object wearer, double damage, kyr_damage::Reason& reason) {
  const bool past_armor = reason.flags.bypasses_armor, past_magic = reason.flags.bypasses_magic;
  // Leaves before anything is touched: such a hit costs no durability and sets off no thorns.
  if (past_armor && past_magic) return {};
  // One use for every 4 points of damage, rounded down, but at least one: 10 costs 2 and 3 costs
  // 1.
  const int uses = std::max(1, static_cast<int>(damage / 4));
  double points = 0, toughness = 0, protection = 0;
  Thorns thorns;
  if (Inventory* inventory = kyr_util::get_inventory(wearer))
    for (const Element& element : elements) {
      // A stack taken before the wear, so a piece that breaks under this very hit still counts in
      // full.
      const ItemStack piece = inventory->get("armor", element.index);
      if (piece.empty()) continue;
      const kyr_enchanting::Enchantments enchantments = kyr_enchanting::get_enchantments(piece);
      // Pieces such as the elytra give no points and are not worn down here, though their
      // enchantments count below.
      if (!past_armor && !group(piece.name, "non_combat_armor")) {
        points += group(piece.name, "kyr_armor_points");
        toughness += group(piece.name, "kyr_armor_toughness");
        wear(wearer, *inventory, element.index, uses);
      }
      if (!past_magic) protection += protection_of(enchantments, reason);
      if (const int level = level_in(enchantments, "thorns"); reason.source && level > 0)
        add_thorns(thorns, level, element.index);
    }
  // Toughness softens the loss of points to heavy hits, and a fifth of the points is kept in any
  // case. A hit of 10 on 20 points and toughness 8 gives 20 - 10 / 4 = 17.5, which leaves 10 * (1
  // - 17.5 / 25) = 3. With protection 16 the second factor is 0.36, leaving 1.08, which is rounded
  // to 1.
  const double by_armor = std::min(most, std::max(points / 5, points - damage / (2 + toughness / 4)));
  const double left = damage * (1 - by_armor / out_of) * (1 - std::min(most, protection) / out_of);
  strike_back(wearer, thorns, reason);
  // Comes after the loop and the thorns, since both may have changed the slots.
  update(wearer);
  return std::floor(left + 0.5);
}

}  // namespace

void load_protection() {
  using kyr_damage::Flags;
  // This and the next three exclude one another, and each list names the other three, so a further
  // one of the kind has to be entered in all of them.
  register_protection_enchantment({
      .id = "projectile_protection",
      .name = S("Projectile Protection"),
      .description = S("Reduces projectile damage."),
      .power_range_table = {{1, 16}, {11, 26}, {21, 36}, {31, 46}},
      .incompatible = {"blast_protection", "fire_protection", "protection"},
      .factor = 2,
      .damage_flag = &Flags::is_projectile,
  });
  register_protection_enchantment({
      .id = "blast_protection",
      .name = S("Blast Protection"),
      .description = S("Reduces explosion damage and knockback."),
      .power_range_table = {{5, 13}, {13, 21}, {21, 29}, {29, 37}},
      .incompatible = {"fire_protection", "protection", "projectile_protection"},
      .factor = 2,
      .damage_flag = &Flags::is_explosion,
      .weight = 2,
  });
  register_protection_enchantment({
      .id = "fire_protection",
      .name = S("Fire Protection"),
      .description = S("Reduces fire damage."),
      .power_range_table = {{5, 13}, {13, 21}, {21, 29}, {29, 37}},
      .incompatible = {"blast_protection", "protection", "projectile_protection"},
      .factor = 2,
      .damage_flag = &Flags::is_fire,
  });
  // With neither flag nor type it matches every reason. At factor 1 a level is one part in 25, the
  // 4% of the description.
  register_protection_enchantment({
      .id = "protection",
      .name = S("Protection"),
      .description = S("Reduces most types of damage by 4% for each level."),
      .power_range_table = {{1, 12}, {12, 23}, {23, 34}, {34, 45}},
      .incompatible = {"blast_protection", "fire_protection", "projectile_protection"},
      .factor = 1,
  });
  // Chosen by damage type instead of a flag; level 4 gives 12 parts of 25, or 48%.
  register_protection_enchantment({
      .id = "feather_falling",
      .name = S("Feather Falling"),
      .description = S("Reduces fall damage."),
      .power_range_table = {{5, 11}, {11, 17}, {17, 23}, {23, 29}},
      .factor = 3,
      .damage_type = "fall",
      .primary = {"combat_armor_feet"},
  });
  // Takes no share of damage, so it goes straight into the enchantment table and protection_of
  // never meets it.
  kyr_enchanting::enchantments()["curse_of_binding"] = {
      .name = S("Curse of Binding"),
      .description = S("Item cannot be removed from armor slots except due to death, breaking or in Creative Mode."),
      .secondary = {"armor_head", "armor_torso", "armor_legs", "armor_feet"},
      .curse = true,
      .treasure = true,
      .inv_combat_tab = true,
      .power_range_table = {{25, 50}},
  };
  // Also entered directly; its effect comes from add_thorns and strike_back.
  kyr_enchanting::enchantments()["thorns"] = {
      .name = S("Thorns"),
      .description =
          S("Reflects some of the damage taken when hit, at the cost of reducing durability with each proc."),
      .max_level = 3,
      .primary = {"combat_armor_torso"},
      .secondary = {"combat_armor"},
      .inv_combat_tab = true,
      .power_range_table = {{10, 61}, {30, 71}, {50, 81}},
  };
  kyr_damage::register_modifier(take_share);
}

const std::vector<ProtectionEntry>& protection_enchantments() { return state->protections; }

// Writes to two places: the list that protection_of counts with, and the enchantment table, which
// gets neither factor, flag nor type. Register an id only once, as a second call would replace the
// table entry but add to the list, and its levels would count twice. Without primary groups it
// falls to all combat armour.
void register_protection_enchantment(const Protection& protection) {
  state->protections.push_back({protection.id, protection.factor, protection.damage_flag, protection.damage_type});
  kyr_enchanting::enchantments()[protection.id] = {
      .name = protection.name,
      .description = protection.description,
      .max_level = int{protection.max_level},
      .weight = int{protection.weight},
      .primary = protection.primary.size() ? protection.primary : List<Name>{"combat_armor"},
      .incompatible = protection.incompatible,
      .treasure = protection.treasure,
      .inv_combat_tab = true,
      .power_range_table = protection.power_range_table,
  };
}

}  // namespace tarnwick::kyr_armor
