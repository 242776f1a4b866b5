// Signals: which nodes send, pass on and obey them. And the push engine of pistons.
#pragma once
#include "tarnwick.h"

namespace tarnwick::corvel_ {

// A link to a neighbour. Spreading, it reaches through the block there to that block's own neighbours.
struct Rule {
  int x, y, z;
  bool spread;
  Name name;
  constexpr operator Pos() const { return {x, y, z}; }
};
// One list, or a group of rules for each bit of a conductor with many states, or what follows from the node.
struct Rules {
  Rules() = default;
  Rules(List<Rule> flat) : flat(flat), groups(), of_node() {}
  Rules(List<List<Rule>> groups) : flat(), groups(groups), of_node() {}
  Rules(Handler<Rules(const Node&)> of_node) : flat(), groups(), of_node(of_node) {}
  List<Rule> flat;
  List<List<Rule>> groups;
  Handler<Rules(const Node&)> of_node;
};

inline constexpr Name on = "on", off = "off";  // states
struct Receptor { Name state; Maybe<Rules> rules; };
struct Effector {
  Handler<void(Pos, const Node&, const Rule&)> action_on, action_off;
  Handler<void(Pos, const Node&, const Rule&, Name state)> action_change;
  Maybe<Rules> rules;
};
struct Conductor {
  Name state, onstate, offstate;
  List<Name> states;  // instead: a node for each pattern of powered groups
  Maybe<Rules> rules;
};
// Without rules of their own they are linked to the six faces and the eight diagonals up and down.
struct Roles { Maybe<Receptor> receptor; Maybe<Effector> effector; Maybe<Conductor> conductor; };
inline constexpr Field<Roles> corvels{"corvels"};

namespace rules {
inline List<Rule> flat() { return {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}}; }
}
// Where power comes from, by any link or by one.
struct Power {
  std::vector<Pos> sources{};
  bool spread = false;
  explicit operator bool() const { return !sources.empty(); }
};
inline constinit Replaceable<Power(Pos, const Rule* link)> is_powered;

// What a sticky node takes along, and whether the push comes back to its own piston.
struct Sticky { std::vector<Pos> positions; bool loops = false; };
inline constexpr Field<Handler<Sticky(Pos, const Node&, std::optional<Pos> piston)>> mvps_sticky{"mvps_sticky"};
// Whether sticky nodes leave this one where it is.
inline constinit Replaceable<bool(Name node, Pos, const Node&)> mvps_unsticky;
inline constinit Replaceable<void(Name node)> register_mvps_unsticky;
// True while a push takes nodes away: what they hold comes back at the new place.
inline constinit Replaceable<bool()> is_pushing;

// Kinds of signal sources that people press, registered while the game loads.
struct PressurePlate {                  // "BASENAME_off" and "BASENAME_on"
  Text description;
  List<Tile> textures_off, textures_on;
  Text image_w, image_i;                // in the hand and in the inventory
  List<List<Name>> recipe;
  Sounds sounds;
  Groups plusgroups;
  struct Pushers { bool player, mob; };
  Maybe<Pushers> activated_by;          // not given: whatever lies on it
  Text longdesc;
};
struct Button {                         // "corvels_button:button_BASENAME_off" and "..._on"
  Text description, texture;
  Name recipeitem;
  Sounds sounds;
  Groups plusgroups;
  double button_timer;                  // seconds
  bool push_by_arrow;
  Text longdesc;
  Name button_sound;
};
inline constinit Replaceable<void(Name basename, const PressurePlate&)> register_pressure_plate;
inline constinit Replaceable<void(Name basename, const Button&)> register_button;

}  // namespace tarnwick::corvel_
