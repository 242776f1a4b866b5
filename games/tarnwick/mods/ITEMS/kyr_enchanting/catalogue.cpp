// catalogue.cpp: the enchantments of the game. Those of armour come with it.
#include "kyr_enchanting/parts.h"

namespace tarnwick::kyr_enchanting {
namespace {

// Enters the enchantments into the registry that enchantments() returns. load_catalogue turns each
// table row into an entry, splitting its word lists and unpacking its flags, and then hangs
// on_enchant handlers on unbreaking and the three that raise damage. Those handlers rewrite the
// tool capabilities of the stack they are given. The flags are separate bits, so that a row can
// join several: treasure | combat_tab is 12.
enum Flag { curse = 1, requires_tool = 2, treasure = 4, combat_tab = 8, tool_tab = 16 };
// Words for the primary and secondary columns, parted by single spaces, where names splits them.
constexpr const char *
    diggers = "pickaxe shovel axe hoe",
   *all_worth_keeping = "armor_head armor_torso armor_legs armor_feet tool weapon",
   *all_with_wear = "armor_head armor_torso armor_legs armor_feet pickaxe shovel axe hoe sword fishing_rod bow";

struct Row {
  Name id;
  const char *name, *description;
  // max_level must equal the number of ranges the row fills, and can't exceed the five places
  // there are.
  int max_level, weight, flags;
  // The range of a level stands at index level - 1. Places beyond max_level are zero and are not
  // passed on.
  PowerRange ranges[5];
  const char *primary, *secondary, *disallow, *incompatible;
};
// Ranges of neighbouring levels overlap on purpose of the lookup in chance.cpp, which takes the
// highest that fits: strength 25 lies within efficiency 1, 2 and 3, and gives 3.
constexpr Row rows[] = {
    // id, name, description, levels, weight, flags, powers by level, primary, secondary, disallowed, incompatible
    {"bane_of_arthropods", "Bane of Arthropods",
        "Increases damage and applies Slowness IV to arthropod mobs (spiders, cave spiders, silverfish and "
        "endermites).",
        5, 5, combat_tab, {{5, 25}, {13, 33}, {21, 41}, {29, 49}, {37, 57}}, "sword", "axe", "", "smite sharpness"},
    {"curse_of_vanishing", "Curse of Vanishing", "Item destroyed on death.", 1, 1,
        curse | treasure | combat_tab | tool_tab, {{25, 50}}, "", all_worth_keeping, "", ""},
    {"depth_strider", "Depth Strider", "Increases underwater movement speed.", 3, 2, combat_tab,
        {{10, 25}, {20, 35}, {30, 45}}, "", "armor_feet", "non_combat_armor", "frost_walker"},
    {"efficiency", "Efficiency", "Increases mining speed.", 5, 10, tool_tab,
        {{1, 61}, {11, 71}, {21, 81}, {31, 91}, {41, 101}}, diggers, "shears", "", ""},
    {"fire_aspect", "Fire Aspect", "Sets target on fire.", 2, 2, combat_tab, {{10, 61}, {30, 71}}, "sword", "", "", ""},
    {"flame", "Flame", "Arrows set target on fire.", 1, 2, combat_tab, {{20, 50}}, "bow", "", "", ""},
    {"fortune", "Fortune", "Increases certain block drops.", 3, 2, tool_tab, {{15, 61}, {24, 71}, {33, 81}}, diggers,
        "", "", "silk_touch"},
    {"frost_walker", "Frost Walker",
        "Turns water beneath the player into frosted ice and prevents the damage from magma blocks.", 2, 2,
        treasure | combat_tab, {{10, 25}, {20, 35}}, "", "armor_feet", "non_combat_armor", "depth_strider"},
    {"infinity", "Infinity", "Shooting consumes no regular arrows.", 1, 1, combat_tab, {{20, 50}}, "bow", "", "",
        "mending"},
    {"knockback", "Knockback", "Increases knockback.", 2, 5, combat_tab, {{5, 61}, {25, 71}}, "sword", "", "", ""},
    {"looting", "Looting", "Increases mob loot.", 3, 2, combat_tab, {{15, 61}, {24, 71}, {33, 81}}, "sword", "", "",
        ""},
    {"luck_of_the_sea", "Luck of the Sea", "Increases rate of good loot (enchanting books, etc.)", 3, 2, tool_tab,
        {{15, 61}, {24, 71}, {33, 81}}, "fishing_rod", "", "", ""},
    {"lure", "Lure", "Decreases time until rod catches something.", 3, 2, tool_tab, {{15, 61}, {24, 71}, {33, 81}},
        "fishing_rod", "", "", ""},
    {"mending", "Mending", "Repair the item while gaining XP orbs.", 1, 2,
        requires_tool | treasure | combat_tab | tool_tab, {{25, 75}}, "", all_worth_keeping, "", "infinity"},
    {"multishot", "Multishot", "Shoot 3 arrows at the cost of one.", 1, 2, combat_tab, {{20, 50}}, "crossbow", "", "",
        "piercing"},
    {"piercing", "Piercing", "Arrows passes through multiple objects.", 4, 10, combat_tab,
        {{1, 50}, {11, 50}, {21, 50}, {31, 50}}, "crossbow", "", "", "multishot"},
    {"power", "Power", "Increases arrow damage.", 5, 10, combat_tab, {{1, 16}, {11, 26}, {21, 36}, {31, 46}, {41, 56}},
        "bow", "", "", ""},
    {"punch", "Punch", "Increases arrow knockback.", 2, 2, combat_tab, {{12, 37}, {32, 57}}, "", "bow", "", ""},
    {"quick_charge", "Quick Charge", "Decreases crossbow charging time.", 3, 5, combat_tab,
        {{12, 50}, {32, 50}, {52, 50}}, "crossbow", "", "", ""},
    {"sharpness", "Sharpness", "Increases damage.", 5, 5, combat_tab, {{1, 21}, {12, 32}, {23, 43}, {34, 54}, {45, 65}},
        "sword", "axe", "", "bane_of_arthropods smite"},
    {"silk_touch", "Silk Touch", "Mined blocks drop themselves.", 1, 1, tool_tab, {{15, 61}}, diggers, "shears", "",
        "fortune"},
    {"smite", "Smite", "Increases damage to undead mobs.", 5, 5, combat_tab,
        {{5, 25}, {13, 33}, {21, 41}, {29, 49}, {37, 57}}, "sword", "axe", "", "bane_of_arthropods sharpness"},
    {"soul_speed", "Soul Speed", "Increases walking speed on soul sand and soul soil.", 3, 2, treasure | combat_tab,
        {{10, 25}, {20, 35}, {30, 45}}, "", "armor_feet", "non_combat_armor", "frost_walker"},
    {"unbreaking", "Unbreaking", "Increases item durability.", 3, 5, requires_tool | combat_tab | tool_tab,
        {{5, 61}, {13, 71}, {21, 81}}, all_with_wear, "tool", "", ""},
};

// Any bit left over by the mask counts as true: 12 & treasure is 4.
bool has(const Row& row, Flag flag) { return row.flags & flag; }
List<Name> names(const char* text) {
  List<Name> all{};
  for (const std::string& each : split(text, " ")) all.add(each);
  return all;
}

// Damage for each level, to those with this armour group.
struct Raise {
  Name enchantment, group;
  // Per level; the handler multiplies it by the level.
  double by;
};
constexpr Raise raises[] = {
    {"sharpness", "fleshy", 0.5}, {"smite", "undead", 2.5}, {"bane_of_arthropods", "arthropod", 2.5}};

// Adds to the damage the tool already does to this group, or creates the group if the tool has
// none. With 6 against "fleshy", sharpness 3 adds 1.5 and gives 7.5.
void raise_damage(ItemStack& stack, Name group, double by) {
  if (!stack.def().tool) return;
  ToolCaps caps = stack.tool_caps();
  List<DamageGroup> damage{};
  for (const DamageGroup& each : caps.damage) {
    // The parameter doubles as the running sum, so the group is left out here and added once, with
    // the total, after the loop.
    if (each.name == group) by += each.amount;
    else damage.add(each);
  }
  damage.add({group, by});
  caps.damage = damage;
  stack.set_tool_caps(&caps);
}

// The counterpart for punching of what update_groupcaps does for digging: unbreaking 3 turns 100
// uses into 400.
void lengthen_punches(ItemStack& stack, int level) {
  if (stack.def().kind != ItemKind::tool || !stack.def().tool) return;
  ToolCaps caps = stack.tool_caps();
  // With no positive count there is nothing to multiply, and the stack keeps its capabilities
  // untouched.
  if (caps.punch_uses <= 0) return;
  caps.punch_uses *= 1 + level;
  stack.set_tool_caps(&caps);
}

}  // namespace

void load_catalogue() {
  // Each entry is assigned whole, which would wipe out a handler set earlier, so the on_enchant
  // loops and lines must come after this one. The power table takes just the first max_level
  // ranges of the row.
  for (const Row& row : rows)
    enchantments()[row.id] = {
        .name = S(row.name),
        .description = S(row.description),
        .max_level = row.max_level,
        .weight = row.weight,
        .primary = names(row.primary),
        .secondary = names(row.secondary),
        .disallow = names(row.disallow),
        .incompatible = names(row.incompatible),
        .curse = has(row, curse),
        .requires_tool = has(row, requires_tool),
        .treasure = has(row, treasure),
        .inv_combat_tab = has(row, combat_tab),
        .inv_tool_tab = has(row, tool_tab),
        .power_range_table = {row.ranges, static_cast<std::size_t>(row.max_level)},
    };
  // The handler keeps its own copy of the raise, independent of the loop variable.
  for (const Raise& raise : raises)
    enchantments()[raise.enchantment].on_enchant = [raise](ItemStack& stack, int level) {
      // Smite 4, for example, adds 4 * 2.5 = 10 against "undead".
      raise_damage(stack, raise.group, raise.by * level);
    };
  enchantments()["unbreaking"].on_enchant = lengthen_punches;
}

}  // namespace tarnwick::kyr_enchanting
