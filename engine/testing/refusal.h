// What somebody reads who is refused something, or whose definitions are wrong; "" when all went well.
#pragma once
#include <exception>
#include <string>

namespace engine {

template <class F> std::string refusal(F f) {
  try {
    f();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "";
}

}  // namespace engine
