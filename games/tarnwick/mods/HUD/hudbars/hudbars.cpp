// hudbars.cpp: where bars stand and how they are drawn.
#include "hudbars/hudbars.h"

namespace tarnwick::hb {
namespace {

struct Point {
  double x, y;
};
// Each coordinate has its own setting and falls back on its own, so one may be set without the
// other.
Point load_point(const std::string& name, Point otherwise) {
  return {load_setting(name + "_x", otherwise.x), load_setting(name + "_y", otherwise.y)};
}

// The place in this list is the slot: health has 0, hunger 1, and so on to saturation with 5.
constexpr Name usual_slots[] = {"health", "hunger", "armor", "breath", "exhaustion", "saturation"};

// Fixed slots: "health=0, breath=1". What isn't such a pair doesn't count.
std::map<Name, int> load_sorting() {
  std::map<Name, int> slots;
  const auto setting = settings().get("hudbars_sorting");
  if (!setting) {
    // The size is taken before the entry goes in, so the first slot is 0.
    for (const Name identifier : usual_slots) slots.emplace(identifier, static_cast<int>(slots.size()));
    return slots;
  }
  const auto is_word = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; };
  // Goes from one equals sign to the next and widens to both sides over letters and digits.
  // Anything else ends a word, so commas and spaces separate pairs equally well. In "breath=0
  // health=1" the first sign yields "breath" and "0".
  for (std::size_t at = setting->find('='); at != setting->npos; at = setting->find('=', at + 1)) {
    std::size_t begin = at, end = at + 1;
    while (begin > 0 && is_word((*setting)[begin - 1])) --begin;
    while (end < setting->size() && is_word((*setting)[end])) ++end;
    const auto slot = read_whole(setting->substr(at + 1, end - at - 1));
    // A sign without a word before it or a number after it is passed over. If a name comes twice,
    // the later pair wins.
    if (begin < at && slot) slots[setting->substr(begin, at - begin)] = static_cast<int>(*slot);
  }
  return slots;
}

constexpr double max_bar_length = 160, statbar_length = 20, icon_size = 24, room_for_experience = 20;

// The order of the members matters: they are initialised from top to bottom, is_progress_bar reads
// bar_type, and the start offsets read is_progress_bar.
struct BarSettings {
  std::string bar_type = load_setting<std::string>(
      "hudbars_bar_type", "statbar_modern", {"progress_bar", "statbar_classic", "statbar_modern"});
  bool is_progress_bar = bar_type == "progress_bar";  // a bar in one piece, with a text on it; else a row of icons
  Point pos_left = load_point("hudbars_pos_left", {0.5, 1}), pos_right = load_point("hudbars_pos_right", {0.5, 1});
  // The two kinds of bar have settings of their own for the offset, so changing the type doesn't
  // carry over an offset meant for the other.
  Point start_offset_left =
      is_progress_bar
          ? load_point("hudbars_start_offset_left", {-175, -86})
          : load_point("hudbars_start_statbar_offset_left", {-258, -90});
  Point start_offset_right =
      is_progress_bar
          ? load_point("hudbars_start_offset_right", {15, -86})
          : load_point("hudbars_start_statbar_offset_right", {16, -90});
  double vmargin = load_setting("hudbars_vmargin", 28.0);
  std::string alignment_pattern =
      load_setting<std::string>("hudbars_alignment_pattern", "zigzag", {"zigzag", "stack_up", "stack_down"});
  std::map<Name, int> sorting = load_sorting();

  BarSettings() {
    // Smaller y is higher on the screen. Outside creative mode the default of -90 becomes -110,
    // which leaves room below the bars.
    if (is_creative("")) return;
    start_offset_left.y -= room_for_experience;
    start_offset_right.y -= room_for_experience;
  }
};

struct Registered {
  Bar bar;
  Point pos, offset;  // on the screen, and pixels from there
};
struct State {
  BarSettings settings;
  std::map<Name, Registered> hudtables;
  // Slots in use by registered bars. Those that the sorting setting reserves aren't in here until
  // their bar comes, so get_hudbar_position_index looks at both.
  std::set<int> registered_slots;
};
PerGame<State> state;

// What one player has of a bar. Only a bar in one piece has more than `bar`.
struct Ids {
  int bg = 0, icon = 0, bar = 0, text = 0;
};
struct Shown : BarState {
  Ids ids;
};
// Kept with the player, by identifier. An entry exists only after init_hudbar.
constexpr Field<std::map<Name, Shown>> bars{"hb:bars"};

Registered* find_registered(Name identifier) {
  const auto found = state->hudtables.find(identifier);
  return found == state->hudtables.end() ? nullptr : &found->second;
}
// Asks for the registration first, so whoever gets a bar from here may use find_registered without
// testing its result again.
Shown* find_shown(Player player, Name identifier) {
  if (!player || !find_registered(identifier)) return nullptr;
  std::map<Name, Shown>& all = player.get(bars);
  const auto found = all.find(identifier);
  return found == all.end() ? nullptr : &found->second;
}

// Turns a slot into a place on the screen. In zigzag, even slots stand left and odd ones right,
// two to a row, and each row is one vmargin higher. Slot 3 is on the right in the second row: -110
// - 28 * (3 - 1) / 2 = -138.
void place(Registered& registered, int slot) {
  const BarSettings& s = state->settings;
  const Point l = s.start_offset_left, r = s.start_offset_right;
  // A bar that grows to the left is anchored at its other end, so its x has to be worked out
  // differently in each pattern.
  const bool ahead = registered.bar.direction == 0;
  registered.pos = s.pos_left;
  // One column, with a full vmargin for each slot: slot 2 stands 56 pixels above slot 0.
  if (s.alignment_pattern == "stack_up") {
    registered.offset = {ahead ? l.x : -r.x, l.y - s.vmargin * slot};
  } else if (s.alignment_pattern == "stack_down") {
    registered.offset = {ahead ? r.x : -l.x, l.y + s.vmargin * slot};
  } else if (slot % 2 == 0) {
    // For a bar that grows to the left, the default l.x of -258 gives -18 - 24 = -42.
    registered.offset = {ahead ? l.x : 18.0 / 258 * l.x - icon_size, l.y - s.vmargin * slot / 2};
  } else {
    registered.pos = s.pos_right;
    // Here the default r.x of 16 gives 258 - 24 = 234 for a bar that grows to the left.
    registered.offset = {ahead ? r.x : 258.0 / 16 * r.x - icon_size, r.y - s.vmargin * (slot - 1) / 2};
  }
}

// Puts the parts in the order that the bar asks for, so @1 is whatever order names first. Parts
// beyond the third are dropped, and missing ones stay empty. It needs the format string and both
// format functions, which register_hudbar fills in.
std::string label_text(const Bar& bar, double value, double max) {
  std::string parts[3];
  for (std::size_t i = 0; i < bar.order.size() && i < 3; ++i) {
    const Name part = bar.order[i];
    if (part == "label") parts[i] = bar.label.str();
    else parts[i] = part == "value" ? bar.format_value(value) : bar.format_max_value(max);
  }
  return S(*bar.format_string, parts[0], parts[1], parts[2]);
}

// An element that find_hud doesn't find is passed over silently, so callers needn't check the ids.
template <class F> void edit(Player player, int id, F change) {
  if (HudElement* element = find_hud(player, id)) change(*element);
}
void show_picture(Player player, int id, bool visible) {
  // Hides by a scale of 0 rather than by removing the element, so its id stays good for showing it
  // again.
  edit(player, id, [=](HudElement& e) { e.scale_x = e.scale_y = visible; });
}
void set_content(Player player, int id, const std::string& text) {
  edit(player, id, [&](HudElement& e) { e.content = text; });
}
void show_length(Player player, int id, int length) {
  edit(player, id, [=](HudElement& e) { e.number = length; });
}

// Only logs; the callers go on with the values as they are. More than one message can come from a
// call: a value of 5 with a maximum of -1 gives the first two.
void check(const std::string& where, const char* value_name, double value, const char* max_name, double max) {
  if (max < value) log_error(where, max_name, " (", max, ") is smaller than ", value_name, " (", value, ")!");
  if (max < 0) log_error(where, max_name, " (", max, ") is smaller than 0!");
  if (value < 0) log_error(where, value_name, " (", value, ") is smaller than 0!");
}

}  // namespace

bool Ticker::operator()(double seconds) {
  constexpr double refresh = 4;
  // Both sums are taken before either is judged, so neither count misses a step. With a tick of
  // 0.1 and steps of 0.06, the second step fires at 0.12. With a tick of 10, the refresh still
  // fires once more than 4 seconds have gone by.
  const bool tick = (since_tick_ += seconds) > tick_, late = (since_refresh_ += seconds) > refresh;
  // Starts again from 0, so time beyond the tick is dropped and ticks never bunch up after a slow
  // step.
  if (tick) since_tick_ = 0;
  if (late) since_refresh_ = 0;
  return tick || late;
}

template <class T> T load_setting(const std::string& name, T otherwise, const std::vector<T>& valid) {
  std::optional<T> value;
  // The type of the default decides how the setting is read: as a flag, as a number or as plain
  // text.
  if constexpr (std::is_same_v<T, bool>) value = settings().flag(name);
  else if constexpr (std::is_same_v<T, double>) value = settings().number(name);
  else value = settings().get(name);
  if (!value) return otherwise;
  // An empty list of valid values lets everything through.
  if (valid.empty() || std::ranges::find(valid, *value) != valid.end()) return *value;
  log_error("[hudbars] Invalid value for ", name, "! Using default value (", otherwise, ").");
  return otherwise;
}
// The template's body stands only in this file, so another type needs its own line here, or users
// of it won't link.
template bool load_setting(const std::string&, bool, const std::vector<bool>&);
template double load_setting(const std::string&, double, const std::vector<double>&);
template std::string load_setting(const std::string&, std::string, const std::vector<std::string>&);

// A slot from the sorting setting comes first. Any other bar takes the lowest slot that is neither
// in use nor reserved there, even if the reserved one's bar never comes. With the usual six in 0
// to 5, the first other bar gets 6.
int get_hudbar_position_index(Name identifier) {
  const std::map<Name, int>& sorting = state->settings.sorting;
  if (const auto fixed = sorting.find(identifier); fixed != sorting.end()) return fixed->second;
  const auto is_taken = [&](int slot) {
    return state->registered_slots.contains(slot) || std::ranges::any_of(sorting, [=](const auto& fixed) {
      return fixed.second == slot;
    });
  };
  int slot = 0;
  while (is_taken(slot)) ++slot;
  return slot;
}

void register_hudbar(Name identifier, const Bar& bar) {
  // Asked before the slot is noted below, or the bar would find its own slot taken.
  const int slot = get_hudbar_position_index(identifier);
  state->registered_slots.insert(slot);
  Registered& registered = state->hudtables[identifier] = {bar, {}, {}};
  // The defaults go into the registered copy; the caller's bar stays untouched.
  Bar& own = registered.bar;
  // Cuts off the fraction instead of rounding, so 7.9 is shown as 7.
  const auto whole_number = [](double n) { return cat(static_cast<long long>(n)); };
  if (!own.format_string) own.format_string = Source("@1: @2/@3");
  if (own.order.size() == 0) own.order = {"label", "value", "max_value"};
  // Filled in here once, so label_text can call both functions without testing them.
  if (!own.format_value) own.format_value = whole_number;
  if (!own.format_max_value) own.format_max_value = whole_number;
  place(registered, slot);
  log_action("hb.register_hudbar: ", identifier);
}

int value_to_barlength(double value, double max) {
  // Avoids a division by zero; a bar without a maximum has no length.
  if (max == 0) return 0;
  const double length = value / max * (state->settings.is_progress_bar ? max_bar_length : statbar_length);
  // The cast cuts towards zero, so half a unit is added away from zero to round. 1 of 3 in a row
  // of icons is 6.67, then 7.17, and so 7; -1 of 3 gives -7.
  return static_cast<int>(length + (value < 0 ? -0.5 : 0.5));
}

// Creates the player's elements and remembers their ids. A hidden bar gets its elements too, only
// with nothing to see, so that unhide_hudbar has merely to change them.
bool init_hudbar(Player player, Name identifier, std::optional<double> start_value, std::optional<double> start_max,
    std::optional<bool> start_hidden) {
  const Registered* registered = find_registered(identifier);
  if (!player || !registered) return false;
  const Bar& bar = registered->bar;
  const BarSettings& s = state->settings;
  const double value = start_value.value_or(bar.default_start_value), max = start_max.value_or(bar.default_start_max);
  const bool hidden = start_hidden.value_or(bar.default_start_hidden);
  // The length is that of the value even when hidden, whereas the text stays empty until the bar
  // is shown.
  Shown shown{{hidden, value, max, hidden ? "" : label_text(bar, value, max), value_to_barlength(value, max)}, {}};

  // Each element stands at the bar's place, moved by dx and dy pixels.
  const auto add = [&, at = registered->offset](HudElement element, double dx, double dy) {
    element.x = registered->pos.x;
    element.y = registered->pos.y;
    element.offset_x = at.x + dx;
    element.offset_y = at.y + dy;
    return add_hud(player, element);
  };
  // The background also disappears when the maximum is 0, as there is no bar to stand behind.
  const double scale = hidden ? 0 : 1, bg_scale = hidden || max == 0 ? 0 : 1;
  if (s.is_progress_bar) {
    shown.ids.bg = add(
        {
            .content = "hudbars_bar_background.png",
            .align_x = 1,
            .align_y = 1,
            .scale_x = bg_scale,
            .scale_y = bg_scale,
        },
        -1, -1);
    if (!bar.icon.empty())
      shown.ids.icon = add(
          {
              .content = bar.icon.str(),
              .align_x = -1,
              .align_y = 1,
              .scale_x = scale,
              .scale_y = scale,
              .z_index = 1,
          },
          -3, 0);
  }
  // The only element that both kinds of bar have. It alone carries the identifier as its name.
  HudElement row{
      .kind = HudElement::statbar,
      .name = identifier.str(),
      .content = (s.is_progress_bar ? bar.bar : bar.icon).str(),
      .number = hidden ? 0.0 : shown.barlength,
      .item = hidden ? 0 : statbar_length,
      .direction = bar.direction,
      .align_x = -1,
      .align_y = -1,
      .z_index = 1,
  };
  // The classic row goes without the icons behind it.
  if (s.bar_type == "statbar_modern") row.background = bar.bgicon.str();
  if (!s.is_progress_bar) row.size_x = row.size_y = icon_size;
  shown.ids.bar = add(row, 0, 0);
  if (s.is_progress_bar)
    shown.ids.text = add(
        {
            .kind = HudElement::text,
            .content = shown.text,
            .number = static_cast<double>(bar.text_color),
            .direction = bar.direction,
            .align_x = 1,
            .align_y = 1,
            .z_index = 2,
        },
        2, -1);
  player.get(bars)[identifier] = shown;
  // Comes after everything is stored, since bad values are logged but not refused.
  check(cat("[hudbars] Bad initial values of HUD bar identifier “", identifier, "” for player ", player.name(), ". "),
      "start_value", value, "start_max", max);
  return true;
}

bool change_hudbar(Player player, Name identifier, const Change& change) {
  // The names are bound by position, so they must keep the order of the members of Change.
  const auto& [new_value, new_max, icon, bgicon, bar_image, label, text_color] = change;
  // A change that asks for nothing succeeds, even without a player or for an unknown bar.
  if (!new_value && !new_max && !icon && !bgicon && !bar_image && !label && !text_color) return true;
  Shown* shown = find_shown(player, identifier);
  if (!shown) return false;
  Bar& bar = find_registered(identifier)->bar;
  const Ids& ids = shown->ids;
  const double value = new_value.value_or(shown->value), max = new_max.value_or(shown->max);
  // Compared before the new values are stored below; afterwards there would be no difference left
  // to see.
  const bool other_max = max != shown->max, other_length = other_max || value != shown->value;
  shown->value = value;
  shown->max = max;

  if (!state->settings.is_progress_bar) {
    if (icon) set_content(player, ids.bar, *icon);
  } else {
    if (icon) set_content(player, ids.icon, *icon);
    if (bar_image) set_content(player, ids.bar, *bar_image);
    if (label) {
      bar.label = *label;
      // While the bar is hidden its text must stay empty; unhide_hudbar builds it from the label
      // just stored.
      if (!shown->hidden) set_content(player, ids.text, shown->text = label_text(bar, value, max));
    }
    if (text_color) edit(player, ids.text, [&](HudElement& e) { e.number = *text_color; });
  }
  check(cat("[hudbars] Bad call to hb.change_hudbar, identifier: “", identifier, "”, player name: “", player.name(),
            "”. "),
      "new_value", value, "new_max_value", max);

  // A hidden bar only remembers its new values, and unhide_hudbar draws them later.
  if (shown->hidden || !other_length) return true;
  if (other_max) show_picture(player, ids.bg, max != 0);
  // Small changes often leave the length as it is, and then nothing is sent: 19.9 of 20 still
  // rounds to 20 in a row of icons.
  if (const int length = value_to_barlength(value, max); length != shown->barlength)
    show_length(player, ids.bar, shown->barlength = length);
  if (!state->settings.is_progress_bar) return true;
  // Judged apart from the length, because the text can change alone. From 500 to 501 of 1000 the
  // length stays 80, but the number shown is another.
  if (std::string text = label_text(bar, value, max); text != shown->text)
    set_content(player, ids.text, shown->text = std::move(text));
  return true;
}

// Value and maximum stay in the state, so the bar can come back with them.
bool hide_hudbar(Player player, Name identifier) {
  Shown* shown = find_shown(player, identifier);
  // The pointer becomes the answer: false when there is no bar, true when it is hidden already.
  if (!shown || shown->hidden) return shown;
  show_picture(player, shown->ids.icon, false);
  show_picture(player, shown->ids.bg, false);
  set_content(player, shown->ids.text, "");
  // Both numbers go to 0, the current length and the full one.
  edit(player, shown->ids.bar, [](HudElement& e) { e.number = e.item = 0; });
  shown->hidden = true;
  return true;
}

// Draws from the stored values, which may have changed while the bar was hidden, and so works out
// length and text anew.
bool unhide_hudbar(Player player, Name identifier) {
  Shown* shown = find_shown(player, identifier);
  if (!shown || !shown->hidden) return shown;
  const double value = shown->value, max = shown->max;
  if (state->settings.is_progress_bar) {
    show_picture(player, shown->ids.icon, true);
    show_picture(player, shown->ids.bg, max != 0);
    set_content(player, shown->ids.text, shown->text = label_text(find_registered(identifier)->bar, value, max));
  }
  shown->barlength = value_to_barlength(value, max);
  edit(player, shown->ids.bar, [&](HudElement& e) {
    e.number = shown->barlength;
    // The full length for this kind of bar, or 0 when the maximum is 0.
    e.item = value_to_barlength(max, max);
  });
  shown->hidden = false;
  return true;
}

// Gives a copy without the element ids, so a caller can neither change the bar through it nor see
// later changes in it.
std::optional<BarState> get_hudbar_state(Player player, Name identifier) {
  const Shown* shown = find_shown(player, identifier);
  return shown ? std::optional<BarState>(*shown) : std::nullopt;
}
// In the order of the map, which is that of the names and not of registration.
std::vector<Name> get_hudbar_identifiers() {
  std::vector<Name> identifiers;
  for (const auto& [identifier, _] : state->hudtables) identifiers.push_back(identifier);
  return identifiers;
}
int hudbars_count() { return static_cast<int>(state->hudtables.size()); }
// Points at the registered bar itself, with the defaults filled in by register_hudbar.
const Bar* get_hudtable(Name identifier) {
  const Registered* registered = find_registered(identifier);
  return registered ? &registered->bar : nullptr;
}

}  // namespace tarnwick::hb
