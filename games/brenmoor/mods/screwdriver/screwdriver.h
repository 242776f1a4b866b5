// The rotation tool, and how nodes answer it.
#pragma once
#include <map>
#include <optional>
#include "brenmoor.h"

namespace brenmoor::screwdriver {

inline constexpr int ROTATE_FACE = 1, ROTATE_AXIS = 2;  // about the present axis; onto the next one

// For the field `on_rotate`.
std::optional<bool> disallow(Pos pos, const Node& node, Object user, int mode, int new_byte);
// About its axis only.
std::optional<bool> rotate_simple(Pos pos, const Node& node, Object user, int mode, int new_byte);

// The next byte, by the kind of byte that a node has; nothing to refuse.
// Modules may change the table while a game runs.
using Rotation = Handler<std::optional<int>(Pos, const Node&, int mode)>;
std::map<ByteKind, Rotation>& rotate();

// Turns what is pointed at, at the cost of one use. Nothing when that is no node or protected.
Answer handler(ItemStack& stack, Object user, const Pointed& pointed, int mode, int uses = 200);

}  // namespace brenmoor::screwdriver
