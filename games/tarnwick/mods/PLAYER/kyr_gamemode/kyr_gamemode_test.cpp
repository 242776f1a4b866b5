/*
 * Says the gamemode command in a creative world: without a mode or with a known one it answers
 * with the same reason, while an unknown mode is refused as such.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "tarnwick.h"

namespace tarnwick::kyr_gamemode {
namespace {

const Test creative_world{
    "in a creative world the command tells why nothing changes", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"creative_mode", "true"}}});
      Hand anna(game, "anna");
      for (const char* line : {"/gamemode", "/gamemode survival"})
        SAME(plain_text(anna.say(line)), "This world is creative for everybody.");
      SAME(plain_text(anna.say("/gamemode hard")), "Gamemode hard does not exist.");
    }};

}  // namespace
}  // namespace tarnwick::kyr_gamemode
