/*
 * Collects log lines under a lock and hands them out later. log_line() puts a line into `coming`;
 * log_lines() moves those over to `lines`, from which take_log() picks levels. Besides that,
 * print() sends lines that pass the terminal's level to standard error or, while that is held
 * back, into a text that take_held_back() empties. One mutex guards all of this but the level,
 * which is atomic.
 */
#include "engine/base/log.h"
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include "engine/base/held_back.h"

namespace engine {
namespace {

constexpr std::size_t kept = 10'000;

// Any thread may write a line; they are read on the thread of the game, which takes over what has come in.
struct Log {
  std::mutex lock;
  std::vector<LogLine> coming, lines;
  bool holds_back = false;
  std::string held_back;
};
// Never deleted, so a line can still be written while other statics end.
Log& the_log() {
  static Log* log = new Log;
  return *log;
}
constinit std::atomic<Level> terminal{Level::none};

void keep_latest(std::vector<LogLine>& lines) {
  if (lines.size() > kept) lines.erase(lines.begin(), lines.end() - kept);
}

// Players' texts must not steer the terminal or forge a line.
void print(Level level, std::string_view text) {
  std::string line(level_name(level));
  if (!line.empty()) line += ": ";
  line += replace_all(typed_text(plain_text(text)), "\n", "\n  ");
  line += '\n';
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  if (log.holds_back) log.held_back += line;
  else std::fwrite(line.data(), 1, line.size(), stderr);
}

}  // namespace

void log_line(Level level, std::string_view text) {
  // print() takes the lock itself and has let go before the guard below: one thread can't take
  // this mutex twice.
  if (level <= terminal && terminal != Level::none) print(level, text);
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  log.coming.push_back({level, std::string(text)});
  // Cutting only at 20,000, back to 10,000, spares moving the whole row for each new line.
  if (log.coming.size() >= 2 * kept) keep_latest(log.coming);
}

const std::vector<LogLine>& log_lines() {
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  log.lines.insert(log.lines.end(), std::move_iterator(log.coming.begin()), std::move_iterator(log.coming.end()));
  log.coming.clear();
  keep_latest(log.lines);
  return log.lines;
}
void clear_log() {
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  log.coming.clear();
  log.lines.clear();
}

std::vector<LogLine> take_log(Level first, Level last) {
  // Brings in what still lies in `coming`. It locks by itself, hence before the guard.
  log_lines();
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  const auto stays = [=](const LogLine& line) { return line.level < first || line.level > last; };
  const auto taken = std::stable_partition(log.lines.begin(), log.lines.end(), stays);
  const std::vector<LogLine> lines(taken, log.lines.end());
  log.lines.erase(taken, log.lines.end());
  return lines;
}

void log_to_terminal(Level least) { terminal = least; }
void hold_back_terminal(bool holds_back) {
  const std::string left = take_held_back();
  std::fwrite(left.data(), 1, left.size(), stderr);
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  log.holds_back = holds_back;
}
std::string take_held_back() {
  Log& log = the_log();
  const std::lock_guard guard(log.lock);
  return std::exchange(log.held_back, {});
}
std::string_view level_name(Level level) {
  constexpr std::string_view names[] = {"", "error", "warning", "action", "info", "verbose"};
  // The names must lie in the order of Level.
  return names[static_cast<int>(level)];
}

}  // namespace engine
