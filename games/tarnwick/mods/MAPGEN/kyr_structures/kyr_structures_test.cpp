/*
 * Puts structures into running games and looks at the nodes, creatures and players there
 * afterwards. Some tests take a Site, which places a structure by name at one fixed point of a
 * meadow; others start a Game on flat land or with a fixed seed and send a Hand there, who may
 * call the building by chat command. Two tests read the schematic files themselves. Buildings and
 * what follows from them need game time, so the checks come after a wait or a run. Seeds and
 * coordinates belong together: a change to either, or to the land's generation, makes the place
 * meaningless.
 */
#include <filesystem>
#include "engine/base/files.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/play.h"
#include "testing/meadow.h"
#include "testing/ways.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
namespace {

// Tests with a flat Game of their own send their player here too, and the test of the crowd
// measures the tower's roof from this height, so a move affects more than the meadow.
const Pos at_site{8, 18, 8};

// Around the middle of the meadow, with all that was waiting to be generated.
struct Site : kyr_core::Meadow {
  // The fixed seed makes runs repeatable. The generator runs on between builds in the same Site,
  // so repeated calls can give different variants of a structure.
  Random random{5};
  // The answer is the one place_structure gave at once, though it is returned only after a wait in
  // which delayed work can finish. The name is looked up without a check, so it must be a
  // registered one.
  bool build(const char* name) {
    const bool stands = place_structure(at_site, registered_structures().at(name), random, 5);
    wait(3);
    return stands;
  }
  // The box reaches as far below the site as above it, here from y -42 to 78, so that shafts and
  // cellars are counted too. What earlier builds left in the same Site counts as well.
  int count(const Filters& nodes) { return count_nodes(at_site - Pos{30, 60, 30}, at_site + Pos{30, 60, 30}, nodes); }
  // Counts chests, not items: each one whose main list holds something adds one. A chest that is
  // missing and one that stayed empty therefore both lower the number.
  int filled() {
    int filled = 0;
    for (const Pos chest : find_nodes(at_site - Pos{30, 60, 30}, at_site + Pos{30, 60, 30},
             {"kyr_chests:chest_small", "kyr_chests:trapped_chest_small"}))
      filled += !inventory(chest).empty("main");
    return filled;
  }
};

const Test files{
    "schematics of buildings are made of nodes that exist", [] {
      Site site;
      int read = 0;
      for (const char* module : {"kyr_structures", "kyr_nether_fortresses", "kyr_portals", "kyr_villages"})
        for (const auto& file : std::filesystem::directory_iterator(cat(module_folder(module), "/schematics"))) {
          const auto schematic = read_schematic(file.path());
          CHECK(schematic);
          // A set names each missing node once per file, however many cells use it, and the
          // comparison with an empty text then prints them all in one failure.
          std::set<std::string> missing;
          for (const auto& cell : schematic->cells)
            if (!find_item(cell.name)) missing.insert(cell.name.str());
          SAME(join({missing.begin(), missing.end()}, " "), "");
          ++read;
        }
      // Without this the test would also pass if the folders held next to nothing.
      CHECK(read > 70);
    }};

// Builds the schematic on a floor of stone, then asks for each node that needs a hold whether it
// would fall, and for each chest whether an opaque node above keeps it shut.
void check_hold(const std::string& file, const Schematic& building, Pos site, Turn turn) {
  // A quarter turn swaps width and depth, so floor and search use the longer side both ways: a
  // building of 7 by 12 gets 12 by 12.
  const int side = std::max(building.size.x, building.size.z);
  const Pos high = site + Pos{side, building.size.y, side};
  // The site hangs in the air, so the lowest layer needs ground laid one node beneath it, or
  // whatever stands on the building's bottom would count as falling.
  for (int x = 0; x < side; ++x)
    for (int z = 0; z < side; ++z) set_node(site + Pos{x, -1, z}, {"kyr_core:stone"});
  place_schematic(site, building, {.turn = turn, .force = true});
  // Places are given relative to the site, as they lie in the turned building, and the turn is
  // named with them.
  const auto fail = [&](Name node, Pos pos, const char* why) {
    check_failed(__FILE__, __LINE__, cat(file, ", turn ", static_cast<int>(turn), ": ", node, " at ", pos - site, why));
  };
  for (const Pos pos : find_nodes(site, high,
           {"group:attached_node", "group:attached_node_facedir", "group:supported_node",
               "group:supported_node_facedir"})) {
    // The name is read before the check, so that the message can still tell it if the check takes
    // the node away.
    const Name node = node_name(pos);
    if (check_falling(pos)) fail(node, pos, " falls");
  }
  for (const Pos chest : find_nodes(site, high, {"group:container"})) {
    const Name node = node_name(chest);
    if (node.str().starts_with("kyr_chests:") && group(get_node(chest.above()), "opaque"))
      fail(node, chest, " is shut");
  }
}

const Test firm{
    "what hangs or stands in a building has a hold, however it is turned, and its chests can be opened", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "0"}}});
      // Four turns of a building share one chunk, 38 nodes apart, and the next file starts 80
      // further on. From -30, the second copy begins at 8 and, if 38 wide, ends at 45. A wider
      // building would run into its neighbour.
      constexpr int chunk = 80, quarter = 38;
      Pos corner{-30, 60, -30};  // in the air, in the corner of a chunk
      for (const char* module : {"kyr_structures", "kyr_nether_fortresses", "kyr_villages"})
        for (const std::string& file : files_in(cat(module_folder(module), "/schematics"))) {
          const auto building = read_schematic(cat(module_folder(module), "/schematics/", file));
          force_node(corner);
          // The turn also picks the quarter: 0 stays at the corner, 1 goes 38 along x, 2 goes 38
          // along z, and 3 goes both ways.
          for (const int turn : {0, 1, 2, 3})
            check_hold(file, *building, corner + Pos{turn % 2, 0, turn / 2} * quarter, static_cast<Turn>(turn));
          corner.x += chunk;
        }
    }};

const Test surprised{
    "who stands where a building comes to stand isn't walled in", [] {
      for (const char* name : {"desert_temple", "woodland_cabin", "igloo"}) {
        Site site;
        site.anna.go(Vec(at_site)).say(cat("/spawnstruct ", name));
        // Being stuck in a wall costs health bit by bit, so it is read only after some time. The
        // name stands on both sides of the comparison to show which building failed.
        site.wait(6);
        SAME(cat(name, ": ", site.anna.player().health()), cat(name, ": 20"));
      }
    }};

const Test surprised_animals{
    "animals that stand where an igloo comes to stand aren't walled in", [] {
      Site site;
      // Five steps each way, at -4, -2, 0, 2 and 4, make the 25 pigs that are expected below.
      for (int x = -4; x <= 4; x += 2)
        for (int z = -4; z <= 4; z += 2)
          site.anna.say(cat("/summon mobs_yrm:pig ", at_site.x + x, ",", at_site.y, ",", at_site.z + z));
      site.anna.go(Vec(at_site)).say("/spawnstruct igloo");
      site.wait(8, 0.1);
      const std::vector<Object> near = objects_near(at_site, 40);
      // A pig counts only with its full health of 10, so one that was hurt is missed just like one
      // that died. The wide radius still finds those that were moved out or walked off.
      SAME(std::ranges::count_if(near,
               [](Object object) {
                 const kyr_mobs::Mob* pig = kyr_mobs::mob_of(object);
                 return pig && pig->name == "mobs_yrm:pig" && pig->health == 10;
               }),
          25);
    }};

const Test arrival{
    "who comes into a cavern of the Nether isn't buried below a building that arises there a moment later", [] {
      Game game({
          .game = "tarnwick",
          .seed = 61004,
          .settings = {{"mobs_spawn", "false"}, {"active_block_range", "2"}},
      });
      Hand anna(game, "anna");
      constexpr Pos cavern{34, -28985, -126}, reach{4, 4, 4};
      force_node(cavern);
      anna.go(Vec(cavern)).wait(5, 0.1);
      // The box is 9 nodes each way, 729 in all, so more than 500 of air means that the cavern
      // around her is still mostly open.
      CHECK(count_nodes(cavern - reach, cavern + reach, {"air"}) > 500);
      SAME(anna.player().health(), 20.0);
    }};

const Test below{
    "a temple arises above whoever is brought into the ground there, and nobody stays in its cellars", [] {
      constexpr Pos temple{-5110, 10, 2436}, reach{9, 14, 9};
      Game game({.game = "tarnwick", .seed = 918, .settings = {{"active_block_range", "1"}}});
      Hand anna(game, "anna"), ben(game, "ben");
      ben.go(temple.above(5));
      anna.go(temple.below(8)).wait(1);
      // The TNT proves that the temple did arise here; without it the next check would also pass
      // on open land.
      CHECK(count_nodes(temple - reach, temple + reach, {"kyr_tnt:tnt"}) > 0);
      // Feet rest on the border between two nodes. Half a node more makes sure that the one he
      // stands in is taken, not the floor beneath.
      CHECK(leads_out(node_at(ben.player().pos() + Vec{0, 0.5, 0})));
    }};

const Test dry{
    "no brook runs through a tower or a temple at the foot of a hill, also from land that comes later", [] {
      for (const Pos building : {Pos{-36, 6, -560}, Pos{-2193, 12, -1693}}) {
        Game game({.game = "tarnwick", .seed = 61004, .settings = {{"active_block_range", "6"}}});
        Hand anna(game, "anna");
        anna.go(Vec(building)).wait(20);
        // Raised by 20 below, this spans from 2 nodes under the building to 22 above it. Only
        // flowing water is counted, since a source may be part of the land.
        const Pos reach{10, 2, 10};
        SAME(count_nodes(building - reach, building + reach.above(20), {"kyr_core:water_flowing"}), 0);
      }
    }};

const Test corners{
    "no corner of a temple hangs over the slope on which it stands", [] {
      Game game({.game = "tarnwick", .seed = 72019, .settings = {{"active_block_range", "3"}}});
      Hand anna(game, "anna");
      constexpr Pos low{718, 19, 2917}, high{735, 19, 2934};
      anna.go(Vec(high.above(10))).wait(5);
      // The layer is 18 by 18, 324 nodes, so more than 300 of sandstone show that the temple's
      // floor lies just here. Only then does the air in the layer beneath it tell anything about
      // overhanging corners.
      CHECK(count_nodes(low, high, {"group:sandstone"}) > 300);
      SAME(count_nodes(low.below(), high.below(), {"air"}), 25);  // the shaft
    }};

const Test lava{
    "no lava from a spring in the roof of its cave runs through a bulwark", [] {
      constexpr Pos fort{-415, -29012, 190}, reach{13, 0, 13};
      Game game({
          .game = "tarnwick",
          .seed = 72019,
          .settings = {{"only_peaceful_mobs", "true"}, {"enable_damage", "false"}, {"kyr_disabled_structures", ""}},
      });
      Hand anna(game, "anna");
      anna.go(Vec(fort)).wait(10);
      // Walls must be found first, or the count of zero lava would also hold where no bulwark
      // stands.
      CHECK(count_nodes(fort - reach, fort + reach.above(13), {"group:wall"}) > 0);
      SAME(count_nodes(fort - reach, fort + reach.above(13), {"kyr_nether:nether_lava_flowing"}), 0);
    }};

const Test fountain{
    "a player's own spring runs on when a temple is called beside it", [] {
      Site site;
      // The spring lies at y 21 and the dirt under it fills 18 to 20, so it is a small pillar with
      // water on top, close beside the place where the temple comes.
      const Pos spring = at_site + Pos{9, 3, 0};
      for (int y = 1; y <= 3; ++y) set_node(spring.below(y), {"kyr_core:dirt"});
      set_node(spring, {"kyr_core:water_source"});
      site.anna.go(Vec(at_site)).wait(5);
      site.anna.say("/spawnstruct desert_temple");
      site.anna.wait(3);
      SAME(node_name(spring), "kyr_core:water_source");
    }};

const Test neighbours{
    "what players have built and poured before the door of a temple stays when somebody calls that", [] {
      struct Row {
        const char* building;
        Name node;
        // Heights are counted from the node under the site, at y 8. From 1 to 3 makes a wall at y
        // 9 to 11, while -1 to 0 makes a pool sunk into y 7 and 8.
        int low, high;
        Name on_top{};
      };
      for (const Row& row : {Row{"desert_temple", "kyr_core:dirt", 1, 3, "kyr_core:water_source"},
               Row{"jungle_temple", "kyr_core:dirt", 1, 3, "kyr_core:water_source"},
               Row{"desert_temple", "kyr_core:tree", 1, 3}, Row{"desert_temple", "kyr_barrels:barrel_closed", 1, 2},
               Row{"desert_temple", "kyr_core:water_source", -1, 0}}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}}});
        Hand anna(game, "anna");
        constexpr Pos site{0, 9, 0};
        // On each of the four sides a strip of five nodes, from -2 to 2, lies 10 nodes from the
        // middle.
        constexpr int away = 10, wide = 2;
        anna.go(Vec(site)).wait(1);
        // Holds what is expected at each place. It is filled completely before any node is set,
        // and the same map serves for building and for comparing.
        std::map<Pos, Name> built;
        for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
          for (int i = -wide; i <= wide; ++i) {
            // Swapping x and z of the side gives the direction along the strip. For the side at x
            // 1 and i = 2 the foot lies 10 along x and 2 along z from the node under the site.
            const Pos foot = site.below() + side * away + Pos{side.z, 0, side.x} * i;
            for (int y = row.low; y <= row.high; ++y) built[foot.above(y)] = row.node;
            if (!row.on_top.empty()) built[foot.above(row.high + 1)] = row.on_top;
          }
        for (const auto& [pos, node] : built) set_node(pos, {node});
        anna.say(cat("/spawnstruct ", row.building));
        anna.wait(3);
        // Only places that were set are compared, so water that has run down beside a wall doesn't
        // matter, but a source that turned into something else does.
        for (const auto& [pos, node] : built)
          SAME(values(row.building, pos, node_name(pos)), values(row.building, pos, node));
      }
    }};

const Test fallen{
    "a fallen tree lies in high grass without gaps", [] {
      Site site;
      // Both corners have the same height, one below the site, so this lays a single layer of
      // ground. It is laid once, while the layers above are renewed in each round.
      site.cover(at_site - Pos{10, 1, 10}, at_site + Pos{10, -1, 10}, "kyr_core:dirt_with_grass");
      for (int i = 0; i < 10; ++i) {
        // Puts fresh grass over the last round's trunk at y 18, and the next line clears y 19,
        // where its mushrooms grew. Leftovers would otherwise be checked again.
        site.cover(at_site - Pos{10, 0, 10}, at_site + Pos{10, 0, 10}, "kyr_flowers:tallgrass");
        site.cover(at_site - Pos{10, -1, 10}, at_site + Pos{10, 1, 10}, "air");
        set_node(at_site - Pos{10, 0, 10}, {"kyr_core:birchtree"});
        CHECK(site.build("fallen_tree"));
        // Mushrooms show where the trunk should run: one with anything but a tree node beneath it
        // marks a gap.
        for (const Pos grown : find_nodes(at_site - Pos{10, 0, 10}, at_site + Pos{10, 1, 10}, {"group:mushroom"}))
          CHECK(group(get_node(grown.below()), "tree") > 0);
      }
    }};

const Test slope{
    "an igloo on a slope leaves the snow around it on the ground", [] {
      Game game({.game = "tarnwick", .seed = 2, .settings = {{"active_block_range", "1"}}});
      const Pos igloo{884, 24, 1112}, reach{20, 8, 20};  // where the land of this seed has one
      force_node(igloo);
      game.run(1);
      // More than 50 blocks of snow show that the igloo is there, so that the snow looked at next
      // is really the snow around it.
      CHECK(count_nodes(igloo - reach, igloo + reach, {"kyr_core:snowblock"}) > 50);
      // One layer of snow right on top of another would mean that the upper one was left without
      // ground.
      for (const Pos snow : find_nodes(igloo - reach, igloo + reach, {"kyr_core:snow"}))
        CHECK(node_name(snow.below()) != "kyr_core:snow");
    }};

const Test buildings{
    "buildings stand with their chests filled, and no water runs out of them", [] {
      struct Row {
        const char* name;
        Name made_of;
        // How many chests must have something in them, small ones and trapped ones together, as
        // filled() counts them.
        int chests;
      };
      // Stands for a number that differs between variants. It can't be a real count, and rows with
      // it skip the comparison.
      constexpr int some = -1;
      for (const Row& row : {Row{"desert_temple", "kyr_core:sandstone", 4}, Row{"jungle_temple", "kyr_core:vine", 2},
               Row{"witch_hut", "kyr_core:sprucewood", 0}, Row{"ruined_portal_overworld", "kyr_core:obsidian", 1},
               Row{"shipwreck", "kyr_core:sprucewood", some}, Row{"ocean_temple", "kyr_ocean:prismarine", 2},
               Row{"cold_ocean_ruins", "kyr_core:stonebrick", 1}, Row{"igloo", "kyr_core:snowblock", some},
               Row{"end_boat", "kyr_end:purpur_block", 2}, Row{"end_shipwreck", "kyr_itemframes:item_frame", 2}}) {
        // A new meadow for each row, since chests and water of the building before would be
        // counted along.
        Site site;
        CHECK(site.build(row.name));
        // A handful of nodes could be chance, so more than five of the building's material are
        // asked for. Item frames are few, and one is enough.
        CHECK(site.count({row.made_of}) > (row.made_of == "kyr_itemframes:item_frame" ? 0 : 5));
        if (row.chests != some) SAME(site.filled(), row.chests);
        // The search starts at the level of the site, not below it, so water that lies deeper is
        // left out and only sources at that level or above count.
        SAME(count_nodes(at_site - Pos{30, 0, 30}, at_site + Pos{30, 60, 30}, {"kyr_core:water_source"}), 0);
      }
    }};

const Test by_lake{
    "no lake runs into a jungle temple whose door lies deeper than its shore, and one gets out of it all the same", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}}});
      Hand anna(game, "anna");
      for (int i = 0; i < 10; ++i) {
        // Sites are 100 nodes apart, while lakes reach 16 and the counts 20 from the middle, so no
        // round sees another's water.
        const Pos site{100 * i, 9, 0}, reach{20, 20, 20};
        // Odd rounds bring the water two nodes closer to the temple than even ones.
        const int shore = i % 2 ? 8 : 10;
        anna.go(Vec(site)).wait(1);
        for (int x = -16; x <= 16; ++x)
          for (int z = -16; z <= 16; ++z) {
            // The greater distance tells on which square ring around the site a node lies, and the
            // lesser one how near it is to a corner. With x 12 and z 5 there is water four deep;
            // with x 12 and z 11 the ground stays dry, because 12 isn't more than 11 + 1.
            const int far = std::max(std::abs(x), std::abs(z)), near = std::min(std::abs(x), std::abs(z));
            for (int deep = 1; deep <= 4 && far >= shore && far > near + 1; ++deep)  // one leaves by the corners
              set_node(site + Pos{x, -deep, z}, {"kyr_core:water_source"});
          }
        anna.say("/spawnstruct jungle_temple");
        anna.wait(10);
        const int wet = count_nodes(site - reach, site + reach, {"kyr_core:water_flowing"});
        const std::vector<Pos> stairs = find_nodes(site - reach, site + reach, {"kyr_stairs:stair_cobble"});
        // The way out is tried from above the topmost cobble stair. The test for an empty list
        // must come first, as there would be no greatest element to look at.
        const bool leads = !stairs.empty() && leads_out(std::ranges::max_element(stairs, {}, &Pos::y)->above());
        // The round, the water and the way out are compared together, so that a failure shows all
        // three at once.
        SAME(values(i, wet, leads), values(i, 0, true));
      }
    }};

const Test trapped{
    "in the treasure room of a desert temple some plates always lie, and who steps onto one sets off the TNT", [] {
      for (int seed = 0; seed < 4; ++seed) {
        Site site;
        // Replaces the fixed generator of the Site, so that four different rooms are tried rather
        // than the same one four times.
        site.random = Random(seed);
        CHECK(site.build("desert_temple"));
        const auto plates = find_nodes(
            at_site - Pos{9, 30, 9}, at_site + Pos{9, 30, 9}, {"corvels_pressureplates:pressure_plate_stone_off"});
        // Compares texts so that a failure names the seed whose room had no plates.
        SAME(cat(seed, plates.empty() ? " harmless" : ""), cat(seed));
        if (plates.empty()) continue;
        // Lowers her feet almost to the bottom of the plate's node, so that she stands on the
        // plate at once.
        site.anna.go(Vec(plates.front()) - Vec{0, 0.4, 0});
        site.wait(6, 0.1);
        // No TNT may be left, and she must be dead as well: the one without the other could mean
        // that it never blew up or that it blew up elsewhere.
        SAME(site.count({"kyr_tnt:tnt"}), 0);
        CHECK(site.anna.player().health() <= 0);
      }
    }};

const Test portals{
    "ruined portals are old up to their tops", [] {
      Site site;
      int aged = 0;
      for (int i = 0; i < 8; ++i) {
        CHECK(site.build("ruined_portal_overworld"));
        // Starts one node above the site, so old stones in the ground don't count. The sum over
        // eight portals leaves room for single ones without any.
        aged += count_nodes(at_site + Pos{-9, 1, -9}, at_site + Pos{9, 9, 9}, {"kyr_core:crying_obsidian"});
      }
      CHECK(aged > 0);
    }};

const Test shrine{
    "the room with the way to the End has a frame that still lacks eyes, and a spawner", [] {
      Site site;
      for (int i = 0; i < 3; ++i) {
        CHECK(site.build("end_shrine"));
        // Frames with and without an eye are different nodes, so both together must make 12. The
        // exact number also has to hold after the second and third build in the same place, where
        // leftovers would add to it.
        SAME(site.count({"kyr_portals:end_portal_frame", "kyr_portals:end_portal_frame_eye"}), 12);
        CHECK(site.count({"kyr_portals:end_portal_frame"}) > 0);
        SAME(site.count({"kyr_mobspawners:spawner"}), 1);
      }
      SAME(registered_structures().at("end_shrine").static_pos.size(), 128u);
    }};

const Test garrison{
    "wither skeletons guard an outpost and its bridges", [] {
      Site site;
      CHECK(site.build("nether_outpost_with_bridges"));
      CHECK(std::ranges::count_if(all_entities(), [](Object object) {
        return object.is("mobs_yrm:witherskeleton");
      }) > 0);
    }};

const Test captive{
    "the golem of an outpost walks out of its cage once that is opened", [] {
      Site site;
      CHECK(site.build("pillager_outpost"));
      // Searches anew at each call, so that the last check sees where the golem is then.
      const auto golems = [] {
        std::vector<Object> found = all_entities();
        std::erase_if(found, [](Object object) { return !object.is("mobs_yrm:iron_golem"); });
        return found;
      };
      // There must be exactly one, since its place is taken as the cage's and the first one found
      // is measured again at the end.
      CHECK(golems().size() == 1);
      const Vec cage = golems()[0].pos();
      site.anna.holds("kyr_tools:axe_diamond").go(cage - Vec{0, 0, 3});
      for (int i = 0; i < 12; ++i) site.anna.line("dig fence");
      site.wait(60);
      CHECK(distance(golems()[0].pos(), cage) > 2);
    }};

const Test cages{
    "the golem's cage doesn't lie hidden in the hill beside its tower", [] {
      struct Row {
        std::uint64_t seed;
        Pos tower;
      };
      for (const Row& row : {Row{301, {1246, 5, -598}}, Row{66002, {-300, 94, 1319}}}) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"active_block_range", "1"}, {"kyr_disabled_structures", ""}},
        });
        force_node(row.tower);
        game.run(1);
        const Pos reach{12, 2, 12};
        // The buttons mark where the cage is. If none is found, at(0) fails instead of letting the
        // test pass.
        const auto buttons = find_nodes(row.tower - reach, row.tower + reach, {"corvels_button:button_stone_off"});
        // Looks at the node two steps from the button on the given side: it must be open, and a
        // way must lead out from there. One such side is enough, because the tower may be turned
        // in different ways.
        const auto is_seen_from = [&](Pos side) {
          const Pos before = buttons.at(0) + side * 2;
          return !def_at(before).walkable && leads_out(before, 12);
        };
        const std::array sides{Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}};
        SAME(values(row.tower, std::ranges::any_of(sides, is_seen_from)), values(row.tower, true));
      }
    }};

const Test bridges{
    "bridges of the underworld lead over its lava, wherever they stand on its bottom", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      const auto& vars = kyr_vars::vars();
      Random random{1};
      for (int i = 0; i < 4; ++i) {
        // The lowest place a bridge can stand on is the node right above the highest bedrock. The
        // bridges are 80 apart, and the search reaches only 20 to each side.
        const Pos bottom{80 * i, vars.mg_bedrock_nether_bottom_max + 1, 8};
        force_node(bottom);
        CHECK(place_structure(bottom, registered_structures().at("nether_bridge"), random, i));
        game.run(1);
        const Pos reach{20, 0, 20};
        const std::vector<Pos> decks =
            find_nodes(bottom - reach, bottom + reach.above(60), {"kyr_blackstone:blackstone_chiseled_polished"});
        CHECK(!decks.empty());
        // Every deck found has to lie above the highest lava, not just the topmost one, so a
        // single block that is too deep fails.
        for (const Pos deck : decks) CHECK(deck.y > vars.mg_lava_nether_max);
      }
    }};

const Test igloos{
    "a trapdoor in an igloo's floor opens to a ladder and two cells with a villager each, however it is turned", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "4"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      // Not every igloo has a cellar. Those without are skipped, so the number of those with one
      // is checked at the end, or twelve plain igloos would pass.
      int basements = 0;
      // Collects the directions of the trapdoors. More than two different ones are needed to show
      // that cellars fit under igloos turned in several ways.
      std::set<int> turns;
      for (int x = 0; x < 12; ++x) {
        const Pos site{24 * x, 9, 8};
        force_node(site);
        anna.go(Vec(site)).say("/spawnstruct igloo");
        anna.wait(3);
        // The box ends 9 nodes past the site and the next igloo comes after 24, so a trapdoor
        // found here belongs to this one.
        const std::vector<Pos> trapdoors = find_nodes(site - Pos{2, 3, 2}, site + Pos{9, 0, 9}, {"kyr_doors:trapdoor"});
        if (trapdoors.empty()) continue;
        ++basements;
        Pos pos = trapdoors[0];
        turns.insert(get_node(pos).byte);
        SAME(node_name(pos.above()), "air");
        // Steps off the trapdoor first, as that isn't a ladder, then follows the rungs down to the
        // first other node, which is the foot of the shaft. The villagers are looked for around
        // it.
        do --pos.y;
        while (node_name(pos) == "kyr_core:ladder");
        int villagers = 0, zombies = 0;
        for (const Object object : objects_near(Vec(pos), 12)) {
          villagers += object.is("mobs_yrm:villager");
          zombies += object.is("mobs_yrm:villager_zombie");
        }
        SAME(cat(villagers, " and ", zombies), "1 and 1");
      }
      CHECK(basements > 3);
      CHECK(turns.size() > 2);

      // They are still there for whoever comes back later.
      const auto count = [] {
        int count = 0;
        for (const Object object : all_entities()) count += object.is("mobs_yrm:villager_zombie");
        return count;
      };
      const int zombies = count();
      CHECK(zombies > 0);
      const Vec here = anna.player().pos();
      // At 400 nodes the cellars lie far outside the active range of 4 blocks of 16 nodes, so they
      // are put to sleep and must be woken again.
      anna.go(here + Vec{400, 0, 0});
      anna.wait(120, 0.5);
      anna.go(here);
      anna.wait(1);
      SAME(count(), zombies);
    }};

const Test ways_out{
    "igloos, jungle temples, outposts and mansions can be entered, also on slopes", [] {
      struct Row {
        std::uint64_t seed;
        Pos near;
        // A node that is part of the inside, from which the way out is tried.
        Name inside;
        const char* without = "mineshaft";  // other structures stand elsewhere then
      };
      for (const Row& row :
          {Row{5, {559, 20, 594}, "kyr_wool:white_carpet"}, Row{5, {497, 9, 874}, "kyr_wool:white_carpet"},
              Row{2, {-2927, 6, 5413}, "kyr_stairs:stair_cobble"}, Row{91, {155, 25, 96}, "kyr_torches:torch", ""},
              Row{91, {-207, 17, 359}, "kyr_torches:torch", ""}, Row{305, {57, 24, -104}, "kyr_wool:brown_carpet", ""},
              Row{417, {1746, 12, 968}, "kyr_wool:brown_carpet", ""}}) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"active_block_range", "1"}, {"kyr_disabled_structures", row.without}},
        });
        force_node(row.near);
        game.run(1);
        const std::vector<Pos> floor = find_nodes(row.near - Pos{12, 12, 12}, row.near + Pos{12, 12, 12}, {row.inside});
        CHECK(!floor.empty());
        if (floor.empty()) continue;
        // Starts above the topmost node of that kind, and so on the highest floor that has one. An
        // empty list has been left behind before.
        const Pos start = std::ranges::max_element(floor, {}, &Pos::y)->above();
        if (!leads_out(start)) check_failed(__FILE__, __LINE__, cat("no way out from ", start));
      }
    }};

const Test grounded{
    "a mansion whose ground reaches into land that comes later stands on earth", [] {
      Game game({
          .game = "tarnwick",
          .seed = 305,
          .settings = {{"active_block_range", "1"}, {"kyr_disabled_structures", ""}},
      });
      Hand anna(game, "anna");
      anna.go({57, 70, -104}).wait(3);
      // The layer is 27 by 27, 729 nodes, so more than 500 of deepslate show the mansion's own
      // ground. The five layers beneath hold 3645 nodes, of which fewer than 200 may be air.
      CHECK(count_nodes({44, 33, -117}, {70, 33, -91}, {"kyr_deepslate:deepslate"}) > 500);
      CHECK(count_nodes({44, 28, -117}, {70, 32, -91}, {"air"}) < 200);
    }};

const Test on_peak{
    "no outpost comes with a peak or a cliff, where it would stand on a high block of earth, but one does on a slope",
    [] {
      struct Row {
        std::uint64_t seed;
        Pos yard;
        bool stands;
      };
      // The last row, where an outpost does stand, shows that the search for stripped oak can find
      // one, so that the two others mean something.
      for (const Row& row :
          {Row{66002, {-273, 93, 952}, false}, Row{73001, {1046, 58, 350}, false}, Row{66002, {1034, 76, 115}, true}}) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"active_block_range", "1"}, {"kyr_disabled_structures", ""}},
        });
        Hand anna(game, "anna");
        anna.go(Vec(row.yard.above(30))).wait(3);
        const Pos reach{12, 12, 12};
        SAME(values(row.yard, count_nodes(row.yard - reach, row.yard + reach, {"kyr_core:stripped_oak"}) > 0),
            values(row.yard, row.stands));
      }
    }};

const Test called{
    "who calls a temple or a fortress into a slope around them gets out of it", [] {
      struct Row {
        const char* building;
        Vec place;
      };
      for (const Row& row : {Row{"desert_temple", {-600, 8, -350}}, Row{"nether_outpost", {150, -29027, -500}},
               Row{"nether_bulwark", {-150, -29020, -500}}}) {
        Game game({.game = "tarnwick", .seed = 91, .settings = {{"active_block_range", "1"}}});
        Hand anna(game, "anna");
        anna.go(row.place).wait(1);
        anna.say(cat("/spawnstruct ", row.building));
        anna.wait(3);
        const Pos start = node_at(anna.player().pos() + Vec{0, 0.5, 0});
        if (!leads_out(start)) check_failed(__FILE__, __LINE__, cat(row.building, ": no way out from ", start));
      }
    }};

const Test in_cellar{
    "what stands in a cellar where the way out of a called temple leads through lies there afterwards", [] {
      Game game({.game = "tarnwick", .seed = 91, .settings = {{"active_block_range", "2"}, {"mobs_spawn", "false"}}});
      Hand anna(game, "anna");
      anna.go({-600, 8, -350}).wait(1);
      const Pos kept{-614, 13, -350};
      // The block is put in the way after the land has come but before the temple is called. It
      // must give way, yet lie around as an item rather than vanish.
      set_node(kept, {"kyr_nether:netheriteblock"});
      anna.say("/spawnstruct desert_temple");
      anna.wait(3);
      SAME(node_name(kept).text(), "air");
      CHECK(anna.line("objects 30").find("Netherite Block") != std::string::npos);
    }};

const Test behind_tree{
    "who calls a mansion behind a tree walks out of its door and back", [] {
      Game game({.game = "tarnwick", .seed = 302, .settings = {{"active_block_range", "1"}, {"mobs_spawn", "false"}}});
      Hand anna(game, "anna");
      anna.go({60, 21.5, -120}).wait(3);
      anna.say("/spawnstruct woodland_cabin");
      anna.wait(3);
      // Feet stand half a node above a node's middle, which is why heights end in .5. The hall
      // lies one node higher than the ground outside, so the walk includes a step.
      constexpr Vec hall{53, 22.5, -117}, outside{42, 21.5, -117};
      anna.go(hall).line("walk 42 -117");
      CHECK(distance(anna.player().pos(), outside) < 1.5);
      // Puts her exactly outside again, so that the way back is tried from there wherever the
      // first walk ended.
      anna.go(outside).line("walk 53 23 -117");
      CHECK(distance(anna.player().pos(), hall) < 1.5);
    }};

const Test masters{
    "the evoker of a mansion waits there while its visitors are away for a while, as do a bulwark's brute and hoglins",
    [] {
      struct Row {
        std::uint64_t seed;
        const char* called;
        Vec place, away;
        std::vector<Name> masters;
      };
      const Row rows[] = {
          {5, "woodland_cabin", {0, 30, 0}, {70, 30, 30}, {"mobs_yrm:evoker"}},
          {69008, "", {262, -28970, -130}, {180, -28970, -160}, {"mobs_yrm:piglin_brute", "mobs_yrm:hoglin"}},
      };
      for (const Row& row : rows) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"active_block_range", "8"}, {"kyr_disabled_structures", ""}},
        });
        Hand anna(game, "anna");
        kyr_gamemode::set_gamemode(anna.player(), "creative");
        anna.go(row.place).wait(1);
        if (*row.called) anna.say(cat("/spawnstruct ", row.called));
        anna.wait(3);
        const auto count = [](Name mob) {
          return std::ranges::count_if(all_entities(), [mob](Object object) { return object.is(mob); });
        };
        std::vector<std::ptrdiff_t> before, after;
        for (const Name master : row.masters) before.push_back(count(master));
        // Each master must be there at the start, or none before and none after would count as
        // having waited.
        CHECK(std::ranges::count(before, 0) == 0);
        // The first place is about 76 nodes away and the second about 87, still within the active
        // range of 8 blocks, or 128 nodes. The creatures therefore go on living with nobody near.
        anna.go(row.away).wait(200);
        anna.go(row.place).wait(2);
        for (const Name master : row.masters) after.push_back(count(master));
        CHECK(after == before);
      }
    }};

const Test temple{
    "guardians come again to the temple that they have left, and their elder waits there", [] {
      Game game({
          .game = "tarnwick",
          .seed = 5,
          .settings = {{"active_block_range", "4"}, {"mobs_spawn", "true"}, {"enable_damage", "false"},
              {"kyr_disabled_structures", ""}},
      });
      Hand anna(game, "anna");
      const auto count = [](Name mob) {
        return std::ranges::count_if(all_entities(), [&](Object object) { return object.is(mob); });
      };
      const auto guardians = [&] { return count("mobs_yrm:guardian"); };
      anna.go(Vec{281, 10, 450});
      anna.wait(3);
      CHECK(guardians() > 0);
      anna.go(Vec{331, 50, 450});
      anna.wait(150, 0.5);
      anna.go(Vec{281, 10, 450});
      anna.wait(1);
      // Exactly one, so the elder has neither gone nor been added a second time on the return.
      SAME(count("mobs_yrm:guardian_elder"), 1);
      // Takes away those that are left, so that any guardian seen from here on must be a new one.
      for (Object object : all_entities()) object.remove();
      // Their return may take a while, so up to 20 waits are allowed, ending as soon as one is
      // there.
      for (int i = 0; i < 20 && !guardians(); ++i) anna.wait(60, 0.5);
      CHECK(guardians() > 0);
    }};

const Test felled{
    "no loose kelp floats around a wreck in new land, and no bamboo lies around a ruin", [] {
      struct Row {
        std::uint64_t seed;
        Pos building;
        Name grows;
      };
      for (const Row& row : {Row{2, {-232, -20, 349}, "group:kelp"}, Row{11, {213, 24, -116}, "kyr_bamboo:bamboo"}}) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"active_block_range", "3"}, {"kyr_disabled_structures", ""}},
        });
        Hand anna(game, "anna");
        anna.go(row.building).wait(4);
        // Many plants must grow here, or the lack of loose ones would say nothing.
        CHECK(count_nodes(row.building - Pos{30, 20, 30}, row.building + Pos{30, 20, 30}, {row.grows}) > 100);
        // Collects the items by name, so that a failure tells what lies around. Entities that
        // aren't dropped items have no such text and are passed over.
        std::string loose;
        for (const Object object : all_entities())
          if (const std::string* item = object[item_entity::itemstring];
              item && distance(object.pos(), row.building) < 30)
            loose += cat(*item, " ");
        SAME(loose, "");
      }
    }};

const Test chest_on_slope{
    "what stands on the slope where a called tower gets its ground stays, and a chest with all that is in it", [] {
      Game game({.game = "tarnwick", .seed = 9011, .settings = {{"active_block_range", "3"}}});
      Hand anna(game, "anna");
      const Pos chest{-42, 126, 63};
      anna.go(-40, 80).wait(3);
      anna.go(Vec(chest.above())).wait(0.2);
      set_node(chest, {"kyr_chests:chest_small"});
      anna.holds("kyr_core:diamond");
      // The chest is filled by a player's own actions, so its contents are those that a real chest
      // would hold.
      for (const char* line : {"aim chest", "place", "move diamond chest", "close"}) anna.line(line);
      const char* const built[] = {"kyr_torches:torch", "kyr_signs:standing_sign", "kyr_barrels:barrel_closed",
          "kyr_crafting_table:crafting_table", "kyr_core:glass"};
      const auto in_row = [&](auto each) {
        Pos place{-35, 126, 62};
        // The place moves by 2 before each use, so the five nodes stand at x -33, -31, -29, -27
        // and -25. Setting and checking share this walk and can't drift apart.
        for (const char* what : built) each(place = place + Pos{2, 0, 0}, what);
      };
      in_row([](Pos place, const char* what) {
        set_node(place.below(), {"kyr_core:dirt_with_grass"});
        set_node(place, {what});
      });
      anna.go(-40, 80).say("/spawnstruct pillager_outpost");
      anna.wait(4);
      in_row([](Pos place, const char* what) { SAME(node_name(place).text(), what); });
      SAME(anna.line("objects 60").find("Stick"), std::string::npos);  // of the leaves in its way
      SAME(node_name(chest).text(), "kyr_chests:chest_small");
      CHECK(inventory(chest).contains("main", ItemStack("kyr_core:diamond")));
    }};

const Test alone{
    "where creatures don't come by themselves, those of buildings don't either", [] {
      Site site;
      site.anna.say("/spawnstruct pillager_outpost");
      site.wait(3);
      // Clears away the crew that came with the building, so that a pillager counted later must
      // have come afterwards.
      for (Object object : all_entities()) object.remove();
      site.wait(180);
      SAME(std::ranges::count_if(all_entities(), [](Object object) { return object.is("mobs_yrm:pillager"); }), 0);
    }};

const Test crowd{
    "only as many pillagers or vindicators gather at their building as belong there, and none on its roof", [] {
      for (const char* building : {"pillager_outpost", "woodland_cabin"}) {
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}, {"mobs_spawn", "true"},
                {"enable_damage", "false"}},
        });
        Hand anna(game, "anna");
        anna.go(at_site).say(cat("/spawnstruct ", building));
        anna.wait(300);
        const auto crowd = std::ranges::count_if(all_entities(), [](Object object) {
          return object.is("mobs_yrm:pillager") || object.is("mobs_yrm:vindicator") || object.is("mobs_yrm:evoker");
        });
        CHECK(crowd > 3);
        CHECK(crowd < 10);
        // The lookout lies 21 nodes above the site. With 3 more for whoever stands on it the limit
        // is 18 + 21 + 3 = 42, and a pillager at that height or higher is on the roof.
        constexpr int lookout = 21, above = 3;
        for (const Object object : all_entities())
          if (object.is("mobs_yrm:pillager")) CHECK(object.pos().y < at_site.y + lookout + above);
      }
    }};

const Test full_tower{
    "a full tower of pillagers keeps no monsters away from the land around it", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}, {"mobs_spawn", "true"},
              {"enable_damage", "false"}, {"kyr_mob_cap_player", "4"}, {"time_speed", "0"}},
      });
      Hand anna(game, "anna");
      // Midnight stays, because time_speed is 0, so the dark that monsters need lasts through the
      // whole test.
      set_time_of_day(0);
      anna.go(at_site).say("/spawnstruct pillager_outpost");
      const auto comes = [] {
        return std::ranges::any_of(all_entities(), [](Object object) {
          return object.is("mobs_yrm:zombie") || object.is("mobs_yrm:skeleton") || object.is("mobs_yrm:spider");
        });
      };
      // Up to 60 waits of 10, cut short by the first monster, since it comes by chance.
      for (int i = 0; i < 60 && !comes(); ++i) anna.wait(10);
      CHECK(comes());
    }};

const Test too_many{
    "where a hundred pillagers have gathered, most of them are gone when one comes back", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "5"}, {"mobs_spawn", "true"},
              {"enable_damage", "false"}},
      });
      Hand anna(game, "anna");
      anna.go(at_site).say("/spawnstruct pillager_outpost");
      // Spreads them over 10 by 10 nodes so that no two share a place: number 37 stands 7 along x
      // and 3.7 along z.
      for (int i = 0; i < 100; ++i)
        add_entity(anna.player().pos() + Vec{1.0 * (i % 10), 1, i / 10.0}, "mobs_yrm:pillager");
      const auto pillagers = [] {
        return std::ranges::count_if(all_entities(), [](Object object) { return object.is("mobs_yrm:pillager"); });
      };
      anna.wait(120);
      CHECK(pillagers() > 90);  // nobody vanishes before one's eyes
      anna.go(at_site + Vec{400, 0, 0}).wait(60);
      anna.go(at_site).wait(5);
      // Both limits matter: the crowd must shrink, but the tower mustn't be left without its crew.
      CHECK(pillagers() > 5);
      CHECK(pillagers() < 30);
    }};

const Test beginners{
    "nobody comes into the world at a mansion or an outpost, nor back into it without a bed", [] {
      struct Row {
        std::uint64_t seed;
        const char *land, *place;
      };
      for (const Row& row : {Row{8, "v5", "in a mansion"}, Row{719, "carpathian", "before a mansion"},
               Row{1331, "v5", "before an outpost"}}) {
        Game game({
            .game = "tarnwick",
            .seed = row.seed,
            .settings = {{"mg_name", row.land}, {"active_block_range", "3"}, {"mobs_spawn", "true"}},
        });
        Hand anna(game, "anna");
        anna.wait(40);
        // Looks around the place where she is at the time of the call, so the same check serves
        // for her first arrival and for her return after death.
        const auto killers = [&] {
          const std::vector<Object> near = objects_near(anna.player().pos(), 40);
          return std::ranges::count_if(near, [](Object object) {
            return object.is("mobs_yrm:vindicator") || object.is("mobs_yrm:evoker") || object.is("mobs_yrm:pillager");
          });
        };
        SAME(cat(row.place, ": ", killers()), cat(row.place, ": 0"));
        anna.say("/kill");
        anna.wait(1);
        anna.line("press respawn");
        anna.wait(1);
        SAME(cat(row.place, ": ", killers()), cat(row.place, ": 0"));
        // Somebody new must arrive close to where she came back, which shows that both are sent to
        // the same start.
        Hand ben(game, "ben");
        CHECK(distance(ben.player().pos(), anna.player().pos()) < 20);
      }
    }};

const Test disabled{
    "structures and events that are switched off don't arise, whatever stands between their names", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"kyr_disabled_structures", "igloo, fossil"},
              {"kyr_disabled_events", "raid, zombie_siege"}},
      });
      Hand anna(game, "anna");
      set_privileges("anna", {"debug"});
      CHECK(!contains(anna.say("/spawnstruct fossil"), "placed"));
      CHECK(contains(anna.say("/event_start zombie_siege"), "doesn't exist"));
    }};

const Test geode{
    "a geode is a hollow ball of amethyst in a shell of calcite and basalt", [] {
      Site site;
      // Fills a cube of 19 nodes with stone, since a geode needs something around it to be
      // hollowed out of.
      site.cover(at_site - Pos{9, 9, 9}, at_site + Pos{9, 9, 9}, "kyr_core:stone");
      for (int i = 0; i < 4; ++i) CHECK(site.build("geode"));
      CHECK(site.count({"kyr_amethyst:amethyst_block"}) > 0 && site.count({"kyr_amethyst:calcite"}) > 5 &&
            site.count({"kyr_blackstone:basalt_smooth"}) > 5);
    }};

}  // namespace
}  // namespace tarnwick::kyr_structures
