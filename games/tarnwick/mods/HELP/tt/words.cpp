/*
 * Joins tooltip lines, with no line break before the first, and puts digging figures into words
 * and numbers.
 */
#include "tt/words.h"

namespace tarnwick::tt {

void add_line(std::string& text, std::string_view line) {
  if (!text.empty()) text += "\n";
  text += line;
}

Text dig_speed(int dig_speed_class) {
  switch (dig_speed_class) {
    case 1: return S("Painfully slow");
    case 2: return S("Very slow");
    case 3: return S("Slow");
    case 4: return S("Fast");
    case 5: return S("Very fast");
    case 6: return S("Extremely fast");
    case 7: return S("Instantaneous");
    default: return "";
  }
}

// With 20 uses and a best level of 3, level 1 gives 20 * 3^2 = 180.
double uses_at(const DigGroup& digs, int level) { return digs.uses * std::pow(3.0, int(digs.max_level) - level); }

}  // namespace tarnwick::tt
