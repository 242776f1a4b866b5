/*
 * Builds small circuits in a test game, works on them through a simulated hand and checks what
 * lamps, dust and pistons show afterwards. One test builds and plays at random from fixed seeds;
 * its toy compares the look of each place with the power that reaches it, once two looks in a row
 * are the same. The other tests lay out one circuit each and follow it step by step or after a
 * wait. Signals travel through a queue, so a check comes only after the game has been stepped on.
 */
#include "testing/circuit.h"
#include "engine/testing/test_folder.h"
#include "kyr_explosions/kyr_explosions.h"

namespace tarnwick::corvel {
namespace {

constexpr Name dust = "corvels:wire_00000000_off", lamp = "corvels_lightstone:lightstone_off", stone = "kyr_core:stone";
constexpr Name lever = "corvels_walllever:wall_lever_off", source = "corvels_torch:redstoneblock";
constexpr Name piston = "corvels_pistons:piston_normal_off", repeater = "corvels_delayer:delayer_off_1";

// A square of five by five places, on which somebody builds and plays at random.
class Toy {
 public:
  // The 25 places are centred on the circuit and listed in a fixed order, so a seed that fails can
  // be played again.
  Toy(Circuit& circuit, Hand& hand, std::int64_t seed) : circuit_(circuit), hand_(hand), random_(seed) {
    for (int z = 0; z < 5; ++z)
      for (int x = 0; x < 5; ++x) places_.push_back(circuit.at + Pos{x - 2, 0, z - 2});
  }

  void build() {
    for (const Pos pos : places_) place(pos);
    circuit_.wait(1);
  }
  // One random move. An empty place may be filled; a lever is clicked seven times out of eight and
  // otherwise dug; whatever else stands there is dug.
  void play() {
    const Pos pos = places_[pick(places_.size())];
    const Name there = node_name(pos);
    stand_at(pos);
    if (there == "air") {
      place(pos);
    } else if (!there.starts_with("corvels_walllever") || pick(8) == 0) {
      hand_.aim(pos).dig_now();
    } else {
      hand_.aim(pos).place();
      // Half of the clicks on a lever are followed by a second one after a single step, which
      // switches it back.
      if (pick(2)) {
        circuit_.game.step();
        hand_.place();
      }  // a pulse as short as can be
    }
    // Waits 0, 0.1, 0.2 or 0.3 seconds. With no wait the next move comes while signals of this one
    // are still queued.
    circuit_.wait(0.1 * static_cast<double>(pick(4)));
  }

  // What stands there, and what doesn't show what its neighbours say.
  std::string looks() const {
    std::string all;
    for (const Pos pos : places_) all += cat(corvel::there(pos), ", ");
    return all;
  }
  // Empty when all places agree with their surroundings. What is neither conductor nor effector
  // shows no power and is passed over, and so is what has "locked" in its name.
  std::string wrong() const {
    std::string all;
    for (const Pos pos : places_) {
      const Node node = get_node(pos);
      if (contains(node.name.str(), "locked") || (!is_conductor(node.name) && !is_effector(node.name))) continue;
      const bool shows_power = is_conductor(node.name) ? is_conductor_on(node) : is_effector_on(node.name);
      // The two cases are judged differently. Something lit must lead back to a real source, as
      // two lit wires would otherwise vouch for each other; something unlit is already wrong when
      // is_powered finds power at it.
      if (shows_power != (shows_power ? has_source(pos) : bool{is_powered(pos)}))
        all += cat(corvel::there(pos), " at ", pos, "; ");
    }
    return all;
  }

 private:
  // Both bounds count, so pick(4) asks for 0 to 3. The count must be at least 1.
  std::size_t pick(std::size_t count) {
    return static_cast<std::size_t>(random_.next(0, static_cast<std::int64_t>(count) - 1));
  }
  void stand_at(Pos pos) {
    constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    hand_.go(Vec(pos) + Vec(sides[pick(4)]) * 0.9 + Vec{0, 1.1, 0});
  }
  void place(Pos pos) {
    // The repeats are weights: of sixteen entries six are dust and two leave the place empty.
    constexpr Name kinds[] = {
        dust, dust, dust, dust, dust, dust, lamp, lamp, piston, lever, lever, source, stone, repeater, "air", "air"};
    const Name kind = kinds[pick(std::size(kinds))];
    if (kind == "air") return;
    stand_at(pos);
    // Aims at the upper face of the block below, so that the new node lands in pos itself.
    hand_.holds(ItemStack(kind)).aim(pos.below(), {0, 1, 0}).place();
  }

  // Dust passes power on in circles, so only a receptor at the end of the way counts.
  static bool has_source(Pos pos) {
    // The list is both the queue of places to visit and the record of those seen. With two wires
    // that power only each other it holds both, finds nothing new and ends with false. It grows
    // inside the loop, hence the index instead of an iterator.
    std::vector<Pos> ways{pos};
    for (std::size_t i = 0; i < ways.size(); ++i)
      for (const Pos from : is_powered(ways[i]).sources) {
        if (is_receptor_on(node_name(from))) return true;
        if (std::ranges::find(ways, from) == ways.end()) ways.push_back(from);
      }
    return false;
  }

  Circuit& circuit_;
  Hand& hand_;
  Random random_;
  std::vector<Pos> places_;
};

const Test rests{
    "a circuit that is left alone shows what its sources say, whatever was done to it", [] {
      // Declared before the circuit, so that the folder outlives the game that restarts in it.
      TestFolder world;
      Circuit c(nullptr, world);
      Hand anna(c.game, "anna");
      int resting = 0;
      for (int seed = 1; seed <= 30; ++seed) {
        Toy toy(c, anna, seed);
        toy.build();
        for (int i = 0; i < 25; ++i) toy.play();
        // Seeds 10, 20 and 30 restart right after the last move, when signals may still be
        // waiting. The player has to join again.
        if (seed % 10 == 0) {
          c.game.restart();
          anna.join("anna");
        }
        c.wait(2);
        const std::string before = toy.looks();
        c.wait(0.3);
        if (toy.looks() != before) continue;  // a clock
        ++resting;
        // The seed stands on both sides, so a failure tells which one to play again.
        SAME(cat(seed, ": ", toy.wrong()), cat(seed, ": "));
      }
      // Circuits that keep changing are skipped above; more than 20 of the 30 must have been
      // compared, or the test would prove little.
      CHECK(resting > 20);
    }};

// The torch feeds the dust, the dust leads round to the repeater, and that powers the stone on
// which the torch hangs. So each round turns the signal over, and the lamp beside the dust blinks.
const Test lengthened{
    "a clock runs on, in whatever moment somebody lays a wire beside it or digs that again", [] {
      Circuit c;
      const auto x = [&](int x, int z) { return c.at + Pos{x, 0, z}; };
      const Pos lit = x(3, 1), end = x(2, 3);
      c.put(x(0, 0), {stone});
      for (const Pos pos : {x(2, 0), x(2, 1), x(2, 2), x(1, 2), x(0, 2)}) c.put(pos, {dust});
      c.put(lit, {lamp});
      c.put(x(0, 1), {"corvels_delayer:delayer_off_4", 2});
      c.put(x(1, 0), {"corvels_torch:corvel_torch_on_wall", 3});
      c.wait(4);
      // True when the lamp showed exactly two looks within these steps, lit and unlit; a clock
      // that has stopped shows one.
      const auto blinks = [&](int steps) {
        std::set<Name> looks;
        for (int i = 0; i < steps; ++i) {
          c.game.step();
          looks.insert(node_name(lit));
        }
        return looks.size() == 2;
      };
      Hand anna(c.game, "anna");
      anna.go(Vec(end) + Vec{1, -0.5, 1}).holds(cat(dust, " 16"));
      constexpr int period = 16;  // steps
      std::string stopped;
      for (int moment = 0; moment < period; ++moment) {
        anna.aim(end.below(), {0, 1, 0}).place();
        // This watch lasts 17 steps and the next one 16, together 33, one more than two periods.
        // So each pass begins one step later in the period, and sixteen passes lay and dig the
        // wire at each of its moments.
        if (!blinks(period + 1)) stopped += cat("laid at ", moment, "; ");
        anna.aim(end).dig_now();
        if (!blinks(period)) stopped += cat("dug at ", moment, "; ");
      }
      SAME(stopped, "");
    }};

const Test loses{
    "a wire that lies alone on glass goes out with the block through which it had power", [] {
      Circuit c;
      const auto x = [&](int x) { return c.at + Pos{x, 0, 0}; };
      set_node(x(2).below(), {"kyr_core:glass"});
      c.put(x(-1), {source});
      c.put(x(0), {dust});
      c.put(x(1), {stone});
      c.put(x(2), {dust});
      c.wait();
      // Without this check the test would also pass if power had never come through the stone.
      CHECK(is_power_on(x(2)));
      Hand anna(c.game, "anna");
      anna.go(Vec(x(1)) + Vec{0, -0.5, 2}).aim(x(1)).dig_now();
      c.wait();
      CHECK(is_power_on(x(0)) && is_power_off(x(2)));
    }};

const Test goes{
    "a source takes its power along, however it goes", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      const Pos support = c.at, on_top = support.above(), beside = support + Pos{1, 0, 0};
      // One way for the lever to vanish. The name goes into both sides of the comparisons, so a
      // failure tells which way it was.
      struct Way {
        const char* name;
        void (*go)(Hand& anna, Pos source);
      };
      for (const Way& way :
          std::initializer_list<Way>{{"dug", [](Hand&anna, Pos source) { anna.aim(source).dig_now(); }},
              {"fallen", [](Hand&anna, Pos source) { anna.aim(source.below()).dig_now(); }},
              {"washed away", [](Hand&, Pos source) { set_node(source.above(), {"kyr_core:water_source"}); }},
              {"burnt", [](Hand&, Pos source) { set_node(source.above(), {"kyr_core:lava_source"}); }},
              {"blown up", [](Hand&, Pos source) { kyr_explosions::explode(Vec(source), 0.6); }}}) {
        c.put(support, {stone});
        c.put(beside, {dust});
        c.put(beside + Pos{1, 0, 0}, {lamp});
        anna.go(Vec(support) + Vec{-2, -0.5, 0}).holds(ItemStack(lever)).aim(support, {0, 1, 0}).place();
        anna.aim(on_top).place();
        c.wait();
        SAME(cat(way.name, " ", node_name(beside + Pos{1, 0, 0})), cat(way.name, " corvels_lightstone:lightstone_on"));
        way.go(anna, on_top);
        // Liquids need time to arrive, so the lever gets up to 300 steps to go; the loop ends as
        // soon as it has.
        for (int i = 0; i < 300 && is_receptor(node_name(on_top)); ++i) c.game.step();
        c.wait();
        SAME(cat(way.name, " ", node_name(beside + Pos{1, 0, 0})), cat(way.name, " ", lamp));
        // Takes the liquid's source away and lets the rest drain before the next way builds in the
        // same place.
        set_node(on_top.above(), {"air"});
        c.wait(5);
      }
    }};

const Test pulses{
    "a pulse of one step moves what it reaches once, through dust too", [] {
      Circuit c;
      const Pos watched = c.at, observer = watched + Pos{1, 0, 0};
      c.put(observer, {"kyr_observers:observer_off", 3});
      c.put(observer + Pos{1, 0, 0}, {dust});
      c.put(observer + Pos{2, 0, 0}, {lamp});
      c.put(observer + Pos{1, 0, 1}, {piston, 3});
      // Lets what the building itself set off die down, so that only the stone placed next is
      // recorded.
      c.wait(2);
      Hand anna(c.game, "anna");
      anna.go(Vec(watched) + Vec{-2, -0.5, 0}).holds(ItemStack(stone)).aim(watched.below(), {0, 1, 0}).place();
      std::string lamps, pistons;
      for (int i = 0; i < 12; ++i) {
        c.game.step();
        lamps += is_effector_on(node_name(observer + Pos{2, 0, 0})) ? '1' : '0';
        pistons += is_effector_on(node_name(observer + Pos{1, 0, 1})) ? '1' : '0';
      }
      // One character for each step: "010" is a pulse that lasted a single step, and the 0 at the
      // end shows that nothing stayed lit.
      CHECK(contains(lamps, "010") && lamps.ends_with("0"));
      SAME(pistons, lamps);
    }};

}  // namespace
}  // namespace tarnwick::corvel
