// What the keys and clicks of a player do. The hand and every front end call these, and nothing that comes from a
// client is believed: each one refuses what this player can't do, says why and changes nothing. "" = it was done.
#pragma once
#include "engine/server/play.h"

namespace engine {

using Refusal = std::string;

// clicks.cpp: what the player digs and hits with: the wielded item, else the hand, which the list "hand" may replace.
ItemStack hand_of(Player player);
ToolCaps caps_of(Player player);
// Whether that can be pointed at from where the player stands, with what is in the hand.
Refusal refuse_pointing(Player player, const Pointed& pointed);

Refusal press_place(Player player, const Pointed& pointed);  // the place key, at something or at nothing
Refusal press_dig(Player player, const Pointed& pointed);    // the dig key goes down: the item is used, else it hits
double seconds_to_full_blow(Player player);  // until the weapon in the hand strikes with all its force again
// Seconds until the node breaks; nothing when it doesn't. Ask after press_dig, since a hit may change the tool.
std::optional<double> dig_time(Player player, Pos pos);
Refusal finish_dig(Player player, const Pointed& pointed);  // the key was held for that long

// inventory_actions.cpp
Refusal drop_wielded(Player player, int count = 0);  // 0 = the whole stack
// A slot that a player sees: of the own inventory, a node's or a detached one.
struct SlotAt {
  Place place{};
  Name list{};
  int slot = 1;
};
struct MoveResult {
  int count = 0;
  Refusal refusal{};
  Name to{};                // the list
  bool is_gone = false;     // it vanished there, as in a bin
  bool is_endless = false;  // it still lies where it came from
};
// Moves so many items (0 = the whole stack), as far as there is room and all sides allow. Whole stacks of two kinds
// change places. Out of "craftpreview" it crafts, once or until there are `count` items.
MoveResult move_items(Player player, const SlotAt& from, const SlotAt& to, int count = 0);
// A click with shift. What lies in the list "main" goes to the first list that takes it, in the order of the ring that
// the visible form names. Everything else goes into the list "main", and nowhere else.
MoveResult move_along_ring(Player player, const SlotAt& from);

// craft_grid.cpp: what the grid of the player makes. Rules may change the grid at any time, so each step looks once
// more.
void update_craft_preview(Player player);
void run_craft_previews();

}  // namespace engine
