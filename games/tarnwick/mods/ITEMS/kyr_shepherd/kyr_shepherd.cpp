// kyr_shepherd.cpp: the shepherd's staff, and what happens at midnight when it is held beside a sheep in the last days
// of December.
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_shepherd {
namespace {

constexpr Name staff = "kyr_shepherd:shepherd_staff";
constexpr const char* special = "kyr_shepherd:special";  // 1 while the night is bright for that player
constexpr double near_sheep = 3, bright_seconds = 45;

// The flag is written before the sky is updated, so that an update which reads it finds the new
// value.
void set_special(Player player, bool now) {
  player.meta().set(special, now);
  kyr_weather::skycolor::update_sky_color({player});
}

bool is_sheep(Object object) { return object.is("mobs_yrm:sheep"); }

void watch_at_midnight() {
  // The time of day wraps from 1 to 0 at midnight, so the window lies at both ends: 0.996 and
  // 0.004 are inside, 0.005 is not.
  const bool is_midnight = time_of_day() < 0.005 || time_of_day() > 0.995;
  if (!is_midnight || !kyr_util::is_it_christmas()) return;
  for (const Player player : players()) {
    // This runs at every step, and the flag keeps one midnight from starting the sound and the
    // timer over and over. Whatever is in the group "staff" will do, not just the staff below.
    if (player.meta().whole(special) != 0 || !group(player.wielded().name, "staff")) continue;
    if (std::ranges::none_of(objects_near(player.pos(), near_sheep), is_sheep)) continue;
    play_sound({"shepherd-midnight", 3}, {.to = player.name()});
    set_special(player, true);
    // Keeps the name and not the Player, who may have left before the 45 seconds are over; then
    // there is nothing to reset here.
    after(bright_seconds, [name = player.name()] {
      if (const Player still = find_player(name)) set_special(still, false);
    });
  }
}

void load() {
  register_tool(staff,
      ItemDef{
          .description = S("Shepherd Staff"),
          .groups = {{"weapon", 1}, {"tool", 1}, {"staff", 1}, {"enchantability", -1}},
          .inventory_image = "kyr_tool_shepherd_staff.png",
          .wield_scale = kyr_vars::tool_wield_scale * 1.3,
          .stack_max = 1,
          .tool = keep(ToolCaps{.interval = 1, .max_drop_level = 1, .damage = {{"fleshy", 2}}, .punch_uses = 45}),
          .sounds = {.breaks = {"default_tool_breaks"}},
          .fields = {_kyr_toollike_wield(true), _kyr_diggroups({{"swordy", 1, 1, 60}, {"swordy_cobweb", 1, 1, 60}}),
              kyr_mobs::_kyr_not_consumable(true), _doc_items_longdesc(""), _doc_items_usagehelp("")},
      });
  constexpr Name s = "kyr_core:stick";
  register_shaped(staff, {{"", "", s}, {"", s, ""}, {s, "", ""}});
  register_shaped(staff, {{s, "", ""}, {"", s, ""}, {"", "", s}});
  register_fuel(staff, 15);

  // Who left while the sky was bright may come back with a 1 that no timer clears, and
  // watch_at_midnight would pass them over from then on.
  on_join.add([](Player player) { player.meta().set(special, 0); });
  on_step.add(watch_at_midnight);
}

const Module module{"kyr_shepherd", {.needs = {"kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_shepherd
