/*
 * Runs each job on a thread of its own and brings its result back to the caller of
 * hand_over_results(). The thread puts its serialised answer into a queue under the lock;
 * hand_over_results() takes it out, joins the thread and calls the handler. A handler must be set
 * before results are handed over.
 */
#include "engine/menu/jobs.h"
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include "engine/base/log.h"
#include "engine/base/per_game.h"

namespace engine {
namespace {

struct Finished {
  int id;
  std::string result;
};

struct Jobs {
  void (*handler)(int, const std::string&) = nullptr;
  int last_id = 0;
  std::mutex lock;
  std::condition_variable something_finished;
  std::deque<Finished> finished;        // under the lock
  std::map<int, std::jthread> threads;  // those whose results weren't handed over yet; they end before what they use

  // All are told to stop before the first is joined, so they wind down together instead of one
  // after the other.
  ~Jobs() {
    for (auto& [id, thread] : threads) thread.request_stop();
  }
};
PerGame<Jobs> jobs;

// An exception that left the thread's function would end the whole program. A failed job answers
// an empty value instead.
std::string run(Job job, const JobEnvironment& environment, const std::string& parameter) try {
  return serialize(job(environment, deserialize(parameter)));
} catch (const std::exception& error) {
  log_error("A job of the menu failed: ", error.what());
  return serialize({});
}

}  // namespace

int start_job(Job job, const std::string& parameter) {
  Jobs& s = *jobs;
  const int id = ++s.last_id;
  s.threads[id] = std::jthread([&s, id, job, parameter, own = settings().copy()](std::stop_token stop) mutable {
    std::string result = run(job, {std::move(own), stop}, parameter);
    const std::lock_guard guard(s.lock);
    s.finished.push_back({id, std::move(result)});
    s.something_finished.notify_all();
  });
  return id;
}
void on_finished_job(void (*handler)(int, const std::string&)) { jobs->handler = handler; }

// A job counts until its result is taken, even if its work is done.
bool jobs_run() { return !jobs->threads.empty(); }

// A handler may start the next job.
bool hand_over_results(double seconds) {
  Jobs& s = *jobs;
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  bool any = false;
  while (jobs_run()) {
    std::unique_lock lock(s.lock);
    // False once the time is over and nothing is ready. A result that is already there is taken
    // even when no time is left.
    if (!s.something_finished.wait_until(lock, end, [&] { return !s.finished.empty(); })) break;
    const Finished done = std::move(s.finished.front());
    s.finished.pop_front();
    lock.unlock();
    // Joins the thread, and comes before the handler so that jobs_run() no longer counts this job
    // there.
    s.threads.erase(done.id);
    s.handler(done.id, done.result);
    any = true;
  }
  return any;
}

}  // namespace engine
