// flight.cpp: what a projectile meets. It may go several nodes in a step, so the whole way of the step counts, from the
// hand that threw it on.
#include <algorithm>
#include "wex_projectile/parts.h"

namespace tarnwick::wex_projectile {
namespace {

constexpr double farthest_step = 64;  // nodes; what came farther was put there
constexpr double before_face = 0.001;
constexpr double tallest = 5;  // creature, from its feet

bool is_solid(Pos pos) {
  const ItemDef* def = find_item(node_name(pos));
  return !def || def->walkable;
}

// Where a body that bumps into things first touched one. It slid on from there until the step was over.
Vec touched_at(const Flight& way, Vec now, const Collision& first, double seconds) {
  const auto axis = first.axis == 'x' ? &Vec::x : first.axis == 'y' ? &Vec::y : &Vec::z;
  const double speed = first.old_velocity.*axis;
  const double after = speed == 0 ? 0 : std::clamp((now.*axis - way.from.*axis) / speed, 0.0, seconds);
  Vec point = way.from + first.old_velocity * after;
  point.*axis = now.*axis;
  return point;
}

void stop_at(Flight& way, Pos node, Vec point) {
  way.stop = node;
  way.to = point;
}

// Nodes that the engine lets it pass: all of them, for one that isn't solid itself;
// else flowers or water, for some kinds.
void look_for_nodes(Object self, Flight& way) {
  const Projectile& kind = kind_of(self);
  const bool bumps_by_itself = self.properties().physical;
  if (kind.passes_nodes || (bumps_by_itself && !kind.collides_with.size())) return;
  for (const Hit& hit : cast_ray(way.from, way.to, false, true)) {
    const bool began_inside = hit.normal == Vec{0, 0, 0};
    if (began_inside && !way.has_flown) continue;  // it was thrown out of there
    const Pos node = hit.what.under;
    if (!matches(node_name(node), kind.collides_with) && (bumps_by_itself || !is_solid(node))) continue;
    return stop_at(way, node, began_inside ? way.from : hit.point + hit.normal * before_face);
  }
}

// The share of the way at which it comes so near to a place.
std::optional<double> comes_near(const Flight& flight, Vec place, double radius) {
  const Vec way = flight.to - flight.from, there = place - flight.from;
  const double earliest = flight.harmless;
  if (distance(flight.from + way * earliest, place) <= radius) return earliest;
  const double a = dot(way, way), b = dot(way, there), c = dot(there, there) - radius * radius;
  const double root = b * b - a * c;
  if (a == 0 || root < 0) return {};
  const double share = (b - std::sqrt(root)) / a;
  if (share < earliest || share > 1) return {};
  return share;
}

// The place in somebody's body that it comes nearest to, of those that lie as deep in it as the radius.
Vec nearest_part(const Flight& flight, Object who, double radius) {
  const Vec way = flight.to - flight.from, pos = who.pos(), there = pos - flight.from;
  const double level = way.x * way.x + way.z * way.z;
  const double share = level == 0 ? 1 : std::clamp((way.x * there.x + way.z * there.z) / level, 0.0, 1.0);
  const Box body = who.collision_box();
  const double lowest = std::min(0.0, body.y0 + radius), highest = std::max(0.0, body.y1 - radius);
  const double height = flight.from.y + way.y * share - pos.y;
  return pos + Vec{0, std::clamp(height, lowest, highest), 0};
}

// No wall stands between them.
bool reaches(Vec point, Object who) {
  const Box body = who.collision_box();
  const Vec middle = who.pos() + Vec{0, (body.y0 + body.y1) / 2, 0};
  const std::vector<Hit> between = cast_ray(point, middle, false);
  return std::ranges::none_of(between, [](const Hit& hit) { return is_solid(hit.what.under); });
}

}  // namespace

void begin_flight(Object self, Vec from) { self.set(flight, {.from = from, .to = from}); }

void look_back(Object self, double seconds, const Moved& moved) {
  Flight& way = self.get(flight);
  const Vec now = self.pos();
  if (distance(way.from, now) > farthest_step) way.from = now;
  way.to = now;
  way.velocity = self.velocity();
  way.harmless = 0;
  way.stop.reset();
  if (!moved.collisions.empty()) {
    const Collision& first = moved.collisions.front();
    stop_at(way, first.with_object ? node_at(now) : first.node, touched_at(way, now, first, seconds));
    way.velocity = first.old_velocity;
  }
  look_for_nodes(self, way);
}

void end_step(Object self) {
  const std::optional<Vec> pos = self.find_pos();
  if (!pos) return;
  Flight& way = self.get(flight);
  way.from = *pos;
  way.has_flown = true;
}

std::vector<Meeting> met_within(Object self, double radius, bool (*counts)(Object)) {
  const Flight& way = self.get(flight);
  const Vec middle = (way.from + way.to) / 2;
  std::vector<Meeting> met;
  if (way.harmless >= 1) return met;
  for (const Object who : objects_near(middle, distance(way.from, way.to) / 2 + radius + tallest)) {
    if (who == self || who.is(self.entity_name()) || !counts(who)) continue;
    const std::optional<double> share = comes_near(way, nearest_part(way, who, radius), radius);
    if (!share) continue;
    const Vec point = way.from + (way.to - way.from) * *share;
    if (kind_of(self).passes_nodes || reaches(point, who)) met.push_back({who, point, *share});
  }
  std::ranges::stable_sort(met, {}, &Meeting::share);
  return met;
}

std::vector<Meeting> met_head_on(Object self, bool (*counts)(Object)) {
  const Flight& way = self.get(flight);
  std::vector<Meeting> met;
  if (way.harmless >= 1) return met;
  const Vec start = way.from + (way.to - way.from) * way.harmless;
  for (const Hit& hit : cast_ray(start, way.to)) {
    const Object who = hit.what.target();
    if (who && who != self && counts(who)) met.push_back({who, hit.point, 0});
  }
  return met;
}

std::optional<Pos> node_hit(Object self) {
  const Flight* way = self[flight];
  return way ? way->stop : std::nullopt;
}

}  // namespace tarnwick::wex_projectile
