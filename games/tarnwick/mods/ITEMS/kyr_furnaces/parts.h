#pragma once
#include "kyr_furnaces/kyr_furnaces.h"

namespace tarnwick::kyr_furnaces {

inline constexpr Name empty_bucket = "kyr_buckets:bucket_empty";
inline constexpr Field<Furnace> kind{"furnace"};
inline const Furnace& kind_at(Pos pos) { return *def_at(pos).fields[kind]; }

// Percentages of what is cooked and of the fuel that has burnt; none: it doesn't burn.
std::string form(const Furnace& furnace, std::optional<std::pair<int, int>> progress = {});

CraftResult cooked_in(const Furnace& furnace, const ItemStack& source);  // 0 seconds: it can't be cooked there

void reset_delta_time(Pos pos);            // what went by while it stood idle doesn't count
bool node_timer(Pos pos, double elapsed);  // the cooking run
void spawn_flames(Pos pos, const Node& node);

}  // namespace tarnwick::kyr_furnaces
