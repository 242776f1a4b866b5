/*
 * Holds number settings to the limits in their descriptions. keep_limits takes a value from
 * `chosen`, or else from the stored settings, and writes a corrected one into `chosen` alone, with
 * a line in the log.
 */
#include "engine/base/limits.h"
#include "engine/base/log.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// Too much is as much as there may be. Too little would often mean nothing at all, such as no reach.
std::string sensible(const std::string& value, Limits limits, const std::string& usual) {
  // With 1 to 10 and a usual 5, "20" becomes 10, while "0" and "x" become 5.
  const std::optional<double> number = read_number(value);
  if (!number || (limits.least && *number < *limits.least)) return usual;
  return limits.most && *number > *limits.most ? cat(*limits.most) : value;
}

std::string told(Limits limits) {
  if (!limits.least) return "a number";
  return limits.most ? cat("a number from ", *limits.least, " to ", *limits.most) : cat("at least ", *limits.least);
}

}  // namespace

Limits read_limits(std::string_view text) {
  const std::size_t dots = text.find("..");
  if (dots == text.npos) return {};
  return {read_number(text.substr(0, dots)), read_number(text.substr(dots + 2))};
}

void keep_limits(std::string_view descriptions, std::map<std::string, std::string>& chosen) {
  for (const std::string& line : split(descriptions, "\n")) {
    const std::vector<std::string> parts = split(line, " | ");
    // Lines of another form and settings that aren't numbers are passed over.
    if (parts.size() != 4 || !(parts[2].starts_with("int") || parts[2].starts_with("float"))) continue;
    const std::string &key = parts[0], &usual = parts[3];
    const auto given = chosen.find(key);
    const std::string value = given != chosen.end() ? given->second : settings().has(key) ? settings().text(key) : "";
    // "int 1..10" leaves "1..10". A plain "int" has no blank, so npos + 1 is 0 and the whole word
    // is read, which has no dots and so no limits.
    const Limits limits = read_limits(parts[2].substr(parts[2].find(' ') + 1));
    const std::string counts = sensible(value, limits, usual);
    // Empty means that nothing was set.
    if (value.empty() || counts == value) continue;
    log_error(
        "The setting ", key, " must be ", told(limits), ", not ", typed_text(value), ". It counts as ", counts, ".");
    chosen[key] = counts;
  }
}

}  // namespace engine
