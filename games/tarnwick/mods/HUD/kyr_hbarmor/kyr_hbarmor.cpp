// kyr_hbarmor.cpp: armour has a bar, which is hidden while a player wears none.
#include "kyr_hbarmor/kyr_hbarmor.h"
#include "hudbars/hudbars.h"

namespace tarnwick::kyr_hbarmor {
namespace {

constexpr double most = 20;

// The points here are a copy; what a player's meta says is read into it again before each use by
// the bar.
struct State {
  hb::Ticker ticker{settings().number("kyr_hbarmor_tick", 0.1)};
  std::map<std::string, double> armor;  // points by players' names
};
PerGame<State> state;

bool hurts() { return settings().flag("enable_damage", true); }
double points_of(Player player) {
  // Called for what it does, not for its answer: it brings the stored points up to date.
  get_armor(player);
  return state->armor[player.name()];
}

void update(Player player) {
  const double points = points_of(player);
  if (points == 0) {
    hb::hide_hudbar(player, "armor");
  } else {
    // The value is set before the bar appears, so that it doesn't show an old one.
    hb::change_hudbar(player, "armor", {.value = points});
    hb::unhide_hudbar(player, "armor");
  }
}

void load() {
  hb::register_hudbar("armor",
      {
          .label = S("Armor"),
          .bar = "hbarmor_bar.png",
          .icon = "hbarmor_icon.png",
          .bgicon = "hbarmor_bgicon.png",
          .default_start_max = most,
          .default_start_hidden = true,
      });
  on_join.add([](Player player) {
    const double points = points_of(player);
    // Made for everybody who joins, hidden at 0 points, so that update has a bar to show later.
    if (hurts()) hb::init_hudbar(player, "armor", points, most, points == 0);
  });
  on_step.add([](double seconds) {
    if (state->ticker(seconds) && hurts())
      for (const Player player : players()) update(player);
  });
  on_die.add([](Player player) {  // all that they wore lies on the ground
    if (hurts()) update(player);
  });
}

const Module module{"kyr_hbarmor", {.needs = {"hudbars", "kyr_death_drop"}}, load};

}  // namespace

bool get_armor(Player player) {
  set_armor(player.name(), player.meta().real("kyr_armor:armor_points"));
  return true;
}
// Held between 0 and the length of the bar: 25 points count as 20.
void set_armor(const std::string& player, double points) { state->armor[player] = std::clamp(points, 0.0, most); }

}  // namespace tarnwick::kyr_hbarmor
