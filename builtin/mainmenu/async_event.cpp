/*
 * Starts jobs for the menu, passing parameter and result as serialized text, and hands each result
 * to the callback kept under its job's id, once init_async has registered the handler.
 */
#include "builtin/mainmenu/async_event.h"
#include "engine/base/per_game.h"

namespace mainmenu {

using namespace engine;

namespace {

struct AsyncJobs {
  std::map<int, Closure<void(const Value&)>> menu_async_jobs;  // by their ids
};
PerGame<AsyncJobs> async_jobs;

void handle_result(int id, const std::string& result) {
  // Taken out before it is called, so each callback runs once and may start new jobs itself.
  const auto job = async_jobs->menu_async_jobs.extract(id);
  if (!job) throw std::logic_error("a result of no job");
  job.mapped()(deserialize(result));
}

}  // namespace

bool menu_run_async(Job function, const Value& parameter, Closure<void(const Value&)> callback) {
  const std::string serialized = serialize(parameter);
  if (serialized.empty()) return false;
  async_jobs->menu_async_jobs[start_job(function, serialized)] = std::move(callback);
  return true;
}
void init_async() { on_finished_job(handle_result); }

}  // namespace mainmenu
