// Where players come into the world and back to life: its own point, looked for in the background, their beds and
// anchors. Whoever comes there has room to stand.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_spawn {

Vec get_world_spawn_pos();
bool search();         // the next place of the search for it; false when there is none left
void shadow_worker();  // starts that search, and starts it anew when the point has become unsafe

struct Place {
  Vec pos;
  bool custom;  // the player's own
};
Place get_bed_spawn_pos(Player player);  // what is stored, else the world's point
// Where the player would stand. Using it up costs an anchor a charge, and a lost bed is forgotten.
Place get_player_spawn_pos(Player player);
// True when it is another place than before. Without a position it is cleared. The message tells the player.
bool set_spawn_pos(Player player, std::optional<Pos> pos, bool message = false);
bool spawn(Player player);  // moves the player there; false: the engine may choose

}  // namespace tarnwick::kyr_spawn
