/*
 * Builds small scenes on flat land, puts villagers in and checks after some waiting where they
 * are, how many they are or how healthy. Each test has a game of its own in which the clock is set
 * by hand, so dusk and morning come just when the test says so. Anna is the player who places beds
 * and doors, offers bread and opens doors. The order inside a test matters: first the land and the
 * beds, then the villagers, then the change of time or weather, and at last a wait long enough for
 * them to act.
 */
#include "engine/terminal/hand.h"
#include "engine/testing/check.h"
#include "kyr_weather/kyr_weather.h"
#include "mobs_yrm/parts.h"

namespace tarnwick::mobs_yrm {
namespace {

// Nodes are centred on whole numbers, so the top layer at y 8 ends at 8.5. Feet stand there, and y
// 9 is the first layer to build in.
constexpr double ground = 8.5;

const Test children{
    "villagers who are fed have a child when there is a bed for it", [] {
      // Without beds and with two, which the parents need themselves, nobody is born. The third
      // bed is the one for a child.
      for (const int beds : {0, 2, 3}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
        Hand anna(game, "anna");
        set_time_of_day(0.5);
        anna.go({3, ground, 3});
        for (int i = 0; i < beds; ++i)
          anna.turn(0, 0).holds("kyr_beds:bed_red").aim({1 + 2 * i, 8, 5}, {0, 1, 0}).place();
        const std::vector<Object> parents{
            add_entity({3, ground, 1}, "mobs_yrm:villager"), add_entity({4, ground, 1}, "mobs_yrm:villager")};
        // Each parent gets four loaves. Its position is read again before every loaf, because it
        // may have walked on in the meantime.
        for (const Object parent : parents)
          for (int i = 0; i < 4; ++i) {
            anna.go(parent.pos() + Vec{0, 0, 1.5});
            anna.holds("kyr_farming:bread").aim(parent).place();
          }
        anna.wait(15);
        const auto all = all_entities();
        const auto people = std::ranges::count_if(all, [](Object o) { return o.is("mobs_yrm:villager"); });
        // The number of beds stands on both sides. It can't make them differ, but shows which
        // round is compared.
        SAME(values(beds, people), values(beds, beds == 3 ? 3 : 2));
      }
    }};

const Test nights{
    "at dusk villagers go into the house, shut its open door and stay until the morning, whatever a "
    "neighbour eats, then go out under the trees until it rains; who opens the door then has time to come in",
    [] {
      Game game({.game = "tarnwick",
          .seed = 4,  // a place with rain
          .settings = {{"mg_name", "flat"}, {"time_speed", "0"}},
          .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      force_node({3, 9, 3});
      // A roof of leaves at y 13 with air below it, in front of the house: these are the trees
      // under which they may stroll.
      for (int x = -12; x <= 18; ++x)
        for (int z = -12; z <= 0; ++z)
          for (int y = 9; y <= 13; ++y) set_node({x, y, z}, {y == 13 ? "kyr_core:leaves" : "air"});
      // Walls at x 0 and 6 and at z 1 and 7 with a roof at y 12 leave a room of 5 by 5 nodes,
      // three high.
      for (int x = 0; x <= 6; ++x)
        for (int z = 1; z <= 7; ++z)
          for (int y = 9; y <= 12; ++y)
            set_node({x, y, z}, {y == 12 || x == 0 || x == 6 || z == 1 || z == 7 ? "kyr_core:wood" : "air"});
      for (const int y : {9, 10}) set_node({3, y, 1}, {"air"});
      anna.go({3, ground, 3}).turn(0, 0).holds("kyr_beds:bed_red").aim({1, 8, 5}, {0, 1, 0}).place();
      anna.go({3, ground, -1}).holds("kyr_doors:wooden_door").aim({3, 8, 1}, {0, 1, 0}).place();
      // A click with the empty hand opens the door, so that at dusk there is an open one to shut.
      anna.holds({}).aim({3, 9, 1}).place();
      // Four walls, two nodes high, shut Anna in at 12, 12. She holds bread there, which would
      // call villagers out, as the next test shows, yet these have to stay in bed.
      for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        for (const int y : {9, 10}) set_node(Pos{12, y, 12} + side, {"kyr_core:wood"});
      anna.go({12, ground, 12}).holds("kyr_farming:bread");
      // One begins in the house and one outside at z -8, so the count at home has to rise from 1
      // to 2.
      const std::vector<Object> villagers{
          add_entity({4, ground, 5}, "mobs_yrm:villager"), add_entity({3, ground, -8}, "mobs_yrm:villager")};
      const auto at_home = [&] {
        return std::ranges::count_if(villagers, [](Object o) {
          const Vec pos = o.pos();
          // The bounds are the middles of the walls. Who stands in the doorway at z 1 or before it
          // isn't at home yet.
          return pos.x > 0 && pos.x < 6 && pos.z > 1 && pos.z < 7;
        });
      };
      CHECK(at_home() == 1 && meta({3, 9, 1}).whole("is_open") == 1);
      set_time_of_day(0.75);
      anna.wait(60);
      SAME(values(at_home(), meta({3, 9, 1}).whole("is_open")), values(2, 0));
      // The first villager must lie still through the night and have left this spot after the
      // morning has come, though the bread is there all the time.
      const Vec slept_at = villagers[0].pos();
      anna.wait(30);
      CHECK(distance(villagers[0].pos(), slept_at) < 0.1);
      set_time_of_day(0.35);
      anna.wait(30);
      CHECK(distance(villagers[0].pos(), slept_at) > 0.5);
      // With the bread put away, nothing but their own stroll takes them out.
      anna.holds({});
      const auto are_out = [&] { return at_home() == 0 && meta({3, 9, 1}).whole("is_open") == 0; };
      // When they go out is left to chance, so this looks once a second for up to two minutes
      // until both are out and the door is shut at the same moment.
      for (int i = 0; i < 120 && !are_out(); ++i) anna.wait(1);
      CHECK(are_out());  // and have shut the door
      kyr_weather::change_weather("rain");
      // Without rain at this very place the check below would say nothing about villagers who flee
      // from it.
      CHECK(kyr_weather::has_rain({3, 9, 3}));
      anna.wait(60);
      SAME(at_home(), 2);
      anna.go({3, ground, -1}).aim({3, 9, 1}).place();
      // For three seconds nobody may shut the door that Anna has opened; ten seconds later it must
      // be shut again.
      for (int i = 0; i < 30; ++i) {
        anna.wait(0.1);
        SAME(meta({3, 9, 1}).whole("is_open"), 1);
      }
      anna.wait(10);
      SAME(meta({3, 9, 1}).whole("is_open"), 0);
    }};

const Test called_out{
    "a villager whom somebody calls out of his house with bread opens the door and comes", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      force_node({3, 9, 3});
      for (int x = 0; x <= 6; ++x)
        for (int z = 1; z <= 7; ++z)
          for (int y = 9; y <= 12; ++y)
            set_node({x, y, z}, {y == 12 || x == 0 || x == 6 || z == 1 || z == 7 ? "kyr_core:wood" : "air"});
      for (const int y : {9, 10}) set_node({3, y, 1}, {"air"});
      anna.go({3, ground, -2}).turn(0, 0).holds("kyr_doors:wooden_door").aim({3, 8, 1}, {0, 1, 0}).place();
      const Object villager = add_entity({4, ground, 5}, "mobs_yrm:villager");
      anna.holds("kyr_farming:bread").wait(15);
      // The door's node reaches from z 0.5 to 1.5, so a villager below 0.5 has come right through
      // it. Nobody else has opened it.
      CHECK(villager.pos().z < 0.5);
    }};

const Test beds{
    "villagers in one house sleep each in a bed of their own, if there are enough", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      force_node({0, 9, 0});
      // A roof without walls is house enough here. It covers x -2 to 10 and so all three beds.
      for (int x = -2; x <= 10; ++x)
        for (int z = -2; z <= 6; ++z) set_node({x, 12, z}, {"kyr_core:wood"});
      constexpr int beds[] = {0, 4, 8};
      for (const int x : beds)
        anna.go({static_cast<double>(x), ground, 0})
            .turn(0, 0)
            .holds("kyr_beds:bed_red")
            .aim({x, 8, 2}, {0, 1, 0})
            .place();
      anna.go({4, ground, -6});
      std::vector<Object> villagers;
      // All three start at x 0, nearest to the first bed. Two of them have to pass it by and go on
      // to the others.
      for (const double z : {-5, 0, 1}) villagers.push_back(add_entity({0, ground, z}, "mobs_yrm:villager"));
      set_time_of_day(0.75);
      anna.wait(40);
      // The beds are four apart, so reaches of less than two don't overlap and no villager is
      // counted twice.
      for (const int x : beds)
        SAME(std::ranges::count_if(villagers, [x](Object o) { return std::abs(o.pos().x - x) < 2; }), 1);
    }};

const Test new_house{
    "a villager without a bed moves into the house where one is free, and not in with a neighbour", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      for (const int at : {0, 16}) {
        force_node({at, 9, 0});
        for (int x = -2; x <= 2; ++x)
          for (int z = 0; z <= 4; ++z) set_node({at + x, 12, z}, {"kyr_core:wood"});
        anna.go({at + 0.0, ground, 0}).turn(0, 0).holds("kyr_beds:bed_red").aim({at, 8, 2}, {0, 1, 0}).place();
      }
      anna.go({8, ground, -9});
      const Object first = add_entity({0, ground, 1}, "mobs_yrm:villager");
      set_time_of_day(0.75);
      anna.wait(10);
      // The second comes when the first has had time to settle. At x 5 it is nearer to the taken
      // bed at 0 than to the free one at 16, so going to the nearest house would fail.
      const Object second = add_entity({5, ground, -3}, "mobs_yrm:villager");
      anna.wait(40);
      SAME(values(first.pos().x<3, second.pos().x> 13), values(true, true));
    }};

const Test thorns{
    "villagers who live among berry bushes stroll through none of them", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      force_node({0, 9, 0});
      constexpr int wide = 5;
      // The bushes make a closed ring of 11 by 11 nodes around the bed, and every way out leads
      // through them.
      for (int x = -wide; x <= wide; ++x)
        for (int z = -wide; z <= wide; ++z)
          if (std::abs(x) == wide || std::abs(z) == wide) set_node({x, 9, z}, {"kyr_farming:sweet_berry_bush_3"});
      anna.go({0, ground, 0}).turn(0, 0).holds("kyr_beds:bed_red").aim({0, 8, 2}, {0, 1, 0}).place();
      std::vector<Object> villagers;
      for (const double x : {-3, -1, 1, 3}) villagers.push_back(add_entity({x, ground, 0}, "mobs_yrm:villager"));
      set_time_of_day(0.8);
      anna.wait(10);
      anna.go({0, ground, 9});
      set_time_of_day(0.5);
      anna.wait(900);
      // A bush hurts whoever walks through it, so full health after a quarter of an hour tells
      // that nobody did.
      for (const Object villager : villagers) SAME(kyr_mobs::mob_of(villager)->health, 20);
    }};

const Test steps{
    "villagers stroll down from no ledge onto which they couldn't climb again", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      force_node({0, 9, 0});
      // A block of stone, 9 by 9 nodes and two high, with air around it. Its top is at 10.5, two
      // nodes above the land.
      for (int x = -6; x <= 6; ++x)
        for (int z = -6; z <= 6; ++z)
          for (const int y : {9, 10})
            set_node({x, y, z}, {std::max(std::abs(x), std::abs(z)) > 4 ? "air" : "kyr_core:stone"});
      anna.go({0, ground, 9});
      std::vector<Object> villagers;
      for (const int x : {-2, 0, 2})
        villagers.push_back(add_entity({static_cast<double>(x), ground + 2, 0}, "mobs_yrm:villager"));
      anna.wait(200);
      // On the stone they stand at 10.5 and on the land at 8.5; the bound of 10 lies between.
      for (const Object villager : villagers) CHECK(villager.pos().y > ground + 1.5);
    }};

const Test snow{
    "after a snowfall villagers get home up the lower steps, and over no fence on which snow lies", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"time_speed", "0"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      set_time_of_day(0.5);
      force_node({0, 9, 0});
      force_node({0, 9, -20});
      for (int x = -9; x <= 9; ++x)
        for (int z = 2; z <= 8; ++z) {
          set_node({x, 9, z}, {"kyr_core:stone"});
          // Two layers of snow are a quarter of a node high, so the terrace ends at 9.75. From
          // bare ground at 8.5 that is a rise of 1.25.
          set_node({x, 10, z}, {"kyr_core:snow_2"});
        }
      // On this strip the snow ends at 8.75, which leaves a rise of just 1 to the terrace. It is
      // the lower step that the villager has to find.
      for (const int z : {0, 1}) set_node({5, 9, z}, {"kyr_core:snow_2"});
      for (int x = -4; x <= 4; ++x)
        for (int z = -24; z <= -16; ++z) {
          const bool is_edge = std::abs(x) == 4 || std::abs(z + 20) == 4;
          if (is_edge) set_node({x, 9, z}, {"kyr_fences:fence"});
          // On the fence the snow ends at 9.75, one above the snow inside at 8.75. By height alone
          // it looks like the step that the other villager may take, so the fence beneath has to
          // count.
          set_node({x, is_edge ? 10 : 9, z}, {"kyr_core:snow_2"});
        }
      anna.go({0, 9.75, 4}).turn(0, 0).holds("kyr_beds:bed_red").aim({0, 9, 6}, {0, 1, 0}).place();
      anna.go({9, ground, -9});
      const Object outside = add_entity({0, ground, 0}, "mobs_yrm:villager"),
                   fenced = add_entity({0, ground + 0.25, -20}, "mobs_yrm:villager");
      set_time_of_day(0.75);
      anna.wait(90);
      CHECK(outside.pos().z > 3);
      CHECK(std::abs(fenced.pos().x) < 4 && std::abs(fenced.pos().z + 20) < 4);
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
