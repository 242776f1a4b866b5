// kyr_doors.cpp: the doors and trapdoors of six woods and of iron.
#include "kyr_doors/kyr_doors.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_doors {
namespace {

// The names lack the prefix, which named adds. door_texture is just the last part of an image
// name, while trapdoor_texture is the whole name up to its ending.
struct Wood {
  const char *door, *trapdoor, *door_text, *trapdoor_text;
  Text icon;
  const char *door_texture, *trapdoor_texture;
  Name planks;
};
constexpr Wood woods[] = {
    {"wooden_door", "trapdoor", "Oak Door", "Oak Trapdoor", "doors_item_wood.png", "wood", "doors_trapdoor",
        "kyr_core:wood"},
    {"acacia_door", "acacia_trapdoor", "Acacia Door", "Acacia Trapdoor", "kyr_doors_door_acacia.png", "acacia",
        "kyr_doors_trapdoor_acacia", "kyr_core:acaciawood"},
    {"birch_door", "birch_trapdoor", "Birch Door", "Birch Trapdoor", "kyr_doors_door_birch.png", "birch",
        "kyr_doors_trapdoor_birch", "kyr_core:birchwood"},
    {"dark_oak_door", "dark_oak_trapdoor", "Dark Oak Door", "Dark Oak Trapdoor", "kyr_doors_door_dark_oak.png",
        "dark_oak", "kyr_doors_trapdoor_dark_oak", "kyr_core:darkwood"},
    {"jungle_door", "jungle_trapdoor", "Jungle Door", "Jungle Trapdoor", "kyr_doors_door_jungle.png", "jungle",
        "kyr_doors_trapdoor_jungle", "kyr_core:junglewood"},
    {"spruce_door", "spruce_trapdoor", "Spruce Door", "Spruce Trapdoor", "kyr_doors_door_spruce.png", "spruce",
        "kyr_doors_trapdoor_spruce", "kyr_core:sprucewood"},
};

Name named(const char* id) { return cat("kyr_doors:", id); }

// Turns a row into the arguments of register_wooden_doors: "birch" becomes
// kyr_doors_door_birch_lower.png and kyr_doors_door_birch_upper.png. from_underworld is not set
// and so false, which puts these doors and trapdoors in the flammable group.
void register_wood(const Wood& wood) {
  const std::string door_texture = cat("kyr_doors_door_", wood.door_texture);
  const Name door = named(wood.door), trapdoor = named(wood.trapdoor);
  register_wooden_doors({
      .door = door,
      .trapdoor = trapdoor,
      .planks = wood.planks,
      .door_description = S(wood.door_text),
      .trapdoor_description = S(wood.trapdoor_text),
      .inventory_image = wood.icon,
      .tiles_bottom = door_texture + "_lower.png",
      .tiles_top = door_texture + "_upper.png",
      .tile_front = cat(wood.trapdoor_texture, ".png"),
      .tile_side = cat(wood.trapdoor_texture, "_side.png"),
  });
  // register_wooden_doors sets no burning time, so each wood registered here gets its own two
  // entries, for the items by name.
  register_fuel(door, 10);
  register_fuel(trapdoor, 15);
}

void register_iron() {
  // The door and the trapdoor share these groups. register_door adds its own to a copy, so the
  // trapdoor does not get those.
  const Groups groups{{"pickaxey", 1}, {"corvel_effector_on", 1}};
  // tt_help is left empty, so register_door puts in its line for doors that redstone power alone
  // can open. With only_redstone_can_open set, the halves get no click handler either.
  register_door("kyr_doors:iron_door",
      {
          .description = S("Iron Door"),
          .inventory_image = "doors_item_steel.png",
          .groups = groups,
          .tiles_bottom = "kyr_doors_door_iron_lower.png",
          .tiles_top = "kyr_doors_door_iron_upper.png",
          .only_redstone_can_open = true,
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .sound_open = "doors_steel_door_open",
          .sound_close = "doors_steel_door_close",
          .hardness = 5,
          .blast_resistance = 5,
          .longdesc = S("Iron doors are 2-block high barriers which can only be opened or closed by a redstone signal, "
                        "but not by hand."),
          .usagehelp = S("To open or close an iron door, supply its lower half with a redstone signal."),
      });
  register_trapdoor("kyr_doors:iron_trapdoor",
      {
          .description = S("Iron Trapdoor"),
          .wield_image = "doors_trapdoor_steel.png",
          .groups = groups,
          .tile_front = "doors_trapdoor_steel.png",
          .tile_side = "doors_trapdoor_steel_side.png",
          .only_redstone_can_open = true,
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .sound_open = "doors_steel_door_open",
          .sound_close = "doors_steel_door_close",
          .hardness = 5,
          .blast_resistance = 5,
          .longdesc = S("Iron trapdoors are horizontal barriers which can only be opened and closed by redstone "
                        "signals, but not by hand. They occupy the upper or lower part of a block, depending on how "
                        "they have been placed. When open above a ladder, they can be climbed like it."),
      });
  constexpr Name i = "kyr_core:iron_ingot";
  // Six ingots make three doors, and four ingots make one trapdoor.
  register_shaped("kyr_doors:iron_door 3", {{i, i}, {i, i}, {i, i}});
  register_shaped("kyr_doors:iron_trapdoor", {{i, i}, {i, i}});
}

struct OldName {
  // Both names go without prefix and without the ending for half and state, which load appends to
  // the two alike.
  const char *old, *now;
};
// The words stand in a different order on the two sides, door_birch against birch_door, so the new
// name cannot be had by changing the prefix and each pair is written out.
constexpr OldName old_doors[] = {{"door", "wooden_door"}, {"door_jungle", "jungle_door"},
    {"door_spruce", "spruce_door"}, {"door_dark_oak", "dark_oak_door"}, {"door_birch", "birch_door"},
    {"door_acacia", "acacia_door"}, {"door_iron", "iron_door"}};

void load() {
  for (const Wood& wood : woods) register_wood(wood);
  register_iron();
  // The empty ending stands for the item, the others for the halves in states 1 and 2:
  // doors:door_birch_t_2 leads to kyr_doors:birch_door_t_2. Seven doors with five endings give 35
  // aliases.
  for (const OldName& door : old_doors)
    for (const char* half : {"", "_t_1", "_b_1", "_t_2", "_b_2"})
      register_alias(cat("doors:", door.old, half), cat("kyr_doors:", door.now, half));
  // For these four the part after the colon is the same on both sides, so a list of single names
  // is enough.
  for (const char* trapdoor : {"trapdoor", "trapdoor_open", "iron_trapdoor", "iron_trapdoor_open"})
    register_alias(cat("doors:", trapdoor), named(trapdoor));
}

const Module module{
    "kyr_doors", {.needs = {"kyr_core", "kyr_sounds", "kyr_util", "screwdriver", "corvels", "doc"}}, load};

}  // namespace

// Builds a Door and a Trapdoor from one description, registers both and adds their recipes. Fields
// left out here count as empty or false, so both can be worked by hand, and the door gets the
// usual opening and closing sounds from register_door.
void register_wooden_doors(const WoodenDoors& wood) {
  const Name p = wood.planks;
  // This one list serves both and grows on the way, so the order of the steps matters: door copies
  // it before corvel_effector_on is added and does not have that group, while trapdoor copies it
  // afterwards and does.
  Groups groups{{"handy", 1}, {"axey", 1}, {"material_wood", 1}};
  // The value is -1 and not 0, so register_door sees the group as set and hands it on to the door
  // item as well.
  if (!wood.from_underworld) groups.add({"flammable", -1});
  Door door{
      .description = wood.door_description,
      .inventory_image = wood.inventory_image,
      .groups = groups,
      .tiles_bottom = wood.tiles_bottom,
      .tiles_top = wood.tiles_top,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .hardness = 3,
      .blast_resistance = 3,
  };
  groups.add({"corvel_effector_on", 1});
  Trapdoor trapdoor{
      .description = wood.trapdoor_description,
      .wield_image = wood.tile_front,
      .groups = groups,
      .tile_front = wood.tile_front,
      .tile_side = wood.tile_side,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .hardness = 3,
      .blast_resistance = 3,
  };
  // With plain_help these texts stay empty, and register_door then fills in its general ones for
  // the door. That suits doors which should not be described as wooden. tt_help is left to
  // register_door in both cases.
  if (!wood.plain_help) {
    door.longdesc =
        S("Wooden doors are 2-block high barriers which can be opened or closed by hand and by a redstone signal.");
    door.usagehelp =
        S("To open or close a wooden door, rightclick it or supply its lower half with a redstone signal.");
    trapdoor.longdesc = S(
        "Wooden trapdoors are horizontal barriers which can be opened and closed by hand or a "
        "redstone signal. They occupy the upper or lower part of a block, depending on how they have "
        "been placed. When open above a ladder, they can be climbed like it.");
    trapdoor.usagehelp = S("To open or close the trapdoor, rightclick it or send a redstone signal to it.");
  }
  register_door(wood.door, door);
  register_trapdoor(wood.trapdoor, trapdoor);
  // Six planks either way: two wide and three high for three doors, three wide and two high for
  // two trapdoors.
  register_shaped(cat(wood.door, " 3"), {{p, p}, {p, p}, {p, p}});
  register_shaped(cat(wood.trapdoor, " 2"), {{p, p, p}, {p, p, p}});
}

}  // namespace tarnwick::kyr_doors
