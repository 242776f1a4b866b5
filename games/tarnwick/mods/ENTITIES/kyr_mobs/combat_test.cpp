/*
 * Plays out fights in a small flat world and checks how mobs hit, shoot, explode, strafe and find
 * their way. A test builds a World, puts mobs into it and lets time pass through the wait of its
 * player, anna; the mobs act only while she waits. Kinds made for these tests come from define,
 * with round numbers, so that the expected damage and distances can be worked out by hand. What
 * flying balls and the shooting hook report goes into the log in State, which belongs to the
 * running game.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_explosions/kyr_explosions.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

struct State {
  std::string log;
};
PerGame<State> state;
constexpr Box body{-0.3, 0, -0.3, 0.3, 1.9, 0.3};

void define() {
  register_mob(":try:zombie",
      {
          .type = "monster",
          .collisionbox = body,
          .hp_min = 20,
          .hp_max = 20,
          .damage = 3,
          .attack_type = "dogfight",
          .reach = 2,
      });
  // Lights its fuse within 3 nodes and puts it out from 6 on; in between, a burning fuse burns on.
  // The distances in the fuse test are chosen around these two bounds.
  register_mob(":try:stalker",
      {
          .type = "monster",
          .collisionbox = body,
          .attack_type = "explode",
          .reach = 3,
          .explosion_strength = 3,
          .explosiontimer_reset_radius = 6,
      });
  register_mob(":try:archer",
      {
          .type = "monster",
          .collisionbox = body,
          .attack_type = "shoot",
          .arrow = "try:ball",
          .shoot_interval = 1,
          .shoot_offset = 1,
      });
  register_arrow(
      ":try:ball", {.velocity = 6, .hit_player = [](Object, Player player) { state->log += player.name(); }});
}

// The ground is at y 8 with its top at 8.5, so who stands on it has y 8.5, and a node at y 9 is
// the first above ground. Without griefing, blasts take the branch that leaves nodes alone.
struct World {
  Game game;
  Hand anna{game, "anna"};
  explicit World(const char* griefing = "true")
      : game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}, {"mobs_griefing", griefing}},
            .pass_errors_on = true,
            .define = define,
        }) {
    force_node({3, 9, 3});
    anna.go({3, 8.5, 9});
  }
  Mob& put(Name name, Vec pos = {3, 8.5, 3}) { return *mob_of(add_entity(pos, name)); }
};

const Test melee{
    "a mob runs to its target and hits it about once a second, but not through a wall", [] {
      World world;
      const Mob& mob = world.put("try:zombie");
      const auto hurt_in = [&](double seconds) {
        world.anna.player().set_health(20);
        world.anna.wait(seconds);
        return 20 - world.anna.player().health();
      };
      // She starts six nodes away, so this takes the run and at least one blow of 3.
      CHECK(hurt_in(6) >= 3 && distance(mob.object.pos(), world.anna.player().pos()) < 3);
      const double hurt = hurt_in(5);
      // Five blows of 3 make 15 at most. Three would make 9, so more than 9 needs a fourth, even
      // though healing hides a part of the damage.
      CHECK(hurt > 9 && hurt <= 15);  // she also heals
      // A ring of stone, two high, around an empty middle at 3, 12. A mob pressed against it
      // stands about 1.8 from her, within its reach of 2, so it is can_strike and not the distance
      // that must keep its blows off.
      for (int x = 2; x <= 4; ++x)
        for (int z = 11; z <= 13; ++z)
          for (const int y : {9, 10}) set_node({x, y, z}, {x == 3 && z == 12 ? Name("air") : Name("kyr_core:stone")});
      world.anna.go({3, 8.5, 12});
      SAME(hurt_in(5), 0);
    }};

const Test no_cover{
    "who stands in gravel up to the waist is hit, too", [] {
      World world;
      Hand& anna = world.anna;
      anna.holds("kyr_core:gravel").turn(0, 90).place();
      // Without this, gravel that landed elsewhere would let the test pass with nothing in the
      // way.
      CHECK(node_name(node_at(anna.player().pos() + Vec{0, 0.1, 0})) == "kyr_core:gravel");
      world.put("try:zombie");
      anna.wait(8);
      CHECK(anna.player().health() < 18);
    }};

// They start about 1.8 apart, within reach, yet no blow gets through: the line between their legs
// passes x 3.5 at a height of 9.47, just under the table top at 9.5. can_strike's second try needs
// heights less than 1 apart, and here it is a full node. So the mob has to climb down first.
const Test corner{
    "a mob on a table comes down to whom it hunts in the corner behind", [] {
      World world;
      Hand& anna = world.anna;
      for (int x = 1; x <= 5; ++x)
        for (int z = 6; z <= 10; ++z)
          for (int y = 9; y <= 11; ++y)
            if (x == 1 || x == 5 || z == 6 || z == 10) set_node({x, y, z}, {"kyr_core:stone"});
      set_node({3, 9, 9}, {"kyr_crafting_table:crafting_table"});
      anna.go({4.2, 8.5, 9.2});
      world.put("try:zombie", {2.7, 9.5, 9.2});
      anna.wait(8);
      CHECK(anna.player().health() < 18);
    }};

const Test seats{
    "who hits a rider hits what it sits on", [] {
      World world;
      Mob& horse = world.put("try:zombie", {3, 8.5, 5});
      horse.passive = true;
      // From now on strike finds a parent on its target and turns the blow to that, which is why
      // the horse loses health and she keeps her 20.
      world.anna.player().attach(horse.object);
      world.put("try:zombie");
      world.anna.wait(3);
      SAME(values(horse.health < 20, world.anna.player().health()), values(true, 20));

      world.anna.player().detach();  // the horse, which nobody would have struck without them, is left in peace
      const double left = horse.health;
      world.anna.go({3, 8.5, -9}).wait(6);
      SAME(horse.health, left);
    }};

const Test fuse{
    "an exploding mob lights its fuse, which goes out when its target gets away", [] {
      World world;
      Mob& mob = world.put("try:stalker");
      const Object stalker = mob.object;
      // It must stay at z 3, so that her distance is simply z less 3.
      mob.run_velocity = mob.walk_chance = 0;
      const auto at = [&](double z, double seconds) {
        bool blinks = false;
        // Ten times 0.1 adds up to slightly less than 1, so without the margin a whole second
        // would get an eleventh step.
        for (double t = 0; t < seconds - 0.01 && stalker; t += 0.1) {
          world.anna.go({3, 8.5, z}).wait(0.1);
          // The bright texture comes and goes, so one sighting within the time counts as burning.
          blinks |= stalker && !stalker.texture_modifier().empty();
        }
        return !stalker ? "gone" : blinks ? "blinks" : "dark";
      };
      // The distances are 4, 2, 5 and 6.5: too far to light it, near enough, still too near to put
      // it out, and far enough.
      SAME(at(7, 0.6), "dark");
      SAME(at(5, 0.5), "blinks");
      SAME(at(8, 0.5), "blinks");
      SAME(at(9.5, 1), "dark");
      // The fuse had already burned for 1 second, and 1.2 more would make 2.2, while the next line
      // shows that 1.8 is enough to explode. That it only blinks here proves that relighting
      // starts from zero.
      SAME(at(5, 1.2), "blinks");
      SAME(at(5, 0.6), "gone");
      SAME(node_name({3, 8, 3}), "air");
    }};

const Test blast{
    "where mobs may not grief, a blast hurts but leaves the land whole", [] {
      World world("false");
      Mob &near = world.put("try:zombie", {5, 8.5, 3}), &far = world.put("try:zombie", {3, 8.5, 8});
      near.passive = far.passive = true;
      near.walk_chance = far.walk_chance = 0;
      const Object stalker = world.put("try:stalker").object;
      world.anna.go({3, 8.5, 5.5}).wait(3);
      CHECK(!stalker && node_name({3, 8, 3}) != "air");
      SAME(values(near.health < 20, far.health), values(true, 20));

      near.health = far.health = 20;
      near.invul_timestamp = far.invul_timestamp = 0;
      // A radius of 1 reaches 2 nodes, and near is exactly 2 away: 4 / 2 * 2 = 4 damage, which
      // leaves 16.
      entity_physics(near.object.pos() + Vec{2, 0, 0}, 1);
      SAME(cat(near.health, " ", far.health), "16 20");
      // The blast is some 20 nodes from far, so it is boom itself that removes the entity, not the
      // damage.
      boom(far.object, {20, 8.5, 20}, 1);
      CHECK(!far.object);
    }};

const Test shooting{
    "a mob shoots at whom it has a clear line to", [] {
      World world;
      Mob& mob = world.put("try:archer");
      world.anna.wait(0.4);  // it has seen her
      const auto wall = [](Name node) {
        for (int y = 9; y < 12; ++y)
          for (int x = 2; x < 5; ++x) set_node({x, y, 6}, {node});
      };
      const auto first_ball = [&] {
        Object found;
        // Five seconds at most. Once the interval of 1 second has passed, a shot is drawn with 60
        // percent at every step, so a mob with a clear line hardly ever stays silent that long.
        for (int step = 0; step < 50 && !found; ++step) {
          world.anna.wait(0.1);
          for (const Object object : all_entities())
            if (object.is("try:ball")) found = object;
        }
        return found;
      };
      wall("kyr_core:stone");
      CHECK(!first_ball());
      wall("air");
      const Object ball = first_ball();
      const Vec v = ball.velocity();
      // Nearly the whole speed of 6 goes along z, since both stand at x 3; a little may go up or
      // down.
      CHECK(v.z > 5.5 && v.z < 6.1 && std::abs(v.x) < 0.01 && ball[switch_] && *ball[_shooter] == mob.object);
      CHECK(*ball[_source_object] == mob.object);
      world.anna.wait(2);
      // The ball needs about a second for the six nodes. More than one may have hit by now, and
      // each adds her name.
      CHECK(state->log.starts_with("anna"));
      // With this hook, shoot returns before it makes a ball. It assigns rather than adds, so
      // names from balls still in flight are overwritten by a later shot. The 9.45 expected below
      // is the feet at 8.5 plus half the height of 1.9.
      mob.shoot_arrow = [](Mob&, Vec from, Vec way) { state->log = values(from, way.z > 0.9); };
      world.anna.wait(5);
      SAME(state->log, "(3,9.45,3) true");
    }};

const Test strafing{
    "a mob that strafes runs around its target, and backs away when it must", [] {
      double left[2];
      for (const bool avoids : {false, true}) {
        World world;
        Mob& mob = world.put("try:archer", {3, 8.5, 6});
        mob.strafes = true;
        mob.avoid_distance = 8;
        mob.shooter_avoid_enemy = avoids;
        double aside = 0;
        for (int step = 0; step < 20; ++step) {
          world.anna.wait(0.1);
          // The greatest distance counts, not the last, because strafing changes sides at random
          // and may bring it back.
          aside = std::max(aside, std::abs(mob.object.pos().x - 3));
        }
        CHECK(aside > 1);
        // The flag serves as the index: 0 without backing away, 1 with it. Both start three nodes
        // from her, well inside the 8, so only the flag makes the difference.
        left[avoids] = distance(mob.object.pos(), world.anna.player().pos());
      }
      CHECK(left[1] > left[0] + 0.2);
    }};

const Test phases{
    "a pillager shoots for a while, then runs at its prey, and so on in turn", [] {
      World world;
      Mob& pillager = world.put("mobs_yrm:pillager");
      // Eleven nodes leave it room to run; once within reach, close_in would stop it in either
      // phase.
      world.anna.go({3, 8.5, 14});
      std::string did;
      for (int step = 0; step < 60; ++step) {
        world.anna.wait(0.1);
        const char* does = pillager.speed() > 1.5 ? "runs " : "stands ";
        // Notes only changes, so the text lists the phases in order, however many steps they last.
        if (!did.ends_with(does)) did += does;
      }
      SAME(did, "stands runs stands runs ");
    }};

const Test ways{
    "a mob that hunts looks for a way around a wall, or breaks through", [] {
      const auto hunt = [](const char* griefing, bool is_closed) {
        World world(griefing);
        for (int x = -3; x < 10; ++x)
          for (int z = 0; z < 13; ++z)
            for (int y = 9; y < 12; ++y)
              if (z == 6 ? is_closed || x != 8 : x == -3 || x == 9 || z == 0 || z == 12)
                set_node({x, y, z}, {"kyr_core:stone"});
        Mob& mob = world.put("try:zombie");
        mob.pathfinding = 2;
        mob.view_range = 30;
        for (int i = 0; i < 300 && mob.object.pos().z < 7; ++i) {
          // Behind the wall it would lose sight of her and drop the hunt. It may also give up
          // after 15 seconds without a blow, and this loop can run for 30, so the next line sets
          // it on her again.
          mob.target_time_lost = 0;
          if (mob.state != "attack") mob.do_attack(world.anna.player());
          world.anna.wait(0.1);
        }
        // Counts the bottom row of the wall between the side walls: 11 when whole, 10 with the gap
        // or with one node broken out.
        int whole = 0;
        for (int x = -2; x < 9; ++x) whole += node_name({x, 9, 6}) != "air";
        return cat(mob.object.pos().z >= 7 ? "came " : "stayed ", whole);
      };
      SAME(hunt("true", false), "came 10");
      SAME(hunt("false", true), "stayed 11");
      SAME(hunt("true", true), "came 10");
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
