/*
 * Plays through coming into the world and back to life, mostly as a terminal player who places
 * beds, dies and presses the respawn button. The first tests build beds and anchors with little
 * room around them and check where the player then stands. The later ones let game time pass for
 * the search of the world's point and read its progress from the log, also across restarts and
 * with a fixed point in the settings. Positions of nodes are centres, while a player's are the
 * feet, hence the many halves.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "kyr_spawn/kyr_spawn.h"

namespace tarnwick::kyr_spawn {
namespace {

constexpr Pos bed{8, 9, 8};

const Test beds{
    "players come back beside their bed, wherever there is room", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(Vec(bed));
      const Player player = anna.player();
      // Asking isn't free of effects: it forgets the point when the bed is missing, which the end
      // of this test relies on.
      const auto home = [&] {
        const Place place = get_player_spawn_pos(player);
        return cat(place.pos, place.custom ? " own" : "");
      };
      SAME(home(), "(0,9,0)");
      // The second call returns false because the place is the same. There is no bed yet; choosing
      // doesn't ask for one.
      CHECK(set_spawn_pos(player, bed) && !set_spawn_pos(player, bed));
      SAME(meta(bed).text("player"), "anna");
      // The direction in which the head looks, the spot that is tried first, and the one beyond
      // the foot, which is fourth in the list. Both are turned with the bed: with the head to -x
      // they are (-1, 0, 0) and (2, 0, 0).
      struct Row {
        Vec head;
        Pos first;
        Pos other_end;
      };
      for (const Row& row : {Row{{0, 0, -1}, {0, 0, -1}, {0, 0, 2}}, {{0, 0, 1}, {0, 0, 1}, {0, 0, -2}},
               {{-1, 0, 0}, {-1, 0, 0}, {2, 0, 0}}, {{1, 0, 0}, {1, 0, 0}, {-2, 0, 0}}}) {
        set_node(bed, {"kyr_beds:bed_red_top", direction_facing(row.head)});
        SAME(home(), cat(bed + row.first, " own"));
        // The plate is no obstacle, but spots without one are tried before it, so the player has
        // to come out elsewhere.
        set_node(bed + row.first, {"corvels_pressureplates:pressure_plate_stone_off"});
        CHECK(home().ends_with(" own") && home() != cat(bed + row.first, " own"));
        // Walls in the bed on a square of five by five, the plate included, and leaves open just
        // the spot beyond the foot. Outside of the square the ground is free, so this spot still
        // leads on.
        for (int x = -2; x <= 2; ++x)
          for (int z = -2; z <= 2; ++z)
            if (const Pos at{x, 0, z}; at != Pos{0, 0, 0} && at != row.other_end)
              set_node(bed + at, {"kyr_core:stone"});
        SAME(home(), cat(bed + row.other_end, " own"));
        set_node(bed + row.other_end, {"kyr_core:stone"});
        // With all sides closed, the top of the bed remains, which is near the end of the list.
        SAME(home(), cat(bed.above(), " own"));
        for (int x = -2; x <= 2; ++x)
          for (int z = -2; z <= 2; ++z) set_node(bed + Pos{x, 0, z}, {"air"});
      }
      set_node(bed, {"air"});
      // Empties the messages so far, so that the next reading holds just the one about the lost
      // bed.
      anna.told();
      SAME(home(), "(0,9,0)");
      SAME(join(anna.told(), ""), "Your spawn bed was missing or blocked, and you had no charged respawn anchor!");
      SAME(get_bed_spawn_pos(player).custom, false);
    }};

const Test taken_along{
    "players find home to their bed from far away, until they take it along", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Looking towards +z, she puts the foot at z = 8 and the head at z = 9. Using the foot then
      // makes the head her home, which is why (8,9,9) is reported below.
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).holds("kyr_beds:bed_red_bottom").aim(bed.below(), {0, 1, 0}).place();
      anna.aim(bed).place();
      anna.go(Vec(bed) + Vec{0, -0.5, -9});
      CHECK(contains(anna.line("look"), "home is at (8,9,9)"));
      for (const char* name : {"bed", "home"}) {
        anna.go({150, 8.5, 8});
        // From this far away "walk bed" first asks back, and the same line again sets out; "walk
        // home" goes at once.
        if (std::string(name) == "bed") CHECK(contains(anna.line("walk bed"), "type it again to go there"));
        CHECK(contains(anna.line(cat("walk ", name)), "aims at Red Bed"));
      }
      // The point is still stored, but there is no bed at it any more, and so no home is told.
      for (const char* line : {"dig red bed", "walk back 9"}) anna.line(line);
      CHECK(!contains(anna.line("look"), "home is at"));
    }};

const Test anchors{
    "each return to an anchor costs a charge", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(Vec(bed));
      Player player = anna.player();
      set_spawn_pos(player, bed);
      set_node(bed, {"kyr_beds:respawn_anchor_charged_2"});
      // "here" is the top of the anchor: its centre is at 9, so the feet are at 9.5.
      const auto die = [&] {
        player.set_health(0);
        player.respawn();
        return cat("(8,9.5,8)" == cat(player.pos()) ? "here " : "away ", node_name(bed));
      };
      // Just asking for the place costs a charge too, so the anchor is set anew before the deaths
      // are counted.
      SAME(get_player_spawn_pos(player).pos, Vec(bed) + Vec{0, 0.5, 0});
      set_node(bed, {"kyr_beds:respawn_anchor_charged_2"});
      SAME(die(), "here kyr_beds:respawn_anchor_charged_1");
      // The last charge still brings the player here and leaves a plain anchor. The next death
      // finds no charge, leads away and clears the point.
      SAME(die(), "here kyr_beds:respawn_anchor");
      SAME(die(), "away kyr_beds:respawn_anchor");
      CHECK(player.meta().text("kyr_beds:spawn").empty());
    }};

// Dies there, and answers where it comes back to life.
Vec die_and_return(Hand& hand) {
  hand.player().set_health(0);
  // Time for the form of the dead to appear, since its button is pressed next; the second wait
  // lets the return take place.
  hand.wait(0.2);
  hand.press("respawn");
  hand.wait(0.5);
  return hand.player().pos();
}

const Test low_rooms{
    "who comes back at an anchor in a wall stands on the side from which they chose it", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}}});
      Hand anna(game, "anna");
      constexpr Pos anchor{8, -28980, 8};
      anna.go(Vec(anchor));
      for (int x = -2; x <= 2; ++x)
        for (int z = -2; z <= 2; ++z)
          for (int y = -1; y <= 2; ++y) {
            // The wall at x = 0 parts the room into two cells, each one node wide and two high.
            // The anchor sits in that wall with rock above it, so nobody can stand on top.
            const bool is_wall = std::abs(x) == 2 || x == 0 || std::abs(z) == 2 || y == -1 || y == 2;
            set_node(anchor + Pos{x, y, z}, {is_wall ? Name("kyr_nether:netherrack") : Name("air")});
          }
      set_node(anchor, {"kyr_beds:respawn_anchor_charged_4"});
      // Both sides in turn, so that a fixed preference for one of them would show. Four charges
      // are plenty for two deaths.
      for (const int side : {-1, 1}) {
        const Vec stood = Vec(anchor) + Vec{1.0 * side, -0.5, 0};
        anna.go(stood).aim(anchor).place();
        SAME(die_and_return(anna), stood);
      }
    }};

const Test raised{
    "who dies at home comes back beside their bed, also when it stands on a step below a low ceiling", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // The ceiling is three nodes above the floor's lowest free node. The bed stands on cobble
      // one node up, so beside it the floor is a level lower than the bed itself.
      for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z) set_node(bed + Pos{x, 3, z}, {"kyr_core:stone"});
      for (const int z : {0, 1}) set_node(bed + Pos{0, 0, z}, {"kyr_core:cobble"});
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).holds("kyr_beds:bed_red_bottom").aim(bed, {0, 1, 0}).place();
      anna.aim(bed.above()).place();
      const Vec back = die_and_return(anna);
      CHECK(can_stand(back) && distance(back, bed) < 4);
    }};

const Test from_outside{
    "who chose their bed through the open door comes back inside, also when the room is only two high", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).holds("kyr_beds:bed_red_bottom").aim(bed.below(), {0, 1, 0}).place();
      // The room is built around the finished bed: walls two nodes high, a roof right on them, and
      // a gap at x = 0, z = -3 as the door.
      for (int x = -2; x <= 2; ++x)
        for (int z = -3; z <= 3; ++z) {
          const bool is_wall = std::abs(x) == 2 || std::abs(z) == 3, is_door = x == 0 && z == -3;
          for (int y = 0; y < 2; ++y)
            if (is_wall && !is_door) set_node(bed + Pos{x, y, z}, {"kyr_core:stone"});
          set_node(bed + Pos{x, 2, z}, {"kyr_core:stone"});
        }
      // She stands one node outside of the door. That place is stored too, but it may be used only
      // when no spot beside the bed will do.
      anna.go(Vec(bed) + Vec{0, -0.5, -4}).aim(bed).place();
      const Vec back = die_and_return(anna) - Vec(bed);
      // Strictly inside of the walls, which are at 2 and 3 nodes from the foot.
      CHECK(std::abs(back.x) < 2 && std::abs(back.z) < 3);
    }};

const Test niche{
    "who dies at home comes back on the floor beside their bed, and not in a closed corner behind it", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).holds("kyr_beds:bed_red_bottom").aim(bed.below(), {0, 1, 0}).place();
      // Three stones, two high, close the node at either end of the bed. The one at the head would
      // be first in the list, but it leads nowhere.
      for (const int end : {-1, 2})  // before its foot and behind its head
        for (const Pos wall : {Pos{1, 0, end}, Pos{-1, 0, end}, Pos{0, 0, end < 0 ? end - 1 : end + 1}})
          for (const int y : {0, 1}) set_node(bed + wall + Pos{0, y, 0}, {"kyr_core:stone"});
      anna.go(Vec(bed) + Vec{2, -0.5, 0}).aim(bed).place();
      // One node to the side means along the bed; a corner at its ends would give 0.
      SAME(std::abs(std::lround(die_and_return(anna).x) - bed.x), 1);
    }};

const Test carpets{
    "who dies at home comes back beside their bed, also in a low room with carpets all over the floor", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      anna.go(Vec(bed) + Vec{0, -0.5, -2}).holds("kyr_beds:bed_red_bottom").aim(bed.below(), {0, 1, 0}).place();
      for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z) {
          const Pos at = bed + Pos{x, 0, z};
          // The bed's own two nodes are left out, or the carpet would replace it.
          if (!group(get_node(at), "bed")) set_node(at, {"kyr_wool:red_carpet"});
          // Leaves two nodes of height, of which the carpet takes a little. No node beside the bed
          // is plain air, so the feet must be set on top of a carpet.
          set_node(at.above(2), {"kyr_core:stone"});
        }
      anna.aim(bed).place();
      const Vec back = die_and_return(anna);
      CHECK(can_stand(back) && distance(back, bed) < 4);
    }};

const Test one_place{
    "the dead, their friends and newcomers come to the place where the first player began, whatever is built there",
    [] {
      struct World {
        const char* generator;
        std::uint64_t seed;
      };
      for (const World& world : {World{"v7", 15}, {"v7", 62051}, {"v7", 72025}, {"v6", 15}, {"flat", 813}}) {
        Game game({
            .game = "tarnwick",
            .seed = world.seed,
            .settings = {{"mg_name", world.generator}, {"active_block_range", "1"}, {"mobs_spawn", "false"}},
        });
        Hand anna(game, "anna");
        anna.wait(1);
        const Vec first = anna.player().pos();
        const Pos ground = node_at(first).below();
        const Node dug = get_node(ground);
        // In this world the ground is missing while the search runs, and it is put back
        // afterwards. The place must not wander off because of that.
        if (world.seed == 813) remove_node(ground);  // somebody digs there at once
        anna.wait(40, 0.5);
        set_node(ground, dug);
        const auto is_home = [&](Vec pos) {  // on the island a stream soon runs there
          return (can_stand(pos) || group(get_node(node_at(pos)), "water")) && distance(pos, first) < 3;
        };
        CHECK(is_home(die_and_return(anna)));
        Hand bert(game, "bert");
        bert.wait(1);
        CHECK(is_home(bert.player().pos()));
        // Buries the place under three stones. From now on the players have to come out close by,
        // within three nodes.
        for (int y = 0; y < 3; ++y) set_node(node_at(first).above(y), {"kyr_core:stone"});
        anna.go({900, 60, 900});
        // The first death is far away. Then 40 seconds pass at the place itself, time enough for
        // another check of the point, and the second must still lead there.
        for (int i = 0; i < 2; ++i) {
          CHECK(is_home(die_and_return(anna)));
          anna.wait(40, 0.5);
        }
      }
    }};

const Test bare_middle{
    "newcomers see a tree, though the middle of the world is bare far and wide", [] {
      for (const std::uint64_t seed : {2718, 9065}) {
        Game game({.game = "tarnwick", .seed = seed, .settings = {{"mg_name", "v7"}, {"active_block_range", "1"}}});
        Hand anna(game, "anna");
        CHECK(contains(anna.line("walk wood"), "Wood at"));
      }
    }};

// The lines of the search since the last time.
std::string searched() {
  // The prefix with its space is 12 characters long and is cut off, as is everything from " (" on,
  // since positions and details differ. A line without " (" is kept to its end.
  std::string lines;
  for (const LogLine& line : log_lines())
    if (line.level <= Level::action && line.text.starts_with("[kyr_spawn] "))
      lines += line.text.substr(12, line.text.find(" (") - 12) + "|";
  // Makes the next call begin where this one ended.
  clear_log();
  return lines;
}

const Test own_place{
    "the world finds a good place by itself, keeps it, and takes one nearby when it is spoilt", [] {
      // The world lies in a folder, so that the point found is still there after the restart.
      const TestFolder folder;
      Game game(GameOptions{
          .game = "tarnwick",
          .world = folder,
          .seed = 1,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      clear_log();
      // Before the search has run, this is the place given for the world.
      SAME(get_world_spawn_pos(), Vec{0, 9, 0});
      game.run(32, 1);
      const Vec spot = get_world_spawn_pos();
      SAME(searched(),
          "Failed to determine dynamic world spawn!|Suitable biomes found: 16|Started world spawn point search|"
          "Dynamic world spawn randomly determined to be|");
      const Pos feet = node_at(spot);
      // The point is that of the feet: air there, and soil below. Trees are looked for around the
      // middle of the world, not around the point.
      CHECK(group(get_node(feet.below()), "soil") && node_name(feet) == "air");
      CHECK(!find_nodes({-32, -10, -32}, {32, 200, 32}, {"group:tree"}).empty());

      game.restart();
      clear_log();
      Hand anna(game, "anna");
      anna.go(spot);
      game.run(62, 1);
      // Two rounds as long as the first one pass without a line: the stored point is checked, but
      // no search begins.
      SAME(searched(), "");
      SAME(get_world_spawn_pos(), spot);
      // Lava at the feet makes the point unsafe. The replacement has to be near, less than 9 nodes
      // away, and not somewhere new.
      set_node(feet, {"kyr_core:lava_source"});
      game.run(32, 1);
      SAME(searched(), "World spawn position isn't safe anymore:|");
      CHECK(get_world_spawn_pos() != spot && distance(get_world_spawn_pos(), spot) < 9);
    }};

const Test without_biomes{
    "who dies on flat land without biomes comes back to where all began", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}, {"active_block_range", "1"}},
      });
      Hand anna(game, "anna");
      const Vec start = anna.player().pos();
      anna.wait(60);
      anna.say("/kill");
      anna.wait(1);
      anna.line("press respawn");
      anna.wait(1);
      CHECK(anna.player().health() > 0 && distance(anna.player().pos(), start) < 2);
    }};

const Test felled_trees{
    "the place stays when the trees around it are felled", [] {
      Game game(GameOptions{.game = "tarnwick", .seed = 1, .pass_errors_on = true});
      Hand anna(game, "anna");
      game.run(32, 1);
      const Vec spot = get_world_spawn_pos();
      // Makes sure that the search did find a place, or the rest would prove nothing.
      CHECK(spot != Vec{0, 9, 0});
      anna.go(spot);
      constexpr Pos far{32, 32, 32};
      const std::vector<Pos> trunks = find_nodes(node_at(spot) - far, node_at(spot) + far, {"group:tree"});
      CHECK(!trunks.empty());
      // Trees may matter when a place is chosen, but not for keeping it: after another round the
      // point must be the same.
      for (const Pos trunk : trunks) remove_node(trunk);
      game.run(32, 1);
      SAME(get_world_spawn_pos(), spot);
    }};

const Test interrupted{
    "a search that a stop interrupts goes on after the next start", [] {
      const TestFolder folder;
      Game game(GameOptions{
          .game = "tarnwick",
          .world = folder,
          .seed = 1,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      module_storage("kyr_spawn").set("kyr_spawn_searched", 1);  // all that a search leaves that has found nothing yet
      game.restart();
      SAME(get_world_spawn_pos(), Vec{0, 9, 0});
      clear_log();
      game.run(35, 1);
      // It is enough that the search comes to its end; where it ends isn't compared.
      CHECK(contains(searched(), "determined to be"));
    }};

const Test fixed_place{
    "a fixed place is taken as it is", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"static_spawnpoint", "(5,10,6)"}},
          .pass_errors_on = true,
      });
      clear_log();
      game.run(32, 1);
      // The height stays 10 although the ground there ends at 8.5: get_world_spawn_pos doesn't
      // correct it, and no search is started.
      SAME(get_world_spawn_pos(), Vec{5, 10, 6});
      SAME(searched(), "");
    }};

const Test unlivable{
    "whoever comes back at a place that is fixed for all worlds lives there, wherever it lies in this one", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}}});
      Hand anna(game, "anna");
      anna.wait(1);
      // Where she began without a fixed place. Rows that expect this are those whose fixed place
      // can't be used at all.
      const Vec usual = anna.player().pos();
      constexpr Pos cave{8, -20, 8}, cellar{28, -20, 8};
      // Two closed rooms in the rock, five by five nodes wide and three high. They differ only in
      // the torch set below, so light decides which one is fit to live in.
      for (const Pos room : {cave, cellar}) {
        force_node(room);
        for (int x = -3; x <= 3; ++x)
          for (int z = -3; z <= 3; ++z)
            for (int y = -1; y <= 3; ++y) {
              const bool is_wall = std::abs(x) == 3 || std::abs(z) == 3 || y == -1 || y == 3;
              set_node(room + Pos{x, y, z}, {is_wall ? Name("kyr_core:stone") : Name("air")});
            }
      }
      // The torch stands in the middle, so the row for the cellar begins one node beside it.
      set_node(cellar, {"kyr_torches:torch"});
      force_node({-20, 8, 6});
      // Takes the place of a node of the ground, so that whoever drops straight down from (-20,
      // 12, 6) would land in it.
      set_node({-20, 8, 6}, {"kyr_core:lava_source"});
      const struct {
        const char* what;
        Vec fixed, back;
      } rows[] = {
          {"a little above the ground", {5, 12, 6}, {5, 8.5, 6}},
          {"high in the air", {5, 60, 6}, {5, 8.5, 6}},
          {"higher than any mountain", {5, 400, 6}, {5, 8.5, 6}},
          {"over lava", {-20, 12, 6}, {-20, 8.5, 6}},
          {"in a dark cave", Vec(cave) - Vec{0, 0.5, 0}, {8, 8.5, 8}},
          {"in the rock beside it", Vec(cave) - Vec{5, 0.5, 0}, {3, 8.5, 8}},
          {"in a cellar with a lamp", Vec(cellar) + Vec{1, -0.5, 1}, Vec(cellar) + Vec{1, -0.5, 1}},
          {"in the void below this land", {5, -200, 6}, {5, 8.5, 6}},
          {"in the void between two worlds", {5, -5000, 6}, usual},
          {"below the underworld", {5, -29500, 6}, usual},
          {"at the end of the world", {5, -31000, 6}, usual},
      };
      for (const auto& row : rows) {
        settings().set("static_spawnpoint", pos_text(row.fixed));
        clear_log();
        const Vec back = die_and_return(anna);
        anna.wait(6);
        const auto tells = [](const LogLine& line) { return contains(line.text, "static_spawnpoint"); };
        // The setting is named in the log once when its place is given up for the usual one, and
        // not at all when it was merely moved to the ground.
        CHECK(std::ranges::count_if(log_lines(), tells) == (row.back == usual ? 1 : 0));
        // Sideways some nodes are allowed, as for the way round the lava. Six seconds later she
        // must still have more than half of her health.
        CHECK(distance(back, row.back) < 8 && anna.player().health() > 10);
        // The height has to match exactly. The row's name is on both sides, so that a failure
        // tells which row it was.
        SAME(cat(row.what, " ", anna.player().pos().y), cat(row.what, " ", row.back.y));
      }
      settings().remove("static_spawnpoint");
    }};

const Test under_hill{
    "nobody begins under the hill that is heaped up for a building", [] {
      Game game(GameOptions{
          .game = "tarnwick", .seed = 15037304224311243751u, .settings = {{"mg_name", "v6"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      anna.wait(4);
      // Somebody stuck in the ground would have lost health within these four seconds.
      SAME(anna.player().health(), 20.0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_spawn
