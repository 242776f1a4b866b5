/*
 * Turns the text that describes settings into a flat list of entries. A Parser takes it line by
 * line and tells from the beginning of a line whether it opens a category, adds a setting or says
 * more about the setting above. The order of the list therefore carries meaning: what a setting
 * belongs to is known only from the categories before it. described_settings() puts the program's
 * own list first and then, for each game that has one, a section with the game's title and its
 * settings.
 */
#include "builtin/mainmenu/settings/description.h"
#include <algorithm>
#include "engine/base/files.h"
#include "engine/base/limits.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/menu/content.h"

namespace mainmenu {

using namespace engine;

namespace {

constexpr const char* own_folder = "builtin/mainmenu/settings";
constexpr std::string_view types[] = {
    "int", "float", "string", "bool", "enum", "path", "filepath", "v3f", "flags", "noise_params_2d", "noise_params_3d"};
constexpr const char* noise_flags[] = {"defaults", "eased", "absvalue"};
constexpr std::size_t noise_numbers = 9;

std::vector<std::string> trimmed(std::vector<std::string> parts) {
  for (std::string& part : parts) part = trim(part);
  return parts;
}

// Gives ten values: the nine numbers, then all flags joined into one. "0, 1, 250, 250, 250, 5, 3,
// 0.6, 2, eased, absvalue" has eleven parts and ends up with "eased,absvalue" as its tenth. Nine
// parts or fewer give an empty list, for which add_setting() refuses the line.
std::vector<std::string> noise_values(const std::string& text) {
  std::vector<std::string> values = trimmed(split(text, ",", true));
  if (values.size() <= noise_numbers) return {};
  const std::vector<std::string> flags(values.begin() + noise_numbers, values.end());
  values.resize(noise_numbers);
  values.push_back(join(flags, ","));
  return values;
}

class Parser {
 public:
  explicit Parser(const std::string& folder) : folder_(folder) {}

  std::vector<SettingEntry> entries;

  void read(std::string_view line) {
    const std::string_view words = trim(line);
    if (words.empty() || words.starts_with('#')) return;
    bool makes_sense = false;
    // The indent is looked for in the untrimmed line, as words has lost it. An indented "= x" is
    // thus a remark and no category.
    if (line.starts_with("  ")) makes_sense = add_remark(words);
    else if (line.starts_with('=')) makes_sense = add_category(words);
    else makes_sense = add_setting(words);
    if (!makes_sense) log_warning("The settings of ", folder_, " have a line that makes no sense: ", words);
  }

 private:
  std::string text(std::string_view source) const { return source.empty() ? "" : text_of_folder(folder_, source); }

  // "= Section", "== Page", "=== Heading"
  bool add_category(std::string_view words) {
    // "== Sound" gives 2 and so level 1. A line of nothing but signs has no name and is refused.
    const std::size_t signs = words.find_first_not_of('=');
    if (signs == words.npos || signs > 3) return false;
    const std::string name(trim(words.substr(signs)));
    entries.push_back({
        .type = "category",
        .name = name,
        .readable_name = text(name),
        .level = static_cast<int>(signs) - 1,
    });
    return true;
  }

  // "key | Readable name | int 0..5 | 3"
  bool add_setting(std::string_view words) {
    const std::vector<std::string> parts = trimmed(split(words, "|", true));
    if (parts.size() < 3 || parts.size() > 4) return false;
    // Without a blank, find() gives npos, the largest number, so min() takes the whole part as the
    // type and leaves allowed empty.
    const std::size_t blank = std::min(parts[2].find(' '), parts[2].size());
    SettingEntry s{.type = parts[2].substr(0, blank), .name = parts[0], .readable_name = text(parts[1])};
    if (parts.size() > 3) s.default_ = parts[3];
    if (!std::ranges::count(types, s.type)) return false;
    const std::string allowed(trim(parts[2].substr(blank)));
    if (s.type == "enum") s.values = trimmed(split(allowed, ",", true));
    if (s.type == "flags") s.possible = trimmed(split(allowed, ","));
    const Limits limits = read_limits(allowed);
    s.min = limits.least;
    s.max = limits.most;
    if (s.type.starts_with("noise")) {
      s.values = noise_values(s.default_);
      s.flags.assign(std::begin(noise_flags), std::end(noise_flags));
      if (s.values.empty()) return false;
    }
    entries.push_back(std::move(s));
    return true;
  }

  // Under a setting: what it does, or "needs key, !other_key".
  bool add_remark(std::string_view words) {
    if (entries.empty() || entries.back().type == "category") return false;
    SettingEntry& setting = entries.back();
    if (words.starts_with("needs ")) {
      for (const std::string& key : trimmed(split(words.substr(6), ","))) {
        const bool off = key.starts_with('!');
        // off counts as 0 or 1 and so cuts away the "!": "needs a, !b" stores a = true and b =
        // false.
        setting.requires_[key.substr(off)] = !off;
      }
      return true;
    }
    // comment_ keeps the untranslated words of all lines so far, because setting.comment holds
    // their translation and each further line has the whole looked up anew. An empty comment means
    // a new setting, whose first line replaces what the one before left here.
    comment_ = setting.comment.empty() ? std::string(words) : cat(comment_, " ", words);
    setting.comment = text(comment_);
    return true;
  }

  std::string folder_, comment_;
};

}  // namespace

std::vector<SettingEntry> parse_description(std::string_view text, const std::string& folder) {
  Parser parser(folder);
  for (const std::string& line : split(text, "\n")) parser.read(line);
  return std::move(parser.entries);
}

std::vector<SettingEntry> described_settings() {
  const std::string own_file = cat(project_folder(), "/", own_folder, "/settings.txt");
  std::vector<SettingEntry> all = parse_description(read_file(own_file).value_or(""), own_folder);
  for (const GameEntry& game : installed_games()) {
    const std::string folder = "games/" + game.id;
    const auto text = read_file(game.path + "/settings.txt");
    if (!text) continue;
    // The level stays 0, a section, so that the game's settings don't fall under the last category
    // of the list before.
    all.push_back({.type = "category", .name = game.title, .readable_name = text_of_folder(folder, game.title)});
    std::ranges::move(parse_description(*text, folder), std::back_inserter(all));
  }
  return all;
}

}  // namespace mainmenu
