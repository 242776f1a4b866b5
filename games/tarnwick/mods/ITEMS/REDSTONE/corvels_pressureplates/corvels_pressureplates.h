// Pressure plates: a signal for as long as something lies or stands on them.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

struct PressurePlate {
  Text description;
  List<Tile> textures_off, textures_on;
  Text image_w, image_i;  // in the hand and in the inventory
  List<List<Name>> recipe;
  Sounds sounds;
  Groups plusgroups;
  struct Pushers {
    bool player, mob, any;
  };
  Maybe<Pushers> activated_by;  // not given: whatever lies on it
  Text longdesc;                // not given: what all plates have in common
};
// What both forms of a plate say of themselves.
inline constexpr Field<Name> pressureplate_basename{"pressureplate_basename"};
inline constexpr Field<PressurePlate::Pushers> pressureplate_activated_by{"pressureplate_activated_by"};

void register_pressure_plate(Name basename, const PressurePlate& plate);  // "BASENAME_off" and "BASENAME_on"

}  // namespace tarnwick::corvel
