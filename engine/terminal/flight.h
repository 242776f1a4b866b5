// Away from what is about to blow up, on foot or on an animal.
#pragma once
#include <span>
#include "engine/terminal/hand.h"

namespace engine {

inline constexpr const char* still_hisses = "what hisses beside you";  // since an earlier line

// Until what hisses is far enough behind them, or as far as the land allows: over no drop that hurts, nor into lava.
// False when they are shut in by it.
bool run_from_fuses(Hand& hand);
// By a creature, out of whose reach no way leads. Then they are told what helps against it.
bool is_shut_in_by_fuse(Player player);
// Tells the same to those whose way leads past it.
void tell_fuse_on_way(Player player, std::span<const Vec> way);

}  // namespace engine
