/*
 * Presses buttons by hand and by arrow and measures how long power arrives behind the block that
 * carries them. A shared wall holds the block and the wire, and counting the steps with power
 * gives the length of a pulse in tenths of a second. Where the start of a pulse would be missed, a
 * repeater delays it and a lamp shows it.
 */
#include "testing/circuit.h"
#include "testing/flat_land.h"
#include "corvels_button/corvels_button.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off";
constexpr Name stone = "corvels_button:button_stone_off", oak = "corvels_button:button_wood_off";

// A button at the side of a block, and a wire behind it.
struct Wall : Circuit {
  // The button and the wire lie on opposite sides of the block, so the wire gets power only
  // through it.
  const Pos button = at + Pos{1, 0, 0}, behind = at - Pos{1, 0, 0};
  explicit Wall(void (*define)() = nullptr) : Circuit(define) {
    put(at, {"kyr_core:stone"});
    put(behind, {wire});
  }
  // For how many tenths of a second the wire has power.
  int pulse() {
    // Watches for 40 steps from now, so 40 means power all the time and 0 none at all. Whatever
    // passed before the call must be added.
    int steps = 0;
    for (int i = 0; i < 40; ++i) {
      game.step();
      steps += is_power_on(behind);
    }
    return steps;
  }
};

const Test presses{
    "a button powers the block behind it for its time, and pressing it again changes nothing", [] {
      Wall wall;
      Hand anna(wall.game, "anna");
      anna.go(Vec(wall.button) + Vec{2, -0.5, 0});
      for (const auto& [button, tenths] : {std::pair{stone, 10}, {oak, 15}}) {
        wall.put(wall.button, {button, 3});
        anna.aim(wall.button).place();
        wall.wait(0.3);
        CHECK(is_power_on(wall.behind));
        anna.place();
        // Three steps passed before the second press. A stone button then has about 7 left, 10 in
        // all; had the press started the time anew, the sum would be about 13 and the check would
        // fail.
        CHECK(std::abs(3 + wall.pulse() - tenths) <= 1);
        SAME(there(wall.button), cat(button, " 3"));
      }
      SAME(plain_text(item_def(oak).fields[_tt_help]->str()),
          "Provides redstone power when pushed\nPush duration: 1.5s\nPushable by arrow");
      // Digging a pressed one ends its signal.
      anna.aim(wall.button).place();
      wall.wait(0.3);
      anna.dig_now();
      wall.wait(0.3);
      CHECK(is_power_off(wall.behind));
    }};

const Test early{
    "a button's pulse keeps its length when somebody leaves and comes back shortly before or after they press it", [] {
      // Somebody arrives so long before the press, and the game may restart shortly after it.
      struct Case {
        double before;  // seconds
        bool restarts;
      };
      for (const Case& row : {Case{0.1, false}, {0.1, true}, {5, true}}) {
        const TestFolder folder;
        Game game(flat_land(folder));
        Hand anna(game, "anna");
        const Pos at{8, 12, 8}, button = at + Pos{1, 0, 0}, repeater = at - Pos{1, 0, 0}, lamp = at - Pos{2, 0, 0};
        anna.go(Vec(button) + Vec{2, 0, 0}).wait(row.before);
        set_node(at, {"kyr_core:stone"});
        // The repeater holds the pulse back, so that the lamp isn't lit before counting begins,
        // 0.2 seconds after the press.
        set_node(repeater, {"corvels_delayer:delayer_off_4", 3});
        set_node(lamp, {"corvels_lightstone:lightstone_off"});
        set_node(button, {stone, 3});
        anna.aim(button).place();
        anna.wait(0.2);
        if (row.restarts) {
          anna.restart();
          anna.join("anna");
        }
        // Counted over eight seconds, enough for the rest after a start and the delay. The whole
        // pulse of a stone button, 10 tenths, must still come, give or take one.
        int lit = 0;  // tenths of a second
        for (int i = 0; i < 80; ++i) {
          anna.wait(0.1);
          lit += node_name(lamp) == "corvels_lightstone:lightstone_on";
        }
        SAME(values(row.before, row.restarts, std::abs(lit - 10) <= 1, there(button)),
            values(row.before, row.restarts, true, cat(stone, " 3")));
      }
    }};

const Test left{
    "a button goes off in time also when whoever has pressed it is carried far away", [] {
      Wall wall;
      const Pos lamp = wall.behind - Pos{1, 0, 0};
      wall.put(wall.behind, {"corvels_delayer:delayer_off_4", 3});
      wall.put(lamp, {"corvels_lightstone:lightstone_off"});
      wall.put(wall.button, {stone, 3});
      // Lets the land fall asleep once the player is gone, which is the case to be tested.
      keep_active(wall.at, false);
      Hand anna(wall.game, "anna");
      anna.go(Vec(wall.button) + Vec{2, -0.5, 0}).wait(1);
      anna.aim(wall.button).place();
      anna.go(500, 0).wait(20);
      // The stay is kept short on purpose: a button that came out only now would leave the lamp
      // lit, as the repeater passes the change on later.
      anna.go(Vec(wall.button) + Vec{2, -0.5, 0}).wait(0.2);
      SAME(node_name(lamp), "corvels_lightstone:lightstone_off");
      SAME(node_name(wall.button), stone);
      // A second press shows that the button and the circuit still work after the sleep.
      anna.aim(wall.button).place();
      anna.wait(0.8);
      SAME(node_name(lamp), "corvels_lightstone:lightstone_on");
    }};

const Test arrows{
    "an arrow presses wooden buttons, and holds them while it stays", [] {
      Wall wall;
      Hand anna(wall.game, "anna");
      const auto shoot_at = [&](Name button) {
        wall.put(wall.button, {button, 3});
        anna.go(Vec(wall.button) + Vec{5, -0.5, 0}).slot(2).holds("kyr_bows:arrow 9");
        // The button lies towards negative x, so both parts are turned round to get the angle
        // downwards: 5 away and 1 below the eyes gives about 11 degrees.
        const Vec way = Vec(wall.button) - anna.player().eye_pos();
        anna.slot(1).holds("kyr_bows:bow").turn(90, std::atan2(-way.y, -way.x) * 180 / M_PI).place(1.2);
        wall.wait(0.5);
      };
      shoot_at(stone);
      SAME(wall.pulse(), 0);
      // An arrow left from this shot could lie near enough to hold the next button.
      for (Object arrow : all_entities()) arrow.remove();
      shoot_at(oak);
      // Power in all 40 steps is far more than the 15 of a plain press, so the arrow must be
      // holding the button.
      SAME(wall.pulse(), 40);
      for (Object arrow : all_entities()) arrow.remove();
      wall.wait(1.6);
      SAME(wall.pulse(), 0);
    }};

}  // namespace
}  // namespace tarnwick::corvel
