/*
 * Keeps settings as an ordered list of lines with an index from key to line, and turns them into
 * text and back. Lookups take the own value before the default, and the typed getters convert what
 * they find. Setters accept only what reads back the same once written, so the reading and writing
 * sides have to be changed together. Writing starts from the file as it is now and puts in what
 * differs from the last known state, which keeps the changes of other programs.
 */
#include "engine/base/settings.h"
#include <algorithm>
#include "engine/base/byte_order_mark.h"
#include "engine/base/files.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// What the engine itself reads and games may ask for.
constexpr std::pair<const char*, const char*> usual[] = {
    {"enable_damage", "true"},
    {"enable_pvp", "true"},
    {"time_speed", "72"},
    {"item_entity_ttl", "900"},
    {"movement_speed_walk", "4"},
    {"movement_speed_crouch", "1.2"},
    {"movement_speed_climb", "3"},
    {"movement_speed_swim", "2"},
    {"movement_speed_jump", "5.2"},
    {"movement_gravity", "9.81"},
    {"mg_flags", "caves,dungeons,light,decorations,biomes,ores"},
};

constexpr std::string_view quotes = "\"\"\"";

// The cast keeps bytes from 0x80 on, such as those of UTF-8 letters, from counting as negative and
// so as blanks.
bool is_key(std::string_view key) {
  return !key.empty() && std::ranges::none_of(key, [](char c) {
    return static_cast<unsigned char>(c) <= ' ' || contains("=\"{}#", {&c, 1});
  });
}

std::string_view take_line(std::string_view& text) {
  const std::size_t end = text.find('\n');
  const std::string_view line = text.substr(0, end);
  text.remove_prefix(end == text.npos ? text.size() : end + 1);
  return line;
}

// The lines up to the one that holds only `closing`; nothing when there is no such line.
std::optional<std::string_view> take_until(std::string_view& text, std::string_view closing) {
  // Works on a copy, so that text stays where it was when no closing line turns up.
  std::string_view rest = text;
  while (!rest.empty()) {
    const char* begin = rest.data();
    if (trim(take_line(rest)) != closing) continue;
    // Includes the line break before the closing line: "a\n}\nb" gives "a\n" and leaves "b" in
    // text.
    const std::string_view lines = text.substr(0, static_cast<std::size_t>(begin - text.data()));
    text = rest;
    return lines;
  }
  return {};
}

// A group is kept with its braces: "{\nkey = value\n}".
bool is_group(std::string_view value) {
  if (!value.starts_with("{\n") || !value.ends_with("\n}")) return false;
  std::string_view inside = value.substr(2);
  // The first line with only a brace has to be the last one: "{\n}\nb = eve\n}" closes early,
  // leaves "b = eve\n}" over and is no group.
  const auto lines = take_until(inside, "}");
  return lines && inside.empty();
}

std::optional<bool> read_flag(std::string_view text) {
  const std::string said = lower(std::string(text));
  if (said == "true" || said == "yes" || said == "on" || said == "1") return true;
  if (said == "false" || said == "no" || said == "off" || said == "0") return false;
  return {};
}

// Nothing when no text would read back as this value.
std::optional<std::string> written(std::string_view value) {
  if (is_group(value)) return std::string(value);
  // One line will do when reading trims nothing off it and doesn't take it for the start of a
  // block.
  if (!contains(value, "\n") && trim(value) == value && value != quotes && value != "{") return std::string(value);
  std::string_view rest = value;
  // Such a line inside would end the block early, and the rest would be read as settings of its
  // own.
  if (take_until(rest, quotes)) return {};
  // read_text() drops the line break before the closing quotes again, so a value that itself ends
  // in one keeps it.
  return cat(quotes, "\n", value, "\n", quotes);
}

}  // namespace

Settings::Settings(std::string path) : path_(std::move(path)) {
  read_text(read_file(path_).value_or(""));
  for (const Line& line : lines_)
    if (!line.key.empty()) written_[line.key] = line.value;
}

// Path and written state stay behind, so write() on the copy does nothing and returns true. The
// index holds positions, not pointers, and so fits the copied lines.
Settings Settings::copy() const {
  Settings other;
  other.lines_ = lines_;
  other.at_ = at_;
  other.defaults_ = defaults_;
  return other;
}

void Settings::read_text(std::string_view text) {
  text = after_byte_order_mark(text);
  while (!text.empty()) {
    const std::string_view line = take_line(text);
    const std::size_t middle = line.find('=');
    const std::string_view key = trim(line.substr(0, middle));
    std::string value(middle == line.npos ? "" : trim(line.substr(middle + 1)));
    bool makes_sense = middle != line.npos && is_key(key);
    if (makes_sense && (value == quotes || value == "{")) {
      // Without a closing line nothing is consumed: the opening line is kept as an unknown one,
      // and those after it are read on their own.
      const auto lines = take_until(text, value == "{" ? "}" : quotes);
      makes_sense = lines.has_value();
      if (makes_sense && value == "{") value = cat("{\n", *lines, "}");
      else if (makes_sense) value = lines->substr(0, lines->size() - lines->ends_with('\n'));
    }
    if (!makes_sense) {
      lines_.push_back({"", std::string(line)});
      continue;
    }
    // A key that comes twice keeps its first place and takes the last value. The index gets the
    // size before the push, so a new entry needs its line added at once.
    const auto [place, is_new] = at_.try_emplace(std::string(key), lines_.size());
    if (is_new) lines_.push_back({std::string(key), std::move(value)});
    else lines_[place->second].value = std::move(value);
  }
}

std::string Settings::to_text() const {
  std::string text;
  for (const Line& line : lines_) {
    if (line.key.empty()) text += line.value;
    else text += cat(line.key, " = ", written(line.value).value_or(""));
    text += '\n';
  }
  return text;
}
bool Settings::write() {
  if (path_.empty()) return true;
  Settings file(path_);
  const bool is_new = file.lines_.empty();
  // Taken through to_text() like the later text, so that different spacing in the file is no
  // reason to write.
  const std::string before = file.to_text();
  if (is_new) {
    file.lines_ = lines_;
    file.at_ = at_;
  }
  // Keys that others have added are not in written_, so they stay.
  for (const auto& [key, value] : written_)
    if (!has(key)) file.remove(key);
  Values now;
  for (const auto& [key, value] : lines_) {
    if (key.empty()) continue;
    const auto known = written_.find(key), run = for_now_.find(key);
    // Without a value for this run, or when it has changed since, the value counts as an ordinary
    // one.
    if (run == for_now_.end() || run->second != value) {
      // What hasn't changed here is left alone there, even where the file now says something else.
      if (known == written_.end() || known->second != value) file.set(key, value);
      now[key] = value;
    } else if (known != written_.end()) {
      // Carried over, since now replaces written_ as a whole; without the entry a later remove()
      // wouldn't reach the file.
      now.insert(*known);
    } else if (is_new) {
      file.remove(key);
    }
  }
  // On failure written_ stays as it was, so the next call tries the same changes again.
  if (const std::string text = file.to_text(); text != before && !write_file(path_, text)) return false;
  written_ = std::move(now);
  return true;
}

void Settings::set_default(std::string_view key, std::string_view value) { defaults_[std::string(key)] = value; }

const std::string* Settings::find(std::string_view key) const {
  if (const auto own = at_.find(key); own != at_.end()) return &lines_[own->second].value;
  const auto usual = defaults_.find(key);
  return usual == defaults_.end() ? nullptr : &usual->second;
}
std::optional<std::string> Settings::get(std::string_view key) const {
  const std::string* value = find(key);
  return value ? std::optional(*value) : std::nullopt;
}
std::string Settings::text(std::string_view key, std::string_view otherwise) const {
  const std::string* value = find(key);
  return value ? *value : std::string(otherwise);
}
// What makes no sense counts as not said.
template <class Read> auto Settings::read_as(Read read, std::string_view key) const -> decltype(read(std::string())) {
  const std::string* value = find(key);
  if (!value) return {};
  if (const auto said = read(*value)) return said;
  // The own value can't be read: with "fast = very" and a default of "4", number() gives 4.
  const auto usual = defaults_.find(key);
  return usual == defaults_.end() ? decltype(read(*value))() : read(usual->second);
}
std::optional<double> Settings::number(std::string_view key) const { return read_as(read_number, key); }
std::optional<bool> Settings::flag(std::string_view key) const { return read_as(read_flag, key); }
std::optional<Vec> Settings::pos(std::string_view key) const { return read_as(read_pos, key); }
std::map<std::string, bool> Settings::flags(std::string_view key) const {
  std::map<std::string, bool> flags;
  const auto usual = defaults_.find(key);  // says the flags that the value leaves out
  // The default comes first, so the own value wins: "dungeons,light" and then "nodungeons" give
  // dungeons false and light true.
  for (const std::string& part : split(cat(usual != defaults_.end() ? usual->second : "", ",", text(key)), ",")) {
    const std::string_view name = trim(part);
    if (name.empty()) continue;
    if (name.starts_with("no") && name.size() > 2) flags[std::string(name.substr(2))] = false;
    else flags[std::string(name)] = true;
  }
  return flags;
}

std::optional<Settings> Settings::group(std::string_view key) const {
  const std::string* value = find(key);
  if (!value || !is_group(*value)) return {};
  Settings group;
  // Cuts "{\n" and "}" but keeps the last line break: of the 9 characters in "{\na = 1\n}" the 6
  // in "a = 1\n" remain.
  group.read_text(std::string_view(*value).substr(2, value->size() - 3));
  return group;
}
std::optional<NoiseParams> Settings::noise(std::string_view key) const {
  const auto said = this->group(key);
  if (!said) return {};
  const Settings& group = *said;
  NoiseParams p;
  p.offset = group.number("offset", p.offset);
  p.scale = group.number("scale", p.scale);
  p.spread = group.pos("spread").value_or(p.spread);
  // Clamped before the cast, as a double outside the range of int has no defined conversion.
  p.seed = static_cast<int>(std::clamp(group.number("seed", p.seed), -2147483648.0, 2147483647.0));
  p.octaves = static_cast<int>(std::clamp(group.number("octaves", p.octaves), 1.0, 32.0));
  p.persistence = group.number("persistence", p.persistence);
  p.lacunarity = group.number("lacunarity", p.lacunarity);
  const auto flags = group.flags("flags");
  if (const auto eased = flags.find("eased"); eased != flags.end()) {
    p.eased = eased->second;
    p.eased_given = true;
  } else if (group.has("flags") && !flags.contains("defaults")) {
    // Flags that name neither eased nor defaults switch it off, as "absvalue" alone does.
    p.eased = false;
    p.eased_given = true;
  }
  if (const auto absvalue = flags.find("absvalue"); absvalue != flags.end()) p.absvalue = absvalue->second;
  return p;
}

bool Settings::has(std::string_view key) const { return at_.contains(key); }
std::vector<std::string> Settings::keys() const {
  std::vector<std::string> keys;
  for (const Line& line : lines_)
    if (!line.key.empty()) keys.push_back(line.key);
  return keys;
}

bool Settings::set(std::string_view key, std::string_view value) {
  if (!is_key(key) || !written(value)) return false;
  const auto [place, is_new] = at_.try_emplace(std::string(key), lines_.size());
  if (is_new) lines_.push_back({std::string(key), std::string(value)});
  else lines_[place->second].value = value;
  return true;
}
bool Settings::set_for_now(std::string_view key, std::string_view value) {
  if (!set(key, value)) return false;
  // The value stands among the lines like any other; this note lets write() recognise it.
  for_now_[std::string(key)] = value;
  return true;
}
bool Settings::set(std::string_view key, double value) { return set(key, std::string_view(Piece(value).view())); }
bool Settings::set(std::string_view key, const NoiseParams& p) {
  // "defaults" makes noise() leave eased_given false; with "absvalue" alone it would take eased as
  // switched off.
  std::string flags = p.eased_given ? p.eased ? "eased" : "noeased" : "defaults";
  if (p.absvalue) flags += ",absvalue";
  return set(key,
      cat("{\n  offset = ", p.offset, "\n  scale = ", p.scale, "\n  spread = ", p.spread, "\n  seed = ", p.seed,
          "\n  octaves = ", p.octaves, "\n  persistence = ", p.persistence, "\n  lacunarity = ", p.lacunarity,
          "\n  flags = ", flags, "\n}"));
}
// to_text() ends each line with a break, so the closing brace gets a line to itself. Defaults of
// the group are not included.
bool Settings::set(std::string_view key, const Settings& group) { return set(key, cat("{\n", group.to_text(), "}")); }
bool Settings::remove(std::string_view key) {
  const auto place = at_.find(key);
  if (place == at_.end()) return false;
  lines_.erase(lines_.begin() + static_cast<std::ptrdiff_t>(place->second));
  // Later lines have moved up by one, so the positions are counted anew.
  at_.clear();
  for (std::size_t i = 0; i < lines_.size(); ++i)
    if (!lines_[i].key.empty()) at_[lines_[i].key] = i;
  return true;
}

Settings& settings() {
  // Made at first use and never destroyed, so it can still be read while the program ends.
  static Settings* program = [] {
    auto* all = new Settings;
    for (const auto& [key, value] : usual) all->set_default(key, value);
    return all;
  }();
  return *program;
}
void load_settings(const std::string& path) {
  Settings read(path);
  // The assignment below replaces the defaults, too, so they are set again here; those added to
  // settings() earlier are gone.
  for (const auto& [key, value] : usual) read.set_default(key, value);
  settings() = std::move(read);
}

}  // namespace engine
