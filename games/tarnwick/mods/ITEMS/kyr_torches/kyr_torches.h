// Torches, standing and on walls, registered while the game loads under the name of the loading module.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_torches {

struct Torch {
  Name name;  // without its module; the one on walls is called NAME_wall
  Text description, doc_items_longdesc, doc_items_usagehelp;
  Maybe<bool> doc_items_hidden, doc_items_create_entry;
  Text icon;
  List<Tile> tiles;
  Default<14> light;
  Text mesh_floor, mesh_wall;
  Groups groups;
  Sounds sounds;
  Drop drop;
  bool particles;
  Default<1> flame_type;  // 1 = ordinary, 2 = of souls
};
void register_torch(const Torch& torch);

}  // namespace tarnwick::kyr_torches
