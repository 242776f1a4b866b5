/*
 * Plays whole games on generated worlds of fixed seeds and checks where players come into them.
 * The options come from world(), which hands define to the game, so a spawn callback is registered
 * before anyone joins. That callback writes into the per-game state whether it was asked about a
 * new or an old player, and answers with state->places, so a test can begin to place players
 * itself after the first join. As long as it answers false, the module's own search decides, and
 * the tests compare the player's position with get_default_pos() or with the land around it.
 */
#include "testing/meadow.h"
#include "engine/mapgen/biomes.h"
#include "engine/mapgen/mapgen.h"
#include "engine/testing/test_folder.h"
#include "spawn/spawn.h"

namespace brenmoor::spawn {
namespace {

struct State {
  // One word for each call, in order, so that a single comparison shows how often the callback was
  // asked and for whom.
  std::string asked;
  bool places = false;
};
PerGame<State> state;

void define() {
  register_on_spawn([](Player, bool is_new) {
    state->asked += is_new ? "new " : "old ";
    return state->places;
  });
}

GameOptions world(std::map<std::string, std::string> settings) {
  // Keeps a generator that the test has named, such as "flat", and fills in v7 where it named
  // none.
  settings.try_emplace("mg_name", "v7");
  return {.game = "brenmoor", .seed = 5, .settings = settings, .pass_errors_on = true, .define = define};
}

const Test search{
    "new players begin in a friendly biome, unless a rule places them", [] {
      Game game(world({}));
      Hand anna(game, "anna");
      const std::optional<Vec> pos = get_default_pos();
      CHECK(pos && distance(anna.player().pos(), *pos) < 30);
      // Beside a tree.
      CHECK(def_at(node_at(*pos).above()).walkable && !def_at(node_at(anna.player().pos()).above()).walkable);
      // The biome is looked up at the fixed height 8 in the column of the place, whatever the
      // height of the place itself.
      const Biome* biome = biome_here({static_cast<int>(pos->x), 8, static_cast<int>(pos->z)});
      CHECK(biome && matches(biome->name, {"taiga", "coniferous_forest", "deciduous_forest", "grassland", "savanna"}));
      // From here on the callback claims to have placed the player, so the respawn has to leave
      // her where she died, at {1, 200, 1}.
      state->places = true;
      anna.go({1, 200, 1});
      anna.player().set_health(0);
      anna.player().respawn();
      SAME(anna.player().pos(), Vec{1, 200, 1});
      SAME(state->asked, "new old ");
      CHECK(refuses<std::logic_error>([&] { add_suitable_biome("nowhere"); }));
    }};

const Test treeless{
    "where no tree grows far around the first place, newcomers begin in the next forest", [] {
      GameOptions options = world({});
      options.seed = 7212;
      Game game(options);
      Hand anna(game, "anna");
      const Pos feet = node_at(anna.player().pos());
      // The box reaches 30 nodes to the sides, 20 down and 30 up, so a tree on a slope counts too.
      CHECK(count_nodes(feet - Pos{30, 20, 30}, feet + Pos{30, 30, 30}, {"group:tree"}) > 0);
    }};

const Test mistyped{
    "a fixed point that is no position counts as none", [] {
      Game game(world({{"static_spawnpoint", "abc"}}));
      const Hand anna(game, "anna");
      const std::optional<Vec> pos = get_default_pos();
      CHECK(pos && distance(anna.player().pos(), *pos) < 30);
    }};

const Test outside{
    "a fixed point below the world leads onto its land, not into a cave at its bottom", [] {
      Game game(world({{"static_spawnpoint", "(0,-40000,0)"}}));
      const Hand anna(game, "anna");
      // A fixed point that was merely moved up to the lowest layer of the world would still lie
      // far below 0.
      CHECK(anna.player().pos().y > 0);
    }};

const Test again{
    "newcomers begin where the first players did, also after a restart", [] {
      for (const int seed : {14, 53}) {
        // A folder for each seed, since the restarts must find the world of this seed again and
        // not that of the one before.
        const TestFolder folder;
        GameOptions options = world({});
        options.world = folder;
        options.seed = seed;
        Game game(options);
        Hand hand(game, "anna");
        const Vec first = hand.player().pos();
        for (const char* later : {"bob", "cara"}) {
          // The restart comes before each join, so the place can't come from memory alone; it has
          // to be kept with the world or found again alike.
          hand.restart();
          hand.join(later);
          SAME(values(seed, hand.player().pos()), values(seed, first));
        }
      }
    }};

const Test hollow{
    "newcomers can walk away from where they begin", [] {
      GameOptions options = world({});
      options.seed = 42;
      Game game(options);
      Hand anna(game, "anna");
      const Vec start = anna.player().pos();
      // Walks 20 nodes along x. More than 15 is enough, as uneven ground may hold the walker up a
      // little before the end.
      anna.line(cat("walk ", start.x + 20, " ", start.z));
      CHECK(distance(anna.player().pos(), start) > 15);
    }};

const Test tunnels{
    "newcomers don't fall into a tunnel that comes out where they begin, nor into a mine that was dug there", [] {
      GameOptions options = world({});
      options.seed = 35;
      Game game(options);
      Hand hand(game);
      for (const char* newcomer : {"anna", "bob"}) {
        hand.join(newcomer);
        const Vec start = hand.player().pos();
        // Two seconds are time enough to fall well over one node if the ground is open.
        hand.wait(2);
        SAME(values(newcomer, start.y - hand.player().pos().y < 1), values(newcomer, true));
        // Digs a shaft of 12 nodes under the first newcomer's place, into which the second would
        // fall if put there unchecked.
        for (int deep = 1; deep <= 12; ++deep) remove_node(node_at(start).below(deep));
      }
    }};

const Test off{
    "in small worlds, in those without biomes and with a fixed point nothing is searched", [] {
      {
        Game game(world({{"mapgen_limit", "64"}}));
        const std::optional<Vec> pos = get_default_pos();
        CHECK(!pos || (pos->x == 0 && pos->z == 0));
      }
      {
        Game game(world({{"mg_name", "singlenode"}}));
        CHECK(!get_default_pos());
      }
      Game game(world({{"mg_name", "flat"}, {"static_spawnpoint", "3,20,4"}}));
      Hand anna(game, "anna");
      SAME(anna.player().pos(), Vec{3, 9.5, 4});  // on the snow below it
      // The callback is asked even where a fixed point is set, and its false lets that point
      // count.
      SAME(state->asked, "new ");
    }};

}  // namespace
}  // namespace brenmoor::spawn
