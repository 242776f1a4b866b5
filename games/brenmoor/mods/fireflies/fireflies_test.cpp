/*
 * Plays through the life of the small insects in a running game: the hidden and visible forms swap
 * with the hour, a net catches them, a bottle lets a firefly out, and hidden ones in generated
 * land wake up. Each case builds its own world, so none relies on what another left behind. The
 * first three set up a Meadow and write nodes around `at` by hand, while the last starts a bare
 * Game, because it needs land that the generator itself has filled.
 */
#include "testing/meadow.h"

namespace brenmoor::fireflies {
namespace {

constexpr Pos at = Meadow::at;

const Test day{
    "butterflies show by day, fireflies by night", [] {
      Meadow meadow;
      const Pos other = at + Pos{3, 0, 3};
      set_node(at, {"butterflies:hidden_butterfly_red"});
      set_node(other, {"fireflies:firefly"});
      meadow.anna.wait(1.5);
      SAME(node_name(at), "butterflies:butterfly_red");
      SAME(node_name(other), "fireflies:hidden_firefly");
      set_time_of_day(0);
      meadow.anna.wait(31);
      SAME(node_name(at), "butterflies:hidden_butterfly_red");
      SAME(node_name(other), "fireflies:firefly");
    }};

const Test net{
    "only the net catches insects", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // One node above `at` is the height of the eyes, so a level look meets the insect.
      const Pos eye = at.above();
      set_node(eye, {"butterflies:butterfly_white"});
      // Both a far and a near stand must fail without the net. The near one comes last, so anna is
      // still two nodes away when she gets the net below.
      for (const int away : {30, 2}) {
        force_node(at + Pos{away, 0, 0});
        Meadow::cover(at + Pos{away, -1, 0}, at + Pos{away, -1, 0}, "default:stone");
        anna.go(at + Pos{away, 0, 0}).turn(90, -0.9).wait(0.5);
        CHECK(anna.target().kind != Pointed::node || anna.target().under != eye);
        // Stays empty if the aim raises no error, and then the comparison after the catch fails.
        std::string why;
        try {
          anna.line("aim butterfly");
        } catch (const std::runtime_error& error) {
          why = error.what();
        }
        SAME(why, "White Butterfly is there, but you need Bug Net in the hand");
      }
      anna.holds("fireflies:bug_net");
      SAME(anna.target().under, eye);
      CHECK(contains(anna.line("place"), "; dig and hit work with it"));
      CHECK(anna.dig());
      SAME(node_name(eye), "air");
      CHECK(anna.player().wielded().wear > 0);
    }};

const Test bottle{
    "a firefly leaves its bottle where there is room above it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at + Pos{2, 0, 0});
      struct Row {
        Name low, high;
        // Nodes above the bottle at which the firefly appears, where 0 means that it stays inside.
        // With air twice it is 2, under a stone it is 1, and flowing water right above keeps it
        // in.
        int flies_to;
      } rows[] = {{"air", "air", 2}, {"air", "default:stone", 1}, {"default:water_flowing", "air", 0}};
      for (const Row& row : rows) {
        set_node(at, {"fireflies:firefly_bottle"});
        set_node(at.above(), {row.low});
        set_node(at.above(2), {row.high});
        anna.aim(at).place();
        SAME(node_name(at), row.flies_to ? "vessels:glass_bottle" : "fireflies:firefly_bottle");
        if (row.flies_to) SAME(node_name(at.above(row.flies_to)), "fireflies:firefly");
      }
    }};

const Test wild{
    "insects that come with the land wake up by themselves", [] {
      Game game{GameOptions{
          .game = "brenmoor",
          .seed = 1,
          .settings = {{"mg_name", "flat"}, {"time_speed", "0"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      }};
      Hand anna(game, "anna");
      set_time_of_day(0);
      std::vector<Pos> found;
      // Stops at the first stretch with a hidden firefly, and gives up after 50 steps of 80 nodes.
      for (int x = 0; found.empty() && x < 4000; x += 80) {
        force_node({x, 8, 0});
        const auto [low, high] = chunk_at({x, 8, 0});
        found = find_nodes(low, high, {"fireflies:hidden_firefly"});
      }
      CHECK(!found.empty());
      // The lines below read found[0], which an empty list does not have.
      if (found.empty()) return;
      anna.go(found[0]);
      anna.wait(2);
      SAME(node_name(found[0]), "fireflies:firefly");
    }};

}  // namespace
}  // namespace brenmoor::fireflies
