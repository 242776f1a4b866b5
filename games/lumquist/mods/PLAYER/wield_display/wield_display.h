// What players hold is seen in the hand of their model. Items may say how.
#pragma once
#include "lumquist.h"

namespace lumquist::wield_display {

// Each takes the place of one part of the usual placement. Offsets are in tenths of a node, rotations in degrees.
inline constexpr Field<Vec> _wield_display_offset{"_wield_display_offset"},
    _wield_display_rotation{"_wield_display_rotation"}, _wield_display_scale{"_wield_display_scale"};
inline constexpr Field<Name> _wield_display_bone{"_wield_display_bone"};
inline constexpr Field<std::string> _wield_display_textures{"_wield_display_textures"};  // drawn instead of the item

struct Placement {
  Name bone = "armR";
  Vec offset{0, 5, -3}, rotation{-90, 45, -90}, scale{0.25, 0.25, 0.25};
};
Placement get_wield_def(Name item);
void init(Player player);    // gives the player's model something that shows it, in place of what it had
void update(Player player);  // when another item is held than last time

}  // namespace lumquist::wield_display
