// Chests whose lid opens while somebody looks inside.
#pragma once
#include "default/default.h"

namespace brenmoor::default_::chest {

struct ChestDef {
  ItemDef node;  // its tiles: top, bottom, two sides, front, inside
  Name sound_open, sound_close;
  bool protected_;  // it belongs to whoever places it, and has a lock
};
void register_chest(Name name, const ChestDef& chest);

// Who looks into which chest, by the names of the players.
struct Look {
  Pos pos;
  Name sound, swap;  // the closing sound, and the node of the closed chest
};
std::map<std::string, Look>& open_chests();

std::string get_chest_formspec(Pos pos);
bool chest_lid_obstructed(Pos pos);               // what stands on it keeps it shut
void chest_lid_close(const std::string& player);  // the player stops looking inside, if they do

}  // namespace brenmoor::default_::chest
