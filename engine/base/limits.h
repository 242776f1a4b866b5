// What numbers a setting may be. doc/settings.md tells how that is written down.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Limits {
  std::optional<double> least, most;
};
Limits read_limits(std::string_view text);  // "0..10", "0.." or nothing

// Looks at all numbers among the described settings: those chosen for a run, and the program's own. What makes no sense
// is told in the log, and what counts instead is added to the chosen ones.
void keep_limits(std::string_view descriptions, std::map<std::string, std::string>& chosen);

}  // namespace engine
