/*
 * Builds figures of soul sand and skulls in a flat world, lets Anna put the last skull on by hand
 * and counts the withers that come. One test goes through both axes, all three places for the last
 * skull and wrong materials; the other sets the server's limits. Every wither counted must also
 * carry Anna's name as its builder.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "mobs_yrm/mobs_yrm.h"

namespace tarnwick::kyr_wither_spawning {
namespace {

constexpr Pos middle{3, 11, 3};  // the middle skull
using Options = std::map<std::string, std::string>;

struct World {
  Game game;
  Hand anna{game, "anna"};
  explicit World(Options settings = {})
      : game([&] {
          // `insert` leaves keys alone that are there already, so a test's own settings win over
          // these.
          settings.insert({{"mg_name", "flat"}, {"active_block_range", "1"}});
          return GameOptions{.game = "tarnwick", .settings = settings, .pass_errors_on = true};
        }()) {
    force_node(middle);
    anna.go({3, 8.5, 0.4});
  }
  // Builds it, the skull at `last` by hand, and says how many withers came of it.
  int build(
      Pos along, int last, const char* other_skulls = "kyr_heads:wither_skeleton", Name stem = "kyr_nether:soul_sand") {
    set_node(middle.below(2), {stem});
    for (int i = -1; i <= 1; ++i) {
      set_node(middle.below() + along * i, {"kyr_nether:soul_sand"});
      // Leaves the gap for the skull that Anna puts there herself.
      if (i == last) remove_node(middle + along * i);
      else set_node(middle + along * i, {other_skulls});
    }
    anna.holds("kyr_heads:wither_skeleton").aim(middle.below() + along * last, {0, 1, 0}).place();
    // The spawning is put off by the mod, so the count has to wait for some steps.
    anna.wait(0.2);
    int withers = 0;
    for (const Object object : all_entities())
      if (object.is("mobs_yrm:wither")) {
        ++withers;
        SAME(*object[mobs_yrm::_spawner], "anna");
      }
    return withers;
  }
  // Out of the way of the next figure, yet still alive and so still counted towards the cap.
  void let_fly_off() {
    for (Object object : all_entities())
      if (object.is("mobs_yrm:wither")) object.set_pos({12, 20, 12});
  }
  bool stands() { return node_name(middle.below()) == "kyr_nether:soul_sand"; }
  void clear() {
    for (Object object : all_entities()) object.remove();
  }
};

const Test rises{
    "the last skull calls the wither, wherever it is put", [] {
      World world;
      for (const Pos along : {Pos{1, 0, 0}, Pos{0, 0, 1}})
        for (int last = -1; last <= 1; ++last) {
          SAME(world.build(along, last), 1);
          CHECK(!world.stands());
          world.clear();
        }
      CHECK(has_achievement("anna", "kyr:witheringHeights"));
      // This torch hangs on the middle of the arms. It must go when the soul sand behind it is
      // lost.
      const Pos torch = middle + Pos{0, -1, 1};
      set_node(torch, {"kyr_torches:torch_wall", 5});
      SAME(world.build({1, 0, 0}, 0), 1);
      world.anna.wait(0.1);
      SAME(node_name(torch), "air");
      world.clear();
      SAME(world.build({1, 0, 0}, 0, "kyr_heads:wither_skeleton_wall"), 1);
      world.clear();
      SAME(world.build({1, 0, 0}, 0, "kyr_heads:zombie"), 0);
      SAME(world.build({1, 0, 0}, 0, "kyr_heads:wither_skeleton", "kyr_core:stone"), 0);
      CHECK(world.stands());
    }};

const Test limits{
    "servers may allow no withers, or only so many", [] {
      World peaceful(Options{{"only_peaceful_mobs", "true"}});
      SAME(peaceful.build({1, 0, 0}, 0), 0);
      CHECK(peaceful.stands());
      peaceful.game.end();

      World few(Options{{"wither_anti_troll_measures", "true"}, {"wither_cap_overworld", "2"}});
      // `build` counts all withers there are, not just new ones: the third figure meets the cap of
      // 2, adds none and stays standing.
      for (const int withers : {1, 2, 2}) {
        SAME(few.build({1, 0, 0}, 0), withers);
        few.let_fly_off();
      }
      CHECK(few.stands());
      few.clear();
      // Gives the mod a step to take over the new count of none; until then the old count of 2
      // would still forbid a wither.
      few.anna.wait(0.2);
      SAME(few.build({1, 0, 0}, 0), 1);
    }};

}  // namespace
}  // namespace tarnwick::kyr_wither_spawning
