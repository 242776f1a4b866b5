// wex_weaponry.cpp: hammers and spears by material. Hammers crush what they dig, and spears can be thrown.
#include "engine/client/seen.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/kyr_tools.h"
#include "wex_weaponry/parts.h"

namespace tarnwick::wex_weaponry {
namespace {

struct Material {
  // name goes into the item names and image into the texture names, and they differ for iron,
  // whose pictures say steel.
  const char *name, *image;
  int uses, enchantability;
  // Also the ingredient of the recipes, besides repairing.
  Name repaired_with;
};
// load pairs the three tables by index, so a new material needs its row at the same place in each
// of them.
constexpr Material materials[] = {
    {"wood", "wood", 60, 15, "group:wood"},
    {"stone", "stone", 132, 5, "group:cobble"},
    {"iron", "steel", 251, 14, "kyr_core:iron_ingot"},
    {"gold", "gold", 33, 22, "kyr_core:gold_ingot"},
    {"diamond", "diamond", 1562, 10, "kyr_core:diamond"},
    {"netherite", "netherite", 2031, 10, "kyr_nether:netherite_ingot"},
};

// In the order of the materials.
struct Hammer {
  const char* description;
  double interval;
  // speed goes into both dig groups, while pickaxey and shovely each go into the group of that
  // name. damage is for a blow in melee.
  int drop_level, damage, speed, pickaxey, shovely;
};
// The size is taken from the materials: a row too many doesn't compile, but one too few is filled
// with zeros and a null description.
constexpr Hammer hammers[std::size(materials)] = {
    {"Wooden Hammer", 1.2, 1, 4, 1, 1, 2},
    {"Stone Hammer", 1.3, 3, 5, 2, 3, 3},
    {"Iron Hammer", 1.2, 4, 6, 3, 4, 4},
    {"Golden Hammer", 1.0, 2, 5, 8, 4, 4},
    {"Diamond Hammer", 1.0, 5, 7, 4, 5, 5},
    {"Netherite Hammer", 1.0, 5, 9, 6, 6, 6},
};
struct Spear {
  const char* description;
  int drop_level, damage;
  // With full power. throw_held multiplies it by the share of a second that the spear was raised,
  // so the wooden one does 2.5 after half a second.
  double thrown_damage;
};
constexpr Spear spears[std::size(materials)] = {
    {"Wooden Spear", 1, 3, 5},
    {"Stone Spear", 3, 4, 6},
    {"Iron Spear", 4, 5, 7},
    {"Golden Spear", 2, 3, 5},
    {"Diamond Spear", 5, 6, 8},
    {"Netherite Spear", 5, 8, 12},
};

// What hammers and spears have in common; the callers add tool values and texts. family is used as
// a group, as part of the texture name and as part of the upgrade's item name. is_spear finds its
// spears by that group.
ItemDef weapon(const Material& material, const char* family, const char* description) {
  const std::string_view name = material.name;
  ItemDef def{
      .description = S(description),
      .groups = {{"weapon", 1}, {family, 1}, {"dig_speed_class", 2}, {"enchantability", material.enchantability}},
      .inventory_image = cat("wex_tool_", material.image, family, ".png"),
      .wield_scale = kyr_vars::tool_wield_scale,
      .sounds = {.breaks = {"default_tool_breaks"}},
      .fields = {_repair_material({material.repaired_with}), _kyr_toollike_wield(true)},
  };
  if (name == "wood") def.fields.add(_doc_items_hidden(false));
  if (name == "diamond") {
    def.fields.add(_kyr_upgradable(true));
    // Must be the name under which register_hammer or register_spear registers the netherite one,
    // such as wex_weaponry:spear_netherite.
    def.fields.add(_kyr_upgrade_item(cat("wex_weaponry:", family, "_netherite")));
  }
  if (name == "netherite") def.groups.add({"fire_immune", 1});
  return def;
}

void register_hammer(const Material& material, const Hammer& hammer) {
  ItemDef def = weapon(material, "hammer", hammer.description);
  // One number for both kinds of wear: punching in the tool values and digging in the dig groups.
  const int uses = material.uses;
  def.tool = keep(ToolCaps{
      .interval = hammer.interval,
      .max_drop_level = hammer.drop_level,
      .damage = {{"fleshy", hammer.damage}},
      .punch_uses = uses,
  });
  for (const FieldValue& field :
      {
          _kyr_diggroups(
              {{"pickaxey", hammer.speed, hammer.pickaxey, uses}, {"shovely", hammer.speed, hammer.shovely, uses}}),
          _tt_help(cat(S("Can crush blocks"), "\n", S("Increased knockback"))),
          _doc_items_longdesc(S("Hammers are great in melee combat, as they deal high damage with increased knockback "
                                "and can endure countless battles. Hammers can also be used to crush things.")),
          _doc_items_usagehelp(S("To crush a block, dig the block with the hammer. This only works with some blocks.")),
      })
    def.fields.add(field);
  register_tool(cat("wex_weaponry:hammer_", material.name), def);
}

void register_spear(const Material& material, const Spear& spear) {
  ItemDef def = weapon(material, "spear", spear.description);
  def.groups.add({"weapon_ranged", 1});
  // Strikes faster than any of the hammers, whose intervals lie between 1.0 and 1.3, but with less
  // damage than the hammer of the same material.
  def.tool = keep(ToolCaps{
      .interval = 0.75,
      .max_drop_level = spear.drop_level,
      .damage = {{"fleshy", spear.damage}},
      .punch_uses = material.uses,
  });
  def.range = 4.5;
  def.touch = "short_dig_long_place";
  // The same handler for both, so that the spear is made ready whether the key is pressed at a
  // node or in the air.
  def.on_place = def.on_secondary_use = ready;
  for (const FieldValue& field : {
           _kyr_diggroups({{"swordy", 2, 1, material.uses}, {"swordy_cobweb", 2, 1, material.uses}}),
           _kyr_spear_thrown_damage(spear.thrown_damage),
           engine::shoots_at(throw_speed),
           _tt_help(S("Can be thrown")),
           _doc_items_longdesc(S("Spears are good in melee combat. They can also be thrown.")),
           _doc_items_usagehelp(S("To throw a spear, hold it in your hand, then hold use (rightclick) in the air.")),
       })
    def.fields.add(field);
  register_tool(cat("wex_weaponry:spear_", material.name), def);
}

// Only the smithing table makes those of netherite.
void register_recipes() {
  constexpr Name s = "kyr_core:stick";
  for (const Material& material : materials) {
    // Compared as text, because name is a plain pointer and == between two pointers would compare
    // addresses.
    if (material.name == std::string_view("netherite")) continue;
    const Name m = material.repaired_with;
    // These names must match the ones given in register_hammer and register_spear.
    const std::string hammer = cat("wex_weaponry:hammer_", material.name),
                      spear = cat("wex_weaponry:spear_", material.name);
    // Four of the material and two sticks.
    register_shaped(hammer, {{m, "", m}, {m, s, m}, {"", s, ""}});
    // One of the material and two sticks along a diagonal. The recipe after it is the mirror
    // image, so the spear may point to either side.
    register_shaped(spear, {{m, "", ""}, {"", s, ""}, {"", "", s}});
    register_shaped(spear, {{"", "", m}, {"", s, ""}, {s, "", ""}});
  }
}

// Registers the items first, then the recipes that yield them and the entity that shows them in
// flight.
void load() {
  for (std::size_t i = 0; i < std::size(materials); ++i) {
    register_hammer(materials[i], hammers[i]);
    register_spear(materials[i], spears[i]);
  }
  register_recipes();
  load_throwing();
}

// kyr_bows has to be there before load runs, since load_throwing starts from its arrow entity.
const Module module{"wex_weaponry", {.needs = {"kyr_bows", "kyr_fovapi", "wex_projectile", "kyr_core"}}, load};

}  // namespace
}  // namespace tarnwick::wex_weaponry
