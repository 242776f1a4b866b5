/*
 * Runs "/killme" with damage off and then on, and expects a refusal first and death second.
 */
#include "testing/meadow.h"

namespace brenmoor::game_commands {
namespace {

const Test killing{
    "who asks for it dies, or comes back at once where nobody is hurt", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Kept so that the last line can put the setting back for whatever runs next.
      const bool damage = settings().flag("enable_damage", false);
      settings().set("enable_damage", false);
      SAME(plain_text(anna.say("/killme")), "No static_spawnpoint defined");
      CHECK(anna.player().health() > 0);
      settings().set("enable_damage", true);
      anna.say("/killme");
      SAME(anna.player().health(), 0);
      settings().set("enable_damage", damage);
    }};

}  // namespace
}  // namespace brenmoor::game_commands
