// What settings there are. doc/settings.md tells how they are described.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mainmenu {

using Requirements = std::map<std::string, bool, std::less<>>;  // what must be so for something to be shown

// A setting, or a category: a section, a page or a heading, to which the settings after it belong.
struct SettingEntry {
  std::string type;           // "category", or the setting's: "int", "float", "string", "bool", "enum", "path", ...
  std::string name;           // the setting's key
  std::string readable_name;  // this one and the comment in the reader's language
  int level = 0;              // of a category: 0 = section, 1 = page, 2 = heading
  std::string comment;
  std::string default_;  // "" = none
  Requirements requires_;
  std::optional<double> min, max;
  std::vector<std::string> values;                   // of an enum; of a noise: its nine numbers and its flags
  std::vector<std::string> possible;                 // flags
  std::vector<std::string> flags;                    // of a noise
  std::map<std::string, std::string> option_labels;  // of the values of an enum; those without one stand for themselves
};

// Lines that make no sense are left out, with a warning in the log. Translations lie in the folder.
std::vector<SettingEntry> parse_description(std::string_view text, const std::string& folder);
// Of the program, then of each installed game.
std::vector<SettingEntry> described_settings();

}  // namespace mainmenu
