#include <algorithm>
#include <set>
#include "corvels/circuit.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::wex_projectile {
namespace {

constexpr Name target = "kyr_target:target_off", lit = "kyr_target:target_on";

// Whatever flies, of every kind.
std::vector<Object> flying() {
  std::vector<Object> all;
  for (const Object object : all_entities())
    if (object.def()->fields[_wex_projectile]) all.push_back(object);
  return all;
}

std::string numbers(const std::set<int>& all) {
  std::string text;
  for (const int number : all) text += cat(number, " ");
  return text;
}

// Dispensers side by side, each with a wall of targets before it, one node thick and farther from one to the next.
struct Battery : corvel::Circuit {
  static constexpr int nearest = 2, farthest = 12;
  // So far apart that nothing that hatches from an egg is in the way of its neighbours.
  static Pos place(int distance, int ahead) { return at + Pos{2 * (distance - 7), 2, ahead - 7}; }

  Battery() {
    for (const int distance : {nearest, farthest}) {
      force_node(place(distance, 0));
      keep_active(place(distance, 0));
    }
  }

  void build_walls() {
    for (int distance = nearest; distance <= farthest; ++distance)
      for (int height = -2; height <= 2; ++height) set_node(place(distance, distance) + Pos{0, height, 0}, {target});
  }
  void load(int distance, Name item) {
    const Pos pos = place(distance, 0);
    set_node(pos, {"kyr_dispensers:dispenser", 2});
    inventory(pos).set_size("main", 9);
    inventory(pos).set("main", 1, item);
  }
  void fire(int distance) {
    const Pos button = place(distance, -1);
    put(button, {"corvels_torch:redstoneblock"});
  }
  void clear() {
    for (Object object : all_entities()) object.remove();
    for (int lane = nearest; lane <= farthest; ++lane)
      for (int ahead = -1; ahead <= farthest; ++ahead)
        for (int height = -2; height <= 3; ++height) set_node(place(lane, ahead) + Pos{0, height, 0}, {"air"});
  }
  // Those whose wall was hit.
  std::set<int> hit(Name item, double step) {
    clear();
    build_walls();
    for (int distance = nearest; distance <= farthest; ++distance) {
      load(distance, item);
      fire(distance);
    }
    std::set<int> hits;
    for (double time = 0; time < 3; time += step) {
      game.step(step);
      for (int distance = nearest; distance <= farthest; ++distance)
        for (int height = -2; height <= 2; ++height)
          if (node_name(place(distance, distance) + Pos{0, height, 0}) == lit) hits.insert(distance);
    }
    return hits;
  }
  bool launches(Name item) {
    clear();
    load(nearest, item);
    fire(nearest);
    game.run(0.2);
    return !flying().empty();
  }
};

const Test dispensed{
    "whatever a dispenser shoots is stopped by a thin wall, however far that is", [] {
      Battery battery;
      int kinds = 0;
      for (const ItemDef* item : all_items()) {
        if (!item->fields[_on_dispense] || !battery.launches(item->name)) continue;
        ++kinds;
        for (const double step : {0.05, 0.1})
          SAME(cat(item->name, " ", step, ": ", numbers(battery.hit(item->name, step))),
              cat(item->name, " ", step, ": 2 3 4 5 6 7 8 9 10 11 12 "));
      }
      CHECK(kinds > 5);
    }};

}  // namespace
}  // namespace tarnwick::wex_projectile
