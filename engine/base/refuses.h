#pragma once
#include <stdexcept>

namespace engine {

// Runs f. True when that was refused, by throwing such an error.
template <class Error = std::runtime_error, class F> bool refuses(F f) {
  try {
    f();
  } catch (const Error&) {
    return true;
  }
  return false;
}

}  // namespace engine
