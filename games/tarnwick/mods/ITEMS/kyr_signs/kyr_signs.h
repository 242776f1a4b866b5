// Signs of all kinds of wood.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_signs {

struct Sign {
  Name module;                 // without it there is no such sign
  const char* suffix;          // "kyr_signs:wall_signSUFFIX", and the standing ones
  Text tile, color;            // no colour: the images as they are
  Text inventory_image, wield_image;
  Text description;
};
inline constinit Replaceable<void(const Sign&)> register_sign_custom;
inline constinit Replaceable<void(Name module, Name wood, const char* suffix)> register_sign_craft;

}  // namespace tarnwick::kyr_signs
