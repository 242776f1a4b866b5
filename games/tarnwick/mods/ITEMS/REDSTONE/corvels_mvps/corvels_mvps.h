// The push engine of pistons: which nodes a push takes along, and how it moves them and whoever stands there.
#pragma once
#include "corvels/corvels.h"

namespace tarnwick::corvel {

// What a sticky node takes along, and whether the push comes back to its own piston.
struct Sticky {
  std::vector<Pos> positions;
  bool loops = false;
};
inline constexpr Field<Handler<Sticky(Pos, const Node&, std::optional<Pos> piston)>> mvps_sticky{"mvps_sticky"};

// What signals do to a node besides; `on_mvps_move` runs where a piston has moved it.
struct Hooks {
  Handler<void(Pos to, const Node&, Pos from, const OldMeta&)> on_mvps_move;
};
inline constexpr Field<Hooks> hooks{"corvel"};

struct StackEntry {
  Node node;
  Pos pos;
  OldMeta meta{};
  std::optional<Timer> node_timer{};
};
using Stack = std::vector<StackEntry>;
// Asked for each node of a stack; `index` counts from 0.
using PushRule = Handler<bool(const Node&, Pos direction, const Stack&, std::size_t index)>;

// Registered while the game loads; nodes needn't exist.
void register_mvps_stopper(Name node);                       // no push moves it
void register_mvps_unsticky(Name node, PushRule rule = {});  // no sticky piston pulls it, sticky nodes leave it
void register_mvps_dropper(Name node, PushRule rule = {});   // it breaks, as those of the group `dig_by_piston` do
void register_mvps_unmov(Name entity);                       // it stays where it is

bool is_mvps_stopper(const Node& node);
bool is_mvps_unsticky(const Node& node, Pos direction, const Stack& stack, std::size_t index);
bool is_mvps_dropper(const Node& node, Pos direction, const Stack& stack, std::size_t index);
bool is_mvps_unmov(Name entity);
bool mvps_unsticky(Name node);  // registered, with or without a rule

extern Callbacks<void(const std::vector<MovedNode>&)> on_mvps_move;  // after each completed push or pull

// What a push in this direction would take along: at most `maximum` nodes that move, and any number that break.
struct Collected {
  Stack stack{}, dig_nodes{};
  bool blocked = false, has_loop = false, too_many = false;  // then both lists are empty
};
Collected mvps_get_stack(Pos pos, Pos direction, int maximum, std::optional<Pos> piston);

// Moves what begins at `pos` by one node. Refused, nothing changes: something blocks, is protected against the player
// or leads back to the piston.
struct Push {
  bool done = false;
  Stack stack{}, old_stack{};  // the moved nodes at their new and at their old places
  explicit operator bool() const { return done; }
};
Push mvps_push(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston);
Push mvps_push_or_pull(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston);
Push mvps_pull_single(Pos pos, Pos direction, int maximum, const std::string& player, Pos piston);
void mvps_process_stack(const Stack& stack);                             // signals at the new places
void mvps_move_objects(Pos pos, Pos direction, const Stack& old_stack);  // whoever stands before or on the stack
void mvps_set_owner(Pos piston, Object placer);
bool is_pushing();  // true while a push takes nodes away: what they hold comes back at the new place

}  // namespace tarnwick::corvel
