// hoes.cpp: hoes make farmland of dirt and grass.
#include "kyr_farming/parts.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/kyr_tools.h"
#include "tt/tt.h"

namespace tarnwick::kyr_farming {
namespace {

// One row of the table below. What a row leaves out is zero, empty or false, and register_hoe
// takes an empty upgrade or a false flag as "not this one".
struct Hoe {
  const char *id, *description, *image;
  Name material;  // also repairs it
  int uses, enchantability;
  double interval;  // between two strikes
  int damage;
  double speed;  // when it digs
  int level;
  Name upgrade;        // what the smithing table makes of it
  bool from_smithing;  // it can't be crafted, and no fire harms it
  bool known;          // has its help from the start
};
// The id ends up in the item name and the image in the texture name, and they can differ: iron has
// hoe_iron but farming_tool_steelhoe.png. An interval of 0.25 allows four strikes a second,
// 0.33333333 three.
constexpr Hoe hoes[] = {
    {
        .id = "wood",
        .description = "Wood Hoe",
        .image = "wood",
        .material = "group:wood",
        .uses = 60,
        .enchantability = 15,
        .interval = 1,
        .damage = 1,
        .speed = 2,
        .level = 1,
        .known = true,
    },
    {
        .id = "stone",
        .description = "Stone Hoe",
        .image = "stone",
        .material = "group:cobble",
        .uses = 132,
        .enchantability = 5,
        .interval = 0.5,
        .damage = 1,
        .speed = 4,
        .level = 3,
    },
    {
        .id = "iron",
        .description = "Iron Hoe",
        .image = "steel",
        .material = "kyr_core:iron_ingot",
        .uses = 251,
        .enchantability = 14,
        .interval = 0.33333333,
        .damage = 1,
        .speed = 6,
        .level = 4,
    },
    {
        .id = "gold",
        .description = "Golden Hoe",
        .image = "gold",
        .material = "kyr_core:gold_ingot",
        .uses = 33,
        .enchantability = 22,
        .interval = 1,
        .damage = 1,
        .speed = 12,
        .level = 2,
    },
    {
        .id = "diamond",
        .description = "Diamond Hoe",
        .image = "diamond",
        .material = "kyr_core:diamond",
        .uses = 1562,
        .enchantability = 10,
        .interval = 0.25,
        .damage = 1,
        .speed = 8,
        .level = 5,
        .upgrade = "kyr_farming:hoe_netherite",
    },
    {
        .id = "netherite",
        .description = "Netherite Hoe",
        .image = "netherite",
        .material = "kyr_nether:netherite_ingot",
        .uses = 2031,
        .enchantability = 10,
        .interval = 0.25,
        .damage = 4,
        .speed = 8,
        .level = 5,
        .from_smithing = true,
    },
};

// An empty answer means that the hoe did nothing here. The stack as answer means that the click is
// dealt with, also when protection stopped it.
Answer till(ItemStack& stack, Object user, const Pointed& pointed, int uses) {
  if (pointed.kind != Pointed::node) return {};
  // The node's own reaction to a click goes first, so that a hoe in the hand doesn't block it.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  const Pos pos = pointed.under;
  // This has to come before set_node, or hoes would change protected ground.
  if (kyr_util::check_position_protection(pos, user)) return stack;
  const Node ground = get_node(pos);
  const int cultivatable = group(ground, "cultivatable");
  // Only 1 and 2 have a result below, and the ground must be open to the air: a plant or a block
  // on top keeps it as it is.
  if (cultivatable < 1 || cultivatable > 2 || node_name(pos.above()) != "air") return {};
  // Group value 2 becomes farmland at once, while 1 becomes dirt first. The byte of the old node
  // is kept.
  set_node(pos, {cultivatable == 2 ? Name("kyr_farming:soil") : Name("kyr_core:dirt"), ground.byte});
  play_sound({"default_dig_crumbly", cultivatable == 2 ? 0.5 : 0.6}, {.pos = Vec(pos)}, true);
  if (!is_creative(user.name())) {
    // The uses of the table spread the wear, so a golden hoe lasts for 33 of them and a diamond
    // one for 1562. In creative mode there is no wear.
    stack.wear_by_uses(uses);
    // The last use can leave the stack empty, and then there is no description to renew.
    if (!stack.empty()) tt::reload_itemstack_description(stack);
  }
  return stack;
}

// Builds the whole definition first and registers it once, so the optional fields and groups must
// be added before register_tool. The same count of uses serves for tilling, punching and digging.
void register_hoe(const Hoe& hoe) {
  const Name name = cat("kyr_farming:hoe_", hoe.id);
  ItemDef def{
      .description = S(hoe.description),
      .groups = {{"tool", 1}, {"hoe", 1}, {"enchantability", hoe.enchantability}},
      .inventory_image = cat("farming_tool_", hoe.image, "hoe.png"),
      .wield_scale = kyr_vars::tool_wield_scale,
      .tool = keep(ToolCaps{.interval = hoe.interval, .damage = {{"fleshy", hoe.damage}}, .punch_uses = hoe.uses}),
      .on_place = [uses = hoe.uses](ItemStack& stack, Object user,
                      const Pointed& pointed) { return till(stack, user, pointed, uses); },
      .fields =
          {
              _kyr_diggroups({{"hoey", hoe.speed, hoe.level, hoe.uses}}),
              _repair_material({hoe.material}),
              _kyr_toollike_wield(true),
              _tt_help(S("Turns block into farmland")),
              _doc_items_longdesc(S(
                  "Hoes are essential tools for growing crops. They are used to create farmland in order to plant "
                  "seeds on it. Hoes can also be used as very weak weapons in a pinch.")),
              _doc_items_usagehelp(S(
                  "Use the hoe on a cultivatable block (by rightclicking it) to turn it into farmland. Dirt, grass "
                  "blocks and grass paths are cultivatable blocks. Using a hoe on coarse dirt turns it into dirt.")),
          },
  };
  if (hoe.known) def.fields.add(_doc_items_hidden(false));
  if (hoe.from_smithing) def.groups.add({"fire_immune", 1});
  // Just the diamond row names an upgrade. It must be the name that this function gives to another
  // row, here "kyr_farming:hoe_" and "netherite".
  if (!hoe.upgrade.empty()) {
    def.fields.add(_kyr_upgradable(true));
    def.fields.add(_kyr_upgrade_item(hoe.upgrade));
  }
  register_tool(name, def);
  // Leaves before the recipes, so the netherite hoe gets none here.
  if (hoe.from_smithing) return;
  constexpr Name stick = "kyr_core:stick";
  const Name m = hoe.material;
  // Two patterns, with the handle below the right or the left piece of material, so that either
  // way of laying it out works.
  register_shaped(name, {{m, m}, {"", stick}, {"", stick}});
  register_shaped(name, {{m, m}, {stick, ""}, {stick, ""}});
}

}  // namespace

// The names below are spelled out and must match the ids in the table: whoever renames an id has
// to change them here too. Fuel and cooking come after the loop, when the tools exist.
void load_hoes() {
  for (const Hoe& hoe : hoes) register_hoe(hoe);
  register_fuel("kyr_farming:hoe_wood", 10);
  register_cooking("kyr_core:iron_nugget", "kyr_farming:hoe_iron", 10);
  register_cooking("kyr_core:gold_nugget", "kyr_farming:hoe_gold", 10);
}

}  // namespace tarnwick::kyr_farming
