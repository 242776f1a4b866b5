// Directions in the parameter byte of nodes.
#include <cmath>
#include "engine/world/world.h"

namespace engine {
namespace {

// Reads direction vectors out of parameter bytes, finds the byte for a vector, and turns bytes
// about the y axis. The reading tables are indexed by the low bits, and the turning tables must
// match them entry by entry, so that a turned byte reads as the old direction turned. Bits above
// the direction are kept.
constexpr Pos up{0, 1, 0}, down{0, -1, 0}, east{1, 0, 0}, west{-1, 0, 0}, north{0, 0, 1}, south{0, 0, -1};

// Facing bytes: six ways up, four turns each.
constexpr Pos fronts[24] = {
    north, east, south, west,  // top +y
    down, east, up, west,      // +z
    up, east, down, west,      // -z
    north, down, south, up,    // +x
    north, up, south, down,    // -x
    north, west, south, east,  // -y
};
constexpr Pos walls[8] = {up, down, east, west, north, south, up, down};

// Four steps lead back to the start: 4, 13, 10, 19 and 4 again, all with the front down.
constexpr int turned_facing[24] = {
    1, 2, 3, 0, 13, 14, 15, 12, 17, 18, 19, 16, 9, 10, 11, 8, 5, 6, 7, 4, 23, 20, 21, 22};
constexpr int turned_wall[8] = {0, 1, 5, 4, 2, 3, 6, 7};

int turn_once(ByteKind kind, int byte) {
  switch (kind) {
    case ByteKind::facing:
    case ByteKind::color_facing: return (byte & 31) < 24 ? (byte & ~31) | turned_facing[byte & 31] : byte;
    case ByteKind::four_direction:
    case ByteKind::color_four_direction: return (byte & ~3) | ((byte + 1) & 3);
    case ByteKind::wall_mounted:
    case ByteKind::color_wall_mounted: return (byte & ~7) | turned_wall[byte & 7];
    case ByteKind::degrees: return (byte + 60) % 240;
    case ByteKind::color_degrees: return (byte & ~31) | ((byte & 31) + 6) % 24;
    default: return byte;
  }
}

}  // namespace

Vec facing_direction(int byte) { return (byte & 31) < 24 ? Vec(fronts[byte & 31]) : Vec{0, 0, 0}; }
// On a tie z wins, so {1, 0, 1} gives 0, as does the zero vector.
int direction_facing(Vec d) {
  if (std::abs(d.x) > std::abs(d.z)) return d.x >= 0 ? 1 : 3;
  return d.z >= 0 ? 0 : 2;
}
int direction_wall(Vec d) {
  if (std::abs(d.y) > std::max(std::abs(d.x), std::abs(d.z))) return d.y >= 0 ? 0 : 1;
  if (std::abs(d.x) > std::abs(d.z)) return d.x >= 0 ? 2 : 3;
  return d.z >= 0 ? 4 : 5;
}
Vec wall_direction(int byte) { return walls[byte & 7]; }

int turn_byte(ByteKind kind, int byte, int quarters) {
  // The mask turns -1 into 3, so negative counts turn back.
  for (int i = quarters & 3; i > 0; --i) byte = turn_once(kind, byte);
  return byte;
}

}  // namespace engine
