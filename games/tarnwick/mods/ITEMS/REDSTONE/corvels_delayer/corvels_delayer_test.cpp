/*
 * Tests repeaters in small circuits: how long a signal takes, which way it goes, how side
 * repeaters lock one, and how a click changes the delay. Most tests put a repeater between an
 * input and a wire, let time pass and compare node names or the wire's power. Where timing
 * matters, the power is noted step by step as a string of 0 and 1, so length and place of a pulse
 * show in one comparison. The order of placing, waiting and taking away is part of each test,
 * because delayed signals are still on their way in between.
 */
#include "testing/circuit.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off", source = "corvels_torch:redstoneblock";
constexpr Name lever = "corvels_walllever:wall_lever_on";

Name repeater(const char* form) { return cat("corvels_delayer:delayer_", form); }
// The 24 characters cut off are “corvels_delayer:delayer_”, which leaves for example “off_1”. A
// name shorter than that makes substr() throw, so this is only for places where a repeater stands.
std::string state_at(Pos pos) { return get_node(pos).name.str().substr(24); }

const Test fallen{
    "a block that falls before a lit repeater passes its power on", [] {
      Circuit c;
      const Pos at = c.at, in = at - Pos{0, 0, 1}, out = at + Pos{0, 0, 1}, behind = out + Pos{0, 0, 1};
      c.put(behind, {wire});
      c.put(at, {repeater("off_1"), 0});
      c.put(in, {lever, 10});
      c.wait(1);
      // A second is far longer than the delay of 0.1, so the repeater has long been lit; only the
      // gap before it keeps the wire dark.
      CHECK(is_power_off(behind));
      // Arrives by falling, so it isn't put there by the circuit, and the wire behind it must
      // still come on.
      c.put(out.above(3), {"kyr_core:sand"});
      check_falling(out.above(3));
      c.wait(2);
      SAME(node_name(out), "kyr_core:sand");
      CHECK(is_power_on(behind));
    }};

const Test delays{
    "a repeater passes on a pulse as it was, so much later, and nothing backwards", [] {
      Circuit c;
      const Pos at = c.at, in = at - Pos{0, 0, 1}, out = at + Pos{0, 0, 1}, behind = out + Pos{0, 0, 1};
      // Its output goes through a block.
      c.put(out, {"kyr_core:stone"});
      c.put(behind, {wire});
      for (int delay = 1; delay <= 4; ++delay) {
        c.put(at, {repeater(cat("off_", delay).c_str()), 0});
        c.put(in, {lever, 10});
        std::string heard;
        for (int i = 0; i < 9; ++i) {
          // The lever stays for two steps, so the pulse is two characters long.
          if (i == 2) c.take(in);
          c.game.step();
          heard += is_power_on(behind) ? '1' : '0';
        }
        // Delay 1 gives 000110000 and delay 4 gives 000000110: the pulse keeps its length of two
        // and comes one step later for each setting, in nine steps altogether.
        SAME(heard, cat(std::string(delay + 2, '0'), "11", std::string(5 - delay, '0')));
      }
      // Dug before its delay is over, it sends nothing any more.
      c.put(in, {lever, 10});
      // The loop leaves a repeater with a delay of 0.4 seconds, so after 0.2 its signal is still
      // on the way.
      c.wait(0.2);
      c.take(at);
      c.take(in);
      c.wait(1);
      CHECK(is_power_off(behind));
      c.put(at, {repeater("off_4"), 0});

      // Now the power is at the output and a wire at the input: neither the repeater nor the wire
      // may react.
      c.put(behind, {source});
      c.put(in, {wire});
      c.wait(1);
      SAME(state_at(at), "off_4");
      CHECK(is_power_off(in));
    }};

const Test beat{
    "a pulse goes round in a ring of repeaters for ever, as long as it was, whoever walks or is away", [] {
      Circuit c;
      const Pos at = c.at, first = at + Pos{1, 0, 0}, second = first + Pos{0, 0, 1};
      // The wires are the four corners of the ring. Between them one repeater points to x + 1 and
      // the other, a row further, back to x - 1.
      for (const Pos corner : {Pos{0, 0, 0}, Pos{2, 0, 0}, Pos{2, 0, 1}, Pos{0, 0, 1}}) c.put(at + corner, {wire});
      c.put(first, {repeater("off_4"), 1});
      c.put(second, {repeater("off_4"), 3});
      Hand anna(c.game, "anna");
      anna.go(Vec(at) + Vec{0, -0.5, -2})
          .holds("corvels_torch:redstoneblock")
          .aim(at.below() - Pos{0, 0, 1}, {0, 1, 0});
      anna.place();
      anna.wait(0.2);
      // Taken away after a short while, the source leaves a pulse in the ring. If it stayed, the
      // ring would simply remain on.
      anna.aim(at - Pos{0, 0, 1}).dig_now();
      const auto beat = [&] {
        std::string heard;
        // 25 steps cover two rounds of twelve, so a beginning found in the first round has twelve
        // characters after it.
        for (int i = 0; i < 25; ++i) {
          anna.wait(0.1);
          heard += is_power_on(at) ? '1' : '0';
        }
        const std::size_t begin = heard.find("01");
        // Cut to start where the power comes on, so that beats heard at different moments can be
        // compared. Without such a start the whole string is returned and shows up in the failure.
        return begin == std::string::npos ? heard : heard.substr(begin + 1, 12);
      };
      const std::string before = beat();
      // On for two steps of twelve. A round takes 1.2 seconds: 0.4 for each repeater, and 0.2 more
      // for each as in a row.
      SAME(before, "110000000000");
      anna.wait(21, 0.03);
      SAME(beat(), before);
      anna.line("walk 3");
      anna.line("walk back 3");
      SAME(beat(), before);
      anna.go(Vec(at) + Vec{500, 0, 0}).wait(60);
      anna.go(Vec(at) + Vec{0, -0.5, -2}).wait(1);
      SAME(beat(), before);
    }};

const Test locking{
    "lit repeaters lock the one between them until both are off; then it follows its input", [] {
      Circuit c;
      const Pos at = c.at, left = at - Pos{1, 0, 0}, right = at + Pos{1, 0, 0}, in = at - Pos{0, 0, 1};
      const Pos power_left = left - Pos{1, 0, 0}, power_right = right + Pos{1, 0, 0};
      c.put(at, {repeater("off_3"), 0});
      // This one and the next point at the middle repeater from opposite sides.
      c.put(left, {repeater("off_1"), 1});
      c.put(right, {repeater("off_1"), 3});
      c.put(power_left, {source});
      c.put(power_right, {source});
      c.wait(1);
      SAME(state_at(at), "off_locked");
      c.put(in, {source});
      c.wait(1);
      // Power at the input changes nothing while it is locked.
      SAME(state_at(at), "off_locked");
      c.take(power_left);
      c.wait(1);
      // The right one still holds it.
      SAME(state_at(at), "off_locked");
      c.take(power_right);
      c.wait(1);
      // Lit, because the input got its power during the lock, and back at delay 3 from the
      // metadata.
      SAME(state_at(at), "on_3");

      // One that is dug lets go as well, and a new one is locked as it comes.
      c.put(power_left, {source});
      c.wait(1);
      SAME(state_at(at), "on_locked");
      Hand anna(c.game, "anna");
      // Digging the block beneath the left repeater takes the repeater along, so it is gone
      // without ever having been switched off.
      anna.go(Vec(at) + Vec{0, 0.5, 2}).aim(left.below()).dig_now();
      set_node(left.below(), {"kyr_core:stone"});
      c.wait(1);
      SAME(state_at(at), "on_3");
      c.put(left, {repeater("off_1"), 1});
      c.wait(1);
      // Comes beside a repeater that is already lit, so it has to lock itself as it is placed.
      c.put(at, {repeater("off_1"), 0});
      c.wait(1);
      SAME(state_at(at), "on_locked");
      c.take(power_left);
      c.wait(1);
      // Locked from the start, it had no delay stored and gets 1.
      SAME(state_at(at), "on_1");

      // In a row they never do.
      c.put(at + Pos{0, 0, 1}, {repeater("off_1"), 0});
      c.wait(1);
      // The one behind is lit and points at its back, not its side, so it is switched on but not
      // locked.
      SAME(state_at(at + Pos{0, 0, 1}), "on_1");
    }};

const Test choosing{
    "using a repeater chooses its delay, unless it is protected", [] {
      Circuit c;
      c.put(c.at, {repeater("off_1"), 2});
      Hand anna(c.game, "anna");
      anna.go(Vec(c.at) + Vec{0, -0.5, 2}).aim(c.at);
      std::string states;
      // Four clicks lead through all delays and back to the first; the names are compared at the
      // end of the test.
      for (int i = 0; i < 4; ++i) {
        anna.place();
        states += state_at(c.at) + " ";
      }

      // A shorter delay lets the end of a pulse overtake its beginning: then nothing arrives, and nothing stays on.
      const Pos in = c.at + Pos{0, 0, 1}, out = c.at - Pos{0, 0, 1};
      c.put(out, {wire});
      c.put(c.at, {repeater("off_4"), 2});
      c.put(in, {lever, 10});
      c.wait(0.2);
      // The click turns delay 4 into 1. The switching on was sent with 0.4 seconds and has about
      // half of that left, while the switching off that follows takes only 0.1.
      anna.place();
      c.take(in);
      c.wait(1);
      SAME(state_at(c.at), "off_1");
      CHECK(is_power_off(out));

      // From here on every place is protected, so the last click must leave the repeater at delay
      // 1.
      is_protected.replace([](Pos, const std::string&) { return true; });
      anna.place();
      SAME(states + there(c.at), "off_2 off_3 off_4 off_1 corvels_delayer:delayer_off_1 2");
    }};

}  // namespace
}  // namespace tarnwick::corvel
