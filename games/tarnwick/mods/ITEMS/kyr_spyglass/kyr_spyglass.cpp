// kyr_spyglass.cpp: a spyglass brings far things near, as long as the place or the zoom key is held.
#include "kyr_fovapi/kyr_fovapi.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_spyglass {
namespace {

constexpr Name spyglass = "kyr_spyglass:spyglass", modifier = "spyglass";
constexpr Field<int> scope{"kyr_spyglass:scope"};  // the picture on the screen while it is there

bool holds_spyglass(Player player) { return player.wielded().name == spyglass; }

void show_scope(Player player) {
  // A held key calls this again and again; the stored id keeps a second picture from being laid
  // over the first.
  if (player[scope] || !holds_spyglass(player)) return;
  player.set(scope,
      add_hud(player,
          {
              .x = 0.5,
              .y = 0.5,
              .name = "you look through a spyglass",
              .content = "kyr_spyglass_scope.png",
              .scale_x = -100,
              .scale_y = -100,
          }));
  hud_flags(player).wielditem = false;
  // The day runs from 0 to 1 and midnight lies where it wraps, so both ends are tested: 0.995 and
  // 0.005 both count.
  const bool midnight = time_of_day() < 0.01 || time_of_day() > 0.99;
  if (kyr_util::is_it_christmas() && midnight && player.look_pitch() < -1.335)
    view(player).moon.texture = "kyr_moon_special.png";
}

// Undoes show_scope and the zoom. Without a stored picture it does nothing, so it can be called on
// any release or death. Removing the field is what lets show_scope work again.
void hide_scope(Player player) {
  const auto shown = player[scope];
  if (!shown) return;
  remove_hud(player, *shown);
  player.fields().remove(scope.name);
  hud_flags(player).wielditem = true;
  kyr_fovapi::remove_modifier(player, modifier);
}

bool counts(Key key) { return key == Key::place || key == Key::zoom; }

void load() {
  register_tool(spyglass,
      ItemDef{
          .description = S("Spyglass"),
          .inventory_image = "kyr_spyglass.png",
          .stack_max = 1,
          .touch = "short_dig_long_place",
          .fields = {_kyr_toollike_wield(true),
              _doc_items_longdesc(S("A spyglass is an item that can be used for zooming in on specific locations."))},
      });
  register_shaped(
      spyglass, {{"kyr_amethyst:amethyst_shard"}, {"kyr_copper:copper_ingot"}, {"kyr_copper:copper_ingot"}});
  kyr_fovapi::register_modifier({
      .name = modifier,
      .fov_factor = 8,
      .time = 0.1,
      .reset_time = 0,
      .is_multiplier = false,
      .exclusive = true,
  });

  // The press only shows the picture; the zoom itself is applied once the key is reported as held.
  on_press.add([](Player player, Key key) {
    if (counts(key)) show_scope(player);
  });
  on_hold.add([](Player player, Key key) {
    if (!counts(key)) return;
    // Whoever changes to another item with the key still down loses the view at once.
    if (!holds_spyglass(player)) return hide_scope(player);
    kyr_fovapi::apply_modifier(player, modifier);
    show_scope(player);
  });
  on_release.add([](Player player, Key key) {
    // With both keys down, letting go of one keeps the view, since the other still holds it.
    if (counts(key) && !player.holds(key == Key::place ? Key::zoom : Key::place)) hide_scope(player);
  });
  // A death needn't come with a release of the key, so the picture, the hidden hand item and the
  // zoom are reset here.
  on_die.add([](Player player) { hide_scope(player); });
}

const Module module{"kyr_spyglass", {.needs = {"kyr_fovapi"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_spyglass
