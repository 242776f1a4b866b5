// A test is a constant that lies beside what it tests:
//   const Test test{"a cake is eaten slice by slice", [] { ... CHECK(...); SAME(left, 6); }};
#pragma once
#include "engine/base/refuses.h"
#include "engine/base/text.h"

namespace engine {

struct Line {
  const char* file;
  int number;
};
inline Line last_line{};  // the last check that the running test has passed: an exception comes from behind it

struct Test {
  Test(const char* name, void (*run)(), std::source_location where = std::source_location::current())
      : name(name), run(run), begin{where.file_name(), static_cast<int>(where.line())}, next(first) {
    first = this;
  }
  Test(const Test&) = delete;
  const char* name;
  void (*run)();
  Line begin;
  Test* next;
  static inline constinit Test* first = nullptr;
};

// These note the failure and go on. A test also fails by an exception that leaves it.
void check_failed(const char* file, int line, const std::string& what);
inline void same(const char* file, int line, const char* what, const Piece& is, const Piece& expected) {
  if (is.view() == expected.view()) last_line = {file, line};
  else check_failed(file, line, cat(what, " is \"", is.view(), "\", not \"", expected.view(), "\""));
}

// Several values in one text, with blanks between them.
template <class... P> std::string values(const P&... p) { return join({cat(p)...}, " "); }

}  // namespace engine

#define CHECK(...)                                                \
  ((__VA_ARGS__) ? void(engine::last_line = {__FILE__, __LINE__}) \
                 : engine::check_failed(__FILE__, __LINE__, #__VA_ARGS__))
// The same text, number, name or position; says both when they differ.
#define SAME(is, ...) engine::same(__FILE__, __LINE__, #is, is, __VA_ARGS__)
