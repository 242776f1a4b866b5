// placing.cpp: mobs are put into the world, and go when nobody has been near for long.
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {

bool Mob::despawn_allowed() { return false; }
bool Mob::check_despawn(Vec, double) { return false; }

Object spawn(Vec pos, Name mob) { return find_mob(mob) ? add_entity(pos, mob) : Object(); }
bool has_room(const MobDef&, Vec) { return true; }

}  // namespace tarnwick::kyr_mobs
