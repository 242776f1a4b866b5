/*
 * Checks the order of key callbacks and the seconds they report, also across leaving and joining
 * again.
 */
#include "engine/server/server.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"

namespace engine {
namespace {

const Test keys{
    "keys tell when they go down, how long they are held and when they come up", [] {
      Game game("proving");
      Hand ann(game, "ann");
      std::string said;
      on_press.add([&](Player, Key key) { said += cat("press ", static_cast<int>(key), "; "); });
      on_hold.add([&](Player, Key key, double seconds) {
        said += cat("hold ", static_cast<int>(key), " ", seconds, "; ");
      });
      on_release.add([&](Player, Key key, double seconds) {
        said += cat("release ", static_cast<int>(key), " ", seconds, "; ");
      });
      ann.keys({Key::aux1, Key::jump});
      game.step();
      // Called in the order of the keys table, so jump comes first although aux1 was named first.
      SAME(std::exchange(said, ""), "press 4; press 6; ");
      ann.keys({Key::jump});
      game.step(0.25);
      // Both times count from the step in which the keys went down.
      SAME(std::exchange(said, ""), "hold 4 0.25; release 6 0.25; ");
      ann.leave();
      game.step();
      ann.join("ann");
      ann.keys({Key::jump});
      game.step();
      // Leaving with jump held gave no release, and the new visit begins with a fresh press.
      SAME(said, "press 4; ");
    }};

}  // namespace
}  // namespace engine
