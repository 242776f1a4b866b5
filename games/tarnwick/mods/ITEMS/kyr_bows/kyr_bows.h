// Bows, crossbows and what they shoot. An arrow item flies as the entity with "_entity" after its name.
#pragma once
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::kyr_bows {

EntityDef arrow_entity();  // the plain arrow's, for other arrows to start from

struct Shot {
  Name arrow_item{};
  Vec pos{0, 0, 0}, dir{0, 0, 1};
  Object shooter{};
  std::optional<double> power{};  // its speed; not given: 40 from a bow, 68 from a crossbow
  double damage = 3;
  bool is_critical = false;
  ItemStack bow{};  // whose enchantments count
  bool collectable = false;
};
Object shoot_arrow(const Shot& shot);
Object shoot_arrow_crossbow(const Shot& shot);

// Of an arrow item
inline constexpr Field<List<Text>> _arrow_image{"_arrow_image"};  // textures of the flying arrow
inline constexpr Field<Handler<void(Object arrow, Vec pos, Object hit)>> _on_collide_with_entity{
    "_on_collide_with_entity"};
// Of a flying arrow
inline constexpr Field<bool> _harmless{"_harmless"};  // a rocket that bursts for the eyes only
using wex_projectile::_arrow_item;
inline constexpr Field<double> _damage{"_damage"};
inline constexpr Field<int> _piercing{"_piercing"};  // so many it passes through

}  // namespace tarnwick::kyr_bows
