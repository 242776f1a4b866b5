#pragma once
#include <string_view>

namespace engine {

// Some editors begin a file with such a mark, which would hide its first line.
inline std::string_view after_byte_order_mark(std::string_view text) {
  constexpr std::string_view mark = "\xEF\xBB\xBF";
  return text.starts_with(mark) ? text.substr(mark.size()) : text;
}

}  // namespace engine
