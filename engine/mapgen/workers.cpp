#include "engine/mapgen/workers.h"
#include <algorithm>

namespace engine {

Workers::~Workers() {
  {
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
    tasks.push_back(known != tasks_.end() ? std::move(*known) : std::make_unique<Task>(Task{chunk}));
  }
  for (auto& task : tasks_) {
    if (!task || !task->begun) continue;
    if (task->done) spare(std::move(task->land));
    else tasks.push_back(std::move(task));  // somebody is at it
  }
  tasks_ = std::move(tasks);
  const std::size_t most = std::max(std::thread::hardware_concurrency(), 2u) - 1;
  while (threads_.size() < std::min(most, tasks_.size())) threads_.emplace_back([this] { work(); });
  wanted_.notify_all();
}

void Workers::work() {
  std::unique_lock lock(lock_);
  while (!ends_) {
    const auto next = std::ranges::find_if(tasks_, [](const auto& task) { return !task->begun; });
    if (next == tasks_.end()) {
      wanted_.wait(lock);
      continue;
    }
    Task& task = **next;
    task.begun = true;
    std::unique_ptr<Land> land = empty_land();
    lock.unlock();
    std::exception_ptr error;
    try {
      generator_.make(*land, task.chunk);
    } catch (...) {
      error = std::current_exception();
    }
    lock.lock();
    task.land = std::move(land);
    task.error = error;
    task.done = true;
    made_.notify_all();
  }
}

std::unique_ptr<Land> Workers::empty_land() {
  if (spare_.empty()) return std::make_unique<Land>();
  std::unique_ptr<Land> land = std::move(spare_.back());
  spare_.pop_back();
  return land;
}

std::unique_ptr<Land> Workers::take(Pos chunk) {
  std::unique_lock lock(lock_);
  const auto found = std::ranges::find_if(tasks_, [&](const auto& task) { return task->chunk == chunk; });
  if (found != tasks_.end() && (*found)->begun) {
    Task* task = found->get();
    made_.wait(lock, [&] { return task->done; });
    return finish(task);
  }
  if (found != tasks_.end()) tasks_.erase(found);
  std::unique_ptr<Land> land = empty_land();
  lock.unlock();
  generator_.make(*land, chunk);
  return land;
}
bool Workers::is_made(Pos chunk) {
  const std::lock_guard guard(lock_);
  return std::ranges::any_of(tasks_, [&](const auto& task) { return task->chunk == chunk && task->done; });
}
std::unique_ptr<Land> Workers::finish(Task* task) {
  std::unique_ptr<Land> land = std::move(task->land);
  const std::exception_ptr error = task->error;
  std::erase_if(tasks_, [&](const auto& t) { return t.get() == task; });
  if (error) std::rethrow_exception(error);
  return land;
}

void Workers::give_back(std::unique_ptr<Land> land) {
  const std::lock_guard guard(lock_);
  spare(std::move(land));
}
void Workers::spare(std::unique_ptr<Land> land) {
  if (land && spare_.size() <= threads_.size()) spare_.push_back(std::move(land));
}

}  // namespace engine
