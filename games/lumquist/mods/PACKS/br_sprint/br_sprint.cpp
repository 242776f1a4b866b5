/*
 * Lets players run while they hold two keys, and makes them pay for it with stamina. On every step
 * on_step reads the keys from the record of player_info, sets speed and view by the stamina that
 * is left, and only then changes the stamina and hands it to breathe for the sound. Stamina and
 * sound are kept by player in the state of the game, from joining to leaving, so who comes back
 * starts rested. Speed and view are set under one tag, by which they are taken away again.
 */
#include "br_sprint/br_sprint.h"
#include "player_info/player_info.h"
#include "tulm_util/tulm_util.h"

namespace lumquist::br_sprint {
namespace {

constexpr double low = 1;  // at this stamina and below one is tired
constexpr const char tag[] = "player_sprint";

struct Run {
  double speed, fov, transition;
};
constexpr Run fast{1.8, 1.13, 0.2}, tired{1.3, 1.06, 0.1};

struct LowSound {
  SoundHandle handle = 0;
  // Seconds until the sound is forgotten and may start again.
  double time = 0;
  bool fading = false;
};
struct Runner {
  // A new runner starts with full stamina, as the settings have it at that moment.
  double stamina = vars().stamina;
  std::optional<LowSound> sound{};
};
struct State {
  Vars vars;
  std::map<Object, Runner> runners;
};
PerGame<State> state;

void run(Player player, const Run& how) {
  set_factor(player, Factor::speed, tag, how.speed);
  const tulm_util::FovEntry* const now = tulm_util::has_fov(player, tag);
  // This is called on every step of a run, so the view is left alone while it is right; setting it
  // each time would begin the transition again.
  if (now && now->fov == how.fov) return;
  tulm_util::unset_fov(player, tag);
  tulm_util::set_fov(player, {.tag = tag, .fov = how.fov, .transition_time = how.transition});
}

// It starts anew every three seconds, and soon after it was faded out.
void breathe(Player player, Runner& runner, double seconds) {
  auto& sound = runner.sound;
  if (runner.stamina <= low) {
    if (!sound) sound = {.handle = play_sound({"br_d_stamina_low", 0.8}, {.object = player}), .time = 3};
  } else if (sound && !sound->fading) {
    fade_sound(sound->handle, 1, 0);
    sound->fading = true;
    // Shortens the wait to 0.2 seconds but never lengthens it: with 0.1 left it stays 0.1. The
    // fading flag keeps this from happening twice for one sound.
    sound->time = std::min(sound->time, 0.2);
  }
  if (sound && (sound->time -= seconds) <= 0) sound.reset();
}

void load() {
  // Who left while running would go on so.
  on_join.add([](Player player) {
    state->runners[player] = {};
    to_walk(player);
  });
  on_leave.add([](Player player) { state->runners.erase(player); });
  on_die.add(to_walk);
  engine::on_step.add(on_step);
}

const Module module{"br_sprint", {.needs = {"player_info", "tulm_util"}}, load};

}  // namespace

Vars& vars() { return state->vars; }

// Takes away the speed only; the view is reset by on_step.
void to_walk(Player player) { remove_factor(player, Factor::speed, tag); }

void on_step(double seconds) {
  // Goes through a copy, so the loop stays sound even if the list of players changes meanwhile.
  for (const Player player : std::vector(players())) {
    Runner& runner = state->runners[player];
    auto* const record = player_info::get(player);
    const bool runs = record && record->ctrl[Key::aux1] && record->ctrl[Key::up] && !is_creative(player.name());
    if (runs) {
      run(player, runner.stamina > low ? fast : tired);
    } else {
      to_walk(player);
      tulm_util::unset_fov(player, tag);
    }
    // Without a record the player has just been set to walk, and stamina and sound stay as they
    // are.
    if (!record) continue;
    record->is_sprinting = runs;
    const Vars& v = vars();
    // With the defaults a run costs 20 / 4 = 5 a second and a rest brings 20 / 3, about 6.7. From
    // full stamina, 19 / 5 = 3.8 seconds pass before one is tired. The clamp also cuts the stamina
    // down when the setting is lowered.
    const double change = runs ? -v.stamina / v.sprint_time : v.stamina / v.sprint_recovery;
    runner.stamina = std::clamp(runner.stamina + change * seconds, 0.0, v.stamina);
    breathe(player, runner, seconds);
  }
}

}  // namespace lumquist::br_sprint
