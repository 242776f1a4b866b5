// What players are given when they join, on which level they are, its sky, and what can't be thrown away.
#include "engine/client/seen.h"
#include "zadevarur/core/inventory.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

// check_levels sets this time again on each step, so the clock stands still for the whole world.
constexpr double time_of_levels = 0.49;

// A flashlight that is switched on is an item of another name, so equip looks for both names
// before it gives a new one. The relocator has one name, which stands in both fields. Slots count
// from 1.
struct {
  Name item, in_use;
  int slot;
} constexpr start_kit[] = {
    {"br_core:flashlight", "br_core:flashlight_on", 1}, {"br_core:relocator", "br_core:relocator", 6}};

struct LevelCalls {
  std::vector<OnChangedLevel> on_changed_level_calls;
};
PerGame<LevelCalls> level_calls;

// These four stand in for what a level's definition leaves out: a plain dark sky without sun, moon
// or clouds.
Sky default_sky() { return {.kind = "plain", .base_color = "#001", .clouds = false}; }
Sun default_sun() { return {.visible = false, .sunrise_visible = false}; }
Moon default_moon() { return {.visible = false}; }
Clouds default_clouds() { return {.density = 0, .height = -100, .thickness = 1}; }
// The sky of developers, the same on each level. set_level_sky wraps it in a definition that names
// nothing else, so sun, moon and clouds still come from the defaults above.
Sky dev_params() {
  constexpr const char* dark = "#263965";
  return {
      .clouds = false,
      .day_sky = "#60b3f3",
      .day_horizon = "#8fd1f4",
      .dawn_sky = "#cec1cc",
      .dawn_horizon = "#f4a68f",
      .night_sky = dark,
      .night_horizon = dark,
      .indoors = dark,
      .fog_sun_tint = dark,
      .fog_moon_tint = dark,
      .fog_tint_type = "custom",
  };
}

// Works as a listener to changes of level, and is called by welcome with the same level twice. The
// level that was left makes no difference to the sky, so that parameter has no name.
void set_level_sky(Player player, int, int to) {
  if (!has_level_skies()) return;
  View& seen = view(player);
  const LevelDefinition* const level = find_level(to);
  if (!vars().dev_mode && !level) {
    seen.sky = default_sky();
    return;
  }
  // Dereferencing is all right here: without developer mode, a missing level has returned above.
  // In developer mode the pointer may be null, but isn't used.
  const LevelDefinition shown = vars().dev_mode ? LevelDefinition{.sky = dev_params()} : *level;
  seen.sky = shown.sky.value_or(default_sky());
  seen.sun = shown.sun.value_or(default_sun());
  seen.moon = shown.moon.value_or(default_moon());
  seen.clouds = shown.clouds.value_or(default_clouds());
}

// The listeners still find the old level in the player's record.
void check_levels(double) {
  set_time_of_day(time_of_levels);
  // Goes over a copy, so the loop holds even if a listener changes who is in the game.
  for (const Player player : std::vector(players())) {
    // Who has no record counts as coming from -1, so their first level is a change too.
    const int to = get_level(player.pos()), from = br_spawn::recorded_level(player.name()).value_or(-1);
    // Between the levels that exist, the record keeps the last real one: who passes the height of
    // level 4, which isn't defined, on leaving level 96 stays recorded on 96.
    if (to == from || !find_level(to) || is_on_the_way(player)) continue;
    on_changed_level(player, from, to);
    record_level(player.name(), to);
  }
}

// What is shown to those who may have turned creative mode on by mistake.
void warn_developer(Player player) {
  const HudElement text{
      .kind = HudElement::text,
      .x = 0.5,
      .y = 1,
      .content =
          "WARNING: DEV MODE / CREATIVE ACTIVE\n"
          "----------------------\n"
          "THIS IS NOT MEANT TO BE USED\n"
          "EXCEPT BY DEVELOPERS!\n"
          "\n"
          "MOST FEATURES ARE DISABLED\n"
          "AND DEBUG IS VISIBLE, TURN OFF\n"
          "IN WORLD MENU FOR INTENDED EXPERIENCE\n"
          "USE  \"/creative ignore\"  ONCE TO NEVER SHOW THIS AGAIN",
      .number = 0xFF5560,
      .offset_x = 8,
      .offset_y = -208,
      .size_x = 1.4,
      .size_y = 1.4,
      .z_index = 1,
  };
  const HudElement background{
      .x = 0.5,
      .y = 1,
      .content = "br_meta_blank.png^[colorize:#66223380:255",
      .offset_y = -200,
      .scale_x = 2,
  };
  // The ids are kept because the timers below have to find these two elements again.
  const int text_id = add_hud(player, text), background_id = add_hud(player, background);
  // The colours fade after 5 s, and the elements go after 7 s. The player may have left by then,
  // or an element may be gone, so both are looked up again before they are touched.
  after(5, [=] {
    if (!player) return;
    if (HudElement* const shown = find_hud(player, text_id)) shown->number = 0xAA3322;
    if (HudElement* const shown = find_hud(player, background_id))
      shown->content = "br_meta_blank.png^[colorize:#66223330:255";
  });
  after(7, [=] {
    if (!player) return;
    remove_hud(player, text_id);
    remove_hud(player, background_id);
  });
}

// Newcomers get all of it, and who has lost some of it gets it back: these rooms have no other light and no other way
// out of a wall.
void equip(Player player) {
  Inventory& own = player.inventory();
  for (const auto& [item, in_use, slot] : start_kit) {
    // Either form counts as having it, or else a player with the light switched on would get a
    // second flashlight.
    if (own.contains("main", item) || own.contains("main", in_use)) continue;
    // The item's own slot comes first. If that is taken, the flashlight is given only where there
    // is room, while the relocator goes in regardless. With six full slots of stone, the
    // flashlight is left out, and the relocator takes slot 6 from the stone, which falls down.
    if (own.at("main", slot).empty()) own.set("main", slot, item);
    else if (is_basic(item) || own.has_room("main", item)) keep_or_drop(player, item);
  }
}

void greet(Player player) {
  const Text hint = S(
      "You carry a flashlight, and a relocator for when you are stuck: the place key works them. Your "
      "inventory is an album of photos. Portals lead on to other levels. They are far apart, and many stand in the "
      "dark.");
  tell(player.name(), hint.str());
}

void welcome(Player player, std::optional<long long> last_login) {
  const bool dev = vars().dev_mode;
  view(player).lighting.shadows = settings().number("br_shadow_intensity", 0.33);
  HudFlags& flags = hud_flags(player);
  flags.minimap = flags.minimap_radar = flags.healthbar = flags.basic_debug = dev;
  // Newcomers have no last login and get the kit in either mode. Developers who come back don't,
  // so what they have cleared away stays away.
  if (!last_login || !dev) equip(player);
  if (!last_login) greet(player);
  // Whoever comes back to a level finds its sky again: no change of the level brings it.
  if (const auto level = br_spawn::recorded_level(player.name()); level && find_level(*level))
    set_level_sky(player, *level, *level);
  // "/creative ignore" writes this mark into the player's metadata.
  if (dev && player.meta().text("seen_creative_warning") != "true") warn_developer(player);
}

// Whatever isn't the number of an existing level, nothing at all included, is answered with the
// list of levels and the one the player is on.
CommandAnswer go_to_level(const std::string& caller, const std::string& parameter) {
  const Player player = find_player(caller);
  const double number = read_number(parameter).value_or(-1);
  // The range is checked before the cast, since casting a double that doesn't fit into an int is
  // undefined. The comparison below then turns fractions away: 12.5 becomes 12, which isn't 12.5.
  const int wanted = number >= 0 && number <= 180 ? static_cast<int>(number) : -1;
  if (player && wanted == number && find_level(wanted)) {
    br_spawn::relocate_player(player, wanted);
    return {true, S("Going to level @1", wanted)};
  }
  std::vector<std::string> levels;
  for (const int level : level_for_index()) levels.push_back(std::to_string(level));
  const auto here = br_spawn::recorded_level(caller);
  return {false,
      cat(colored("#ffff99", "List of levels: \n"), colored("#99ff99", join(levels, ", ")),
          colored("#ffff99", cat("\nThis level: ", here ? std::to_string(*here) : "???")))};
}

}  // namespace

// Rounds down and not towards zero, so a place just below level 0 is on level -1 and not on 0.
int get_level(Vec pos) { return static_cast<int>(std::floor((pos.y + offset) / level_height)); }

void register_on_changed_level(OnChangedLevel f) { level_calls->on_changed_level_calls.push_back(f); }
std::vector<OnChangedLevel>& on_changed_level_calls() { return level_calls->on_changed_level_calls; }
void on_changed_level(Player player, int from, int to) {
  // Calls a copy of the list, in the order of registration. A listener may thus register another
  // one without breaking the loop; the new one is first called at the next change.
  for (const OnChangedLevel& f : std::vector(level_calls->on_changed_level_calls)) f(player, from, to);
}

// Developer mode is read here while loading. It leaves out the kit on respawning and everything
// after the early return, so developers keep "/pulverize" and can throw the relocator away.
void load_core() {
  engine::has_levels.replace([] { return true; });
  engine::region_called.replace([](Vec pos) { return cat("on level ", get_level(pos)); });
  on_join.add(welcome);
  if (!vars().dev_mode) on_respawn.add(equip);
  register_on_changed_level(set_level_sky);
  on_step.add(check_levels);
  register_command("level",
      {
          .parameters = "[number]",
          .description = S("Teleports the player to that level if it exists"),
          .run = go_to_level,
      });
  unregister_command("time");  // check_levels holds it
  if (vars().dev_mode) return;
  unregister_command("pulverize");
  // An empty answer refuses the drop and leaves the stack in the hand. Other items go on to the
  // function that was there before.
  drop_item.wrap([](auto previous, const ItemStack& stack, Object dropper, Vec pos) -> Answer {
    return is_basic(stack) ? Answer() : previous(stack, dropper, pos);
  });
}

}  // namespace lumquist::br_core
