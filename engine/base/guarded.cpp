/*
 * Logs the error being handled, or passes it on when asked to. Throwing it again inside a new try
 * is how its type and its what() are learned.
 */
#include "engine/base/guarded.h"
#include <exception>
#include "engine/base/log.h"

namespace engine {

namespace {
constinit bool passed_on = false;
}

void pass_errors_on(bool yes) { passed_on = yes; }
bool errors_pass_on() { return passed_on; }

void callback_failed(const char* what, Name which) {
  if (passed_on) throw;
  const std::string ran = which.empty() ? what : cat(what, " ", which);
  try {
    throw;
  } catch (const std::exception& error) {
    log_error(ran, " failed: ", error.what());
  } catch (...) {
    log_error(ran, " failed");
  }
}

}  // namespace engine
