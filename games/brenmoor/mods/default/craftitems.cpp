// craftitems.cpp: the materials that everything else is made of.
#include "default/parts.h"
#include "engine/defs/losses.h"

namespace brenmoor::default_ {
namespace {

// The id serves twice: flint becomes the item default:flint and the picture default_flint.png, so
// a new row needs a picture of that name. Up to two groups fit; an item without any gives {}.
struct Material {
  const char *id, *description;
  Group groups[2];
};
constexpr Material materials[] = {
    {"blueberries", "Blueberries", {{"food_blueberries", 1}, {"food_berry", 1}}},
    {"bronze_ingot", "Bronze Ingot", {}},
    {"clay_brick", "Clay Brick", {}},
    {"clay_lump", "Clay Lump", {}},
    {"coal_lump", "Coal Lump", {{"coal", 1}, {"flammable", 1}}},
    {"copper_ingot", "Copper Ingot", {}},
    {"copper_lump", "Copper Lump", {}},
    {"diamond", "Diamond", {}},
    {"flint", "Flint", {}},
    {"gold_ingot", "Gold Ingot", {}},
    {"gold_lump", "Gold Lump", {}},
    {"iron_lump", "Iron Lump", {}},
    {"mese_crystal", "Mese Crystal", {}},
    {"mese_crystal_fragment", "Mese Crystal Fragment", {}},
    {"obsidian_shard", "Obsidian Shard", {}},
    {"paper", "Paper", {{"flammable", 3}}},
    {"steel_ingot", "Steel Ingot", {}},
    {"stick", "Stick", {{"stick", 1}, {"flammable", 2}}},
    {"tin_ingot", "Tin Ingot", {}},
    {"tin_lump", "Tin Lump", {}},
};

}  // namespace

void load_craftitems() {
  for (const Material& material : materials)
    register_craftitem(cat("default:", material.id),
        ItemDef{
            .description = S(material.description),
            .groups = groups_in(material.groups),
            .inventory_image = cat("default_", material.id, ".png"),
        });
  // Comes after the loop because it changes an item that has to be registered by then. Eating
  // heals 2 points and takes one berry off the stack; the empty last argument means that nothing
  // is left over in its place.
  edit_item("default:blueberries").on_use = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return eat_item(stack, user, pointed, 2, {});
  };
  // These two alone get the mark from engine/defs/losses.h. It is added to items that exist
  // already, so this too has to follow the loop.
  for (const Name common : {"default:clay_lump", "default:stick"})
    edit_item(common).fields.add(engine::is_common(true));
  load_books();
}

}  // namespace brenmoor::default_
