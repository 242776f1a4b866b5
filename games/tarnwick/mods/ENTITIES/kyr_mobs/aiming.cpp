// aiming.cpp: how those that shoot find a free line to somebody.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

constexpr double inside = 0.15;      // of the edge of a body, or an arrow might pass it
constexpr double half_arrow = 0.12;  // it would stick in a parapet that it only touches

bool lets_arrow_through(Vec from, Vec to) {
  constexpr Vec lower{0, -half_arrow, 0};
  return is_open(from, to) && is_open(from + lower, to + lower);
}

}  // namespace

std::optional<Vec> open_part(Vec from, Object who, std::optional<double> usual) {
  const Box body = who.collision_box();
  const double middle = (body.y0 + body.y1) / 2;
  const double lowest = std::min(middle, body.y0 + inside), highest = std::max(middle, body.y1 - inside);
  for (const double height : {std::clamp(usual.value_or(middle), lowest, highest), middle, highest})
    if (const Vec part = who.pos() + Vec{0, height, 0}; lets_arrow_through(from, part)) return part;
  return {};
}

// Over a wall it shoots from the top of its head.
std::optional<Aim> take_aim(const Mob& mob) {
  const Vec feet = mob.object.pos();
  const double middle = (mob.collisionbox.y0 + mob.collisionbox.y1) / 2, usual = middle + mob.shoot_offset - 1;
  for (const double height : {middle, mob.collisionbox.y1}) {
    const Vec from = feet + Vec{0, height, 0}, at = mob.attack.pos() + Vec{0, usual, 0};
    // A ball also hits whom it comes near to, and may be meant to pass over their head.
    if (!mob.shoot_arrow && lets_arrow_through(from, at)) return Aim{from, at};
    if (const std::optional<Vec> part = open_part(from, mob.attack, usual)) return Aim{from, *part};
  }
  return {};
}

Vec against_fall(const Mob& mob, Vec from, Vec direction, double speed) {
  const double gravity = settings().number("movement_gravity", 9.81), far = distance(from, mob.attack.pos());
  return normalize(direction + Vec{0, gravity * far / (2 * speed * speed), 0});
}

}  // namespace tarnwick::kyr_mobs
