/*
 * Plays short scenes with one player on a small stone floor and compares place, velocity, health
 * and breath with worked-out values. Each test builds its own Land, which adds the player at its
 * start and removes her at its end. A scene changes nodes with fill, sets the keys, lets time pass
 * with run and then looks at her; keys, place and nodes carry over to the next scene of the same
 * test. Settings changed on the way are removed again before the test ends.
 */
#include "engine/base/settings.h"
#include "engine/objects/body.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

void define() {
  register_node("a:stone", {});
  register_node("a:hay", {.groups = {{"fall_damage_add_percent", -50}}});
  register_node("a:slime", {.groups = {{"fall_damage_add_percent", -100}, {"bouncy", 80}, {"disable_jump", 1}}});
  register_node("a:fire", {.walkable = false, .damage_per_second = 3});
  register_node("a:ladder", {.walkable = false, .climbable = true});
  register_node("a:water", {.walkable = false, .liquid = Liquid::source, .viscosity = 1, .drowning = 2});
  prepare_players();
}

struct Land {
  SmallWorld world{define, 2};
  Player player;
  Land() {
    fill({-8, 0, -8}, {8, 0, 8}, "a:stone");
    player = add_player("ann", "");
    // The floor's nodes reach half a node above y = 0, so feet that stand on it are at 0.5.
    player.set_pos({0, 0.5, 0});
    run(0.1);
  }
  ~Land() { remove_player(player); }
  // Both corners are included. Ids are written straight into the blocks, which must already be
  // there, as the result of find_block isn't tested.
  static void fill(Pos low, Pos high, Name name) {
    for (int x = low.x; x <= high.x; ++x)
      for (int y = low.y; y <= high.y; ++y)
        for (int z = low.z; z <= high.z; ++z) find_block(block_of({x, y, z}))->ids[cell_of({x, y, z})] = id_of(name);
  }
  void keys(std::initializer_list<Key> keys) {
    Controls controls;
    for (const Key key : keys) controls.set(key);
    set_controls(player, controls);
  }
  void run(double seconds, double step = 0.1) {
    // The start just above 0 absorbs rounding: ten times 0.1 adds up to slightly less than 1, and
    // from 0 that would give an eleventh step. A time between two steps is rounded up, so 2.05
    // runs 21 steps.
    for (double t = 1e-9; t < seconds; t += step) step_players(step);
  }
};

const Test walking{
    "keys move a player along the look, with the factors of the speed", [] {
      Land land;
      Player ann = land.player;
      SAME(ann.velocity(), Vec(0, 0, 0));
      land.keys({Key::up});
      land.run(1);
      // The ground changes a velocity by up to 40 a second, so the pace of 4 is reached within the
      // first step of 0.1, and the way falls a little short of 4 nodes.
      CHECK(ann.pos().z > 3.6 && ann.pos().z < 4 && ann.pos().x == 0);
      SAME(length(ann.velocity()), 4);
      ann.set_look(M_PI / 2, 0);  // toward -x
      set_factor(ann, Factor::speed, "boots", 3);
      set_factor(ann, Factor::speed, "mud", 0.5);
      // Replaces the 0.5, so that the pace becomes 4 * 3 * 0.25 = 3.
      set_factor(ann, Factor::speed, "mud", 0.25);
      land.run(1);
      SAME(number_text(ann.velocity().x), "-3");
      remove_factor(ann, Factor::speed, "boots");
      remove_factor(ann, Factor::jump, "boots");
      land.keys({Key::right, Key::sneak});
      land.run(1);
      SAME(number_text(ann.velocity().z), "0.3");
      land.keys({});
      land.run(0.5);
      SAME(ann.velocity(), Vec(0, 0, 0));
    }};

const Test jumping{
    "a player jumps over one node, climbs, swims, and sneaking stays on the edge", [] {
      Land land;
      Player ann = land.player;
      land.fill({-8, 1, 2}, {8, 1, 3}, "a:stone");
      land.keys({Key::up});
      land.run(1);
      // The stones begin at z = 1.5 and her box reaches 0.3 ahead of her.
      SAME(number_text(ann.pos().z), "1.2");
      land.keys({Key::up, Key::jump});
      land.run(0.6);
      land.keys({});
      land.run(0.6);
      SAME(ann.pos().y, 1.5);
      land.keys({Key::down, Key::sneak});
      land.run(3);
      // Her middle is already past the edge at 1.5, but the rim of her box still rests on the
      // stone.
      CHECK(ann.pos().y == 1.5 && ann.pos().z < 1.5);
      // The starts, 0.01 apart, make her meet the edge at different moments within a step.
      for (int i = 0; i < 25; ++i) {  // also when she lets go of both keys just before it
        ann.set_pos({0, 1.5, 1.7 + i * 0.01});
        land.keys({Key::down, Key::sneak});
        land.run(0.6);
        land.keys({});
        land.run(0.5);
        SAME(values(i, ann.pos().y), values(i, 1.5));
      }
      land.keys({Key::down});
      land.run(1);
      SAME(ann.pos().y, 0.5);

      settings().set("autojump", true);
      ann.set_pos({0, 0.5, 0});
      land.keys({Key::up});
      land.run(2);
      CHECK(ann.pos().z > 3.6);
      // Two nodes are higher than the rise of 1.25 that is_at_step tries, so autojump must leave
      // her on the floor. Each step is checked, since a hop could be over by the end.
      land.fill({-8, 2, 2}, {8, 2, 3}, "a:stone");
      ann.set_pos({0, 0.5, 0});
      for (int i = 0; i < 20; ++i) {
        land.run(0.1);
        SAME(ann.pos().y, 0.5);
      }
      settings().remove("autojump");
      land.fill({-8, 2, 2}, {8, 2, 3}, "air");

      land.fill({5, 1, 5}, {5, 6, 5}, "a:ladder");
      ann.set_pos({5, 0.5, 5});
      land.keys({Key::jump});
      land.run(1);
      CHECK(ann.pos().y > 3 && ann.pos().y < 3.8);
      land.keys({});
      // On a ladder the velocity comes from the keys alone, so without keys she hangs still.
      land.run(1);
      SAME(ann.velocity(), Vec(0, 0, 0));

      land.fill({-8, 1, -8}, {-4, 6, -4}, "a:water");
      ann.set_pos({-6, 0.5, -6});
      land.keys({Key::jump});
      land.run(1.5);
      CHECK(ann.pos().y > 2.5 && ann.pos().y < 3.6);

      land.fill({5, 1, -8}, {8, 1, -5}, "a:water");
      land.fill({5, 1, -4}, {8, 2, -3}, "a:stone");  // a bank one node above the water
      ann.set_pos({6, 0.5, -7});
      land.keys({Key::up, Key::jump}), land.run(2);
      land.keys({}), land.run(1);
      SAME(ann.pos().y, 2.5);

      land.fill({0, 0, 0}, {0, 0, 0}, "a:slime");
      ann.set_pos({0, 0.5, 0});
      land.run(1);
      SAME(ann.pos().y, 0.5);
      ann.set_pos({2, 5, 0});
      land.run(0.1);  // nothing to jump off in the air
      CHECK(ann.velocity().y < 0);
    }};

const Test eyes{
    "the eyes are always somewhere", [] {
      Land land;
      Player ann = land.player;
      constexpr double nowhere = std::numeric_limits<double>::infinity();
      ann.set_eye_offsets({.first = {0, 5, 0}});
      // Refused as a whole, so the 5 from before stays. With the usual eye height of 1.6 that
      // makes 1.6 + 5 / 10 = 2.1.
      ann.set_eye_offsets({.first = {0, nowhere, 0}});
      ann.change_properties([](Properties& p) { p.eye_height = std::nan(""); });
      SAME(ann.eye_pos(), ann.pos() + Vec{0, 2.1, 0});
    }};

const Test falls{
    "a fall hurts by its height beyond five nodes and by the ground, before the velocity is gone", [] {
      Land land;
      static double speed;
      // land puts the speed of the impact back before it calls fall_damage, so rules see her on
      // the ground, still unhurt and still falling.
      on_health_change.observers.add([](Player player, double, HealthReason& reason) {
        if (reason.type != "fall") return;
        speed = player.velocity().y;
        CHECK(player.health() == 20 && player.pos().y == 0.5);
      });
      // From 10.4 the damage is floor(5.4) = 5 on stone and half of that on hay, where 2.5 leaves
      // 17. From 5.9 it is floor(0.9) = 0, and slime takes off all of it.
      struct {
        Name ground;
        double height, health;
      } falls[] = {{"a:stone", 5.9, 20}, {"a:stone", 10.4, 15}, {"a:hay", 10.4, 17}, {"a:slime", 20, 20}};
      // The result mustn't depend on the length of a step; cuts_of divides one of 1.0 into pieces
      // of at most 0.1.
      for (const double step : {0.05, 0.1, 1.0})
        for (const auto& [ground, height, health] : falls) {
          Land::fill({0, 0, 0}, {0, 0, 0}, ground);
          speed = 0;
          land.player.set_health(20);
          land.player.set_velocity({0, 0, 0});
          land.player.set_pos({0, 0.5 + height, 0});
          land.run(3, step);
          SAME(cat(ground, " ", height, " ", land.player.health()), cat(ground, " ", height, " ", health));
          CHECK(speed < -9 || health == 20);
        }
    }};

const Test landings{
    "water and ladders end a fall, and a slime throws the player back", [] {
      Land land;
      Player ann = land.player;
      land.fill({0, 1, 0}, {0, 1, 0}, "a:water");
      // On bare stone these 14.5 nodes would cost floor(9.5) = 9.
      ann.set_pos({0, 15, 0});
      land.run(4);
      SAME(ann.health(), 20);
      land.fill({3, 0, 0}, {3, 0, 0}, "a:slime");
      ann.set_pos({3, 12.5, 0});
      double highest = 0;
      land.run(1.6);
      for (int i = 0; i < 30; ++i) {
        land.run(0.1);
        highest = std::max(highest, ann.pos().y);
      }
      // A bounce of 80 percent returns 0.8 of the speed and so about 0.64 of the height: 12 nodes
      // give some 7.7, which is 8.2 above zero.
      CHECK(ann.health() == 20 && highest > 6 && highest < 9);
      land.run(15);
      SAME(ann.velocity(), Vec(0, 0, 0));
    }};

const Test nodes{
    "harmful nodes hurt once a second, and who has no air left drowns", [] {
      Land land;
      Player ann = land.player;
      land.fill({0, 1, 0}, {0, 1, 0}, "a:fire");
      land.run(2.05);
      SAME(ann.health(), 14);
      land.fill({0, 1, 0}, {0, 2, 0}, "a:water");
      land.run(6);
      SAME(ann.breath(), 7);
      land.run(16);
      // The 7 breaths left last 14 seconds; the next 2 seconds without air cost the 2 of the
      // water's drowning, from 14 to 12.
      SAME(cat(ann.breath(), " ", ann.health()), "0 12");
      ann.set_pos({5, 0.5, 5});
      land.run(3);
      // Breath comes back every half second, so 3 seconds give 6.
      SAME(ann.breath(), 6);
      ann.set_armor({{"immortal", 1}});
      ann.set_breath(0);
      ann.set_pos({0, 0.5, 0});
      land.run(5);
      SAME(ann.health(), 12);
    }};

const Test respawn{
    "the dead come back whole, where the last rule has placed them, else at the world's spawn point", [] {
      Land land;
      Player ann = land.player;
      static Pos bed;
      bed = {0, 0, 0};
      on_respawn.add([](Player player) {
        SAME(cat(player.health(), " ", player.breath()), "20 10");
        // A bed at y = 0 stands for no bed; the rule then leaves the place to others.
        if (bed.y) player.set_pos(bed);
        return bed.y != 0;
      });
      on_respawn.add([](Player) { return false; });
      const auto die = [&] { ann.set_breath(2), ann.set_health(0), ann.respawn(); };
      ann.respawn();
      SAME(ann.pos(), Vec(0, 0.5, 0));
      die();
      SAME(ann.pos(), spawn_point());
      settings().set("static_spawnpoint", "(3,4.5,-2)");
      die();
      SAME(ann.pos(), Vec(3, 4.5, -2));
      // This rule was added after the one of prepare_players, so its place wins over the static
      // spawn point.
      bed = {1, 2, 3};
      die();
      SAME(ann.pos(), bed);
      settings().remove("static_spawnpoint");
    }};

const Test turns{
    "however a player is turned, the yaw lies within one turn", [] {
      Land land;
      constexpr double turn = 2 * std::numbers::pi;
      // Just below zero, above one turn, exactly one turn, so little below zero that adding a turn
      // rounds to the turn itself, and many turns back.
      for (const double yaw : {-0.5, 7.0, turn, -1e-20, -100.0}) {
        land.player.set_look(yaw, 0);
        const double now = land.player.look_yaw();
        CHECK(now >= 0 && now < turn && std::abs(std::sin(now) - std::sin(yaw)) < 1e-9);
      }
    }};

const Test stored{
    "a player comes back as he was", [] {
      Land land;
      Player ann = land.player;
      ann.set_pos({1.5, 0.5, -2});
      ann.set_look(2, -0.25);
      ann.set_health(7);
      ann.set_breath(3);
      ann.set_wield_slot(4);
      ann.meta().set("home", "a \"place\"\n");
      set_factor(ann, Factor::gravity, "feather", 0.3);
      ItemStack stick(Name("gone:stick"), 3, 9);
      stick.meta().set("description", "Wand");
      Inventory& inventory = ann.inventory();
      inventory.set("main", 4, stick);
      inventory.set_size("armor", 6);
      // Sizes that differ from the defaults of add_player show that the lists come from the
      // record.
      inventory.set_size("main", 40);
      inventory.set("armor", 6, "a:stone 2");
      const std::string record = player_record(ann);
      remove_player(ann);
      CHECK(!ann && !find_player("ann") && players().empty());
      // Both names must take the new player, as ~Land removes the one in land.player.
      ann = land.player = add_player("ann", record);
      SAME(cat(ann.pos(), ann.look_yaw(), " ", ann.look_pitch(), " ", ann.health(), " ", ann.breath(), " ",
               ann.physics().gravity),
          "(1.5,0.5,-2)2 -0.25 7 3 0.3");
      SAME(ann.meta().text("home"), "a \"place\"\n");
      CHECK(ann.wielded() == stick && ann.inventory().get("armor", 6) == ItemStack("a:stone 2"));
      CHECK(ann.inventory().size("main") == 40 && ann.inventory().width("craft") == 3);
      SAME(player_record(ann), record);
      remove_player(ann);
      // One lacks its last byte, one breaks off early and one is no record at all; each must give
      // a new player with the defaults.
      for (const std::string& damaged : {record.substr(0, record.size() - 1), record.substr(0, 60), std::string("x")}) {
        ann = land.player = add_player("ann", damaged);
        CHECK(ann && ann.health() == 20 && ann.wielded().empty() && ann.inventory().size("main") == 32);
        remove_player(ann);
      }
    }};

}  // namespace
}  // namespace engine
