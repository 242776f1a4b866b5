// shearing.cpp: what shears in a dispenser do to animals.
#include "kyr_dispensers/parts.h"
#include "kyr_mobs/kyr_mobs.h"
#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::kyr_dispensers {

void shear(const Front& front, ItemStack& shears) {
  for (const Object object : objects_near(front.pos, 1))
    if (kyr_mobs::Mob* mob = kyr_mobs::mob_of(object); mob && mobs_yrm::shear(*mob, shears)) return;
}

}  // namespace tarnwick::kyr_dispensers
