/*
 * Tests command blocks from the bare replacing of signs, through runs set off by redstone, up to
 * placing and editing by players. Each test builds a game of its own, so nothing carries over from
 * one to the next. Where commands have to be observed, define() registers two that write to a log
 * kept for each game. Other tests read the block's metadata, the node's name, the form or what
 * players were told.
 */
#include "testing/circuit.h"
#include "corvels_commandblock/corvels_commandblock.h"

namespace tarnwick::corvel::commandblock {
namespace {

struct State {
  // Each “note” adds “caller:text; ”, so one string shows who ran what and in which order.
  std::string log;
};
PerGame<State> state;

constexpr Name idle = "corvels_commandblock:commandblock_off", source = "corvels_torch:redstoneblock";

void define() {
  register_command("note",
      {
          .run =
              [](const std::string& caller, const std::string& text) {
                state->log += cat(caller, ":", text, "; ");
                // A failed answer on purpose: the lines after a “note” are still expected to run,
                // since action_on() doesn't look at the result.
                return CommandAnswer(false, "never told");
              },
      });
  // Needs a privilege that the commanders in these tests lack, so “secret” in the log would mean
  // that the check had failed.
  register_command("secret",
      {
          .privileges = {"ban"},
          .run =
              [](const std::string&, const std::string&) {
                state->log += "secret; ";
                return CommandAnswer();
              },
      });
}

// Stands in for a block. The functions hold a reference, so the map has to outlive the memory. A
// key that was never written reads as "", because the map's operator[] creates it empty.
Memory in(std::map<std::string, std::string>& texts) {
  return {[&texts](const char* key) { return texts[key]; },
      [&texts](const char* key, const std::string& text) {
        texts[key] = text;
        return true;
      }};
}

const Test placeholders{
    "signs in commands stand for players", [] {
      Circuit c(define);
      std::map<std::string, std::string> texts{{"commander", "carl"}};
      const std::string commands = "say @@n @@@c @x\n\ngive @p @f @@p\nlast @c@";
      // With nobody online the line with “@p” turns blank, which leaves three line breaks in a
      // row. The others need only the commander: “@@@c” is an escaped “@” followed by “@c”, so it
      // gives “@carl”.
      SAME(resolve_commands(commands, in(texts), c.at), "say @n @carl @x\n\n\nlast carl@");
      Hand anna(c.game, "anna"), bert(c.game, "bert");
      anna.go(Vec(c.at));
      // Anna stands at the block and Bert five nodes away, which makes them nearest and farthest.
      bert.go(Vec(c.at) + Vec{5, 0, 0});
      SAME(resolve_commands(commands, in(texts), c.at), "say @n @carl @x\n\ngive anna bert @p\nlast carl@");
    }};

const Test runs{
    "a block runs its lines once for each signal, until one isn't known or allowed", [] {
      Circuit c(define);
      const Pos at = c.at;
      c.put(at, {idle});
      // Written straight into the metadata, as no player places this block. Carl never joins the
      // game, and the lines still run in his name.
      meta(at).set("commander", "carl");
      // Powers the block from two sides and takes the sources away one by one. It must stay on
      // until the second is gone, and the log must show a single run. exchange() empties the log
      // for the next call.
      const auto runs = [&](const char* commands) {
        meta(at).set("commands", commands);
        c.put(at + Pos{1, 0, 0}, {source});
        c.put(at + Pos{0, 0, 1}, {source});
        c.wait();
        c.take(at + Pos{1, 0, 0});
        c.wait();
        SAME(node_name(at), "corvels_commandblock:commandblock_on");
        c.take(at + Pos{0, 0, 1});
        c.wait();
        SAME(node_name(at), idle);
        return std::exchange(state->log, "");
      };
      // The space after “two” is kept and the blank line passed over. “nothing” is no command, so
      // “note three” never runs.
      SAME(runs("note one two \n\nnote\nnothing\nnote three"), "carl:one two ; carl:; ");
      // Carl lacks “ban”, so the run ends at “secret” and the last “note” is left out.
      SAME(runs("note @c\nsecret\nnote"), "carl:carl; ");
      SAME(runs("/note"), "");
    }};

const Test example{
    "the example in its help gives the nearest player five apples", [] {
      Circuit c;
      Hand anna(c.game, "anna");
      // Without Creative Mode the form would have no field for the commands.
      is_creative.replace([](const std::string&) { return true; });
      anna.go(Vec(c.at) + Vec{2, 0, 0}).holds(ItemStack(idle)).aim(c.at.below(), {0, 1, 0}).place();
      anna.aim(c.at).place();
      anna.press({{"commands", "give @n kyr_core:apple 5"}, {"submit", "Submit"}});
      c.put(c.at.above(), {source});
      c.wait();
      SAME(anna.stacks("main").at(1).to_text(), "kyr_core:apple 5");
    }};

const Test editing{
    "who builds freely and has the privilege edits it; what can't be run isn't taken", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}},
          .pass_errors_on = true,
          .define = define,
      });
      Hand anna(game, "anna");
      constexpr Pos at{8, 60, 8};
      force_node(at);
      set_node(at.below(), {"kyr_core:stone"});
      Privileges privileges = privileges_of("anna");
      // This first try is made without “maphack”: the place must stay empty and the reason be
      // told.
      anna.go(Vec(at) + Vec{2, -0.5, 0}).holds(ItemStack(idle)).aim(at.below(), {0, 1, 0}).place();
      SAME(node_name(at), "air");
      SAME(plain_text(join(anna.told(), "|")),
          "Placement denied. You need the “maphack” privilege to place command blocks.");
      privileges.insert("maphack");
      set_privileges("anna", privileges);
      anna.place();
      SAME(meta(at).text("commander"), "anna");

      anna.aim(at).place();
      // The privilege alone isn't enough to edit: before Creative Mode is switched on below, the
      // form has no button to submit.
      CHECK(contains(plain_text(anna.form()), "No commands.") && !contains(anna.form(), "submit"));
      anna.close();
      is_creative.replace([](const std::string&) { return true; });
      // Gives the stored commands, a bar and the first 40 bytes of what was told, so one
      // comparison shows both what was kept and what was said. A curly quote takes three of these
      // bytes.
      const auto edit = [&](const char* commands) {
        anna.aim(at).place();
        anna.press({{"commands", commands}, {"submit", "Submit"}});
        return cat(meta(at).text("commands"), "|", strip_colors(plain_text(join(anna.told(), "|"))).substr(0, 40));
      };
      SAME(edit("note @c"), "note @c|");
      SAME(edit("/note"), "note @c|Error: The command “/note” does not ");
      CHECK(contains(anna.form(), "/note"));  // what was typed is there to be mended
      // One line that isn't allowed refuses the whole text, so the “note” before it isn't stored
      // either.
      SAME(edit("note\nsecret x"), "note @c|Error: You have insufficient privileges ");
      // Whoever writes the commands answers for them: they run with that player's rights.
      Hand bert(game, "bert");
      set_privileges("bert", privileges);
      bert.go(Vec(at) + Vec{0, -0.5, 2}).aim(at).place();
      bert.press({{"commands", "note"}, {"submit", "Submit"}});
      SAME(meta(at).text("commander"), "bert");

      anna.aim(at).place();
      // The block goes while Anna's editor is open.
      remove_node(at);
      CHECK(refuses([&] { anna.press({{"commands", "note"}, {"submit", "Submit"}}); }));
      SAME(plain_text(anna.told().back()), "Editing the command block has failed! The command block is gone.");
      // The memory's write looks at the node's name before it touches the metadata, so nothing is
      // left behind in the air.
      CHECK(!has_meta(at));
    }};

}  // namespace
}  // namespace tarnwick::corvel::commandblock
