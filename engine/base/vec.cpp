/*
 * Conversions between points, nodes, packed numbers, text and angles. Node coordinates made from
 * doubles pass through cut(), which keeps them within the range of int. pos_hash and pos_of_hash
 * undo each other, as do yaw_direction and yaw_of within one full turn.
 */
#include "engine/base/vec.h"
#include "engine/base/text.h"

namespace engine {

bool is_finite(Vec v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

namespace {
// Casting a double that doesn't fit into an int is undefined, so the value is clamped first. NaN
// fails both comparisons and ends as -2'000'000'000.
int cut(double v) { return v >= 2e9 ? 2'000'000'000 : v > -2e9 ? static_cast<int>(v) : -2'000'000'000; }
int cut_floor(double v) {
  const int whole = cut(v);  // nothing is called as often: std::floor takes twice as long
  // The cast drops the fraction towards zero: -0.5 becomes 0, which is above it, so the result is
  // -1.
  return v < whole ? whole - 1 : whole;
}
}  // namespace

Pos node_at(Vec v) { return {cut_floor(v.x + 0.5), cut_floor(v.y + 0.5), cut_floor(v.z + 0.5)}; }
Pos round_away(Vec v) { return {cut(std::round(v.x)), cut(std::round(v.y)), cut(std::round(v.z))}; }

std::uint64_t pos_hash(Pos p) {
  // Sixteen bits an axis: -32768 becomes 0 and 32767 becomes 65535. Beyond that the axis wraps,
  // and pos_of_hash gives another position.
  const auto bits = [](int axis) { return static_cast<std::uint64_t>(axis + 32768) & 65535; };
  return bits(p.x) | bits(p.y) << 16 | bits(p.z) << 32;
}
Pos pos_of_hash(std::uint64_t hash) {
  const auto axis = [hash](int shift) { return static_cast<int>(hash >> shift & 65535) - 32768; };
  return {axis(0), axis(16), axis(32)};
}

std::string pos_text(Vec pos) { return std::string(Piece(pos).view()); }
std::optional<Vec> read_pos(std::string_view text) {
  text = trim(text);
  if (text.starts_with('(')) text.remove_prefix(1);
  if (text.ends_with(')')) text.remove_suffix(1);
  double axes[3];
  for (double& axis : axes) {
    text = trim(text);
    // The last axis takes all that is left, so a fourth number isn't silently dropped but goes to
    // read_number with the third.
    const std::size_t end = &axis == &axes[2] ? text.size() : text.find_first_of(", \t");
    const auto number = read_number(text.substr(0, end));
    if (!number || end == text.npos) return {};
    axis = *number;
    text = trim(text.substr(end));
    if (text.starts_with(',')) text.remove_prefix(1);
  }
  return Vec{axes[0], axes[1], axes[2]};
}

Vec yaw_direction(double yaw) { return {-std::sin(yaw), 0, std::cos(yaw)}; }
double yaw_of(Vec v) { return -std::atan2(v.x, v.z); }
Vec look_direction(double yaw, double pitch) {
  return yaw_direction(yaw) * std::cos(pitch) - Vec{0, std::sin(pitch), 0};
}

Vec rotate(Vec v, Vec r) {
  const double cx = std::cos(r.x), cy = std::cos(r.y), cz = std::cos(r.z);
  const double sx = std::sin(r.x), sy = std::sin(r.y), sz = std::sin(r.z);
  v = {v.x * cz - v.y * sz, v.x * sz + v.y * cz, v.z};
  v = {v.x, v.y * cx - v.z * sx, v.y * sx + v.z * cx};
  return {v.x * cy - v.z * sy, v.y, v.x * sy + v.z * cy};
}

}  // namespace engine
