// Beds and respawn anchors.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_beds {

Pos get_bed_top(Pos bottom);  // the other half of a bed, by how it lies
Pos get_bed_bottom(Pos top);

struct Bed {
  Name name;  // of the item; its halves have "_bottom" and "_top" after it
  Text description, inventory_image;
  Text wield_image;          // else as in the inventory
  List<Tile> tiles;          // of both halves
  List<List<Name>> recipe;   // without one it leaves nothing
  Maybe<Sounds> sounds;      // else of wood, and soft underfoot
  Text longdesc, usagehelp;  // else what holds for all beds
  Text entry_name;           // of its page in the help; without one it has none
};
void register_bed(const Bed& bed);

bool is_night(std::optional<double> time = {});           // of day
void kick_player(Player player);                          // gets up, when in bed
void kick_players();                                      // all of them get up
void sleep();                                             // skips the night or the thunderstorm, when there is one
void skip_night();                                        // the morning comes at once
void on_rightclick(Pos pos, Player player, bool is_top);  // uses that half of a bed

}  // namespace tarnwick::kyr_beds
