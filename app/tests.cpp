// Runs the tests whose file or name contains one of the given words; all without one. Each runs in a process of its
// own, so that a crash or a hang fails that test alone.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <map>
#include <string>
#include <thread>
#include <vector>
#include "engine/base/settings.h"
#include "engine/testing/check.h"

namespace {

using engine::Test;

#ifdef __SANITIZE_ADDRESS__
constexpr int seconds_allowed = 1200;  // many times slower
#else
constexpr int seconds_allowed = 300;
#endif
int failures = 0;

struct Running {
  const Test* test;
  std::FILE* output;
  std::chrono::steady_clock::time_point since;
};

[[noreturn]] void run(const Test& test, std::FILE* output) {
  dup2(fileno(output), 1);
  dup2(fileno(output), 2);
  alarm(seconds_allowed);
  // Flat land is solid, and nobody comes to it by themselves, unless a test wants it otherwise.
  engine::settings().set_default("kyr_disabled_structures", "mineshaft");
  engine::settings().set_default("mobs_spawn", "false");
  engine::last_line = test.begin;
  try {
    test.run();
  } catch (const std::exception& error) {
    const auto [file, line] = engine::last_line;
    engine::check_failed(file, line, engine::cat("after this line: ", error.what()));
  }
  std::fflush(stdout);
  _exit(failures != 0);
}

// Why it ended before its time, if it did.
std::string ending(int status) {
  if (!WIFSIGNALED(status)) return "";
  return engine::cat(": ", WTERMSIG(status) == SIGALRM ? "took too long" : strsignal(WTERMSIG(status)));
}

void print(std::FILE* from) {
  char part[4096];
  std::rewind(from);
  while (const std::size_t size = std::fread(part, 1, sizeof part, from)) std::fwrite(part, 1, size, stdout);
}

}  // namespace

void engine::check_failed(const char* file, int line, const std::string& what) {
  ++failures;
  std::printf("%s:%d: %s\n", file, line, what.c_str());
}

int main(int count, char** words) {
  std::vector<const Test*> waiting;
  for (const Test* t = Test::first; t; t = t->next) {
    bool wanted = count < 2;
    for (int i = 1; i < count; ++i) wanted |= engine::contains(engine::cat(t->begin.file, " ", t->name), words[i]);
    if (wanted) waiting.push_back(t);
  }

  std::map<pid_t, Running> running;
  const unsigned at_once =
      std::getenv("TESTS_AT_ONCE")
          ? std::atoi(std::getenv("TESTS_AT_ONCE"))
          : std::max(1u, std::thread::hardware_concurrency());
  int passed = 0, failed = 0;
  while (!waiting.empty() || !running.empty()) {
    while (!waiting.empty() && running.size() < at_once) {
      const Running next{waiting.back(), std::tmpfile(), std::chrono::steady_clock::now()};
      waiting.pop_back();
      const pid_t child = fork();
      if (child == 0) run(*next.test, next.output);
      running[child] = next;
    }
    int status = 0;
    const auto done = running.find(wait(&status));
    if (done == running.end()) continue;
    const auto& [test, output, since] = done->second;
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - since;
    const bool good = WIFEXITED(status) && WEXITSTATUS(status) == 0;
    if (good) ++passed;
    else ++failed;
    if (!good) {
      print(output);
      std::printf("FAILED %s (%s)%s\n", test->name, test->begin.file, ending(status).c_str());
    } else if (took.count() > 10) {
      std::printf("%.0f s: %s (%s)\n", took.count(), test->name, test->begin.file);
    }
    std::fflush(stdout);
    std::fclose(output);
    running.erase(done);
  }
  std::printf("%d passed, %d failed\n", passed, failed);
  return failed != 0;
}
