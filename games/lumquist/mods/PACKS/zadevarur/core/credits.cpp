// The command that names who made the game.
#include "zadevarur/parts.h"

namespace lumquist::br_core {

void load_credits() {
  register_command("credits", {.description = ".", .run = [] { return CommandAnswer(true, "."); }});
}

}  // namespace lumquist::br_core
