/*
 * Plays deaths through the game and checks where the belongings end up. The tests kill a player
 * with the shared die helper, then look at nodes, metadata, inventories or the lines told to the
 * player. The first builds its own server game and runs the share timer to its end; the others
 * start from a Meadow. Expected counts follow from the helper: five cobble in main and one stick
 * in craft.
 */
#include "testing/meadow.h"
#include "engine/testing/refusal.h"

namespace brenmoor::bones {
namespace {

constexpr Pos at = Meadow::at;

// Dies there with cobble in the hand and a stick in the grid.
void die(Hand& hand, Vec pos = Vec(at) - Vec{0, 0.5, 0}) {
  // Half a node below the centre puts the feet on the bottom of that node, and the death still
  // counts as being in it.
  hand.go(pos).holds("default:cobble 5");
  hand.player().inventory().set("craft", 2, "default:stick");
  hand.player().set_health(0);
}

const Test owned{
    "bones keep what the dead had, for them alone, until they are old", [] {
      Game game(GameOptions{
          .game = "brenmoor",
          .server = true,
          .settings = {{"mg_name", "singlenode"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      force_node(at);
      // The generated world has no ground, so a floor of 9 by 9 stones goes in just below the
      // place of death.
      Meadow::cover(at - Pos{4, 1, 4}, at + Pos{4, -1, 4}, "default:stone");
      die(anna);
      SAME(node_name(at), "bones:bones");
      SAME(meta(at).text("infotext"), S("@1's fresh bones", "anna"));
      CHECK(anna.player().inventory().empty("main") && anna.player().inventory().empty("craft"));
      anna.player().respawn();

      Hand ben(game, "ben");
      ben.go(at + Pos{0, 0, 2}).aim(at).hit();
      SAME(inventory(at).get("main", 1).to_text(), "default:cobble 5");
      const std::string kept = cat("node:", at.x, ",", at.y, ",", at.z, ":main");
      ben.aim(at).place();
      refuses([&] { ben.move(kept, 1, "main", 1); });
      CHECK(ben.player().inventory().empty("main") && !ben.aim(at).dig());
      ben.close();
      anna.go(at + Pos{2, 0, 0}).aim(at).place();
      // main was emptied before craft, so the stick lies in slot 2. The cobble stays behind, which
      // keeps the bones standing for the sharing below.
      SAME(anna.move(kept, 2, "main", 1), 1);
      anna.close();
      // 1180 is short of the default 1200, so anna still owns the bones; 20 more bring the timer
      // to its limit.
      ben.wait(1180, 10);
      CHECK(!ben.aim(at).dig() && !meta(at).text("owner").empty());
      ben.wait(20, 10);
      SAME(meta(at).text("infotext"), S("@1's old bones", "anna"));
      ben.aim(at).hit();
      SAME(node_name(at), "air");
      std::string got;
      // The cobble comes over first, then take_bones adds the bones item. Slot 3 shows that
      // nothing else came.
      for (int slot = 1; slot <= 3; ++slot) got += ben.player().inventory().get("main", slot).to_text() + ", ";
      SAME(got, "default:cobble 5, bones:bones, , ");
    }};

const Test places{
    "bones take the place of air and plants, else what is lost lies around", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(at, {"default:grass_1"});
      die(meadow.anna);
      SAME(node_name(at), "bones:bones");
      anna.player().respawn();

      const Pos wall = at + Pos{4, 0, 4};
      // A block of 3 by 3 by 3 stones with the dead in its centre. The hole made next is the one
      // air node within reach.
      meadow.cover(wall - Pos{1, 0, 1}, wall + Pos{1, 2, 1}, "default:stone");
      const Pos hole = wall + Pos{1, 1, 0};
      set_node(hole, {"air"});
      die(anna, Vec(wall.above()) - Vec{0, 0.5, 0});
      SAME(node_name(hole), "bones:bones");
      anna.player().respawn();
      // The hole now holds the earlier bones, so no air is left within one node and the stacks are
      // scattered, the bones item with them.
      die(anna, Vec(wall.above()) - Vec{0, 0.5, 0});
      SAME(values(meadow.lying("default:cobble"), meadow.lying("default:stick"), meadow.lying("bones:bones")), "5 1 1");
    }};

const Test remembered{
    "whose bones lie where a friend stays still reads where, until they have fetched them", [] {
      Meadow meadow;
      Hand ben(meadow.game, "ben");
      ben.go(at + Pos{3, 0, 0});
      meadow.anna.holds("default:cobble 5").wait(0.2);
      die(meadow.anna);
      meadow.anna.wait(1);
      meadow.anna.player().respawn();
      meadow.anna.go(at + Pos{-7, 0, 0}).wait(1);
      const auto told = [&] { return refusal([&] { meadow.anna.line("walk items"); }); };
      CHECK(contains(told(), cat("you died at ", at)));
      // One punch fetches both stacks and removes the node, so the next answer must no longer name
      // the place.
      meadow.anna.go(at + Pos{-2, 0, 0}).aim(at).hit();
      meadow.anna.go(at + Pos{-7, 0, 0}).wait(1);
      SAME(told(), "no items can be seen from here");
    }};

const Test died_again{
    "who has died again since they took something out of their old bones reads where the new ones lie", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto die_at = [&](Pos pos) {
        anna.go(pos).holds("default:cobble 5").wait(0.2);
        die(anna, Vec(pos) - Vec{0, 0.5, 0});
        anna.wait(1);
        anna.player().respawn();
      };
      die_at(at);
      anna.go(at + Pos{2, 0, 0});
      // Just the cobble is taken; the stick left inside keeps the old bones in the world.
      for (const char* line : {"aim bones", "place", "move cobblestone", "close"}) anna.line(line);
      SAME(values(node_name(at), anna.player().inventory().get("main", 1).count), "bones:bones 5");
      const Pos later = at + Pos{-6, 0, 0};
      die_at(later);
      // Walls at -2 and -4 shut in a player at -3, with the old bones behind one at 0 and the new
      // ones behind the other at -6.
      for (const int wall : {-2, -4}) meadow.cover(at + Pos{wall, 0, -8}, at + Pos{wall, 4, 8}, "default:stone");
      anna.go(at + Pos{-3, 0, 0}).wait(1);
      CHECK(contains(refusal([&] { anna.line("walk bones"); }), cat("you died at ", later)));
    }};

const Test kept{
    "by setting, and in creative mode, the dead keep what they have", [] {
      Meadow meadow([] {
        // In this mode die returns before it empties a list, so the cobble is still wielded
        // afterwards.
        settings().set("bones_mode", "keep");
        settings().set("bones_position_message", true);
      });
      die(meadow.anna);
      SAME(meadow.anna.player().wielded().count, 5);
      CHECK(contains(plain_text(join(meadow.anna.told(), " ")), "anna died at (8,118,8)."));
      settings().remove("bones_mode");
      settings().remove("bones_position_message");
    }};

}  // namespace
}  // namespace brenmoor::bones
