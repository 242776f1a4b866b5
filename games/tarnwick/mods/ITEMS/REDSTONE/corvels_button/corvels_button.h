// Buttons: a short signal for whoever presses them.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

struct Button {                         // "corvels_button:button_BASENAME_off" and "..._on"
  Text description, texture;
  Name recipeitem;
  Sounds sounds;
  Groups plusgroups;
  double button_timer;                  // seconds
  bool push_by_arrow;
  Text longdesc;
  Name button_sound;
};
inline constinit Replaceable<void(Name basename, const Button&)> register_button;

}  // namespace tarnwick::corvel
