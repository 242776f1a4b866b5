// The diary writes down what happens to its nodes and entities, and in which order.
#pragma once
#include <string>

namespace proving::diary {

void note(const std::string& what);
std::string read();  // what was noted since the last time, separated by commas

}  // namespace proving::diary
