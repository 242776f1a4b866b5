// Beds: players sleep through the night in them and come back to life there.
#pragma once
#include <map>
#include "brenmoor.h"

namespace brenmoor::beds {

struct BedDef {
  Text description, inventory_image, wield_image;
  struct {
    List<Tile> bottom, top;
  } tiles;
  struct {
    List<Box> bottom, top;
  } nodebox;
  Box selectionbox;  // of the foot; it covers both halves
  List<List<Name>> recipe;
  Sounds sounds;  // not given: those of wood
};
// Two nodes, the foot "<name>_bottom" and the head "<name>_top". The name itself stands for the foot.
void register_bed(Name name, const BedDef& def);

// Those who lie in bed: how they moved before, and the foot of each one's bed.
struct Sleeper {
  Physics physics_override;
};
const std::map<std::string, Sleeper>& player();
const std::map<std::string, Pos>& bed_position();
const std::map<std::string, Vec>& pos();  // where players stood before they last lay down
std::string& formspec();                  // what every sleep form begins with
// Nobody sleeps between these times of day.
struct Interval {
  double start = 0.2, finish = 0.805;
};
Interval& day_interval();
void kick_players();  // all of them get up
void wake_from(Pos foot);
void skip_night();
void on_rightclick(Pos foot, Player player);
bool can_dig(Pos foot);

// Where players come back to life: the bed in which they last lay. Kept in a file of the world.
std::map<std::string, Vec>& spawn();
void read_spawns();
void save_spawns();
void set_spawns();  // of all who lie in bed now
void remove_spawns_at(Pos pos);

}  // namespace brenmoor::beds
