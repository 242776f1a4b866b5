// Somebody at the terminal who only goes on, whatever the answers are.
#pragma once
#include <initializer_list>

namespace engine {

template <class Typist> void type_lines(Typist& typist, std::initializer_list<const char*> lines) {
  for (const char* line : lines) typist.line(line);
}

}  // namespace engine
