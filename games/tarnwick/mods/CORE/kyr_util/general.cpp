// general.cpp: log lines, timers, colours, ids of entities.
#include <charconv>
#include "engine/base/secret.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_util/general.h"

namespace tarnwick::kyr_util {
namespace {

// Timers of an entity are kept on the entity itself, while those of players are in `State` under
// their names.
constexpr Field<std::map<Name, double>> _timers{"_timers"};

struct State {
  std::map<std::string, std::map<Name, double>> player_timers;  // they outlive the player's visit
  std::unordered_map<std::string, Object> by_uuid;
  // Read once when the state is made, so a later change of the setting has no effect on it.
  bool logs = settings().flag("kyr_logging_default", false);
};
PerGame<State> state;

constexpr std::pair<std::string_view, const char*> colors[] = {
    {"BLACK", kyr_colors::BLACK},
    {"DARK_BLUE", kyr_colors::DARK_BLUE},
    {"DARK_GREEN", kyr_colors::DARK_GREEN},
    {"DARK_AQUA", kyr_colors::DARK_AQUA},
    {"DARK_RED", kyr_colors::DARK_RED},
    {"DARK_PURPLE", kyr_colors::DARK_PURPLE},
    {"GOLD", kyr_colors::GOLD},
    {"GRAY", kyr_colors::GRAY},
    {"DARK_GRAY", kyr_colors::DARK_GRAY},
    {"BLUE", kyr_colors::BLUE},
    {"GREEN", kyr_colors::GREEN},
    {"AQUA", kyr_colors::AQUA},
    {"RED", kyr_colors::RED},
    {"LIGHT_PURPLE", kyr_colors::LIGHT_PURPLE},
    {"YELLOW", kyr_colors::YELLOW},
    {"WHITE", kyr_colors::WHITE},
};

struct Roman {
  int value;
  const char* sign;
};
// Falling order, with the pairs such as CM and IV among the rest, lets `to_roman` always take the
// largest value that still fits.
constexpr Roman romans[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
    {40, "XL"}, {10, "X"}, {9, "IX"}, {5, "V"}, {4, "IV"}, {1, "I"}};

}  // namespace

void kyr_log(std::string_view message, std::string_view label, bool always) {
  if (!message.empty() && (always || state->logs)) log_line(Level::none, cat(label, " ", message));
}
Logger make_kyr_logger(const char* setting, const char* label) { return {label, settings().flag(setting, false)}; }
void Logger::operator()(std::string_view message) const {
  if (enabled_) kyr_log(message, cat("[", label_, "]"), true);
}

bool check_dtime_timer(Object owner, double seconds, Name name, double threshold) {
  if (!owner || name.empty()) return false;
  std::map<Name, double>& timers = owner.is_player() ? state->player_timers[owner.name()] : owner.get(_timers);
  const auto [timer, is_new] = timers.try_emplace(name, 0);
  // The first call only creates the timer at 0. With steps of 0.1 and a threshold of 1 it fires at
  // the twelfth call, then at every eleventh, because the entry stays and the sum has to exceed
  // the threshold.
  if (!is_new) timer->second += seconds;
  if (timer->second <= threshold) return false;
  // What ran past the threshold is dropped, not carried into the next round.
  timer->second = 0;
  return true;
}

std::optional<Color> get_color(std::string_view color) {
  const std::string name = upper(std::string(color));
  // A known name is swapped for its "#" form and then parsed like any other text, so both ways end
  // in the same checks.
  for (const auto& [known, value] : colors)
    if (known == name) color = value;
  if (color.size() != 7 || color[0] != '#') return {};
  std::uint32_t rgb = 0;
  const auto [end, error] = std::from_chars(color.data() + 1, color.data() + 7, rgb, 16);
  // Parsing has to reach the end: "#12zz00" stops at the first z and is refused, although its
  // beginning is a valid number.
  if (error != std::errc() || end != color.data() + 7) return {};
  return Color{std::string(color), rgb};
}

bool is_it_christmas() {
  const Calendar today = calendar();
  // Two ranges, because the span crosses the turn of the year: 24 December to 7 January, both
  // included.
  return (today.month == 12 && today.day >= 24) || (today.month == 1 && today.day <= 7);
}

Traced trace_nodes(Pos pos, int direction, const Filters& allowed, int limit) {
  if (direction != 1 && direction != -1) return {{}, 0, {}};
  for (int step = 1; step <= limit; ++step) {
    // Steps before it looks, so the starting position itself is never tested and a neighbour that
    // stops the search is 1 step away.
    const Node node = get_node(pos = pos.above(direction));
    if (std::ranges::find(allowed, node.name) == allowed.end()) return {pos, step, node};
  }
  return {{}, limit, {}};
}

// 1994 becomes M, CM, XC, IV. Zero and negative numbers give an empty text.
std::string to_roman(int n) {
  std::string text;
  for (const Roman& roman : romans)
    for (; n >= roman.value; n -= roman.value) text += roman.sign;
  return text;
}

bool metadata_last_act(Metadata& meta, std::string_view key, double delay) {
  const double now = step_time() / 1e6, last = meta.real(key);
  // With a delay of 1 and a clock at 10, notes from 9 to 10.5 refuse, while 8.9 is old enough and
  // 1000 counts as a note of an earlier run.
  if (last <= now + 0.5 && last >= now - delay) return false;  // a time far ahead is one of before a restart
  meta.set(key, now);
  return true;
}

// The random numbers of the rules may begin alike at each start: a new cart would take over the record of a stored one.
std::string gen_uuid() {
  std::string uuid;
  for (int i = 0; i < 16; ++i) {
    // Gives 1 to 255, written as two digits each, so 16 rounds make the 32 digits and no pair is
    // "00".
    const std::uint64_t byte = 1 + secret_bits() % 255;
    for (const int digit : {byte >> 4, byte & 15}) uuid += "0123456789ABCDEF"[digit];
  }
  return uuid;
}

std::string get_entity_id(Object object) {
  if (object.is_player()) return object.name();
  // A reference into the entity's field, so the new id is stored there and later calls answer the
  // same one.
  std::string& uuid = object.get(_uuid);
  if (uuid.empty()) uuid = gen_uuid();
  return uuid;
}

std::string assign_uuid(Object object) {
  const std::string uuid = get_entity_id(object);
  state->by_uuid[uuid] = object;
  return uuid;
}

Object get_entity_from_uuid(const std::string& uuid) {
  const auto carries = [&uuid](Object object) {
    const std::string* own = object[_uuid];
    return own && *own == uuid;
  };
  // Looking up creates an empty entry for an unknown id, which is why a failed search erases it
  // again.
  Object& known = state->by_uuid[uuid];
  // The remembered object is used only while it still exists and carries this id. Otherwise all
  // active entities are searched.
  if (known && carries(known)) return known;
  known = {};
  for (const Object entity : all_entities())
    if (carries(entity)) known = entity;
  // Copied because `known` refers into the map and would dangle after the erase.
  const Object found = known;
  if (!found) state->by_uuid.erase(uuid);
  return found;
}

void remove_entity(Object entity) {
  if (!entity || entity[_removed]) return;
  // Marked before the hook runs, so a hook that calls `remove_entity` on its own entity returns at
  // once instead of recursing. The entity still exists while its hook runs.
  entity.set(_removed, true);
  if (const auto* hook = entity[_on_remove]; hook && *hook) (*hook)(entity);
  entity.remove();
}

}  // namespace tarnwick::kyr_util
