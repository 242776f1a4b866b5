// Numbers that nobody may guess, for keys. The rules of play draw from random.h.
#pragma once
#include <cstdint>

namespace engine {

std::uint64_t secret_bits();  // from the system's own source, never repeated

}  // namespace engine
