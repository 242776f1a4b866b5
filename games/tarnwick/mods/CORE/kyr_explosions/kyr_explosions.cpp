/*
 * Works out an explosion in a fixed order on a snapshot of the map. Rays first mark the nodes they
 * can break, then objects are hurt and pushed by how much of them the centre sees, and only then
 * do the nodes go, so a wall about to break still shields those behind it. Smoke and sound follow,
 * and crystals that were reached come last because they may explode themselves. Resistance,
 * solidity and blast handlers come from a table by content id, filled once all mods are loaded.
 */
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_explosions {
namespace {

constexpr double step = 0.3;
constexpr int exposure_rays = 16;
// From this resistance on, max_blast_resistance no longer caps a node.
constexpr double indestructible = 1'000'000;
constexpr Box player_box{-0.3, 0, -0.3, 0.3, 1.77, 0.3};

using BlastHandler = Handler<void(Pos, double strength, bool drops)>;
struct Material {
  double resistance;
  BlastHandler on_blast;
  bool solid;
};
struct State {
  bool griefing = true;
  std::vector<Material> materials;             // by content id
  // Depends on the radius alone, so each radius is worked out once per game.
  std::map<int, std::vector<Vec>> directions;  // by radius
};
PerGame<State> state;

// What the steps of one explosion share. It refers to the caller's Info, so it must not be kept
// beyond the call.
struct Blast {
  Vec centre;
  double strength;
  int radius;
  const Info& info;
  double drop_chance;
  Object direct, source;
};

const Material& material(std::uint16_t id) {
  // An id outside the table stops rays like an indestructible node, but shields no object.
  static constexpr Material unknown{indestructible, {}, false};
  return id < state->materials.size() ? state->materials[id] : unknown;
}

// The surface of a ball of whole points, seen along each axis.
const std::vector<Vec>& ray_directions(int r) {
  // The radius is at least 1 here, so no direction is the zero vector. Radius 1 gives just the six
  // directions along the axes.
  std::vector<Vec>& found = state->directions[r];
  if (!found.empty()) return found;
  std::set<Pos> points;
  for (int a = -r; a <= r; ++a)
    for (int b = -r; b <= r; ++b)
      for (int c = -r; c <= 0; ++c)
        if (a * a + b * b + c * c <= r * r) {
          // The first c that fits is the outermost one for this a and b. Mirrored and turned, it
          // covers all six sides, and the set drops points that come up twice.
          for (const Pos p : {Pos{c, a, b}, Pos{-c, a, b}, Pos{a, c, b}, Pos{a, -c, b}, Pos{a, b, c}, Pos{a, b, -c}})
            points.insert(p);
          break;
        }
  for (const Pos p : points) found.push_back(normalize(p));
  return found;
}

// Answers buffer indices, each once. Every ray draws 0.7 to 1.3 times the strength, which makes
// the edge of the crater ragged.
std::vector<std::size_t> find_destroyed(const Blast& blast, const Buffer& map) {
  std::vector<std::size_t> destroyed;
  std::vector<bool> met(map.size());
  const std::uint16_t air = id_of("air");
  const int steps = static_cast<int>(std::ceil(blast.radius / step));
  for (const Vec direction : ray_directions(blast.radius)) {
    Vec point = blast.centre;
    double strength = (0.7 + random_real() * 0.6) * blast.strength;
    for (int i = 0; i <= steps; ++i, point += direction * step) {
      const std::size_t at = map.index(node_at(point));
      double resistance = material(map.ids[at]).resistance;
      if (resistance < indestructible) resistance = std::min<double>(resistance, blast.info.max_blast_resistance);
      // Paid per step of 0.3, not per node. Resistance 0 costs 0.225 + 0.09 = 0.315 a step,
      // resistance 0.5 costs 0.465.
      strength -= 0.75 * step + (resistance + 0.3) * step;
      if (strength <= 0) break;
      // Comes after the payment, so a node that another ray has met still weakens this one.
      // Protected nodes cost strength as well, though they stay.
      if (met[at]) continue;
      met[at] = true;
      if (map.ids[at] != air && (blast.info.grief_protected || !is_protected(map.pos_of(at), "")))
        destroyed.push_back(at);
    }
  }
  return destroyed;
}

// Over a carpet, a rail or a slab it gets.
bool is_shielded(Vec point, const Buffer& map) {
  const Pos node = node_at(point);
  // Points beyond the buffer shield nothing; objects can be further away than it reaches.
  if (!map.holds(node) || !material(map.ids[map.index(node)]).solid) return false;
  const double height = point.y - node.y;
  // Only the height is compared, not the width, so thin bars shield across their whole node.
  return std::ranges::any_of(node_boxes(node), [&](const Box& box) { return box.y0 <= height && height <= box.y1; });
}

// The share of the object that the centre can see.
double exposure(Vec centre, Vec middle, Vec extents, const Buffer& map) {
  // Counts down from all rays seen: with 4 of 16 blocked the answer is 0.75.
  int seen = exposure_rays;
  for (int ray = 0; ray < exposure_rays; ++ray) {
    const double x = random_real(-0.5, 0.5), y = random_real(-0.5, 0.5), z = random_real(-0.5, 0.5);
    Vec point = middle + Vec{x * extents.x, y * extents.y, z * extents.z};
    const Vec towards = direction(point, centre);
    // The first point looked at is already one step away from the object. At distance 2 there are
    // 7 steps, 2.1 in all, so the centre's own node is covered.
    for (int i = static_cast<int>(distance(point, centre) / step); i >= 0; --i) {
      point += towards * step;
      if (is_shielded(point, map)) {
        --seen;
        break;
      }
    }
  }
  return static_cast<double>(seen) / exposure_rays;
}

void hurt(const Blast& blast, Object object, const Buffer& map) {
  Box box = player_box;
  if (!object.is_player()) {
    const Properties& known = object.def()->properties;
    const bool only_shows = !known.physical && !known.pointable;  // the food on a campfire, say
    if (object.is("__builtin:item") || !known.collision_box || only_shows) return;
    box = *known.collision_box;
  }
  // The dead are neither hurt nor pushed again.
  if (object.health() <= 0) return;
  const Vec middle = object.pos() + Vec{box.x0 + box.x1, box.y0 + box.y1, box.z0 + box.z1} / 2;
  const Vec extents{std::abs(box.x1 - box.x0), std::abs(box.y1 - box.y0), std::abs(box.z1 - box.z0)};
  const Vec away = middle - blast.centre;
  // The middle of the box can lie beyond twice the strength even when the position doesn't; the
  // lower bound keeps the impact from going negative.
  const double impact =
      std::max(0.0, (1 - length(away) / (2 * blast.strength)) * exposure(blast.centre, middle, extents, map));
  // With strength 4, fully seen from 4 away, the impact is 0.5 and the damage 0.75 * 28 + 1 = 22.
  // The 1 is added even at exposure 0, so whoever is reached loses something.
  const double damage = std::floor((impact * impact + impact) * 7 * blast.strength + 1);
  const Vec push = normalize(away) * impact * 20;

  // Takes copies of all it needs, because for a sleeper it runs after the blast is gone.
  const auto strike = [target = object, damage, push, direct = blast.direct, source = blast.source] {
    kyr_util::deal_damage(target, damage, {.type = "explosion", .direct = direct, .source = source});
    // The dead stay where their things lie.
    if ((target.is_player() && target.health() > 0) || target[tnt_knockback]) Object(target).add_velocity(push);
  };
  // Sleepers are struck 0.3 s after their form is closed, and only if they are still there.
  if (Player player = object; player && player.meta().text("kyr_beds:sleeping") == "true") {
    close_form(player, "");
    after(0.3, [strike, player] {
      if (player) strike();
    });
  } else {
    strike();
  }
}

// Another crystal sets it off; anything else just breaks it.
void meet_crystal(const Blast& blast, Object crystal) {
  if (blast.direct.is("kyr_end:crystal"))
    crystal.punch(blast.direct, {}, ToolCaps{.interval = 1.0, .damage = {{"fleshy", 1}}}, {0, 0, 0});
  else crystal.remove();
}

void destroy_node(Pos pos, Name node, const BlastHandler& own, bool drops) {
  // A node's own handler takes over completely: removal and drops are left to it.
  if (own) return own(pos, 1.0, drops);
  const std::vector<ItemStack> left = drops ? node_drops({node}) : std::vector<ItemStack>();
  lose_node(pos);
  for (const ItemStack& stack : left) add_item(pos, stack);
}

// Node by node: one that goes may take others along, and what has changed since it was marked is left as it is.
void destroy(const Blast& blast, const std::vector<std::size_t>& nodes, const Buffer& map) {
  std::vector<Pos> gone, fires;
  for (const std::size_t at : nodes) {
    const Pos pos = map.pos_of(at);
    const Name marked = item_of_id(map.ids[at]).name;
    // A neighbour's removal may already have taken this node and dropped it; going on would drop
    // it twice.
    if (node_name(pos) != marked) continue;
    const BlastHandler& own = material(map.ids[at]).on_blast;
    // The second condition matters when the random number is exactly 0: a chance of 0 must never
    // drop anything.
    destroy_node(pos, marked, own, random_real() <= blast.drop_chance && blast.drop_chance > 0);
    gone.push_back(pos);
    if (blast.info.fire && !own && random_int(1, 3) == 1) fires.push_back(pos);
  }
  // Fire and falling wait until all nodes are gone, so both meet the finished crater. Fire goes
  // only where there is still air.
  for (const Pos pos : fires)
    if (node_name(pos) == "air") set_node(pos, {"kyr_fire:fire"});
  for (const Pos pos : gone) check_falling_around(pos);
}

void show_smoke(Vec centre, int radius) {
  const double r = radius;
  add_spawner({
      .pos = centre,
      .velocity = {{-r, -r, -r}, {r, r, r}},
      .life = {0.5, 1.0},
      .size = {r * 0.5, r},
      .amount = 64,
      .seconds = 0.125,
      .texture = "kyr_particles_smoke.png",
  });
}

void load() {
  caption_sound("tnt_explode", S("Something blows up!"));
  state->griefing = settings().flag("kyr_explosions_griefing", true);
  on_mods_loaded.add([] {
    for (const ItemDef* def : all_items()) {
      if (def->kind != ItemKind::node) continue;
      // Ids needn't come in order, so the table grows as needed, and gaps count as indestructible.
      if (state->materials.size() <= def->id) state->materials.resize(def->id + 1, {indestructible, {}, false});
      const BlastHandler* own = def->fields[on_blast];
      // A node that names no resistance gets 0 and breaks most easily.
      state->materials[def->id] = {
          def->fields[_kyr_blast_resistance].value_or(0), own ? *own : BlastHandler{}, def->walkable};
    }
  });
}

const Module module{"kyr_explosions", {.needs = {"kyr_util"}}, load};

}  // namespace

void explode(Vec pos, double strength, const Info& info, Object direct, Object source) {
  // Also turns away a strength that is not a number. What follows divides by it and needs a radius
  // of at least 1.
  if (!(strength > 0)) return;
  // For something shot, the shooter is the source unless the caller names another.
  if (const Object* shooter = direct ? direct[_source_object] : nullptr; shooter && !source) source = *shooter;
  // 1.3 is the most a ray can draw, so no ray outruns the radius. It comes to 1.3 * strength /
  // 0.75, rounded up: 7 for strength 4.
  const int radius = static_cast<int>(std::ceil(1.3 * strength / (step * 0.75) * step));
  // Creative mode wins even over a given chance. Otherwise strength 4 drops a quarter, and
  // strength 1 or less everything.
  const double drop_chance = is_creative("") ? 0 : info.drop_chance.value_or(1 / strength);
  const Blast blast{pos, strength, radius, info, drop_chance, direct, source};

  const double r = radius;
  // Taken before anything changes: rays and exposure read it, and destroy compares the world with
  // it.
  const Buffer map(node_at(pos - Vec{r, r, r}), node_at(pos + Vec{r, r, r}));
  const std::vector<std::size_t> destroyed =
      info.griefing && state->griefing ? find_destroyed(blast, map) : std::vector<std::size_t>();
  // Gathered once; a blow may remove others on the list, so each is checked again before its turn.
  const std::vector<Object> reached = objects_near(pos, 2 * strength);
  for (const Object object : reached)
    if (object) hurt(blast, object, map);
  destroy(blast, destroyed, map);
  log_action("Explosion at ", pos, " with strength ", strength, " and radius ", radius);

  if (info.particles) show_smoke(pos, radius);
  if (info.sound) play_sound({"tnt_explode", 1.0}, {.pos = pos, .distance = strength * 16}, true);

  // Last of all: each of them may explode in turn, on the map as it is by now.
  for (const Object object : reached)
    if (object.is("kyr_end:crystal") && object != direct) meet_crystal(blast, object);
}

}  // namespace tarnwick::kyr_explosions
