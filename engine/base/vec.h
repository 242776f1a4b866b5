// Positions: Pos names a node by whole numbers, Vec is any point or direction. y points up.
#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Pos {
  int x, y, z;
  friend constexpr bool operator==(Pos, Pos) = default;
  friend constexpr Pos operator+(Pos a, Pos b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Pos operator-(Pos a, Pos b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Pos operator*(Pos a, int n) { return {a.x * n, a.y * n, a.z * n}; }
  constexpr Pos operator-() const { return {-x, -y, -z}; }
  constexpr Pos& operator+=(Pos b) { return *this = *this + b; }
  constexpr Pos above(int n = 1) const { return {x, y + n, z}; }
  constexpr Pos below(int n = 1) const { return {x, y - n, z}; }
};
// By x, then y, then z, so that a Pos can be the key of a map.
constexpr bool operator<(Pos a, Pos b) { return a.x != b.x ? a.x < b.x : a.y != b.y ? a.y < b.y : a.z < b.z; }

struct Vec {
  double x, y, z;
  Vec() = default;
  template <class X, class Y, class Z>
  constexpr Vec(X x, Y y, Z z) : x(static_cast<double>(x)), y(static_cast<double>(y)), z(static_cast<double>(z)) {}
  constexpr Vec(Pos p) : Vec(p.x, p.y, p.z) {}  // the middle of the node
  friend constexpr bool operator==(Vec, Vec) = default;
  friend constexpr Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec operator*(Vec a, double n) { return {a.x * n, a.y * n, a.z * n}; }
  friend constexpr Vec operator*(double n, Vec a) { return a * n; }
  friend constexpr Vec operator/(Vec a, double n) { return {a.x / n, a.y / n, a.z / n}; }
  constexpr Vec operator-() const { return {-x, -y, -z}; }
  constexpr Vec& operator+=(Vec b) { return *this = *this + b; }
  constexpr Vec& operator-=(Vec b) { return *this = *this - b; }
  constexpr Vec& operator*=(double n) { return *this = *this * n; }
};

constexpr double dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec cross(Vec a, Vec b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline double length(Vec v) { return std::sqrt(dot(v, v)); }
inline double distance(Vec a, Vec b) { return length(a - b); }
inline Vec normalize(Vec v) {
  const double l = length(v);
  return l == 0 ? Vec{0, 0, 0} : v / l;
}
inline Vec direction(Vec from, Vec to) { return normalize(to - from); }
bool is_finite(Vec v);

// The node that holds a point: floor(v + 0.5) on each axis.
Pos node_at(Vec v);
// Rounds halves away from zero instead, for the rules that say so.
Pos round_away(Vec v);

// The lowest and the highest corner of the box that two corners span.
constexpr Pos low_corner(Pos a, Pos b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z}; }
constexpr Pos high_corner(Pos a, Pos b) {
  return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}

// One whole number for each node position of the world, and back.
std::uint64_t pos_hash(Pos pos);
Pos pos_of_hash(std::uint64_t hash);

// "(1,2.5,-3)". The reader takes blanks and missing parentheses; nothing when it isn't a position.
std::string pos_text(Vec pos);
std::optional<Vec> read_pos(std::string_view text);

// Angles in radians. Yaw 0 looks to +z and grows toward -x; pitch grows downwards.
Vec yaw_direction(double yaw);
double yaw_of(Vec direction);
Vec look_direction(double yaw, double pitch);
// Turned by the rotation of an object: x = pitch, y = yaw, z = roll; roll first, then pitch, then yaw.
Vec rotate(Vec v, Vec rotation);

}  // namespace engine

template <> struct std::hash<engine::Pos> {
  std::size_t operator()(engine::Pos p) const {
    const auto mixed = [](int axis, std::uint64_t by) { return std::uint64_t(std::uint32_t(axis)) * by; };
    const std::uint64_t n =
        mixed(p.x, 0x9E3779B97F4A7C15u) ^ mixed(p.y, 0xC2B2AE3D27D4EB4Fu) ^ mixed(p.z, 0x165667B19E3779F9u);
    return n ^ n >> 29;
  }
};
