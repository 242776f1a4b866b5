// The enchanting table: the shelves around it and the book above it.
#pragma once
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {

inline constexpr Name table = "kyr_enchanting:table";
inline constexpr int glyphs = 18;  // pictures of letters that nobody can read

void spawn_book(Pos of_table, bool respawn = false);  // respawn: unless it is there
void remove_book(Pos of_table);

}  // namespace tarnwick::kyr_enchanting
