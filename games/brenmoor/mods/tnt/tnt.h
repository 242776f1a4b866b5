// Explosions, and what sets them off. Nodes answer a blast with the field on_blast.
#pragma once
#include "brenmoor.h"

namespace brenmoor::tnt {

struct Tnt {
  // Only for register_tnt. Without a colon the name gets "tnt:" in front.
  Name name;
  Text description;
  struct {
    Text top, bottom, side, burning;
  } tiles;  // not given: images named after it

  Maybe<double> radius;         // in nodes; a blast without one reaches 1
  Maybe<double> damage_radius;  // not given: twice the radius
  bool explode_center;          // the node in the middle takes part like any other
  bool ignore_protection, ignore_on_blast, disable_drops;
  Text sound;  // "tnt_explode"
};
// The name in the metadata "owner" of the middle is asked for when nodes are protected.
extern Replaceable<void(Vec, const Tnt&)> boom;

// A block that explodes some seconds after it was lit, and its burning twin.
void register_tnt(const Tnt& tnt);
// Lights whatever stands there, by its on_ignite or as a node of the group "tnt".
// The name defaults to that of the node.
extern Replaceable<void(Pos, Name)> burn;

// For modules that send signals: what a signal does to the block.
struct Corvels {
  struct {
    Handler<void(Pos)> action_on;
  } effector;
};
inline constexpr Field<Corvels> corvels{"corvels"};

// What an entity does when a blast reaches it, in its field entity_on_blast.
struct Struck {
  bool damage = true, knockback = true;
  std::vector<ItemStack> drops{};
};
inline constexpr Field<Handler<Struck(Object self, double damage)>> entity_on_blast{"on_blast"};

}  // namespace brenmoor::tnt
