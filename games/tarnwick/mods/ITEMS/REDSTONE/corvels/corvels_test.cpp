/*
 * Runs small circuits in a game and checks which nodes hold power as others are placed and taken.
 * define() adds a lamp, an ear and a crossing; the ear and the queued words write into one shared
 * string that the checks read. The first tests follow power through wires, blocks and devices, the
 * later ones look at the queue, at heat and at mounted devices. Within a test the steps build on
 * what the earlier ones left, so their order matters.
 */
#include "testing/circuit.h"
#include "corvels/queue.h"
#include "engine/testing/test_folder.h"

namespace tarnwick::corvel {
namespace {

constexpr Name wire = "corvels:wire_00000000_off", source = "corvels_torch:redstoneblock";

struct State {
  std::string heard;
};
PerGame<State> state;

// A lamp that obeys, one that only tells what it hears, and a crossing of two wires.
void define() {
  const auto becomes = [](Name node) { return [node](Pos pos) { swap_node(pos, {node}); }; };
  // The off lamp has just action_on and the lit one just action_off, so exactly one of
  // is_effector_off and is_effector_on holds for each form.
  const Effector lights_up{.action_on = becomes("try:lamp_on"), .rules = rules::alldirs};
  const Effector goes_off{.action_off = becomes("try:lamp_off"), .rules = rules::alldirs};
  register_node(
      ":try:lamp", ItemDef{}, [&](ItemDef& lamp) { lamp.fields.add(corvels({.effector = lights_up})); },
      [&](ItemDef& lamp) { lamp.fields.add(corvels({.effector = goes_off})); });
  Effector tells{};
  tells.action_change = [](Pos pos, const Node&, const Rule& rule, Name signal) {
    state->heard += cat(Pos(rule), signal, " ");
  };
  engine::register_node(":try:ear", ItemDef{.light_passes = true, .fields = {corvels({.effector = tells})}});
  // The order is the pattern of powered groups: place 0 has none, 1 the x group, 2 the z group and
  // 3 both. It must match the order of the groups in the rules below.
  const List<Name> crossing{"try:none", "try:x", "try:z", "try:both"};
  for (const Name name : crossing)
    engine::register_node(cat(":", name),
        ItemDef{
            .light_passes = true,
            .fields = {corvels({
                .conductor = Conductor{.states = crossing,
                    .rules = Rules::in_groups({{{1, 0, 0}, {-1, 0, 0}}, {{0, 0, 1}, {0, 0, -1}}})},
            })},
        });
}

bool is_lit(Pos lamp) { return node_name(lamp) == "try:lamp_on"; }

const Test walks{
    "power runs along wires and through one block, and goes when its last source goes", [] {
      Circuit c(define);
      const auto x = [&](int x, int z = 0) { return c.at + Pos{x, 0, z}; };
      // Wires at 0 to 4 lead from the source at -1 to a stone at 5. The lamp at 6 and the wire at
      // (5, -1) touch that stone; the lamp at (5, 2) stands behind a second stone.
      for (int i = 0; i < 5; ++i) c.put(x(i), {wire});
      c.put(x(5), {"kyr_core:stone"});
      for (const Pos lamp : {x(6), x(5, 2), x(2, 1)}) c.put(lamp, {"try:lamp_off"});
      c.put(x(5, 1), {"kyr_core:stone"});
      c.put(x(5, -1), {wire});
      c.put(x(-1), {source});
      SAME(node_name(x(0)), "corvels:wire_10100000_off");
      c.wait();
      SAME(node_name(x(0)), "corvels:wire_10100000_on");
      CHECK(is_lit(x(6)) && is_lit(x(2, 1)) && !is_lit(x(5, 2)) && is_conductor_on(get_node(x(5, -1))));
      // The source named is the last wire, not the stone it reaches through.
      CHECK(is_powered(x(6)).sources.front() == x(4) && is_power_on(x(4)) && !is_powered(x(5, 2)));

      c.put(x(3, -1), {source});
      c.wait();
      c.take(x(-1));
      c.wait();
      CHECK(is_power_on(x(0)) && is_lit(x(6)));
      c.take(x(3, -1));
      c.wait();
      CHECK(is_power_off(x(0)) && is_power_off(x(5, -1)) && !is_lit(x(6)) && !is_lit(x(2, 1)));

      // What doesn't spread into a block doesn't pass it.
      c.put(x(5, 3), {"kyr_core:stone"});
      c.put(x(5, 4), {source});
      c.wait();
      CHECK(!is_lit(x(5, 2)));
    }};

const Test services{
    "nodes that are placed or dug take, pass on and withdraw power at once", [] {
      Circuit c(define);
      const auto x = [&](int x, int z = 0) { return c.at + Pos{x, 0, z}; };
      c.put(x(0), {source});
      c.put(x(0, 1), {"try:lamp_off"});
      c.put(x(1), {wire});
      CHECK(is_power_on(x(1)));
      c.put(x(3), {"try:lamp_off"});
      c.wait();
      CHECK(is_lit(x(0, 1)) && !is_lit(x(3)));
      // The lamp at 3 has no link to the wire at 1 until the stone fills the gap between them.
      c.put(x(2), {"kyr_core:stone"});
      c.wait();
      CHECK(is_lit(x(3)));
      c.take(x(2));
      c.wait();
      CHECK(!is_lit(x(3)) && is_power_on(x(1)));
      c.take(x(0));
      c.wait();
      CHECK(!is_lit(x(0, 1)) && is_power_off(x(1)));

      // An "on" form without power goes out and keeps its byte.
      c.put(x(5), {"corvels:wire_00000000_on", 3});
      SAME(node_name(x(5)), "corvels:wire_00000000_off");
      // What was blown up withdraws its power and drops nothing.
      c.put(x(5, 1), {source});
      c.wait();
      CHECK(is_power_on(x(5)));
      SAME(on_blastnode(x(5, 1)).size(), 1);
      c.wait();
      CHECK(is_power_off(x(5)) && node_name(x(5, 1)) == "air");

      // A placed ear hears of each of its links, the powered one among them.
      c.put(x(-4), {source});
      c.put(x(-5), {"try:ear"});
      c.wait();
      // The ear at -5 has the source on its +x side, hence on for (1,0,0) and off for the opposite
      // link.
      CHECK(contains(state->heard, "(1,0,0)on ") && contains(state->heard, "(-1,0,0)off "));
    }};

const Test inputs{
    "a block that is placed beside powered dust switches on only those that take power from there", [] {
      Circuit c;
      const auto x = [&](int x) { return c.at + Pos{x, 0, 0}; };
      Hand anna(c.game, "anna");
      anna.go(Vec(x(1)) + Vec{0, -0.5, 2}).holds("kyr_core:stone 9");
      c.put(x(-1), {source});
      c.put(x(0), {wire});
      struct Row {
        Name device;
        int byte;
        bool takes_power;
      };
      constexpr Name repeater = "corvels_delayer:delayer_off_1", piston = "corvels_pistons:piston_normal_off";
      for (const Row& row :
          {Row{repeater, 0, false}, {repeater, 1, true}, {repeater, 3, false}, {piston, 1, false}, {piston, 3, true}}) {
        for (int i = 1; i <= 3; ++i) set_node(x(i), {"air"});
        c.put(x(2), {row.device, row.byte});
        // The stone goes in by hand against the top of the ground, so it lands at 1, between dust
        // and device.
        anna.aim(x(1).below(), {0, 1, 0}).place();
        c.wait(1);
        SAME(cat(row.device, " ", row.byte, " ", is_effector_on(node_name(x(2)))),
            cat(row.device, " ", row.byte, " ", row.takes_power));
      }
    }};

// The map block behind the piston begins where its head comes to stand.
const Test alone{
    "a clock moves its piston to and fro while nobody is near, and none of it is left behind", [] {
      TestFolder world;
      Game game(GameOptions{
          .game = "tarnwick",
          .world = world,
          .settings = {{"mg_name", "flat"}, {"kyr_superflat_classic", "true"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      lay_clock(anna);
      // Leads wires through a repeater to a piston that stands on glass, and sets a lever by the
      // clock. The lever is used twice with a short wait between, one pulse for the clock, before
      // the player leaves.
      for (const char* line : {"set 12 9 0 corvels:wire_00000000_off", "set 13 9 0 corvels:wire_00000000_off",
               "set 14 9 0 corvels_delayer:delayer_off_1 1", "set 15 8 0 kyr_core:glass",
               "give corvels_pistons:piston_normal_off", "give corvels_walllever:wall_lever_off", "go 18 -1",
               "aim 15 8 0 +y", "place", "go 8 -3", "slot 2", "aim 8 8 -1 +y", "place", "aim 8 9 -1", "place",
               "wait 0.2 0.1", "place", "leave"})
        anna.line(line);
      game.run(300);
      anna.join("anna");
      anna.wait(2);
      const Pos piston{15, 9, 0}, front{16, 9, 0};
      // A set, since the phase of the clock is unknown: thirty looks over three seconds must yield
      // the two whole states and nothing else. A head without its piston, or the reverse, would be
      // a third entry.
      std::set<std::string> seen;
      for (int i = 0; i < 30; ++i) {
        anna.wait(0.1);
        seen.insert(cat(node_name(piston), " ", node_name(front)));
      }
      SAME(join({seen.begin(), seen.end()}, ", "),
          "corvels_pistons:piston_normal_off air, "
          "corvels_pistons:piston_normal_on corvels_pistons:piston_pusher_normal");
    }};

const Test crossings{
    "a conductor with groups of links keeps their powers apart", [] {
      Circuit c(define);
      const auto x = [&](int x, int z = 0) { return c.at + Pos{x, 0, z}; };
      c.put(x(0), {"try:none"});
      c.put(x(1), {"try:lamp_off"});
      c.put(x(0, 1), {"try:lamp_off"});
      c.put(x(-1), {source});
      c.wait();
      CHECK(node_name(x(0)) == "try:x" && is_lit(x(1)) && !is_lit(x(0, 1)));
      // The second source touches only the z links, taking the pattern from 1 to 3; removing the
      // first leaves 2, so each lamp follows its own axis.
      c.put(x(0, -1), {source});
      c.wait();
      CHECK(node_name(x(0)) == "try:both" && is_lit(x(0, 1)));
      c.take(x(-1));
      c.wait();
      CHECK(node_name(x(0)) == "try:z" && !is_lit(x(1)) && is_lit(x(0, 1)));
    }};

void define_words() {
  queue::add_function("say", [](Pos, const queue::Params& params) { state->heard += cat(params.state, " "); });
  queue::add_function("change", [](Pos, const queue::Params& params) {
    state->heard += cat("change-", params.state, " ");
  });
}

const Test queued{
    "actions run in the next step, urgent ones first, replace those for the same links, and survive a restart", [] {
      TestFolder world;
      Circuit c(define_words, world);
      const Rule east{1, 0, 0}, strong{1, 0, 0, true};
      const auto say =
          [&](Name word, std::optional<Rule> rule = {}, double priority = 1, double time = 0, Name func = "say") {
            // owcheck is set just for actions with a link; those without all stay, as a, b and c
            // show.
            queue::add_action({
                .pos = c.at,
                .func = func,
                .params = {.rule = rule, .state = word},
                .time = time,
                .owcheck = rule.has_value(),
                .priority = priority,
            });
          };
      const auto heard = [&](int steps = 1) {
        std::string all;
        for (int i = 0; i < steps; ++i) {
          c.game.step();
          all += std::exchange(state->heard, "") + "|";
        }
        return all;
      };
      // Higher priority runs first, equal ones in the order they were added: a, then b and c. The
      // unknown function of "x" leaves no trace and stops nothing.
      say("b", {}, 0.5);
      say("a");
      say("c", {}, 0.5);
      say("late", {}, 1, 0.4);
      say("x", {}, 1, 0, "unheard of");
      SAME(heard(), "a b c |");
      SAME(heard(4), "|||late |");
      // Of the first four only 3 and 4 are left, 5 gives way to 6, and "change" doesn't displace
      // "say" for the same link.
      say("1", east);
      say("2", strong);
      say("3", east);
      say("4", strong);
      for (const Name word : {Name("5"), Name("6")}) say(word, east, 1, 0, "change");
      SAME(heard(), "3 4 change-6 |");
      // Turned round, the plain link does replace the waiting one that spreads, as cmpAny would
      // have it; above, the spreading 4 left the plain 3 alone.
      say("1", strong);
      say("2", east);
      SAME(heard(), "2 |");

      say("saved", east, 1, 0.3);
      queue::add_action({.pos = c.at, .func = "receptor_on", .params = {.rules = {strong, east}}, .owcheck = true});
      c.game.restart();
      SAME(heard(4), "|||saved |");
    }};

const Test heat{
    "what switches eight times at once burns out; heat wears off and goes with moved nodes", [] {
      Circuit c;
      const Pos pos = c.at, next = pos + Pos{1, 0, 0};
      // Starts at 1 because the call that burns it out ends the loop without being counted.
      int switches = 1;
      while (!do_overheat(pos)) ++switches;
      SAME(switches, 8);
      SAME(get_heat(pos), 0);
      for (int i = 0; i < 5; ++i) do_overheat(pos);
      do_overheat(next);
      // The new place of the first is the old place of the second. Heat must be read for both
      // before either is written, or the 1 would be lost under the 5.
      move_hot_nodes({{pos, next, {}, {}, {}}, {next, next + Pos{1, 0, 0}, {}, {}, {}}});
      CHECK(get_heat(pos) == 0 && get_heat(next) == 5 && get_heat(next + Pos{1, 0, 0}) == 1);
      c.wait(1);
      CHECK(get_heat(next) > 1 && get_heat(next) < 4 && get_heat(next + Pos{1, 0, 0}) == 0);
    }};

const Test mounted{
    "devices spread to what they are fixed to", [] {
      const auto spreads_to = [](Links links) { return Pos(*std::ranges::find(links, true, &Rule::spread)); };
      Game game("tarnwick");
      for (int byte = 0; byte < 6; ++byte) {
        // A direction that has no entry falls back to the first one, so a gap in the tables would
        // show as a wrong direction here.
        SAME(spreads_to(rules::buttonlike_get({{}, byte * 4})), facing_direction(byte * 4));
        SAME(spreads_to(rules::wallmounted_get({{}, byte})), wall_direction(byte));
      }
    }};

}  // namespace
}  // namespace tarnwick::corvel
