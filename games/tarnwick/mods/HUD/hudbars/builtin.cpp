// builtin.cpp: the bars of health and breath.
#include "hudbars/hudbars.h"

namespace tarnwick::hb {
namespace {

struct State {
  // Lives in the state of one game, so the time it has counted starts anew with the next game.
  Ticker ticker{load_setting("hudbars_tick", 0.1)};
  bool forceload_default_hudbars = load_setting("hudbars_forceload_default_hudbars", true);
  bool autohide_breath = load_setting("hudbars_autohide_breath", true);
};
PerGame<State> state;

bool hurts() { return settings().flag("enable_damage", true); }
// With damage off, the bars still exist if they are forced, but show_bars and update keep them
// hidden.
bool is_in_use() { return hurts() || state->forceload_default_hudbars; }
double breath_max(Player player) { return player.properties().breath_max; }
bool hides_breath(Player player) { return state->autohide_breath && player.breath() >= breath_max(player); }

// Health above the maximum is cut down to it, or change_hudbar would log that the maximum is
// smaller than the value.
void show_health(Player player, double health) {
  const double max = player.hp_max();
  change_hudbar(player, "health", {.value = std::min(health, max), .max = max});
}

void show_bars(Player player) {
  // These flags go off before the early return, so they are off even where no bars take their
  // place.
  hud_flags(player).healthbar = hud_flags(player).breathbar = false;
  if (!is_in_use()) return;
  const double hp_max = player.hp_max(), most = breath_max(player);
  init_hudbar(player, "health", std::min(player.health(), hp_max), hp_max, !hurts());
  init_hudbar(player, "breath", std::min(player.breath(), most), most, !hurts() || hides_breath(player));
}

void update(Player player) {
  if (!hurts()) {
    hide_hudbar(player, "health");
    hide_hudbar(player, "breath");
    return;
  }
  // Does nothing when the bar is already visible, so it can run on every tick.
  if (state->forceload_default_hudbars) unhide_hudbar(player, "health");
  if (hides_breath(player)) {
    hide_hudbar(player, "breath");
  } else {
    unhide_hudbar(player, "breath");
    change_hudbar(
        player, "breath", {.value = std::min(player.breath(), breath_max(player)), .max = breath_max(player)});
  }
  show_health(player, player.health());
}

void load() {
  // Without registration every later change_hudbar or hide_hudbar finds no bar and just answers
  // false, so the handlers below needn't ask.
  if (is_in_use()) {
    register_hudbar("health",
        {
            .label = S("Health"),
            .bar = "hudbars_bar_health.png",
            .icon = "hudbars_icon_health.png",
            .bgicon = "hudbars_bgicon_health.png",
            .default_start_value = 20,
        });
    register_hudbar("breath",
        {
            .label = S("Breath"),
            .bar = "hudbars_bar_breath.png",
            .icon = "hudbars_icon_breath.png",
            .bgicon = "hudbars_bgicon_breath.png",
            .direction = 1,
            .default_start_value = 10,
            .default_start_max = 10,
            .default_start_hidden = true,
        });
  }
  on_join.add(show_bars);
  // Adds the change to the health read here, so the bar follows without waiting for a tick. A blow
  // of -10 at health 7 gives -3, which is raised to 0.
  on_health_change.observers.add([](Player player, double change) {
    show_health(player, std::max(0.0, player.health() + change));
  });
  on_respawn.add([](Player player) {
    show_health(player, player.health());
    hide_hudbar(player, "breath");
    return false;
  });
  on_step.add([](double seconds) {
    // The ticker comes first because it counts the time of each step, also while the bars aren't
    // in use.
    if (state->ticker(seconds) && is_in_use())
      for (const Player player : players()) update(player);
  });
}

const Module module{"hudbars", {}, load};

}  // namespace
}  // namespace tarnwick::hb
