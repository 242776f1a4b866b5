// kyr_criticals.cpp: who strikes another player while falling strikes harder; who runs pushes.
#include "kyr_luck/kyr_luck.h"
#include "kyr_sprint/kyr_sprint.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_criticals {
namespace {

// From 1.5 to below 2.5. Luck draws it towards one of the ends.
double draw_factor(double luck) {
  constexpr double least = 1.5;
  const double x = random_real();
  if (std::isnan(luck)) log_warning("[kyr_criticals] luck is not a number");
  // Runs from 0 at x = 0 to 1 at x = 1, but bends upwards between. With luck 1 and x = 0.5 it is
  // 0.75, a factor of 2.25 instead of 2.
  if (luck > 0) return least + (0.5 + luck) * x / (0.5 + luck * x);
  // The mirror image: luck -1 and x = 0.5 give 0.25, a factor of 1.75.
  if (luck < 0) return least + 0.5 * x / (0.5 - luck + luck * x);
  // Luck that is not a number fails both comparisons and ends here too, as if it were 0.
  return least + x;
}

void show_sparks(Object victim) {
  const Vec middle = kyr_util::get_object_center(victim), half{0.5, 0.5, 0.5}, drift{0.1, 0.1, 0.1};
  add_spawner({
      .pos = {middle - half, middle + half},
      .velocity = {-drift, drift},
      .life = {1, 2},
      .size = 1.5,
      .amount = 15,
      .seconds = 0.1,
      .texture = "kyr_particles_crit.png^[colorize:#bc7a57:127",
  });
  play_sound({.name = "kyr_criticals_hit"}, {.object = victim}, true);
}

std::optional<double> critical_hit_modifier(Object victim, double damage, kyr_damage::Reason& reason) {
  if (reason.type != "player") return {};
  const Object hitter = reason.direct;
  // Comes before the look at falling, so whoever sprints only pushes, even on the way down. An
  // empty result leaves the damage as it is.
  if (kyr_sprint::is_sprinting(hitter.name())) {
    victim.add_velocity(hitter.velocity());
    return std::nullopt;
  }
  // Standing still or rising is no fall.
  if (hitter.velocity().y >= 0) return {};
  show_sparks(victim);
  return damage * draw_factor(kyr_luck::get_luck(hitter.name()));
}

const Module module{
    "kyr_criticals", {.needs = {"kyr_damage"}}, [] { kyr_damage::register_modifier(critical_hit_modifier, -100); }};

}  // namespace
}  // namespace tarnwick::kyr_criticals
