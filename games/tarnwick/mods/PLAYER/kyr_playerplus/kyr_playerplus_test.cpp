/*
 * Plays whole games through simulated hands and checks what players can observe: hunger, speed,
 * body shape, bones, flight, health. Each test starts its own game, puts players and nodes in
 * place, holds keys for some seconds and then reads the state. Waiting times are chosen against
 * the half-second rhythm of the slower rules and the pause between charged jumps, so changing
 * either can break them. Inside a test the checks often build on one another, since positions,
 * nodes and speed factors stay from one to the next.
 */
#include "engine/testing/fill.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_playerplus/kyr_playerplus.h"
#include "testing/flat_land.h"

namespace tarnwick::kyr_playerplus {
namespace {

// The top of the node at height 8, on which the players stand. Their feet are then in node 9 and
// their eyes, 1.6 higher, in node 10.
constexpr double ground = 8.5;

const Test costs{
    "jumps and strokes cost hunger, others push who stands still", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Player player = anna.player();
      // The idle second lets the jump cooldown run out and movement settle. The exhaustion is then
      // cleared, so the result holds just what these keys cost in this time.
      const auto cost = [&](Vec pos, std::initializer_list<Key> keys, double seconds) {
        anna.go(pos).keys({}).wait(1);
        kyr_hunger::set_exhaustion(player, 0);
        anna.keys(keys).wait(seconds);
        return kyr_hunger::get_exhaustion(player);
      };
      // 0.4 seconds is shorter than the 0.45 between charged jumps, so exactly one is paid for.
      SAME(cost({0, ground, 0}, {Key::jump}, 0.4), 50);
      const double jumped = cost({0, ground, 0}, {Key::jump}, 5);
      // That is 4 to 11 jumps at 50 each, wide enough for the time spent in the air.
      CHECK(jumped >= 200 && jumped <= 550);
      cost({0, ground, 0}, {Key::up, Key::aux1}, 0.2);
      // The sprint has to be under way before the jump, and what its start cost is cleared here.
      kyr_hunger::set_exhaustion(player, 0);
      anna.keys({Key::jump, Key::up, Key::aux1}).wait(0.1);
      const double leapt = kyr_hunger::get_exhaustion(player);
      CHECK(leapt == 200 || leapt == 300);  // a node may just have been run
      SAME(cost({0, ground, 0}, {Key::up}, 1), 0);
      fill({20, 9, -2}, {22, 11, 12}, "kyr_core:water_source");
      const double swum = cost({21, 10, 0}, {Key::up}, 2);
      // Strokes are charged by whole nodes, so the sum is a multiple of 10.
      CHECK(swum >= 20 && swum <= 60 && std::fmod(swum, 10) == 0);
      fill({220, 9, -2}, {222, 11, 12}, "kyr_core:water_source");
      cost({21, 10, 0}, {}, 1);
      const double rested = kyr_hunger::get_exhaustion(player);
      // Goes to a pool 200 nodes away and back. Were these ways taken for swimming, each would
      // cost some 2000, so this fails if a teleport no longer forgets the last position.
      for (const int x : {221, 21}) anna.go({1.0 * x, 10, 0}).wait(1);
      CHECK(kyr_hunger::get_exhaustion(player) - rested <= 20);  // as much as she sinks there

      Hand berta(game, "berta");
      anna.go({0, ground, 0}).keys({});
      // 0.4 is within the reach of 0.75, and both stand still, so each pushes the other away along
      // x.
      berta.go({0.4, ground, 0});
      anna.wait(0.5);
      CHECK(player.pos().x < -0.05 && berta.player().pos().x > 0.45);
    }};

const Test speeds{
    "soul sand holds back, and enchanted boots help", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Puts on boots of the given level, builds the column of three nodes under and at the feet,
      // and returns the speed that results. The boots are a stick, since the rules ask for the
      // enchantment and not for the item.
      const auto speed_on = [&](Name ground_node, Name below, Name feet, int level) {
        ItemStack boots = "kyr_core:stick";
        kyr_enchanting::set_enchantments(boots, {{"soul_speed", level}, {"depth_strider", level}});
        anna.player().inventory().set_size("armor", 5);
        anna.player().inventory().set("armor", 5, boots);
        anna.go({0, ground, 0});
        set_node({0, 8, 0}, {ground_node});
        set_node({0, 7, 0}, {below});
        set_node({0, 9, 0}, {feet});
        // Long enough for two looks of the slower rules, so the new nodes have been noticed.
        anna.wait(1.1);
        return anna.player().physics().speed;
      };
      SAME(speed_on("kyr_nether:soul_sand", "kyr_core:stone", "air", 0), 0.4);
      // Soul soil sets no factor of its own: the 0.4 is what the soul sand of the line before left
      // behind. In another order this would give a different number.
      SAME(speed_on("kyr_blackstone:soul_soil", "kyr_core:stone", "air", 0), 0.4);
      SAME(speed_on("kyr_nether:soul_sand", "kyr_core:packed_ice", "air", 0), 0.1);
      SAME(speed_on("kyr_nether:soul_sand", "kyr_core:stone", "air", 3), 1.615);
      // The same boots do nothing on plain stone, and the factor of the line before has to be
      // gone.
      SAME(speed_on("kyr_core:stone", "kyr_core:stone", "air", 3), 1);
      // In water the other enchantment counts: 3 / 3 + 0.75.
      SAME(speed_on("kyr_core:stone", "kyr_core:stone", "kyr_core:water_source", 3), 1.75);
    }};

const Test bodies{
    "bodies get low where their players do, and stay so without room above", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      // Height of the body, height of the eyes and colour of the name tag in one text, so a
      // failure shows all three.
      const auto shape = [&] {
        return cat(player.collision_box().y1, " ", player.eye_height(), " ", player.properties().nametag_color);
      };
      anna.go({0, ground, 0}).wait(0.6);
      SAME(shape(), "1.8 1.6 #E1E1E1E1");
      anna.keys({Key::sneak}).wait(0.1);
      // Sneaking lowers the eyes but not the box, and the last two digits make the name tag
      // transparent.
      SAME(shape(), "1.8 1.45 #E1E1E100");
      anna.keys({});
      fill({0, 9, -1}, {0, 10, 9}, "kyr_core:water_source");
      anna.go({0, ground, 0}).keys({Key::up, Key::aux1}).wait(0.7);
      SAME(shape(), "0.8 0.6 #E1E1E1E1");
      const Pos at = node_at(player.pos());
      fill(at - Pos{1, 0, 1}, at + Pos{1, 0, 1}, "air");
      // Takes the water away and lays stone right above the low body. Nothing makes the player
      // swim now, so the shape can stay low just because there is no room to get up.
      fill(at + Pos{-1, 1, -1}, at + Pos{1, 2, 1}, "kyr_core:stone");
      anna.keys({}).wait(1);
      SAME(shape(), "0.8 0.6 #E1E1E1E1");
      SAME(player.health(), 20);
      // Once the stone is gone the next steps find room and the body rises by itself.
      fill(at + Pos{-1, 1, -1}, at + Pos{1, 2, 1}, "air");
      anna.wait(0.6);
      SAME(shape(), "1.8 1.6 #E1E1E1E1");
    }};

const Test poses{
    "heads follow the look, trunks the way that is gone, arms what is held", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const auto turned = [&](Name bone) { return anna.player().bone(bone).rotation.value; };
      const auto close = [](double a, double b) { return std::abs(a - b) < 0.02; };
      anna.go({0, ground, 0}).turn(0, 40).wait(0.2);
      // 40 degrees are 0.698 radians, and looking down turns the head bone the negative way. An
      // empty hand leaves the arm at 0.
      CHECK(close(turned("Head_Control").x, -0.698) && turned("Arm_Right_Pitch_Control") == Vec{0, 0, 0});
      anna.holds("kyr_core:stick").wait(0.1);
      CHECK(close(turned("Arm_Right_Pitch_Control").x, 0.35) &&
            anna.player().bone("Wield_Item").position.value == Vec{0, 4.7, 3.1});
      anna.turn(0, 0).keys({Key::left}).wait(1);
      // Walking sideways is a quarter turn, about 1.57, away from the look, but the trunk follows
      // no farther than 0.7. The sign depends on the side, so it is dropped.
      CHECK(close(std::abs(turned("Body_Control").y), 0.7));
      anna.keys({Key::down}).wait(1);
      // Backwards is opposite to the look, and there the trunk lines up with the look instead of
      // twisting to its limit.
      CHECK(close(turned("Body_Control").y, 0));
    }};

const Test flights{
    "wings carry who jumps while falling, rockets drive, and the ground ends it softly", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      const Player player = anna.player();
      // The fall of 0.3 seconds comes first, because wings open for those who already move down.
      // The keys are released before it, so that the jump counts as newly pressed.
      const auto jump_off = [&](double height) {
        anna.keys({}).go({0, height, 0}).turn(0, 0).wait(0.3);
        anna.keys({Key::jump}).wait(0.1);
        return elytra(player).active;
      };
      // Without wings in the chest slot the same jump does nothing.
      CHECK(!jump_off(60));
      player.inventory().set("armor", 3, "kyr_armor:elytra");
      CHECK(jump_off(60));
      SAME(player.physics().gravity, 0.2);
      anna.turn(0, 60).wait(1);
      // At 60 degrees down look.y is about -0.87, which adds some 1.5 in this second to the 0.5 of
      // the start.
      const double diving = elytra(player).speed;
      CHECK(diving > 1 && player.velocity().z > 5);
      anna.turn(0, -60).wait(0.5);
      CHECK(elytra(player).speed < diving);
      ItemStack rocket("wex_fireworks:rocket");
      for (const double seconds : {3, 0}) {  // nobody has filled the second one
        rocket.meta().set("wex_fireworks:duration", seconds);
        anna.turn(0, 0).holds(rocket).use();
        anna.wait(0.3);
        // The speed is that of the rocket settings, and the one rocket in the hand has been used
        // up.
        SAME(values(elytra(player).speed, anna.player().wielded().count), "3.5 0");
        anna.keys({}).go({0, ground, 0}).wait(0.1);
        // Being set on solid ground closes the wings, and that must end a rocket which still had
        // seconds to burn and bring back normal gravity.
        CHECK(!elytra(player).active && elytra(player).rocketing == 0 && player.physics().gravity == 1);
        CHECK(jump_off(60));
      }
      CHECK(jump_off(16));
      // Gives the low flight up to 20 seconds to come down, and goes on as soon as the wings
      // close.
      for (int i = 0; i < 200 && elytra(player).active; ++i) anna.wait(0.1);
      CHECK(!elytra(player).active);
      SAME(player.health(), 20);

      CHECK(jump_off(60));  // and glides on after an absence
      anna.keys({}).wait(0.5);
      // Leaves in mid-air. The flight is known afterwards by the mark that glide() stores with the
      // player when the wings open.
      anna.leave();
      anna.join("anna");
      anna.wait(0.5);
      CHECK(elytra(anna.player()).active);
      for (int i = 0; i < 600 && elytra(anna.player()).active; ++i) anna.wait(0.1);
      CHECK(!elytra(anna.player()).active);
      SAME(anna.player().health(), 20);
    }};

const Test dives{
    "who glides down steeply, or backwards with raised eyes, lands unhurt by looking level", [] {
      // Positive angles look down, negative ones up. With raised eyes the speed falls below zero
      // and the flight goes backwards.
      for (const int down : {15, 30, 50, -30, -60}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "6"}}});
        Hand anna(game, "anna");
        anna.player().inventory().set("armor", 3, "kyr_armor:elytra");
        anna.go({0, 90, 0}).wait(0.3);
        anna.keys({Key::jump}).wait(0.1);
        anna.keys({}).turn(0, down);
        // The advice is the opposite of the angle: who looks 30 down is told to turn up 30, which
        // makes the look level.
        const std::string pull = cat("turn ", down > 0 ? "up " : "down ", std::abs(down));
        // The wait has to break off before the ground and name the turn. The test then enters that
        // very line, so the advice is proven by following it.
        CHECK(contains(anna.line("wait 60"), pull));
        anna.line(pull);
        anna.line("wait 60");
        // The angle is compared as well, just so that a failure tells which one it was.
        SAME(values(down, anna.player().health(), anna.player().pos().y < 10), values(down, 20, true));
      }
    }};

const Test friend_glides{
    "the line of a friend ends before somebody glides into the ground, and tells how they land", [] {
      // Both lines of the friend let time pass, one by waiting and one by walking, and either must
      // stop for the glider.
      for (const char* line : {"wait 60", "walk 100"}) {
        Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "6"}}});
        Hand anna(game, "anna"), ben(game, "ben");
        anna.player().inventory().set("armor", 3, "kyr_armor:elytra");
        anna.go({0, 40, 0}).wait(0.3);
        anna.keys({Key::jump}).wait(0.1);
        anna.keys({}).turn(0, 30);
        CHECK(contains(ben.line(line), "near anna: as anna; turn up 30 looks level"));
        // The friend acts as the glider, levels the look as he was told, returns to himself and
        // waits until she is down.
        for (const char* next : {"as anna", "turn up 30", "as ben", "wait 20"}) ben.line(next);
        SAME(values(line, anna.player().health(), anna.player().pos().y < 10), values(line, 20, true));
      }
    }};

const Test in_air{
    "who glides over the void is told to look up, and a walk leads nobody through the air", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "6"}}});
      Hand anna(game, "anna");
      anna.player().inventory().set("armor", 3, "kyr_armor:elytra");
      // Far below the land, where nothing solid ends the flight.
      anna.go({-300, -26900, -400}).wait(0.3);
      anna.keys({Key::jump}).wait(0.1);
      anna.keys({}).turn(0, 60);
      CHECK(contains(anna.line("wait 60"), "Void, which comes near: look up at once"));
      const Vec before = anna.player().pos();
      CHECK(contains(anna.line("walk -250 -400"), "in the air"));
      // The refused walk must not have moved her at all.
      SAME(anna.player().pos(), before);
    }};

const Test ceilings{
    "who swims under a low ceiling stays low there, whatever it is made of", [] {
      for (const Name ceiling : {"kyr_core:stone", "kyr_stairs:slab_stone", "kyr_chests:chest"}) {
        Game game("tarnwick");
        Hand anna(game, "anna");
        fill({0, 9, -1}, {0, 10, 12}, "kyr_core:water_source");
        // Replaces the upper layer of water, so between 3 and 9 just one node's height is left to
        // swim in. Slabs and chests don't fill their nodes, which makes them harder to notice than
        // stone.
        fill({0, 10, 3}, {0, 10, 9}, ceiling);
        anna.go({0, ground, 0}).keys({Key::up, Key::aux1}).wait(2);
        // Sneaking alone would choose a tall form. Under the ceiling it must not, or the body
        // would be stuck in it and not come out beyond 9.
        anna.keys({Key::up, Key::aux1, Key::sneak}).wait(0.3);
        anna.keys({Key::up, Key::aux1}).wait(6);
        SAME(values(ceiling, anna.player().pos().z > 9), values(ceiling, true));
      }
    }};

const Test coming_back{
    "who left the game in a low passage under water swims on through it", [] {
      for (const bool restarts : {false, true}) {
        TestFolder folder;
        Game game(flat_land(folder));
        Hand anna(game, "anna");
        // A block of stone with a channel one node high through it. The water reaches up a second
        // node at the first two places, where she can get in.
        fill({-1, 8, 0}, {1, 10, 12}, "kyr_core:stone");
        fill({0, 9, 0}, {0, 9, 12}, "kyr_core:water_source");
        fill({0, 10, 0}, {0, 10, 1}, "kyr_core:water_source");
        anna.go({0, ground, 0}).keys({Key::up, Key::aux1}).wait(3);
        const double left_at = anna.player().pos().z;
        // A restart is the harder case, since the land around her isn't loaded yet when she joins
        // and the ceiling has to be found all the same.
        if (restarts) anna.restart();
        else anna.leave();
        anna.join("anna");
        anna.keys({Key::up, Key::aux1}).wait(2);
        const Player player = anna.player();
        // Past 2 she has left the entrance and is under the low roof. Getting 2 farther shows that
        // she came back lying and not stuck in the stone.
        SAME(values(restarts, left_at > 2, player.pos().z > left_at + 2, player.health()),
            values(restarts, true, true, 20));
      }
    }};

// What hurts within a second, and how much.
std::string hurts(Hand& hand, double seconds) {
  Player player = hand.player();
  // Starts from full health, so the result is the loss within this time and not what earlier calls
  // left.
  player.set_health(20);
  hand.wait(seconds);
  return cat(20 - player.health());
}

const Test walls{
    "solid nodes and cacti hurt", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      kyr_hunger::set_hunger(anna.player(), 10);  // too little to heal
      // Takes away every privilege, as noclip spares its holder the harm, which is checked further
      // down.
      set_privileges("anna", {});
      anna.go({0, ground, 0});
      const auto in = [&](Name head) {
        set_node({0, 10, 0}, {head});
        // Slightly over a second, which gives time for two looks of the slower rules.
        return hurts(anna, 1.05);
      };
      anna.wait(0.5);
      SAME(in("kyr_core:glass"), "0");
      SAME(in("kyr_core:stone"), "2");
      set_privileges("anna", {"noclip"});
      SAME(in("kyr_core:stone"), "0");
      set_node({0, 10, 0}, {"air"});
      set_node({1, 8, 0}, {"kyr_core:sand"});
      set_node({1, 9, 0}, {"kyr_core:cactus"});
      // The body reaches 0.312 to each side, so at 0.2 it extends to 0.512, just past the border
      // of the node with the cactus.
      anna.go({0.2, ground, 0}).wait(0.5);
      SAME(hurts(anna, 1), "2");
      // 0.8 along the other axis the body is beside the cactus and no longer touches it.
      anna.go({0.2, ground, 0.8}).wait(0.5);
      SAME(hurts(anna, 1), "0");
    }};

const Test falls{
    "water, cobwebs and vines catch a fall, unless the ground comes first", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      Player player = anna.player();
      int x = 0;
      // Drops the player from 24 onto two nodes, the first above the second, and tells whether any
      // health was lost.
      const auto fall_through = [&](Name first, Name second) {
        x += 16;  // water spreads
        player.set_health(20);
        anna.go({x, 24, 0});
        set_node({x, 10, 0}, {first});
        set_node({x, 9, 0}, {second});
        anna.wait(3);
        return player.health() < 20 ? "hurt" : "safe";
      };
      SAME(fall_through("air", "air"), "hurt");
      SAME(fall_through("air", "kyr_core:water_source"), "safe");
      SAME(fall_through("kyr_core:cobweb", "air"), "safe");
      SAME(fall_through("kyr_core:vine", "air"), "safe");
      // The stone lies above the water and is met first, so the water can't help.
      SAME(fall_through("kyr_core:stone", "kyr_core:water_source"), "hurt");
      // No column was built at 0, so this is a fall onto bare ground, more than 31 nodes deep and
      // deadly.
      anna.go({0, 40, 0}).wait(4);
      CHECK(player.health() <= 0);
    }};

const Test blows{
    "blows reach only so far, and a second one at once adds only what it does more", [] {
      Game game("tarnwick");
      // The four with swords stand round berta, each 2 nodes away, so that reach plays no part in
      // the first blows.
      Hand berta(game, "berta"), anna(game, "anna"), carl(game, "carl"), dora(game, "dora"), emil(game, "emil");
      const Player victim = berta.player();
      anna.holds("kyr_tools:sword_wood").go({0, ground, 0});
      carl.holds("kyr_tools:sword_wood").go({2, ground, 2});
      dora.holds("kyr_tools:sword_iron").go({2, ground, -2});
      emil.holds("kyr_tools:sword_iron").go({4, ground, 0});
      berta.go({2, ground, 0}).wait(1);
      // Returns the health that this one blow took, which is 0 if it was ignored or didn't reach.
      const auto hit = [&](Hand& by) {
        const double before = victim.health();
        by.aim(victim).hit();
        return before - victim.health();
      };
      SAME(hit(anna), 4);
      SAME(victim.meta().whole("kyr_damage:damage_animation"), 1);
      // Equal to the blow just taken, so nothing is added. The iron sword does 6 and adds the 2
      // that are missing, and a second one like it again adds nothing.
      SAME(hit(carl), 0);
      SAME(hit(dora), 2);
      SAME(hit(emil), 0);
      SAME(victim.meta().whole("kyr_damage:invulnerable"), 1);
      // Long enough for both marks to go, after which a blow counts in full again.
      anna.wait(0.7);
      SAME(victim.meta().whole("kyr_damage:invulnerable") + victim.meta().whole("kyr_damage:damage_animation"), 0);
      // Blows may have moved her, so she is put back before the next one.
      berta.go({2, ground, 0});
      SAME(hit(anna), 4);
      anna.wait(0.7);
      // 3.5 nodes from anna is beyond the reach of the sword. The marks have run out before, so
      // the 0 can't come from them.
      berta.go({3.5, ground, 0});
      SAME(hit(anna), 0);
    }};

}  // namespace
}  // namespace tarnwick::kyr_playerplus
