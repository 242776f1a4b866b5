// kyr_hbarmor.cpp: armour has a bar, which is hidden while a player wears none.
#include "hudbars/hudbars.h"

namespace tarnwick::kyr_hbarmor {
namespace {

constexpr double most = 20;

struct State { hb::Ticker ticker{settings().number("kyr_hbarmor_tick", 0.1)}; };
PerGame<State> state;

bool hurts() { return settings().flag("enable_damage", true); }
double armor_of(Player player) { return std::clamp(player.meta().real("kyr_armor:armor_points"), 0.0, most); }

void update(Player player) {
  const double points = armor_of(player);
  if (points == 0) {
    hb::hide_hudbar(player, "armor");
  } else {
    hb::change_hudbar(player, "armor", {.value = points});
    hb::unhide_hudbar(player, "armor");
  }
}

void load() {
  hb::register_hudbar("armor", {.label = S("Armor"), .bar = "hbarmor_bar.png", .icon = "hbarmor_icon.png",
                                .bgicon = "hbarmor_bgicon.png", .default_start_max = most, .default_start_hidden = true});
  on_join.add([](Player player) {
    const double points = armor_of(player);
    if (hurts()) hb::init_hudbar(player, "armor", points, most, points == 0);
  });
  on_step.add([](double seconds) {
    if (state->ticker(seconds) && hurts()) for (const Player player : players()) update(player);
  });
}

const Module module{"kyr_hbarmor", {.needs = {"hudbars"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_hbarmor
