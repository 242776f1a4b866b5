// Pickaxes, shovels, axes, swords and shears; and what definitions of tools and weapons tell others.
#pragma once
#include "tarnwick.h"

namespace tarnwick {
inline constexpr Field<List<Name>> _repair_material{"_repair_material"};  // at the anvil: items or groups
inline constexpr Field<bool> _kyr_upgradable{"_kyr_upgradable"};          // a smithing table makes netherite of it
inline constexpr Field<Name> _kyr_upgrade_item{"_kyr_upgrade_item"};      // that netherite item
inline constexpr Field<double> _kyr_spear_thrown_damage{"_kyr_spear_thrown_damage"};
}  // namespace tarnwick
