#pragma once
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_projectile {

inline constexpr Field<bool> too_near{"too_near"};  // to where it was shot
const Projectile& kind_of(Object self);
double heading(Vec velocity);                       // the yaw that its model needs
bool hit_entity(Object self, Object target);        // true: it did

}  // namespace tarnwick::wex_projectile
