// Walks about one's own house.
#include "engine/terminal/person.h"
#include "engine/testing/test_folder.h"
#include "testing/meadow.h"

namespace brenmoor {
namespace {

// Builds small places out of nodes, puts a player into them, types walk lines at a terminal and
// compares the answers, or where the player then stands, with what is expected. House supplies a
// stone hut on a meadow for the tests at home; the others start a Game of their own, on flat land
// or from a fixed seed. Nodes count by their centres, so whoever stands in the node at height 9 is
// at 8.5. Where force_node is called, it comes before the digging at that place, and the digging
// before the line that is tested.
struct House {
  Meadow meadow{nullptr, "flat"};  // high above the land
  // Both this reference and floor are taken from meadow, and members are initialised in the order
  // of their declaration, so meadow has to stay above them.
  Hand& anna = meadow.anna;
  Pos floor = meadow.at;  // in the middle of its room, whose doorway is two nodes to the east

  // The first cover makes a solid block, seven by seven and four high; the second cuts a passage
  // through it, five long, two high and one wide. Its eastern end, at x + 2, breaks through the
  // outer face and so becomes the doorway. No floor is laid, as the block starts at the height of
  // the feet.
  House() {
    Meadow::cover(floor + Pos{-4, 0, -3}, floor + Pos{2, 3, 3}, "default:stone");
    Meadow::cover(floor + Pos{-2, 0, 0}, floor + Pos{2, 1, 0}, "air");
  }
  std::string walk(Pos place) { return anna.line(cat("walk ", place.x, " ", place.y, " ", place.z)); }
  // Turns the node somebody stands in into the text of an answer: feet are half a node below its
  // centre, so a node at height 9 reads as 8.5.
  static std::string at(Pos place) { return cat("at (", place.x, ",", place.y - 0.5, ",", place.z, ")"); }
};

const Test closed_door{
    "who comes home reads that the door is closed, whichever way it faces, also high above the land or deep in it", [] {
      // A yaw of 90 looks west, from the outside towards the doorway, and -90 looks east out of
      // the house. The player stands on the matching side when they place the door.
      for (const double yaw : {90, -90}) {  // it was placed from inside or from outside
        House house;
        const Pos door = house.floor + Pos{2, 0, 0}, outside = door + Pos{3, 0, 0};
        house.anna.holds("doors:door_wood").go(yaw > 0 ? outside : house.floor).turn(yaw, 0);
        house.anna.line(cat("place door ", door.x, " ", door.y, " ", door.z));
        // Both directions are walked with the same door, so the first walk must leave it closed
        // for the second.
        for (const auto& [from, to] :
            {std::pair(outside, house.floor + Pos{-2, 0, 0}), std::pair(house.floor, outside)}) {
          house.anna.go(from).wait(0.2);
          const std::string told = house.walk(to), wanted = cat("the closed Wooden Door at ", door, " is in the way");
          // SAME is reached when the wanted words are missing, so it can't succeed there; it is
          // used to compare the full answer with them. Other tests below do the same.
          if (!contains(told, wanted)) SAME(told, wanted);
        }
      }
    }};

const Test ore_hole{
    "who walks to the things that lie about takes them out of the hole of an ore beside their tunnel, too", [] {
      for (const Pos hole : {Pos{2, 0, 1}, Pos{2, 1, 1}}) {  // one node deep in the wall
        House house;
        Hand& anna = house.anna;
        // The hole is at x + 2 and this node at x + 1, both one row north of the passage. They
        // share a height, so in the second round both are at the height of the head.
        const Pos beside{1, hole.y, 1};
        // This block is larger than that of the house: it fills the old doorway from x + 3 on and
        // puts rock under the passage, which is then cut anew as a closed tunnel.
        Meadow::cover(house.floor + Pos{-4, -3, -3}, house.floor + Pos{4, 5, 3}, "default:stone");
        Meadow::cover(house.floor + Pos{-2, 0, 0}, house.floor + Pos{2, 1, 0}, "air");
        for (const Pos open : {hole, beside}) set_node(house.floor + open, {"air"});
        anna.go(house.floor - Pos{1, 0, 0}).wait(0.2);
        // The item needs the hole to be open already, and the wait below gives it time to come to
        // rest before the walk.
        add_item(Vec(house.floor + hole), ItemStack("default:mese_crystal"));
        anna.wait(2);
        const std::string told = anna.line("walk items");
        CHECK(!contains(told, "out of reach"));
        CHECK(contains(anna.line("stacks"), "Mese Crystal"));
      }
    }};

const Test neighbour{
    "who comes home reads that their own door is closed, and isn't led to the bed of a friend", [] {
      House house;
      Hand& anna = house.anna;
      const Pos floor = house.floor, door = floor + Pos{2, 0, 0};
      anna.go(floor).turn(90, 0).holds("beds:bed");
      anna.line(cat("place bed ", floor.x - 1, " ", floor.y, " ", floor.z));
      // 0.9 of a day is about 21:36, late enough for a bed to be used; 0.5 further down is noon
      // again, so that the rest happens by day.
      set_time_of_day(0.9);
      for (const char* line : {"aim bed", "place"}) anna.line(line);
      anna.wait(3);
      set_time_of_day(0.5);
      anna.holds("doors:door_wood").go(door + Pos{3, 0, 0}).turn(90, 0);
      anna.line(cat("place door ", door.x, " ", door.y, " ", door.z));
      // This second bed stands in the open and nobody sleeps in it. It is there as the wrong goal:
      // from the start of the walks it can be reached without passing a door.
      anna.go(door + Pos{4, 0, -7}).turn(0, 0).holds("beds:bed");
      anna.line(cat("place bed ", door.x + 4, " ", door.y, " ", door.z - 6));
      for (const char* line : {"walk home", "walk bed"}) {
        // One node east and one north of the door, so just outside the house. Going back here
        // before both lines gives them the same start, wherever the first one led.
        anna.go(door + Pos{1, 0, 1}).wait(0.2);
        const std::string told = anna.line(line), wanted = cat("the closed Wooden Door at ", door, " is in the way");
        // Compares wanted with itself when the answer contains it, and with the full answer
        // otherwise, so that a failure has the real words to show.
        SAME(contains(told, wanted) ? wanted : told, wanted);
      }
    }};

const Test window{
    "who walks to a chest that they see through a window comes to the closed door, and opens it next", [] {
      House house;
      const Pos floor = house.floor, door = floor + Pos{2, 0, 0};
      // Widens the passage by a row to the north, but stops at x + 1; the wall at x + 2 stays and
      // gets the glass.
      Meadow::cover(floor + Pos{-2, 0, 1}, floor + Pos{1, 1, 1}, "air");
      Meadow::cover(floor + Pos{2, 0, 1}, floor + Pos{2, 1, 1}, "default:glass");
      set_node(floor + Pos{-2, 0, 1}, {"default:chest"});
      house.anna.holds("doors:door_wood").go(door + Pos{3, 0, 0}).turn(90, 0);
      house.anna.line(cat("place door ", door.x, " ", door.y, " ", door.z));
      // Window, chest and player share the row z + 1, so the line of sight runs straight through
      // the glass, while the way in leads through the door one row beside it.
      house.anna.go(door + Pos{3, 0, 1}).wait(0.2);
      CHECK(contains(house.anna.line("walk chest"), "the closed Wooden Door"));
      // Types place without aiming first, so this also checks that the walk has left the player
      // facing the door and within reach of it.
      CHECK(contains(house.anna.line("place"), "opens"));
    }};

const Test steep_hill{
    "who stands at the foot of a cliff reads which step is too high, or how long the way round is", [] {
      // The coordinates below belong to the land that this seed makes; with another seed or
      // another land generator they would have to be looked up anew.
      Game game(GameOptions{.game = "brenmoor", .seed = 918});
      Hand anna(game, "anna");
      anna.go({264, 84.5, -978}).wait(1);
      // With two numbers a place has no height: these are x and z, and the walk has to find the
      // height itself.
      CHECK(contains(anna.line("walk 249 -963"), "a step is missing, at (264,82,-982)"));
      anna.go({201, 49.5, -1122}).wait(1);
      // The text is cut after the first digit, so lengths such as 5 or 50 to 59 pass, and small
      // changes to the search for ways don't break the test.
      CHECK(contains(anna.line("walk 208 -1117"), "the only way there is about 5"));
    }};

const Test wrong_side{
    "who ends on the wrong side of a steep slope reads how long the way round is, and not of the sand beside them", [] {
      Game game(GameOptions{.game = "brenmoor", .seed = 61401});
      Hand anna(game, "anna");
      anna.go({-713, 37.5, 261}).wait(1);
      // The goal is under 8 nodes away in a straight line. The first line is expected to be
      // answered with the length of the way round, and the same line typed again is expected to
      // take it.
      CHECK(contains(anna.line("walk -716 254"), "the way round it is about 2"));
      CHECK(contains(anna.line("walk -716 254"), "at (-716,37.5,254)"));
    }};

const Test tree_on_slope{
    "who names the place of a tree on a steep slope ends at its foot, and doesn't climb past it", [] {
      Game game(GameOptions{.game = "brenmoor", .seed = 61401});
      Hand anna(game, "anna");
      anna.go({-859, 73.5, 164}).wait(1);
      // Written after the player has arrived and waited, so that the trunk goes into land that
      // exists. It reaches from 76 to 81, while the expected end is in the node at 78 beside it:
      // its lower part is sunk into the slope.
      Meadow::cover({-863, 76, 160}, {-863, 81, 160}, "default:tree");
      CHECK(contains(anna.line("walk -863 160"), "at (-863,77.5,159)"));
    }};

const Test below_sea_bed{
    "who names a place in the rock deep below the sea doesn't swim out to above it", [] {
      Game game(GameOptions{.game = "brenmoor", .seed = 4422});
      Hand anna(game, "anna");
      anna.go({120, 3.5, -865}).wait(1);
      // The expected place is the one she started from, so she must not have moved at all.
      CHECK(contains(anna.line("walk 160 -200 -890"), "at (120,3.5,-865)"));
    }};

const Test on_sea_bed{
    "whose place or room lies on the sea bed swims straight out to above it, and reads that they have to dive", [] {
      for (const bool is_room : {false, true}) {
        Game game(GameOptions{.game = "brenmoor", .seed = 76095});
        Hand anna(game, "anna");
        // For the room she first goes above the spot and waits, so that the sea there exists
        // before it is built into. In the other round the goal has not been visited beforehand.
        if (is_room) {
          anna.go({-270, 2, 465}).wait(5);
          Meadow::cover({-273, -14, 462}, {-267, -9, 468}, "default:wood");
          // Leaves a shell of wood one node thick around a room of five by five and four high; the
          // goal of the walk is a node at its bottom.
          Meadow::cover({-272, -13, 463}, {-268, -10, 467}, "air");
        }
        anna.go({-278, 2.5, 385}).wait(1);
        const double before = time_of_day();
        const std::string told = anna.line("walk -270 -13 465");
        // Time of day runs from 0 to 1, so this allows one hour of the game's day for a swim of
        // some 80 nodes, which a detour would exceed.
        const bool is_soon = time_of_day() - before < 1.0 / 24;
        // is_room stands on both sides, so it can't cause a failure itself, but tells which round
        // failed. The answer turns into an empty text when it holds the wanted words.
        SAME(values(is_room, contains(told, "keys sneak dives") ? "" : told, is_soon), values(is_room, "", true));
      }
    }};

const Test ledge_into_cave{
    "whose way into a large cave leads down a ledge is asked first, and not when they have built a step", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0}).wait(0.2);
      constexpr int stairs = 24;
      // Stairs of this shape return in many tests: step i lies one deeper and one further than the
      // last, and is four nodes high, which leaves room for the head while stepping down.
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
      // The last step is at 9 - 24 = -15 and the floor of the cave at -18: she can drop down those
      // three nodes but not step back up.
      const int low = 9 - stairs - 3;  // a ledge of three behind the last step
      Meadow::cover({-15, low, stairs + 1}, {15, low + 5, 40}, "air");
      const std::string line = cat("walk 0 ", low, " 30");
      Meadow::cover({0, 9, 0}, {0, 12, 0}, "air");
      Meadow::cover({24, low, 33}, {26, low + 2, 35}, "air");  // another one, in which no way ends
      // The first cave ends at x = 15 and this goal is at x = 25 behind rock, which gives the 10
      // in the answer.
      CHECK(contains(anna.line(cat("walk 25 ", low, " 34")), "the only way ends 10 short of it; no way leads back"));
      CHECK(contains(anna.line(line), "no way leads back from there"));
      // Two blocks and then one turn the drop into steps: feet go from -15 to -16, -17 and -18,
      // one node at a time, so the way also leads back.
      Meadow::cover({0, low, stairs + 1}, {0, low + 1, stairs + 1}, "default:stone");
      Meadow::cover({0, low, stairs + 2}, {0, low, stairs + 2}, "default:stone");
      SAME(anna.line(line), cat("at (0,", low - 0.5, ",30), facing 0 (north)"));
    }};

const Test pond_below_ice{
    "who is short of air in a pond comes up by the hole in the ice, and by the ice when a boat shuts that", [] {
      for (const bool has_boat : {false, true})
        for (const int health : {20, 10}) {
          Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
          Hand anna(game, "anna");
          anna.go({0, 8.5, -4}).wait(0.2);
          Meadow::cover({-6, 9, -6}, {16, 20, 6}, "air");  // where trees may stand
          // A basin of stone, filled with water and closed by ice at the height of the land. One
          // node of water in the ice, at x = 0, is the hole, and the boat goes into it in half of
          // the rounds.
          Meadow::cover({-2, -2, -2}, {14, 8, 2}, "default:stone");
          Meadow::cover({-1, -1, -1}, {13, 7, 1}, "default:water_source");
          Meadow::cover({-1, 8, -1}, {13, 8, 1}, "default:ice");
          set_node({0, 8, 0}, {"default:water_source"});
          if (has_boat)
            for (const char* line : {"give boats:boat", "place boat 0 8 0"}) anna.line(line);
          anna.line("give default:pick_steel");
          anna.line("slot pickaxe");
          // Set last before the dive, and tried both full and half, because the last comparison
          // needs to know what health she began with.
          anna.player().set_health(health);
          // Ten nodes east of the hole and well below the ice, so that she has to swim back under
          // it to get out.
          anna.go({10, 0, 0}).wait(0.2);
          const std::string told = anna.line("wait 60");
          // With the hole shut, the answer has to name the way through the ice itself, for which
          // she was given the pickaxe.
          if (has_boat) CHECK(contains(told, "turn up 90; dig breaks it"));
          else CHECK(contains(told, "and walk 0 0 leads up 1"));
          // Without the boat no walk is typed at all: waiting has to be enough to bring her to the
          // air.
          anna.line("wait 60");
          if (has_boat)
            for (const char* line : {"turn up 90", "dig"}) anna.line(line);
          for (int i = 0; i < 2; ++i) anna.line("wait 9");
          // Health may have grown but not sunk, so she must not have been hurt for want of air; 10
          // is a full breath.
          SAME(values(anna.player().health() >= health, anna.player().breath()), values(true, 10));
        }
    }};

const Test lower_floor{
    "who names a place a few steps away in a cave goes there also when it lies lower, and not up to the land", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 20, low = 9 - stairs;
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
      // Later rounds start one node further east and reach one deeper, so the floor falls in
      // steps: -11 at x = 0, -12 at x = 1 and -13 at x = 2 and 3.
      for (const int deep : {0, 1, 2}) Meadow::cover({deep, low - deep, 21}, {3, low + 3, 26}, "air");
      anna.go({0, low - 0.5, 22}).wait(0.2);
      anna.line("walk 2 24");
      SAME(anna.player().pos().y, low - 2.5);

      for (int away = 1; away <= 14; ++away) {
        // Falls by one node a step for eight steps and then stays level: at x = -10 the floor is
        // at -11 - 8 = -19.
        const int floor = low - std::min(away, 8);
        Meadow::cover({-away, floor - 1, 21}, {-away, floor - 1, 23}, "default:stone");  // over natural caves
        Meadow::cover({-away, floor, 21}, {-away, low + 3, 23}, "air");
      }
      anna.go({0, low - 0.5, 22}).wait(0.2);
      anna.line("walk -10 22");
      // Feet at -19.5 are just on the border between two nodes. The 0.1 lifts the point clearly
      // into the upper one, at -19, so that rounding can't choose the node below. Other tests do
      // this too.
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), (Pos{-10, low - 8, 22}));
    }};

const Test lava_in_floor{
    "whose way out of a tunnel leads over lava reads that, and not that the wall beside them is in the way", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 20, low = 9 - stairs;
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
      Meadow::cover({0, low, 21}, {0, low + 1, 26}, "air");
      // A pit across the whole width of the tunnel, with lava two below the floor at -13. The
      // stairs end to its south and she stands to its north, so the way out leads over it.
      Meadow::cover({0, low - 1, 23}, {0, low - 1, 23}, "air");
      Meadow::cover({0, low - 2, 23}, {0, low - 2, 23}, "default:lava_source");
      anna.go({0, low - 0.5, 24}).wait(0.2);
      // The near goal and the far one are both named with and without a height, since the answer
      // has to be the same for the four lines.
      for (const char* line : {"walk 0 22", "walk 0 0", "walk 0 9 0", "walk 0 -11 22"}) {
        const std::string told = anna.line(line);
        if (!contains(told, "Lava Source at (0,-13,23) is in the way")) SAME(told, "");
      }
    }};

const Test into_rock_beside_hall{
    "who names a place in the rock from a hall into which daylight falls goes near it below ground", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -11, begin = -30, end = 42;
      // A shaft one node wide and open at the top lets daylight fall onto the start. From there
      // two straight tunnels of 72 nodes, with a corner between them, lead towards the goal.
      Meadow::cover({begin, low, begin}, {begin, 8, begin}, "air");
      Meadow::cover({begin, low, begin}, {end, low + 1, begin}, "air");
      Meadow::cover({end, low, begin}, {end, low + 1, end}, "air");
      anna.go({begin, low - 0.5, begin}).wait(0.2);
      // The goal is four nodes into the rock behind the end of the second tunnel, so the nearest
      // place she can stand at is that end.
      anna.line(cat("walk ", end, " ", low, " ", end + 4));
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), (Pos{end, low, end}));
    }};

const Test behind_thin_wall{
    "who is kept from a cave by a thin wall reads that, and how long the way round is that doesn't lead back", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 27, far = 30, low = 9 - stairs;
      for (int i = 1; i <= stairs; ++i) {
        Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
        // The second stairs stop at step 24, in the node at -15. The cover below opens a space
        // with its floor at -18 behind them, which makes the drop of three.
        if (i < stairs - 2) Meadow::cover({far, 9 - i, i}, {far, 12 - i, i}, "air");
      }
      Meadow::cover({far, low, stairs - 2}, {far, low + 6, stairs}, "air");  // down a ledge of three
      // Starts at x = 3, so the rock at x = 1 and 2 is left as the thin wall between her and the
      // goal.
      Meadow::cover({3, low, stairs}, {far, low + 1, stairs}, "air");
      anna.go({0, low - 0.5, stairs}).wait(0.2);
      const std::string told = anna.line(cat("walk 3 ", low, " ", stairs));
      // The way round goes up 27 steps, 30 nodes over the land, down 27 and 27 back along the
      // gallery: about 111, so the text is cut after the first digit.
      CHECK(contains(told, "Stone at (1,-18,27) is in the way; the way round it is about 1"));
      CHECK(contains(told, " long, and none leads back: type it again"));
    }};

const Test step_far_aside{
    "who stands in their shelter is asked about the long way there, and not led far through caves to read of a step",
    [] {
      Game game(GameOptions{.game = "brenmoor", .seed = 5, .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -20, up = 29, aside = 24, far = -80;
      // Calls force_node for a node before it is set to air, so that digging works far from the
      // player too, in places that may not have been loaded yet.
      const auto dig = [](Pos corner, Pos other_corner) {
        for (int x = corner.x; x <= other_corner.x; ++x)
          for (int y = corner.y; y <= other_corner.y; ++y)
            for (int z = corner.z; z <= other_corner.z; ++z) {
              force_node({x, y, z});
              set_node({x, y, z}, {"air"});
            }
      };
      for (int i = 0; i <= up; ++i) {
        // Lifts the steps after the first by one: the floor goes from -20 at z = 0 to -18 at z =
        // 1, two nodes at once, which is too high to step. The stairs dug in the next lines have
        // no such gap.
        const int missing = i > 0;  // a block before the second step
        dig({0, low + i + missing, i}, {0, low + i + 4, i});
        dig({0, low + i, far - i}, {0, low + i + 3, far - i});
      }
      // These three tunnels lead round a block of rock: the start is 14 nodes from the gap in a
      // straight line, but 24 + 14 + 24 = 62 on foot.
      dig({0, low, 0}, {aside, low + 1, 0});
      dig({aside, low, -14}, {aside, low + 1, 0});
      dig({0, low, -14}, {aside, low + 1, -14});
      // Leads to the stairs that work. By them it is 66 nodes to their foot, 29 up and 141 back
      // over the land, about 236 together, hence the 2 in the expected text.
      dig({0, low, far}, {0, low + 1, -14});
      anna.go({0, low - 0.5, -14}).wait(0.2);
      const std::string
          told = anna.line("walk 0 9 32"),
          asked = "place a block before it, at (0,-20,0): turn down 90, and keys jump place builds under "
                  "you; the way round it is about 2";
      // Two things have to hold: the answer starts with the place where she began, so she wasn't
      // led off, and it contains both the block to place and the way round.
      SAME(told.starts_with("at (0,-20.5,-14)") && contains(told, asked) ? "" : told, "");
    }};

const Test mine_from_afar{
    "a walk from far away leads down the stairs of one's own mine, and doesn't end on the land above", [] {
      // Declared before the game, so it is destroyed after it; the game needs its world on disk
      // until it has ended, and again after the restart.
      const TestFolder folder;
      Game game(
          GameOptions{.game = "brenmoor", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      constexpr int far = 300, stairs = 30;
      for (int x = far; x <= far + stairs + 16; x += 16)
        for (const int y : {8, -8, -24}) force_node({x, y, 0});
      for (int i = 1; i <= stairs; ++i) Meadow::cover({far + i, 9 - i, 0}, {far + i, 12 - i, 0}, "air");
      // The restart comes after the digging, and she then joins 300 nodes away, so the walk has to
      // find stairs that nobody has been near since.
      anna.restart();
      anna.join("anna");
      anna.go({0, 8.5, 0}).wait(1);
      const std::string told = anna.line(cat("walk ", far + stairs, " ", 9 - stairs, " 0"));
      // Compares the answer up to its first closing bracket, which is the place alone; direction
      // and further remarks may differ.
      SAME(told.substr(0, told.find(')')), cat("at (", far + stairs, ",", 8.5 - stairs, ",0"));
    }};

const Test under_branch{
    "a walk to a place under low branches ends beside it, and not in the cave below", [] {
      Game game(GameOptions{.game = "brenmoor", .seed = 16180});
      Hand anna(game, "anna");
      anna.go({250, 23.5, 517}).wait(1);
      // The goal is (243,520), so ending at (244,519) means one node aside both ways, and the
      // height is one below the start.
      CHECK(contains(anna.line("walk 243 520"), "at (244,22.5,519)"));
    }};

const Test far_plug{
    "who names a place far off in their mine is led down to the block that shuts it, and reads which that is", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 40, low = 9 - stairs, end = 150, aside = 60;
      // Steps of 16, the edge of a map block, touch one node in a block after the other. Tests
      // with large buildings do so before they dig.
      for (int z = 0; z <= end; z += 16)
        for (int x = 0; x <= aside; x += 16)
          for (const int y : {low, 0}) force_node({x, y, z});
      Meadow::cover({-1, 9, -1}, {1, 20, 1}, "air");  // a tree, say
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
      // The gallery has three parts: east to x = 60, north to z = 150 and back west to the goal at
      // x = 0. The stone at x = 5 closes it just before the end, some 260 nodes of walking from
      // the start.
      Meadow::cover({0, low, stairs}, {aside, low + 1, stairs}, "air");
      Meadow::cover({aside, low, stairs}, {aside, low + 1, end}, "air");
      Meadow::cover({0, low, end}, {aside, low + 1, end}, "air");
      Meadow::cover({5, low, end}, {5, low + 1, end}, "default:stone");
      anna.go({0, 8.5, 0}).wait(0.2);
      // The plug is two nodes high; the lower one is expected, at the height of the feet. The text
      // ends after that height.
      const std::string told = anna.line(cat("walk 0 ", low, " ", end)), wanted = cat("Stone at (5,", low);
      if (!contains(told, wanted)) SAME(told, wanted);
    }};

const Test deep_lid{
    "who names a place far below their mine, to which they have closed the way, isn't led out of it and over the land",
    [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 40, high = 9 - stairs, deep = 220, low = high - deep, aside = 150;
      for (int x = 0; x <= aside; x += 16)
        for (int z = 0; z <= stairs + 16; z += 16)
          for (int y = low - 16; y <= 16; y += 16) force_node({x, y, z});
      Meadow::cover({-1, 9, -1}, {1, 20, 1}, "air");  // a tree, say
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
      Meadow::cover({0, high, stairs}, {8, high + 1, stairs}, "air");
      // The ladder goes 220 nodes down from the end of the short gallery at -31 to the deep one at
      // -251.
      for (int y = low; y < high; ++y) set_node({8, y, stairs}, {"default:ladder_wood", 3});
      Meadow::cover({9, low, stairs}, {aside, low + 1, stairs}, "air");
      // Replaces the upper eight nodes of the ladder, from -39 to -32, so it has to come after the
      // loop that hangs it.
      Meadow::cover({8, high - 8, stairs}, {8, high - 1, stairs}, "default:cobble");
      anna.go({2, high - 0.5, stairs}).wait(0.2);
      // She hasn't moved from x = 2: 150 - 2 = 148 nodes are left, and the goal at -251 is 220
      // below her -31.
      SAME(anna.line(cat("walk ", aside, " ", low, " ", stairs)),
          "at (2,-31.5,40), facing 270 (east); 148 left: you see no way that leads nearer; it lies 220 below you");
    }};

const Test own_way_down{
    "who has shut their own stairs reads that when they want down again, and not of a hole in some cave", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int wide = 48, stairs = 20, high = 9 - stairs, low = high - stairs;
      for (int x = 0; x <= wide; x += 16)
        for (int z = 0; z <= 2 * wide; z += 16)
          for (const int y : {low - 14, low, high, 0}) force_node({x, y, z});
      Meadow::cover({-2, low - 14, 0}, {wide + 2, 7, 2 * wide + 2}, "default:stone");  // no other caves
      Meadow::cover({-1, 9, -1}, {1, 20, 1}, "air");                                   // a tree, say
      for (int i = 1; i <= stairs; ++i) {
        // Three stairs are dug in one loop: from the land into the upper hall, from there her own
        // ones down to the lower hall at z = 48, and others at z = 30 that stand for a cave.
        Meadow::cover({0, 9 - i, i}, {0, 12 - i, i}, "air");
        Meadow::cover({i, high - i, wide}, {i, high + 3 - i, wide}, "air");
        Meadow::cover({wide - stairs + i, high - i, 30}, {wide - stairs + i, high + 3 - i, 30}, "air");  // a cave
      }
      Meadow::cover({wide, low, 30}, {wide, low + 1, wide}, "air");
      // A pit twelve deep in the passage from the cave's stairs to the lower hall. It gives that
      // other way a hole, which the last answer must not speak of.
      Meadow::cover({wide, low - 12, 38}, {wide, low - 1, 40}, "air");
      Meadow::cover({0, high, stairs}, {wide, high + 2, wide}, "air");
      Meadow::cover({stairs, low, wide}, {wide, low + 2, 2 * wide}, "air");
      anna.go({0, 8.5, 0}).wait(0.2);
      const std::string down = cat("walk ", wide, " ", low, " ", 2 * wide);
      // This walk has to succeed while her stairs are still open; it is the one time she goes down
      // them before they are shut.
      CHECK(contains(anna.line(down), "at (48,-31.5,96)"));
      anna.line(cat("walk 5 ", high - 5, " ", wide));
      anna.line("give default:cobble 4");
      // She stands on the fifth step and fills the sixth, whose four nodes reach from -17 to -14.
      // Being above the plug, she can still go up to the land afterwards.
      for (const int up : {0, 1, 2, 3}) anna.line(cat("place 6 ", high - 6 + up, " ", wide));
      anna.line("walk 0 0");
      // Feet on the fifth step are in the node at -16, so of the four cobblestones the one at that
      // height is in the way.
      CHECK(contains(anna.line(down), "Cobblestone at (6,-16,48) is in the way"));
    }};

const Test far_round{
    "who lacks one block in their stairs reads that, and isn't led far round through a cave", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -14, rows = 10, wide = 24, stairs = 9 - low, last = 2 * rows - 2, far = 200;
      for (int x = -32; x <= 32; x += 16)
        for (int z = -far; z <= last + stairs; z += 16)
          for (const int y : {-16, 0}) force_node({x, y, z});
      Meadow::cover({-stairs, low - 3, -3}, {wide + 3, 7, last + stairs}, "default:stone");
      for (int row = 0; row < rows; ++row) {  // the cave
        // Rows join in turn at the eastern and the western end, so the cave winds to and fro: ten
        // rows of 24 nodes and nine links of two make about 258 nodes up to the second stairs.
        const int end = row % 2 ? 0 : wide;
        Meadow::cover({0, low, 2 * row}, {wide, low + 1, 2 * row}, "air");
        if (row < rows - 1) Meadow::cover({end, low, 2 * row + 1}, {end, low + 1, 2 * row + 1}, "air");
      }
      for (int step = 0; step <= stairs; ++step) {
        // The comparison adds one from the first step on, so the floor rises from -14 to -12 at
        // once. The stairs in the next line, at the far end of the cave, rise by one a step.
        Meadow::cover({-step, low + step + (step > 0), 0}, {-step, low + step + 4, 0}, "air");
        Meadow::cover({0, low + step, last + step}, {0, low + step + 3, last + step}, "air");
      }
      anna.go({0, low - 0.5, 0}).wait(0.2);
      // Both goals lie to the south, whereas the cave comes out in the north, at z = 41. Nodes
      // were forced as far as z = -200, so the second goal is well beyond them.
      for (const int there : {-far, -2 * far}) {  // the second one nobody has seen yet
        const std::string told = anna.line(cat("walk 0 ", there));
        if (!contains(told, "the step onto Stone at (-1,-13,0) is too high; place a block before it")) SAME(told, "");
      }
    }};

const Test deep_plug{
    "who has shut their deep mine, at whose foot there is a hall, reads of the stone when they want down again", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int flights = 12, steps = 24, apart = 4, low = 9 - flights * steps, end = flights * apart, wide = 50;
      // Columns beyond the stairs, where the hall alone will be, start at low + 16 instead of 0,
      // which saves making rock up to the land over the hall.
      for (int x = -16; x <= end + wide + 16; x += 16)
        for (int z = -16; z <= wide + 16; z += 16)
          for (int y = x > end + 16 || z > steps + 16 ? low + 16 : 0; y >= low - 16; y -= 16) force_node({x, y, z});
      Meadow::cover({-3, low - 3, -3}, {end + 3, 7, steps + 3}, "default:stone");
      Meadow::cover({end + 1, low - 3, -3}, {end + wide + 3, low + 4, wide + 3}, "default:stone");
      Pos at{0, 9, 0};
      for (int flight = 0; flight < flights; ++flight) {
        for (int step = 0; step < steps; ++step) {
          // Flights run north and south in turn, one node down a step. Twelve of 24 steps lead
          // from 9 to -279, and the landings of four nodes between them shift the next flight
          // east.
          at = at + Pos{0, -1, flight % 2 ? -1 : 1};
          Meadow::cover(at, at.above(3), "air");
        }
        Meadow::cover(at, at + Pos{apart, 3, 0}, "air");
        at = at + Pos{apart, 0, 0};
      }
      Meadow::cover(at, at + Pos{wide, 1, wide}, "air");
      anna.go({0, 8.5, 0}).wait(0.2);
      const std::string down = cat("walk ", at.x + 9, " ", low, " 9");
      CHECK(contains(anna.line(down), cat("at (", at.x + 9, ",", low - 0.5, ",9)")));
      // She has to be back on the land before the stone is set, or the next walk would start below
      // it.
      anna.line("walk 0 9 0");
      // Fills the first step of the sixth flight. That flight leaves the landing at x = 20, z = 24
      // and height 9 - 5 * 24 = -111, so the stone at the height of her feet is the one at -111.
      Meadow::cover({20, -112, 23}, {20, -109, 23}, "default:stone");
      CHECK(contains(anna.line(down), "Stone at (20,-111,23) is in the way"));
    }};

const Test below_shut_house{
    "who stands at the bottom of their own shaft reads how to build their way up, though their house is shut", [] {
      constexpr int low = -12;
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      for (const int y : {low, 0, 9}) force_node({0, y, 0});
      Meadow::cover({-12, 9, -12}, {12, 20, 12}, "air");
      Meadow::cover({-2, 9, -2}, {2, 12, 2}, "default:stone");
      Meadow::cover({-1, 9, -1}, {1, 10, 1}, "air");
      Meadow::cover({2, 9, 0}, {2, 10, 0}, "air");
      anna.holds("doors:door_wood").go({5, 8.5, 0}).turn(90, 0).line("place door 2 9 0");
      // The shaft is outside the house, six nodes east of its doorway, so the shut house doesn't
      // matter for getting out of the shaft.
      Meadow::cover({8, low, 0}, {8, 8, 0}, "air");
      // "a door" is no node but a label: it contains "door", so the first round keeps the door
      // that was placed. The second round fills the doorway with wood.
      for (const char* shut_by : {"a door", "default:wood"}) {
        if (!contains(shut_by, "door")) Meadow::cover({2, 9, 0}, {2, 10, 0}, shut_by);
        anna.go({8, low - 0.5, 0}).wait(0.2);
        const std::string told = anna.line("walk 0 9 0");
        // From -12, 20 blocks lift her feet to the node at 8, from where one step leads onto the
        // land at 9.
        SAME(contains(told, cat("place 20 blocks before it, at (8,", low, ",0)")) ? "" : told, "");
      }
    }};

const Test long_gallery{
    "who names a place far along their own gallery goes there through it, and not by the ladder over the land", [] {
      constexpr int low = -30, far = 120;
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      for (int x = 0; x <= far; x += 16)
        for (const int y : {low, -16, 0, 9}) force_node({x, y, 0});
      Meadow::cover({-3, 9, -3}, {far + 3, 30, 3}, "air");  // no trees
      Meadow::cover({0, low, 0}, {far, low + 1, 0}, "air");
      for (int y = low; y <= 8; ++y) set_node({0, y, 0}, {"default:ladder_wood", 3});
      anna.go({1, low - 0.5, 0}).wait(0.2);
      // She first walks up and down the gallery, with the height given, and ends near the ladder.
      // The line that is tested then leaves the height out.
      for (const int x : {60, far, 60, 4}) anna.line(cat("walk ", x, " ", low, " 0"));
      const std::string told = anna.line(cat("walk ", far, " 0"));
      SAME(contains(told, "the land lies") ? "" : told, "");
      // The height shows that she stayed below. Only x is rounded, since she may stop a little
      // beside the middle of a node.
      SAME(values(anna.player().pos().y, std::lround(anna.player().pos().x)), values(low - 0.5, far));
    }};

const Test own_way_up{
    "who lacks a block high up in their own mine reads that, and isn't led home through strange caves", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int deep = 40, low = 8 - deep, aside = 30;
      for (int x = 0; x <= deep + 16; x += 16)
        for (int z = 0; z <= aside + 16; z += 16)
          for (const int y : {low, low + 16, 0}) force_node({x, y, z});
      Meadow::cover({-2, low - 3, -3}, {deep + 3, 7, aside + 3}, "default:stone");
      for (int i = 1; i <= deep; ++i)
        for (const int z : {0, aside}) Meadow::cover({i, 9 - i, z}, {i, 12 - i, z}, "air");
      // Joins the feet of both stairs. The other ones, at z = 30, are whole, so a way home through
      // them exists and must not be taken.
      Meadow::cover({deep, low + 1, 0}, {deep, low + 2, aside}, "air");  // to stairs where they have never been
      anna.go({0, 8.5, 0}).wait(0.2);
      CHECK(contains(anna.line(cat("walk ", deep, " ", low + 1, " 0")), cat("at (", deep)));
      // Takes away the block under the fifth step. Feet there sink from 4 to 3, and the next step
      // needs them at 5, two nodes up at once.
      set_node({5, 3, 0}, {"air"});
      const std::string told = anna.line("walk 0 9 0");
      if (!contains(told, "the step onto Stone at (4,4,0) is too high; place a block before it")) SAME(told, "");
    }};

const Test deep_shaft{
    "who has dug straight down far away from there is led below their shaft, and reads how high it is", [] {
      // One shaft of moderate depth and one that is very deep, to show that the answer doesn't
      // depend on how far away the land is.
      for (const int low : {-25, -240}) {
        Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
        Hand anna(game, "anna");
        constexpr int far = 40;
        for (int z = 0; z <= far; z += 16)
          for (int y = low; y < 16; y += 16) force_node({0, y, z});
        Meadow::cover({-3, low - 3, -3}, {3, 7, far + 3}, "default:stone");
        Meadow::cover({0, low, 0}, {0, 9, 0}, "air");
        // Two nodes wide, so that the fence two nodes from the start leaves room to pass at x = 1.
        Meadow::cover({0, low, 0}, {1, low + 1, far}, "air");
        Meadow::cover({0, low, far - 2}, {0, low + 1, far - 2}, "default:fence_wood");  // beside which one passes
        anna.go({0, low - 0.5, far}).wait(0.2);
        const std::string told = anna.line("walk 5 9 -40");
        // The pillar ends one step below the land: from -25 it takes 33 blocks and from -240 it
        // takes 248.
        if (!contains(told, cat("place ", 8 - low, " blocks before it, at (0,", low, ",0)"))) SAME(told, "");
      }
    }};

const Test fall_onto_slope{
    "who has fallen from the end of their stairs onto a slope in a cave reads how high a pillar leads back up", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int deep = 41, end = 9 - deep, low = end - 18, slope = 10, wide = 10;
      for (int x = 0; x <= deep + wide + 16; x += 16)
        for (int z = -16; z <= 16; z += 16)
          for (int y = low; y < 16; y += 16) force_node({x, y, z});
      Meadow::cover({-2, low - 3, -6}, {deep + wide + 3, 7, slope + 3}, "default:stone");
      for (int i = 1; i <= deep; ++i) Meadow::cover({i, 9 - i, 0}, {i, 12 - i, 0}, "air");
      for (int z = -3; z <= slope; ++z) {
        Meadow::cover({deep + 1, low, z}, {deep + wide, end + 3, z}, "air");
        // Builds terraces in the eastern part of the cave: ten nodes high up to z = 0, then one
        // lower with each node north, until the bottom is reached at z = 10. The four columns next
        // to the stairs stay free down to the bottom.
        if (z < slope)
          Meadow::cover({deep + 5, low, z}, {deep + wide, low + slope - std::max(z, 0) - 1, z}, "default:stone");
      }
      anna.go({0, 8.5, 0}).wait(0.2);
      // Walks her to the last step, turns her to the cave and holds the key for two seconds, so
      // that she goes over the edge by herself. The empty keys line lets go, and the last wait
      // lets her land.
      for (const std::string& line : {cat("walk ", deep, " ", end, " 0"), std::string("turn east"),
               std::string("keys up"), std::string("wait 2"), std::string("keys"), std::string("wait 1")})
        anna.line(line);
      const std::string told = anna.line("walk 0 9 0");
      // The last step is at -32 and the bottom at -50. Seventeen blocks lift her to -33, and one
      // step does the rest. To get to that place she first has to go down the terraces and round.
      if (!contains(told, cat("place 17 blocks before it, at (", deep + 1, ",", low, ",0)"))) SAME(told, "");
    }};

const Test round_in_mine{
    "who names a place behind the rock in their deep mine goes round to it below ground", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -41, far = 20, aside = 10;
      for (int z = 0; z <= far; z += 16)
        for (const int y : {low, low + 16}) force_node({0, y, z});
      Meadow::cover({-3, low - 3, -3}, {aside + 3, low + 6, far + 3}, "default:stone");
      for (const int x : {0, aside}) Meadow::cover({x, low, 0}, {x, low + 1, far}, "air");
      Meadow::cover({0, low, far}, {aside, low + 1, far}, "air");
      // The lava is below an open node right beside the start, so it is close to the way but not
      // on it and must not keep her from going.
      Meadow::cover({-1, low - 1, 0}, {-1, low - 1, 0}, "default:lava_source");  // beside the way
      Meadow::cover({-1, low, 0}, {-1, low, 0}, "air");
      anna.go({0, low - 0.5, 0}).wait(0.2);
      anna.line("walk 10 0");
      // The way round is 20 + 10 + 20 = 50 nodes, short enough to be taken at the first line,
      // unlike the 150 in the next test.
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), (Pos{aside, low, 0}));
    }};

const Test far_round_in_mine{
    "who names a place behind the rock in their deep mine is asked before a long way round below ground", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -201, far = 70, aside = 10;
      for (int z = 0; z <= far + 16; z += 16)
        for (const int y : {low, low + 16}) force_node({0, y, z});
      Meadow::cover({-3, low - 3, -3}, {aside + 3, low + 6, far + 3}, "default:stone");
      // The same shape as in the test before, but with 70 nodes along both sides: 70 + 10 + 70
      // gives the 150 of the question.
      for (const int x : {0, aside}) Meadow::cover({x, low, 0}, {x, low + 1, far}, "air");
      Meadow::cover({0, low, far}, {aside, low + 1, far}, "air");
      anna.go({0, low - 0.5, 0}).wait(0.2);
      const std::string told = anna.line("walk 10 0");
      const char* question = "the way there below ground is about 150 long: type it again to take it, and walk ";
      SAME(contains(told, question) ? "" : told, "");
      // The question must leave her where she is; the same line typed once more then counts as a
      // yes.
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), (Pos{0, low, 0}));
      anna.line("walk 10 0");
      SAME(node_at(anna.player().pos() + Vec{0, 0.1, 0}), (Pos{aside, low, 0}));
    }};

const Test shut_in_rock{
    "who is shut in somewhere in the rock reads which block to dig or to place, and what has to go from there", [] {
      // The lambdas capture nothing and so turn into plain function pointers. They dig when
      // called, because the game doesn't exist yet while the table is filled.
      const struct {
        void (*dig)();
        Pos feet;
        std::string wanted;
      } holes[] = {
          {[] {
             Meadow::cover({0, 2, 0}, {0, 3, 0}, "air");
           },
              {0, 2, 0}, "Stone at (0,4,0) is in the way"},
          {[] {
             Meadow::cover({-2, -9, 0}, {2, -3, 0}, "air");
             Meadow::cover({0, -9, 0}, {0, -6, 0}, "default:stone");  // their own pillar
           },
              {0, -5, 0}, "cuts stairs up from here"},
          {[] {
             for (int i = 0; i < 18; ++i) Meadow::cover({i, i - 9, 0}, {i, i - 6, 0}, "air");
             // Deepens the sixth column of the stairs, so the block that should carry its step is
             // missing at -5. The torch takes up that very place and has to go first.
             Meadow::cover({5, -8, 0}, {5, -5, 0}, "air");
             set_node({5, -5, 0}, {"default:torch", 1});
           },
              {0, -9, 0}, "a step is missing, at (5,-5,0), once Torch is gone from there"},
          {[] {
             Meadow::cover({0, -9, 0}, {0, 0, 0}, "air");
             // A passage that is level at -2 up to x = 8 and then climbs to the land. It opens
             // seven nodes above the foot of the shaft at -9, so a pillar of six and one step
             // reach it.
             for (int i = 1; i < 20; ++i)
               Meadow::cover({i, std::max(-2, i - 10), 0}, {i, std::max(0, i - 7), 0}, "air");
             set_node({8, -2, 0}, {"default:water_source"});  // which runs up to the edge
           },
              {0, -9, 0},
              "the step onto Stone at (1,-3,0) is too high; place 6 blocks before it, at (0,-9,0): turn down 90, and "
              "keys jump place builds under you; digging them away leads down again"},
      };
      for (const auto& hole : holes) {
        Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
        Hand anna(game, "anna");
        for (const int x : {0, 16, 32})
          for (const int y : {-16, 0}) force_node({x, y, 0});
        Meadow::cover({-5, -16, -5}, {20, 7, 5}, "default:stone");
        hole.dig();
        // The long wait lets the water in the last hole run to the edge of the shaft before she
        // asks.
        anna.go(hole.feet).wait(10);
        const std::string told = anna.line("walk 30 9 0");
        if (!contains(told, hole.wanted)) SAME(told, hole.wanted);
      }
    }};

const Test foot_of_waterfall{
    "who is out of breath at the foot of a waterfall steps out beside it", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0}).wait(0.2);
      Meadow::cover({-3, 9, -3}, {5, 40, 3}, "default:stone");
      Meadow::cover({0, 9, 0}, {0, 39, 0}, "air");
      // The side tunnel starts one node above the foot of the shaft, so stepping out of the water
      // also means stepping up.
      Meadow::cover({1, 10, 0}, {4, 12, 0}, "air");
      set_node({0, 39, 0}, {"default:water_source"});
      anna.wait(20);
      // Sneak is held to stay under water. The loop below ends when her breath is used up, so it
      // relies on the water having come down to her during the wait.
      anna.line("keys sneak");
      while (anna.player().breath() > 0) anna.wait(1);
      anna.line("keys");
      CHECK(contains(anna.line("walk 3 10 0"), "at (3,9.5,0)"));
    }};

const Test ladder_below_fall{
    "who climbs down their shaft sinks through the water that falls there, onto the ladder below it", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0}).wait(0.2);
      Meadow::cover({-3, 9, -3}, {3, 40, 3}, "default:stone");
      Meadow::cover({0, 9, 0}, {0, 40, 0}, "air");
      // Leaves a gap of 14 nodes in the ladder, from 20 to 33. The water is set at its top and
      // falls through it, and she starts above it at 36.
      for (int y = 9; y <= 40; ++y)
        if (y < 20 || y > 33) set_node({0, y, 0}, {"default:ladder_wood", 5});
      Meadow::cover({0, 20, 1}, {0, 33, 1}, "air");
      for (const int z : {0, 1}) set_node({0, 33, z}, {"default:water_source"});
      anna.go({0, 36, 0}).wait(20);
      SAME(anna.line("walk 0 9 0"), "at (0,8.6,0), facing 0 (north)");
    }};

const Test flush_hatch{
    "who has laid a hatch flush into the floor climbs out of their cellar once it is open, and reads of it before", [] {
      House house;
      const Pos cellar = house.floor - Pos{0, 4, 0}, hatch = house.floor - Pos{2, 1, 0};
      // Lays rock below the house up to two nodes under the floor. The cellar is cut into it, and
      // the ladder goes on through its ceiling to the hatch.
      Meadow::cover(house.floor - Pos{4, 6, 3}, house.floor + Pos{2, -2, 3}, "default:stone");
      Meadow::cover(cellar - Pos{2, 0, 0}, cellar + Pos{0, 1, 0}, "air");
      // Ends by comparing places, which works because the hatch is straight above the first rung:
      // x and z are the same.
      for (Pos rung = cellar - Pos{2, 0, 0}; rung != hatch; rung = rung.above())
        set_node(rung, {"default:ladder_wood", 3});
      set_node(hatch, {"doors:trapdoor"});
      house.anna.go(cellar).wait(0.2);
      CHECK(contains(house.walk(house.floor), cat("the closed Wooden Trapdoor at ", hatch, " is in the way")));
      // Opens the hatch with a bare place, so the walk before must have left her below it, facing
      // it. The next two walks then go through it up and down again.
      house.anna.line("place");
      CHECK(contains(house.walk(house.floor), House::at(house.floor)));
      CHECK(contains(house.walk(cellar), House::at(cellar)));
    }};

const Test off_the_step{
    "who leans over a step of their stairs, or jumps there, walks on down them", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int stairs = 30, low = 9 - stairs;
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, 9 - i, i}, {0, 11 - i, i}, "air");
      for (const char* key : {"up", "jump"}) {
        // The sixth step is at height 3, so she stands at 2.5, facing down the stairs. Going back
        // here gives both keys the same start.
        anna.go({0, 2.5, 6}).turn(0, 0).wait(0.2);
        // A short press takes her off the middle of the step, forward or into the air, and the
        // walk has to cope with wherever she is then.
        for (const std::string& line : {cat("keys ", key), std::string("wait 0.3"), std::string("keys")})
          anna.line(line);
        SAME(anna.line(cat("walk 0 ", low, " ", stairs)), cat("at (0,", low - 0.5, ",", stairs, "), facing 0 (north)"));
      }
    }};

const Test shut_ladder{
    "who hangs on a ladder below a block reads that it is in the way, and not of a drop beside them", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -52, stairs = 9 - low, far = 250;
      for (int z = 16; z >= -far - stairs; z -= 16)
        for (int y = 0; y >= low - 32; y -= 16) force_node({0, y, z});
      Meadow::cover({-10, low - 30, 1}, {10, low, 12}, "air");
      // Five rungs hang at the edge of a hall whose floor is 25 nodes below the lowest one. The
      // tunnel that leads out starts right beside the top of the ladder.
      for (int y = low - 5; y < low; ++y) set_node({0, y, 1}, {"default:ladder_wood", 5});
      Meadow::cover({0, low, -far}, {0, low + 1, 0}, "air");
      for (int i = 1; i <= stairs; ++i) Meadow::cover({0, low + i, -far - i}, {0, low + i + 3, -far - i}, "air");
      anna.go({0, low - 1.2, 1}).wait(0.2);
      // The roof over the ladder is at -51. To climb until her feet are in the tunnel at -52, her
      // head would need that node.
      const std::string told = anna.line(cat("walk 50 9 ", -far - stairs)), wanted = "Stone at (0,-51,1) is in the way";
      if (!contains(told, wanted)) SAME(told, wanted);
    }};

const Test dug_yard{
    "who comes back to their sunken yard and walks about there isn't told how to build their way out of it", [] {
      const TestFolder folder;
      Game game(
          GameOptions{.game = "brenmoor", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      constexpr int wide = 250;
      for (int x = 0; x <= wide; x += 16) force_node({x, 8, 0});
      Meadow::cover({-4, 7, -4}, {wide, 20, 4}, "air");
      // The yard is two nodes deeper than the land. This block, 250 nodes away, halves the height,
      // so the way out is very long but exists.
      Meadow::cover({wide, 7, 0}, {wide, 7, 0}, "default:stone");  // the only step that leads out
      anna.go({0, 6.5, 0}).wait(0.2);
      anna.restart();
      anna.join("anna");
      SAME(anna.line("walk 3 0"), "at (3,6.5,0), facing 270 (east)");
    }};

const Test far_round_in_cave{
    "who names a place close by in a deep cave is asked before a long way round leads there", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -60, far = 70;
      for (int z = 0; z <= far; z += 16) force_node({0, low, z});
      Meadow::cover({-3, low - 3, -3}, {7, low + 5, far + 3}, "default:stone");
      // Two tunnels with three nodes of rock between them, joined at the far end: 70 + 4 + 70 is
      // the 144 in the question.
      for (const int x : {0, 4}) Meadow::cover({x, low, 0}, {x, low + 1, far}, "air");
      Meadow::cover({0, low, far}, {4, low + 1, far}, "air");
      anna.go({0, low - 0.5, 0}).wait(0.2);
      CHECK(contains(anna.line("walk 4 0"), "about 144 long: type it again to take it"));
      CHECK(contains(anna.line("walk 4 0"), cat("at (4,", low - 0.5, ",0)")));
    }};

const Test agreed_way{
    "who has said yes to a long way isn't asked again after something else, unless it has grown longer", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Person anna(game);
      anna.hand().join("anna");
      constexpr int low = -60, far = 70, farther = 100;
      for (int z = 0; z <= farther; z += 16) force_node({0, low, z});
      Meadow::cover({-3, low - 3, -3}, {7, low + 5, farther + 3}, "default:stone");
      for (const int x : {0, 4}) Meadow::cover({x, low, 0}, {x, low + 1, farther}, "air");
      // Two links between the tunnels: the near one makes a way of 144 nodes, the far one of 204.
      // Closing the near one later makes the agreed way longer.
      for (const int z : {far, farther}) Meadow::cover({0, low, z}, {4, low + 1, z}, "air");
      const auto walk_from = [&](int z) {
        // Multiplying by 1.0 makes a double of z, since the braces don't allow a narrowing from
        // int. The keys line after it is the other thing typed between two walks.
        anna.hand().go({0, low - 0.5, z * 1.0}).wait(0.2);
        anna.line("keys");
        return anna.line("walk 4 0");
      };
      constexpr const char* question = "long: type it again";
      CHECK(contains(walk_from(0), question));
      CHECK(!contains(anna.line("walk 4 0"), question));
      // This walk isn't preceded by a question: the yes from the line before still has to count,
      // though she was put back and typed something else.
      CHECK(!contains(walk_from(0), question));
      SAME(node_at(anna.hand().player().pos() + Vec{0, 0.1, 0}), (Pos{4, low, 0}));
      Meadow::cover({2, low, far}, {2, low + 1, far}, "default:stone");
      CHECK(contains(walk_from(0), question));
    }};

const Test land_far_above{
    "who names a place ahead in their deep mine is asked before they climb all the stairs to the land", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      constexpr int low = -60, high = 9;
      for (int up = 0; up <= high - low; up += 16) force_node({0, low + up, up});
      Meadow::cover({-2, low - 2, -6}, {2, high - 2, high - low}, "default:stone");
      // Sixty-nine steps lead north up to the land, away from both goals, so the way there goes up
      // and then back over the land: about 140 nodes for the first and 166 for the second.
      for (int up = 0; up <= high - low; ++up) Meadow::cover({0, low + up, up}, {0, low + up + 3, up}, "air");
      for (const int ahead : {-2, -28}) {
        anna.go({0, low - 0.5, 0}).wait(0.2);
        const std::string walk = cat("walk 0 ", ahead);
        CHECK(contains(anna.line(walk), " long: type it again to take it"));
        // Asking must not move her, so the height is checked before the line is typed again.
        SAME(anna.player().pos().y, low - 0.5);
        CHECK(contains(anna.line(walk), cat("at (0,9.5,", ahead, ")")));
      }
    }};

const Test own_canal{
    "who names a place further on in their own canal goes along it, and doesn't climb out onto the land", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      Meadow::cover({-9, 9, -9}, {9, 20, 30}, "air");
      Meadow::cover({-1, 3, 0}, {1, 8, 30}, "air");
      // Six steps lead from the bottom of the canal up to the land. Without them the test would
      // prove little, as she couldn't climb out at all.
      for (int up = 0; up < 6; ++up) Meadow::cover({2 + up, 3 + up, 0}, {2 + up, 8, 0}, "air");
      anna.go({0, 2.5, 2}).wait(0.2);
      // The height was left out, so both the bottom of the canal and the land beside it would fit;
      // 2.5 shows that she stayed in it.
      SAME(anna.line("walk 0 20"), "at (0,2.5,20), facing 0 (north)");
    }};

const Test lava_before_tree{
    "who wants to a tree behind lava reads of the lava, and not of leaves behind their back", [] {
      Game game(GameOptions{.game = "brenmoor", .settings = {{"mg_name", "flat"}}});
      Hand anna(game, "anna");
      Meadow::cover({-12, 9, -12}, {12, 20, 12}, "air");
      Meadow::cover({-12, 8, -12}, {12, 8, 12}, "default:lava_source");
      // A strip of dirt in the lava, which ends at z = 0 just where she stands; so the next node
      // towards the tree is lava.
      Meadow::cover({-2, 8, -6}, {2, 8, 0}, "default:dirt");
      Meadow::cover({-1, 8, 5}, {1, 12, 7}, "default:leaves");
      // Four rows of leaves rise from behind her, one up and one nearer with each, until the last
      // hangs over her head at 12. They offer a way in the wrong direction that the answer must
      // not name.
      for (int up = 0; up < 4; ++up) Meadow::cover({0, 9 + up, up - 6}, {0, 9 + up, up - 3}, "default:leaves");
      anna.go({0, 8.5, 0}).wait(0.2);
      CHECK(contains(anna.line("walk 0 6"), "Lava Source at (0,8,1) is in the way"));
    }};

}  // namespace
}  // namespace brenmoor
