// Chunks are made on all cores, ahead of when they are needed.
#pragma once
#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>
#include "engine/mapgen/generator.h"

namespace engine {

class Workers {
 public:
  explicit Workers(const Generator& generator) : generator_(generator) {}
  ~Workers();  // waits for what is being made
  Workers(const Workers&) = delete;

  // The chunks that will be asked for, the most urgent first. Others are forgotten.
  void want(const std::vector<Pos>& chunks);
  std::unique_ptr<Land> take(Pos chunk);  // makes it here when nobody has begun it, else waits for it
  bool is_made(Pos chunk);
  void give_back(std::unique_ptr<Land> land);  // its memory serves the next chunk

 private:
  struct Task {
    Pos chunk;
    std::unique_ptr<Land> land{};
    std::exception_ptr error{};
    bool begun = false, done = false;
  };
  void work();
  std::unique_ptr<Land> empty_land();
  std::unique_ptr<Land> finish(Task* task);
  void spare(std::unique_ptr<Land> land);

  const Generator& generator_;
  std::mutex lock_;
  std::condition_variable wanted_, made_;
  std::deque<std::unique_ptr<Task>> tasks_;
  std::vector<std::unique_ptr<Land>> spare_;
  std::vector<std::thread> threads_;
  bool ends_ = false;
};

}  // namespace engine
