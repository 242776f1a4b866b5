#include "kyr_offhand/kyr_offhand.h"

namespace tarnwick::kyr_offhand {
namespace {

const Module module{"kyr_offhand"};

}  // namespace

ItemStack get_offhand(Player player) { return player.inventory().get("offhand", 1); }

}  // namespace tarnwick::kyr_offhand
