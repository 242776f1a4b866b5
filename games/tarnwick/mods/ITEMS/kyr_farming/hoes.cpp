// hoes.cpp: hoes make farmland of dirt and grass.
#include "kyr_farming/parts.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/kyr_tools.h"
#include "tt/tt.h"

namespace tarnwick::kyr_farming {
namespace {

struct Hoe { const char *id, *description, *image; int uses, enchantability; double interval; int damage; Name repaired_with; double speed; int level; };
constexpr Hoe hoes[] = {
    {"wood", "Wood Hoe", "wood", 60, 15, 1, 1, "group:wood", 2, 1},
    {"stone", "Stone Hoe", "stone", 132, 5, 0.5, 1, "group:cobble", 4, 3},
    {"iron", "Iron Hoe", "steel", 251, 14, 0.33333333, 1, "kyr_core:iron_ingot", 6, 4},
    {"gold", "Golden Hoe", "gold", 33, 22, 1, 1, "kyr_core:gold_ingot", 12, 2},
    {"diamond", "Diamond Hoe", "diamond", 1562, 10, 0.25, 1, "kyr_core:diamond", 8, 5},
    {"netherite", "Netherite Hoe", "netherite", 2031, 10, 0.25, 4, "kyr_nether:netherite_ingot", 8, 5},  // only the smithing table makes it
};

Answer till(ItemStack& stack, Object user, const Pointed& pointed, int uses) {
  if (pointed.kind != Pointed::node) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  const Pos pos = pointed.under;
  if (kyr_util::check_position_protection(pos, user)) return stack;
  const Node ground = get_node(pos);
  const int cultivatable = group(ground, "cultivatable");
  if (cultivatable < 1 || cultivatable > 2 || node_name(pos.above()) != "air") return {};
  set_node(pos, {cultivatable == 2 ? Name("kyr_farming:soil") : Name("kyr_core:dirt"), ground.byte});
  play_sound({"default_dig_crumbly", cultivatable == 2 ? 0.5 : 0.6}, {.pos = Vec(pos)}, true);
  if (!is_creative(user.name())) {
    stack.wear_by_uses(uses);
    if (!stack.empty()) tt::reload_itemstack_description(stack);
  }
  return stack;
}

void register_hoe(const Hoe& hoe) {
  const Name name = cat("kyr_farming:hoe_", hoe.id);
  ItemDef def{
      .description = S(hoe.description),
      .groups = {{"tool", 1}, {"hoe", 1}, {"enchantability", hoe.enchantability}},
      .inventory_image = cat("farming_tool_", hoe.image, "hoe.png"),
      .wield_scale = kyr_vars::tool_wield_scale,
      .tool = keep(ToolCaps{.interval = hoe.interval, .damage = {{"fleshy", hoe.damage}}, .punch_uses = hoe.uses}),
      .on_place = [uses = hoe.uses](ItemStack& stack, Object user, const Pointed& pointed) { return till(stack, user, pointed, uses); },
      .fields = {
          _kyr_diggroups({{"hoey", hoe.speed, hoe.level, hoe.uses}}), _repair_material({hoe.repaired_with}), _kyr_toollike_wield(true),
          _tt_help(S("Turns block into farmland")),
          _doc_items_longdesc(S("Hoes are essential tools for growing crops. They are used to create farmland in order to plant seeds on it. Hoes can also be used as very weak "
                                "weapons in a pinch.")),
          _doc_items_usagehelp(S("Use the hoe on a cultivatable block (by rightclicking it) to turn it into farmland. Dirt, grass blocks and grass paths are cultivatable blocks. "
                                 "Using a hoe on coarse dirt turns it into dirt.")),
      },
  };
  if (hoe.id == std::string_view("wood")) def.fields.add(_doc_items_hidden(false));
  if (hoe.id == std::string_view("netherite")) def.groups.add({"fire_immune", 1});
  if (hoe.id == std::string_view("diamond")) {
    def.fields.add(_kyr_upgradable(true));
    def.fields.add(_kyr_upgrade_item("kyr_farming:hoe_netherite"));
  }
  register_tool(name, def);
  if (hoe.id == std::string_view("netherite")) return;
  constexpr Name stick = "kyr_core:stick";
  const Name m = hoe.repaired_with;
  register_shaped(name, {{m, m}, {"", stick}, {"", stick}});
  register_shaped(name, {{m, m}, {stick, ""}, {stick, ""}});
}

}  // namespace

void load_hoes() {
  for (const Hoe& hoe : hoes) register_hoe(hoe);
  register_fuel("kyr_farming:hoe_wood", 10);
  register_cooking("kyr_core:iron_nugget", "kyr_farming:hoe_iron", 10);
  register_cooking("kyr_core:gold_nugget", "kyr_farming:hoe_gold", 10);
}

}  // namespace tarnwick::kyr_farming
