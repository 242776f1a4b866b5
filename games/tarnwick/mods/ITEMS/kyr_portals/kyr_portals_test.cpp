/*
 * Plays through portals in small worlds: frames are lit and broken, players, mounts and pets go to
 * the other dimensions and come back, and gateways of the End are entered. Many tests start from
 * Gates, a fresh meadow with a player and a marked position; others make a world from a seed or an
 * empty one, where the ground itself matters. Travel takes time, so a test looks again and again,
 * up to a limit, until the player's dimension has changed, and compares afterwards. Where several
 * cases run in a loop, the case is often compared along with the result, so that a failure names
 * it.
 */
#include "engine/mapgen/mapgen.h"
#include "testing/flat_land.h"
#include "testing/meadow.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_portals/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// The frame stands in the plane of one z, with its lower corner at the marked position, so the
// inside begins at {1, 1, 0} from there.
struct Gates : kyr_core::Meadow {
  // Upright, with so many nodes inside.
  void frame(int wide, int high) {
    // The two columns take in the corners, and the sill and lintel fill what is between. With 2 by
    // 3 inside, the frame is 4 by 5 outside.
    cover(at, at + Pos{0, high + 1, 0}, obsidian);
    cover(at + Pos{wide + 1, 0, 0}, at + Pos{wide + 1, high + 1, 0}, obsidian);
    cover(at + Pos{1, 0, 0}, at + Pos{wide, 0, 0}, obsidian);
    cover(at + Pos{1, high + 1, 0}, at + Pos{wide, high + 1, 0}, obsidian);
  }
  // Counts in a field of 26 by 26, far larger than the frames used here, so portal nodes that
  // spilled out of a frame would show in the number.
  int lit() { return count_nodes(at, at + Pos{25, 25, 0}, {portal}); }
  int light() {
    light_nether_portal(at + Pos{1, 1, 0});
    return lit();
  }
};

const Test frames{
    "finished frames are lit, and go out as a whole", [] {
      Gates gates;
      const Pos at = gates.at;
      struct Row {
        int wide, high;
        bool lights;
      };
      // A frame one node wide stays dark although it is five high; the other two give 2 * 3 and 3
      // * 2 portal nodes.
      for (const Row& row : {Row{2, 3, true}, Row{3, 2, true}, Row{1, 5, false}}) {
        // Clears the frame and portal of the row before, which would otherwise stand in the way or
        // be counted. Nine by nine is enough for the largest frame, 5 by 7.
        gates.cover(at, at + Pos{8, 8, 0}, "air");
        gates.frame(row.wide, row.high);
        SAME(gates.light(), row.lights ? row.wide * row.high : 0);
      }
      gates.cover(at, at + Pos{8, 8, 0}, "air");
      gates.frame(2, 3);
      // The node at {2, 2, 0} is in the middle of the inside. The frame must not be lit around it,
      // and it must not be swept away by the attempt either.
      for (const Name in_the_way : {"kyr_torches:torch", "kyr_nether:magma"}) {
        set_node(at + Pos{2, 2, 0}, {in_the_way});
        SAME(values(gates.light(), node_name(at + Pos{2, 2, 0})), values(0, in_the_way));
        remove_node(at + Pos{2, 2, 0});
      }
      // Now lit as a player does it: she stands in front of the frame and strikes the upper face
      // of the sill.
      gates.anna.go(Vec(at) + Vec{1, 0.5, 1.5})
          .slot(1)
          .holds("kyr_fire:flint_and_steel")
          .aim(at + Pos{1, 0, 0}, {0, 1, 0})
          .place();
      SAME(gates.lit(), 6);
      // The exit is known by the lowest portal node, and it has to be forgotten once the portal is
      // out, or travellers would be sent to an empty frame.
      CHECK(find_exit(Vec(at), 10, 10) == at + Pos{1, 1, 0});
      // One node of the lintel, which is at height 4 when the inside is 3 high. Its loss puts out
      // the six portal nodes together.
      remove_node(at + Pos{2, 4, 0});
      SAME(gates.lit(), 0);
      CHECK(!find_exit(Vec(at), 10, 10));

      gates.frame(2, 3);
      SAME(gates.light(), 6);
      set_node(at + Pos{1, 2, 0}, {"kyr_core:water_source"});  // as a dispenser pours it
      // The rest of the portal is gone, but the water that put it out is still there.
      SAME(cat(gates.lit(), " ", node_name(at + Pos{1, 2, 0})), "0 kyr_core:water_source");
    }};

// The world is kept in a folder, so that restarts between the rounds show what was saved with it
// and not just what was in memory.
const Test rebuilt{
    "a portal is built into an old frame, and its exits are kept once", [] {
      const TestFolder folder;
      Game game(flat_land(folder));
      const Pos corner{4, 20, 4};
      for (int i = 0; i < 3; ++i) {
        // After a restart the place may not be loaded, and nodes can be set and counted only where
        // it is.
        force_node(corner);
        // The facing is fixed so that each round builds into the frame left by the one before. A
        // turned one would leave a second frame, and other nodes would be counted.
        build_nether_portal(corner, {.facing = 0});
        SAME(count_nodes(corner, corner + Pos{3, 4, 3}, {portal}), 6);
        remove_node(corner + Pos{1, 1, 1});
        game.restart();
      }
      // Three buildings at one place have left one key. If each had added its own, there would be
      // three.
      SAME(deserialize(module_storage("kyr_portals").text("nether_exits_keys")).size(), 1);
    }};

// Names of the dropped items within 10 nodes. Other objects, such as players and animals, have no
// itemstring and are passed over.
std::vector<Name> lying_around(Pos pos) {
  std::vector<Name> items;
  for (const Object object : objects_near(Vec(pos), 10))
    if (const std::string* item = object[item_entity::itemstring]) items.push_back(ItemStack::read(*item).name);
  return items;
}

const Test clean{
    "the land in whose place a portal comes doesn't lie in it, but what was worth something there does", [] {
      // The seed matters: the test needs natural rock with some ore in it at this place.
      Game rock({.game = "tarnwick", .seed = 61004, .settings = {{"active_block_range", "1"}}});
      Hand anna(rock, "anna");
      constexpr Pos deep{8, -55, -40};
      anna.go(Vec(deep.above(3)));
      // Makes sure that there is rock where the portal will come. In open air the checks below
      // would show nothing about it.
      CHECK(count_nodes(deep, deep + Pos{1, 2, 0}, {"kyr_core:andesite", "kyr_deepslate:deepslate"}) > 0);
      anna.say(cat("/spawnportal ", deep.x, " ", deep.y, " ", deep.z));
      SAME(node_name(deep), portal);
      anna.wait(0.5);
      const std::vector<Name> ores = lying_around(deep);
      CHECK(!ores.empty());
      // Plain rock is in the group building_block and must be gone without a trace, while what is
      // left of the ores lies there. The item is on both sides of the comparison only to be named
      // when it fails.
      for (const Name item : ores) SAME(values(item, item_def(item).groups["building_block"]), values(item, 0));
    }};

const Test worth{
    "what people build with lies there when a portal comes in its place", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Pos at{8, 9, 8};
      // For each of these nodes a solid block of 9 by 4 by 5 is set up, 180 nodes in all, and the
      // portal is called into the middle of it.
      for (const Name wall :
          {"kyr_core:stone_with_diamond", "kyr_nether:glowstone", "kyr_colorblocks:hardened_clay_red"}) {
        anna.go(Vec(at) + Vec{0, 0, -6});
        for (int x = -4; x <= 4; ++x)
          for (int z = -2; z <= 2; ++z)
            for (int y = 0; y <= 3; ++y) set_node(at + Pos{x, y, z}, {wall});
        anna.say(cat("/spawnportal ", at.x, " ", at.y, " ", at.z));
        anna.wait(0.5);
        // More than ten items must lie there, so a wall isn't destroyed unseen as plain rock is in
        // the test above.
        SAME(values(wall, node_name(at), lying_around(at).size() > 10), values(wall, portal, true));
        // Thirty further on, since lying_around looks 10 nodes far and must not count what the
        // last wall left.
        at.x += 30;
      }
    }};

const Test crowd{
    "whoever stands where a portal is built is beside it or in it, not in its frame", [] {
      Gates gates;
      const Object cow = add_entity(Vec(gates.at) + Vec{0, -0.5, 0.2}, "mobs_yrm:cow");
      // Told to stand, the cow can't stroll away from the place before the portal comes.
      kyr_mobs::mob_of(cow)->order = "stand";
      // Four places in a row, from one node before the called position to two behind it, so that
      // she stands now where the frame will be, now where the inside will be.
      for (int x = -1; x <= 2; ++x) {
        gates.anna.go(Vec(gates.at) + Vec{double(x), -0.5, 0});
        SAME(gates.anna.say(cat("/spawnportal ", gates.at.x, " ", gates.at.y, " ", gates.at.z)), "Spawned!");
        CHECK(has_place(gates.anna.player().pos()));
      }
      // Half a node above the feet is the node with the lower part of the body. It and the one
      // above it must both be free of the frame.
      const Pos body = node_at(cow.pos() + Vec{0, 0.5, 0});
      CHECK(node_name(body) != obsidian && node_name(body.above()) != obsidian);
    }};

const Test mapping{
    "positions lead to the other dimension and back", [] {
      Gates gates;
      // Across, eight nodes count as one, rounded down: 803 / 8 gives 100, and -801 / 8 gives
      // -101. Back again it is 100 * 8 = 800 and -101 * 8 = -808, so the way back leads near the
      // start, not exactly to it.
      for (const auto& [from, to] : {std::pair{Vec{803, 20, -801}, Vec{100, -28983, -101}},
               {Vec{100, -28983, -101}, Vec{800, 20, -808}}, {Vec{0, 90, 0}, Vec{0, -28943, 0}}})
        SAME(*get_target(from), to);
      // -3864 * 8 is -30912, for which there must be no answer.
      CHECK(!get_target({-3864, -28983, 0}));
    }};

const Test travel{
    "who stands in a portal comes to the underworld, where one is built, and back again", [] {
      Gates gates;
      Hand& anna = gates.anna;
      gates.frame(2, 3);
      gates.light();
      // Between the two inner columns, with the feet on the upper face of the sill.
      const Vec inside = Vec(gates.at) + Vec{1, 0.5, 0};
      anna.go(inside);
      // Ends as soon as she has arrived, and after 40 rounds at the latest, so a portal that
      // doesn't work fails the check below instead of hanging the test.
      for (int i = 0; i < 40 && kyr_worlds::pos_to_dimension(anna.player().pos()) != "nether"; ++i) gates.wait(1);
      SAME(kyr_worlds::pos_to_dimension(anna.player().pos()).text(), "nether");
      // She comes out in a portal node, so one was built for her on the other side.
      SAME(node_name(node_at(anna.player().pos())).text(), portal.text());
      // She does nothing but stay where she is, and the portal there takes her back after a while.
      for (int i = 0; i < 40 && kyr_worlds::pos_to_dimension(anna.player().pos()) == "nether"; ++i) gates.wait(1);
      // Less than 3 nodes from the start means that she came back to her own portal and that no
      // second one was built farther off.
      CHECK(distance(anna.player().pos(), inside) < 3);
    }};

const Test springs{
    "no lava runs down to the portal through which somebody has just come, nor lies a step beside it", [] {
      struct Row {
        int seed;
        Pos first;
      };
      // Three worlds, each with a place from which the way leads to a different spot of the
      // underworld.
      for (const Row& row : {Row{31415, {-861, 5, 11}}, Row{66003, {-3406, 9, 1056}}, Row{9012, {-2206, -40, 482}}}) {
        Game game(GameOptions{.game = "tarnwick", .seed = row.seed});
        Hand anna(game, "anna");
        anna.go(Vec(row.first));
        SAME(anna.say(cat("/spawnportal ", row.first.x, " ", row.first.y, " ", row.first.z)), "Spawned!");
        anna.go(Vec(row.first) - Vec{0, 0.5, 0});
        const auto where = [&] { return kyr_worlds::pos_to_dimension(anna.player().pos()); };
        for (int i = 0; i < 200 && where() != "nether"; ++i) anna.wait(0.1);
        const Vec exit = anna.player().pos(), wide{3, 1, 3};
        // One step out of the portal, since she would be carried back if she stayed in it. The 30
        // seconds give lava nearby the time to flow up to her.
        anna.go(exit + Vec{1, 0, 1}).wait(30);
        SAME(values(row.first, where(), anna.player().health()), values(row.first, "nether", 20));
        // The box is 7 by 3 by 7 around the exit. Full health alone wouldn't tell of lava that
        // lies close by without having touched her.
        SAME(count_nodes(node_at(exit - wide), node_at(exit + wide), {"group:lava"}), 0);
      }
    }};

const Test company{
    "a pig that is led through a portal lives on in the depths of the underworld", [] {
      Gates gates;
      Hand& anna = gates.anna;
      gates.frame(2, 3);
      gates.light();
      const Vec inside = Vec(gates.at) + Vec{1, 0.5, 0};
      const Object pig = add_entity(inside, "mobs_yrm:pig");
      kyr_mobs::mob_of(pig)->order = "stand";
      anna.go(inside);
      const auto arrived = [](Object object) { return kyr_worlds::pos_to_dimension(object.pos()) == "nether"; };
      // Both must have arrived, as the player and the pig needn't do so at the same moment.
      for (int i = 0; i < 40 && !(arrived(anna.player()) && arrived(pig)); ++i) gates.wait(1);
      CHECK(arrived(anna.player()) && arrived(pig));
      const Pos aside = node_at(anna.player().pos()) + Pos{0, 0, 4};
      // A room of 3 by 3 by 3 is cleared four nodes beside the portal and given a floor, so that
      // she can wait outside it whatever the land there is like.
      gates.cover(aside - Pos{1, 0, 1}, aside + Pos{1, 2, 1}, "air");
      gates.cover(aside - Pos{1, 1, 1}, aside + Pos{1, -1, 1}, obsidian);
      anna.go(Vec(aside) - Vec{0, 0.5, 0});
      // Long enough for the pig to be carried back or to come to harm, now that it is without
      // company.
      gates.wait(15.5, 0.1);
      CHECK(pig && kyr_mobs::mob_of(pig)->health > 0);
      SAME(arrived(pig), true);
    }};

const Test pets{
    "pets go through a portal with their owner, and neither before them nor back alone", [] {
      Gates gates;
      Hand& anna = gates.anna;
      gates.frame(2, 3);
      gates.light();
      const Vec inside = Vec(gates.at) + Vec{1, 0.5, 0};
      // One cat in the portal and one five nodes behind it; the owner will stand between them.
      const Object cats[] = {add_entity(inside, "mobs_yrm:cat"), add_entity(inside + Vec{0, 0, 5}, "mobs_yrm:cat")};
      anna.go(inside + Vec{0, 0, 3});
      for (const Object cat : cats) {
        // Raw fish tames the cats, which makes them her pets. Then they are told to stand, so that
        // no cat gets into the portal or out of it by walking.
        anna.holds("kyr_fishing:fish_raw").aim(cat).place();
        kyr_mobs::mob_of(cat)->order = "stand";
      }
      const auto where = [&] {
        const auto of = [](Object object) {
          // A cat that is gone gives a word of its own, which shows in the comparison instead of a
          // read through an empty object.
          return object ? kyr_worlds::pos_to_dimension(object.pos()) : "out of sight";
        };
        return values(of(anna.player()), of(cats[0]), of(cats[1]));
      };
      gates.wait(10, 0.1);
      // Ten seconds were enough for a traveller, but the cat in the portal has waited for its
      // owner.
      SAME(where(), values("overworld", "overworld", "overworld"));
      anna.go(inside);
      for (int i = 0; i < 200 && kyr_worlds::pos_to_dimension(anna.player().pos()) != "nether"; ++i)
        gates.wait(0.1, 0.1);
      // The second cat has come too, although it stood outside: what counts is the owner, not the
      // portal node.
      SAME(where(), values("nether", "nether", "nether"));
      const Pos aside = node_at(anna.player().pos()) + Pos{0, 0, 4};
      gates.cover(aside - Pos{1, 0, 1}, aside + Pos{1, 2, 1}, "air");
      gates.cover(aside - Pos{1, 1, 1}, aside + Pos{1, -1, 1}, obsidian);
      anna.go(Vec(aside) - Vec{0, 0.5, 0});
      gates.wait(20, 0.1);
      // The owner is out of the portal, and for 20 seconds neither cat has gone home without her.
      SAME(where(), values("nether", "nether", "nether"));
    }};

const Test rider{
    "who rides into a portal stays in the saddle, with their head out of the frame, and isn't carried back alone", [] {
      struct Row {
        Name animal;
        std::vector<const char*> given;
      };
      // The things are used on the animal in this order, and the last use has to put her in the
      // saddle, which is checked before the journey is waited for.
      for (const Row& row : {Row{"mobs_yrm:pig", {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"}},
               Row{"mobs_yrm:horse", {"kyr_core:apple", "kyr_mobitems:saddle", ""}}}) {
        Gates gates;
        Hand& anna = gates.anna;
        gates.frame(2, 3);
        gates.light();
        const Object animal = add_entity(Vec(gates.at) + Vec{0.5, 0.5, 0}, row.animal);
        kyr_mobs::mob_of(animal)->order = "stand";
        anna.go(Vec(gates.at) + Vec{1, -0.5, 2}).wait(0.2);
        for (const char* item : row.given) anna.holds(item).aim(animal).place();
        CHECK(anna.player().parent() == animal);
        const auto where = [&] { return kyr_worlds::pos_to_dimension(anna.player().pos()); };
        for (int i = 0; i < 200 && where() != "nether"; ++i) gates.wait(0.1, 0.1);
        bool has_air = true;
        for (int i = 0; i < 50; ++i) {
          // Looks at the node 1.4 above her position, where a rider's head is. Once it was in
          // something solid, has_air stays false, so a single bad moment in the five seconds is
          // enough to fail.
          has_air = has_air && !def_at(node_at(anna.player().pos() + Vec{0, 1.4, 0})).walkable;
          gates.wait(0.1, 0.1);
        }
        SAME(values(row.animal, where(), has_air), values(row.animal, "nether", true));
        // Still in the saddle after five seconds on the other side, and still there, so the pair
        // was neither parted nor sent back.
        CHECK(anna.player().parent() == animal);
      }
    }};

// And she beside it.
Object horse_in_portal(Gates& gates) {
  gates.frame(2, 3);
  gates.light();
  const Object horse = add_entity(Vec(gates.at) + Vec{0.5, 0.5, 0}, "mobs_yrm:horse");
  kyr_mobs::mob_of(horse)->order = "stand";
  gates.anna.go(Vec(gates.at) + Vec{1, -0.5, 2}).wait(0.2);
  return horse;
}

const Test downhill{
    "whose horse comes out of a portal rides down a long flight of steps, and that is no fall", [] {
      Gates gates;
      Hand& anna = gates.anna;
      const Object horse = horse_in_portal(gates);
      for (const char* item : {"kyr_core:apple", "kyr_mobitems:saddle", ""}) anna.holds(item).aim(horse).place();
      const auto where = [&] { return kyr_worlds::pos_to_dimension(anna.player().pos()); };
      for (int i = 0; i < 200 && where() != "nether"; ++i) gates.wait(0.1, 0.1);
      const Pos exit = node_at(horse.pos());
      // The floor sinks by one node for every two forward: on 1 it is one below the exit, on 2 and
      // 3 two, and from 24 on it stays 13 below. The steps are seven wide, with 16 nodes of air
      // above.
      for (int on = 1; on < 32; ++on) {
        const Pos floor = exit + Pos{0, -1 - std::min(on / 2, 12), on};
        gates.cover(floor - Pos{3, 0, 0}, floor + Pos{3, 0, 0}, obsidian);
        gates.cover(floor + Pos{-3, 1, 0}, floor + Pos{3, 16, 0}, "air");
      }
      anna.line(cat("walk ", exit.x, " ", exit.z + 28));
      gates.wait(15, 0.1);
      // First makes sure that the horse really went down the steps; unharmed health would mean
      // nothing if it had stayed at the top.
      CHECK(horse.pos().y < exit.y - 10);
      SAME(kyr_mobs::mob_of(horse)->health, kyr_mobs::mob_of(horse)->hp_max);
    }};

// A barrel with a diamond in it.
void set_up(Pos pos) {
  set_node(pos, {"kyr_barrels:barrel_closed"});
  inventory(pos).set("main", 1, "kyr_core:diamond");
}

const Test end{
    "twelve eyes open the way to the End", [] {
      Gates gates;
      Hand& anna = gates.anna;
      // The marked position is the middle of a ring of 5 by 5, so the corner is two nodes off both
      // ways.
      const Pos corner = gates.at - Pos{2, 0, 2};
      const Name eye = "kyr_end:ender_eye";
      struct Place {
        int x, z, facing;
      };
      // Three frames to a side, without the corners, each side with a facing of its own: 1 at x 0,
      // 2 at z 4, 3 at x 4 and 0 at z 0.
      const Place places[] = {{0, 1, 1}, {0, 2, 1}, {0, 3, 1}, {1, 4, 2}, {2, 4, 2}, {3, 4, 2}, {4, 3, 3}, {4, 2, 3},
          {4, 1, 3}, {3, 0, 0}, {2, 0, 0}, {1, 0, 0}};
      for (const Place& place : places)
        set_node(corner + Pos{place.x, 0, place.z}, {"kyr_portals:end_portal_frame", place.facing});
      // Thirteen eyes for twelve frames: the one that is left over shows that each frame has taken
      // just one.
      anna.go(Vec(gates.at) + Vec{0, 1.5, 0}).slot(1).holds(ItemStack(eye, 13));
      // A barrel where the portal will open. It must make way for a portal node, and its diamond
      // must lie there afterwards.
      set_up(gates.at + Pos{1, 0, 1});
      for (const Place& place : places) {
        // Looked at before each eye, the twelfth too, so a portal that opens early is noticed.
        CHECK(node_name(gates.at) != "kyr_portals:portal_end");
        anna.aim(corner + Pos{place.x, 0, place.z}, {0, 1, 0}).place();
      }
      SAME(anna.player().wielded().count, 1);
      SAME(node_name(gates.at + Pos{1, 0, 1}), "kyr_portals:portal_end");
      SAME(gates.lying("kyr_core:diamond"), 1);
      gates.wait(3, 0.1);
      SAME(kyr_worlds::pos_to_dimension(anna.player().pos()).text(), "end");
    }};

const Test falls{
    "whatever falls into a portal of the End goes through it, however fast", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"enable_damage", "false"}, {"active_block_range", "2"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      constexpr Pos portal{8, 30, 8};
      // Three by three nodes of portal, 30 high over flat land, with nothing beneath to catch what
      // misses it.
      const auto open = [&] {
        force_node(portal);
        for (int x = -1; x <= 1; ++x)
          for (int z = -1; z <= 1; ++z) set_node(portal + Pos{x, 0, z}, {"kyr_portals:portal_end"});
      };
      open();
      anna.go(Vec(portal) + Vec{4, -10, 0});
      // One item for each height from 1 to 30, so that they reach the portal at many different
      // speeds.
      for (int height = 1; height <= 30; ++height) add_item(Vec(portal.above(height)), "kyr_core:stone");
      game.run(5);
      // An item that had slipped through the thin layer would still be lying on the ground below.
      for (const Object object : all_entities()) CHECK(!object.is("__builtin:item"));
      // The same for a player. After each fall she is in the End and is set above the portal
      // again; from 40 she is much faster than from 3.
      for (const int height : {3, 6, 10, 13, 40}) {
        anna.go(Vec(portal.above(height)));
        game.run(4);
        SAME(values(height, kyr_worlds::pos_to_dimension(anna.player().pos())), values(height, "end"));
      }
    }};

const Test edge{
    "travellers come out of a portal, wherever the land ends that was searched for a place", [] {
      // An empty world without any ground, so a place to come out can't be found and has to be
      // made.
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      // 376 / 8 gives 47, the last node of the map block from 32 to 47, so the search begins right
      // at a border.
      constexpr Pos first{376, 20, 0};
      SAME(anna.say(cat("/spawnportal ", first.x, " ", first.y, " ", first.z)), "Spawned!");
      SAME(node_name(first).text(), portal.text());
      anna.go(Vec(first));
      for (int i = 0; i < 40 && kyr_worlds::pos_to_dimension(anna.player().pos()) != "nether"; ++i) game.run(1);
      SAME(kyr_worlds::pos_to_dimension(anna.player().pos()).text(), "nether");
      SAME(node_name(node_at(anna.player().pos())).text(), portal.text());
      // Far beyond the edge of the world. The answer is a refusal, and no portal is cut off in the
      // middle.
      SAME(anna.say("/spawnportal 39000 20 0"), "Unable to spawn portal, area could be protected");
    }};

const Test ledge{
    "who comes out over a sea of lava or on magma has firm, cool ground before the portal and behind it", [] {
      struct Row {
        int seed;
        Pos first;
        bool over_lava;
      };
      for (const Row& row : {Row{5, {-44, -51, 593}, true}, Row{303, {-1260, 56, -20}, false}}) {
        Game game({.game = "tarnwick", .seed = row.seed, .settings = {{"active_block_range", "2"}}});
        Hand anna(game, "anna");
        anna.go(Vec(row.first));
        SAME(anna.say(cat("/spawnportal ", row.first.x, " ", row.first.y, " ", row.first.z)), "Spawned!");
        anna.go(Vec(row.first));
        for (int i = 0; i < 200 && kyr_worlds::pos_to_dimension(anna.player().pos()) != "nether"; ++i) anna.wait(0.1);
        const Vec inside = anna.player().pos();
        const Node exit = get_node(node_at(inside));
        SAME(exit.name, portal);
        // Two below the portal node is what lies under the sill. This makes sure that the seed
        // still gives the case the row stands for, lava in the first and none in the second.
        SAME(group(get_node(node_at(inside).below(2)), "lava") > 0, row.over_lava);
        // The turn of the portal node tells which way the portal looks; she has to walk across it,
        // not along it into a column.
        const double ahead = exit.byte ? 90 : 0;
        for (const double yaw : {ahead, ahead + 180}) {
          // She is set back into the portal for each direction, walks for a moment, and then
          // stands still long enough to sink or fall if there is nothing firm.
          anna.go(inside).turn(yaw, 0).keys({Key::up}).wait(0.3);
          anna.keys({}).wait(1);
          const Vec pos = anna.player().pos();
          // Both are needed: without the distance, somebody who was stopped by a wall and is still
          // in the portal would pass as standing well.
          SAME(values(row.first, yaw, distance(pos, inside) > 0.6, can_stand(pos)), values(row.first, yaw, true, true));
        }
      }
    }};

const Test seabed{
    "who comes out of a portal where a deep sea lies steps out of it on both sides, and isn't buried or wet", [] {
      Game game({.game = "tarnwick", .seed = 66003, .settings = {{"active_block_range", "2"}}});
      Hand anna(game, "anna");
      const auto where = [&] { return kyr_worlds::pos_to_dimension(anna.player().pos()); };
      // Goes out of the portal on both sides, as in the test before, but waits longer, so that
      // sand or water could come down on her. The node at her body must then be air.
      const auto step_out = [&](const char* what) {
        const Vec inside = anna.player().pos();
        const Node exit = get_node(node_at(inside));
        SAME(values(what, exit.name), values(what, portal));
        const double ahead = exit.byte ? 90 : 0;
        for (const double yaw : {ahead, ahead + 180}) {
          anna.go(inside).turn(yaw, 0).keys({Key::up}).wait(0.3);
          anna.keys({}).wait(3);
          const Vec pos = anna.player().pos();
          SAME(values(what, yaw, distance(pos, inside) > 0.6, can_stand(pos), node_name(node_at(pos + Vec{0, 0.5, 0}))),
              values(what, yaw, true, true, "air"));
        }
      };
      // In the underworld this time, so the portal at the other end is built by the journey: 230 *
      // 8 = 1840 and 92 * 8 = 736 is where it is looked for.
      constexpr Pos first{230, -28975, 92};
      anna.go(Vec(first));
      SAME(anna.say(cat("/spawnportal ", first.x, " ", first.y, " ", first.z)), "Spawned!");
      anna.go(Vec(first));
      for (int i = 0; i < 200 && where() != "overworld"; ++i) anna.wait(0.1);
      step_out("built by itself");
      // Near the first one, but called directly to a place in the ground. No journey is needed
      // here: she is put into the portal and steps out.
      constexpr Pos below_sand{1857, -31, 742};
      anna.go(Vec(below_sand));
      SAME(anna.say(cat("/spawnportal ", below_sand.x, " ", below_sand.y, " ", below_sand.z)), "Spawned!");
      anna.go(Vec(below_sand));
      step_out("called into the ground below the sea");
    }};

const Test overlay{
    "the view of who stands in a portal swims once, not once for each touch", [] {
      Gates gates;
      gates.frame(2, 3);
      gates.light();
      gates.anna.go(Vec(gates.at) + Vec{1, 0.5, 0});
      gates.wait(2.5, 0.1);
      // Throws away what came up to now, so that only the next 1.5 seconds are counted.
      gates.anna.heard();
      gates.wait(1.5, 0.1);
      const auto swims = [](const std::string& effect) {
        return contains(effect, "kyr_particles_nether_portal_t.png");
      };
      const auto count = std::ranges::count_if(gates.anna.heard(), swims);
      // Bounded on both sides: too few would mean that the view stops swimming, too many that
      // several nodes touching her each add their own.
      CHECK(count >= 3 && count <= 6);
    }};

const Test homecoming{
    "a portal that opens at home passes over what stands there; one that is forced gives it out", [] {
      Gates gates;
      Hand& anna = gates.anna;
      // Exactly where the way home from x 1 and z 1 leads, as 1 * 8 is 8. The new portal would
      // come here if the barrel weren't in its way.
      const Pos chest{8, 9, 8};
      set_up(chest);
      anna.say("/spawnportal 1 -29000 1");
      anna.go({1, -29000.5, 1});
      for (int i = 0; i < 40 && kyr_worlds::pos_to_dimension(anna.player().pos()) == "nether"; ++i) gates.wait(1);
      SAME(node_name(node_at(anna.player().pos())), portal);
      // The portal was built somewhere else, and the barrel still has what was in it.
      SAME(inventory(chest).get("main", 1).name, "kyr_core:diamond");
      // The command names the place itself, so there the barrel has to yield.
      anna.go({20, 8.5, 20}).say(cat("/spawnportal ", chest.x, " ", chest.y, " ", chest.z));
      SAME(node_name(chest), portal);
      gates.wait(0.5, 0.1);
      for (const Name given : {"kyr_core:diamond", "kyr_barrels:barrel_closed"})  // unless anna has it already
        CHECK(gates.lying(given) || anna.player().inventory().contains("main", given));
    }};

const Test arrival{
    "barrels beside the place of arrival in the End stay, and one in its middle is no trap", [] {
      Gates gates;
      const Pos middle = vars().mg_end_platform_pos;
      Hand& anna = gates.anna;
      set_node(gates.at, {"kyr_portals:portal_end"});
      const auto arrive = [&] {
        anna.go(Vec(gates.at) + Vec{0, 0.5, 0});
        gates.wait(1, 0.1);
        SAME(kyr_worlds::pos_to_dimension(anna.player().pos()), "end");
      };
      // The first arrival makes sure that the platform is there before barrels are set on it; the
      // second then meets them.
      arrive();
      // One barrel is where travellers come out, in the middle, and two are stacked beside it.
      for (const Pos pos : {middle.above(), middle + Pos{1, 1, 1}, middle + Pos{1, 2, 1}}) set_up(pos);
      arrive();
      SAME(count_nodes(middle, middle.above(2) + Pos{1, 0, 1}, {"kyr_barrels:barrel_closed"}), 3);
      // All three barrels are still there, so she must have been given another place to stand.
      CHECK(can_stand(anna.player().pos()));
    }};

const Test ridden_home{
    "who rides out of the End comes home with their mount", [] {
      Gates gates;
      Hand& anna = gates.anna;
      const Pos bed = gates.at + Pos{5, 0, 5}, away = vars().mg_end_platform_pos + Pos{0, 1, 0};
      anna.go(Vec(bed) + Vec{-2, -0.5, 0}).holds("kyr_beds:bed_red_bottom").aim(bed.below(), {0, 1, 0}).place();
      // The bed she has used is where she is brought when she leaves the End, and the check below
      // measures from it.
      anna.aim(bed).place();
      end_teleport(anna.player());
      gates.wait(3);
      const Object pig = add_entity(Vec(away) + Vec{0, 0, 1}, "mobs_yrm:pig");
      kyr_mobs::mob_of(pig)->order = "stand";
      for (const Name item : {"kyr_mobitems:saddle", "kyr_mobitems:carrot_on_a_stick"})
        anna.holds(item).aim(pig).place();
      CHECK(anna.player().parent() == pig);
      // The portal is laid around the pig while she sits on it, so that mount and rider go into it
      // together.
      for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) set_node(node_at(pig.pos()) + Pos{x, 0, z}, {"kyr_portals:portal_end"});
      gates.wait(2, 0.1);
      CHECK(distance(anna.player().pos(), Vec(bed)) < 4);
      bool brought = false;
      // Looked for by its kind near the bed; the meadow had no pig before.
      for (const Object object : objects_near(anna.player().pos(), 4)) brought |= object.is("mobs_yrm:pig");
      CHECK(brought);
    }};

const Test pets_in_end{
    "a pet goes into the End and home with its owner, and not alone", [] {
      Gates gates;
      Hand& anna = gates.anna;
      const Vec start = Vec(gates.at) + Vec{0, -0.5, 4};
      const Object cat = add_entity(start + Vec{0, 0, 2}, "mobs_yrm:cat");
      anna.go(start).holds("kyr_fishing:fish_raw").aim(cat).place();
      const auto where = [&] {
        const Vec here = anna.player().pos();
        const bool has_cat = std::ranges::any_of(objects_near(here, 12), [](Object o) { return o.is("mobs_yrm:cat"); });
        return values(kyr_worlds::pos_to_dimension(here), has_cat);
      };
      const auto lay_portal = [](Pos middle) {
        for (int x = -1; x <= 1; ++x)
          for (int z = -1; z <= 1; ++z) set_node(middle + Pos{x, 0, z}, {"kyr_portals:portal_end"});
      };
      // Reaches one node to each side of the cat, and the owner stands two away. So at first the
      // cat alone is in the portal, and it has to stay.
      lay_portal(node_at(cat.pos()));
      gates.wait(1, 0.1);
      SAME(where(), values("overworld", true));
      // Where the cat was at first, so now the owner steps into the portal.
      anna.go(Vec(node_at(start)) + Vec{0, -0.5, 2});
      gates.wait(1, 0.1);
      SAME(where(), values("end", true));
      // Laid around the owner in the End; the cat has to come home with her from wherever near her
      // it stands.
      lay_portal(node_at(anna.player().pos()));
      gates.wait(1, 0.1);
      SAME(where(), values("overworld", true));
    }};

const Test parked{
    "a horse whose rider got off in a portal waits there", [] {
      Gates gates;
      Hand& anna = gates.anna;
      const Object horse = horse_in_portal(gates);
      // The first three uses put her on the horse as in the tests above, and the fourth lets her
      // get off again. The pauses keep the uses apart.
      for (const char* item : {"kyr_core:apple", "kyr_mobitems:saddle", "", ""}) {
        anna.holds(item).aim(horse).place();
        anna.wait(0.3);
      }
      CHECK(!anna.player().parent());
      anna.holds({}).go(Vec(gates.at) + Vec{1, -0.5, 4});
      // Much longer than a journey takes, with the owner four nodes away from the portal.
      gates.wait(30, 0.1);
      SAME(horse ? kyr_worlds::pos_to_dimension(horse.pos()) : Name("nowhere"), "overworld");
    }};

const Test left_at_end{
    "a pet whose owner has left the game doesn't go into the End alone", [] {
      Gates gates;
      Hand& anna = gates.anna;
      Hand ben(gates.game, "ben");
      const Vec start = Vec(gates.at) + Vec{0, -0.5, 4};
      const Object cat = add_entity(start + Vec{0, 0, 2}, "mobs_yrm:cat");
      anna.go(start).holds("kyr_fishing:fish_raw").aim(cat).place();
      // A second player stays near, so that the land around the cat goes on living after its owner
      // has left.
      ben.go(start + Vec{6, 0, 0});
      anna.leave();
      for (int x = -1; x <= 1; ++x)
        for (int z = -1; z <= 1; ++z) set_node(node_at(cat.pos()) + Pos{x, 0, z}, {"kyr_portals:portal_end"});
      gates.wait(5, 0.1);
      SAME(cat ? kyr_worlds::pos_to_dimension(cat.pos()) : Name("nowhere"), "overworld");
      // The cat isn't just held back: it must have come out of the portal nodes that were laid
      // around it.
      CHECK(cat && node_name(node_at(cat.pos())) != "kyr_portals:portal_end");
    }};

const Test platform{
    "what somebody builds on the platform of the End stays, once its middle is theirs", [] {
      Gates gates;
      const Pos middle = vars().mg_end_platform_pos;
      // The first visit brings the platform into being; the chest then makes its middle somebody's
      // own.
      end_teleport(gates.anna.player());
      gates.wait(3);
      set_node(middle, {"kyr_chests:chest"});
      end_teleport(gates.anna.player());  // home
      gates.wait(1);
      end_teleport(gates.anna.player());
      gates.wait(1);
      // Set after she has arrived for the second time, so the six seconds show that nothing clears
      // the platform behind her.
      set_node(middle + Pos{1, 1, 0}, {"kyr_core:dirt"});
      gates.wait(6);
      SAME(node_name(middle + Pos{1, 1, 0}).text(), "kyr_core:dirt");
    }};

const Test outer_end{
    "who goes out through a gateway comes to an island, also when the gateway there hangs beside it", [] {
      Game game({.game = "tarnwick", .seed = 5, .settings = {{"active_block_range", "1"}}, .pass_errors_on = true});
      Hand anna(game, "anna");
      // The first four of gateway_columns, in the same order, because each call of
      // spawn_gateway_portal opens the next of them.
      for (const Pos gateway : {Pos{96, -26925, 0}, Pos{91, -26925, 29}, Pos{77, -26925, 56}, Pos{56, -26925, 77}}) {
        spawn_gateway_portal();
        // The gateway isn't there at once, as its schematic is placed when the land is ready.
        for (int i = 0; i < 20 && node_name(gateway) != "kyr_portals:portal_gateway"; ++i) game.run(0.5, 0.1);
        // Close enough to be carried without a pearl: 0.6 is within the reach of 1.
        anna.go(Vec(gateway) + Vec{0, 0.6, 0});
        // The ring around the island has a radius of about 96, and the far side is at least 768
        // out. Even 80 aside from there she is beyond 600.
        const auto is_out = [&] { return std::hypot(anna.player().pos().x, anna.player().pos().z) > 600; };
        for (int i = 0; i < 40 && !is_out(); ++i) game.run(0.5, 0.1);
        // Just below her feet. It must be the stone of the island, so she neither stands on the
        // gateway nor hangs in the air above it.
        SAME(node_name(node_at(anna.player().pos() - Vec{0, 0.1, 0})), "kyr_end:end_stone");
      }
    }};

const Test pearl{
    "an ender pearl thrown into a gateway takes its thrower along", [] {
      Game game({
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"chunksize", "2"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      spawn_gateway_portal();
      const Pos gateway{96, -26925, 0}, stand = gateway + Pos{0, -1, 5};
      for (int i = 0; i < 20 && node_name(gateway) != "kyr_portals:portal_gateway"; ++i) game.run(0.5, 0.1);
      // There is no ground beside the gateway, so a single node is set to throw from, after its
      // place has been loaded.
      force_node(stand.below());
      set_node(stand.below(), {obsidian});
      anna.go(Vec(stand) - Vec{0, 0.5, 0});
      // The answer carries the hint that load_gateways gives to entered_by.
      CHECK(contains(anna.line("walk gateway"), "; throw an ender pearl into it"));
      // The second gateway is opened for its message: at {91, 29} it is some 29 nodes away, well
      // within the 300 that hear of it.
      spawn_gateway_portal();
      const std::vector<std::string> news = anna.told();
      CHECK(!news.empty() && contains(news.back(), "A gateway opens in the sky at (91,"));
      // From several distances: a pearl is fast, and is seen now before the gateway, now behind it.
      for (const double aside : {0.0, 0.4, 0.8, 1.2, 1.6}) {
        anna.go(Vec(stand) - Vec{0, 0.5, aside}).turn(180, 0).holds("kyr_throwing:ender_pearl").use();
        // This gateway leads along x, to 768 at least, so she is out once x is over 700.
        for (int i = 0; i < 30 && anna.player().pos().x < 700; ++i) game.run(0.5, 0.1);
        CHECK(anna.player().pos().x > 700);
        // The message that arrive gives a player after the journey, here at the end of each throw.
        const std::vector<std::string> told = anna.told();
        CHECK(!told.empty() && contains(told.back(), "The gateway back hangs at ("));
      }
      // A path from two to eight nodes before the gateway, on which she can walk up to it and
      // throw from close by.
      for (int away = 2; away < 9; ++away) set_node(gateway + Pos{0, -1, away}, {obsidian});
      anna.go(Vec(gateway) + Vec{0, -0.5, 5}).holds("kyr_throwing:ender_pearl").line("walk gateway");
      anna.use();
      for (int i = 0; i < 30 && anna.player().pos().x < 700; ++i) game.run(0.5, 0.1);
      CHECK(anna.player().pos().x > 700);
    }};

}  // namespace
}  // namespace tarnwick::kyr_portals
