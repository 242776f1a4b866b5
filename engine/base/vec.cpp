#include "engine/base/vec.h"
#include "engine/base/text.h"

namespace engine {

bool is_finite(Vec v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

namespace {
int cut(double v) { return v >= 2e9 ? 2'000'000'000 : v > -2e9 ? static_cast<int>(v) : -2'000'000'000; }
}  // namespace

Pos node_at(Vec v) { return {cut(std::floor(v.x + 0.5)), cut(std::floor(v.y + 0.5)), cut(std::floor(v.z + 0.5))}; }
Pos round_away(Vec v) { return {cut(std::round(v.x)), cut(std::round(v.y)), cut(std::round(v.z))}; }

std::uint64_t pos_hash(Pos p) {
  return static_cast<std::uint64_t>(p.x + 32768) | static_cast<std::uint64_t>(p.y + 32768) << 16 | static_cast<std::uint64_t>(p.z + 32768) << 32;
}
Pos pos_of_hash(std::uint64_t hash) {
  return {static_cast<int>(hash & 65535) - 32768, static_cast<int>(hash >> 16 & 65535) - 32768, static_cast<int>(hash >> 32 & 65535) - 32768};
}

std::string pos_text(Vec pos) { return std::string(Piece(pos).view()); }
std::optional<Vec> read_pos(std::string_view text) {
  text = trim(text);
  if (text.starts_with('(')) text.remove_prefix(1);
  if (text.ends_with(')')) text.remove_suffix(1);
  double axes[3];
  for (double& axis : axes) {
    text = trim(text);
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
Vec look_direction(double yaw, double pitch) { return {-std::sin(yaw) * std::cos(pitch), -std::sin(pitch), std::cos(yaw) * std::cos(pitch)}; }

Vec rotate(Vec v, Vec r) {
  const double cz = std::cos(r.z), sz = std::sin(r.z), cx = std::cos(r.x), sx = std::sin(r.x), cy = std::cos(r.y), sy = std::sin(r.y);
  v = {v.x * cz - v.y * sz, v.x * sz + v.y * cz, v.z};
  v = {v.x, v.y * cx - v.z * sx, v.y * sx + v.z * cx};
  return {v.x * cy - v.z * sy, v.y, v.x * sy + v.z * cy};
}

}  // namespace engine
