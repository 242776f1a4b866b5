// hoes.cpp: hoes till the ground.
#include "farming/parts.h"

namespace brenmoor::farming {
namespace {

// Soil rank of ground that can still be tilled. Tilled ground has rank 2 or 3, so a second stroke
// on it does nothing and costs no wear.
constexpr int untilled = 1;

// The last three can't be made any more; those of older worlds still till.
struct Row {
  const char *id, *description;
  int uses;
  // When this is empty, register_hoe registers no recipe, because load_hoes passes none of its
  // own.
  Name material;
  Group groups[3];
};
constexpr Row hoes[] = {
    {"wood", "Wooden Hoe", 30, "group:wood", {{"hoe", 1}, {"flammable", 2}}},
    {"stone", "Stone Hoe", 90, "group:stone", {{"hoe", 1}}},
    {"steel", "Steel Hoe", 500, "default:steel_ingot", {{"hoe", 1}}},
    {"bronze", "Bronze Hoe", 220, "", {{"hoe", 1}, {"not_in_creative_inventory", 1}}},
    {"mese", "Mese Hoe", 350, "", {{"hoe", 1}, {"not_in_creative_inventory", 1}}},
    {"diamond", "Diamond Hoe", 500, "", {{"hoe", 1}, {"not_in_creative_inventory", 1}}},
};

}  // namespace

void load_hoes() {
  for (const Row& hoe : hoes)
    register_hoe(cat("farming:hoe_", hoe.id),
        {
            .description = S(hoe.description),
            .inventory_image = cat("farming_tool_", hoe.id, "hoe.png"),
            .max_uses = hoe.uses,
            .material = hoe.material,
            .groups = groups_in(hoe.groups),
        });
}

void register_hoe(Name given, const Hoe& hoe) {
  // A leading colon is skipped by adding the bool, 0 or 1, to the start of the text: ":a:hoe" and
  // "a:hoe" both become "a:hoe". The tool is then registered with exactly one colon in front,
  // while the recipes use the bare name.
  const Name name = given.text() + given.starts_with(":"), m = hoe.material, stick = "group:stick";
  register_tool(cat(":", name),
      ItemDef{
          .description = hoe.description.empty() ? S("Hoe") : hoe.description,
          .groups = hoe.groups,
          .inventory_image = hoe.inventory_image.empty() ? Text("unknown_item.png") : hoe.inventory_image,
          .sounds = {.breaks = {"default_tool_breaks"}},
          .on_use = [uses = int{hoe.max_uses}](ItemStack& stack, Object user,
                        const Pointed& pointed) { return hoe_on_use(stack, user, pointed, uses); },
      });
  // A recipe of the hoe's own wins over the one built from the material. With neither, the hoe is
  // registered but nothing makes it.
  if (hoe.recipe.size()) register_shaped(name, hoe.recipe);
  else if (!m.empty()) register_shaped(name, {{m, m}, {"", stick}, {"", stick}});
}

// Every check comes before the first change, so a refused stroke alters neither the ground nor the
// hoe.
Answer hoe_on_use(ItemStack& stack, Object user, const Pointed& pointed, int uses) {
  if (pointed.kind != Pointed::node) return {};
  const Node ground = get_node(pointed.under);
  const ItemDef* def = find_item(ground.name);
  const Soil* kinds = def ? def->fields[soil] : nullptr;
  // Air is needed right above the ground, whichever side of it was hit. Ground without a complete
  // soil field has nothing to turn into.
  if (node_name(pointed.under.above()) != "air" || group(ground, "soil") != untilled || !kinds || kinds->wet.empty() ||
      kinds->dry.empty())
    return {};
  const std::string& player = user.name();
  for (const Pos pos : {pointed.under, pointed.above})
    if (is_protected(pos, player)) {
      record_violation(pos, player);
      return {};
    }
  set_node(pointed.under, {kinds->dry});
  play_sound({"default_dig_crumbly", 0.3}, {.pos = Vec(pointed.under)}, true);
  if (is_creative(player)) return stack;
  // Looked up before the wear is added, because a stack that the last use empties no longer leads
  // to the hoe's definition.
  const Sound& breaks = stack.def().sounds.breaks;
  stack.wear_by_uses(uses);
  if (stack.empty() && !breaks.name.empty()) play_sound(breaks, {.pos = Vec(pointed.above), .gain = 0.5}, true);
  return stack;
}

}  // namespace brenmoor::farming
