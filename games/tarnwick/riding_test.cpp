// Rides by typed lines, over land that an animal can't take everywhere.
#include "engine/testing/fill.h"
#include "engine/testing/check.h"
#include "engine/testing/type_lines.h"
#include "engine/terminal/called.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"
#include "tarnwick.h"

namespace tarnwick {
namespace {

// Grass at the height 8; anna sits on a horse at (0,8.5,0).
struct Ride {
  // Stands before anna and typist because members are built in this order and both need the game.
  // A time_speed of 0 keeps the clock at the noon that the constructor sets.
  Game game{GameOptions{
      .game = "tarnwick",
      .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "3"},
          {"time_speed", "0"}},
      .pass_errors_on = true,
  }};
  Hand anna{game, "anna"};
  // Its lines act for anna after "as anna"; a later "join ben" makes them act for ben until the
  // next "as".
  Person typist{game};

  Ride() {
    set_time_of_day(0.5);
    anna.go({0, 8.5, -3}).turn(0, 0).wait(0.2);
    typist.line("as anna");
    // The order counts: the horse is fed, then saddled, and the last "place", from slot 5, mounts
    // it.
    type_lines(typist,
        {"say /summon mobs_yrm:horse 0,9,0", "give kyr_core:apple", "give kyr_mobitems:saddle",
            "slot apple; aim horse; place", "slot saddle; aim horse; place", "slot 5; aim horse; place"});
    // The tests take parent() as the horse, so a failed mounting has to show here and not as a
    // strange ride later.
    CHECK(anna.player().parent());
  }
  // A pen around them whose gate is too narrow for a horse.
  static void fence_in(int half) {
    // Fills the whole square and then clears the inside, which leaves a ring one node wide. With
    // half = 4 that is 81 - 49 = 32 posts, and 31 after the gate is cut.
    fill({-half, 9, -half}, {half, 9, half}, "kyr_fences:fence");
    fill({1 - half, 9, 1 - half}, {half - 1, 9, half - 1}, "air");
    // The gate is on the side of negative z, so who wants to go towards positive z has to turn
    // back first.
    set_node({0, 9, -half}, {"air"});
  }
};

const Test narrow_gate{
    "who rides to a place in a pen comes before its narrow gate, and reads that on foot a way leads on", [] {
      Ride ride;
      fill({-4, 9, 6}, {4, 9, 14}, "kyr_fences:fence");
      fill({-3, 9, 7}, {3, 9, 13}, "air");
      // One node wide: enough for a person, too narrow for the horse.
      set_node({0, 9, 6}, {"air"});
      // The place is named without and with its height. The second line starts where the first one
      // ended, before the gate.
      for (const char* line : {"walk 0 10", "walk 0 9 10"}) {
        const std::string told = ride.typist.line(line);
        // If the text is missing, the whole answer stands on the left, so that a failure shows
        // what was said. Most tests below do the same.
        SAME(contains(told, " left: Horse gets no farther, and on foot a way leads there: get off first") ? "" : told,
            "");
        // The fence stands at z = 6; the ride has to come near it but not into it.
        CHECK(ride.anna.player().pos().z > 3 && ride.anna.player().pos().z < 6);
      }
      // The same "place" that mounts also gets off. The next line proves that the advice was
      // right: on foot she reaches the place.
      ride.typist.line("aim horse; place");
      CHECK(ride.typist.line("walk 0 10").starts_with("at (0,8.5,10)"));
    }};

const Test low_passage{
    "who rides to a room behind a passage that fits their horse, but not them, reads so, and to get off", [] {
      Ride ride;
      // A solid block of stone, into which the next two lines cut a room and then the passage to
      // it.
      fill({-5, 9, 6}, {6, 14, 22}, "kyr_core:stone");
      fill({-3, 9, 14}, {4, 12, 20}, "air");
      // Two nodes wide and two high, so the horse alone and a person on foot fit, but not a rider
      // on the horse's back.
      fill({0, 9, 6}, {1, 10, 14}, "air");
      const std::string told = ride.typist.line("walk 0 9 18");
      SAME(contains(told, "Horse fits through, but its rider doesn't, and on foot a way leads there: get off first")
               ? ""
               : told,
          "");
    }};

const Test low_roof{
    "a ride ends before a low roof or leaves, and farther under them one reads why one sees little", [] {
      for (const char* roof : {"kyr_stairs:slab_wood", "kyr_core:leaves"}) {
        Ride ride;
        // With the roof at y = 11 only the nodes at 9 and 10 are free, two above the ground, which
        // is too low for a rider.
        fill({-6, 11, 8}, {6, 11, 20}, roof);
        ride.typist.line("walk 0 8");
        const double end = ride.anna.player().pos().z;
        // The edge of the roof is at z = 7.5. The ride has to come close to it, but end before
        // anna's head is under it.
        CHECK(end > 5 && end < 7.2);
        // This place lies deep under the roof, so here the ride does go in, and the answer has to
        // explain the poor view. "Oak " begins the names of both kinds of roof.
        const std::string told = ride.typist.line("walk 0 14");
        SAME(contains(told, "; you see little here, with your head in Oak ") ? "" : told, "");
      }
    }};

const Test strolls_away{
    "who gets off a horse that would stroll away reads how it stays, also with a friend in the game", [] {
      Ride ride;
      // Joining makes the typist act for ben, so "as anna" has to follow.
      type_lines(ride.typist, {"join ben", "as anna"});
      const std::string told = ride.typist.line("aim horse; place");
      SAME(contains(told, "belongs to anna, stays here when you feed it") ? "" : told, "");
    }};

const Test way_that_leads_away{
    "who rides to a place far beyond their pen reads that on foot a way leads there, also by a gate behind them", [] {
      Ride ride;
      ride.fence_in(4);
      // One place is straight ahead and one aslant, both far beyond the pen, whose gate at z = -4
      // lies behind the rider.
      for (const char* line : {"walk 0 70", "walk 60 30"}) {
        const std::string told = ride.typist.line(line);
        SAME(contains(told, " left: Horse gets no farther, and on foot a way leads there: get off first") ? "" : told,
            "");
        CHECK(!contains(told, "ride round"));
      }
      ride.typist.line("aim horse; place");
      // On foot she gets out through the gate and all the way there, which bears out what the
      // answers said.
      CHECK(ride.typist.line("walk 0 70").starts_with("at (0,8.5,70)"));
    }};

const Test lost_boat{
    "whose boat a friend breaks under them stays there, and doesn't swim on by themselves", [] {
      Game game("tarnwick");
      Person typist(game, true);
      // A channel 5 nodes wide and 39 long, let into the ground, so that the boat can go straight
      // to z = 38.
      for (int z = 2; z <= 40; ++z)
        for (int x = -2; x <= 2; ++x) set_node({x, 8, z}, {"kyr_core:water_source"});
      // ben takes his seat in the boat first. Then anna comes up beside it and holds the dig key,
      // so the boat breaks while the line of ben is running.
      type_lines(typist,
          {"join ben", "go 0 0", "give kyr_boats:boat", "aim 0 8 3; place boat", "aim boat; place", "join anna",
              "go 2 1", "aim boat; keys dig", "as ben"});
      const std::string told = typist.line("walk 0 38");
      SAME(contains(told, "stopped by the loss of your Oak Boat") ? "" : told, "");
      const Vec lost = typist.hand().player().pos();
      // The time passes in a line of anna's, so that ben gets no order of his own; if he moves
      // now, it is left over from the ride.
      type_lines(typist, {"as anna", "wait 9", "as ben"});
      CHECK(distance(typist.hand().player().pos(), lost) < 2);
    }};

const Test pen_over_cellar{
    "who rides to a place in a pen doesn't end in the cellar under it, and who is in there rides on in there", [] {
      Ride ride;
      // Stone under the land from y = 2 to 7, from which the cellar and the way down are cut.
      fill({-8, 2, 6}, {8, 7, 40}, "kyr_core:stone");
      fill({-3, 3, 12}, {3, 6, 30}, "air");
      // Each step goes one node farther and one deeper: at z = 6 the lowest free node is y = 8, at
      // z = 11 it is y = 3, level with the hall that begins at z = 12. Each step is 5 nodes high,
      // enough for horse and rider.
      for (int i = 0; i < 6; ++i) fill({-3, 8 - i, 6 + i}, {3, 12 - i, 6 + i}, "air");  // the way down
      fill({-4, 9, 20}, {4, 9, 28}, "kyr_fences:fence");
      fill({-3, 9, 21}, {3, 9, 27}, "air");
      // The gate is on the far side, at z = 28, while the goal at z = 24 lies right above the
      // hall. The cellar would thus bring the horse close to it by x and z, but at the wrong
      // height.
      set_node({0, 9, 28}, {"air"});
      const auto height = [&] { return ride.anna.player().pos().y; };
      const std::string told = ride.typist.line("walk 0 24");
      SAME(height() > 8 ? "" : told, "");
      // Moves the horse, which carries anna along, onto the floor of the hall: the top of the node
      // at y = 2 is at 2.5.
      ride.anna.player().parent().set_pos({0, 2.5, 15});
      ride.anna.wait(0.5);
      const std::string told_below = ride.typist.line("walk 0 26");
      // The hall ends at y = 6.5, so a height below 5 means that they rode on inside it and not up
      // to the land above.
      SAME(height() < 5 ? "" : told_below, "");
    }};

const Test long_cape{
    "a boat also takes the long way round a narrow spit of land to a place close by", [] {
      Game game("tarnwick");
      Person typist(game, true);
      constexpr int shore = 100, cape = 85;
      // One node in each square of 16 by 16 reaches every map block that is filled below. The last
      // step is 96, and its block goes on to 111, beyond the shore at 100.
      for (int x = 0; x <= shore; x += 16)
        for (int z = 0; z <= shore; z += 16) force_node({x, 8, z});
      fill({0, 8, 0}, {shore, 8, shore}, "kyr_core:water_source");
      // The spit runs aslant from (0,0) to (85,85). Start (24,12) and goal (12,24) lie on its two
      // sides, only 17 nodes apart, but the way round its tip is more than 190 nodes long.
      for (int i = 0; i <= cape; ++i) set_node({i, 8, i}, {"kyr_core:dirt_with_grass"});
      type_lines(typist, {"join ben", "go 24 9 15", "give kyr_boats:boat", "place boat 24 8 12; aim boat; place"});
      const std::string told = typist.line("walk 12 24");
      SAME(distance(typist.hand().player().pos(), {12, 8.5, 24}) < 2 ? "" : told, "");
    }};

const Test hut_on_ice{
    "who drives their boat over the ice against a wall reads to get off", [] {
      Game game("tarnwick");
      Person typist(game, true);
      for (const int z : {0, 16, 32}) force_node({0, 8, z});
      fill({-12, 8, -2}, {12, 8, 34}, "kyr_core:ice");
      // Solid stone, with the goal (0,16) in its middle, so the boat can only end at the wall.
      fill({-2, 9, 14}, {2, 11, 18}, "kyr_core:stone");
      type_lines(
          typist, {"join anna", "go 0 -3", "give kyr_boats:boat", "place boat 0 9 0", "aim boat; place", "wait 1"});
      const std::string into_hut = typist.line("walk 0 16");
      SAME(contains(into_hut, "stopped by Stone: get off first") ? "" : into_hut, "");
    }};

const Test flight_on_llama{
    "who rides a llama away from what strikes it gets away alive, and the line isn't ended by each blow", [] {
      Game game("tarnwick");
      Person anna(game, true);
      type_lines(anna,
          {"join anna", "go 0 0", "clock 0.5", "say /summon mobs_yrm:llama 0,9,3", "give \"kyr_farming:wheat_item 9\"",
              "9 aim llama; place", "slot 9; walk llama; place", "wait 1"});
      const Vec at = anna.hand().player().pos();
      // One husk on each of the four sides, two nodes away, so that there is no side without one
      // to flee to.
      for (const Vec side : {Vec{2, 0, 0}, Vec{-2, 0, 0}, Vec{0, 0, 2}, Vec{0, 0, -2}})
        add_entity({at.x + side.x, 8.5, at.z + side.z}, "mobs_yrm:husk");
      // The wait gives the husks time to strike; then one single line has to bring her all the way
      // out.
      type_lines(anna, {"wait 60", "walk 40 0"});
      const Player rider = anna.hand().player();
      // Compares both facts at once: she still rides, and she is within 4 nodes of the goal.
      SAME(values(rider.parent() ? "rides" : "has lost it", distance(rider.pos(), {40, 8.5, 0}) < 4),
          values("rides", true));
    }};

const Test mount_of_friend{
    "the line of a friend ends when somebody's mount is struck, and not when it is dead", [] {
      Ride ride;
      // ben stands 30 nodes off, and the husk appears beside anna's horse. From "join ben" on the
      // typist acts for ben, so the wound ends a line of somebody who isn't struck.
      type_lines(ride.typist, {"join ben", "go 0 -30", "say /summon mobs_yrm:husk 0,9,4"});
      const std::string told = ride.typist.line("wait 60");
      SAME(contains(told, "stopped by a wound of anna's Horse") ? "" : told, "");
    }};

const Test in_waterfall{
    "nobody is told to get off their horse in a waterfall, where it would drown", [] {
      Ride ride;
      ride.fence_in(3);
      fill({-3, 15, -3}, {3, 15, 3}, "kyr_core:stone");
      // The sources hang under the stone roof, and their water falls on the horse, which the pen
      // keeps below it.
      fill({-2, 14, -2}, {2, 14, 2}, "kyr_core:water_source");
      // Water flows node by node, so it needs time to come down before the ride is tried.
      ride.typist.line("wait 8");
      const std::string told = ride.typist.line("walk 0 70");
      // Two conditions: the advice to leave the water is there, and the advice to get off is not.
      SAME(contains(told, "ride out of the water") && !contains(told, "get off first") ? "" : told, "");
    }};

const Test cave_below_land{
    "who rides in a cave and wants to a place on the land isn't led down to its deepest halls", [] {
      Ride ride;
      // A closed block of stone around the start, so the only way out of the small cave is the one
      // cut below.
      fill({-4, -30, -4}, {4, 20, 60}, "kyr_core:stone");
      fill({-2, 9, -2}, {2, 12, 3}, "air");
      // Falls by one node for each node ahead, from y = 9 at z = 4 to y = -21 at z = 34, where the
      // deep hall begins.
      for (int i = 0; i <= 30; ++i) fill({-1, 9 - i, 4 + i}, {1, 13 - i, 4 + i}, "air");
      // The hall reaches to z = 58 and so is nearer to the goal at z = 200 than the start, but 30
      // nodes too deep: a ride that looked at the distance alone would end here.
      fill({-2, -21, 35}, {2, -17, 58}, "air");
      const std::string told = ride.typist.line("walk 0 200");
      SAME(ride.anna.player().pos().y > 0 ? "" : told, "");
    }};

const Test ride_into_night{
    "who rides a long way round sees the dusk, and isn't out there by night", [] {
      Ride ride;
      // Four walls at z = 8, 16, 24 and 32, with gaps at x = 70, -70, 70 and -70 in turn. The way
      // is thus 70 + 3 * 140 + 70 = 560 nodes from side to side.
      for (const int wall : {0, 1, 2, 3}) {
        const int z = 8 + 8 * wall, gap = wall % 2 ? -70 : 70;
        for (int x = -72; x <= 72; ++x) force_node({x, 9, z});
        fill({-72, 9, z}, {72, 11, z}, "kyr_core:stone");
        fill({gap - 2, 9, z}, {gap + 2, 11, z}, "air");
      }
      // The sides and the back are closed too, so that nobody gets round the walls outside the
      // gaps.
      for (const int x : {-72, 72}) fill({x, 9, -8}, {x, 11, 32}, "kyr_core:stone");
      fill({-72, 9, -8}, {72, 11, -8}, "kyr_core:stone");
      // Ride has stopped the clock, so it has to be started again here. At 72 a day takes 20
      // minutes.
      settings().set("time_speed", 72);
      // 0.74 of a day is about a quarter to six in the evening, so dusk falls while they are still
      // between the walls.
      ride.typist.line("clock 0.74");
      ride.typist.line("walk 0 100");  // asks first
      const std::string told = ride.typist.line("walk 0 100");
      SAME(contains(told, "stopped by dusk") ? "" : told, "");
    }};

const Test out_of_reach{
    "who rides up to a rock, a pit or a fence isn't told that a way leads there on foot", [] {
      // Builds a new ride for each obstacle, and returns "" if the answer names a distance left
      // but no way on foot, else the whole answer.
      const auto told = [](Pos corner, Pos other_corner, Name node) {
        Ride ride;
        fill(corner, other_corner, node);
        const std::string line = ride.typist.line("walk 0 15");
        return contains(line, " left") && !contains(line, "on foot") ? "" : line;
      };
      // The goal (0,15) lies inside each obstacle: a rock, a pit 3 deep, a pit 5 deep, a pillar of
      // two stones and a single fence post.
      SAME(told({-8, 9, 10}, {8, 11, 20}, "kyr_core:stone"), "");
      SAME(told({-6, 6, 10}, {6, 8, 20}, "air"), "");
      SAME(told({-6, 4, 10}, {6, 8, 20}, "air"), "");
      SAME(told({0, 9, 15}, {0, 10, 15}, "kyr_core:stone"), "");
      SAME(told({0, 9, 15}, {0, 9, 15}, "kyr_fences:fence"), "");
    }};

const Test up_to_portal{
    "who rides up a hill into a portal isn't told that it is out of reach", [] {
      Ride ride;
      // Four terraces, each one node higher and beginning two nodes farther on: y = 9 from z = 4,
      // up to y = 12 from z = 10. A horse can take each step.
      for (int up = 0; up < 4; ++up) fill({-8, 9 + up, 4 + 2 * up}, {8, 9 + up, 24}, "kyr_core:dirt");
      ride.typist.line("say /spawnportal 0 13 14 0");
      const std::string told = ride.typist.line("walk nether portal");
      // Turned round against most checks: here the text must not appear, so the answer is shown if
      // it does.
      SAME(contains(told, "out of reach") ? told : "", "");
    }};

const Test place_in_portal{
    "who rides to the place of a portal comes into it", [] {
      for (const char* line : {"walk 0 12", "walk 0 9 12"}) {
        Ride ride;
        ride.typist.line("say /spawnportal 0 9 12 0");
        const std::string told = ride.typist.line(line);
        // A portal takes effect only after one has stood in it for a while.
        ride.typist.line("wait 6");
        // The other side lies far below the land, so the height tells whether they went through.
        SAME(ride.anna.player().pos().y < -1000 ? "" : told, "");
      }
    }};

const Test short_ride_into_portal{
    "who has ridden out of a portal gets back into it in one line, however close they are", [] {
      // The wall stands 2, 3 or 4 nodes behind the portal at z = 12 and cuts the ride out of it
      // short, so the way back is of a different length each time.
      for (const int wall : {14, 15, 16}) {
        Ride ride;
        ride.typist.line("say /spawnportal 0 9 12 0");
        fill({-6, 9, wall}, {6, 13, wall}, "kyr_core:stone");
        type_lines(ride.typist, {"walk 0 12", "turn north", "walk 4"});
        const std::string told = ride.typist.line("walk nether portal");
        ride.typist.line("wait 6");
        // The number of the wall goes into the message, so that one sees which distance failed.
        SAME(ride.anna.player().pos().y < -1000 ? "" : cat(wall, ": ", told), "");
      }
    }};

const Test steep_banks{
    "a ride leads down a steep bank into the river beside it, and who would ride far to get out is asked first", [] {
      Ride ride;
      // A river bed 69 nodes long and 7 wide, cut into flat land from y = 8 down to 5.
      for (int x = -8; x <= 60; ++x)
        for (int z = 4; z <= 10; ++z)
          for (int y = 5; y <= 8; ++y) {
            force_node({x, y, z});
            // Water fills y = 5 and 6, so the banks rise 2 nodes above it. Only at x = 58 to 60
            // does dirt at y = 7 make a step of one node by which a horse gets out.
            set_node({x, y, z}, {y < 7 ? "kyr_core:water_source" : y == 7 && x > 57 ? "kyr_core:dirt" : "air"});
          }
      SAME(ride.typist.line("walk 0 7").find(" left"), std::string::npos);
      const Vec river = ride.anna.player().pos();
      // They went down the bank right beside them, and not by the step nearly 60 nodes away.
      CHECK(std::abs(river.x) < 3 && river.z > 4);
      const std::string told = ride.typist.line("walk 0 0");
      // Nearly 60 nodes to the step and as many back make a way of more than 100, so the "1" is
      // the first digit of the length.
      SAME(contains(told, "; the only way there is about 1") && contains(told, ": type it again") ? "" : told, "");
      // The question alone must not move them; typing the line again does.
      SAME(distance(ride.anna.player().pos(), river) < 3, true);
      SAME(contains(ride.typist.line("walk 0 0"), " left"), false);
    }};

const Test out_of_brook{
    "a horse that stands in a brook is ridden up its steep bank", [] {
      Ride ride;
      // Takes away the top layer, and the next line puts water into the one below, so the bank
      // rises one node above the water.
      fill({-24, 8, 4}, {24, 8, 8}, "air");
      fill({-24, 7, 4}, {24, 7, 8}, "kyr_core:water_source");
      // Into the brook and out on the far side, then in again and out on the near side, so both
      // banks are climbed.
      for (const char* line : {"walk 0 6", "walk 2 14", "walk 0 6", "walk -3 0"}) {
        const std::string told = ride.typist.line(line);
        SAME(contains(told, " left") || contains(told, " long") ? told : "", "");
      }
    }};

const Test archer_on_horse{
    "from horseback arrows hit what one aims at, near and far", [] {
      Ride ride;
      type_lines(ride.typist, {"give kyr_bows:bow", "give \"kyr_bows:arrow 9\"", "slot bow"});
      for (const int away : {8, 16, 24}) {
        // The target is a single stone on the ground, so an arrow that flies too high or too far
        // aside misses it.
        set_node({0, 9, away}, {"kyr_core:stone"});
        ride.typist.line(cat("aim 0 9 ", away));
        ride.typist.line("place 1");
        ride.anna.wait(2);
        std::string stuck = "no arrow";
        // An arrow counts once it rests. It has to be within 0.3 of the middle height of the stone
        // and not more than a node before its middle: for 8 that is z above 7. Otherwise its
        // position is shown.
        for (const Object arrow : objects_near({0, 9, away}, 3))
          if (arrow.velocity() == Vec{0, 0, 0} && contains(called(arrow), "Arrow"))
            stuck = std::abs(arrow.pos().y - 9) < 0.3 && arrow.pos().z > away - 1 ? "" : cat(arrow.pos());
        SAME(values(away, stuck), values(away, ""));
        // Cleared away, as it would stand in the line of the next, farther shot.
        set_node({0, 9, away}, {"air"});
      }
    }};

const Test shallow_water{
    "a ride isn't led up a hill through shallow water, which lifts no horse, but round to where it gets up", [] {
      Ride ride;
      // The hill is two nodes high, too steep for a horse to step up.
      fill({-24, 9, 4}, {24, 10, 16}, "kyr_core:dirt");
      // A step half as high as the hill, the one place where a horse gets up, but at x = 12 to 15,
      // away from the straight way to (-8,12).
      fill({12, 9, 2}, {15, 9, 3}, "kyr_core:dirt");
      // A source on top near the edge, whose water runs down the front of the hill and looks like
      // a way to swim up.
      set_node({0, 11, 5}, {"kyr_core:water_source"});
      // The water has to have run down before the way is sought.
      ride.anna.wait(10);
      CHECK(!contains(ride.typist.line("walk -8 12"), " left"));
    }};

const Test steep_hill{
    "a long ride leads round a steep hill that is wider than one sees", [] {
      Ride ride;
      // Readies the ground to both sides and behind the hill, so that the way round it lies on
      // land that is there.
      for (int x = -56; x <= 56; ++x)
        for (int z = -8; z <= 148; ++z) force_node({x, 9, z});
      // Three nodes high and 85 wide, with start and goal both at x = 0, so the way leads more
      // than 42 nodes aside before it can pass.
      fill({-42, 9, 26}, {42, 11, 120}, "kyr_core:dirt");
      const std::string told = ride.typist.line("walk 0 140");
      SAME(contains(told, " left") ? told : "", "");
    }};

const Test treetop{
    "a ride ends on the ground below a tree, and not in its crown, onto which leaves lead up", [] {
      constexpr int foot = 4, steps = 10;
      Ride ride;
      // A wall across the straight way on the ground, which makes the stair of leaves the shorter
      // way if height is overlooked.
      fill({-12, 9, 16}, {12, 11, 16}, "kyr_core:stone");
      for (int z = foot; z <= 34; ++z) {
        // The leaves climb from y = 9 at z = 4 to y = 18 at z = 13 and stay at 18 up to z = 34, so
        // they also hang over the goal at z = 30.
        const int top = 8 + std::min(z - foot + 1, steps);
        fill({-2, top, z}, {2, top, z}, "kyr_core:jungleleaves");
      }
      const std::string told = ride.typist.line("walk 0 30");
      // In the crown the rider would be above 18, on the ground below 11, so the height tells the
      // two apart even when x and z fit.
      SAME(contains(told, " left") || ride.anna.player().pos().y > 11 ? told : "", "");
    }};

const Test down_to_animals{
    "who rides up to an animal comes within reach of it", [] {
      // Two animals at two places: one straight to the side, one behind and aside.
      for (const char* animal : {"donkey", "cat"})
        for (const char* place : {"-9,9,0", "3,9,-8"}) {
          Ride ride;
          type_lines(ride.typist, {"give kyr_tools:sword_iron", "slot iron sword"});
          ride.typist.line(cat("say /summon mobs_yrm:", animal, " ", place));
          ride.typist.line(cat("walk ", animal));
          const std::string told = ride.typist.line(cat("aim ", animal));
          // To aim is the test: it is refused if the ride ended too far from the animal.
          SAME(contains(told, "out of reach") ? cat(place, ": ", told) : "", "");
        }
    }};

const Test blows_from_saddle{
    "who rides up to an animal with a sword in the hand strikes it from there", [] {
      for (const char* place : {"-9,9,0", "3,9,-8", "6,9,6"}) {
        Ride ride;
        type_lines(ride.typist, {"give kyr_tools:sword_iron", "slot iron sword"});
        ride.typist.line(cat("say /summon mobs_yrm:cow ", place));
        ride.typist.line("walk cow");
        const std::string told = ride.typist.line("hit cow");
        // One blow may wound the cow or kill it; both prove that it was hit from the saddle.
        SAME(contains(told, "Cow health") || contains(told, "Cow dies") ? "" : cat(place, ": ", told), "");
      }
    }};

const Test among_stalkers{
    "who rides to a place among several stalkers isn't driven farther and farther off by one line", [] {
      // How much farther from the goal one line may end than it began, in nodes.
      constexpr double one_flight = 25;
      for (const int chance : {12, 28}) {
        Ride ride;
        ride.typist.line(cat("random ", chance));
        // Five stalkers stand around the goal at (0,14), so a flight from one can lead to the
        // next.
        for (const Vec place : {Vec{-4, 9, 10}, {0, 9, 10}, {4, 9, 10}, {-2, 9, 13}, {2, 9, 13}})
          add_entity(place, "mobs_yrm:stalker");
        const auto left = [&] { return distance(ride.anna.player().pos(), {0, 9.8, 14}); };
        for (int i = 0; i < 5; ++i) {
          const double before = left();
          ride.typist.line("walk 0 14");
          // Measured against the start of this line, not of the first one, so that each line is
          // judged by itself.
          CHECK(left() < before + one_flight);
        }
      }
    }};

const Test low_branches{
    "a horse that swims into shallow water isn't led under branches for which it is too high while it floats", [] {
      Ride ride;
      // Water 3 nodes deep, which the next line makes only one deep from z = 8 on.
      fill({-10, 6, 4}, {14, 8, 14}, "kyr_core:water_source");
      fill({-10, 6, 8}, {14, 7, 14}, "kyr_core:dirt");
      // Under the leaves a horse that stands on the dirt has two nodes, from 7.5 to 9.5, but one
      // that floats is higher up and has less. They end at x = 8, which leaves a free way at x = 9
      // to 14.
      fill({-10, 10, 10}, {8, 10, 11}, "kyr_core:spruceleaves");
      const std::string told = ride.typist.line("walk 0 18");
      SAME(contains(told, " left") ? told : "", "");
    }};

const Test river_in_yard{
    "in a small yard a ride leads over the river and back, down from its high bank", [] {
      Ride ride;
      fill({-7, 9, -4}, {7, 11, 20}, "kyr_core:stone");
      // Hollows the stone out, so that walls 3 nodes high are left and no way leads round the
      // river.
      fill({-6, 9, -3}, {6, 11, 19}, "air");
      fill({-6, 8, 8}, {6, 8, 10}, "kyr_core:water_source");
      // The far bank is a node higher than the near one: out of the water the horse climbs it, and
      // on the way back it has to go down there.
      fill({-6, 9, 11}, {6, 9, 19}, "kyr_core:dirt");
      for (const char* line : {"walk 0 17", "walk 0 0"}) {
        const std::string told = ride.typist.line(line);
        SAME(contains(told, " left") ? told : "", "");
      }
    }};

const Test arrows{
    "who picks up items from the saddle gets the arrows that stick in the ground, too", [] {
      Ride ride;
      // One shot each to the south, west and east, aimed down, so that the arrows stick in the
      // ground on three sides.
      type_lines(ride.typist,
          {"give kyr_bows:bow", "give \"kyr_bows:arrow 3\"", "slot bow", "turn south; turn down 20", "place bow 2",
              "turn west; turn down 20", "place bow 2", "turn east; turn down 20", "place bow 2", "wait 1"});
      // The quiver has to be empty, so that the three arrows found later can come only from the
      // ground.
      CHECK(!contains(ride.typist.line("stacks"), "Arrow"));
      ride.typist.line("walk items");
      CHECK(ride.anna.player().parent());
      SAME(contains(ride.typist.line("stacks"), "3 Arrow") ? "" : ride.typist.line("stacks"), "");
    }};

const Test bitten{
    "who picks up items from the saddle stops when their horse is struck, before it is struck again and again", [] {
      Ride ride;
      // Two zombies with 3 points a blow: one line may cost the horse 6 points at most, one blow
      // from each.
      constexpr int zombies = 2, blow = 3;
      // Items strewn about give the line a reason to go on for long if the blows didn't end it.
      for (int i = 0; i < 6; ++i)
        add_item({random_real(-5, 5), 9, random_real(-5, 5)}, ItemStack("kyr_farming:carrot_item"));
      set_time_of_day(0);
      for (const char* place : {"1,9,2", "-1,9,2"}) ride.typist.line(cat("say /summon mobs_yrm:zombie ", place));
      const Object horse = ride.anna.player().parent();
      for (int i = 0; i < 3; ++i) {
        const double before = health_of(horse);
        const std::string told = ride.typist.line("walk items");
        const bool is_hurt = health_of(horse) < before;
        CHECK(health_of(horse) >= before - zombies * blow);
        // Holds both ways: a wound has to be told, and without a wound nothing may be said of one.
        SAME(contains(told, "stopped by a wound of your Horse") == is_hurt ? "" : told, "");
      }
    }};

const Test under_fire{
    "who rides past a ghast stops as a fireball flies at them or bursts beside them, and strikes it back unhurt", [] {
      Ride ride;
      ride.typist.line("say /summon mobs_yrm:ghast 0,14,30");
      std::string told, stops;
      // Types the same line again after each stop and gathers the answers, until a ride ends for
      // another reason.
      do {
        told = ride.typist.line("walk 0 120");
        stops += told + "\n";
        // Only a fireball that is still on its way can be struck back; after a burst the ride
        // simply goes on.
        if (contains(told, "Fireball, which flies towards you")) ride.typist.line("hit fireball");
      } while (contains(told, "stopped by"));
      const bool is_told =
          contains(stops, "stopped by Fireball") || contains(stops, "stopped by \"Something blows up!");
      // At least one stop must have come from a fireball, and a health of 20 shows that none has
      // hurt the rider.
      SAME(is_told && ride.anna.player().health() == 20 ? "" : stops, "");
      CHECK(ride.anna.player().pos().z > 110);
    }};

const Test closed_gate{
    "who rides to a place in a pen reads of its closed gate, and isn't carried onto its fence by a step beside it", [] {
      Ride ride;
      fill({-4, 9, 6}, {4, 9, 14}, "kyr_fences:fence");
      fill({-3, 9, 7}, {3, 9, 13}, "air");
      set_node({0, 9, 6}, {"kyr_fences:fence_gate"});
      // Dirt right before the fence, beside the gate: from its top the fence is a node lower, low
      // enough to tempt a horse over.
      set_node({2, 9, 5}, {"kyr_core:dirt"});
      const std::string told = ride.typist.line("walk 0 12");
      SAME(contains(told, "the closed Oak Fence Gate at (0,9,6) is in the way; place opens it") ? "" : told, "");
      // On the grass the horse stands at 8.5, on the dirt at 9.5 and on the fence higher still.
      CHECK(ride.anna.player().parent().pos().y < 9);
    }};

// On a horse, in a world of that seed.
std::string told_in_wild(std::uint64_t seed, const char* start, const char* ride) {
  // The land grows from the seed and isn't the flat one of Ride, so the places in start and ride
  // fit only the seed they come with.
  Game game({.game = "tarnwick", .seed = seed, .settings = {{"mobs_spawn", "false"}}, .pass_errors_on = true});
  Person anna(game);
  // start comes before the summoning, which names no place, so that the horse appears where anna
  // then stands.
  type_lines(anna,
      {"join anna", "clock 0.35", start, "say /summon mobs_yrm:horse", "give kyr_core:apple",
          "give kyr_mobitems:saddle", "wait 0.5", "slot apple; aim horse; place", "slot saddle; aim horse; place",
          "slot 5; aim horse; place"});
  CHECK(anna.hand().player().parent());
  return anna.line(ride);
}

const Test branches_over_stream{
    "a horse that floats down a stream in a wood isn't led under branches for which it is too high", [] {
      const std::string told = told_in_wild(75002, "go 688 43.5 702", "walk 763 620");
      SAME(contains(told, " left") ? told : "", "");
    }};

const Test plateau{
    "a ride to a place on a plateau leads up by the slope behind it, and not to the foot of its cliff", [] {
      const std::string told = told_in_wild(74012, "go 82 17 240", "walk 8 247");
      SAME(contains(told, " left") ? told : "", "");
    }};

const Test bright_cave{
    "a ride over land doesn't lead down into a cave with monsters, also when daylight falls into it", [] {
      const std::string told = told_in_wild(234, "go 28 167", "walk 41 -79");
      // Looks only for a wound, the mark of a way through the cave; how far the ride got isn't
      // judged here.
      SAME(contains(told, "wound") ? told : "", "");
    }};

const Test cliff{
    "a ride leads down a cliff from ledge to ledge, and hurts nobody", [] {
      // How deep each ledge lies below the one above it.
      for (const int high : {1, 2, 3}) {
        Ride ride;
        constexpr int ledges = 12;
        // The ledges are one node deep, with tops at 9 + i * high: for 3 they go from 9 at z = 8
        // to 42 at z = 19, and the plateau behind them is at 44.
        for (int i = 0; i < ledges; ++i) fill({-24, 9, 8 + i}, {24, 9 + i * high, 8 + i}, "kyr_core:dirt");
        fill({-24, 9, 20}, {24, 8 + ledges * high, 32}, "kyr_core:dirt");
        Object horse = ride.anna.player().parent();
        // Taken before the horse is moved, so that the ride down must not cost it a single point.
        const double health = health_of(horse);
        // One node above the plateau, onto which the horse drops during the wait: for 3 it starts
        // at 45.5 and lands at 44.5.
        horse.set_pos({0.5, 9.5 + ledges * high, 24.5});
        ride.anna.wait(1);
        const std::string told = ride.typist.line("walk 3 2");
        SAME(values(high, contains(told, " left"), health_of(horse)), values(high, false, health));
      }
    }};

}  // namespace
}  // namespace tarnwick
