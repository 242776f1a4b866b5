// Torches, standing and on walls.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_torches {
struct Torch {
  Name name;  // without its module
  Text description, longdesc, usagehelp;
  bool hidden;
  Text icon;
  List<Tile> tiles, tiles_wall;
  Default<14> light;
  Groups groups;
  Sounds sounds;
  bool particles;
  Default<1> flame_type;
};
inline constinit Replaceable<void(const Torch&)> register_torch;
}
