#include "engine/terminal/finding.h"
#include <algorithm>
#include <map>
#include "engine/base/text.h"
#include "engine/objects/sight.h"
#include "engine/server/play.h"
#include "engine/terminal/called.h"
#include "engine/world/map.h"
#include "engine/world/world.h"

namespace engine {
namespace {

// From the middle of a node to just inside its faces.
constexpr Vec sides[] = {{0, 0.49, 0}, {0.49, 0, 0}, {-0.49, 0, 0}, {0, 0, 0.49}, {0, 0, -0.49}, {0, -0.49, 0}};

Vec middle_of(Object object) {
  const Box box = object.selection_box();
  return object.pos() + Vec{0, (box.y0 + box.y1) / 2, 0};
}

bool is_buried(Pos pos) {
  constexpr Pos beside[] = {{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}};
  return std::ranges::all_of(beside, [&](Pos side) {
    const ItemDef& def = def_at(pos + side);
    return def.walkable && !def.light_passes;
  });
}

}  // namespace

void load_land(Pos middle, int radius) {
  const Pos reach{radius, radius, radius}, low = block_of(middle - reach), high = block_of(middle + reach);
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) load_block({x, y, z});
}

// Whoever says "melon" means the melon, though the stem beside it is nearer and has that word in its name.
std::vector<Pointed> things_called(Player player, const std::string& words, int radius) {
  enum class Fit : std::uint8_t { by_whole_name, by_name, by_group, no };
  struct Found {
    Fit fit;
    double away;
    Pointed thing;
  };
  const Vec eye = player.eye_pos();
  const std::string wanted = lower(words);
  const auto fit_of_name = [&wanted](const std::string& name) {
    const std::string own = lower(name);
    if (own == wanted) return Fit::by_whole_name;
    return contains(own, wanted) ? Fit::by_name : Fit::no;
  };
  std::vector<Found> found;
  for (const Object object : objects_near(eye, radius)) {
    if (object == player || !can_be_seen(object)) continue;
    const Fit fit = fit_of_name(called(object));
    if (fit != Fit::no) found.push_back({fit, distance(eye, middle_of(object)), pointed_object(object)});
  }

  const Pos middle = node_at(eye);
  load_land(middle, radius);
  // A trunk is called "Oak Wood", and is meant by "tree" where nothing has that name.
  std::vector<Found> of_group;
  const Name group_meant(wanted);
  const auto fit_of = [&](const ItemDef& def) {
    if (!def.pointable && def.liquid != Liquid::source) return Fit::no;
    const Fit fit = fit_of_name(called(def.name));
    return fit == Fit::no && group(def.name, group_meant) ? Fit::by_group : fit;
  };
  std::map<const ItemDef*, Fit> fits;  // each kind of node is asked once
  for (int x = -radius; x <= radius; ++x)
    for (int y = -radius; y <= radius; ++y)
      for (int z = -radius; z <= radius; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        const auto [kind, is_new] = fits.try_emplace(&def, Fit::no);
        if (is_new) kind->second = fit_of(def);
        if (kind->second == Fit::no || is_buried(pos)) continue;
        auto& things = kind->second == Fit::by_group ? of_group : found;
        things.push_back({kind->second, distance(eye, pos), pointed_node(pos, pos)});
      }
  if (found.empty()) found = of_group;
  std::ranges::stable_sort(found, {}, [](const Found& thing) { return std::pair(thing.fit, thing.away); });
  std::vector<Pointed> things;
  for (const Found& thing : found) things.push_back(thing.thing);
  return things;
}

bool can_see(Player player, const Pointed& thing) {
  const Vec eye = player.eye_pos();
  const auto sees = [&](Vec point) {
    for (const Hit& hit : cast_ray(eye, point)) {
      if (hit.what.kind == Pointed::object) continue;
      if (thing.kind == Pointed::node && hit.what.under == thing.under) return true;
      if (def_at(hit.what.under).walkable) return false;
    }
    return true;
  };
  if (thing.kind == Pointed::object) return sees(middle_of(thing.target()));
  // Of a node that stands behind a step only the top may show.
  const Vec middle = thing.under;
  return sees(middle) || std::ranges::any_of(sides, [&](Vec side) { return sees(middle + side); });
}

bool can_be_picked_up(Player player, const Pointed& thing) {
  constexpr double highest = 2.5;
  if (thing.kind != Pointed::object || !thing.target()) return false;
  if (!thing.target()[item_entity::itemstring]) return false;
  return thing.target().pos().y < player.pos().y + highest;
}

std::optional<Pointed> find_in_sight(Player player, const std::string& wanted) {
  constexpr int near = 24, far = 64;
  constexpr std::size_t most_looks = 2000;  // over a wide land there is much that can't be seen
  for (const int radius : {near, far}) {
    std::vector<Pointed> things = things_called(player, wanted, radius);
    // What hangs high above the ground is no goal while there is something else.
    const double highest = player.eye_pos().y + reach(player) - 0.5;
    std::ranges::stable_partition(things, [&](const Pointed& thing) {
      return (thing.kind == Pointed::object ? thing.target().pos().y : thing.under.y) < highest;
    });
    std::ranges::stable_partition(things, [&](const Pointed& thing) { return can_be_picked_up(player, thing); });
    if (radius == far) things.resize(std::min(things.size(), most_looks));
    const auto thing = std::ranges::find_if(things, [&](const Pointed& t) { return can_see(player, t); });
    if (thing != things.end()) return *thing;
  }
  return {};
}

}  // namespace engine
