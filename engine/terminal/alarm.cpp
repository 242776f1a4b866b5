#include "engine/terminal/alarm.h"
#include <algorithm>
#include <iterator>
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/client/captions.h"
#include "engine/client/records.h"

namespace engine {
namespace {

std::string open_form_name(Player player) {
  const OpenForm* form = open_form(player);
  return form ? form->name : "";
}

}  // namespace

Alarm::Alarm(Player player)
    : player_(player),
      pos_(player.pos()),
      age_(exact_world_age()),
      health_(player.health()),
      breath_(player.breath()),
      form_(open_form_name(player)),
      captions_(captions(player)) {}

std::string Alarm::rings() {
  constexpr double carried_away = 8, fastest = 30;  // nobody walks or falls so far in a step
  if (!player_) return "leaving";
  const double health = std::exchange(health_, player_.health()), breath = std::exchange(breath_, player_.breath());
  const Vec pos = std::exchange(pos_, player_.pos());
  const double passed = exact_world_age() - std::exchange(age_, exact_world_age());
  const std::string form = std::exchange(form_, open_form_name(player_));
  if (health > 0 && health_ <= 0) return "your death";
  if (health_ < health) return "a wound";
  std::vector<std::string> heard;
  std::ranges::set_difference(captions(player_), captions_, std::back_inserter(heard));
  if (!heard.empty()) return cat("\"", plain_text(heard.front()), "\"");
  if (distance(pos, pos_) > carried_away + fastest * passed) return "a journey";
  if (const double half = player_.properties().breath_max / 2; breath > half && breath_ <= half) return "lack of air";
  return form_.empty() || form_ == form ? "" : "a window that opens";
}

}  // namespace engine
