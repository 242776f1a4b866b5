/*
 * Plays whole games on fixed seeds: a player goes to where a seed has a village, waits while it is
 * built, and then nodes, entities or the player's own position are checked. The places and exact
 * counts belong to their seeds, so a change in how land or villages are generated can call for new
 * ones. Most tests look at a finished village; others walk or ride through it or put something
 * there beforehand. The last one kills a game in a child process and continues its world in a
 * second game.
 */
#include <sys/wait.h>
#include <unistd.h>
#include "engine/mapgen/mapgen.h"
#include "engine/server/saving.h"
#include "engine/testing/check.h"
#include "engine/testing/test_folder.h"
#include "engine/world/path.h"
#include "engine/world/store.h"
#include "engine/terminal/hand.h"
#include "engine/terminal/person.h"
#include "kyr_villages/kyr_villages.h"
#include "testing/ways.h"

namespace tarnwick::kyr_villages {
namespace {

// Where the land of the first seed has one.
constexpr Pos middle{248, 40, 88};

// With the middle above, the box covers x 188 to 308, y 0 to 80 and z 28 to 148. Some tests below
// have a low and high of their own, which hide these.
constexpr Pos reach{60, 40, 60}, low = middle - reach, high = middle + reach;

// Counts the bottom halves only, so that a bed counts once.
int count_beds() { return count_nodes(low, high, {"kyr_beds:bed_red_bottom"}); }
// The storage holds an entry from the first step of a village until its last, so this is true
// while one is being built.
bool is_in_work() { return !module_storage("kyr_villages").empty(); }
int count_all(Name kind) {
  int count = 0;
  // Looks at all entities of the game, not just those in the box.
  for (const Object object : all_entities()) count += object.is(kind);
  return count;
}

const Test village{
    "whoever comes to new land finds a village: houses around a bell, a villager for each bed, and a golem", [] {
      Game game({.game = "tarnwick", .seed = 1, .settings = {{"active_block_range", "5"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      anna.go(Vec(middle));
      anna.wait(15);
      // The marker goes away when the building begins, so one that is left would mean that nobody
      // has set it off.
      SAME(count_nodes(low, high, {"kyr_villages:structblock"}), 0);
      CHECK(count_nodes(low, high, {"kyr_bells:bell"}) >= 1);
      CHECK(count_nodes(low, high, {"kyr_core:grass_path"}) > 50);
      int filled = 0;
      for (const Pos chest : find_nodes(low, high, {"kyr_chests:chest_small"}))
        filled += !inventory(chest).empty("main");
      CHECK(filled > 3);
      for (const Pos shelf : find_nodes(low, high, {"kyr_books:bookshelf"})) CHECK(inventory(shelf).has_list("main"));

      const std::vector<Pos> windows = find_nodes(low, high, {"group:pane"});
      CHECK(windows.size() > 5);
      for (const Pos pane : windows) {  // and nobody reaches in beside it
        const Box glass = node_boxes(pane).front();
        // A pane with something solid on both sides along x belongs to a wall in that direction;
        // otherwise the wall is taken to run along z. The glass must fill more than 0.9 of the
        // node along its wall, which a mere post in the middle wouldn't.
        const bool is_along_x = def_at(pane + Pos{1, 0, 0}).walkable && def_at(pane - Pos{1, 0, 0}).walkable;
        CHECK((is_along_x ? glass.x1 - glass.x0 : glass.z1 - glass.z0) > 0.9);
      }

      // Makes sure that the comparison below isn't between zero and zero.
      CHECK(count_beds() > 5);
      SAME(count_all("mobs_yrm:villager"), count_beds());
      SAME(count_all("mobs_yrm:iron_golem"), 1);
    }};

// The direction in which one leaves a house through this door.
Pos outside(Pos door) {
  // The two lowest bits of the door's byte choose the direction: a byte of 5 gives 5 & 3 = 1,
  // which is towards negative x.
  constexpr Pos by_byte[] = {{0, 0, -1}, {-1, 0, 0}, {0, 0, 1}, {1, 0, 0}};
  return by_byte[get_node(door).byte & 3];
}

bool leads_to_bed(Pos place, Pos bed) {
  const auto way = find_path(place, bed.above(), 8, 1, 1);
  // A long way round, such as through the door and back in elsewhere, doesn't count as being in
  // the same room.
  return way && way->size() < 12;
}

const Test slopes{
    "in a village one gets out of each house and back, no crowns hang in the air, and the golem stays whole", [] {
      struct Row {
        std::uint64_t seed;
        Pos middle;
      };
      for (const Row& row :
          {Row{7, {-392, 24, 8}}, Row{2, {-3330, 8, 5482}}, Row{77, {-417, 18, 317}}, Row{7341, {-20, 18, 500}}}) {
        Game game({.game = "tarnwick", .seed = row.seed, .settings = {{"active_block_range", "6"}}});
        Hand anna(game, "anna");
        anna.go(Vec(row.middle));
        anna.wait(75, 0.5);
        // The box moves with the village of the row.
        const Pos low = row.middle - reach, high = row.middle + reach;
        // The search starts on the place before the door, not in the house, so a shut door doesn't
        // matter.
        for (const Pos door : find_nodes(low, high, {"kyr_doors:wooden_door_b_1"}))
          if (!leads_out(door + outside(door), 1))
            check_failed(__FILE__, __LINE__, cat("seed ", row.seed, ": shut in at ", door));
        std::vector<Pos> held = find_nodes(low, high, {"group:tree"});
        std::set<Pos> held_leaves;
        // Spreads from the trunks: leaves that touch something held, corners included, are held as
        // well and join the list. It grows during the loop, so an index is used, as push_back
        // could invalidate iterators. A leaf is added just once, and so the loop ends.
        for (std::size_t i = 0; i < held.size(); ++i)
          for (const Pos leaf : find_nodes(held[i] - Pos{1, 1, 1}, held[i] + Pos{1, 1, 1}, {"group:leaves"}))
            if (held_leaves.insert(leaf).second) held.push_back(leaf);
        // Leaves less than 8 nodes from the border of the box aren't judged.
        const Pos edge{8, 8, 8};  // there the trunks may stand outside
        for (const Pos leaf : find_nodes(low + edge, high - edge, {"group:leaves"}))
          if (!held_leaves.contains(leaf))
            check_failed(__FILE__, __LINE__, cat("seed ", row.seed, ": a leaf hangs at ", leaf));
        int golems = 0;
        for (const Object object : all_entities()) {
          if (!object.is("mobs_yrm:iron_golem")) continue;
          ++golems;
          // A golem that had been hurt, by a fall for instance, would have less.
          SAME(object.health(), 100);
        }
        CHECK(golems > 0);
      }
    }};

const Test ditches{
    "one walks out of a ditch behind a village house and from under the crowns, and rides out of a pen in a slope", [] {
      struct Row {
        std::uint64_t seed;
        double x, z;
        const char *start, *walk;
        bool rides = false;
      };
      // In the rows, `start` and `walk` are lines as a player would type them, and the last value
      // tells whether she rides.
      for (const Row& row :
          {Row{7, -392, 8, "go -380 21.5 24", "walk -374 30"}, Row{7, -392, 8, "go -404 21.5 33", "walk -412 28", true},
              Row{76011, -223, -1975, "go -240 21.5 -1934", "walk -262 -1934"},
              Row{76011, -223, -1975, "go -238 19.5 -1966", "walk -238 -1980", true}}) {
        Game game({.game = "tarnwick", .seed = row.seed, .settings = {{"active_block_range", "6"}}});
        Hand anna(game, "anna");
        anna.go(row.x, row.z).wait(15);
        Person typist(game);
        for (const char* line : {"as anna", "clock 0.35", row.start}) typist.line(line);
        // Calls a horse, gives it an apple and a saddle, and mounts it.
        if (row.rides)
          for (const char* line :
              {"say /summon mobs_yrm:horse", "give kyr_core:apple", "give kyr_mobitems:saddle", "wait 0.5",
                  "slot apple; aim horse; place", "slot saddle; aim horse; place", "slot 5; aim horse; place"})
            typist.line(line);
        // Without this check, a failed mounting would turn the ride into a walk unnoticed.
        SAME(static_cast<bool>(anna.player().parent()), row.rides);
        const Vec start = anna.player().pos();
        const std::string told = typist.line(row.walk);
        // More than 8 nodes from the start count as having got out. Otherwise the strings differ,
        // and the failure shows the seed and what the walk command answered.
        SAME(distance(anna.player().pos(), start) > 8 ? "" : cat("seed ", row.seed, ": ", told), "");
      }
    }};

const Test lights{
    "lamps light every corner of the houses in which villagers sleep, so that no monster comes there", [] {
      Game game({.game = "tarnwick", .seed = 7, .settings = {{"active_block_range", "6"}}});
      Hand anna(game, "anna");
      anna.go({-392, 24, 8}).wait(20);
      // The search covers 6 nodes to each side of the bed, in the layer just below it.
      const Pos room{6, 0, 6};
      for (const Pos bed : find_nodes(Pos{-392, 24, 8} - reach, Pos{-392, 24, 8} + reach, {"kyr_beds:bed_red_bottom"}))
        for (const Pos floor : find_nodes_under_air(bed.below() - room, bed.below() + room, {"kyr_core:cobble"}))
          if (leads_to_bed(floor.above(), bed) && get_node(floor.above()).light >> 4 == 0)
            check_failed(__FILE__, __LINE__, cat("dark at ", floor.above()));
    }};

const Test pits{
    "no cave opens between the houses of a village, and who stood in the mouth of one comes up to the ground", [] {
      Game game({.game = "tarnwick", .seed = 61005, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      anna.go({-1124, 2.5, 586}).wait(12);
      // She was put at 2.5, so she must have been brought up.
      CHECK(anna.player().pos().y > 4);
      for (const Pos mouth : {Pos{-1126, 5, 587}, {-1125, 5, 584}, {-1124, 5, 583}}) {
        // Now that the village stands, she is put where the mouth was and has time to fall, if
        // there were still a hole.
        anna.go(Vec(mouth)).wait(2);
        CHECK(anna.player().pos().y > 3);
      }
    }};

const Test edge{
    "no cave opens beside the outermost houses of a village either, where the land around it is as new", [] {
      Game game({.game = "tarnwick", .seed = 8101, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      // First the village gets time to arise; only then does she go to its edge.
      anna.go({168, 45, 408}).wait(8);
      anna.go({217, 5, 436}).wait(2);
      // Put at 5, she must rest on the ground at 5.5. With an open cave there, she would have
      // fallen lower.
      SAME(anna.player().pos().y, 5.5);
    }};

const Test flowers{
    "no flowers stand on the paths of a new village, from which they would fall", [] {
      Game game({.game = "tarnwick", .seed = 77, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      anna.go(-380, 335).wait(5);
      const Pos here = node_at(anna.player().pos());
      const std::vector<Pos> paths = find_nodes(here - reach, here + reach, {"kyr_core:grass_path"});
      // Without paths the loop below would check nothing and pass.
      CHECK(paths.size() > 50);
      for (const Pos path : paths) CHECK(!group(get_node(path.above()), "plant"));
    }};

const Test closed{
    "a village stands on its ground, not at the bottom of caves, and no deep brook lies open in it", [] {
      Game game({.game = "tarnwick", .seed = 31005, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      anna.go(-700, 870).wait(15);
      // Three places in the village at which the player must find herself above height 20 a second
      // after arriving.
      for (const auto& [x, z] : {std::pair{-677, 917}, {-675, 926}, {-672, 923}}) {
        anna.go(x, z).wait(1);
        CHECK(anna.player().pos().y > 20);
      }
    }};

const Test on_slopes{
    "a way leads to the door of a village house over a cliff, in a hill or before a cave", [] {
      struct Row {
        std::uint64_t seed;
        Vec village, inside, outside;
      };
      // The heights of `village` and `outside` aren't used, since only their x and z go into the
      // commands. `inside` needs its height, as there may be ground or a roof above it.
      for (const Row& row : {Row{66002, {-390, 0, 1300}, {-393, 115.5, 1319}, {-420, 0, 1340}},
               Row{66002, {-952, 0, 1039}, {-939, 22.5, 1033}, {-960, 0, 1080}},
               Row{67002, {395, 0, -690}, {405, 6.5, -679}, {398, 0, -690}}}) {
        Game game({.game = "tarnwick", .seed = row.seed, .settings = {{"active_block_range", "5"}}});
        Hand anna(game, "anna");
        anna.go(row.village.x, row.village.z).wait(3);
        anna.go(row.inside).wait(0.2);
        // Opens the door first, then walks out.
        for (const std::string& line :
            {std::string("aim door"), std::string("place"), cat("walk ", row.outside.x, " ", row.outside.z)})
          anna.line(line);
        const Vec out = anna.player().pos();
        // Only the distance along the ground counts, as the row doesn't know the height outside.
        CHECK(std::hypot(out.x - row.outside.x, out.z - row.outside.z) < 2);
        // The height is rounded up to a whole node: 115.5 becomes 116.
        const std::string back = cat("walk ", row.inside.x, " ", std::ceil(row.inside.y), " ", row.inside.z);
        anna.line(back);
        if (distance(anna.player().pos(), row.inside) > 1)  // who lives there has shut the door
          for (const std::string& line : {std::string("place"), back}) anna.line(line);
        CHECK(distance(anna.player().pos(), row.inside) < 1);
        // Holds for the second row alone: something that stands in this house must not have been
        // removed for the sake of the way.
        if (row.inside.x == -939) SAME(node_name({-936, 23, 1035}).text(), "kyr_stonecutter:stonecutter");
      }
    }};

const Test buried{
    "whoever comes into new land where a village arises isn't buried under its terraces", [] {
      Game game({.game = "tarnwick", .seed = 67002, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      // She is there from the beginning, so the terraces rise around her. Full health at the end
      // means that she neither suffocated nor fell hard.
      anna.go(560, 740).wait(1);
      anna.wait(10);
      SAME(anna.player().health(), 20);
    }};

const Test portal{
    "a village leaves the portal standing through which somebody comes to its land", [] {
      struct Row {
        std::uint64_t seed;
        Pos first, village;  // in the Nether, and where it leads
      };
      for (const Row& row : {Row{67006, {21, -28990, -26}, {168, 32, -232}}, Row{1, {31, -28990, 11}, middle},
               Row{68002, {32, -28949, 20}, {249, 16, 169}}}) {
        Game game({.game = "tarnwick", .seed = row.seed, .settings = {{"active_block_range", "5"}}});
        Hand anna(game, "anna");
        anna.go(Vec(row.first)).wait(0.1);
        anna.say(cat("/spawnportal ", row.first.x, " ", row.first.y, " ", row.first.z));
        anna.go(Vec(row.first.above()));
        // Waits up to 200 times 0.1 seconds for the portal to take her. The Nether lies near
        // -28990, so any height above -1000 is the other side.
        for (int i = 0; i < 200 && anna.player().pos().y < -1000; ++i) anna.wait(0.1);
        const Pos second = node_at(anna.player().pos());
        CHECK(second.y > -1000);
        // Goes a few nodes away from the portal, so that it doesn't take her back while she waits.
        anna.go(second.x + 4, second.z + 4).wait(5);
        anna.go(row.village.x, row.village.z).wait(5);
        // At least 6 portal nodes must be left within 2 nodes of where she arrived. The doors
        // below prove that a village did arise, without which the portal would stand anyway.
        CHECK(count_nodes(second - Pos{2, 2, 2}, second + Pos{2, 2, 2}, {"group:portal"}) >= 6);
        CHECK(count_nodes(row.village - reach, row.village + reach, {"group:door"}) > 10);
      }
    }};

const Test chest{
    "the terraces of a village spare the chest that somebody has filled on the slope below", [] {
      Game game({.game = "tarnwick", .seed = 67002, .settings = {{"active_block_range", "3"}}});
      Hand anna(game, "anna");
      anna.go(575, 746).wait(0.5);
      // Puts the chest on the ground at her feet, before the village near by has had time to
      // arise.
      anna.holds("kyr_chests:chest").aim(node_at(anna.player().pos()).below(), {0, 1, 0}).place();
      // The placed chest is found under the name chest_small.
      const auto chest = find_node_near(anna.player().pos(), 2, {"kyr_chests:chest_small"}, true);
      CHECK(chest.has_value());
      // Placing against a chest opens it, and then one diamond is moved out of her inventory.
      anna.holds("kyr_core:diamond").aim(*chest).place();
      anna.move("main", 1);
      anna.close();
      // Going on to the village gives it the time to be built; afterwards the chest must still be
      // in its place.
      anna.go(535, 695).wait(15);
      SAME(node_name(*chest).text(), "kyr_chests:chest_small");
    }};

const Test table{
    "a village spares the crafting table with which somebody has begun to live there", [] {
      constexpr Name table = "kyr_crafting_table:crafting_table";
      constexpr Pos ground{-144, 1, -132};
      Game game({.game = "tarnwick", .settings = {{"seed", "76160"}}});
      Hand anna(game, "anna");
      anna.go(-144, -134).wait(0.5);
      anna.holds(table).aim(ground, {0, 1, 0}).place();
      // Shows that the table was really placed, before the village comes into play.
      SAME(node_name(ground.above()), table);
      anna.go(-150, -150).wait(15);
      // The table would also stay if no village came, so the doors are counted as well.
      CHECK(count_nodes({-220, -3, -220}, {-65, 42, -65}, {"group:door"}) > 10);
      SAME(node_name(ground.above()), table);
    }};

const Test field{
    "the way out of a village house spares the edge of the field beside it, which holds the water", [] {
      Game game({.game = "tarnwick", .seed = 68002, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      // Comes past in three stops, so that the land and the village are generated bit by bit on
      // the way.
      for (const int z : {-800, -760, -725}) anna.go(320, z).wait(3);
      SAME(count_nodes({315, 24, -700}, {335, 24, -680}, {"group:tree"}), 28);
      // Were the edge of the field broken, its water would run out and leave flowing nodes in this
      // box.
      SAME(count_nodes({290, 3, -760}, {345, 30, -690}, {"kyr_core:water_flowing"}), 0);
    }};

const Test smithy{
    "the terrace of a smithy on a slope has steps down, whichever way it faces", [] {
      Game game({.game = "tarnwick", .seed = 67006, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      anna.go(168, -232).wait(15);
      // The box is 3 wide, 8 high and 1 deep, so the steps fill 20 of its 24 places.
      SAME(count_nodes({149, 49, -256}, {151, 56, -256}, {"kyr_core:cobble"}), 20);
    }};

const Test smith{
    "the smith of a village comes out under the open sky by day, though his porch is deep and he has many neighbours",
    [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 74011});
      Hand anna(game, "anna");
      set_time_of_day(0.45);
      anna.go(80, -3715).wait(15, 0.1);
      anna.go(95, -3725);
      // True while a villager is within the walls of the smithy: x between 87 and 94, z between
      // -3715 and -3710, and below height 9.
      const auto is_in = [] {
        const std::vector<Object> near = objects_near({90, 7, -3713}, 8);
        return std::ranges::any_of(near, [](Object o) {
          const Vec at = o.pos();
          return o.is("mobs_yrm:villager") && at.z > -3715 && at.z < -3710 && at.x > 87 && at.x < 94 && at.y < 9;
        });
      };
      // He must be seen inside first, as otherwise an empty house would pass for one that he has
      // left.
      CHECK(is_in());
      // Ends as soon as he is out, after 90 rounds at the latest.
      for (int i = 0; i < 90 && is_in(); ++i) anna.wait(1, 0.1);
      CHECK(!is_in());
    }};

const Test all_houses{
    "whoever arrives in the land of a village finds all of its houses", [] {
      Game game({.game = "tarnwick", .seed = 68002, .settings = {{"active_block_range", "5"}}});
      Hand anna(game, "anna");
      anna.go(230, 150).wait(4);
      // An exact number, so that a single house missing from this village shows.
      SAME(count_nodes({130, 0, 50}, {360, 90, 280}, {"group:door"}), 32);
    }};

// The last saving is the one before that moment.
void kill_when(bool begins, const GameOptions& options) {
  // The game runs in a process of its own, so that it can end without the usual closing down and
  // the test can go on afterwards.
  const pid_t child = fork();
  if (child == 0) {
    Game game(options);
    generate_in_background(true);
    Hand anna(game, "anna");
    anna.player().set_pos(Vec(middle));
    for (bool begun = false; is_in_work() || !begun; usleep(1000)) {
      // Saves before the step and looks after it, so the world on disk lacks what the last step
      // did. With `begins`, the loop stops when work first appears, and the save still has the
      // village about to begin. Without it, the loop runs until the work is done, and the save has
      // the last part still open.
      game.save();
      store().finish();
      game.step(0.1);
      begun |= is_in_work();
      if (begun && begins) break;
    }
    // _exit runs no destructors, so nothing gets saved on the way out.
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  // A child that crashed or was ended by a signal gives a status other than 0.
  SAME(status, 0);
}

const Test half_built{
    "a village whose building had begun or was about to when the game was killed is whole after the next start", [] {
      for (const bool begins : {true, false}) {
        // Each case gets a new folder; otherwise the second would start with the village of the
        // first.
        TestFolder folder;
        const GameOptions options{
            .game = "tarnwick", .world = folder, .seed = 1, .settings = {{"active_block_range", "5"}}};
        kill_when(begins, options);
        Game game(options);
        Hand anna(game, "anna");
        anna.go(Vec(middle));
        anna.wait(15);
        CHECK(!is_in_work());
        CHECK(count_nodes(low, high, {"kyr_bells:bell"}) >= 1);
        // Beds, villagers and the golem are counted exactly, because a resumed village could have
        // too many as well as too few.
        SAME(count_beds(), 17);
        SAME(count_all("mobs_yrm:villager"), count_beds());
        SAME(count_all("mobs_yrm:iron_golem"), 1);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_villages
