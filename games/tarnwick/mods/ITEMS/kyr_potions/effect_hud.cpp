// effect_hud.cpp: players see their effects in the top right corner, and by the colour of their hearts.
#include "hudbars/hudbars.h"
#include "kyr_potions/parts.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_potions {
namespace {

// Kept sorted by ascending priority by register_hp_hudbar_modifier; potions_set_hudbar relies on
// that and stops at the first match.
struct State {
  std::vector<HpModifier> hp_hudbar_modifiers;
};
PerGame<State> state;

struct Slot {
  int img, label, timestamp;
};
// Filled by potions_init_icons with one slot for each effect registered at that time. The slots
// belong to no particular effect.
constexpr Field<std::vector<Slot>> icon_ids{"kyr_potions:icon_ids"};

constexpr const char* bar_image = "hudbars_bar_health.png";

// The first one applies.
constexpr struct {
  double priority;
  // An empty other means that effect alone is enough. Pairs with regeneration have the lower
  // number, so withering with regeneration is found at -30 before plain withering at -20.
  Name effect, other;
  const char* icon;
} hearts[] = {
    {-30, "withering", "regeneration", "kyr_potions_icon_regen_wither.png"},
    {-20, "withering", {}, "kyr_potions_icon_wither.png"},
    {-10, "poison", "regeneration", "hbhunger_icon_regen_poison.png"},
    {0, "poison", {}, "hbhunger_icon_health_poison.png"},
    {10, "frost", "regeneration", "kyr_potions_icon_regen_frost.png"},
    {20, "frost", {}, "kyr_potions_icon_frost.png"},
    {30, "regeneration", {}, "hudbars_icon_regenerate.png"},
};

// Leaving out the name clears it, because it is written on each call. An element that is gone is
// passed over.
void show(Player player, int id, const std::string& content, Text name = {}) {
  HudElement* element = find_hud(player, id);
  if (!element) return;
  element->content = content;
  element->name = name.str();
}

void potions_set_hudbar(Player player) {
  std::string icon = "hudbars_icon_health.png";
  for (const HpModifier& modifier : state->hp_hudbar_modifiers)
    if (modifier.predicate(player)) {
      icon = modifier.icon.str();
      break;
    }
  hb::change_hudbar(player, "health", {.icon = icon, .bar = bar_image});
}

// Active effects fill the slots from the first one on, in order of registration, without gaps.
// When one ends, those after it move up.
void potions_set_icons(Player player) {
  const std::vector<Slot>& slots = player.get(icon_ids);
  std::size_t used = 0;
  for (const Effect* effect : registered_effects()) {
    EffectValues* values = get_effect(player, effect->name);
    if (!values || used == slots.size()) continue;
    const Slot& slot = slots[used++];
    // The slot number is stored counting from 1, as used has already been raised; show_time
    // subtracts 1 again.
    values->hud_index = static_cast<int>(used);
    show(player, slot.img, cat(effect->icon, "^[resize:128x128"), effect->description);
    show(player, slot.label, level_text(*effect, *values));
    show(player, slot.timestamp, time_text(*values));
  }
  // The remaining slots are blanked, or ended effects would leave their pictures and texts behind.
  for (; used < slots.size(); ++used) {
    show(player, slots[used].img, "blank.png");
    show(player, slots[used].label, "");
    show(player, slots[used].timestamp, "");
  }
}

}  // namespace

// Rounds to whole seconds before splitting them: 59.6 left gives 1:00, and 65.4 gives 1:05. Longer
// times stop at 5999:59.
std::string time_text(const EffectValues& values) {
  if (values.dur == INF) return "∞";
  constexpr double most_shown = 5999 * 60 + 59;
  const long left = std::lround(std::min(values.dur - values.timer, most_shown));
  return cat(left / 60, left % 60 < 10 ? ":0" : ":", left % 60);
}

std::string level_text(const Effect& effect, const EffectValues& values) {
  if (!effect.uses_factor) return "";
  const double level = effect.factor_to_level(values.factor);
  // The level is cut to a whole number before it becomes a Roman numeral, so 2.7 shows as II.
  return level > 3000 ? "∞" : level < 0 ? "???" : level == 0 ? "0" : kyr_util::to_roman(static_cast<int>(level));
}

void register_hp_hudbar_modifier(const HpModifier& modifier) {
  if (!modifier.predicate) throw std::runtime_error("Predicate must be a function");
  if (modifier.icon.empty()) throw std::runtime_error("No icon provided");
  // Tests whether a priority was given, not its value: 0 is valid, and plain poison uses it.
  if (!modifier.priority) throw std::runtime_error("No priority provided");
  state->hp_hudbar_modifiers.push_back(modifier);
  // The stable sort keeps modifiers of equal priority in the order they were registered.
  std::ranges::stable_sort(state->hp_hudbar_modifiers, {}, [](const HpModifier& m) { return *m.priority; });
}

void potions_init_icons(Player player) {
  std::vector<Slot>& slots = player.get(icon_ids);
  slots.clear();
  for (std::size_t i = 1; i <= registered_effects().size(); ++i) {
    // Slots run leftwards from the right edge: the first begins at -54, the second at -106. A
    // picture is 128 * 0.375 = 48 wide, which leaves a gap of 4.
    const double x = -52.0 * static_cast<double>(i) - 2;
    const auto text = [&](double y) {
      return add_hud(player,
          {
              .kind = HudElement::text,
              .x = 1,
              .number = 0xFFFFFF,
              .align_y = 1,
              .offset_x = x + 22,
              .offset_y = y,
              .scale_x = 50,
              .scale_y = 15,
              .z_index = 100,
              .style = 1,
          });
    };
    const int img = add_hud(player,
        {
            .x = 1,
            .content = "blank.png",
            .align_x = 1,
            .align_y = 1,
            .offset_x = x,
            .offset_y = 3,
            .scale_x = 0.375,
            .scale_y = 0.375,
            .z_index = 100,
        });
    slots.push_back({img, text(50), text(65)});
  }
  if (settings().flag("enable_damage", true)) hb::init_hudbar(player, "absorption", {}, {}, {});
}

void potions_set_hud(Player player) {
  potions_set_hudbar(player);
  potions_set_icons(player);
}

// Refreshes only the time of one effect, without laying out the slots anew. An index of 0 or
// beyond the slots does nothing.
void show_time(Player player, const EffectValues& values) {
  const std::vector<Slot>& slots = player.get(icon_ids);
  const auto index = static_cast<std::size_t>(values.hud_index);
  if (index >= 1 && index <= slots.size()) show(player, slots[index - 1].timestamp, time_text(values));
}

void load_effect_hud() {
  for (const auto& heart : hearts) {
    // The row is captured by copy, since the predicate is kept in the state and called long after
    // this loop.
    const auto applies = [heart](Player player) {
      return has_effect(player, heart.effect) && (heart.other.empty() || has_effect(player, heart.other));
    };
    register_hp_hudbar_modifier({applies, heart.icon, heart.priority});
  }
  hb::register_hudbar("absorption",
      {
          .label = S("Absorption"),
          .bar = "[fill:2x16:#B59500",
          .icon = "kyr_potions_icon_absorb.png",
          .default_start_max = 0,
      });
}

}  // namespace tarnwick::kyr_potions
