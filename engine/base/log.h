// The log. Checks read it back through the hand.
#pragma once
#include "engine/base/text.h"

namespace engine {

enum class Level : unsigned char { none, error, warning, action, info, verbose };
void log_line(Level level, std::string_view text);
template <class... P> void log_error(const P&... p) { log_line(Level::error, cat(p...)); }
template <class... P> void log_warning(const P&... p) { log_line(Level::warning, cat(p...)); }
template <class... P> void log_action(const P&... p) { log_line(Level::action, cat(p...)); }
template <class... P> void log_info(const P&... p) { log_line(Level::info, cat(p...)); }
template <class... P> void log_verbose(const P&... p) { log_line(Level::verbose, cat(p...)); }

struct LogLine {
  Level level;
  std::string text;
};
const std::vector<LogLine>& log_lines();                 // the latest 10,000
std::vector<LogLine> take_log(Level first, Level last);  // those of these levels, the oldest first; they are gone then
void clear_log();
void log_to_terminal(Level least);  // what also goes to standard error; none = nothing does
std::string_view level_name(Level level);

}  // namespace engine
