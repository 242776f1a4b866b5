/*
 * Revokes all stored privileges of two joined players on a server and checks that they can still
 * fly, run and teleport.
 */
#include "engine/server/commands.h"
#include "engine/server/game.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

const Test on_a_server{
    "on a server everybody flies, runs and teleports, whatever is revoked", [] {
      Game game({
          .game = "proving",
          .server = true,
          .settings = {{"mg_name", "flat"}, {"name", "Ann"}},
          .pass_errors_on = true,
      });
      // The admin is "Ann" with a capital, so "ann" is an ordinary player here, just as bob is.
      Hand(game, "ann");
      Hand(game, "bob");
      for (const char* name : {"ann", "bob"}) {
        set_privileges(name, {"fly", "shout"});
        set_privileges(name, {});
        CHECK(stored_account(name)->privileges.empty() && privileges_of(name) == Privileges{"fly", "fast", "teleport"});
      }
      // Play gives privileges only to an account that was found.
      CHECK(!has_privilege("nobody", "fly"));
    }};

}  // namespace
}  // namespace engine
