// What the files of this module share.
#pragma once
#include "kyr_enchanting/kyr_enchanting.h"

namespace tarnwick::kyr_enchanting {

// Each file's own beginning, in the order in which they load.
void load_catalogue();
void load_commands();
void load_hooks();
void load_table();
void load_table_book();

// The enchanting table: the shelves around it and the book above it.
inline constexpr Name table = "kyr_enchanting:table";
inline constexpr int glyphs = 18;  // pictures of letters that nobody can read

void spawn_book(Pos of_table, bool respawn = false);  // respawn: unless it is there
void remove_book(Pos of_table);

}  // namespace tarnwick::kyr_enchanting
