/*
 * Makes chunks on threads of its own before they are needed. want() sets the queue, work() runs in
 * each thread and makes the first task not yet begun, and take() hands out the result or makes the
 * chunk itself when no thread has begun it. One lock guards the queue and the state of its tasks,
 * but is released while land is made.
 */
#include "engine/mapgen/workers.h"
#include <algorithm>

namespace engine {
namespace {

constexpr std::size_t most_kept = 24;  // so many are remembered when others are wanted for a while

}  // namespace

Workers::~Workers() {
  {
    // The lock must be free again before join(), since threads need it to see `ends_`. One that is
    // making a chunk finishes it first.
    const std::lock_guard guard(lock_);
    ends_ = true;
  }
  wanted_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void Workers::want(const std::vector<Pos>& chunks) {
  const std::lock_guard guard(lock_);
  std::deque<std::unique_ptr<Task>> tasks;
  const auto find = [&](Pos chunk) {
    return std::ranges::find_if(tasks_, [&](const auto& task) { return task && task->chunk == chunk; });
  };
  for (Pos chunk : chunks) {
    const auto known = find(chunk);
    tasks.push_back(known != tasks_.end() ? std::move(*known) : std::make_unique<Task>(Task{chunk, exact_world_age()}));
  }
  // What was moved out above left null behind. Tasks in work stay whatever the count, because
  // their thread still writes to them; finished ones stay while the new queue is below
  // `most_kept`, and those not begun are dropped.
  for (auto& task : tasks_) {
    if (task && task->begun && (!task->done || tasks.size() < most_kept)) tasks.push_back(std::move(task));
  }
  tasks_ = std::move(tasks);
  // hardware_concurrency() may be 0 when unknown, which still gives one thread; 8 give 7.
  const std::size_t most = std::max(std::thread::hardware_concurrency(), 2u) - 1;
  while (threads_.size() < std::min(most, tasks_.size())) threads_.emplace_back([this] { work(); });
  if (std::ranges::any_of(tasks_, [](const auto& task) { return !task->begun; })) wanted_.notify_all();
}

void Workers::work() {
  std::unique_ptr<Land> land;  // its memory serves one chunk after the other
  std::unique_lock lock(lock_);
  while (!ends_) {
    const auto next = std::ranges::find_if(tasks_, [](const auto& task) { return !task->begun; });
    if (next == tasks_.end()) {
      land.reset();
      wanted_.wait(lock);
      continue;
    }
    // want() may move the pointers to another queue meanwhile, but the task itself stays where it
    // is.
    Task& task = **next;
    task.begun = true;
    lock.unlock();
    std::unique_ptr<MadeChunk> made;
    std::exception_ptr error;
    try {
      if (!land) land = std::make_unique<Land>();
      made = std::make_unique<MadeChunk>(generator_, *land, task.chunk, task.age);
    } catch (...) {
      // Kept for finish(), which throws it in the thread that calls take(); leaving this thread it
      // would end the program.
      error = std::current_exception();
    }
    lock.lock();
    task.made = std::move(made);
    task.error = error;
    task.done = true;
    made_.notify_all();
  }
}

std::unique_ptr<MadeChunk> Workers::take(Pos chunk) {
  std::unique_lock lock(lock_);
  const auto found = std::ranges::find_if(tasks_, [&](const auto& task) { return task->chunk == chunk; });
  if (found != tasks_.end() && (*found)->begun) {
    Task* task = found->get();
    made_.wait(lock, [&] { return task->done; });
    return finish(task);
  }
  // Taken off the queue before unlocking, so that no worker starts on it too.
  if (found != tasks_.end()) tasks_.erase(found);
  lock.unlock();
  Land land;
  return std::make_unique<MadeChunk>(generator_, land, chunk, exact_world_age());
}
bool Workers::is_made(Pos chunk) {
  const std::lock_guard guard(lock_);
  return std::ranges::any_of(tasks_, [&](const auto& task) { return task->chunk == chunk && task->done; });
}
std::unique_ptr<MadeChunk> Workers::finish(Task* task) {
  std::unique_ptr<MadeChunk> made = std::move(task->made);
  const std::exception_ptr error = task->error;
  // This destroys the task, so its result and error are taken out first. A failed one goes as
  // well, and can be tried anew.
  std::erase_if(tasks_, [&](const auto& t) { return t.get() == task; });
  if (error) std::rethrow_exception(error);
  return made;
}

}  // namespace engine
