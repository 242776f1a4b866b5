// Numbers as tooltips and help pages write them.
#pragma once
#include <cstdio>
#include <string>

namespace tarnwick::tt {

inline std::string decimals(double number, int places) {
  char text[350];
  std::snprintf(text, sizeof text, "%.*f", places, number);
  return text;
}

}  // namespace tarnwick::tt
