/*
 * Watches observers through their power state and through what they move. Two tests step a small
 * Circuit and record on and off step by step; the other three play in a world kept in a
 * TestFolder, so that the game can restart on the same land. Those cover a piston, a slime lift
 * and a slow clock, whose pulses must survive a restart or a journey without being lost or
 * doubled.
 */
#include "engine/testing/test_folder.h"
#include "testing/circuit.h"
#include "kyr_observers/kyr_observers.h"

namespace tarnwick::corvel {
namespace {

constexpr Name observer = "kyr_observers:observer_off";

const Test watches{
    "an observer sends a pulse of one tick for each write before its face, and for no other", [] {
      Circuit c;
      const Pos at = c.at.above(2);
      // Its output is on the opposite side, where a wire shows the pulse.
      struct Row {
        Node node;
        Pos face;
      };
      for (const Row& row : std::initializer_list<Row>{{{observer, 0}, {0, 0, 1}}, {{observer, 3}, {-1, 0, 0}},
               {{"kyr_observers:observer_down_off"}, {0, -1, 0}}, {{"kyr_observers:observer_up_off"}, {0, 1, 0}}}) {
        set_node(at, row.node);
        set_node(at - row.face, {"corvels:wire_00000000_off"});
        // Setting up writes nodes too; the pulses from that must be over before counting starts.
        c.wait();
        std::string pulses;
        const auto watch = [&] {
          for (int i = 0; i < 5; ++i) {
            c.game.step();
            // One digit for each step: 2 when observer and wire are on, 1 for the observer alone,
            // 0 when it is off.
            pulses += is_power_on(at) ? is_power_on(at - row.face) ? '2' : '1' : '0';
          }
        };
        set_node(at + row.face, {"kyr_core:stone"});
        // Two writes before one step give a single pulse, since the second call finds the observer
        // already on.
        swap_node(at + row.face, {"kyr_core:dirt"});
        watch();
        // Turning the coordinates round gives a place beside the observer: for the face {0, 0, 1}
        // it is {0, 1, 0}.
        set_node(at + Pos{row.face.y, row.face.z, row.face.x}, {"air"});
        watch();
        set_nodes({at + row.face}, {"air"});
        watch();
        // Five digits for each watch: 20000 for the two writes, 00000 for the side, 20000 for
        // set_nodes.
        SAME(pulses, "200000000020000");
        remove_node(at - row.face);
      }
    }};

const Test early{
    "what an observer sees in the first seconds after a restart still moves a piston", [] {
      TestFolder world;
      Game game(GameOptions{.game = "tarnwick", .world = world, .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr Pos at{8, 14, 8}, piston{8, 14, 7}, load{8, 15, 7};
      anna.go({12, 8.5, 8});
      set_node(piston, {"corvels_pistons:piston_up_normal_off"});
      set_node(at, {observer, 0});
      anna.wait(6);
      game.restart();
      anna.join("anna");
      // Short enough that circuits may still rest, in which case the pulse has to be held back
      // until they run.
      anna.wait(2.5);
      set_node(load, {"kyr_core:stone"});
      set_node(at + Pos{0, 0, 1}, {"kyr_core:stone"});
      anna.wait(6);
      SAME(node_name(load.above()), "kyr_core:stone");
    }};

const Test lift{
    "a lift of slime blocks climbs on with its rider after a restart at any moment", [] {
      TestFolder world;
      Game game(GameOptions{.game = "tarnwick", .world = world, .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr Name slime = "kyr_core:slimeblock", stone = "kyr_core:stone";
      constexpr Name
          left[] = {"kyr_observers:observer_down_off", "corvels_pistons:piston_up_normal_off", slime, slime},
          right[] = {slime, slime, "corvels_pistons:piston_down_sticky_off", "kyr_observers:observer_up_off"};
      // The restart falls 3.4 to 3.8 seconds after the start, a tenth later in each round, so that
      // the five rounds meet the machine at different steps of its cycle.
      constexpr int cycle = 5;  // steps
      std::string climbs;
      for (int i = 0; i < cycle; ++i) {
        const Pos at{4 * i, 40, 8};
        anna.go(Vec(at.above(5))).wait(0.5);
        for (int y = 0; y < 4; ++y) {
          set_node(at.above(y), {left[y]});
          set_node(at + Pos{1, y, 0}, {right[y]});
        }
        set_node(at.above(4), {stone});
        anna.go(Vec(at.above(5))).wait(1);
        set_node(at.below(), {stone});
        anna.wait(3.4 + 0.1 * i);  // it passes from one block of land to the next
        game.restart();
        anna.join("anna");
        anna.wait(6);
        const double height = anna.player().pos().y;
        anna.wait(2);
        climbs += anna.player().pos().y > height + 3 ? "climbs " : "stands ";
      }
      SAME(climbs, "climbs climbs climbs climbs climbs ");
    }};

const Test slow_clock{
    "a slow clock has as many pulses after each restart and each journey as before", [] {
      TestFolder world;
      Game game(GameOptions{.game = "tarnwick", .world = world, .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr Pos at{4, 9, 8}, lamp{5, 9, 8};
      anna.go({5, 8.5, 6}).wait(5);
      set_node(at, {observer, 1});
      // The signal goes round: from the observer's back over dust and three delayers to dust at
      // the lamp, which the observer faces, so a change of the lamp feeds the next pulse.
      for (int x = 4; x <= 6; ++x) set_node({x, 9, 9}, {"corvels_delayer:delayer_off_4", 1});
      anna.holds("corvels:redstone 5");
      for (const Pos dust : {Pos{3, 9, 8}, Pos{3, 9, 9}, Pos{7, 9, 9}, Pos{7, 9, 8}, Pos{6, 9, 8}})
        anna.aim(dust.below(), {0, 1, 0}).place();
      anna.wait(4);
      // Set last, since this write starts the clock and the ring must be closed by then.
      set_node(lamp, {"corvels_lightstone:lightstone_off"});
      const auto pulses = [&] {
        int count = 0;
        for (int i = 0; i < 60; ++i) {
          const bool was = is_power_on(at);
          anna.wait(0.1);
          count += !was && is_power_on(at);
        }
        return count;
      };
      const int usual = pulses();
      // A dead clock would give 0 before and after and pass the comparison.
      CHECK(usual >= 3);
      struct Row {
        double before;  // seconds
        bool lit;       // then as soon as it lights up
        double away;
        bool restarts;
        double still_away;
      };
      for (const Row& row : std::initializer_list<Row>{
               {0, false, 0, true, 0},
               {0.7, false, 0, true, 0},
               {1.4, false, 0, true, 0},
               {2.1, true, 0, true, 0},
               {0, true, 1, false, 0},
               {0, true, 60, false, 0},
               {0, true, 2, true, 3},
               {0, true, 0, true, 10},
           }) {
        anna.wait(row.before);
        for (int step = 0; row.lit && !is_power_on(at) && step < 60; ++step) anna.wait(0.1);
        if (row.away || row.still_away) anna.go(800, 12).wait(row.away);
        if (row.restarts) {
          game.restart();
          anna.join("anna");
        }
        anna.wait(row.still_away);
        anna.go({5, 8.5, 6}).wait(8);
        SAME(values(row.away, row.still_away, pulses()), values(row.away, row.still_away, usual));
      }
    }};

const Test endless{
    "two observers that face each other never rest; one that looks down is placed from above", [] {
      Circuit c;
      const Pos at = c.at;
      set_node(at, {observer, 1});
      // Each switch is a write before the other's face, so they keep setting each other off.
      set_node(at + Pos{1, 0, 0}, {observer, 3});
      c.wait(1);
      int switches = 0;
      for (int i = 0; i < 20; ++i) {
        const bool was = is_power_on(at);
        c.game.step();
        switches += was != is_power_on(at);
      }
      SAME(switches, 20);

      Hand anna(c.game, "anna");
      const Pos floor = at + Pos{0, -1, 4};
      anna.go(Vec(floor) + Vec{0.2, 0.5, 0.4}).holds("kyr_observers:observer_off 2").aim(floor, {0, 1, 0}).place();
      // Anna looks down at the floor, so observer_orientate replaces the sideways node by the one
      // that looks down.
      SAME(node_name(floor.above()), "kyr_observers:observer_down_off");
    }};

}  // namespace
}  // namespace tarnwick::corvel
