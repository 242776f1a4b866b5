/*
 * Plays through fire in small worlds: a player strikes flint, flames burn down or are flooded, and
 * fire eats a wooden wall under different settings. Most tests use a Meadow with its player anna,
 * while the one on spreading builds a new game for each row of settings. Results are read from the
 * nodes left in the world, the wear of the tool and the sounds that anna heard. Waiting times are
 * chosen just beyond the limits in fire.cpp, so a change to its timers or gains has to be followed
 * here.
 */
#include "testing/meadow.h"
#include "fire/fire.h"

namespace brenmoor::fire {
namespace {

constexpr Pos at = Meadow::at;

const Test flint{
    "flint and steel lights what burns, and wears with every try", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Two nodes away, so that the flame isn't refused for being where she stands.
      anna.go(at + Pos{2, 0, 0}).holds("fire:flint_and_steel");
      // Gives the node above the target after the strike and whether the tool wore, as in "air
      // true".
      const auto strike = [&](Name node, Name above) {
        set_node(at, {node});
        set_node(at.above(), {above});
        const int before = anna.player().wielded().wear;
        anna.aim(at, {0, 1, 0}).use();
        return cat(node_name(at.above()), " ", anna.player().wielded().wear > before);
      };
      SAME(strike("default:tree", "air"), "fire:basic_flame true");
      SAME(strike("default:tree", "default:torch"), "default:torch true");
      SAME(strike("default:cobble", "air"), "air true");
      SAME(strike("default:coalblock", "air"), "fire:permanent_flame true");
      // Taking the coal block away has to take its flame along.
      remove_node(at);
      SAME(node_name(at.above()), "air");
      // Only the place of the flame is protected, not the tree, so this reaches the second of the
      // two protection checks.
      is_protected.replace([](Pos pos, const std::string&) { return pos == at.above(); });
      SAME(strike("default:tree", "air"), "air false");
      is_protected.replace([](Pos, const std::string&) { return false; });
      anna.aim_at_nothing();
      int more = 0;
      for (; !anna.player().wielded().empty() && more < 100; ++more) anna.use();
      // Four of the five strikes above wore the tool, all but the one at the protected place. So
      // 62 more must break it.
      SAME(more + 4, 66);
    }};

const Test burning_out{
    "a flame lives for half a minute, or as long as there is fuel; water puts it out", [] {
      Meadow meadow;
      const Pos fed = at + Pos{3, 0, -3};
      const auto light = [&] {
        set_node(at.below(), {"default:stone"});
        set_node(at, {basic_flame});
      };
      light();
      set_node(fed.below(), {"default:tree"});
      set_node(fed, {basic_flame});
      CHECK(timer_at(at)->timeout >= 30 && timer_at(at)->timeout <= 60);
      // The timer runs for 30 to 60 seconds: after 29 the flame must still burn, after 29 + 32 =
      // 61 it must be gone.
      meadow.anna.wait(29, 1);
      SAME(node_name(at), basic_flame);
      meadow.anna.wait(32, 1);
      SAME(node_name(at), "air");

      light();
      meadow.anna.heard();
      // The water isn't put on the flame but flows into it from the side, which is what triggers
      // flooding.
      set_node(at + Pos{1, 0, 0}, {"default:water_source"});
      meadow.anna.wait(3);
      SAME(node_name(at), "default:water_flowing");
      CHECK(contains(join(meadow.anna.heard(), "\n"), "fire_extinguish_flame"));
    }};

const Test own_place{
    "nobody lights the place where they stand", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at).holds("fire:flint_and_steel");
      set_node(at + Pos{0, 0, 1}, {"default:tree"});
      set_node(at + Pos{0, 1, 1}, {"default:tree"});
      set_node(at.below(), {"default:coalblock"});
      // The trees stand beside her feet and her head, so their flames would land in her own two
      // nodes. The coal block under her would put its flame at her feet.
      for (const Pos aim : {at + Pos{0, 0, 1}, at + Pos{0, 1, 1}, at.below()}) {
        anna.aim(aim).use();
        SAME(cat(node_name(at), " ", node_name(at.above())), "air air");
      }
    }};

// Turns into another node instead of vanishing, which shows that the field on_burn was used.
void add_powder() {
  register_node(":try:powder",
      ItemDef{
          .groups = {{"flammable", 1}},
          .fields = {on_burn([](Pos pos) { set_node(pos, {"default:mese"}); })},
      });
}

const Test spreading{
    "fire spreads and consumes what burns, as long as the settings let it", [] {
      struct Row {
        const char *key, *value;
        bool server, spreads;
      } rows[] = {
          {"x", "", false, true},
          {"x", "", true, false},
          {"enable_fire", "false", false, false},
          {"enable_fire", "true", true, true},
          {"disable_fire", "true", false, false},
          {"disable_fire", "false", true, true},
      };
      for (const Row& row : rows) {
        Game game{GameOptions{
            .game = "brenmoor",
            .server = row.server,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}, {row.key, row.value}},
            .define = add_powder,
        }};
        Hand anna(game, "anna");
        anna.go(at + Pos{6, 0, 6});
        force_node(at);
        Meadow::cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "default:stone");
        // The wall has 4 * 3 = 12 nodes. The powder replaces one, which leaves 11 of wood, so
        // fewer than 11 means that some burned.
        Meadow::cover(at, at + Pos{3, 2, 0}, "default:wood");
        set_node(at + Pos{0, 1, 0}, {"try:powder"});
        set_node(at + Pos{0, 0, 1}, {permanent_flame});
        anna.wait(900, 5);
        const int wood = count_nodes(at, at + Pos{3, 2, 0}, {"default:wood"});
        const std::string what = cat(row.key, row.value, row.server, ": ");
        SAME(values(what, wood < 11), values(what, row.spreads));
        SAME(values(what, node_name(at + Pos{0, 1, 0}) == "default:mese"), values(what, row.spreads));
        if (row.spreads) continue;
        // Right on top of the wood: where fire doesn't spread, a flame has to go out within 60
        // seconds even beside fuel.
        set_node(at + Pos{0, 3, 0}, {basic_flame});
        anna.wait(62, 1);
        SAME(values(what, node_name(at + Pos{0, 3, 0})), values(what, "air"));
      }
    }};

const Test sounds{
    "who is near flames hears them, louder the more there are", [] {
      Meadow meadow;
      const auto hears = [&] {
        meadow.anna.heard();
        // Longer than the 3 seconds between two updates, so at least one falls into the wait.
        meadow.anna.wait(3.2);
        for (const std::string& line : meadow.anna.heard())
          if (contains(line, "fire_fire") && !contains(line, "ends")) return line;
        return std::string();
      };
      SAME(hears(), "");
      set_node(at, {permanent_flame});
      CHECK(contains(hears(), "0.0675"));
      // Covers 4 * 4 = 16 places, the smallest number of flames that reaches the full gain: 0.06 *
      // (1 + 0.125 * 16) = 0.18.
      Meadow::cover(at - Pos{3, 0, 3}, at, permanent_flame);
      CHECK(contains(hears(), "gain 0.18 "));
    }};

}  // namespace
}  // namespace brenmoor::fire
