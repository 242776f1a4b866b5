// Runs the tests whose file or name contains one of the given words; all without one.
#include <cstdio>
#include <exception>
#include <string>
#include <vector>
#include "engine/testing/check.h"

namespace {
int failures = 0;
}

void engine::check_failed(const char* file, int line, const std::string& what) {
  ++failures;
  std::printf("%s:%d: %s\n", file, line, what.c_str());
}

int main(int count, char** words) {
  using engine::Test;
  int passed = 0, failed = 0;
  for (const Test* t = Test::first; t; t = t->next) {
    bool wanted = count < 2;
    for (int i = 1; i < count; ++i) wanted |= engine::contains(engine::cat(t->file, " ", t->name), words[i]);
    if (!wanted) continue;
    failures = 0;
    try {
      t->run();
    } catch (const std::exception& error) {
      engine::check_failed(t->file, 0, error.what());
    }
    failures ? ++failed : ++passed;
    if (failures) std::printf("FAILED %s (%s)\n", t->name, t->file);
    std::fflush(stdout);
  }
  std::printf("%d passed, %d failed\n", passed, failed);
  return failed != 0;
}
