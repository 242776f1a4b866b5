// Doors and trapdoors, registered while the game loads.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_doors {

struct Door {
  Text description, inventory_image;
  Groups groups;
  Text tiles_bottom, tiles_top;  // image files; those of the edges are named after them
  Boxes node_box, selection_box;
  bool only_redstone_can_open;
  Sounds sounds;
  Name sound_open, sound_close;
  double hardness, blast_resistance;
  Text longdesc, usagehelp, tt_help;
};
// The item, and its halves "NAME_b_N" and "NAME_t_N": N is 1 closed, 2 open,
// and 3 and 4 with the hinge on the other side.
void register_door(Name name, const Door& door);

struct Trapdoor {
  Text description, inventory_image, wield_image;
  Groups groups;
  Text tile_front, tile_side;
  bool only_redstone_can_open;
  Sounds sounds;
  Name sound_open, sound_close;
  double hardness, blast_resistance;
  Text longdesc, usagehelp;
};
// Also "NAME_open" and, above a ladder, "NAME_ladder".
void register_trapdoor(Name name, const Trapdoor& trapdoor);

// The door and the trapdoor of a wood, with their recipes. How long they burn is up to the caller.
struct WoodenDoors {
  Name door, trapdoor, planks;
  Text door_description, trapdoor_description;
  Text inventory_image, tiles_bottom, tiles_top;  // of the door
  Text tile_front, tile_side;                     // of the trapdoor
  bool from_underworld;                           // fire takes no notice of such wood
  bool plain_help;                                // only what holds for all doors
};
void register_wooden_doors(const WoodenDoors& wood);

}  // namespace tarnwick::kyr_doors
