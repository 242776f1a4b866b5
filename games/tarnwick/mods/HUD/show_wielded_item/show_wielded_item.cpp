// show_wielded_item.cpp: players read what they have taken into their hand.
#include "engine/client/seen.h"
#include "hudbars/hudbars.h"

namespace tarnwick::show_wielded_item {
namespace {

struct Shown {
  int hud = 0;
  Name item{};
  int index = 0;
  Micros time = 0;  // since the name was last shown
};
constexpr Field<Shown> shown{"show_wielded_item:shown"};
constexpr Micros dlimit = 3'000'000;

// In pixels above the lower edge: over the bars, and never where volume changes are told.
double height() {
  // Marks the setting as absent, so a given -1 is also taken as absent.
  constexpr double computed = -1;
  if (const double given = settings().number("show_wielded_item_y_offset", computed); given != computed) return given;
  const int rows = (hb::hudbars_count() + 1) / 2;
  const double bars = settings().number("hudbars_vmargin", 28) * rows;
  constexpr double above_all_bars = 76, experience = 25;
  const double above = above_all_bars + experience + bars;
  // With the usual margin of 28, four bars make two rows: 76 + 25 + 56 = 157 falls within 156 to
  // 167 and becomes 181, while three rows give 185 and stay.
  return above >= 156 && above <= 167 ? 181 : above;
}

void update(Player player, Micros passed) {
  Shown& own = player.get(shown);
  HudElement* text = find_hud(player, own.hud);
  if (!text) return;
  // The name is cleared once, as the sum crosses the limit; from then on time stands still until
  // the next change resets it.
  if (own.time < dlimit && (own.time += passed) >= dlimit) text->content.clear();
  const ItemStack stack = player.wielded();
  // Both must match: another slot with the same item shows the name anew, a changed description
  // alone doesn't.
  if (stack.name == own.item && player.wield_slot() == own.index) return;
  own.item = stack.name;
  own.index = player.wield_slot();
  own.time = 0;
  const std::string name = stack.description();
  text->content = name.substr(0, name.find('\n'));
}

const Module module{
    "show_wielded_item", {.needs = {"hudbars", "kyr_experience"}}, [] {
      on_join.add([](Player player) {
        const int hud = add_hud(player,
            {
                .kind = HudElement::text,
                .x = 0.5,
                .y = 1,
                .number = 0xFFFFFF,
                .offset_y = -height(),
                .z_index = 100,
            });
        // Starts at the limit with the present item, so what is in the hand at joining isn't
        // announced.
        player.set(shown, {hud, player.wielded().name, player.wield_slot(), dlimit});
      });
      on_step.add([](double seconds) {
        for (const Player player : players()) update(player, to_micros(seconds));
      });
      // Passes no time, since on_step already counts it.
      on_glance.add([](Player player) { update(player, 0); });
    }};

}  // namespace
}  // namespace tarnwick::show_wielded_item
