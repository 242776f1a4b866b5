#include "engine/terminal/finding.h"
#include <algorithm>
#include <map>
#include "engine/base/text.h"
#include "engine/objects/sight.h"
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

// Who has just joined sees what stands there before the land has woken.
void load_land(Pos middle, int radius) {
  const Pos reach{radius, radius, radius}, low = block_of(middle - reach), high = block_of(middle + reach);
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) load_block({x, y, z});
}

}  // namespace

std::vector<Pointed> things_called(Player player, const std::string& words, int radius) {
  const Vec eye = player.eye_pos();
  const std::string wanted = lower(words);
  std::vector<std::pair<double, Pointed>> found;
  for (const Object object : objects_near(eye, radius))
    if (object != player && can_be_seen(object) && contains(lower(called(object)), wanted))
      found.emplace_back(distance(eye, middle_of(object)), pointed_object(object));

  const Pos middle = node_at(eye);
  load_land(middle, radius);
  std::map<const ItemDef*, bool> fits;  // each kind of node is asked once
  for (int x = -radius; x <= radius; ++x)
    for (int y = -radius; y <= radius; ++y)
      for (int z = -radius; z <= radius; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        const ItemDef& def = def_at(pos);
        const auto [kind, is_new] = fits.try_emplace(&def, false);
        const bool can_be_meant = def.pointable || def.liquid == Liquid::source;
        if (is_new) kind->second = can_be_meant && contains(lower(called(def.name)), wanted);
        if (kind->second) found.emplace_back(distance(eye, pos), pointed_node(pos, pos));
      }
  std::ranges::stable_sort(found, {}, [](const auto& thing) { return thing.first; });
  std::vector<Pointed> things;
  for (const auto& thing : found) things.push_back(thing.second);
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

}  // namespace engine
