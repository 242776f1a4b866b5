// Buttons: a short signal for whoever presses them.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

struct Button {
  Text description, texture;
  Name recipeitem;
  Sounds sounds;
  Groups plusgroups;
  double button_timer;  // seconds
  bool push_by_arrow;   // whatever flies presses it, and an arrow that stays holds it
  Text longdesc;        // not given: what all buttons have in common
  Name button_sound;    // not given: "corvels_button_push"
};
void register_button(Name basename, const Button& button);  // "corvels_button:button_BASENAME_off" and "..._on"
void push_button(Pos pos, const Node& node);                // the node that is there; no effect on a pressed one

}  // namespace tarnwick::corvel
