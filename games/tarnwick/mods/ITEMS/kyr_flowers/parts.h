// What the files of the module share.
#pragma once
#include "kyr_flowers/kyr_flowers.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_flowers {

// In the order in which they load.
void load_grasses();
void load_double_plants();
void load_popping_out();
void load_lily_pad();
void load_grass_bone_meal();

constexpr const char* usage = "It can only be placed on a block on which it would also survive.";
inline constexpr Name wither_rose = "kyr_flowers:wither_rose";
constexpr const char* grass_palette = "kyr_core_palette_grass.png";
constexpr Box sixteenths(int x0, int y0, int z0, int x1, int y1, int z1) {
  return {x0 / 16.0, y0 / 16.0, z0 / 16.0, x1 / 16.0, y1 / 16.0, z1 / 16.0};
}

int get_palette_color_from_pos(Pos pos);  // of the grass there
// On dirt and grass, in the light that lamps or the sky give. Grasses also take poorer soil.
bool may_grow(Pos pos, const Node& soil, bool is_flower);
bool may_wither(const Node& soil);  // wither roses need no light, and grow where nothing else does
kyr_util::PlaceHandler place_like_a_flower();
// The place sound, and one item less but in creative mode.
void finish_placing(ItemStack& stack, Object placer, Pos pos);

// What grasses leave behind: now and then seeds, with fortune several.
Drop wheat_seed_drop();
FortuneDrop fortune_wheat_seed_drop();

}  // namespace tarnwick::kyr_flowers
