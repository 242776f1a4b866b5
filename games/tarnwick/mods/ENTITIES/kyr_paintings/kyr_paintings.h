// Pictures on walls, as large as the wall allows.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_paintings {

// Pictures of one size, by the places of their corners in the image of all of them. None: `use_width` has some.
struct Corner {
  int x, y;
};
struct Motives {
  int height, width, use_width, count;
  Corner corners[7];
};
inline constexpr Motives paintings[] = {
    {1, 1, 0, 7, {{0, 0}, {16, 0}, {32, 0}, {48, 0}, {64, 0}, {80, 0}, {96, 0}}},
    {1, 2, 0, 5, {{0, 32}, {32, 32}, {64, 32}, {96, 32}, {128, 32}}},
    {1, 3, 2, 0, {}},
    {1, 4, 2, 0, {}},
    {2, 1, 0, 2, {{0, 64}, {16, 64}}},
    {2, 2, 0, 6, {{0, 128}, {32, 128}, {64, 128}, {96, 128}, {128, 128}, {160, 128}}},
    {2, 3, 2, 0, {}},
    {2, 4, 0, 1, {{0, 96}}},
    {3, 4, 0, 2, {{192, 64}, {192, 112}}},
    {4, 4, 0, 3, {{0, 192}, {64, 192}, {128, 192}}},
};

}  // namespace tarnwick::kyr_paintings
