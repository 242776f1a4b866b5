// Doors, trapdoors and fence gates: registered while the game loads, opened by hand, with a key or by other modules.
#pragma once
#include <optional>
#include <set>
#include "brenmoor.h"

namespace brenmoor::doors {

// The nodes of all doors and trapdoors.
const std::set<Name>& registered_doors();
const std::set<Name>& registered_trapdoors();

// A door or trapdoor at its place. Every call looks anew. Without a player nobody's right is asked.
struct Door {
  Pos pos;
  bool state() const;                   // open
  bool open(Object player = {}) const;  // false: refused, or it is open already
  bool close(Object player = {}) const;
  bool toggle(Object player = {}) const;
};
std::optional<Door> get(Pos pos);  // nothing when there is none, also for the upper part of a door

// True: done. A clicker needs the right or the key.
bool door_toggle(Pos pos, const std::optional<Node>& node = {}, Object clicker = {});
bool trapdoor_toggle(Pos pos, const std::optional<Node>& node = {}, Object clicker = {});

// What the nodes of a door say in their field `door`: the item, and the sounds of closing and of opening.
struct DoorField {
  Name name;
  Name sounds[2];
  double gains[2];
};
inline constexpr Field<DoorField> door{"door"};

// The item, and its nodes "NAME_a" to "NAME_d". A name without a module gets "doors:" in front. The item's image and
// the description come from the node; wooden sounds when it has none.
struct DoorDef {
  ItemDef node;
  bool protected_;  // it belongs to whoever places it, has a lock and survives explosions
  Name sound_open = "doors_door_open", sound_close = "doors_door_close";
  double gain_open = 0.3, gain_close = 0.3;
  List<List<Name>> recipe;
};
void register_(Name name, const DoorDef& door);
// The older way to register one.
void register_door(Name name, DoorDef door, bool only_placer_can_open = false);

// "NAME", also the item, and "NAME_open".
struct TrapdoorDef {
  ItemDef node;  // its groups hold "door"
  Text tile_front, tile_side;
  bool protected_;
  Name sound_open = "doors_door_open", sound_close = "doors_door_close";
  double gain_open = 0.3, gain_close = 0.3;
  Boxes nodebox_opened, nodebox_closed;  // only when both are given
};
void register_trapdoor(Name name, const TrapdoorDef& trapdoor);

// "NAME_closed", also the item, and "NAME_open". Everybody may open it.
struct FencegateDef {
  Text description;
  Tile texture;
  Name material;  // between the sticks of the recipe
  Groups groups;
  Sounds sounds;  // wooden ones when it has none
};
void register_fencegate(Name name, const FencegateDef& gate);

}  // namespace brenmoor::doors
