// Chunks are made on all cores, ahead of when they are needed.
#pragma once
#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>
#include "engine/mapgen/made_chunk.h"

namespace engine {

class Workers {
 public:
  explicit Workers(const Generator& generator) : generator_(generator) {}
  ~Workers();  // waits for what is being made
  Workers(const Workers&) = delete;

  // The chunks that will be asked for, the most urgent first. Others are forgotten in time.
  void want(const std::vector<Pos>& chunks);
  std::unique_ptr<MadeChunk> take(Pos chunk);  // makes it here when nobody has begun it, else waits for it
  bool is_made(Pos chunk);

 private:
  struct Task {
    Pos chunk;
    double age;  // of the world
    std::unique_ptr<MadeChunk> made{};
    std::exception_ptr error{};
    bool begun = false, done = false;
  };
  void work();
  std::unique_ptr<MadeChunk> finish(Task* task);

  const Generator& generator_;
  std::mutex lock_;
  std::condition_variable wanted_, made_;
  std::deque<std::unique_ptr<Task>> tasks_;
  std::vector<std::thread> threads_;
  bool ends_ = false;
};

}  // namespace engine
