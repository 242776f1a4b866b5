// Bows, crossbows and their arrows.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_bows {

// The plain arrow's entity, for other arrows to start from. An arrow item flies as the entity with "_entity" after its name.
inline constinit Replaceable<EntityDef()> arrow_entity;

struct Shot {
  Name arrow_item{};
  Vec pos{0, 0, 0}, dir{0, 0, 1};
  Object shooter{};
  double power = 40, damage = 3;  // power: its speed
  bool is_critical = false;
  ItemStack bow{};                // whose enchantments count
  bool collectable = false;
};
inline constinit Replaceable<Object(const Shot&)> shoot_arrow;

// Of an arrow item
inline constexpr Field<List<Text>> _arrow_image{"_arrow_image"};  // textures of the flying arrow
inline constexpr Field<Handler<void(Object arrow, Vec pos, Object hit)>> _on_collide_with_entity{"_on_collide_with_entity"};
// Of a flying arrow
inline constexpr Field<Name> _arrow_item{"_arrow_item"};

}  // namespace tarnwick::kyr_bows
