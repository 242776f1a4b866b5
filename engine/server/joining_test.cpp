/*
 * Plays through joining, leaving, chat, kicks, offered files and shutdown in small games, with a
 * Hand acting for each player. Most effects wait for the next step, so the tests step or run the
 * game between an action and its check. Tests that need a world to outlast its game give two games
 * the same folder, one after the other.
 */
#include "engine/server/joining.h"
#include <sys/wait.h>
#include <unistd.h>
#include <cmath>
#include "engine/base/log.h"
#include "engine/client/chat.h"
#include "engine/mapgen/mapgen.h"
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/testing/refusal.h"
#include "engine/terminal/hand.h"
#include "engine/testing/test_folder.h"
#include "engine/world/store.h"

namespace engine {
namespace {

// Each reason for a refusal is met once, then the ban is lifted and the same name gets in.
const Test names{
    "who may join", [] {
      Game game("proving");
      Hand ann(game, "Ann");
      ban("Ann");
      // ban only queues the kick, so Ann is gone after this step and not before.
      game.step();
      CHECK(!find_player("Ann"));
      // "ann" meets the rule on capital letters because the ban list holds exactly "Ann". "Ann"
      // has an account of her own, so her refusal comes from the ban.
      const struct {
        const char *name, *why;
      } cases[] = {
          {"", "\"\" can't be a player's name"},
          {"../x", "\"../x\" can't be a player's name"},
          {"twentyone_letters_long", "can't be a player's name"},
          {"ann", "there is a player \"Ann\": a name may not differ in its capital letters alone"},
          {"Ann", "Ann is banned"},
          {"bob", "bob is in the game already"},
      };
      join_game("bob");
      for (const auto& [name, why] : cases) CHECK(contains(refusal([&] { join_game(name); }), why));
      unban("Ann");
      join_game("Ann");
    }};

// The callbacks write into one string, which pins down both their order and what they can see
// while they run.
const Test callbacks{
    "joining and leaving, as modules see it", [] {
      TestFolder folder;
      const GameOptions options{
          .game = "proving", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true};
      std::string said;
      const auto listen = [&] {
        on_new_player.add([&](Player player) { said += cat("new ", player.name(), "; "); });
        on_join.add([&](Player player, std::optional<long long> last) {
          said += cat("join ", players().size(), last ? " again" : "", "; ");
        });
        on_leave.add([&](Player player, bool timed_out) {
          // The count of players is 0 here although ann was the only one: she is disconnected
          // before on_leave runs, but her inventory can still be read.
          said +=
              cat("leave ", players().size(), " ", player.inventory().get("main", 1).to_text(), " ", timed_out, "; ");
          player.meta().set("said", "bye");
        });
        on_shutdown.add([&] { said += cat("shutdown ", players().size(), "; "); });
      };
      {
        // The inner block ends this game before the second one opens the same folder. Its end
        // gives "shutdown 1" and then a leave that isn't a timeout.
        Game game(options);
        listen();
        Hand(game, "ann").holds("ground:stick");
        leave_game(find_player("ann"), true);
        join_game("ann");
      }
      SAME(said, "new ann; join 1; leave 0 ground:stick true; join 1 again; shutdown 1; leave 0 ground:stick false; ");
      Game game(options);
      // The mark was set inside on_leave, so finding it again proves that the player is saved
      // after the callbacks.
      SAME(join_game("ann").meta().text("said"), "bye");
    }};

const Test hearts{
    "who joins keeps the health that a rule allows beyond the usual", [] {
      Game game("proving");
      int most = 40;
      // Added before ann joins, so that her first visit already allows the 35 set below.
      on_join.add([&](Player player) { player.change_properties([&](Properties& p) { p.hp_max = most; }); });
      Hand ann(game, "ann");
      ann.player().set_health(35);
      // With a maximum of 40 she comes back with her 35; with 30 she is cut down to 30.
      for (const int now : {40, 30}) {
        ann.leave();
        most = now;
        ann.join("ann");
        SAME(ann.player().health(), std::min(35, now));
      }
    }};

const Test changed_land{
    "who comes back has room, whatever stands there now; who left in a wall is still in it", [] {
      Game game("proving");
      Hand bob(game, "bob"), ann(game, "ann");
      // The node above the feet: stone there leaves no room to stand on the old spot.
      const Pos head = node_at(ann.player().pos()).above();
      const Vec stood = ann.player().pos();
      const auto come_back = [&] {
        ann.join("ann");
        // Gives both whether there is room and whether she is still within four nodes of the old
        // spot.
        return cat(has_place(ann.player().pos()) ? "room, " : "no room, ", distance(ann.player().pos(), stood) < 4);
      };
      ann.leave();
      SAME(come_back(), "room, true");
      // On unchanged land the place is exactly the same, not merely near.
      SAME(ann.player().pos(), stood);
      ann.leave();
      set_node(head, {resolve("mapgen_stone")});
      SAME(come_back(), "room, true");
      // This time she walks into the stone herself and leaves there, so she isn't moved out of it
      // on her return.
      ann.go(stood).leave();
      SAME(come_back(), "no room, true");
    }};

const Test tower_gone{
    "who comes back where the ground has been dug away stands on what is left of it", [] {
      Game game("proving");
      Hand ann(game, "ann");
      const Vec ground = ann.player().pos();
      const Pos feet = node_at(ground + Vec{0, 0.1, 0});
      // Twenty stones from the feet upward make a tower whose top is 20 above the old ground.
      for (int up = 0; up < 20; ++up) set_node(feet.above(up), {resolve("mapgen_stone")});
      ann.go(ground + Vec{0, 20, 0}).wait(1);
      ann.leave();
      for (int up = 0; up < 20; ++up) set_node(feet.above(up), {"air"});
      ann.join("ann");
      ann.wait(4);
      // Full health shows that she didn't fall the 20 nodes, and the height that she is back on
      // the ground.
      SAME(values(ann.player().health(), std::round(ann.player().pos().y)), values(20, std::round(ground.y)));
    }};

const Test killed_in_dive{
    "who dives while the game is killed is in the same place afterwards", [] {
      TestFolder folder;
      const GameOptions options{.game = "proving", .world = folder, .settings = {{"mg_name", "flat"}}};
      constexpr Pos bottom{0, 12, 0};
      // The child plays the game that gets killed. It is forked before the parent has a game of
      // its own.
      const pid_t child = fork();
      if (child == 0) {
        Game game(options);
        Hand ann(game, "ann");
        force_node(bottom);
        // A closed basin: walls where x or z is 2 away, a floor at -1 and a lid at 6, which leaves
        // 3 by 3 nodes of water, 6 high.
        for (int x = -2; x <= 2; ++x)
          for (int y = -1; y <= 6; ++y)
            for (int z = -2; z <= 2; ++z) {
              const bool is_wall = std::abs(x) == 2 || std::abs(z) == 2 || y < 0 || y == 6;
              set_node(bottom + Pos{x, y, z}, {resolve(is_wall ? "mapgen_stone" : "mapgen_water_source")});
            }
        ann.go(bottom).wait(0.5);
        game.save();
        store().finish();
        // _exit runs no destructors, so ann never leaves properly and only what was saved above is
        // found later.
        _exit(0);
      }
      // The parent waits, or both processes would use the same world at once.
      waitpid(child, nullptr, 0);
      Game game(options);
      Hand ann(game, "ann");
      SAME(node_at(ann.player().pos() + Vec{0, 0.1, 0}), bottom);
    }};

const Test dug_away{
    "newcomers stand beside the mine that somebody has dug where all begin", [] {
      Game game("proving");
      Hand hand(game, "bob");
      const Pos feet = node_at(hand.player().pos() + Vec{0, 0.1, 0});
      // Nine nodes of air below the common start make a shaft into which a newcomer would drop.
      for (int deep = 1; deep <= 9; ++deep) set_node(feet.below(deep), {"air"});
      hand.join("ann");
      hand.wait(2);
      SAME(hand.player().health(), 20);
      // Less than a node below the start, so ann stands beside the shaft and not in it.
      CHECK(hand.player().pos().y > feet.y - 1);
    }};

const Test chat{
    "what is said is heard by all, unless a module swallows it or it is too much", [] {
      Game game(
          GameOptions{.game = "proving", .server = true, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand ann(game, "ann"), bob(game, "bob");
      on_chat.add([](const std::string&, const std::string& text) { return text == "secret"; });
      ann.say("hello");
      ann.say("secret");
      ann.say("/msg bob psst");
      ann.say("/nonsense");
      SAME(join(bob.told(), "|"), "<ann> hello|DM from ann: psst");
      SAME(join(ann.told(), "|"), "<ann> hello|Message sent.|There is no command \"/nonsense\". \"/help\" lists them.");
      // Seven more lines and "hello" make eight. The swallowed line and the two commands don't
      // count.
      for (int i = 2; i <= 8; ++i) ann.say("more");
      SAME(refusal([&] { ann.say("more"); }), "You may send 8 lines in 10 seconds. Wait a moment.");
      game.run(10);
      ann.say("again");
      // Seven times "more" and the one "again"; the refused line reached nobody.
      SAME(bob.told().size(), 8);
      set_privileges("ann", {});
      SAME(refusal([&] { ann.say("mute"); }), "You aren't allowed to speak in chat.");
    }};

const Test sent_away{
    "who is sent away hears why", [] {
      Game game("proving");
      Hand ann(game, "ann"), bob(game, "bob");
      kick("ann", "No griefing.");
      ban("bob");
      game.step();
      SAME(join(ann.told(), "|"), "You were sent away: No griefing.");
      SAME(join(bob.told(), "|"), "You were sent away: You are banned.");
      // The parting words were handed out by the call before, so now there is nothing left to
      // tell.
      SAME(refusal([&] { ann.told(); }), "ann isn't in the game any more");

      Hand carl(game, "carl");
      // The ban queues a kick, but carl leaves by himself before the step. The kick must not wait
      // for him when he is back.
      ban("carl");
      carl.leave();
      unban("carl");
      carl.join("carl");
      game.step();
      CHECK(find_player("carl"));
    }};

const Test media{
    "only files of the world are offered to players", [] {
      const TestFolder folder;
      Game game({.game = "proving", .world = folder, .settings = {{"mg_name", "flat"}}, .pass_errors_on = true});
      Hand(game, "ann");
      Hand(game, "bob");
      std::string there;
      const auto note = [&](const std::string& player) { there += player + " "; };
      make_folder(folder / "maps");
      write_file(folder / "maps/1.tga", "x");
      // A link that lies in the world but leads out of it must be refused as well.
      CHECK(symlink("/etc/passwd", (folder / "link").c_str()) == 0);
      // A path that is accepted by mistake fails the test and shows itself in the message.
      for (const std::string& path : {folder / "none", folder / "maps", folder / "link",
               folder / "maps/../../../etc/passwd", std::string("/etc/passwd")})
        if (offer_media(path)) SAME(path, "refused");
      CHECK(offer_media(folder / "maps/1.tga", "", note) && offer_media(folder / "maps/1.tga", "bob", note) &&
            !offer_media(folder / "maps/1.tga", "carl"));
      // Nothing is delivered until the step. Then the offer to all reaches ann and bob, and the
      // second one bob again.
      SAME(there, "");
      game.step();
      SAME(there, "ann bob bob ");
    }};

const Test stopping{
    "a shutdown is announced and comes when it is due", [] {
      Game game("proving");
      Hand ann(game, "ann");
      ann.say("/shutdown 2 bye");
      game.run(1.9);
      CHECK(!game.wants_to_stop());
      game.run(0.2);
      CHECK(game.wants_to_stop());
      // The announcement comes at once, the bare message when the two seconds are over.
      SAME(join(ann.told(), "|"), "*** The server shuts down in 2 seconds: bye|bye");
    }};

}  // namespace
}  // namespace engine
