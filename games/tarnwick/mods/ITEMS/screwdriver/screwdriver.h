// The rotation tool, and how nodes answer it.
#pragma once
#include "tarnwick.h"

namespace tarnwick::screwdriver {

inline constexpr int ROTATE_FACE = 1, ROTATE_AXIS = 2;  // about the present axis; onto the next one

// For the field `on_rotate`.
std::optional<bool> disallow(Pos pos, const Node& node, Object user, int mode, int new_byte);
std::optional<bool> rotate_simple(
    Pos pos, const Node& node, Object user, int mode, int new_byte);  // about its axis only
std::optional<bool> rotate_3way(
    Pos pos, const Node& node, Object user, int mode, int new_byte);  // along one of three axes

// The next byte of a node, by the kind of its byte; nothing is written. Attached nodes skip walls without support.
using Rotation = int (*)(Pos pos, const Node& node, int mode);
struct Rotations {
  Rotation facedir, colorfacedir, wallmounted, colorwallmounted;
};
extern const Rotations rotate;

// What the tool does to what it points at. Nothing when that is no node or protected.
Answer handler(ItemStack& stack, Object user, const Pointed& pointed, int mode, int uses = 200);

}  // namespace tarnwick::screwdriver
