// What devices have in common.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

constexpr Box sixteenths(double x0, double y0, double z0, double x1, double y1, double z1) {
  return {x0 / 16, y0 / 16, z0 / 16, x1 / 16, y1 / 16, z1 / 16};
}

// For buttons and levers: they hang on whole solid blocks only. Without a byte they follow the face that is pointed at.
Answer place_at_block(ItemStack& stack, Object placer, const Pointed& pointed, Byte byte = Byte());

// Repeaters and comparators lie on the floor and send away from whoever places them. Their links, by facing:
inline constexpr auto forward = by_facing(std::array<Rule, 1>{{{0, 0, 1, true}}});
inline constexpr auto back = by_facing(std::array<Rule, 1>{{{0, 0, -1}}});
inline constexpr auto sides = by_facing(std::array<Rule, 2>{{{-1, 0, 0}, {1, 0, 0}}});
ItemDef flat_device(std::initializer_list<Box> on_top);

// The woods that buttons and pressure plates are made of.
struct Wood {
  const char *id, *button, *pressure_plate;
  Name planks;
  Text texture;
};
inline constexpr Wood woods[] = {
    {"wood", "Oak Button", "Oak Pressure Plate", "kyr_core:wood", "default_wood.png"},
    {"acaciawood", "Acacia Button", "Acacia Pressure Plate", "kyr_core:acaciawood", "default_acacia_wood.png"},
    {"birchwood", "Birch Button", "Birch Pressure Plate", "kyr_core:birchwood", "kyr_core_planks_birch.png"},
    {"darkwood", "Dark Oak Button", "Dark Oak Pressure Plate", "kyr_core:darkwood", "kyr_core_planks_big_oak.png"},
    {"sprucewood", "Spruce Button", "Spruce Pressure Plate", "kyr_core:sprucewood", "kyr_core_planks_spruce.png"},
    {"junglewood", "Jungle Button", "Jungle Pressure Plate", "kyr_core:junglewood", "default_junglewood.png"},
    {"mangrove_wood", "Mangrove Button", "Mangrove Pressure Plate", "kyr_mangrove:mangrove_wood",
        "kyr_mangrove_planks.png"},
    {"crimson_hyphae_wood", "Crimson Button", "Crimson Pressure Plate", "kyr_crimson:crimson_hyphae_wood",
        "kyr_crimson_crimson_hyphae_wood.png"},
    {"warped_hyphae_wood", "Warped Button", "Warped Pressure Plate", "kyr_crimson:warped_hyphae_wood",
        "kyr_crimson_warped_hyphae_wood.png"},
};

}  // namespace tarnwick::corvel
