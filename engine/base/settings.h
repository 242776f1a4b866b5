// Settings: lines "key = value" in a file, or only in memory.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/base/vec.h"

namespace engine {

// The numbers of a noise, also as a setting.
struct NoiseParams {
  double offset = 0, scale = 1;
  Vec spread{250, 250, 250};
  int seed = 0, octaves = 3;
  double persistence = 0.6, lacunarity = 2;
  bool eased = true, eased_given = false, absvalue = false;
};

// Keeps the order of the lines, comments and keys that it doesn't know. Values may have several lines, and noises are
// groups in braces.
class Settings {
 public:
  Settings() = default;
  explicit Settings(std::string path);  // a missing file = empty
  Settings(const Settings&) = delete;
  Settings& operator=(Settings&&) = default;
  Settings(Settings&&) = default;
  Settings copy() const;  // in memory only

  void set_default(std::string_view key, std::string_view value);  // what get answers while the key has no own value

  std::optional<std::string> get(std::string_view key) const;
  std::string text(std::string_view key, std::string_view otherwise = "") const;
  std::optional<double> number(std::string_view key) const;  // no number = the default
  double number(std::string_view key, double otherwise) const { return number(key).value_or(otherwise); }
  std::optional<bool> flag(std::string_view key) const;  // true, false or not said
  bool flag(std::string_view key, bool otherwise) const { return flag(key).value_or(otherwise); }
  std::optional<Vec> pos(std::string_view key) const;
  std::optional<Settings> group(std::string_view key) const;  // what stands in braces
  std::optional<NoiseParams> noise(std::string_view key) const;
  std::map<std::string, bool> flags(std::string_view key) const;  // "caves,nodungeons" -> caves: true, dungeons: false
  bool has(std::string_view key) const;                           // an own value, not a default
  std::vector<std::string> keys() const;

  // Keys hold no blanks, "=", quotes, braces or "#"; false and nothing changed otherwise. The same for a value that no
  // file could hold: one with a line of three quotes.
  bool set(std::string_view key, std::string_view value);
  bool set(std::string_view key, const char* value) { return set(key, std::string_view(value)); }
  bool set(std::string_view key, bool value) {
    return set(key, value ? std::string_view("true") : std::string_view("false"));
  }
  bool set(std::string_view key, double value);
  bool set(std::string_view key, int value) { return set(key, static_cast<double>(value)); }
  bool set(std::string_view key, const NoiseParams& value);
  bool set(std::string_view key, const Settings& group);
  bool remove(std::string_view key);
  bool set_for_now(std::string_view key, std::string_view value);  // for this run alone: not written, unless it changes

  // To the file it came from; true without one. Only what has changed here since then: another program may have written
  // there, too.
  bool write();
  std::string to_text() const;
  void read_text(std::string_view text);  // adds to what is there
  const std::string& path() const { return path_; }

 private:
  // Without a key it is a comment or a blank line, kept as it stands.
  struct Line {
    std::string key, value;
  };
  const std::string* find(std::string_view key) const;  // own value, else the default
  template <class Read> auto read_as(Read read, std::string_view key) const -> decltype(read(std::string()));
  std::string path_;
  std::vector<Line> lines_;
  std::map<std::string, std::size_t, std::less<>> at_;
  using Values = std::map<std::string, std::string, std::less<>>;
  Values written_, for_now_;  // as they were last read or written; those of this run
  Values defaults_;
};

// The program's own, read at every use. Those that the engine itself reads have defaults.
Settings& settings();
void load_settings(const std::string& path);  // at the start of the program

}  // namespace engine
