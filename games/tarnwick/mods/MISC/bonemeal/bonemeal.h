// Bone meal for modules that know it by another interface.
#pragma once
#include "tarnwick.h"

namespace tarnwick::bonemeal {

struct Role {
  Name role, item;
};
inline constexpr Role item_list[] = {
    {"bucket_water", "kyr_buckets:bucket_water"},
    {"bucket_empty", "kyr_buckets:bucket_empty"},
    {"dirt", "kyr_core:dirt"},
    {"torch", "kyr_torches:torch"},
    {"coral", "kyr_ocean:dead_horn_coral_block"},
};
void on_use(Pos pos, int strength = 0, const Node& node = {});  // as if a player pointed at the node below
bool is_creative(const std::string& player);
void add_deco(const Value& list);  // not there yet

}  // namespace tarnwick::bonemeal
