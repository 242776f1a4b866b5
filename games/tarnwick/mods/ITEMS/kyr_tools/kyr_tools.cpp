// kyr_tools.cpp: the tools by material, from wood to netherite. Digging times follow from speeds and levels.
#include "kyr_tools/parts.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_tools/actions.h"

namespace tarnwick::kyr_tools {
namespace {

// The image name is separate because the textures say "steel" where the items say "iron". Tools
// refer to these constants and register_family compares their addresses, so a copy with equal
// values wouldn't count as the same material.
struct Material {
  const char *name, *image;
  int drop_level, enchantability, dig_speed_class;
  Name repaired_with;
};
// Name, name in textures, drop level, enchantability, dig speed class, mended with.
constexpr Material wood{"wood", "wood", 1, 15, 2, "group:wood"}, stone{"stone", "stone", 3, 5, 3, "group:cobble"},
    iron{"iron", "steel", 4, 14, 4, "kyr_core:iron_ingot"}, gold{"gold", "gold", 2, 22, 6, "kyr_core:gold_ingot"},
    diamond{"diamond", "diamond", 5, 10, 5, "kyr_core:diamond"},
    netherite{"netherite", "netherite", 5, 10, 6, "kyr_nether:netherite_ingot"};

// uses counts nodes dug and punch_uses counts blows. In the tables for pickaxes, shovels and axes
// the second is half of the first, rounded up (251 gives 126), so a blow wears such a tool about
// twice as much as digging does.
struct Tool {
  const Material& material;
  const char* description;
  double interval;
  int damage, punch_uses;
  double speed;
  int level, uses;
};

// Gold is the fastest material in all four tables, with speed 12, but lasts the shortest, with 33
// uses.
constexpr Tool pickaxes[] = {
    // material, description, interval, damage, punch uses, speed, level, uses
    {wood, "Wooden Pickaxe", 0.83333333, 2, 30, 2, 1, 60},
    {stone, "Stone Pickaxe", 0.83333333, 3, 66, 4, 3, 132},
    {iron, "Iron Pickaxe", 0.83333333, 4, 126, 6, 4, 251},
    {gold, "Golden Pickaxe", 0.83333333, 2, 17, 12, 2, 33},
    {diamond, "Diamond Pickaxe", 0.83333333, 5, 781, 8, 5, 1562},
    {netherite, "Netherite Pickaxe", 0.83333333, 6, 1016, 9.5, 6, 2031},
};
constexpr Tool shovels[] = {
    // material, description, interval, damage, punch uses, speed, level, uses
    {wood, "Wooden Shovel", 1, 2, 30, 2, 2, 60},  // takes up snow too
    {stone, "Stone Shovel", 1, 3, 66, 4, 3, 132},
    {iron, "Iron Shovel", 1, 4, 126, 6, 4, 251},
    {gold, "Golden Shovel", 1, 2, 17, 12, 2, 33},
    {diamond, "Diamond Shovel", 1, 5, 781, 8, 5, 1562},
    {netherite, "Netherite Shovel", 1, 5, 1016, 9, 6, 2031},
};
// The interval depends on the material here, while it is the same throughout each of the other
// tables. Better axes mostly gain by striking sooner: stone, iron and diamond all deal 9.
constexpr Tool axes[] = {
    // material, description, interval, damage, punch uses, speed, level, uses
    {wood, "Wooden Axe", 1.25, 7, 30, 2, 1, 60},
    {stone, "Stone Axe", 1.25, 9, 66, 4, 3, 132},
    {iron, "Iron Axe", 1.11111111, 9, 126, 6, 4, 251},
    {gold, "Golden Axe", 1.0, 7, 17, 12, 2, 33},
    {diamond, "Diamond Axe", 1.0, 9, 781, 8, 5, 1562},
    {netherite, "Netherite Axe", 1.0, 10, 1016, 9, 6, 2031},
};
// Blows and digging cost the same here, as punch uses equal uses in every row. Netherite digs no
// better than diamond, with speed 8 and level 5 for both; it gains in damage and uses.
constexpr Tool swords[] = {
    // material, description, interval, damage, punch uses, speed, level, uses
    {wood, "Wooden Sword", 0.625, 4, 60, 2, 1, 60},
    {stone, "Stone Sword", 0.625, 5, 132, 4, 3, 132},
    {iron, "Iron Sword", 0.625, 6, 251, 6, 4, 251},
    {gold, "Golden Sword", 0.625, 4, 33, 12, 2, 33},
    {diamond, "Diamond Sword", 0.625, 7, 1562, 8, 5, 1562},
    {netherite, "Netherite Sword", 0.625, 9, 2031, 8, 5, 2031},
};

// What the six tools of one kind share. The tables are bound by reference as arrays of exactly
// six, so one with a row missing won't compile. name goes into item and texture names, while group
// is what other code can ask for: "pick" and "pickaxe" differ.
struct Family {
  const char* name;
  Name kind, group;
  const Tool (&tools)[6];
  List<Name> digs;
  Text longdesc, usagehelp;
  Handler<Answer(ItemStack&, Object user, const Pointed&)> on_place;
};

// Builds what follows from family and material alone; register_family adds the exceptions
// afterwards. The texture puts the material first and the item name puts it last: the iron pickaxe
// is kyr_tools:pick_iron but shows default_tool_steelpick.png.
ItemDef tool_def(const Family& family, const Tool& tool) {
  const Material& material = tool.material;
  ItemDef def{
      .description = S(tool.description),
      .groups = {{family.kind, 1}, {family.group, 1}, {"dig_speed_class", material.dig_speed_class},
          {"enchantability", material.enchantability}},
      .inventory_image = cat("default_tool_", material.image, family.name, ".png"),
      .wield_scale = kyr_vars::tool_wield_scale,
      .tool = keep(ToolCaps{
          .interval = tool.interval,
          .max_drop_level = material.drop_level,
          .damage = {{"fleshy", tool.damage}},
          .punch_uses = tool.punch_uses,
      }),
      .sounds = {.breaks = {"default_tool_breaks"}},
      .on_place = family.on_place,
      .fields = {_repair_material({material.repaired_with}), _kyr_toollike_wield(true),
          _doc_items_longdesc(family.longdesc)},
  };
  // Families without a use of their own pass an empty text and get no such field.
  if (!family.usagehelp.empty()) def.fields.add(_doc_items_usagehelp(family.usagehelp));
  List<ToolDigGroup> digs{};
  // Each dig group gets the same numbers, so an iron sword has speed 6, level 4 and 251 uses for
  // both swordy and swordy_cobweb.
  for (const Name group : family.digs) digs.add({group, tool.speed, tool.level, tool.uses});
  def.fields.add(_kyr_diggroups(digs));
  return def;
}

// The exceptions have to be made between tool_def and register_tool, while the definition is still
// a local copy.
void register_family(const Family& family) {
  for (const Tool& tool : family.tools) {
    ItemDef def = tool_def(family, tool);
    const Material& material = tool.material;
    if (&material == &wood) def.fields.add(_doc_items_hidden(false));
    if (&material == &diamond) {
      def.fields.add(_kyr_upgradable(true));
      // Must match the name that the last line of the loop builds for netherite, such as
      // kyr_tools:pick_netherite.
      def.fields.add(_kyr_upgrade_item(cat("kyr_tools:", family.name, "_netherite")));
    }
    if (&material == &netherite) def.groups.add({"fire_immune", 1});
    // Overwrites the 6 that tool_def took from the material. The diamond sword has class 5 as
    // well, in line with their equal speed.
    if (&material == &netherite && family.group == "sword") def.groups.set("dig_speed_class", 5);
    register_tool(cat("kyr_tools:", family.name, "_", material.name), def);
  }
}

// Shears come in one material, so they bypass the tables. Their ToolCaps name neither damage nor
// punch uses, so hitting with them does no harm and costs no wear. The three dig groups differ in
// speed but share 238 uses.
void register_shears() {
  register_tool("kyr_tools:shears",
      ItemDef{
          .description = S("Shears"),
          .groups = {{"tool", 1}, {"shears", 1}, {"dig_speed_class", 4}, {"enchantability", -1}},
          .inventory_image = "default_tool_shears.png",
          .wield_image = "default_tool_shears.png",
          .tool = keep(ToolCaps{.interval = 0.5, .max_drop_level = 1}),
          .sounds = {.breaks = {"default_tool_breaks"}},
          .on_place = carve_pumpkin,
          .fields = {_kyr_toollike_wield(true),
              _kyr_diggroups({{"shearsy", 1.5, 1, 238}, {"shearsy_wool", 5, 1, 238}, {"shearsy_cobweb", 15, 1, 238}}),
              _doc_items_longdesc(S(
                  "Shears are tools to shear sheep and to mine a few block types. Shears are a "
                  "special mining tool and can be used to obtain the original item from grass, "
                  "leaves and similar blocks that require cutting.")),
              _doc_items_usagehelp(S(
                  "To shear sheep or carve faceless pumpkins, use the “place” key on them. Faces "
                  "can only be carved at the side of faceless pumpkins. Mining works as usual, but "
                  "the drops are different for a few blocks."))},
      });
}

// Recipes come last, as they name the tools registered before them. Pickaxes and swords have no
// action for the place key, so their handler is left empty.
void load() {
  register_family({"pick", "tool", "pickaxe", pickaxes, {"pickaxey"},
      S("Pickaxes are mining tools to mine hard blocks, such as stone. A pickaxe can also be used as weapon, but it is "
        "rather inefficient."),
      {}, {}});
  register_family({"shovel", "tool", "shovel", shovels, {"shovely"},
      S("Shovels are tools for digging coarse blocks, such as dirt, sand and gravel. They can also be used to turn "
        "grass blocks to grass paths. Shovels can be used as weapons, but they are very weak."),
      S("To turn a grass block into a grass path, hold the shovel in your hand, then use (rightclick) the top or side "
        "of a grass block. This only works when there's air above the grass block."),
      make_path});
  register_family({"axe", "tool", "axe", axes, {"axey"},
      S("An axe is your tool of choice to cut down trees, wood-based blocks and other blocks. Axes deal a lot of "
        "damage as well, but they are rather slow."),
      {}, strip});
  register_family({"sword", "weapon", "sword", swords, {"swordy", "swordy_cobweb"},
      S("Swords are great in melee combat, as they are fast, deal high damage and can endure countless battles. Swords "
        "can also be used to cut down a few particular blocks, such as cobwebs."),
      {}, {}});
  register_shears();
  load_recipes();
}

const Module module{"kyr_tools", {.needs = {"kyr_init", "kyr_core"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_tools
