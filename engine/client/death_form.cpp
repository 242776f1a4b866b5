// The way back into the game for those who died.
#include "engine/base/text.h"
#include "engine/client/forms.h"
#include "engine/client/records.h"

namespace engine {
namespace {

constexpr const char* name = "__builtin:death";

std::string text() {
  return cat("size[8,3]label[2.5,0.8;", form_escape(S("You died.").c_str()), "]", "exit_button[2,1.8;4,0.8;respawn;",
      form_escape(S("Respawn").c_str()), "]");
}

}  // namespace

void start_death_form() {
  // Other forms may take its place for a while. Closing those brings nobody back.
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    if (form != name) return false;
    if (fields.has("respawn")) player.respawn();
    return true;
  });
  on_respawn.add([](Player player) {
    close_form(player, name);
    return false;
  });
}

// Other forms come first: what a rule shows at a death is read before.
void show_death_forms() {
  for (const Player player : players())
    if (player.health() <= 0 && !open_form(player)) show_form(player, name, text());
}

}  // namespace engine
