// effect_list.cpp: what each effect does.
#include "engine/defs/harm.h"
#include "hudbars/hudbars.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_fovapi/kyr_fovapi.h"
#include "kyr_hunger/kyr_hunger.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_potions/parts.h"
#include "kyr_util/kyr_util.h"
#include "kyr_weather/kyr_weather.h"

namespace tarnwick::kyr_potions {
namespace {

// Factors on the field of view: below 1 it narrows, above 1 it widens. load_effect_list registers
// them, and blind and sway refer to them by these names.
constexpr struct {
  Name name;
  double factor;
} views[] = {
    {"kyr_potions:blindness", 0.6},
    {"kyr_potions:nausea_high", 2.2},
    {"kyr_potions:nausea_low", 0.2},
};

// These serve as res_condition below. not_a_player goes with effects that need what only players
// have, such as a HUD, a hunger bar or saved physics factors.
bool not_a_player(Object object) { return !object.is_player(); }
bool is_undead(Object object) { return object[harmed_by_heal]; }
// Matches part of the entity name, so any name that contains "spider" counts, whatever stands
// before or after it.
bool is_undead_or_spider(Object object) { return is_undead(object) || contains(object.entity_name().text(), "spider"); }
bool is_wither(Object object) { return contains(object.entity_name().text(), "wither"); }

// Rounds down for the tooltips, so 0.155 shows as 15. For a negative factor that would be away
// from zero, which is why leaping turns the sign first.
double percent(double factor) { return std::floor(100 * factor); }

void hurt(Object object) { kyr_util::deal_damage(object, 1, {.type = "magic"}); }
// Stops at 1 HP, so poison by itself does not kill, where frost and withering call hurt directly
// and can. The time is noted only when damage was really dealt.
void hurt_but_spare(Object object) {
  if (kyr_util::get_hp(object) <= 1) return;
  hurt(object);
  object.set(engine::spared_at, step_time());
}

// The factor is the time between two hits, so a smaller one is stronger: 1.25 s at level 1, 0.6 s
// at level 2.
void register_poison() {
  register_effect({
      .name = "poison",
      .description = S("Poison"),
      .get_tt = [](double factor) { return S("-1 HP / @1 s", factor); },
      .res_condition = is_undead_or_spider,
      .on_hit_timer = hurt_but_spare,
      .timer_uses_factor = true,
      .particle_color = "#4E9331",
      .uses_factor = true,
      .lvl1_factor = 1.25,
      .lvl2_factor = 0.6,
  });
}

// Serves both on_start and on_load, so that a loaded effect hides the body again.
void hide(Object object) { make_invisible(object, true); }

void register_invisibility() {
  register_effect({
      .name = "invisibility",
      .description = S("Invisiblity"),
      .get_tt = [](double) { return S("body is invisible").str(); },
      .on_start = hide,
      .on_load = hide,
      .on_end = [](Object object) { make_invisible(object, false); },
      .particle_color = "#7F8392",
  });
}

// Each effect uses a name of its own for its factor, so slowness, frost and swiftness can hold
// together and each be taken away without touching the others.
void speed_up(Object object, const char* name, double factor) { set_factor(object, Factor::speed, name, factor); }
// The strongest ones take more than all of it: then nobody walks, neither on nor back.
void slow_down(Object object, const char* name, double share) { speed_up(object, name, std::max(0.0, 1 - share)); }
void end_speed(Object object, const char* name) { remove_factor(object, Factor::speed, name); }

// Factors are saved with the player at any moment, effects only when the player leaves. Where the world stopped in
// between, there may be a factor without its effect.
void drop_stray_factors(Player player) {
  // The names must match those used where the factors are set. An effect that sets another saved
  // factor needs a row here, or that factor could outlast it.
  constexpr struct {
    Name effect;
    Factor of;
    const char* name;
  } factors[] = {
      {"dolphin_grace", Factor::speed, "kyr_potions:dolphin"},
      {"leaping", Factor::jump, "kyr_potions:leaping"},
      {"slow_falling", Factor::gravity, "kyr_potions:slow_falling"},
      {"swiftness", Factor::speed, "kyr_potions:swiftness"},
      {"slowness", Factor::speed, "kyr_potions:slowness"},
      {"frost", Factor::speed, "kyr_potions:frost"},
  };
  // Runs on joining and trusts has_effect to know the player's saved effects by then; otherwise it
  // would also remove factors that are still due.
  for (const auto& [effect, of, name] : factors)
    if (!has_effect(player, effect)) remove_factor(player, of, name);
}

// Looks at the node slightly above the feet, once a second by the hit timer. The doubled speed may
// therefore come, or stay, up to a second after entering or leaving the liquid.
void swim(Object object) {
  constexpr const char* name = "kyr_potions:dolphin";
  if (group(get_node(node_at(object.pos() + Vec{0, 0.2, 0})), "liquid")) speed_up(object, name, 2);
  else end_speed(object, name);
}

void register_dolphin_grace() {
  register_effect({
      .name = "dolphin_grace",
      .description = S("Dolphin's Grace"),
      .get_tt = [](double) { return S("swimming gracefully").str(); },
      .res_condition = not_a_player,
      .on_hit_timer = swim,
      .hit_timer_step = 1,
      .on_end = [](Object object) { end_speed(object, "kyr_potions:dolphin"); },
      .particle_color = "#6AABFD",
  });
}

// Takes away only the fall beyond 3 nodes a second: at -5 it adds 2, and at -2 it does nothing.
// This works beside the halved gravity set in on_start.
void fall_slowly(double, Object object) {
  constexpr double fastest = -3;
  if (const double y = object.velocity().y; y < fastest) object.add_velocity({0, fastest - y, 0});
}

// There is no on_load, because the gravity factor is saved with the player and still holds. The
// same goes for leaping, swiftness and slowness.
void register_slow_falling() {
  register_effect({
      .name = "slow_falling",
      .description = S("Slow Falling"),
      .get_tt = [](double) { return S("decreases gravity effects").str(); },
      .res_condition = not_a_player,
      .on_start = [](Object object) { set_factor(object, Factor::gravity, "kyr_potions:slow_falling", 0.5); },
      .on_step = fall_slowly,
      .on_end = [](Object object) { remove_factor(object, Factor::gravity, "kyr_potions:slow_falling"); },
      .particle_color = "#ACCCFF",
  });
}

// What falls or stands gains its whole speed upwards in the time of a short step. Gravity takes its part back in each
// step, half of it before the middle.
void rise(double seconds, Object object, double speed) {
  constexpr double short_step = 0.05;
  // A player's gravity is the world setting times the player's own factor, so slow falling counts
  // here. Other objects carry theirs as downward acceleration, hence the turned sign.
  const double gravity =
      object.is_player()
          ? settings().number("movement_gravity", 9.81) * Player(object).physics().gravity
          : -object.acceleration().y;
  // With speed 0.9, gravity 9.81 and a step of 0.05 s, pull is 0.49. An object at rest then misses
  // 0.9 + 0.245 = 1.145. An object pulled upwards has its pull taken as 0.
  const double pull = std::max(0.0, gravity * seconds), missing = speed + pull / 2 - object.velocity().y;
  // The second value limits the push in very short steps: at 0.01 s it is 0.098 + 0.18 = 0.278,
  // though 0.949 is missing. Whatever already rises faster is not slowed.
  if (missing > 0) object.add_velocity({0, std::min(missing, pull + speed * seconds / short_step), 0});
}

void register_levitation() {
  register_effect({
      .name = "levitation",
      .description = S("Levitation"),
      .get_tt = [](double factor) { return S("moves body upwards at @1 nodes/s", factor); },
      .on_step = rise,
      .particle_color = "#420E7E",
      .uses_factor = true,
      .lvl1_factor = 0.9,
      .lvl2_factor = 1.8,
  });
}

// The sky itself knows how each of them sees it.
void update_sky(Object object) { kyr_weather::skycolor::update_sky_color({object}); }
// The mark in the player's meta is written first, as the sky is worked out anew right after.
// darken reads the same mark.
void see_at_night(Object object, bool yes) {
  Player(object).meta().set("night_vision", yes);
  update_sky(object);
}

// The sky is brought up to date in each step as well, not only when the effect starts, loads or
// ends.
void register_night_vision() {
  register_effect({
      .name = "night_vision",
      .description = S("Night Vision"),
      .get_tt = [](double) { return S("improved vision during the night").str(); },
      .res_condition = not_a_player,
      .on_start = [](Object object) { see_at_night(object, true); },
      .on_load = [](Object object) { see_at_night(object, true); },
      .on_step = [](double, Object object) { update_sky(object); },
      .on_end = [](Object object) { see_at_night(object, false); },
      .particle_color = "#1F1FA1",
  });
}

// Darkness: the fog comes nearer and goes, a bit more than once a second.
constexpr double nearest_fog = 0.2, farthest_fog = 0.6, fog_with_night_vision = 0.9;
// Needs a running darkness effect, since the values are dereferenced unchecked. The fog start
// moves by 1 per second, so the way from 0.6 to 0.2 and back takes about 0.8 s.
void darken(double seconds, Object object, double factor) {
  EffectValues& values = *get_effect(object, "darkness");
  const bool sees = Player(object).meta().whole("night_vision") == 1;
  // With night vision the fog starts at a fixed 0.9 and the pulse stands still; it goes on from
  // the same place when night vision ends.
  if (!sees) {
    if (values.flash < nearest_fog) values.flashdir = true;
    else if (values.flash > farthest_fog) values.flashdir = false;
    values.flash += values.flashdir ? seconds : -seconds;
  }
  // Comes before the fog is set, so that the values written below are the ones that remain after
  // the sky update.
  update_sky(object);
  Sky& sky = view(object).sky;
  sky.fog_distance = factor;
  sky.fog_start = sees ? fog_with_night_vision : values.flash;
}
// Keeps the same order as darken: first the sky, then -1 in both fog values in place of those
// darken wrote.
void lift_darkness(Object object) {
  update_sky(object);
  Sky& sky = view(object).sky;
  sky.fog_distance = sky.fog_start = -1;
}

void register_darkness() {
  register_effect({
      .name = "darkness",
      .description = S("Darkness"),
      .get_tt = [](double factor) { return S("surrounded by darkness\nnot seeing anything beyond @1 nodes", factor); },
      .res_condition = not_a_player,
      .on_start =
          [](Object object, double factor) {
            // The fog begins at its farthest. The call below passes 0 seconds, so it shows this
            // value without moving it.
            get_effect(object, "darkness")->flash = farthest_fog;
            darken(0, object, factor);
          },
      .on_step = darken,
      .on_end = lift_darkness,
      .particle_color = "#000000",
      .uses_factor = true,
      .lvl1_factor = 30,
      .lvl2_factor = 20,
  });
}

// Glowing: others see a mark above it, larger the nearer they are.
constexpr double glow_distance = 30, glow_close = 3, least_glow = 1, most_glow = 4;
// Between 3 and 30 nodes the scale falls evenly, by 1 for every 27 / 3 = 9 nodes. At 12 nodes it
// is 18 / 9 + 1 = 3.
double glow_scale(double distance) {
  if (distance <= glow_close) return most_glow;
  if (distance >= glow_distance) return least_glow;
  return (glow_distance - distance) / ((glow_distance - glow_close) / (most_glow - least_glow)) + least_glow;
}
// Keeps one mark for each player who is near, in a map from player to HUD id that lives in the
// effect's values. Each step moves the marks, adds new ones and removes those of players who went
// away.
void glow(double, Object object) {
  std::map<Object, int>& waypoints = get_effect(object, "glowing")->waypoints;
  const Vec pos = object.pos();
  for (const Player player : players()) {
    if (player == object) continue;
    const Vec away = player.pos() - pos;
    const auto shown = waypoints.find(player);
    // Measures along the axes, so the range is a cube. At 25 nodes on two axes the true distance
    // is about 35, yet the mark stays, and glow_scale holds it at 1.
    if (std::max({std::abs(away.x), std::abs(away.y), std::abs(away.z)}) >= glow_distance) {
      if (shown == waypoints.end()) continue;
      remove_hud(player, shown->second);
      waypoints.erase(shown);
      continue;
    }
    const double scale = glow_scale(length(away));
    // A player who has an id stored but no element behind it falls through to the end, where a new
    // mark takes the place of the old id.
    if (HudElement* mark = shown == waypoints.end() ? nullptr : find_hud(player, shown->second)) {
      mark->world_pos = pos;
      mark->scale_x = scale;
      mark->scale_y = scale;
      continue;
    }
    waypoints[player] = add_hud(player,
        {
            .kind = HudElement::waypoint,
            .content = "kyr_potions_glow_waypoint.png",
            .align_y = -1,
            .scale_x = scale,
            .scale_y = scale,
            .world_pos = pos,
        });
  }
}
// Also runs before the effect is saved, so no HUD ids go into the save. If the effect goes on
// afterwards, the next step of glow makes the marks again.
void stop_glowing(Object object) {
  EffectValues* values = get_effect(object, "glowing");
  if (!values) return;
  // The map is emptied as it is read, so a second call finds nothing left to remove.
  for (const auto& [player, mark] : std::exchange(values->waypoints, {})) remove_hud(player, mark);
}

void register_glowing() {
  register_effect({
      .name = "glowing",
      .description = S("Glowing"),
      .get_tt = [](double) { return S("more visible at all times").str(); },
      .on_step = glow,
      .on_end = stop_glowing,
      .on_save_effect = stop_glowing,
      .particle_color = "#FFFF77",
  });
}

constexpr int usual_hp_max = 20;
// Sets the maximum from the usual 20 rather than adding to the present one, so starting and
// loading do not add up, and 0 brings back 20. A factor of -30 gives 1, not -10.
void boost_health(Object object, double more) {
  object.change_properties([&](Properties& p) {
    p.hp_max = static_cast<int>(std::clamp(usual_hp_max + more, 1.0, 1e6));
  });
}

void register_health_boost() {
  register_effect({
      .name = "health_boost",
      .description = S("Health Boost"),
      .get_tt = [](double factor) { return S("HP increased by @1", factor); },
      .res_condition = not_a_player,
      .on_start = boost_health,
      .on_load = boost_health,
      .on_end = [](Object object) { boost_health(object, 0); },
      .particle_color = "#FF2222",
      .uses_factor = true,
      .lvl1_factor = 4,
      .lvl2_factor = 8,
  });
}

// Absorption has a bar of its own, of whole rows of hearts.
double absorption_max(double factor) { return 20 * (std::floor(factor / 20 - 0.05) + 1); }
// The bar's maximum is a whole number of rows of 20: 4 gives 20, 20 still gives 20, 24 gives 40,
// and 0 gives 0. Subtracting 0.05 keeps a full row from opening the next one.
void start_absorbing(Object object, double factor) {
  const double most = std::max(0.0, factor);
  get_effect(object, "absorption")->absorb = most;
  hb::change_hudbar(object, "absorption", {.value = most, .max = absorption_max(most)});
}
void show_absorption(Object object, double left) { hb::change_hudbar(object, "absorption", {.value = left}); }
// Returns the damage that gets through: 6 against 4 left gives 2 and leaves nothing to absorb. The
// bar is not touched here; on_step shows the new amount.
double absorb(double damage, EffectValues& values) {
  const double absorbed = std::min(damage, values.absorb);
  values.absorb -= absorbed;
  return damage - absorbed;
}

void register_absorption() {
  register_effect({
      .name = "absorption",
      .description = S("Absorption"),
      .get_tt = [](double factor) { return S("absorbs up to @1 incoming damage", factor); },
      .res_condition = not_a_player,
      .on_start = start_absorbing,
      .on_load =
          [](Object object, double factor) {  // the bar comes a moment later
            // Only the maximum is set on loading, since on_step shows what is left. Object and
            // factor are captured by copy because the call runs after this function has returned.
            after(0, [=] { hb::change_hudbar(object, "absorption", {.max = absorption_max(factor)}); });
          },
      .on_step = [](double, Object object) { show_absorption(object, get_effect(object, "absorption")->absorb); },
      .on_end = [](Object object) { show_absorption(object, 0); },
      .particle_color = "#B59500",
      .uses_factor = true,
      .lvl1_factor = 4,
      .lvl2_factor = 8,
      .damage_modifier = Name(),
      .modifier_func = absorb,
  });
}

// Uses another key than bad luck, so a player can have both and lose one without the other.
void add_luck(Object object, double factor) {
  kyr_luck::apply_luck_modifier(object.name(), "kyr_potions:luck", factor);
}

void register_luck() {
  register_effect({
      .name = "luck",
      .description = S("Luck"),
      .res_condition = not_a_player,
      .on_start = add_luck,
      .on_load = add_luck,
      .on_end = [](Object object) { kyr_luck::remove_luck_modifier(object.name(), "kyr_potions:luck"); },
      .particle_color = "#7BFF42",
      .uses_factor = true,
  });
}

// The factor is stored as a positive number, like that of luck, and changes sign only here.
void take_luck(Object object, double factor) {
  kyr_luck::apply_luck_modifier(object.name(), "kyr_potions:bad_luck", -factor);
}

void register_bad_luck() {
  register_effect({
      .name = "bad_luck",
      .description = S("Bad Luck"),
      .res_condition = not_a_player,
      .on_start = take_luck,
      .on_load = take_luck,
      .on_end = [](Object object) { kyr_luck::remove_luck_modifier(object.name(), "kyr_potions:bad_luck"); },
      .particle_color = "#887343",
      .uses_factor = true,
  });
}

// A picture over the whole view.
void add_vignette(Object object, Name effect, const char* picture, int z_index) {
  // The effect must already be in place, because its values keep the id by which remove_vignette
  // finds the picture again.
  get_effect(object, effect)->vignette =
      add_hud(object, {.x = 0.5, .y = 0.5, .content = picture, .scale_x = -101, .scale_y = -101, .z_index = z_index});
}
void remove_vignette(Object object, Name effect) {
  if (const EffectValues* values = get_effect(object, effect)) remove_hud(object, values->vignette);
}

// One level above the picture of blindness, so frost is drawn over it when both are there. On
// loading only this is needed: the speed factor was saved with the player.
void add_frost(Object object) { add_vignette(object, "frost", "kyr_potions_frost_hud.png", -400); }
void freeze(Object object, double factor) {
  kyr_burning::extinguish(object);
  slow_down(object, "kyr_potions:frost", factor);
  // Adds a picture only if none is noted; a second one would overwrite the id of the first, which
  // could then no longer be removed.
  if (!get_effect(object, "frost")->vignette) add_frost(object);
}
// Fire ends the frost: the elapsed time jumps to the whole duration, so no time is left. The blow
// that did it is swallowed, as 0 damage is returned.
double thaw(double, EffectValues& values) {
  values.timer = values.dur;
  return 0;
}

// The factor is the share of speed taken, 10% at level 1, and has no part in the damage, which
// stays at 1 HP a second at all levels.
void register_frost() {
  register_effect({
      .name = "frost",
      .description = S("Frost"),
      .get_tt = [](double factor) { return S("-1 HP / 1 s, can kill, -@1% running speed", percent(factor)); },
      .res_condition = not_a_player,
      .on_start = freeze,
      .on_load = add_frost,
      .on_hit_timer = hurt,
      .hit_timer_step = 1,
      .on_end =
          [](Object object) {
            end_speed(object, "kyr_potions:frost");
            remove_vignette(object, "frost");
          },
      .particle_color = "#5B7DAA",
      .uses_factor = true,
      .lvl1_factor = 0.1,
      .lvl2_factor = 0.2,
      .damage_modifier = Name("is_fire"),
      .modifier_func = thaw,
  });
}

// Puts up both the picture and the narrower view. Neither is among the saved factors, so loading
// calls this again, and on_end has to undo both.
void blind(Object object) {
  add_vignette(object, "blindness", "kyr_potions_blindness_hud.png", -401);
  kyr_fovapi::apply_modifier(object, "kyr_potions:blindness");
}

void register_blindness() {
  register_effect({
      .name = "blindness",
      .description = S("Blindness"),
      .get_tt = [](double) { return S("impaired sight").str(); },
      .res_condition = not_a_player,
      .on_start = blind,
      .on_load = blind,
      .on_end =
          [](Object object) {
            kyr_fovapi::remove_modifier(object, "kyr_potions:blindness");
            remove_vignette(object, "blindness");
          },
      .particle_color = "#686868",
  });
}

// Nausea: the view turns wide and narrow.
constexpr Name wide = "kyr_potions:nausea_high", narrow = "kyr_potions:nausea_low";
void sicken(Object object) { view(object).lighting.saturation = -1; }
// Each call swaps one view for the other and notes which one is on. The factor is also the time
// between calls, so level 2 with 1 s sways twice as often as level 1 with 2 s.
void sway(Object object, double factor) {
  // Taken by reference, so that the flip at the end is kept in the effect for the next call.
  bool& high = get_effect(object, "nausea")->high;
  kyr_fovapi::remove_modifier(object, high ? wide : narrow, factor);
  kyr_fovapi::apply_modifier(object, high ? narrow : wide, factor);
  high = !high;
}

void register_nausea() {
  register_effect({
      .name = "nausea",
      .description = S("Nausea"),
      .get_tt = [](double factor) { return S("not feeling very well...\nfrequency: @1 / 1 s", factor); },
      .res_condition = not_a_player,
      .on_start = sicken,
      .on_load = sicken,
      .on_hit_timer = sway,
      .timer_uses_factor = true,
      .on_end =
          [](Object object) {
            view(object).lighting.saturation = 1;
            // Either view may be on when the effect ends, so both are removed.
            for (const Name modifier : {wide, narrow}) kyr_fovapi::remove_modifier(object, modifier);
          },
      .particle_color = "#60AA30",
      .uses_factor = true,
      .lvl1_factor = 2,
      .lvl2_factor = 1,
  });
}

// Only changes how the bars look. The exhaustion itself comes from on_step, and on_end gives the
// bars their usual look back.
void upset_stomach(Object object) {
  const std::string bar = "kyr_hunger_bar_foodpoison.png";
  hb::change_hudbar(object, "hunger", {.icon = "kyr_hunger_icon_foodpoison.png", .bar = bar});
  if (kyr_hunger::debug()) hb::change_hudbar(object, "exhaustion", {.bar = bar});
}

// The factor is exhaustion per second and is multiplied by the step's length: at level 1 a step of
// 0.05 s adds 5, and the sum does not depend on how long the steps are.
void register_food_poisoning() {
  register_effect({
      .name = "food_poisoning",
      .description = S("Food Poisoning"),
      .get_tt = [](double factor) { return S("exhausts by @1 per second", factor); },
      .res_condition = not_a_player,
      .on_start = upset_stomach,
      .on_load = upset_stomach,
      .on_step =
          [](double seconds, Object object, double factor) { kyr_hunger::exhaust(object.name(), seconds * factor); },
      .on_end = [](Object object) { kyr_hunger::reset_bars_poison_hunger(object); },
      .particle_color = "#83A061",
      .uses_factor = true,
      .lvl1_factor = 100,
      .lvl2_factor = 200,
  });
}

// Hunger stops at 20, but the saturation is passed on in full even when hunger is already there.
void feed(double seconds, Object object, double factor) {
  kyr_hunger::set_hunger(object, std::min(kyr_hunger::get_hunger(object) + seconds * factor, 20.0));
  kyr_hunger::saturate(object.name(), seconds * factor);
}

void register_saturation() {
  register_effect({
      .name = "saturation",
      .description = S("Saturation"),
      .get_tt = [](double factor) { return S("saturates by @1 per second", factor); },
      .res_condition = not_a_player,
      .on_step = feed,
      .particle_color = "#CEAE29",
      .uses_factor = true,
  });
}

// Whoever hits with their own hand hits harder or softer.
std::optional<double> change_blow(Object, double damage, kyr_damage::Reason& reason) {
  // Source and direct cause differ when something else struck for the attacker, such as a shot. An
  // empty result is returned then, and no factor is applied.
  if (!reason.direct || reason.direct != reason.source) return {};
  // Both effects can count at once: with strength at 1.3 and weakness at 0.8, a blow of 10 becomes
  // 10.4.
  for (const Name effect : {Name("strength"), Name("weakness")})
    if (const EffectValues* values = get_effect(reason.direct, effect)) damage *= values->factor;
  return damage;
}

// Has no callbacks, and neither has weakness: change_blow looks up both factors on the attacker at
// each blow. The factor multiplies the damage, so 1.3 means 30% more.
void register_strength() {
  register_effect({
      .name = "strength",
      .description = S("Strength"),
      .get_tt = [](double factor) { return S("+@1% melee damage", 100 * (factor - 1)); },
      .particle_color = "#932423",
      .uses_factor = true,
      .lvl1_factor = 1.3,
      .lvl2_factor = 1.6,
  });
}

void register_weakness() {
  register_effect({
      .name = "weakness",
      .description = S("Weakness"),
      .get_tt = [](double factor) { return S("-@1% melee damage", 100 * (1 - factor)); },
      .particle_color = "#485D48",
      .uses_factor = true,
      .lvl1_factor = 0.8,
      .lvl2_factor = 0.6,
  });
}

// Effects that need little more than their numbers

void register_regeneration() {
  // As with poison, the factor is the time between two points of health, so level 2 with 1.25 s
  // heals twice as fast as level 1 with 2.5 s.
  register_effect({
      .name = "regeneration",
      .description = S("Regeneration"),
      .get_tt = [](double factor) { return S("+1 HP / @1 s", factor); },
      .res_condition = is_undead,
      .on_hit_timer = [](Object object) { heal(object, 1, "regeneration"); },
      .timer_uses_factor = true,
      .particle_color = "#CD5CAB",
      .uses_factor = true,
      .lvl1_factor = 2.5,
      .lvl2_factor = 1.25,
  });
}

// Refills the breath in each step rather than once, so it holds for as long as the effect runs.
void register_water_breathing() {
  register_effect({
      .name = "water_breathing",
      .description = S("Water Breathing"),
      .get_tt = [](double) { return S("limitless breathing under water").str(); },
      .res_condition = not_a_player,
      .on_step = [](double, Object object) { breathe(object); },
      .particle_color = "#2E5299",
  });
}

void register_leaping() {
  register_effect({
      .name = "leaping",
      .description = S("Leaping"),
      .get_tt =
          [](double factor) {
            // The factor may be negative: -0.5 reads as 50% less jumping power, and on_start then
            // sets a jump factor of 0.5.
            return factor > 0 ? S("+@1% jumping power", percent(factor)) : S("-@1% jumping power", percent(-factor));
          },
      .res_condition = not_a_player,
      .on_start =
          [](Object object, double factor) { set_factor(object, Factor::jump, "kyr_potions:leaping", 1 + factor); },
      .on_end = [](Object object) { remove_factor(object, Factor::jump, "kyr_potions:leaping"); },
      .particle_color = "#22FF4C",
      .uses_factor = true,
      .lvl1_factor = 0.5,
      .lvl2_factor = 1,
  });
}

// The factor is the gain, so 0.2 sets a speed factor of 1.2. The key must stay the same here, in
// on_end and in drop_stray_factors.
void register_swiftness() {
  register_effect({
      .name = "swiftness",
      .description = S("Swiftness"),
      .get_tt = [](double factor) { return S("+@1% running speed", percent(factor)); },
      .res_condition = not_a_player,
      .on_start = [](Object object, double factor) { speed_up(object, "kyr_potions:swiftness", 1 + factor); },
      .on_end = [](Object object) { end_speed(object, "kyr_potions:swiftness"); },
      .particle_color = "#7CAFC6",
      .uses_factor = true,
      .lvl1_factor = 0.2,
      .lvl2_factor = 0.4,
  });
}

// The factor is the share taken, so 0.15 leaves a speed factor of 0.85.
void register_slowness() {
  register_effect({
      .name = "slowness",
      .description = S("Slowness"),
      .get_tt = [](double factor) { return S("-@1% running speed", percent(factor)); },
      .res_condition = not_a_player,
      .on_start = [](Object object, double factor) { slow_down(object, "kyr_potions:slowness", factor); },
      .on_end = [](Object object) { end_speed(object, "kyr_potions:slowness"); },
      .particle_color = "#5A6C81",
      .uses_factor = true,
      .lvl1_factor = 0.15,
      .lvl2_factor = 0.3,
  });
}

// Gives the kind of damage but no function for it, unlike frost, and uses no factor, so its level
// makes no difference.
void register_fire_resistance() {
  register_effect({
      .name = "fire_resistance",
      .description = S("Fire Resistance"),
      .get_tt = [](double) { return S("resistance to fire damage").str(); },
      .res_condition = not_a_player,
      .particle_color = "#E49A3A",
      .damage_modifier = Name("is_fire"),
  });
}

// Takes a share of the damage: 10 at factor 0.2 becomes 8. From a factor of 1 on nothing gets
// through, and the lower bound keeps the result from turning negative.
void register_resistance() {
  register_effect({
      .name = "resistance",
      .description = S("Resistance"),
      .get_tt = [](double factor) { return S("resist @1% of incoming damage", percent(factor)); },
      .res_condition = not_a_player,
      .particle_color = "#2552A5",
      .uses_factor = true,
      .lvl1_factor = 0.2,
      .lvl2_factor = 0.4,
      .damage_modifier = Name(),
      .modifier_func =
          [](double damage, EffectValues& values) { return std::max(0.0, damage - values.factor * damage); },
  });
}

// Has a factor but no callbacks, so it changes nothing on the object itself. It is there to be
// asked for.
void register_bad_omen() {
  register_effect({
      .name = "bad_omen",
      .description = S("Bad Omen"),
      .get_tt = [](double) { return S("danger is imminent").str(); },
      .particle_color = "#472331",
      .uses_factor = true,
  });
}

void register_hero_of_village() {
  register_effect({
      .name = "hero_of_village",
      .description = S("Hero of the Village"),
      .particle_color = "#006D2A",
  });
}

// Uses hurt without the 1 HP limit of poison, so it can kill. Its factor is again the time between
// hits, 2 s and then 1 s.
void register_withering() {
  register_effect({
      .name = "withering",
      .description = S("Withering"),
      .get_tt = [](double factor) { return S("-1 HP / @1 s, can kill", factor); },
      .res_condition = is_wither,
      .on_hit_timer = hurt,
      .timer_uses_factor = true,
      .particle_color = "#292929",
      .uses_factor = true,
      .lvl1_factor = 2,
      .lvl2_factor = 1,
  });
}

}  // namespace

// The icon slots are counted from the registered effects, so this has to run before the first
// player gets their icons; a later effect could find no slot free.
void load_effect_list() {
  // Their order is that of the screen and of lists.
  register_invisibility();
  register_poison();
  register_regeneration();
  register_strength();
  register_weakness();
  register_water_breathing();
  register_dolphin_grace();
  register_leaping();
  register_slow_falling();
  register_swiftness();
  register_slowness();
  register_levitation();
  register_night_vision();
  register_darkness();
  register_glowing();
  register_health_boost();
  register_absorption();
  register_fire_resistance();
  register_resistance();
  register_luck();
  register_bad_luck();
  register_bad_omen();
  register_hero_of_village();
  register_withering();
  register_frost();
  register_blindness();
  register_nausea();
  register_food_poisoning();
  register_saturation();
  on_join.add([](Player player) { drop_stray_factors(player); });
  // One function covers both strength and weakness, so it is registered once here and not with
  // either effect.
  kyr_damage::register_modifier(change_blow);
  for (const auto& [name, factor] : views)
    kyr_fovapi::register_modifier({.name = name, .fov_factor = factor, .time = 1});
}

}  // namespace tarnwick::kyr_potions
