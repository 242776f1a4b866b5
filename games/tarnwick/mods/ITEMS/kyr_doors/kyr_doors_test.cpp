/*
 * Plays through doors and trapdoors as a player meets them, by placing, clicking, digging and
 * powering them, and then compares the nodes left in the world. Most tests give a player called
 * anna a Meadow and check names and direction bytes through there; the doorway test types commands
 * instead, because it has to restart the game. The steps within a test build on each other, so
 * moving one changes what the later ones find. Signals are handled as time passes, which is why
 * tests that depend on them wait before they look.
 */
#include "testing/meadow.h"
#include "testing/typist.h"

namespace tarnwick::kyr_doors {
namespace {

using kyr_core::Meadow;

// Joins name and byte, so that a single SAME covers state and direction:
// "kyr_doors:wooden_door_b_1 0" is closed and faces +z.
std::string there(Pos pos) { return cat(get_node(pos).name, " ", int{get_node(pos).byte}); }

const Test doors{
    "both halves of a door are placed, open and go together; one beside it has its hinge on the other side", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, right = at + Pos{1, 0, 0};
      // From two nodes away on the -z side she looks towards +z, which gives facing 0 in what
      // follows.
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_doors:wooden_door 9");
      // The stone stands where the top half would go, so the first attempt has to leave the lower
      // place empty too.
      set_node(at.above(), {"kyr_core:stone"});
      anna.aim(at.below(), {0, 1, 0}).place();
      SAME(there(at), "air 0");
      remove_node(at.above());
      anna.place();
      SAME(there(at) + there(at.above()), "kyr_doors:wooden_door_b_1 0kyr_doors:wooden_door_t_1 0");
      // The first door is now the left neighbour of the second, so the second gets state 3, closed
      // with its hinge on the other side.
      anna.go(Vec(right) + Vec{0, 0, -2}).aim(right.below(), {0, 1, 0}).place();
      SAME(there(right), "kyr_doors:wooden_door_b_3 0");
      // The left door is clicked at the top and the right one at the bottom, and both halves have
      // to follow. The left turns from 0 to 1, the right from 0 to 3.
      anna.aim(at.above()).place();
      anna.aim(right).place();
      SAME(there(at) + " " + there(at.above()), "kyr_doors:wooden_door_b_2 1 kyr_doors:wooden_door_t_2 1");
      SAME(there(right) + " " + there(right.above()), "kyr_doors:wooden_door_b_4 3 kyr_doors:wooden_door_t_4 3");
      meadow.wait(6, 0.1);  // signals begin to run, and leave what was opened by hand
      SAME(there(at), "kyr_doors:wooden_door_b_2 1");
      anna.aim(at).place();
      SAME(there(at), "kyr_doors:wooden_door_b_1 0");
      // Nine less the two doors placed. Neither the refused attempt nor the clicks took one.
      SAME(anna.player().wielded().count, 7);
      // One door goes by its top half and the other by its bottom half, and each leaves one item,
      // which makes the two counted below.
      anna.aim(at.above()).dig_now();
      remove_node(right);
      SAME(there(at) + there(right.above()), "air 0air 0");
      SAME(meadow.lying("kyr_doors:wooden_door"), 2);
    }};

const Test doorway{
    "who comes back into a doorway, before the closed door, still looks at the door", [] {
      Typist anna;
      for (const char* line :
          {"go 0 -3", "give kyr_doors:wooden_door", "turn north", "place 0 9 0", "go 0 9 0", "wait 1"})
        anna.line(line);
      const std::string door = "aims at Oak Door";
      CHECK(contains(anna.line("aim 0 9 0"), door));
      anna.line("restart");
      anna.line("join anna");
      const std::string seen = anna.line("look");
      // When the door is not in view, this compares the whole answer with nothing, so the failure
      // shows what she saw instead.
      SAME(contains(seen, door) ? "" : seen, "");
    }};

const Test owned{
    "in a place of her own anna digs a door at either half, and gets it whole", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      int violations = 0;
      // Every place is closed to all but anna. Taking away the second half must not count as
      // digging by someone else, or violations would go up.
      is_protected.replace([](Pos, const std::string& player) { return player != "anna"; });
      on_violation.add([&violations](Pos, const std::string&) { ++violations; });
      for (const int half : {0, 1}) {
        anna.go(Vec(meadow.at) + Vec{0, 0, -2})
            .holds("kyr_doors:wooden_door")
            .aim(meadow.at.below(), {0, 1, 0})
            .place();
        anna.aim(meadow.at.above(half)).dig_now();
        SAME(there(meadow.at) + there(meadow.at.above()), "air 0air 0");
        // Items of the first round are still lying there in the second, so the count is 1 and then
        // 2.
        SAME(meadow.lying("kyr_doors:wooden_door"), half + 1);
      }
      SAME(violations, 0);
    }};

const Test signals{
    "an iron door obeys signals only, and closes when neither half is powered any more", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.wait(5, 0.1);  // signals begin to run a while after the start
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_doors:iron_door").aim(at.below(), {0, 1, 0}).place();
      // A click on the iron door must leave it in state 1.
      anna.aim(at).place();
      SAME(there(at), "kyr_doors:iron_door_b_1 0");
      // A block of redstone beside the top half, then one beside the bottom half, then none.
      const Pos high = at + Pos{1, 1, 0}, low = at + Pos{1, 0, 0};
      constexpr const char *open = "kyr_doors:iron_door_b_2 1", *shut = "kyr_doors:iron_door_b_1 0";
      const auto build = [&](Pos pos) {
        anna.holds("corvels_torch:redstoneblock").aim(pos.below(), {0, 1, 0}).place();
        meadow.wait(1, 0.1);
      };
      const auto dig = [&](Pos pos) {
        anna.aim(pos).dig_now();
        meadow.wait(1, 0.1);
      };
      // The glass is there to build the upper block on. It carries no power, so the door opens
      // through its top half alone.
      set_node(low, {"kyr_core:glass"});
      build(high);
      SAME(there(at), open);
      dig(low);
      build(low);
      // The top half loses its power while the bottom keeps its own, so the door must stay open
      // until low is dug as well.
      dig(high);
      SAME(there(at), open);
      dig(low);
      SAME(there(at), shut);
    }};

const Test trapdoors{
    "a trapdoor lies high or low, and is climbed only above a ladder", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // One free node lies between at and the ceiling. The trapdoor hangs there, right above the
      // place where the ladder will stand.
      const Pos at = meadow.at.above(), ceiling = at.above(2);
      anna.go(Vec(at) + Vec{0, -1, -2}).holds("kyr_doors:trapdoor 9");
      set_node(ceiling, {"kyr_core:stone"});
      anna.aim(ceiling, {0, -1, 0}).place();
      // 20 is 5 * 4 + 0, the direction that points down with no further turn: the trapdoor hangs
      // from the ceiling.
      SAME(there(ceiling.below()), "kyr_doors:trapdoor 20");
      set_node(at, {"kyr_core:ladder", 4});
      anna.aim(ceiling.below()).place();
      SAME(there(ceiling.below()), "kyr_doors:trapdoor_ladder 20");
      CHECK(def_at(ceiling.below()).climbable);
      // This click closes it again. The ladder then goes, so the next opening has to give the
      // plain open form.
      anna.place();
      remove_node(at);
      anna.place();
      SAME(there(ceiling.below()), "kyr_doors:trapdoor_open 20");
    }};

const Test hatch{
    "who climbs a ladder comes through the open trapdoor above it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos foot = meadow.at, wall = foot + Pos{0, 0, 1}, hatch = foot.above(3);
      for (int y = 0; y < 4; ++y) set_node(wall.above(y), {"kyr_core:stone"});
      anna.go(Vec(foot) - Vec{0, 0.5, 2});
      // Ladders fill the three places below the hatch, and the trapdoor goes on the fourth stone
      // of the wall.
      for (int y = 0; y < 3; ++y) anna.holds("kyr_core:ladder").aim(wall.above(y), {0, 0, -1}).place();
      anna.holds("kyr_doors:trapdoor").aim(wall.above(3), {0, 0, -1}).place();
      anna.aim(hatch).place();
      SAME(node_name(hatch), "kyr_doors:trapdoor_ladder");
      // Half a node below the centre is the floor of that place. Walking forward holds her against
      // the ladder before she climbs.
      anna.go(Vec(foot) - Vec{0, 0.5, 0}).turn(0, 0).keys({Key::up});
      meadow.wait(1, 0.1);
      anna.keys({Key::jump});
      meadow.wait(5, 0.1);
      CHECK(anna.player().pos().y > hatch.y);
    }};

}  // namespace
}  // namespace tarnwick::kyr_doors
