// Bamboo: stalks that grow from one shoot up to a height of their own, and what is built of them.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bamboo {

// The stalks, which differ in where they stand within their node, and the soils for their shoots.
inline constexpr Name bamboo_index[] = {
    "kyr_bamboo:bamboo", "kyr_bamboo:bamboo_1", "kyr_bamboo:bamboo_2", "kyr_bamboo:bamboo_3"};
inline constexpr Name bamboo_dirt_nodes[] = {"kyr_core:redsand", "kyr_core:sand", "kyr_core:dirt",
    "kyr_core:coarse_dirt", "kyr_core:dirt_with_grass", "kyr_core:podzol", "kyr_core:mycelium",
    "kyr_lush_caves:rooted_dirt", "kyr_lush_caves:moss", "kyr_mud:mud"};
bool is_dirt(Name node);
int is_bamboo(Name node);  // its place in the list of stalks, from 1; 0 for any other node, the leafy top too

bool grow_bamboo(Pos pos, bool bone_meal);  // from any node of a stalk; false when nothing grew
void break_orphaned(Pos pos);               // a stalk that has lost its ground comes down

bool is_protected(Pos pos, Object placer);                     // against them; then it counts as a violation
void add_groups(Name item, const List<Name>& groups);          // while the game loads; throws for an unknown item
void kyr_log(const char* message, Level level = Level::none);  // of this module, while it is being worked on

}  // namespace tarnwick::kyr_bamboo
