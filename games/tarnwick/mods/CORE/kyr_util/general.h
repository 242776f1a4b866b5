// Log lines, timers, colours, ids of entities, small helpers.
#pragma once
#include "kyr_damage/kyr_damage.h"

namespace tarnwick::kyr_util {

// Log lines that are written only when a setting was on at load.
void kyr_log(std::string_view message, std::string_view label = "[KYR2]", bool always = false);
class Logger {
 public:
  void operator()(std::string_view message) const;
  bool enabled() const { return enabled_; }

 private:
  friend Logger make_kyr_logger(const char* setting, const char* label);
  Logger(const char* label, bool enabled) : label_(label), enabled_(enabled) {}
  const char* label_;
  bool enabled_;
};
Logger make_kyr_logger(const char* setting, const char* label);  // asks the setting once: keep it in PerGame

// True when the named timer of the entity or player has run past the threshold, and it begins anew.
bool check_dtime_timer(Object owner, double seconds, Name timer, double threshold);
// A colour by its name or as "#ff8800", in both forms; nothing for any other text.
struct Color {
  std::string text;
  std::uint32_t rgb;
};
std::optional<Color> get_color(std::string_view color);
bool is_it_christmas();  // from Christmas Eve until the first week of January is over
// Goes up (1) or down (-1) through nodes of these names, and answers the first other one and how many steps away it
// is. No position: there is none within the limit.
struct Traced {
  std::optional<Pos> pos;
  int steps;
  Node node;
};
Traced trace_nodes(Pos pos, int direction, const Filters& allowed, int limit = 16);
std::string to_roman(int n);
// True, and the time is noted under the key, unless it was true there within the last `delay` seconds.
bool metadata_last_act(Metadata& meta, std::string_view key, double delay);

// Entities keep an id of 32 digits in their field `_uuid`; a player's name takes its place.
inline constexpr Field<std::string> _uuid{"_uuid"};
inline constexpr Field<bool> _removed{"_removed"};  // remove_entity has been called
inline constexpr Field<Handler<void(Object self)>> _on_remove{"_on_remove"};
std::string gen_uuid();
std::string get_entity_id(Object object);              // made when it is first asked for
std::string assign_uuid(Object object);                // the same; from now on get_entity_from_uuid finds it
Object get_entity_from_uuid(const std::string& uuid);  // nobody when it isn't active
void remove_entity(Object entity);                     // runs `_on_remove`, and once only

}  // namespace tarnwick::kyr_util
