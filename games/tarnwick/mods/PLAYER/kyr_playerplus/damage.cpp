// damage.cpp: walls and cacti hurt, soft things catch a fall, and blows follow each other only so fast.
#include "kyr_playerplus/parts.h"
#include "kyr_portals/kyr_portals.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_playerplus {
namespace {

constexpr Name cactus = "kyr_core:cactus";
constexpr const char *looks_hit = "kyr_damage:damage_animation", *is_invulnerable = "kyr_damage:invulnerable";

bool fills_its_node(const ItemDef& def) {
  return def.walkable && def.collision_box.kind == Boxes::regular && def.node_box.kind == Boxes::regular &&
         def.groups["disable_suffocation"] != 1 && def.groups["opaque"] == 1;
}

// Some sit far back on their animal: when it stands with its back to a wall, they only lean against it. Under a low
// ceiling they duck behind its neck, and in a boat under a low bridge.
bool has_air_on_seat(Player rider) {
  constexpr double head = 1.4, hair = 0.01;
  const Object seat = rider.parent();
  if (!seat) return false;
  const Vec middle = seat.pos();
  const double height = std::min(rider.pos().y + head, middle.y + seat.collision_box().y1 - hair);
  return !fills_its_node(def_at(node_at({middle.x, height, middle.z})));
}

enum class Landing { hard, soft, open };
Landing land_in(Pos pos, Object object) {
  const Node node = load_node(pos);
  if (node.name == "ignore") return Landing::open;
  const ItemDef* def = find_item(node.name);
  if (!def || def->walkable) return Landing::hard;
  if (node.name == "kyr_portals:portal_end") {
    kyr_portals::end_teleport(object, {});
    return Landing::soft;
  }
  constexpr Name soft[] = {"group:water", "kyr_core:cobweb", "kyr_core:vine"};
  return matches(node.name, soft) ? Landing::soft : Landing::open;
}

// What lies on the way of the fall decides, node by node.
std::optional<double> catch_fall(Object object, double, kyr_damage::Reason& reason) {
  if (reason.type != "fall") return {};
  const Vec velocity = object.velocity();
  const double fastest = std::max({std::abs(velocity.x), std::abs(velocity.y), std::abs(velocity.z)});
  const Vec step = fastest == 0 ? Vec{0, 0, 0} : velocity / fastest;
  const int nodes = static_cast<int>(std::ceil(fastest / 5)) + 1;
  Vec point = object.pos() + Vec{0, 0.2, 0};  // above soul sand and farmland, which are lower than their places
  for (int i = 0; i < nodes; ++i, point += step)
    if (const Landing landing = land_in(node_at(point), object); landing != Landing::open)
      return landing == Landing::soft ? std::optional(0.0) : std::nullopt;
  return {};
}

// For half a second after the last blow.
void mark(Player player, const char* what, Delayed& end) {
  player.meta().set(what, 1);
  end.cancel();
  end = after(0.5, [name = player.name(), what] {
    if (const Player still = find_player(name)) still.meta().set(what, 0);
  });
}

bool was_just_struck(Player player) {
  constexpr Micros window = 500'000;
  const Micros since = step_time() - player.get(memory).hit_at;
  return since >= 0 && since <= window;
}

// Players reach only so far. After a blow, for half a second another one only adds what it does more.
std::optional<double> take_blow(
    Player player, Object hitter, std::optional<double>, const ToolCaps&, Vec, double damage) {
  constexpr double usual_range = 3;
  if (!hitter) return {};
  if (hitter.is_player()) {
    const auto range = hitter.wielded().def().range;
    if (distance(hitter.pos(), player.pos()) > (range.given() ? double(range) : usual_range)) return 0;
  }
  Memory& known = player.get(memory);
  if (was_just_struck(player)) {
    mark(player, is_invulnerable, known.is_invulnerable);
    const double dealt = known.last_damage;
    known.last_damage = std::max(dealt, damage);
    return known.last_damage - dealt;
  }
  known.last_damage = damage;
  known.hit_at = step_time();
  mark(player, looks_hit, known.looks_hit);
  return {};
}

}  // namespace

void load_damage() {
  kyr_damage::register_modifier(catch_fall, -200);
  on_punch_player.add(take_blow);
  is_numb.wrap([](auto previous, Object object) {
    return object.is_player() ? was_just_struck(object) : previous(object);
  });
}

void forget_blows(Player player) {
  for (const char* mark : {looks_hit, is_invulnerable}) player.meta().remove(mark);
}

void suffocate(Player player, const kyr_playerinfo::Surroundings& around) {
  const ItemDef& def = item_def(lies_low(player) ? around.node_feet : around.node_head);
  if (fills_its_node(def) && !has_air_on_seat(player) && !has_privilege(player.name(), "noclip"))
    kyr_util::deal_damage(player, 1, {.type = "in_wall"});
}

void touch_cactus(Player player, const kyr_playerinfo::Surroundings& around) {
  constexpr double near = 1.1;
  const Vec pos = player.pos();
  bool touches = around.node_stand == cactus || around.node_feet == cactus || around.node_head == cactus;
  if (!touches)
    if (const auto found = find_node_near(pos, 1, {cactus}, true)) touches = distance(pos, *found) < near;
  if (touches) kyr_util::deal_damage(player, 1, {.type = "cactus"});
}

}  // namespace tarnwick::kyr_playerplus
