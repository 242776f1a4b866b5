// Bone meal makes plants grow: nodes say how in their field `_on_bone_meal`.
#pragma once
#include <source_location>
#include "tarnwick.h"

namespace tarnwick::kyr_bone_meal {

// Tries the node pointed at, then the one above its face. Without a user it is always used up. The stack afterwards.
ItemStack use_bone_meal(ItemStack& stack, Object user, const Pointed& pointed);

// What is left out is as usual.
struct Sparkle {
  Maybe<double> amount, time, minexptime, maxexptime, minsize, maxsize;
  Maybe<Vec> minpos, maxpos, minvel, maxvel, minacc, maxacc;
  Maybe<int> glow;
};
void add_bone_meal_particle(Pos pos, const Sparkle& own = {});

// Old way for nodes without the field: true = the bone meal was used. The log says who still goes it.
using Apply = Handler<bool(const Pointed&, Object user)>;
std::vector<Apply>& bone_meal_callbacks();
void register_on_bone_meal_apply(Apply f, std::source_location caller = std::source_location::current());

}  // namespace tarnwick::kyr_bone_meal
