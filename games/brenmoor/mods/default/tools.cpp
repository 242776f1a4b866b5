// tools.cpp: the hand, and pickaxes, shovels, axes and swords of six materials.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

// Marks a rating for which a tool has no time. A node with that rating cannot be dug with it,
// however long one tries.
constexpr double cannot = -1;

struct Tool {
  const char *material, *description;
  double interval;
  int drop_level;
  double times[3];  // for the ratings 1, 2 and 3
  int uses, max_level, damage;
};
// One kind of tool in all its materials. The id goes into item and image names, group is the group
// the tool itself belongs to, and digs is the group of nodes its times are for: an axe is in "axe"
// and digs "choppy".
struct ToolKind {
  const char* id;
  Name group, digs;
  const char* grid[3];  // M = the material, S = a stick
  // The position in this array also picks the ingredient, so a new material needs a row in each
  // kind and an entry at the same place in ingredients.
  Tool tools[6];
  // Used for the wooden tool of the kind alone, as its burning time when it is fuel.
  int wooden_burns;
};

constexpr ToolKind tool_kinds[] = {
    {"pick", "pickaxe", "cracky", {"MMM", " S ", " S "},
        {
            // material, description, interval, drop level, times by rating, uses, level, damage
            {"wood", "Wooden Pickaxe", 1.2, 0, {cannot, cannot, 1.60}, 10, 1, 2},
            {"stone", "Stone Pickaxe", 1.3, 0, {cannot, 2.0, 1.00}, 20, 1, 3},
            {"bronze", "Bronze Pickaxe", 1.0, 1, {4.50, 1.80, 0.90}, 20, 2, 4},
            {"steel", "Steel Pickaxe", 1.0, 1, {4.00, 1.60, 0.80}, 20, 2, 4},
            {"mese", "Mese Pickaxe", 0.9, 3, {2.4, 1.2, 0.60}, 20, 3, 5},
            {"diamond", "Diamond Pickaxe", 0.9, 3, {2.0, 1.0, 0.50}, 30, 3, 5},
        },
        6},
    {"shovel", "shovel", "crumbly", {"M", "S", "S"},
        {
            // material, description, interval, drop level, times by rating, uses, level, damage
            {"wood", "Wooden Shovel", 1.2, 0, {3.00, 1.60, 0.60}, 10, 1, 2},
            {"stone", "Stone Shovel", 1.4, 0, {1.80, 1.20, 0.50}, 20, 1, 2},
            {"bronze", "Bronze Shovel", 1.1, 1, {1.65, 1.05, 0.45}, 25, 2, 3},
            {"steel", "Steel Shovel", 1.1, 1, {1.50, 0.90, 0.40}, 30, 2, 3},
            {"mese", "Mese Shovel", 1.0, 3, {1.20, 0.60, 0.30}, 20, 3, 4},
            {"diamond", "Diamond Shovel", 1.0, 1, {1.10, 0.50, 0.30}, 30, 3, 4},
        },
        4},
    {"axe", "axe", "choppy", {"MM", "MS", " S"},
        {
            // material, description, interval, drop level, times by rating, uses, level, damage
            {"wood", "Wooden Axe", 1.0, 0, {cannot, 3.00, 1.60}, 10, 1, 2},
            {"stone", "Stone Axe", 1.2, 0, {3.00, 2.00, 1.30}, 20, 1, 3},
            {"bronze", "Bronze Axe", 1.0, 1, {2.75, 1.70, 1.15}, 20, 2, 4},
            {"steel", "Steel Axe", 1.0, 1, {2.50, 1.40, 1.00}, 20, 2, 4},
            {"mese", "Mese Axe", 0.9, 1, {2.20, 1.00, 0.60}, 20, 3, 6},
            {"diamond", "Diamond Axe", 0.9, 1, {2.10, 0.90, 0.50}, 30, 3, 7},
        },
        6},
    {"sword", "sword", "snappy", {"M", "M", "S"},
        {
            // material, description, interval, drop level, times by rating, uses, level, damage
            {"wood", "Wooden Sword", 1.0, 0, {cannot, 1.6, 0.40}, 10, 1, 2},
            {"stone", "Stone Sword", 1.2, 0, {cannot, 1.4, 0.40}, 20, 1, 4},
            {"bronze", "Bronze Sword", 0.8, 1, {2.75, 1.30, 0.375}, 25, 2, 6},
            {"steel", "Steel Sword", 0.8, 1, {2.5, 1.20, 0.35}, 30, 2, 6},
            {"mese", "Mese Sword", 0.7, 1, {2.0, 1.00, 0.35}, 30, 3, 7},
            {"diamond", "Diamond Sword", 0.7, 1, {1.90, 0.90, 0.30}, 40, 3, 8},
        },
        5},
};

constexpr Name ingredients[] = {"group:wood", "group:stone", "default:bronze_ingot", "default:steel_ingot",
    "default:mese_crystal", "default:diamond"};  // in the order of the tools

// Changes the item with the empty name in place, through the reference. Its groups give times but
// no uses or level, unlike those in load_tool. It has no "cracky" group, so stone cannot be dug by
// hand.
void load_hand() {
  ItemDef& hand = edit_item("");
  hand.wield_scale = Vec{1, 1, 2.5};
  hand.tool = keep(ToolCaps{
      .interval = 0.9,
      .damage = {{"fleshy", 1}},
      .groups = {{"crumbly", {cannot, 3.00, 0.70}}, {"snappy", {cannot, cannot, 0.40}},
          {"oddly_breakable_by_hand", {3.50, 2.00, 0.70}}},
  });
}

// Registers one tool with its recipe, and as fuel if it is of wood. The pickaxe of wood becomes
// "default:pick_wood".
void load_tool(const ToolKind& kind, const Tool& tool, Name ingredient) {
  const Name name = cat("default:", kind.id, "_", tool.material);
  // Taken from the ingredient and not from the material's name; it decides about both the
  // flammable group and the fuel.
  const bool wooden = ingredient == "group:wood";
  // The image name has no underscore between material and id, as in "default_tool_woodpick.png".
  // The times are passed as a pointer and a count of 3 into the constant table, which lasts as
  // long as the program.
  ItemDef def{
      .description = S(tool.description),
      .groups = {{kind.group, 1}},
      .inventory_image = cat("default_tool_", tool.material, kind.id, ".png"),
      .tool = keep(ToolCaps{
          .interval = tool.interval,
          .max_drop_level = tool.drop_level,
          .damage = {{"fleshy", tool.damage}},
          .groups = {{kind.digs, {tool.times, 3}, tool.uses, tool.max_level}},
      }),
      .sounds = {.breaks = {"default_tool_breaks"}},
  };
  if (wooden) def.groups.set("flammable", 2);
  // Built from the inventory image, so it has to follow the definition. The shovel is turned by 90
  // degrees in the hand.
  if (kind.group == "shovel") def.wield_image = cat(def.inventory_image, "^[transformR90");
  register_tool(name, def);

  std::vector<List<Name>> rows;
  for (const char* line : kind.grid) {
    std::vector<Name> row;
    // A character other than M or S gives an empty cell, so " S " becomes nothing, a stick,
    // nothing. The rows are as wide as their strings: a shovel is one cell wide and three high.
    for (const char* cell = line; *cell; ++cell)
      row.push_back(*cell == 'M' ? ingredient : *cell == 'S' ? Name("group:stick") : Name(""));
    rows.push_back(row);
  }
  register_shaped(name, rows);
  if (wooden) register_fuel(name, kind.wooden_burns);
}

}  // namespace

void load_tools() {
  load_hand();
  // The same index picks the tool and its ingredient, which is why both arrays need the same order
  // and length.
  for (const ToolKind& kind : tool_kinds)
    for (std::size_t i = 0; i < std::size(kind.tools); ++i) load_tool(kind, kind.tools[i], ingredients[i]);
}

}  // namespace brenmoor::default_
