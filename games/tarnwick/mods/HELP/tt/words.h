// What tooltips and help pages write alike.
#pragma once
#include "tarnwick.h"

namespace tarnwick::tt {

void add_line(std::string& text, std::string_view line);  // below what stands there
Text dig_speed(int dig_speed_class);                      // 1 to 7: "Painfully slow" to "Instantaneous"; else ""

// How often a tool digs blocks of a level before it breaks: three times as often for each level below its best.
double uses_at(const DigGroup& digs, int level = 0);
inline constexpr double unlimited_uses = 65535;  // from here on nobody counts

}  // namespace tarnwick::tt
