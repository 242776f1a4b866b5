/*
 * Plays short games with players joined through Hand, and compares what privileges, accounts and
 * commands answer with fixed texts. Ann bears the name from the settings and so counts as whoever
 * runs the server, while bob is an ordinary player. Registered privileges and the account of a
 * player together decide what he holds, and run_command measures the caller against that before a
 * command runs. State builds up within a test, so the order of its steps matters, and each test
 * starts from a game of its own.
 */
#include "engine/server/commands.h"
#include "engine/server/game.h"
#include "engine/server/joining.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

GameOptions play(bool server) {
  return {
      .game = "proving",
      .server = server,
      .settings = {{"mg_name", "flat"}, {"name", "ann"}},
      .pass_errors_on = true,
  };
}
// Keeps the order in which the set is walked, so the expected texts name privileges
// alphabetically.
std::string text_of(const Privileges& privileges) { return join({privileges.begin(), privileges.end()}, " "); }
std::string held(const std::string& name) { return text_of(privileges_of(name)); }

const Test ways_of_playing{
    "privileges follow from how one plays, and only the stored ones last", [] {
      {
        // The inner braces end this game before the one with a server starts, so that the two
        // don't overlap and "build" isn't known to the second.
        Game game(play(false));
        Hand hand(game, "bob");
        SAME(held("bob"), "ban debug give interact protection_bypass server shout teleport");
        // Of the two, just "fly" turns up in the next check: "build" is kept from those who play
        // alone.
        register_privilege("build", {.for_single_player = false});
        register_privilege("fly", {});
        SAME(held("bob"), "ban debug fly give interact protection_bypass server shout teleport");
        // Playing alone gives bob many privileges, but his account still holds the two that he
        // started with.
        SAME(text_of(stored_account("bob")->privileges), "interact shout");
        CHECK(run_command("bob", "/revoke bob all").text.ends_with("Without --server everybody may do all that"));
        SAME(held("nobody"), "");
      }
      Game game(play(true));
      Hand ann(game, "ann"), bob(game, "bob");
      // "rule" and "win" differ in for_admin, and ann gets the first without any grant but not the
      // second.
      register_privilege("rule", {.for_single_player = false, .for_admin = true});
      register_privilege("win", {.for_admin = false});
      SAME(held("ann"), "ban debug give interact protection_bypass rule server shout teleport");
      SAME(held("bob"), "fast fly interact shout teleport");
      // Replaces the stored set as a whole. Interact goes, as it isn't named, while fast, fly and
      // teleport stay, because bob has them without their being stored.
      set_privileges("bob", {"shout", "rule"});
      SAME(held("bob"), "fast fly rule shout teleport");
      // Shout is held and drops out; the other two come back in the order in which they were asked
      // for, not alphabetically.
      SAME(join(missing_privileges("bob", {"shout", "interact", "give"}), " "), "interact give");
      // A game may know others than the engine.
      const auto former = read_account.replace([](const std::string&) {
        // The same account for whatever name is asked, so carl has privileges below before he ever
        // joined. Nothing is added to what the handler returns: bob is left with "dance" alone,
        // and the former handler still gives his five.
        return std::optional(Account{.privileges = {"dance"}, .last_login = 5});
      });
      SAME(held("bob"), "dance");
      SAME(text_of(former("bob")->privileges), "fast fly rule shout teleport");
      SAME(run_command("bob", "/privs carl").text, "Privileges of carl: dance");
      // Somebody without an earlier login would give 0 here. The 5 shows that joining also takes
      // the account from the replaced handler.
      on_join.add([](Player, std::optional<long long> last_login) { SAME(last_login.value_or(0), 5); });
      Hand(game, "carl");
      Hand(game, "Carl");
    }};

const Test changes{
    "granting and revoking is reported for what changes in the stored set, offline too", [] {
      Game game(play(true));
      // Joining makes the account and leaving takes bob offline, so the changes below reach the
      // stored set alone.
      Hand(game, "bob").leave();
      std::string said;
      register_privilege("build",
          {
              .on_grant = [&](const std::string& name,
                              const std::string& by) { said += cat(name, " may build by ", by, "; "); },
          });
      on_grant.add([&](const std::string& name, const std::string& by, const std::string& privilege) {
        said += cat("+", name, " ", by, " ", privilege, "; ");
      });
      on_revoke.add([&](const std::string& name, const std::string& by, const std::string& privilege) {
        said += cat("-", name, " ", by, " ", privilege, "; ");
      });
      // From interact and shout to interact, build and fly: build and fly are granted, shout is
      // revoked, and interact is not reported since it stays. For build, the on_grant of the
      // privilege itself is heard before the callbacks for all privileges, and grants come before
      // revocations.
      set_privileges("bob", {"interact", "build", "fly"}, "ann");
      SAME(said, "bob may build by ann; +bob ann build; +bob ann fly; -bob ann shout; ");
      // A name without an account is passed over, and no account is made for it.
      set_privileges("lost", {"fly"});
      CHECK(!stored_account("lost"));
    }};

const Test typed{
    "commands check privileges, take any parameter and answer with a text", [] {
      Game game(play(true));
      Hand bob(game, "bob"), ann(game, "ann");
      register_command("echo",
          {
              .parameters = "<text>",
              .description = "Say it again",
              .run = [](const std::string& caller,
                         const std::string& text) { return CommandAnswer(true, cat(caller, "[", text, "]")); },
          });
      // Bob holds shout but not debug, so his refusal names debug alone. An answer made without
      // arguments counts as success with an empty text.
      register_command("quiet", {.privileges = {"debug", "shout"}, .run = [] { return CommandAnswer(); }});
      // The rows run in order within one game and build on each other. The time set to 18:30 is
      // read by the next row, and 12000 reads as 12:00 because a day has 24000 units. Bob is
      // refused "/give" for want of a privilege, but after "/grant bob ban" his "/ban ann" gets
      // past that check and fails on who ann is.
      const struct {
        const char *caller, *line;
        bool success;
        const char* text;
      } cases[] = {
          {"bob", "/echo one  two ", true, "bob[one  two ]"},
          {"bob", "/echo", true, "bob[]"},
          {"bob", "/", false, "There is no command \"/\". \"/help\" lists them."},
          {"bob", "/Echo x", false, "There is no command \"/Echo\". \"/help\" lists them."},
          {"bob", "/quiet", false, "You aren't allowed to run \"/quiet\". Missing privileges: debug"},
          {"ann", "/quiet", true, ""},
          {"bob", "/help echo", true, "/echo <text>: Say it again"},
          {"bob", "/help /echo", true, "/echo <text>: Say it again"},
          {"bob", "/help nothing", false, "There is no command \"/nothing\"."},
          {"bob", "/teleport 1, 2.5 ,-3", true, "Teleporting bob to (1,2.5,-3)."},
          {"bob", "/teleport ann", true, "Teleporting bob to ann."},
          {"bob", "/teleport ann 1,2,3", false, "You aren't allowed to teleport others. Missing privileges: server"},
          {"ann", "/teleport bob 4 5 6", true, "Teleporting bob to (4,5,6)."},
          {"ann", "/teleport nan,0,0", false, "Player nan,0,0 is not online."},
          {"ann", "/teleport 0,1e9,0", false, "That lies outside the world."},
          {"ann", "/teleport 30990,60,0", false, "That lies outside the world."},  // no land is made there
          {"ann", "/teleport", false, "Invalid usage, see /help teleport."},
          {"ann", "/spawnentity cow", false, "There is no entity \"cow\"."},
          {"ann", "/spawnentity writer", false, "There is no entity \"writer\". Did you mean diary:writer?"},
          {"ann", "/spawnentity diary:writer 0,x,0", false, "Invalid position: 0,x,0"},
          {"ann", "/spawnentity diary:writer 3000,0,0", false, "diary:writer can't be spawned there."},
          {"bob", "/give bob diary:book", false, "You aren't allowed to run \"/give\". Missing privileges: give"},
          {"ann", "/give bob", false, "Invalid usage, see /help give."},
          {"ann", "/give carl diary:book", false, "Player carl is not online."},
          {"ann", "/give bob diary:lost 3", false, "There is no item \"diary:lost 3\"."},
          {"ann", "/pulverize", false, "There is nothing in your hand."},
          {"bob", "/time", true, "It is 6:00."},
          {"bob", "/time 7:00", false, "You aren't allowed to set the time. Missing privileges: server"},
          {"ann", "/time 24:00", false, "Invalid time: write hour and minute, as in 18:30."},
          {"ann", "/time 18:30", true, "The time has changed."},
          {"bob", "/time", true, "It is 18:30."},
          {"ann", "/time 24000", false, "Invalid time: write hour and minute, as in 18:30."},
          {"ann", "/time 12000", true, "The time has changed."},
          {"bob", "/time", true, "It is 12:00."},
          {"ann", "/kill carl", false, "Player carl is not online."},
          {"ann", "/unban bob", false, "bob isn't banned."},
          {"ann", "/unban", false, "Invalid usage, see /help unban."},
          {"ann", "/ban ann", false, "You can't ban yourself."},
          {"ann", "/grant bob ban", true, "Privileges of bob: ban, fast, fly, interact, shout, teleport"},
          {"ann", "/revoke ann server", true,
              "Privileges of ann: ban, debug, give, interact, protection_bypass, server, shout, teleport. Whoever runs "
              "the server keeps them"},
          {"bob", "/ban ann", false,
              "ann can't be banned: there is no such player, the world is theirs, or the ban is there already."},
      };
      for (const auto& [caller, line, success, text] : cases) {
        const CommandAnswer answer = run_command(caller, line);
        // Both sides begin with the typed line, so that a difference shows which row it belongs
        // to, and success and text are compared in one go.
        SAME(cat(line, " ", answer.success, " ", answer.text), cat(line, " ", success, " ", text));
      }
      // The last teleport that succeeded for bob is the one by ann to 4 5 6; the refused ones
      // after it left him there.
      SAME(find_player("bob").pos(), Vec{4, 5, 6});
    }};

}  // namespace
}  // namespace engine
