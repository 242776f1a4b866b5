// Calls into the rules of a game. What one of them throws ends that call alone.
#pragma once
#include "engine/base/name.h"

namespace engine {

// Runs f. An error is logged with what ran, as in "on_join" or "step of entity", "cow:cow"; in checks it is passed on.
[[gnu::cold, gnu::noinline]] void callback_failed(const char* what, Name which);  // only inside a catch block
template <class F> void guarded(const char* what, Name which, F&& f) {
  try {
    f();
  } catch (...) {
    callback_failed(what, which);
  }
}
template <class F> void guarded(const char* what, F&& f) { guarded(what, Name(), f); }
void pass_errors_on(bool yes);
bool errors_pass_on();

}  // namespace engine
