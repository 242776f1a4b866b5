// How players fare on everything that a game has: however long the steps are, and whatever stands where they come back.
#include <set>
#include "engine/module_api.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace builtin {
namespace {

using namespace engine;

// Sets up a small scene in an otherwise empty world, lets a player walk through it or come back to
// it, and compares the outcome with the expected one. Both tests run in three games through
// ann_in_every_game and pick their nodes from all_items() by what these do. They share the place
// start and rebuild it with fill before each trial, since the last one leaves its nodes behind.
// The counts at the end catch a filter that lets hardly anything through.
constexpr Pos start{0, 60, 0};
constexpr int lane = 14;
constexpr const char* stone = "mapgen_stone";

template <class F> void ann_in_every_game(F f) {
  for (const char* name : {"tarnwick", "brenmoor", "lumquist"}) {
    Game game({
        .game = name,
        .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}, {"time_speed", "0"}},
    });
    // Declared after the game, so that it is destroyed before the game that it plays in.
    Hand ann(game, "ann");
    f(ann);
  }
}

void fill(Pos low, Pos high, Name node) {
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) set_node({x, y, z}, {resolve(node)});
}

// Ground to walk on, or what one wades, swims or climbs through.
double way_in_two_seconds(Hand& ann, const ItemDef& def, double step) {
  // With start at height 60, stone fills the layers 58 and 59, and air 60 to 62. A solid kind then
  // replaces layer 59 and is walked on; another fills 60 and 61, so that one moves inside it.
  const Pos low = start - Pos{1, 1, 1}, high = start + Pos{1, 2, lane};
  fill(low.below(), {high.x, low.y, high.z}, stone);
  fill({low.x, start.y, low.z}, high, "air");
  if (def.walkable) fill(low, {high.x, low.y, high.z}, def.name);
  else fill({low.x, start.y, low.z}, high.below(), def.name);
  ann.keys({}).go(Vec(start) + Vec{0, 0.1, 0}).turn(0, 0).wait(0.3);
  // Read after the wait, so that settling onto the ground or into a liquid doesn't count as way.
  const double from = ann.player().pos().z;
  ann.keys({Key::up}).wait(2, step);
  ann.keys({});
  return ann.player().pos().z - from;
}

const Test steps{
    "on every kind of ground and in every kind of water one comes as far at any length of the steps", [] {
      int kinds = 0;
      ann_in_every_game([&](Hand& ann) {
        std::set<std::string> known;
        for (const ItemDef* def : all_items()) {
          const bool is_ground = def->kind == ItemKind::node && def->name != "air" && def->name != "ignore";
          const bool runs_dry = def->liquid == Liquid::flowing;
          if (!is_ground || runs_dry || def->damage_per_second) continue;
          // Nodes with the same text here should move a player alike, so the first of them stands
          // for the rest. The set is new in each game.
          const std::string kind = cat(def->walkable, " ", static_cast<int>(def->liquid), " ", def->liquid_movement,
              " ", def->viscosity, " ", def->move_resistance.value_or(-1), " ", def->climbable, " ",
              def->groups["slippery"], " ", def->groups["bouncy"], " ", def->groups["disable_jump"]);
          if (!known.insert(kind).second) continue;
          ++kinds;
          const double usual = way_in_two_seconds(ann, *def, 0.1);
          for (const double step : {0.05, 0.2}) {
            const double way = way_in_two_seconds(ann, *def, step);
            // A usual way of 8 nodes may differ by 0.1 * 8 + 0.15 = 0.95. The fixed part keeps
            // very short ways from failing over trifles.
            const bool is_same = std::abs(way - usual) <= 0.1 * std::abs(usual) + 0.15;
            SAME(cat(def->name, " at ", step, ": ", is_same ? "the same" : cat(way, " nodes for ", usual)),
                cat(def->name, " at ", step, ": the same"));
          }
        }
      });
      CHECK(kinds > 20);
    }};

const Test returning{
    "who comes back where something has been built or poured since has room, and isn't hurt", [] {
      int count = 0;
      ann_in_every_game([&](Hand& ann) {
        for (const ItemDef* def : all_items()) {
          const bool is_built = def->name == resolve(stone), hurts = def->damage_per_second > 0;
          if (def->kind != ItemKind::node || !(is_built || hurts)) continue;
          fill(start - Pos{7, 1, 7}, start + Pos{7, -1, 7}, stone);
          fill(start - Pos{7, 0, 7}, start + Pos{7, 3, 7}, "air");
          ann.go(Vec(start) - Vec{0, 0.5, 0});
          ann.player().set_health(ann.player().hp_max());
          ann.leave();
          fill(start - Pos{2, 0, 2}, start + Pos{2, 1, 2}, stone);  // it doesn't run out
          fill(start - Pos{1, 0, 1}, start + Pos{1, 1, 1}, def->name);
          ann.join("ann");
          // Time enough for damage per second to show in the health.
          ann.wait(5);
          const Player player = ann.player();
          const bool is_whole = player.health() == player.hp_max(), has_room = has_place(player.pos());
          SAME(cat(def->name, is_whole ? "" : " hurts", has_room ? "" : " has no room"), def->name.str());
          ++count;
        }
      });
      CHECK(count > 5);
    }};

}  // namespace
}  // namespace builtin
