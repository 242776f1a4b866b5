// What tools do to the node that they are used on with the place key.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_tools {

Answer make_path(ItemStack& shovel, Object user, const Pointed& pointed);
Answer strip(ItemStack& axe, Object user, const Pointed& pointed);
Answer carve_pumpkin(ItemStack& shears, Object user, const Pointed& pointed);

}  // namespace tarnwick::kyr_tools
