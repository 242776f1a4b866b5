/*
 * Each test lays out water, ice, rails or rock around a reference position, places a vehicle
 * there, gets a player into it, and drives it with held keys or a typed "walk" line. It then
 * checks where things ended up, the player's breath and health, or the text that the typed line
 * returned. The usual order is scenery, place the vehicle, wait, aim at it and place again to get
 * in, then drive. Vehicles are mostly looked up through the list of all entities, so cases run in
 * a loop either build a new world or remove their boat first.
 */
#include "engine/base/clock.h"
#include "engine/terminal/person.h"
#include "testing/flat_land.h"
#include "testing/meadow.h"
#include "testing/typist.h"

namespace tarnwick::kyr_boats {
namespace {

// Returns the first match in the order of all_entities, or an empty Object if there is none. With
// several boats in the world it can't tell them apart, so a test that adds more has to look up its
// own one before that.
Object find(Name entity) {
  for (const Object object : all_entities())
    if (object.is(entity)) return object;
  return {};
}

// From the bank, three nodes out.
void sit_in_boat(Hand& anna, Pos bank) {
  // The first place is aimed at the top of the node at y - 1 and z + 3, and puts the boat there.
  // The second is aimed at the boat itself, which gets her in. So the water or ice has to be laid
  // before this is called, and no other boat may be about, or find could return that one.
  anna.go(Vec(bank)).holds("kyr_boats:boat").aim(bank + Pos{0, -1, 3}, {0, 1, 0}).place();
  anna.wait(1);
  anna.aim(find("kyr_boats:boat")).place();
}

const Test boats{
    "a boat carries its driver over water, keeps a chest and drops when it is broken", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      // Both corners have the same height: at - Pos{8, 1, 8} is at y - 1, and so is at + Pos{8,
      // -1, 8}. This makes a single layer of 17 by 17 nodes whose surface is level with the land.
      // Most tests here lay their water in this way.
      meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      anna.go(Vec(at) + Vec{0, 0, -3}).slot(1).holds("kyr_boats:chest_boat_spruce").aim(at.below(), {0, 1, 0}).place();
      Object boat = find("kyr_boats:chest_boat");
      meadow.wait(1, 0.1);
      CHECK(boat.pos().y > at.y - 1.2 && boat.pos().y < at.y);

      // With sneak held, place opens the chest instead of getting her in. The same click without
      // sneak, a few lines below, makes her the driver.
      anna.aim(boat).keys({Key::sneak}).place();
      meadow.wait(0.2, 0.1);
      // The diamonds go into slot 2, since the move below takes from that slot; it returns how
      // many went over. They turn up again at the end, when the broken boat must drop all three.
      anna.slot(2).holds("kyr_core:diamond 3");
      SAME(anna.move("main", 2), 3);
      anna.close();
      // keys replaces the whole set of held keys, so an empty one lets go of sneak. Were it still
      // held, this click would open the chest again.
      anna.keys({}).aim(boat).place();
      CHECK(anna.player().parent() == boat);
      const Vec start = boat.pos();
      anna.keys({Key::up});
      meadow.wait(3, 0.1);
      CHECK(distance(start, boat.pos()) > 3);
      anna.keys({Key::sneak});
      meadow.wait(0.2, 0.1);
      CHECK(!anna.player().parent());

      boat.set_health(0);
      meadow.wait(0.2);
      // The two counts are joined into one text, so a failure shows both: one boat item and the
      // three diamonds from its chest.
      SAME(cat(meadow.lying("kyr_boats:chest_boat_spruce"), " ", meadow.lying("kyr_core:diamond")), "1 3");
    }};

const Test behind{
    "who sits behind in a boat reads at once who steers it", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      meadow.cover(at - Pos{8, 1, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      Hand bert(meadow.game, "bert");
      meadow.anna.go(Vec(at) + Vec{0, 0, -3}).holds("kyr_boats:boat").aim(at.below(), {0, 1, 0}).place();
      // The order decides the seats: anna gets in first and steers, bert comes second and sits
      // behind her.
      for (Hand* hand : {&meadow.anna, &bert}) hand->go(Vec(at) + Vec{0, 0, -2}).aim(find("kyr_boats:boat")).place();
      // Measured in world time over both lines. Less than one second for the two together means
      // that bert is refused at once, not after some time of trying to walk.
      const double before = exact_world_age();
      for (const char* line : {"walk 8 14", "walk 5"})
        SAME(contains(bert.line(line), "stopped by anna, who steers") ? "" : line, "");
      CHECK(exact_world_age() - before < 1);
    }};

const Test gets_off{
    "who sits in a boat or cart when a stalker hisses beside it gets off and away by a walk", [] {
      // Runs one case in a world of its own: seats anna in the vehicle, summons the stalker at the
      // given offset, types the walk and checks the outcome. The inputs are repeated on both sides
      // of the comparison so that a failure tells which case it was.
      const auto flees = [](const std::string& vehicle, const char* ground, Pos stalker, const char* walk) {
        Typist anna;
        for (int x = -12; x <= 12; ++x)
          for (int z = -12; z <= 12; ++z) set_node({x, 8, z}, {ground});
        // The vehicle is part of the loop's condition, so for a boat the body doesn't run even
        // once and no rails are laid.
        for (int z = -9; z <= 9 && vehicle == "minecart"; ++z) set_node({0, 9, z}, {"kyr_minecarts:rail_v2"});
        // The order matters: she must be seated before the stalker is summoned, as it is the
        // getting out that is tested. The ground is at y 8, so rails, player and stalker are
        // placed at 9 or just above.
        for (const std::string& line : {std::string("go 0 9.5 -2"), cat("give ", vehicle),
                 std::string(vehicle == "minecart" ? "aim 0 9 0" : "aim 0 8 0"), std::string("place; wait 1"),
                 cat("aim ", vehicle, "; place"), cat("say /summon mobs_yrm:stalker ", stalker.x, ",9,", stalker.z),
                 std::string("wait 4")})
          anna.line(line);
        const std::string told = anna.line(walk);
        // Health is read only after three more seconds, so that harm which comes after the walk
        // has ended counts too.
        anna.line("wait 3");
        SAME(values(vehicle, stalker, walk, contains(told, "to run"), anna.hand().player().health()),
            values(vehicle, stalker, walk, true, 20));
      };
      // Only x and z of these are used, since the summon line has the height 9 written into it.
      // The stalker is thus at a corner, at the side, or on the far side of anna's starting place.
      for (const Pos stalker : {Pos{2, 0, 2}, Pos{3, 0, 0}, Pos{0, 0, -3}}) {
        flees("oak boat", "kyr_core:water_source", stalker, "walk 9 9");
        flees("oak boat", "kyr_core:water_source", stalker, "walk 9");
        flees("minecart", "kyr_core:stone", stalker, "walk 0 -8");
      }
    }};

const Test ashore{
    "a walk takes a boat that lies on land into the water and over it", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-8, -1, 3}, at + Pos{8, -1, 16}, "kyr_core:water_source");
      for (const int side : {-2, 2}) {  // it faces the water, or away from it
        // The boat is put on the same node in both rounds. Only the side on which she stands
        // differs, z - 2 or z + 2, and with it the way the boat faces.
        anna.go(Vec(at) + Vec{0, 0, 1.0 * side}).holds("kyr_boats:boat").aim(at.below(), {0, 1, 0}).place();
        anna.wait(1);
        Object boat = find("kyr_boats:boat");
        anna.aim(boat).place();
        anna.line(cat("walk ", at.x, " ", at.z + 12));
        SAME(values(side, boat.pos().z > at.z + 10), values(side, true));
        // Without this the next round would have two boats, and find could return the old one out
        // on the water.
        boat.remove();
      }
    }};

const Test waterfall{
    "a walk keeps a boat out of the water that falls onto a river, below which it would sink", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int z : {16, 32, 48}) force_node(at + Pos{0, 0, z});
      // Lays the layer at y - 2 first and then the one at y - 1, which makes a river two nodes
      // deep.
      for (const int deep : {2, 1})
        meadow.cover(at + Pos{-14, -deep, 3}, at + Pos{14, -deep, 52}, "kyrx_core:river_water_source");
      // Two dirt walls, one node thick and four high, at x - 15 and x + 5. They hold the water
      // laid between them, so that it spreads along the river and not across it. East of the
      // second wall, x + 6 to x + 14 stays open: that is the way round.
      for (const int x : {-15, 5}) meadow.cover(at + Pos{x, 0, 7}, at + Pos{x, 3, 39}, "kyr_core:dirt");
      meadow.cover(at + Pos{-14, 0, 16}, at + Pos{4, 3, 30}, "kyr_core:water_source");
      anna.go(Vec(at)).holds("kyr_boats:boat").aim(at + Pos{0, -1, 3}, {0, 1, 0}).place();
      // Gives the raised water time to run out over the river before she sets off, so that the
      // walk meets the falls in their full extent.
      anna.wait(15);
      anna.aim(find("kyr_boats:boat")).place();
      anna.line(cat("walk ", at.x, " ", at.z + 48));
      SAME(values(anna.player().pos().z > at.z + 45, anna.player().breath()), values(true, 10));
    }};

const Test headland{
    "a fast boat rounds a headland in a wide bend, and doesn't turn back into the water that runs off it", [] {
      // The step is how far the last two rows of the shore stand back. With 3, the rock reaches x
      // up to z + 45, but only x - 3 at z + 46 and z + 47.
      for (const int step : {2, 3, 4}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        for (const int x : {-64, -48, -32, -16, 0, 16, 32})
          for (const int z : {0, 16, 32, 48, 64}) force_node(at + Pos{x, 0, z});
        meadow.cover(at + Pos{-60, -3, 3}, at + Pos{34, -1, 75}, "kyr_core:water_source");
        // Its shore has a step, and a row of springs lies a few nodes inland.
        meadow.cover(at + Pos{-60, -3, 3}, at + Pos{0, -1, 45}, "kyr_core:stone");
        meadow.cover(at + Pos{-60, -3, 46}, at + Pos{-step, -1, 47}, "kyr_core:stone");
        // This slab on the headland has to come before the springs, which replace its last row at
        // z + 42. The other way round, the stone would wipe them out.
        meadow.cover(at + Pos{-60, 0, 3}, at + Pos{0, 0, 42}, "kyr_core:stone");
        meadow.cover(at + Pos{-60, 0, 42}, at + Pos{-1, 0, 42}, "kyr_core:water_source");
        meadow.cover(at + Pos{-60, 0, 43}, at + Pos{-step - 1, 0, 44}, "kyr_core:water_source");
        anna.go(Vec(at) + Vec{4, 0, 0}).holds("kyr_boats:boat").aim(at + Pos{4, -1, 4}, {0, 1, 0}).place();
        anna.wait(15);
        anna.aim(find("kyr_boats:boat")).place();
        anna.line(cat("walk ", at.x - 50, " ", at.z + 40));
        // The goal, z + 40, lies on the rock behind the springs, so only the way west is checked:
        // past x - 47, which is within three nodes of the goal's x. Full breath shows that she
        // wasn't held under water on the way.
        SAME(values(step, anna.player().pos().x < at.x - 47, anna.player().breath()), values(step, true, 10));
      }
    }};

const Test gliding{
    "a fast boat ends its way where it was to, and before the water falls over an edge, also on ice", [] {
      for (const Name& river : {Name("kyr_core:water_source"), Name("kyr_core:ice")}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        for (const int z : {16, 32, 48, 64}) force_node(at + Pos{0, 0, z});
        meadow.cover(at + Pos{-3, -1, 1}, at + Pos{3, -1, 55}, river);
        // The river ends at z + 55, and from z + 56 on there is a pit eight nodes deep.
        meadow.cover(at + Pos{-8, -8, 56}, at + Pos{8, -1, 72}, "air");
        anna.go(Vec(at)).holds("kyr_boats:boat").aim(at + Pos{0, -1, 3}, {0, 1, 0}).place();
        anna.wait(1);
        const Object boat = find("kyr_boats:boat");
        anna.aim(boat).place();
        anna.line(cat("walk ", at.x, " ", at.z + 8));
        // A single number is a distance straight ahead: from z + 8, 30 nodes lead to z + 38, the
        // value that is checked below. The wait after it lets a boat that still glides run on, and
        // so miss the mark.
        anna.line("walk 30");
        anna.wait(5);
        SAME(values(river, std::abs(boat.pos().z - at.z - 38) < 3), values(river, true));
        // Back to z + 8 and then on to z + 12, so that the boat faces the edge again. From there,
        // 60 nodes ahead would end at z + 72, well beyond the edge at z + 56.
        anna.line(cat("walk ", at.x, " ", at.z + 8));
        anna.line(cat("walk ", at.x, " ", at.z + 12));
        CHECK(contains(anna.line("walk 60"), "stopped by a deep drop"));
        // Being told of the drop isn't enough, since the boat may still have speed. After five
        // seconds it must not have sunk more than 1.5 nodes, where the pit would take it down by
        // eight.
        anna.wait(5);
        SAME(values(river, boat.pos().y > at.y - 1.5), values(river, true));
      }
    }};

const Test hut_on_ice{
    "a boat on a frozen lake goes round the hut that stands there, to all its sides", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int z : {16, 32}) force_node(at + Pos{0, 0, z});
      meadow.cover(at + Pos{-12, -1, 1}, at + Pos{12, -1, 32}, "kyr_core:ice");
      meadow.cover(at + Pos{-2, 0, 12}, at + Pos{2, 1, 17}, "kyr_core:cobble");
      sit_in_boat(anna, at);
      // The goals are behind the hut, in front of it, and to its two sides. The boat isn't put
      // back in between, so each trip starts where the last one ended and the hut gets in the way
      // from different directions.
      for (const Pos side : {Pos{0, 0, 23}, Pos{0, 0, 6}, Pos{7, 0, 14}, Pos{-7, 0, 15}}) {
        const Pos goal = at + side;
        const std::string told = anna.line(cat("walk ", goal.x, " ", goal.z));
        // Either phrase counts as not having arrived. The whole answer is then compared with an
        // empty text, so that the failure shows it.
        SAME(contains(told, "stopped by") || contains(told, " left") ? told : "", "");
      }
    }};

const Test hole{
    "a walk to a place behind a hole into which a lake falls doesn't take the boat down there", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int z : {16, 32}) force_node(at + Pos{0, 0, z});
      // A block of rock is laid first, and the lake is then cut into it with open air above. So it
      // has a stone floor and a rim, and water can leave it only through the hole made below.
      meadow.cover(at + Pos{-8, -2, 3}, at + Pos{8, 0, 32}, "kyr_core:stone");
      meadow.cover(at + Pos{-6, -1, 3}, at + Pos{6, -1, 20}, "kyr_core:water_source");
      meadow.cover(at + Pos{-6, 0, 3}, at + Pos{6, 0, 20}, "air");
      for (const int x : {-1, 0, 1, 2})  // askew, so that a boat is never over it as a whole
        meadow.cover(at + Pos{x, -7, 21}, at + Pos{x, 0, 22 + x / 2}, "air");
      anna.go(Vec(at)).holds("kyr_boats:boat").aim(at + Pos{0, -1, 4}, {0, 1, 0}).place();
      anna.wait(5);
      const Object boat = find("kyr_boats:boat");
      anna.aim(boat).place();
      // Typed three times, so that trying again after a stop doesn't take the boat down either.
      for (int i = 0; i < 3; ++i) anna.line(cat("walk ", at.x, " ", at.z + 60));
      // The first value shows that the boat did sail out, as one that never left the bank would
      // pass the second check too.
      SAME(values(boat.pos().z > at.z + 10, boat.pos().y > at.y - 1.5), values(true, true));
    }};

const Test moored{
    "a walk leads past boats that lie side by side in the open water", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int z : {16, 32}) force_node(at + Pos{0, 0, z});
      meadow.cover(at + Pos{-12, -1, 2}, at + Pos{12, -1, 40}, "kyr_core:water_source");
      anna.go(Vec(at)).holds("kyr_boats:boat").aim(at + Pos{0, -1, 3}, {0, 1, 0}).place();
      // Looked up while it is still the only boat; the three below have the same name.
      const Object boat = find("kyr_boats:boat");
      // They lie at x - 1.5, x and x + 1.5, at the depth at which a boat floats, and so block the
      // straight line to z + 36. The water reaches 12 nodes to either side, which leaves room to
      // pass.
      for (const int x : {-1, 0, 1}) add_entity(Vec(at) + Vec{1.5 * x, -0.65, 20}, "kyr_boats:boat");
      anna.wait(1);
      anna.aim(boat).place();
      anna.line(cat("walk ", at.x, " ", at.z + 36));
      SAME(boat.pos().z > at.z + 33, true);
    }};

const Test bridge{
    "who sails under a low bridge ducks, and comes out unhurt", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int z : {16, 32}) force_node(at + Pos{0, 0, z});
      meadow.cover(at + Pos{-3, -1, 2}, at + Pos{3, -1, 30}, "kyr_core:water_source");
      // The stone spans the whole width of the river, so there is no way round it. One node of
      // air, at height y, remains between the water and the bridge.
      meadow.cover(at + Pos{-3, 1, 10}, at + Pos{3, 1, 16}, "kyr_core:stone");
      sit_in_boat(anna, at);
      anna.line(cat("walk ", at.x, " ", at.z + 24));
      SAME(values(anna.player().pos().z > at.z + 21, anna.player().health()), values(true, 20));
    }};

const Test hissing{
    "who lies at a bank with their boat looks up when something hisses beside them", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at + Pos{-2, -1, 2}, at + Pos{2, -1, 5}, "kyr_core:water_source");
      // The pond ends at z + 5, so the boat can't go far towards the stalker, which stands on this
      // stone at z + 11.
      meadow.cover(at + Pos{-4, -1, 6}, at + Pos{4, -1, 16}, "kyr_core:stone");
      sit_in_boat(anna, at);
      add_entity(Vec(at) + Vec{0, 0, 11}, "mobs_yrm:stalker");
      const std::string told = anna.line("walk 30");
      SAME(values(contains(told, "stopped by \"Something hisses!\""), anna.player().health()), values(true, 20));
    }};

const Test hissing_behind{
    "whose boat has to turn beside a stalker looks up at its hiss, and gets away on foot", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      for (const int x : {-16, 0, 16}) force_node(at + Pos{x, 0, 0});
      meadow.cover(at + Pos{-30, -1, 2}, at + Pos{10, -1, 20}, "kyr_core:water_source");
      sit_in_boat(anna, at);
      // On the bank, some two and a half nodes from the boat at z + 3. The goal lies far to the
      // west, so the boat has to turn while it is still near.
      add_entity(Vec(at) + Vec{0, 0, 0.5}, "mobs_yrm:stalker");
      const std::string told = anna.line(cat("walk ", at.x - 25, " ", at.z + 11));
      SAME(values(contains(told, "stopped by \"Something hisses!\""), anna.player().health()), values(true, 20));
      // She has to be out of the boat before the next line, or "walk 8" would be a trip by boat.
      // Sneak is let go first, so that it isn't held during the walk.
      anna.keys({Key::sneak}).wait(0.1);
      anna.keys({}).line("walk 8");
      SAME(anna.player().health(), 20);
    }};

const Test thicket{
    "a trip through a swamp leads neither in among roots nor under the water that runs off a bank", [] {
      // This land is generated, not laid out by the test, so the seed and the coordinates below
      // belong together: with another seed there may be no water to aim at. Mobs are off so that
      // none can disturb the trip.
      Game game({.game = "tarnwick", .seed = 62, .settings = {{"mobs_spawn", "false"}}, .pass_errors_on = true});
      Person anna(game);
      for (const char* line :
          {"join anna", "go -130 1.5 -120", "wait 1", "give kyr_boats:boat", "slot boat; aim water; place",
              "aim boat; place", "walk -60 -200", "walk -130 -120", "walk -40 -190", "walk -130 -120"})
        anna.line(line);
      const Player sailor = anna.hand().player();
      SAME(values(bool(sailor.parent()), std::abs(sailor.pos().x + 130) < 3, sailor.breath()), values(true, true, 10));
    }};

const Test pet{
    "whose wolf sits in their chest boat or minecart can get in, and nobody else; called, it gets out and comes along",
    [] {
      for (const Name vehicle : {Name("kyr_boats:chest_boat"), Name("kyr_minecarts:minecart")}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        meadow.cover(at + Pos{-8, -1, 2}, at + Pos{8, -1, 8}, "kyr_core:water_source");
        // One layout serves both vehicles: a node of dirt replaces the water at z + 2 and carries
        // a rail for the minecart, while the boat goes on the water at z + 3. The water has to be
        // laid first, or it would cover the dirt.
        set_node(at + Pos{0, -1, 2}, {"kyr_core:dirt"});
        set_node(at + Pos{0, 0, 2}, {"kyr_minecarts:rail_v2", 0});
        const Pos place = at + (vehicle == "kyr_minecarts:minecart" ? Pos{0, 0, 2} : Pos{0, -1, 3});
        Object wolf = add_entity(Vec(at) + Vec{0.6, 0, 2.4}, "mobs_yrm:wolf");
        anna.go(Vec(at)).holds("kyr_mobitems:bone 64");
        // Gives a bone at a time until the wolf no longer reads as "not tame". The limit of 60
        // keeps the loop finite and within the stack of 64.
        for (int i = 0; i < 60 && contains(anna.line("aim wolf"), "not tame"); ++i) anna.line("place");
        // Clicks only as long as the wolf isn't said to sit, since a click on a sitting wolf makes
        // it get up, as the end of this test relies on.
        for (int i = 0; i < 2 && !contains(anna.line("aim wolf"), "sits"); ++i) anna.line("place");
        anna.slot(2).holds(vehicle).aim(place, {0, 1, 0}).place();
        const Object seat = find(vehicle);
        anna.wait(20);
        SAME(values(vehicle, wolf.parent() == seat), values(vehicle, true));
        Hand ben(meadow.game, "ben");
        ben.go(Vec(at)).aim(seat).place();
        ben.wait(0.2);
        SAME(values(vehicle, wolf.parent() == seat, bool(ben.player().parent())), values(vehicle, true, false));
        anna.aim(seat).place();
        SAME(values(vehicle, anna.player().parent() == seat), values(vehicle, true));
        anna.keys({Key::sneak}).wait(0.2);
        anna.keys({}).wait(20);
        // Her getting out must not take the wolf along: it stays until she clicks on it below.
        SAME(values(vehicle, wolf.parent() == seat), values(vehicle, true));
        anna.aim(wolf).place();
        anna.go(Vec(at) - Vec{0, 0, 12}).wait(10);
        // She went 12 nodes back from the bank while the wolf was beyond it, so less than 9
        // between them means that it got out and followed.
        SAME(values(vehicle, distance(wolf.pos(), anna.player().pos()) < 9), values(vehicle, true));
      }
    }};

const Test cargo{
    "the sheep in somebody's boat is still there when they come back into the game", [] {
      // Whether the sheep or the boat enters the world first is varied, as the order of the
      // entities may matter when they are loaded again.
      for (const bool begins_with_sheep : {false, true}) {  // which then also falls asleep first
        // Declared before the game and so destroyed after it. The folder has to last through the
        // restart, which is to find the same world again.
        const TestFolder folder;
        Game game(flat_land(folder));
        Hand anna(game, "anna");
        anna.go({3, 8.5, 0}).wait(1);
        for (int x = -2; x <= 8; ++x)
          for (int z = 2; z <= 12; ++z) set_node({x, 8, z}, {"kyr_core:water_source"});
        if (begins_with_sheep) add_entity({3, 9, 4}, "mobs_yrm:sheep");
        anna.holds("kyr_boats:boat").aim({3, 8, 4}, {0, 1, 0}).place();
        if (!begins_with_sheep) add_entity({3, 9, 4}, "mobs_yrm:sheep");
        anna.wait(1);
        anna.aim(find("kyr_boats:boat")).place();
        anna.restart();
        anna.join("anna");
        anna.wait(2);
        // Looked up anew, since the game has been restarted since the boat was placed.
        const Object boat = find("kyr_boats:boat");
        SAME(values(anna.player().parent() == boat, find("mobs_yrm:sheep").parent() == boat), "true true");
        // Having the right parent could be a mere entry. Driving for two seconds and finding the
        // sheep still within two nodes shows that it is carried along.
        anna.keys({Key::up}).wait(2);
        SAME(distance(find("mobs_yrm:sheep").pos(), anna.player().pos()) < 2, true);
      }
    }};

const Test named{
    "boats and carts keep the name that they were given at an anvil, afloat and as items", [] {
      for (const Name item : {Name("kyr_boats:boat_spruce"), Name("kyr_minecarts:chest_minecart")}) {
        kyr_core::Meadow meadow;
        ItemStack ark = item;
        ark.meta().set("name", "Ark");
        ark.meta().set("description", "Ark");
        meadow.anna.go(Vec(meadow.at) + Vec{0, 0, -3}).holds(ark).aim(meadow.at.below(), {0, 1, 0}).place();
        meadow.wait(0.5);
        CHECK(contains(meadow.anna.line("objects"), " Ark ("));
        meadow.anna.keys({Key::sneak});
        // Takes the first entity, so the vehicle has to be the only one in the world at this
        // point. Its Object turns false once the hits have broken it, which ends the loop.
        for (Object vehicle = all_entities().front(); vehicle; meadow.wait(0.5)) meadow.anna.aim(vehicle).hit();
        bool lies_there = false;
        // A dropped item is an entity that keeps its stack as text. Entities without that field
        // give a null pointer and are passed over; for the others the stack is read back and its
        // name compared.
        for (const Object object : all_entities())
          if (const std::string* lying = object[item_entity::itemstring])
            lies_there |= ItemStack::read(*lying).meta().text("name") == "Ark";
        SAME(values(item, lies_there), values(item, true));
      }
    }};

const Test launched{
    "a boat that falls into the water floats on it, like one that is put there", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      meadow.cover(at - Pos{8, 2, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      for (const double height : {0.0, 0.5, 1.0, 2.0}) {
        Object boat = add_entity(Vec(at) + Vec{0, height, 0}, "kyr_boats:boat");
        meadow.wait(5, 0.1);
        // A floating boat rests 0.65 below the reference height, give or take 0.1. The water is
        // two nodes deep, so a boat that sank to the bottom would be clearly lower.
        const bool floats = std::abs(boat.pos().y - (at.y - 0.65)) < 0.1;
        SAME(cat("from ", height, floats ? " it floats" : " it lies"), cat("from ", height, " it floats"));
        // The next boat is dropped at the same place and would otherwise land on this one.
        boat.remove();
      }
    }};

const Test sunken{
    "a diver who gets into their boat reads how to get up to the air, and no walk takes them along the bottom", [] {
      kyr_core::Meadow meadow;
      const Pos at = meadow.at;
      // Seven layers of water, from y - 7 to y - 1. She and the boat are at about y - 6, with five
      // layers above them.
      meadow.cover(at - Pos{8, 7, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      meadow.anna.go(at - Pos{0, 6, 2}).holds("kyr_boats:boat").aim(at.below(6));
      CHECK(contains(meadow.anna.line("place"), "Oak Boat appears under water"));
      meadow.anna.line("aim boat");
      CHECK(contains(meadow.anna.line("place"), "keys sneak gets you off, and keys jump up to the air"));
      // Both forms of the line are tried, one with a goal and one with a distance ahead. Each must
      // give the advice and leave her within a node of where she was.
      for (const std::string& line : {cat("walk ", at.x + 6, " ", at.z), std::string("walk 5")}) {
        const Vec before = meadow.anna.player().pos();
        CHECK(contains(meadow.anna.line(line), "keys sneak gets you off, and keys jump up to the air"));
        CHECK(distance(meadow.anna.player().pos(), before) < 1);
      }
    }};

const Test slid_in{
    "a boat that comes off the land floats as deep as others, and doesn't run onto the next flat rock; off ice it does",
    [] {
      for (const Name ground : {"kyr_core:stone", "kyr_core:ice"}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        for (const int z : {16, 32}) force_node(at + Pos{0, 0, z});
        meadow.cover(at + Pos{-3, -1, 0}, at + Pos{3, -1, 30}, ground);
        const bool is_ice = ground == "kyr_core:ice";
        // The water is a gap in the ground: z + 3 to z + 14 between stone, but only z + 3 to z + 6
        // between ice.
        meadow.cover(at + Pos{-3, -1, 3}, at + Pos{3, -1, is_ice ? 6 : 14}, "kyr_core:water_source");
        anna.go(Vec(at) - Vec{0, 0, 2}).holds("kyr_boats:boat").aim(at + Pos{0, -1, 1}, {0, 1, 0}).place();
        anna.wait(1);
        anna.aim(find("kyr_boats:boat")).place();
        anna.turn(0, 0).keys({Key::up}).wait(20);
        const double z = find("kyr_boats:boat").pos().z - at.z;
        // Past z + 5 the boat has got into the water in both cases. The far stone begins at z +
        // 15, so there the boat must not get beyond that, while on ice it has to cross the gap and
        // run on.
        SAME(values(ground, z > 5, z > 15), values(ground, true, is_ice));
      }
    }};

const Test exits{
    "who gets out of a boat stands on it, and who leaves the game in it sits in it again", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      meadow.cover(at - Pos{8, 7, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      anna.go(Vec(at) + Vec{0, 0, -2}).slot(1).holds("kyr_boats:boat").aim(at.below(), {0, 1, 0}).place();
      // Lets go of sneak first, which is still held from getting out.
      const auto sit = [&] { anna.keys({}).aim(find("kyr_boats:boat")).place(), anna.wait(1); };
      // Waits five seconds before it looks, so that slow sinking shows. It tests only height and
      // breath, so it also holds for someone who sits in the boat; whether she does is checked
      // apart from it.
      const auto stands = [&] {
        anna.keys({}).wait(5);
        return anna.player().pos().y > at.y - 0.6 && anna.player().breath() == 10;
      };
      sit();
      anna.keys({Key::sneak}).wait(0.2);
      CHECK(stands());
      sit();
      anna.leave();
      anna.join("anna");
      CHECK(stands() && anna.player().parent() == find("kyr_boats:boat"));
      // In a low tunnel there is no room on it.
      meadow.cover(at + Pos{-8, 2, -8}, at + Pos{8, 2, 8}, "kyr_core:stone");
      anna.keys({Key::sneak}).wait(0.2);
      anna.keys({Key::jump}).wait(3);
      const Vec before = anna.player().pos();
      anna.keys({Key::jump, Key::up}).wait(1);
      // In the tunnel she need not be on the boat, but she must be able to move, here by more than
      // half a node in a second, and to breathe.
      CHECK(distance(before, anna.player().pos()) > 0.5 && anna.player().breath() == 10);
    }};

const Test parting{
    "who gets off a boat under way, or leaves the game in it, finds it where they were", [] {
      for (const bool leaves : {false, true}) {
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        meadow.cover(at + Pos{-3, -1, 3}, at + Pos{3, -1, 40}, "kyr_core:water_source");
        anna.go(Vec(at)).holds("kyr_boats:boat").aim(at + Pos{0, -1, 4}, {0, 1, 0}).place();
        anna.wait(1);
        anna.aim(find("kyr_boats:boat")).place();
        anna.keys({Key::up}).wait(2);
        if (leaves) {
          anna.leave();
          anna.join("anna");
        } else {
          anna.keys({Key::sneak}).wait(0.2);
        }
        anna.keys({}).wait(3);
        // One check for both cases: she has a parent exactly if she left the game in the boat.
        // Either way the boat must be within two nodes of her three seconds later, so it may not
        // have sailed on alone.
        CHECK(
            bool(anna.player().parent()) == leaves && distance(anna.player().pos(), find("kyr_boats:boat").pos()) < 2);
      }
    }};

const Test canal{
    "who gets off in a low canal or tunnel stays on this side of its walls", [] {
      for (const Name vehicle : {"kyr_boats:boat", "kyr_minecarts:minecart"}) {
        const bool is_boat = vehicle == "kyr_boats:boat";
        kyr_core::Meadow meadow;
        Hand& anna = meadow.anna;
        const Pos at = meadow.at;
        // Each line cuts into what the ones before have laid: a block of stone, then the closed
        // room at x + 2 to x + 4, then a passage one node wide and high at x. The wall between the
        // two is the single node at x + 1.
        meadow.cover(at + Pos{-1, -2, 2}, at + Pos{5, 3, 12}, "kyr_core:stone");
        meadow.cover(at + Pos{2, 0, 3}, at + Pos{4, 1, 11}, "air");  // a room without a door
        meadow.cover(at + Pos{0, 0, 1}, at + Pos{0, 0, 12}, "air");
        if (is_boat) meadow.cover(at + Pos{0, -2, 1}, at + Pos{0, -1, 12}, "kyr_core:water_source");
        else meadow.cover(at + Pos{0, 0, 1}, at + Pos{0, 0, 12}, "kyr_minecarts:rail_v2");
        anna.go(Vec(at) - Vec{0, 0.5, 0}).holds(vehicle).aim(at + Pos{0, is_boat ? -1 : 0, 1}).place();
        anna.wait(0.5);
        anna.aim(find(vehicle)).place();
        anna.turn(0, 0).keys({Key::up}).wait(2);
        // Makes sure that she is between the walls, which begin at z + 2, before she gets off; out
        // in the open the test would prove nothing.
        CHECK(anna.player().parent() && anna.player().pos().z > at.z + 2.5);
        anna.keys({Key::sneak}).wait(0.3);
        anna.keys({}).wait(1);
        // The column of the node she is in must be the passage's own. Had she been put through the
        // wall, it would be x + 2 or more.
        SAME(values(vehicle, bool(anna.player().parent()), node_at(anna.player().pos()).x),
            values(vehicle, false, at.x));
      }
    }};

const Test frozen{
    "a boat around which the water has frozen sails on over the ice", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, shore = at - Pos{4, 2, 4}, far = at + Pos{4, -1, 30};
      meadow.cover(shore, far, "kyr_core:water_source");
      anna.go(Vec(at) + Vec{0, 0, -5}).holds("kyr_boats:boat").aim(at - Pos{0, 1, 3}).place();
      anna.wait(3);
      // shore is at y - 2, so shore.above() begins at y - 1, and only the top layer turns to ice,
      // right where the boat floats. It therefore has ice around it and not just below.
      meadow.cover(shore.above(), far, "kyr_core:ice");
      anna.wait(1);
      anna.aim(find("kyr_boats:boat")).place();
      anna.turn(0, 0).keys({Key::up}).wait(3);
      // The boat was put at z - 3, so it must have covered about five nodes over the ice.
      CHECK(anna.player().parent() && anna.player().pos().z > at.z + 2);
    }};

const Test below_the_sea{
    "who gets out of a boat under water is still beside it, not in a cave below the sea", [] {
      kyr_core::Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, bottom = at.below(6);
      meadow.cover(bottom - Pos{8, 6, 8}, bottom + Pos{8, -1, 8}, "kyr_core:stone");
      meadow.cover(bottom - Pos{8, 0, 8}, at + Pos{8, -1, 8}, "kyr_core:water_source");
      // A cave two nodes high, straight below the boat's place, with two layers of rock left
      // between it and the sea floor. It is air that someone looking for room to get out could be
      // put into.
      meadow.cover(bottom.below(4), bottom.below(3), "air");
      anna.go(Vec(bottom) + Vec{0, -0.5, -2}).slot(1).holds("kyr_boats:boat").aim(bottom.below(), {0, 1, 0}).place();
      const Object boat = find("kyr_boats:boat");
      anna.aim(boat).place();
      anna.keys({Key::sneak}).wait(0.2);
      // Within two nodes is near enough to rule out the cave, whose floor lies about four nodes
      // below the sea floor.
      CHECK(!anna.player().parent() && distance(anna.player().pos(), boat.pos()) < 2);
    }};

}  // namespace
}  // namespace tarnwick::kyr_boats
